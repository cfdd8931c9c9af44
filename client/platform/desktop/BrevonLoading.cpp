/*
 * Draws the turning spinner on a canvas of its own. FixedUpdate counts mDuration down and restarts
 * it, and LateUpdate turns what is left into an angle through EasingFromType. The canvas is made
 * on the first LateUpdate that has a texture and goes away in OnDisable.
 */
#include "platform/desktop/BrevonLoading.h"

#include "host/animation/Ease.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/objects/Scene.h"

using host::GameObject;
using host::RectTransform;

namespace {

float Between(float start, float end, float value, host::EaseType type) { return start + (end - start) * host::Ease(type, value); }

// A canvas of its own: the spinner's object may stand anywhere, and may be scaled.
GameObject* MakeOverlay() {
  auto* overlay = GameObject::CreateWith<RectTransform>("BrevonLoading");
  host::Scene::DontDestroyOnLoad(overlay);
  overlay->AddComponent<host::Canvas>()->SortingOrder(INT16_MAX);
  auto* image = GameObject::CreateWith<RectTransform>("Spinner", overlay->transform())->AddComponent<host::RawImage>();
  // Anchored to the top left corner, so y counts downwards as a negative number: on a screen of
  // 800 by 600 LateUpdate puts it at (400, -300).
  image->rectTransform()->Anchors({0, 1}, {0, 1});
  image->rectTransform()->SizeDelta({64, 62});
  return overlay;
}

}  // namespace

REGISTER(BrevonLoading);

void BrevonLoading::Fields(host::FieldList& f) {
  f("duration", duration);
  f("easeType", easeType);
}

void BrevonLoading::Start() {
  mDuration = duration;
  texture = host::BuiltIn::Load<host::Texture>("brevon_loading");
}

void BrevonLoading::FixedUpdate() {
  mDuration -= host::Clock::FixedDeltaTime();
  if (mDuration <= 0) mDuration = duration;
}

void BrevonLoading::LateUpdate() {
  if (!texture) return;
  if (!overlay_) overlay_ = MakeOverlay();
  auto* image = overlay_->GetComponentInChildren<host::RawImage>();
  image->Texture(texture);
  image->rectTransform()->AnchoredPosition({host::Screen::Width() / 2, -(host::Screen::Height() / 2)});
  // With 2.25 of 3 seconds left the share is 1 - 0.75 = 0.25, which is 90 degrees when linear; the
  // minus makes it clockwise. A duration of 0 would divide by zero, so the angle then stays 0.
  image->transform()->LocalEulerAngles({0, 0, -EasingFromType(0, 360, duration > 0 ? 1 - mDuration / duration : 0, easeType)});
}

// The overlay survives scene changes, so it has to be destroyed here. The emptied reference lets
// LateUpdate build a new one when the spinner is enabled again.
void BrevonLoading::OnDisable() { host::Destroy(std::exchange(overlay_, nullptr)); }

float BrevonLoading::EasingFromType(float start, float end, float value, EaseType type) {
  switch (type) {
    case EaseType::easeInOutCirc: return easeInOutCirc(start, end, value);
    case EaseType::easeInOutQuad: return easeInOutQuad(start, end, value);
    case EaseType::easeInQuad: return easeInQuad(start, end, value);
    default: return linear(start, end, value);
  }
}

float BrevonLoading::linear(float start, float end, float value) { return start + (end - start) * std::clamp(value, 0.0f, 1.0f); }
float BrevonLoading::easeInQuad(float start, float end, float value) {
  return Between(start, end, value, host::EaseType::easeInQuad);
}
float BrevonLoading::easeInOutQuad(float start, float end, float value) {
  return Between(start, end, value, host::EaseType::easeInOutQuad);
}
float BrevonLoading::easeInOutCirc(float start, float end, float value) {
  return Between(start, end, value, host::EaseType::easeInOutCirc);
}
