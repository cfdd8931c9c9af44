/*
 * Moves an object between two places, or towards the whole state of another object. The position
 * tweens go through PlaceOf and MoveTo, which choose the same space for reading and writing;
 * without a RectTransform that is the local one, whatever worldSpace says. TweenTransform works
 * with world position and world rotation but local scale.
 */
#include "ui/widgets/tween/TweenPlace.h"

#include "host/canvas/RectTransform.h"

using host::Vec3;

namespace VkGUI {

REGISTER(TweenPosition);
REGISTER(TweenPositionX);
REGISTER(TweenPositionY);
REGISTER(TweenRotation);
REGISTER(TweenScale);
REGISTER(TweenTransform);

Vec3 TweenedPlace::PlaceOf(const host::Component& tween) const {
  host::RectTransform* rect = tween.transform()->rectTransform();
  if (!rect) return tween.transform()->LocalPosition();
  return worldSpace ? rect->Position() : rect->AnchoredPosition3D();
}
void TweenedPlace::MoveTo(const host::Component& tween, const Vec3& position) const {
  host::RectTransform* rect = tween.transform()->rectTransform();
  if (!rect) tween.transform()->LocalPosition(position);
  else if (worldSpace) rect->Position(position);
  else rect->AnchoredPosition3D(position);
}

void TweenPosition::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("worldSpace", worldSpace);
}
void TweenPositionX::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("worldSpace", worldSpace);
}
void TweenPositionY::Fields(host::FieldList& f) {
  TweenTo::Fields(f);
  f("worldSpace", worldSpace);
}
// The other two axes are read anew at each write, so a tween for x and one for y can run on one
// object together.
void TweenPositionX::value(const float& x) {
  Vec3 position = PlaceOf(*this);
  MoveTo(*this, {x, position.y, position.z});
}
void TweenPositionY::value(const float& y) {
  Vec3 position = PlaceOf(*this);
  MoveTo(*this, {position.x, y, position.z});
}

TweenTransform* TweenTransform::Begin(host::GameObject* go, float duration, host::Transform* from, host::Transform* to) {
  auto* tween = UITweener::Begin<TweenTransform>(go, duration);
  tween->from = from;
  tween->to = to;
  // Has to be reset before EndWithoutDuration, which may take the first step at once.
  tween->known_ = false;
  tween->EndWithoutDuration();
  return tween;
}

void TweenTransform::OnUpdate(float factor, bool isFinished) {
  if (!to) return;
  host::Transform& own = *transform();
  // The object's own state is taken once per run; read again at each step, the start would follow
  // the object as it moves.
  if (!std::exchange(known_, true)) {
    position_ = own.Position();
    rotation_ = own.Rotation();
    scale_ = own.LocalScale();
  }
  own.Position(Between(from ? from->Position() : position_, to->Position(), factor));
  own.LocalScale(Between(from ? from->LocalScale() : scale_, to->LocalScale(), factor));
  // Takes the short way round: from 350 to 10 degrees it turns by 20, unlike TweenRotation.
  own.Rotation(glm::slerp(from ? from->Rotation() : rotation_, to->Rotation(), factor));
  if (parentWhenFinished && isFinished) own.Parent(to);
}

void TweenTransform::Fields(host::FieldList& f) {
  UITweener::Fields(f);
  f("from", from);
  f("to", to);
  f("parentWhenFinished", parentWhenFinished);
}

}  // namespace VkGUI
