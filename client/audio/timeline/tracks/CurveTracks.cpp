/*
 * Writes curve values into a renderer's property block, the sky's material or the screen effect.
 * Cut short, the first two jump to the values their clips would end on and leave a handler on
 * beforeNextRun, which undoes that for clips that hadn't begun. The screen effect is shared
 * through a count of the mixers that close it.
 */
#include "audio/timeline/tracks/CurveTracks.h"

#include <ranges>

#include "host/draw/light/Environment.h"
#include "render/passes/CurstomPostFeature.h"

using RadialBurPost::CurstomPostFeature;

namespace TimelineExt {

REGISTER(MaterialControlClip);
REGISTER(MaterialControlTrack);
REGISTER(SkyBoxMaterialControlClip);
REGISTER(SkyBoxMateriaControlTrack);
REGISTER(PostEffectControlClip);
REGISTER(PostEffectControl_BlankScreenClip);
REGISTER(PostEffectControlTrack);

namespace {

// But for those that somebody else has changed meanwhile.
void GiveBack(const std::vector<TakenValue>& taken, host::PropertyBlock& values) {
  // Newest first, so that clips on one property unwind: 0 to 1 and then 1 to 2 goes back over 2,
  // 1, 0. Forwards, the first would find 2 instead of its 1 and be skipped.
  for (const TakenValue& one : std::views::reverse(taken))
    if (values.GetFloat(one.id) == one.after) values.SetFloat(one.id, one.before);
}

// A copy to change and set again, empty where the renderer has no block.
host::PropertyBlock BlockOf(const host::Renderer& renderer) {
  return renderer.GetPropertyBlock() ? *renderer.GetPropertyBlock() : host::PropertyBlock();
}

}  // namespace

void MaterialControlMixerBehaviour::ProcessFrame(const FrameData& frame, host::Object* target) {
  renderer = dynamic_cast<host::Renderer*>(target);
  if (renderer && WriteTo(materialPropertyBlock, frame)) renderer->SetPropertyBlock(&materialPropertyBlock);
}

void MaterialControlMixerBehaviour::OnGraphStop() {
  if (!renderer || !IsCutShort()) return;
  host::PropertyBlock block = BlockOf(*renderer);
  const auto taken = Finish(block, renderer->SharedMaterial());
  renderer->SetPropertyBlock(&block);
  m_Director->beforeNextRun += {renderer.get(), [taken, target = renderer.get()] {
                                  host::PropertyBlock block = BlockOf(*target);
                                  GiveBack(taken, block);
                                  target->SetPropertyBlock(&block);
                                }};
}

void SkyBoxMateriaControlMixerBehaviour::ProcessFrame(const FrameData& frame, host::Object*) {
  host::Material* sky = host::Environment::Current().skybox;
  if (!sky) return;
  // The first sky stays the one written to, even if the current one changes during the play.
  if (!m_Material) m_Material = sky;
  WriteTo(*m_Material, frame);
}

void SkyBoxMateriaControlMixerBehaviour::OnGraphStop() {
  if (!m_Material || !IsCutShort()) return;
  m_Director->beforeNextRun += {m_Material.get(), [taken = Finish(*m_Material), sky = m_Material.get()] { GiveBack(taken, *sky); }};
}

void PostEffectControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  std::optional<float> value;
  for (int i = 0; i < InputCount(); ++i)
    if (IsActive(i) && IsInside(i) && dynamic_cast<PostEffectControl_BlankScreenClip*>(m_Clips[size_t(i)].asset.get()))
      value = ValueInside(i);
  Show(value);
}

void PostEffectControlMixerBehaviour::Show(std::optional<float> value) {
  const bool closes = value.has_value();
  // Counts only this mixer's changes. With two closing, the first to stop leaves 1 and the picture
  // closed; the second reaches 0 and clears it.
  if (closes != closes_) closing_ += closes ? 1 : -1;
  closes_ = closes;
  if (closes_ || closing_ == 0) CurstomPostFeature::ChangeEffectValue(closes_, value.value_or(0));
}

}  // namespace TimelineExt
