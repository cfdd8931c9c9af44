/*
 * Fades a node in, or grows it to full scale, whenever it is enabled. Each class counts its
 * remaining time down in LateUpdate through Advance and stops itself at zero. The scale variant
 * must also restore the full scale when it is cut short.
 */
#include "scene/screens/Intros.h"

#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/objects/Copies.h"

REGISTER(UIEffectCrossFadeAlpha);
REGISTER(UIEffectCrossFadeScale);

// Takes the frame off what is left. Exactly 1 at the end.
static float Advance(float& left, float duration, host::EaseType ease) {
  left = std::max(left - host::Clock::RealDeltaTime(), 0.0f);
  return left > 0 && duration > 0 ? host::Ease(ease, 1 - left / duration) : 1;
}

float UIEffectCrossFadeAlpha::duration = 1;

void UIEffectCrossFadeAlpha::Awake() { canvasGroup = gameObject()->GetOrAddComponent<host::CanvasGroup>(); }
void UIEffectCrossFadeAlpha::OnEnable() {
  mDuration = duration;
  play = true;
  // The first step is taken at once, so the node doesn't keep its old alpha until the next pass.
  LateUpdate();
}
void UIEffectCrossFadeAlpha::LateUpdate() {
  if (!play || !canvasGroup) return;
  canvasGroup->Alpha(Advance(mDuration, duration, host::EaseType::easeOutBack));
  play = mDuration > 0;
}

void UIEffectCrossFadeScale::Awake() {
  canvas = GetComponent<host::Canvas>();
  // Has to be read before Play sets the scale to zero.
  if (!canvas) scaleFactorV3 = transform()->LocalScale();
  Play();
}
void UIEffectCrossFadeScale::Play() {
  canvasDealy = bool(canvas);
  // While it still grows, the canvas holds a partial factor, which must not be taken for the full
  // one.
  if (canvas && !play) scaleFactor = canvas->ScaleFactor();  // of the screen as it is now
  if (!canvas) transform()->LocalScale(host::Vec3(0));
  play = true;
  mDuration = duration;
}
void UIEffectCrossFadeScale::LateUpdate() {
  if (!play) return;
  if (canvas && canvasDealy) {
    canvasDealy = false;
    return canvas->ScaleFactor(0);
  }
  float part = Advance(mDuration, duration, type);
  if (canvas) canvas->ScaleFactor(scaleFactor * part);
  else transform()->LocalScale(scaleFactorV3 * part);
  play = mDuration > 0;
}
void UIEffectCrossFadeScale::OnDisable() {
  UIEffect::OnDisable();
  // Otherwise the next Play would read the canvas's partial factor as its full one.
  if (std::exchange(play, false)) PutBack(*transform(), canvas.get());
}
void UIEffectCrossFadeScale::OnCopied(const host::Copies& copies) {
  UIEffect::OnCopied(copies);
  // A copy made halfway would otherwise wake at the partial scale and grow only to that.
  if (play) PutBack(*copies.Of(transform()), copies.Of(canvas.get()));
}
void UIEffectCrossFadeScale::PutBack(host::Transform& node, host::Canvas* itsCanvas) const {
  if (itsCanvas) itsCanvas->ScaleFactor(scaleFactor);
  else node.LocalScale(scaleFactorV3);
}
void UIEffectCrossFadeScale::Fields(host::FieldList& f) {
  UIEffect::Fields(f);
  f("duration", duration);
  f("type", type);
}
