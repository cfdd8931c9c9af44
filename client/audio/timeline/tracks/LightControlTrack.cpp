#include "audio/timeline/tracks/LightControlTrack.h"

namespace TimelineExt {

REGISTER(LightControlClip);
REGISTER(LightControlTrack);

namespace {

void Give(host::Light& light, const LightValues& values) {
  light.Color(values.color), light.Intensity(values.intensity);
  light.BounceIntensity(values.bounceIntensity), light.Range(values.range);
}

void Add(LightValues& sum, const LightValues& values, float weight) {
  host::Vec4 color = sum.color.Vector() + values.color.Vector() * weight;
  sum.color = {color.x, color.y, color.z, color.w};
  sum.intensity += values.intensity * weight, sum.bounceIntensity += values.bounceIntensity * weight,
      sum.range += values.range * weight;
}

}  // namespace

void LightControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object* target) {
  auto* light = dynamic_cast<host::Light*>(target);
  if (light != m_TrackBinding) {
    OnGraphStop();
    m_TrackBinding = light;
    if (light) own_ = {light->Color(), light->Intensity(), light->BounceIntensity(), light->Range()};
  }
  if (!light) return;
  LightValues sum{{0, 0, 0, 0}, 0, 0, 0};
  float taken = 0;
  ForClips([&](int i, const LightValues& clip) { Add(sum, clip, InputWeight(i)), taken += InputWeight(i); });
  Add(sum, own_, 1 - taken);
  Give(*light, sum);
}

void LightControlMixerBehaviour::OnGraphStop() {
  if (host::Light* light = std::exchange(m_TrackBinding, nullptr)) Give(*light, own_);
}

}  // namespace TimelineExt
