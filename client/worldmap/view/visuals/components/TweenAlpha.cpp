/*
 * Fades a visual by its render's transparency, from a start time and a duration. SetAlpha stores
 * the fade and StartAlpha begins it as soon as there is a render, so one asked for before the load
 * waits. Show sets the alpha for a share of the time and keeps the component enabled until that
 * share is 1.
 */
#include "worldmap/view/visuals/components/TweenAlpha.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "worldmap/view/visuals/IGameObj.h"

namespace Velkin::BigSceneFx::View {

void TweenAlpha::SetAlpha(float to, float duration, float from) {
  _fromAlpha = from >= 0 ? from : CurrentAlpha;
  _toAlpha = to;
  _duration = duration;
  _alphaSet = true;
  StartAlpha();
}

// One that is still fading out comes back from there, and doesn't blink.
void TweenAlpha::FadeIn(float duration) { SetAlpha(1, duration, Enable() && _toAlpha <= 0 ? CurrentAlpha : 0); }

void TweenAlpha::Fadeout(float duration, bool setInVisibleAfterFadeout) {
  _setInVisibleAfterFadeout = setInVisibleAfterFadeout;
  SetAlpha(0, duration, CurrentAlpha);
}

void TweenAlpha::StartAlpha() {
  if (!_render || !_alphaSet) return;
  _startTime = host::Clock::Time();
  // Without a duration the fade ends at once, and Update has no zero to divide by.
  Show(_duration > 0 ? 0 : 1);
}

void TweenAlpha::Update() {
  if (_render) Show(host::Clamp01(float(host::Clock::Time() - _startTime) / _duration));
}

void TweenAlpha::Show(float t) {
  Enable(t < 1);
  CurrentAlpha = std::lerp(_fromAlpha, _toAlpha, t);
  _render->SetTransparent(CurrentAlpha);
  if (t >= 1 && CurrentAlpha <= 0 && _setInVisibleAfterFadeout) _render->Visible(false);
}

void TweenAlpha::OnLoadRes() {
  _render = Owner()->Render();
  if (_render) StartAlpha();
  else VlkGame::D::Error(Owner()->Name + " doesn't have IGameObjectRender component");
}

// One that was faded out before it was let go shows again, as any other does.
void TweenAlpha::OnExitCacheState() {
  // With a duration of 0 it is opaque at once.
  if (_alphaSet && _setInVisibleAfterFadeout && _toAlpha <= 0) SetAlpha(1, 0, 1);
}

void TweenAlpha::OnDestroy(bool isReload) {
  _render = nullptr;
  Enable(false);
  if (!isReload) {
    _alphaSet = _setInVisibleAfterFadeout = false;
    CurrentAlpha = 1;
  }
}

}  // namespace Velkin::BigSceneFx::View
