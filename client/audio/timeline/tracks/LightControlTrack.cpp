/*
 * Blends a light between its own values and those of the clips by weight, and restores it when the
 * graph stops or the target is lost. Timelines on the same light share one loan, which holds the
 * light's own values, the last blended ones and a count of the mixers that have weight on it.
 */
#include "audio/timeline/tracks/LightControlTrack.h"

#include "host/objects/Copies.h"

namespace TimelineExt {

REGISTER(LightControlClip);
REGISTER(LightControlTrack);

namespace {

LightValues ValuesOf(const host::Light& light) {
  return {light.Color(), light.Intensity(), light.BounceIntensity(), light.Range()};
}

void Give(host::Light& light, const LightValues& values) {
  light.Color(values.color);
  light.Intensity(values.intensity);
  light.BounceIntensity(values.bounceIntensity);
  light.Range(values.range);
}

void Add(LightValues& sum, const LightValues& values, float weight) {
  host::Vec4 color = sum.color.Vector() + values.color.Vector() * weight;
  sum.color = {color.x, color.y, color.z, color.w};
  sum.intensity += values.intensity * weight;
  sum.bounceIntensity += values.bounceIntensity * weight;
  sum.range += values.range * weight;
}

}  // namespace

void LightControlMixerBehaviour::Bend(bool bends) {
  // Counts a mixer once, however many frames it keeps its weight.
  if (!loan_ || bends == bends_) return;
  loan_->own.benders += bends ? 1 : -1;
  bends_ = bends;
}

// Night may fall meanwhile.
void LightControlMixerBehaviour::FollowOthers(Own& own, const host::Light& light) {
  // A value that differs from the one given last was set by someone else, so it becomes the
  // light's own. If 2 was given and 3 is found, 3 is what comes back at the end.
  const LightValues now = ValuesOf(light);
  if (now.color != own.bent.color) own.color = now.color;
  if (now.intensity != own.bent.intensity) own.intensity = now.intensity;
  if (now.bounceIntensity != own.bent.bounceIntensity) own.bounceIntensity = now.bounceIntensity;
  if (now.range != own.bent.range) own.range = now.range;
}

void LightControlMixerBehaviour::GiveBack() {
  Bend(false);
  // Before the loan ends, so that a change made since the last frame is not lost.
  if (loan_ && loan_->thing) FollowOthers(loan_->own, *loan_->thing);
  host::Loan<host::Light, Own>::End(loan_, &Give);
}

void LightControlMixerBehaviour::OnCopied(const host::Copies& copies) {
  // A copy made in mid-blend gets the light's own values, as no mixer would restore it.
  if (host::Light* copy = loan_ ? copies.Of(loan_->thing.get()) : nullptr) Give(*copy, loan_->own);
}

void LightControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object* target) {
  auto* light = dynamic_cast<host::Light*>(target);
  if (!light) return;
  if (!loan_ || loan_->thing.get() != light) loan_ = host::Loan<host::Light, Own>::Of(*light, {ValuesOf(*light), ValuesOf(*light)});
  FollowOthers(loan_->own, *light);
  LightValues sum{{0, 0, 0, 0}, 0, 0, 0};
  float taken = 0;
  ForClips([&](int i, const LightValues& clip) {
    Add(sum, clip, InputWeight(i));
    taken += InputWeight(i);
  });
  Bend(taken > 0);
  // Without weight, this mixer would write the own values over the other's blend.
  if (!bends_ && loan_->own.benders > 0) return;  // another timeline has it
  // The own values fill what the clips leave: own intensity 1 and a clip of 3 at weight 0.25 give
  // 0.75 + 0.75 = 1.5.
  Add(sum, loan_->own, 1 - taken);
  Give(*light, sum);
  loan_->own.bent = sum;
}

}  // namespace TimelineExt
