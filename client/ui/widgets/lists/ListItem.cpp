/*
 * Binds the entries of a list to the views that show them. Refresh ties a view to an entry, shows
 * it and runs the refresh callbacks; Release runs the disable callback, unties the two, puts the
 * template's size and scale back and hides the view. While bound, an entry measures itself on the
 * view's transform and remembers the result for later. A removal tween ends through
 * OnRemoveTweenFinished, Release or AbandonRemoval, and removeTweening_ ensures that just one of
 * them handles it.
 */
#include "ui/widgets/lists/ListItem.h"

#include "engine/core/D.h"
#include "host/base/Guarded.h"
#include "host/canvas/Layout.h"
#include "ui/framework/lists/GameUILayoutTween.h"
#include "ui/widgets/lists/GameListLoop.h"

namespace SlgGame {
namespace {
int lastId = 0;
}

// Sets the current size along with the template's, so an entry that has had no view yet measures
// as its template.
void ListItemData::InitSize(float width, float height, const host::Vec3& scale) {
  size_ = {TemplateWidth = width, TemplateHeight = height};
  scale_ = TemplateScale = scale;
}

void ListItemData::Clear() {
  bool active = Active;
  *this = {};
  // The assignment above brings back the default, which is true.
  Alive = false;
  Active = active;
}

// exchange returns the old value, which is compared with the new one: a height going from 40 to 60
// sets resized_, and later equal readings leave it set.
void ListItemData::Measure() {
  if (!bindRectTransform_) return;
  resized_ |= std::exchange(size_, bindRectTransform_->Size()) != bindRectTransform_->Size();
  resized_ |= std::exchange(scale_, bindRectTransform_->LocalScale()) != bindRectTransform_->LocalScale();
}

ListItemUI::ListItemUI(GameListLoop& list, host::GameObject* node, int templateType)
    : Id(++lastId),
      Name(node->Name()),
      TemplateType(templateType),
      RectTransform(node->transform()->rectTransform()),
      list_(list) {}

ListItemUI::~ListItemUI() = default;

void ListItemUI::SetBindComponent(std::shared_ptr<VlkGame::GameUIComponent> control) {
  if (VlkGame::GameUIComponent* old = GetBindComponent())
    VlkGame::D::Error("[GameListLoop.ItemUI.SetBindComponent] curBindComponent:{0} is not null !", host::FullName(typeid(*old)));
  bindComponent_ = std::move(control);
}

void ListItemUI::Refresh(std::shared_ptr<ListItemData> entry) {
  Unbind();
  ItemData = entry;
  // Binding comes before the callbacks, so an entry measured inside them reads this view.
  entry->Active = true;
  entry->bindRectTransform_ = RectTransform;
  Show(true);
  host::Guarded([&] {  // the other rows are shown all the same
    if (OnItemRefresh) OnItemRefresh(GetBindComponent(), entry->ItemIndex, entry->TemplateType);
    if (OnItemRefreshAllData) OnItemRefreshAllData(*entry);
  });
  host::Layout::RebuildNow(RectTransform);  // the next ones lie behind what it holds now
}

void ListItemUI::Release() {
  // Both are taken out first: if a call below leads back to OnRemoveTweenFinished, it finds the
  // flag down and does nothing.
  bool removing = std::exchange(removeTweening_, false);
  Func<void> userCallBack = std::exchange(userCallBack_, {});
  if (std::shared_ptr entry = ItemData) {
    shownIndex_ = entry->ItemIndex;
    if (OnItemDisable) host::Guarded([&] { OnItemDisable(GetBindComponent(), entry->ItemIndex, entry->TemplateType); });
    Unbind();
    if (removing) removeTween_->DoDispose();
    if (RectTransform) {
      RectTransform->SetSize(0, entry->TemplateWidth);
      RectTransform->SetSize(1, entry->TemplateHeight);
      RectTransform->LocalScale(entry->TemplateScale);
    }
  }
  Show(false);
  // A removal cut short by the release still tells its caller, once the view is hidden.
  if (removing && userCallBack) userCallBack();
}

void ListItemUI::Unbind() {
  if (std::shared_ptr entry = std::move(ItemData)) {
    entry->Active = false;
    entry->bindRectTransform_ = nullptr;
  }
}

void ListItemUI::Show(bool show) {
  if (bindComponent_) {
    bindComponent_->CachedVisible(show);
    bindComponent_->SetVisible(show);
  } else if (RectTransform) {
    RectTransform->gameObject()->SetActive(show);
  }
}

void ListItemUI::CheckDoItemRemoveTween(Func<void> userCallBack) {
  if (!RectTransform || !RectTransform->gameObject()->ActiveInHierarchy()) return;
  if (!removeTween_) removeTween_ = std::make_unique<VlkGame::GameUILayoutItemRemoveTween>(list_);
  userCallBack_ = std::move(userCallBack);
  // Set before the tween runs, so that one finishing at once is still accepted by
  // OnRemoveTweenFinished.
  removeTweening_ = true;
  removeTween_->RunTween(RectTransform->gameObject(), {this, &ListItemUI::OnRemoveTweenFinished});
}

void ListItemUI::OnRemoveTweenFinished() {
  if (!std::exchange(removeTweening_, false)) return;
  // Taken before RemoveItem, because a Release of this view would empty userCallBack_ without
  // calling it, the flag being down already.
  Func<void> userCallBack = std::exchange(userCallBack_, {});
  list_.RemoveItem(this);
  if (userCallBack) userCallBack();
}

// Drops the callback uncalled, unlike the other two ways a removal ends.
void ListItemUI::AbandonRemoval() {
  userCallBack_ = nullptr;
  if (!std::exchange(removeTweening_, false)) return;
  removeTween_->ClearTweens();
  if (RectTransform && ItemData) RectTransform->LocalScale(ItemData->TemplateScale);
}

}  // namespace SlgGame
