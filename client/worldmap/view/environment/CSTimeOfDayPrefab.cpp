/*
 * Lights the lamps and shows the objects that belong to the current time of day. Waking wraps each
 * listed light in a controller, which darkens it and keeps its full range and colour. Enabling, a
 * change of time and forced hiding all lead to Show, which opens one frame and closes the rest.
 * Objects switch there and then, while lights only get a fade set up, which Update carries out
 * frame by frame.
 */
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"

#include "facade/BigScene.h"
#include "host/base/Clock.h"
#include "host/objects/Copies.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace Velkin::BigSceneFx {
namespace {
constexpr host::Color kDark{0, 0, 0, 1};
}

REGISTER(CSTimeOfDayPrefab);

CSTimeOfDayPrefab::LightController::LightController(host::Light& light)
    : mLight(&light), mOriRange(light.Range()), mOriColor(light.Color()) {
  light.Range(0);
  light.Color(kDark);
}

void CSTimeOfDayPrefab::LightController::Open(float fadeTime) {
  // A lamp already lit or on its way keeps its fade, so asking again does not start it over.
  if (!mLight || mState == ELightState::Opened || mState == ELightState::Opening) return;
  mLight->Enabled(true);
  Fade(ELightState::Opening, fadeTime);
}

void CSTimeOfDayPrefab::LightController::Close(float fadeTime) {
  if (mLight && (mState == ELightState::Opened || mState == ELightState::Opening)) Fade(ELightState::Closing, fadeTime);
}

// Starts from what the lamp shows now, so a reversal does not jump: a range of 10 that is half
// open at 5 closes from 5 to 0.
void CSTimeOfDayPrefab::LightController::Fade(ELightState state, float fadeTime) {
  mState = state;
  mFadeTime = fadeTime;
  mFadeElapsedTime = 0;
  mSrcRange = mLight->Range();
  mSrcColor = mLight->Color();
}

void CSTimeOfDayPrefab::LightController::Update() {
  constexpr float FadeTimeEpsilon = 0.001f;
  bool opening = mState == ELightState::Opening;
  if ((!opening && mState != ELightState::Closing) || !mLight) return;
  mFadeElapsedTime += host::Clock::DeltaTime();
  // A fade time of 0 counts as over before the division below, so an instant change lands on the
  // next Update.
  bool over = mFadeElapsedTime > mFadeTime || mFadeTime <= FadeTimeEpsilon;
  float t = over ? 1 : mFadeElapsedTime / mFadeTime;
  mLight->Range(std::lerp(mSrcRange, opening ? mOriRange : 0, t));
  mLight->Color(host::Mix(mSrcColor, opening ? mOriColor : kDark, t));
  if (!over) return;
  mState = opening ? ELightState::Opened : ELightState::Closed;
  // Switched off after the last step, so the lamp stays on while it dims.
  if (!opening) mLight->Enabled(false);
}

// The copy's controller takes whatever range it finds as the full one, so a copy made by day must
// get the remembered values, not the darkened 0.
void CSTimeOfDayPrefab::LightController::OnCopied(const host::Copies& copies) const {
  host::Light* copy = copies.Of(mLight.get());
  if (!copy) return;
  copy->Range(mOriRange);
  copy->Color(mOriColor);
}

void CSTimeOfDayPrefab::TimeFrame::Open(float fadeTime) {
  SetObjectsVisible(true);
  for (LightController& light : mLightControllers) light.Open(fadeTime);
}

void CSTimeOfDayPrefab::TimeFrame::Close(float fadeTime) {
  SetObjectsVisible(false);
  for (LightController& light : mLightControllers) light.Close(fadeTime);
}

void CSTimeOfDayPrefab::TimeFrame::SetObjectsVisible(bool b) const {
  for (host::GameObject* object : Objects)
    if (object) object->SetActive(b);
}

void CSTimeOfDayPrefab::ForceHide(bool hide) {
  _ForceHide = hide;
  Show(false);
}

void CSTimeOfDayPrefab::Awake() {
  for (TimeFrame& frame : TimeFrames)
    for (host::Light* light : frame.Lights)
      if (light) frame.mLightControllers.emplace_back(*light);
}

void CSTimeOfDayPrefab::OnEnable() {
  Show(false);
  Facade::Common::OnTimeOfDayChanged += {this, &CSTimeOfDayPrefab::OnTimeOfDayChanged};
}

void CSTimeOfDayPrefab::OnDisable() { Facade::Common::OnTimeOfDayChanged -= {this, &CSTimeOfDayPrefab::OnTimeOfDayChanged}; }

void CSTimeOfDayPrefab::Update() {
  for (TimeFrame& frame : TimeFrames)
    for (LightController& light : frame.mLightControllers) light.Update();
}

void CSTimeOfDayPrefab::OnCopied(const host::Copies& copies) {
  for (const TimeFrame& frame : TimeFrames)
    for (const LightController& light : frame.mLightControllers) light.OnCopied(copies);
}

void CSTimeOfDayPrefab::Show(bool fade) {
  const TimeOfDayMgr& time = TimeOfDayMgr::Inst();
  // A newbie gets frame 0 whatever the hour. An index past the end of TimeFrames opens nothing and
  // closes every frame.
  size_t active = time.IsNewbie() ? 0 : size_t(time.CurrentTime());
  for (size_t i = 0; i < TimeFrames.size(); ++i) {
    if (i == active && !_ForceHide) TimeFrames[i].Open(fade ? FadeInTime : 0);
    else TimeFrames[i].Close(fade ? FadeOutTime : 0);
  }
}

}  // namespace Velkin::BigSceneFx
