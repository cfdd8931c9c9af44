/*
 * Ties the children of a container to a carousel widget that places and turns them. Sizing gathers
 * one CarouselItem per child in list_, and StartScroll hands that list to the widget; until then
 * the widget keeps its former one. Selections come back from the widget through Selected to
 * SelectItem. Without a widget OnInit logs an error and the scrolling calls do nothing.
 */
#include "ui/framework/lists/GameCarousel.h"

#include "engine/core/D.h"
#include "ui/framework/GameObjectUtil.h"

namespace VlkGame {

void GameCarousel::OnInit() {
  // What an earlier control left here lies before the template: a carousel sorts its items to the front.
  if (host::Transform* container = ContainerTransform())
    for (host::Transform* child : std::vector(container->Children()))
      if (child->Name() != TEMPLATE && child->GetComponent<VkGUI::CarouselItem>()) child->SetAsLastSibling();
  GameUIContainer::OnInit();
  carousel_ = FindCarousel();
  if (!carousel_) return D::Error("[GameCarousel] {0} has no carousel", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
  // The widget outlives a control, so it may still list the items of an earlier one.
  carousel_->listItems.clear();
  // Bound to the method and not to the SelectItem slot, which callers may therefore fill or change
  // later.
  carousel_->SelectItem = {this, &GameCarousel::Selected};
}
void GameCarousel::Selected(int index) { SelectItem(index); }

void GameCarousel::EnsureSizeOver(bool refreshLayout) {
  GameUIContainer::EnsureSizeOver(refreshLayout);
  list_.clear();
  for (int i = 0; GetChildByIndex(i); ++i) {
    GameObject* node = GetChildByIndex(i)->gameObject();
    auto* item = node->GetComponent<VkGUI::CarouselItem>();
    // A child that already has its item keeps it; only new nodes get components.
    list_.push_back(item ? item : MakeItem(node));
  }
}

void GameCarousel::StartScroll() {
  if (!carousel_) return;
  carousel_->listItems = list_;
  carousel_->Init();
}
void GameCarousel::SetStartIndex(int index) {
  if (carousel_) carousel_->startCenterIndex = index;
}
void GameCarousel::SetReClick(bool reclick) {
  if (carousel_) carousel_->needReClick = reclick;
}
void GameCarousel::ScrollToNext() {
  if (carousel_) carousel_->OnBtnRightClick();
}
// Steps to the previous item, not to the final one: a ring of four goes from 0 to 3.
void GameCarousel::ScrollToLast() {
  if (carousel_) carousel_->OnBtnLeftClick();
}
void GameCarousel::ScrollTo(int index) {
  if (carousel_ && index >= 0 && size_t(index) < list_.size()) carousel_->SetHorizontalTargetItemIndex(list_[size_t(index)]);
}

VkGUI::CarouselItem* GameScrollEllipse::MakeItem(GameObject* node) const {
  node->AddComponent<VkGUI::ScrollEllipseDrag>();
  return node->AddComponent<VkGUI::ScrollEllipseItem>();
}

VkGUI::CarouselItem* GameScrollView3D::MakeItem(GameObject* node) const {
  node->AddComponent<VkGUI::ScrollView3DDrag>();
  return node->AddComponent<VkGUI::ScrollView3DItem>();
}
void GameScrollView3D::OnInit() {
  GameCarousel::OnInit();
  if (carousel_) View()->UpdateViewItems = {this, &GameScrollView3D::Updated};
}
void GameScrollView3D::OnHide() {
  GameCarousel::OnHide();
  if (carousel_) View()->Clear();
}
void GameScrollView3D::Updated() { UpdateViewItems(); }
void GameScrollView3D::CancelDrag(bool cancel) {
  if (carousel_) View()->cancelDrag = cancel;
}
// Rounds up, so a cell that shows in part counts: 650 / 100 gives 7. Without a cell width it is 0,
// which also avoids the division.
int GameScrollView3D::GetVisualItemCount() const {
  return carousel_ && Widget() && View()->cellWidth > 0 ? int(std::ceil(Widget()->Size().x / View()->cellWidth)) : 0;
}

}  // namespace VlkGame
