/*
 * Shrinks a camera's picture to an eighth of its size, blurs it there and enlarges it again to
 * half size, which is what shaders read. The feature builds the pass and queues it per camera; Run
 * fills the textures and FrameCleanup gives the temporary ones back. The main camera's result is
 * held in kept_ beyond that cleanup, until the early loop hook, the next main camera run or the
 * destructor releases it.
 */
#include "render/passes/VkUIBlurFeature.h"

#include "host/draw/Camera.h"
#include "host/objects/Loop.h"

using host::PropertyId;
using host::RenderTexture;
using host::Shader;

namespace Calvane {

REGISTER(VkUIBlurFeature);

UICopyColorPass::UICopyColorPass(Shader* shader) : MaterialPass("UI Copy Color", host::PassEvent::BeforePost) {
  // Without a shader the material stays empty and Run leaves at once, so the release hook isn't
  // needed either.
  if (!shader) return;
  m_SamplingMaterial = new host::Material(shader);
  m_SamplingMaterial->SetFloat("_SampleOffset", 0.5f);
  host::Loop::Early() += {this, &UICopyColorPass::ReleaseKept};
}

UICopyColorPass::~UICopyColorPass() {
  ReleaseKept();
  host::DestroyNow(m_SamplingMaterial);
}

void UICopyColorPass::Setup(PropertyId from, PropertyId temp, PropertyId temp2, PropertyId temp3, PropertyId to) {
  source = from;
  temporary = temp;
  temporary2 = temp2;
  temporary3 = temp3;
  destination = to;
}

void UICopyColorPass::Run(host::PassContext& context) {
  if (!Has(m_SamplingMaterial)) return;
  // Each shift halves both sides: 1920 by 1080 gives 960 by 540 at 1, 480 by 270 at 2 and 240 by
  // 135 at 3. No side falls below 1.
  auto level = [whole = context.Description()](int halved) {
    return host::TargetDescription{std::max(whole.width >> halved, 1), std::max(whole.height >> halved, 1), whole.format};
  };
  RenderTexture* half;
  if (&context.Camera() == host::Camera::Main()) {
    // A second main camera run before the hook would otherwise overwrite kept_ and lose the
    // texture it held.
    ReleaseKept();
    half = kept_ = RenderTexture::Temporary(level(1));
    Shader::Globals().SetTexture(destination, half);
  } else {
    half = context.Temporary(destination, level(1));
  }
  RenderTexture *quarter = context.Temporary(temporary, level(2)), *eighth = context.Temporary(temporary2, level(3)),
                *other = context.Temporary(temporary3, level(3));
  context.Blit(Shader::Globals().GetTexture(source), half);
  context.Blit(half, quarter);
  context.Blit(quarter, eighth);
  // Two passes of the material, there and back, leave the result in eighth, where the way up
  // begins.
  context.Blit(eighth, other, m_SamplingMaterial);
  context.Blit(other, eighth, m_SamplingMaterial);
  context.Blit(eighth, quarter);
  context.Blit(quarter, half);
}

void UICopyColorPass::FrameCleanup(host::PassContext& context) {
  for (PropertyId texture : {destination, temporary, temporary2, temporary3}) context.ReleaseTemporary(texture);
  // Bound again after the releases, which include the destination's name, so that later readers
  // still find the kept texture.
  if (kept_) Shader::Globals().SetTexture(destination, kept_);
}

void UICopyColorPass::ReleaseKept() {
  if (!kept_) return;
  // The global is unset first, so that no shader is left with a texture that has been given up.
  Shader::Globals().SetTexture(destination, nullptr);
  RenderTexture::Release(std::exchange(kept_, nullptr));
}

void VkUIBlurFeature::Create() {
  copyPass = std::make_unique<UICopyColorPass>(SamplingShader);
  copyPass->Setup("_CameraOpaqueTexture", "_UITempTexture", "_UITempTexture2", "_UITempTexture3", "_UICameraOpaqueTexture");
}

void VkUIBlurFeature::AddRenderPasses(host::PassQueue& queue, host::Camera& camera) {
  if (copyPass && camera.Clear() != host::ClearFlags::Nothing) queue.Enqueue(*copyPass);
}

}  // namespace Calvane
