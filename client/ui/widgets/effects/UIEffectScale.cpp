#include "ui/widgets/effects/UIEffectScale.h"

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"

REGISTER(EffectOrder);
REGISTER(UIEffectScale);

void UIEffectScale::InitRender() {
  shown_.clear();
  for (host::Renderer* renderer : gameObject()->GetComponentsInChildren<host::Renderer>(true)) shown_.push_back({renderer});
}

void UIEffectScale::RecordEffectOrder() {
  InitRender();
  for (Shown& one : shown_) one.offset = one.renderer->SortingOrder() % 100;
}
void UIEffectScale::RefreshEffectOrder() {
  InitRender();
  common_ = 0;
  auto marks = gameObject()->GetComponentsInChildren<EffectOrder>(true);
  if (marks.size() == 1 && marks[0]->gameObject() == gameObject()) common_ = marks[0]->CustomOrder;
  for (Shown& one : shown_)
    for (EffectOrder* mark : marks)
      if (one.renderer->transform()->IsChildOf(mark->transform())) one.offset += mark->CustomOrder;
}

void UIEffectScale::SetSortingOrder(int order) {
  for (const Shown& one : shown_)
    if (one.renderer) one.renderer->SortingOrder(order + one.offset);
}
void UIEffectScale::SetSortingOrderForce(int order) {
  for (const Shown& one : shown_)
    if (one.renderer) one.renderer->SortingOrder(order + common_);
}
