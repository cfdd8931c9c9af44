#include "ecs/rendering/SRenderer.h"

#include "ecs/animation/CAnimationState.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/rendering/SceneHelper.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/Graphics.h"
#include "host/entities/Transforms.h"

namespace ECS {

using host::ShadowCastingMode;

REGISTER_SYSTEM(SRenderer, .group = "RenderSystemGroup", .after = {"SSynSkinAnimation"});
REGISTER_SYSTEM(SSkinnedMeshRender, .group = "PresentationSystemGroup", .after = {"SSkeletonAnimation"}, .automatic = false);

bool SRenderer::IsDisableRenderer = false;

SRenderer::SRenderer()
    : InstanceRenderer(
          {MAX_INST_PER_BATCH, MAX_INST_PER_RENDERER, "_FrameIndex", "_PreFrameIndex", "_TransitionProgress", "_Color", true}) {}

void SRenderer::OnCreate() { mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CCullingState, LocalToWorld>()); }

void SRenderer::OnUpdate() {
  mEnableInstancing = host::Graphics::SupportsInstancing();
  if (!IsDisableRenderer) InstanceRenderer::OnUpdate();
}

SSkinnedMeshRender::SSkinnedMeshRender()
    : InstanceRenderer({MAX_INST_PER_BATCH, MAX_INST_PER_RENDERER, "frameIndex", "preFrameIndex", "transitionProgress",
                        "changeColors", false}) {}

void SSkinnedMeshRender::OnCreate() {
  mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CAnimationState, CCullingState, LocalToWorld, CColor>());
}

void InstanceRenderer::OnUpdate() {
  if (!SceneHelper::RenderCamera()) return;
  Entities().GetAllUniqueSharedComponentData(mRenderers);
  for (const CMeshRenderer* renderer : mRenderers) Render(*renderer);
}

void InstanceRenderer::Render(const CMeshRenderer& renderer) {
  const MaterialArray& materials = style_.full ? renderer.CurrentMaterials : renderer.SharedMaterials;
  if (!materials || !(style_.full ? renderer.CurrentMesh : renderer.SharedMesh)) return;
  count_ = 0;
  mQuery.Where(renderer).ForEachChunk([&](Chunk& chunk, int) { Stage(chunk); });
  for (int submesh = 0; submesh < std::ssize(*materials); ++submesh) {
    for (int first = 0; (*materials)[submesh] && first < count_; first += style_.perBatch) {
      batch_ = first;
      int count = std::min(count_ - first, style_.perBatch);
      if (mEnableInstancing) RenderInstanced(renderer, renderer.Layer, submesh, count);
      else RenderOneByOne(renderer, renderer.Layer, submesh, count);
    }
  }
}

void InstanceRenderer::Reserve(int count) {
  if (count <= std::ssize(transforms_)) return;
  auto grow = [size = size_t(std::min(count * 2, style_.perRenderer))](auto&... arrays) { (arrays.resize(size), ...); };
  grow(transforms_, frames_, preFrames_, transitions_, colors_, effectColors_, effectParams_, textureSTs_);
}

void InstanceRenderer::Stage(const Chunk& chunk) {
  const int room = std::min(count_ + chunk.Count(), style_.perRenderer);
  Reserve(room);
  const auto* culling = chunk.Read<CCullingState>();
  const auto* matrices = chunk.Read<LocalToWorld>();
  const auto* tints = chunk.Read<CColor>();
  const auto* effects = chunk.Read<CMaterialEffect>();
  const auto* states = chunk.Read<CAnimationState>();
  const auto* offsets = chunk.Read<CTextureST>();
  // Neighbours mostly have one colour, and making it linear is dear.
  host::Color tint;
  Vec4 color(1);
  int at = count_;
  for (int i = 0, rows = chunk.Count(); i < rows && at < room; ++i) {
    if (!culling[i].Visible) continue;
    if (tints && tints[i].Value != tint) tint = tints[i].Value, color = (style_.full ? host::GammaToLinear(tint) : tint).Vector();
    transforms_[at] = matrices[i].Value;
    colors_[at] = color;
    frames_[at] = states ? states[i].CurrentAnimation.GlobalFrame() : 0;
    preFrames_[at] = states && states[i].InTransition == 1 ? states[i].PreviousAnimation.GlobalFrame() : -1;
    transitions_[at] = states ? states[i].TransitionProgress : 0;
    effectColors_[at] = effects ? effects[i].Color.Vector() : Vec4(0);
    effectParams_[at] = effects ? effects[i].Param : Vec4(0);
    textureSTs_[at] = offsets ? offsets[i].Value : CTextureST().Value;
    ++at;
  }
  count_ = at;
}

void InstanceRenderer::Draw(const CMeshRenderer& renderer, int layer, int submesh, int first, int count, host::Shading shading) {
  static const host::PropertyId effectColor = "_MatEffectColor", effectParam = "_MatEffectParam", textureST = "_TextureST";
  if (count < 0 || first + count > count_) throw std::out_of_range("More instances than are staged");
  auto slice = [&](const auto& array) { return std::span(array).subspan(first, count); };
  host::PropertyBlock& block = mMaterialPropertyBlock;
  // Else it keeps the room of every count that it has outgrown, and each draw copies that.
  block.Clear();
  block.SetFloatArray(style_.frame, slice(frames_));
  block.SetFloatArray(style_.preFrame, slice(preFrames_));
  block.SetFloatArray(style_.transition, slice(transitions_));
  block.SetVectorArray(style_.color, slice(colors_));
  if (style_.full) {
    block.SetVectorArray(effectColor, slice(effectColors_));
    block.SetVectorArray(effectParam, slice(effectParams_));
    block.SetVectorArray(textureST, slice(textureSTs_));
  }
  host::Graphics::DrawInstanced(style_.full ? renderer.CurrentMesh : renderer.SharedMesh, submesh,
                                (style_.full ? renderer.CurrentMaterials : renderer.SharedMaterials)->at(submesh),
                                slice(transforms_), &block, layer, nullptr, shading);
}

void InstanceRenderer::RenderInstanced(const CMeshRenderer& renderer, int layer, int submeshIndex, int count) {
  bool casts = style_.full && renderer.EnableShadowCast && renderer.Lod <= 1;
  Draw(renderer, layer, submeshIndex, batch_, count, {casts ? ShadowCastingMode::On : ShadowCastingMode::Off, false});
}

void InstanceRenderer::RenderOneByOne(const CMeshRenderer& renderer, int layer, int submeshIndex, int count) {
  bool casts = style_.full && renderer.EnableShadowCast;
  for (int i = 0; i < count; ++i)
    Draw(renderer, layer, submeshIndex, batch_ + i, 1, {casts ? ShadowCastingMode::On : ShadowCastingMode::Off});
}

void InstanceRenderer::LogMaterialProperties(int count) const {
  std::string text;
  for (int i = 0, at = batch_; i < count && at < count_; ++i, ++at) {
    text += Format("{0}[{1}]InstanceFrameIndex: {2}, InstancePreFrameIndex: {3}, ", i ? "\n" : "", i, frames_[at], preFrames_[at]);
    if (!style_.full) text += Format("InstanceTransition: {0}, ", transitions_[at]);
    text += Format("InstanceSkinColors: ({0}, {1}, {2}, {3})", colors_[at].r, colors_[at].g, colors_[at].b, colors_[at].a);
  }
  host::Console::Write(host::LogType::Log, text);
}

}  // namespace ECS
