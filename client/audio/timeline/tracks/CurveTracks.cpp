#include "audio/timeline/tracks/CurveTracks.h"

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

void MaterialControlMixerBehaviour::Paint(host::Renderer* target, const FrameData* frame) {
  renderer = target;
  if (target && WriteTo(materialPropertyBlock, frame)) target->SetPropertyBlock(&materialPropertyBlock);
}

void SkyBoxMateriaControlMixerBehaviour::ProcessFrame(const FrameData& frame, host::Object*) {
  host::Material* sky = host::Environment::Current().skybox;
  if (!sky) return;
  if (!m_Material) m_Material = sky;
  WriteTo(*m_Material, &frame);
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
  if (closes != closes_) closing_ += closes ? 1 : -1;
  closes_ = closes;
  if (closes_ || closing_ == 0) CurstomPostFeature::ChangeEffectValue(closes_, value.value_or(0));
}

}  // namespace TimelineExt
