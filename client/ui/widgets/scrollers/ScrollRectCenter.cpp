#include "ui/widgets/scrollers/ScrollRectCenter.h"

#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

using host::Vec2;

REGISTER(ScrollRectCenter);

constexpr float kHair = 0.01f;  // places that come of anchors are not exact

// A tap that halts it on its way is no drag, but it shall not rest between two rows.
void ScrollRectCenter::OnInitializePotentialDrag(host::PointerEventData& data) {
  bool onItsWay = canCheckAdaptation && Velocity() != Vec2(0);
  ScrollRect::OnInitializePotentialDrag(data);
  if (onItsWay) CheckAdaptationPos();
}

void ScrollRectCenter::OnEndDrag(host::PointerEventData& data) {
  if (data.button != host::InputButton::Left) return;
  ScrollRect::OnEndDrag(data);
  canCheckAdaptation = true;
  CheckAdaptationPos();
}

void ScrollRectCenter::CheckAdaptationPos() {
  if (!Content()) return;
  if (Vertical()) {
    if (std::abs(Velocity().y) > AdaptationMinSpeed || TargetHeight <= 0) return;
    Vec2 position = Content()->AnchoredPosition();
    float rest = std::fmod(position.y + UpOffset, TargetHeight), way = (rest > TargetHeight / 2 ? TargetHeight : 0) - rest;
    adaptationSpeed = way > 0 ? AdaptationMinSpeed : -AdaptationMinSpeed;
    adaptationTargetPos = position + Vec2(0, way);
  }
  adaptationPos = true;
}

// Reports the row on which it will rest: while it is pulled past its last row, none lies on the line.
void ScrollRectCenter::OnSpringBack() {
  adaptationPos = false;
  const bool hasToReport = std::exchange(canCheckAdaptation, false);
  if (!hasToReport || !Content()) return;
  Report(FirstRowBelow(-(Content()->AnchoredPosition().y + Overshoot(Vec2(0)).y + UpOffset), true));
}

float ScrollRectCenter::CoastingSpeed(float speed) {
  if (!canCheckAdaptation) return ScrollRect::CoastingSpeed(speed);
  if (std::abs(speed) >= AdaptationMinSpeed) return speed;
  if (speed != 0) CheckAdaptationPos();
  return 0;
}

// Hidden on its way to a row, it gets there when it shows again.
void ScrollRectCenter::OnDisable() {
  bool onItsWay = IsDragging() || (canCheckAdaptation && Velocity() != Vec2(0));
  ScrollRect::OnDisable();
  if (!onItsWay) return;
  canCheckAdaptation = true;
  CheckAdaptationPos();
}

void ScrollRectCenter::Settle(float seconds) {
  if (IsDragging()) return;
  auto outside = [&](const Vec2& shift) { return glm::dot(Overshoot(shift), Overshoot(shift)) > 0.1f; };
  if (outside(Vec2(0)) || Velocity() != Vec2(0)) return ScrollRect::Settle(seconds);
  if (!adaptationPos || !Vertical()) return;
  Vec2 position = Content()->AnchoredPosition(), step(0, seconds * adaptationSpeed);
  // Also past the target: the wheel or the owner may have moved the content meanwhile.
  bool arrives = (adaptationTargetPos.y - position.y) * glm::sign(adaptationSpeed) <= std::abs(step.y);
  if (!arrives && !outside(step)) return SetContentAnchoredPosition(position + step);
  adaptationPos = false;
  SetContentAnchoredPosition({position.x, adaptationTargetPos.y});
  Report(GetCurrentSelectGo());
}

host::GameObject* ScrollRectCenter::FirstRowBelow(float line, bool orOnIt) const {
  for (host::Transform* child : Content()->Children()) {
    host::RectTransform* row = child->rectTransform();
    if (!row || !row->gameObject()->ActiveSelf()) continue;
    float top = row->LocalPosition().y + row->Size().y * row->Pivot().y;
    if (top < line + (orOnIt ? kHair : -kHair)) return row->gameObject();
  }
  return nullptr;
}
host::GameObject* ScrollRectCenter::GetCurrentSelectGo() const {
  return Content() ? FirstRowBelow(-std::floor(Content()->AnchoredPosition().y + UpOffset), true) : nullptr;
}
void ScrollRectCenter::SendAdaptationPosEnd() {
  if (Content()) Report(FirstRowBelow(-(Content()->AnchoredPosition().y + UpOffset), false));
}
void ScrollRectCenter::Report(host::GameObject* row) {
  if (row && OnAdaptationPosEnd) OnAdaptationPosEnd(row);
}

void ScrollRectCenter::Fields(host::FieldList& f) {
  ScrollRect::Fields(f);
  f("upOffset", UpOffset);
  f("targetHeight", TargetHeight);
}
