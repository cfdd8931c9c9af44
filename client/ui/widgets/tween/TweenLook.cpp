/*
 * Fades, tints or fills an object by reading and writing components found from it. Alpha and
 * colour look up their targets at a read or write and keep them, and search again while nothing
 * has been found; the fill amount asks for its image each time. Without a target a read gives 0,
 * or opaque black for a colour, and a write does nothing.
 */
#include "ui/widgets/tween/TweenLook.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/draw/Light.h"
#include "host/draw/Renderer.h"

using host::Color;

namespace VkGUI {

REGISTER(TweenAlpha);
REGISTER(TweenColor);
REGISTER(TweenFillAmount);

namespace {

// Below a hidden node all are inactive.
template <class T>
T* OnOrBelow(const host::Component& tween) {
  T* own = tween.GetComponent<T>();
  return own ? own : tween.gameObject()->GetComponentInChildren<T>(!tween.gameObject()->ActiveInHierarchy());
}

}  // namespace

void TweenAlpha::FindTarget() {
  if (group_ || graphic_ || other_) return;
  group_ = OnOrBelow<host::CanvasGroup>(*this);
  if (!group_) graphic_ = OnOrBelow<host::Graphic>(*this);
  // The interface is no component itself, so the object that implements it is kept as one and cast
  // back at each use.
  if (!group_ && !graphic_) other_ = dynamic_cast<host::Component*>(OnOrBelow<ITweenAlphaTarget>(*this));
}
float TweenAlpha::value() {
  FindTarget();
  if (group_) return group_->Alpha();
  if (graphic_) return graphic_->Color().a;
  auto* other = dynamic_cast<ITweenAlphaTarget*>(other_.get());
  return other ? other->Alpha() : 0;
}
void TweenAlpha::value(const float& alpha) {
  FindTarget();
  if (group_) {
    group_->Alpha(alpha);
  } else if (graphic_) {
    Color color = graphic_->Color();
    color.a = alpha;
    graphic_->Color(color);
  } else if (auto* other = dynamic_cast<ITweenAlphaTarget*>(other_.get())) {
    other->Alpha(alpha);
  }
}

void TweenColor::FindTargets() {
  if (graphic_ || renderer_ || light_) return;
  graphic_ = GetComponent<host::Graphic>();
  renderer_ = GetComponent<host::Renderer>();
  light_ = GetComponent<host::Light>();
  // Children are asked for a graphic when the object itself has none of the three.
  if (!graphic_ && !renderer_ && !light_) graphic_ = OnOrBelow<host::Graphic>(*this);
}
Color TweenColor::value() {
  FindTargets();
  // A read takes one target, the graphic before the light before the renderer, while a write goes
  // to those that were found.
  if (graphic_) return graphic_->Color();
  if (light_) return light_->Color();
  if (renderer_ && renderer_->Material()) return renderer_->Material()->GetColor("_Color");
  return {0, 0, 0, 1};
}
void TweenColor::value(const Color& color) {
  FindTargets();
  if (graphic_) graphic_->Color(color);
  if (renderer_ && renderer_->Material()) renderer_->Material()->SetColor("_Color", color);
  if (light_) {
    light_->Color(color);
    // Alpha doesn't count: {0.003, 0.003, 0.003, 1} sums to 0.009 and switches the light off.
    light_->Enabled(color.r + color.g + color.b > 0.01f);
  }
}

float TweenFillAmount::value() {
  auto* image = GetComponent<host::Image>();
  return image ? image->FillAmount() : 0;
}
void TweenFillAmount::value(const float& amount) {
  if (auto* image = GetComponent<host::Image>()) image->FillAmount(amount);
}

}  // namespace VkGUI
