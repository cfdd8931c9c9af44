// A scroll or a change marks the content; the canvas's layout pass places the entries where that is needed; then those in sight
// get their views, before anything is drawn. Callbacks may change the list at any point of this.
#include "engine/core/D.h"
#include "host/canvas/Canvas.h"
#include "ui/widgets/lists/GameListLayoutGroup.h"
#include "ui/widgets/lists/GameListLoop.h"
#include "util/pools/ListPool.h"

using VlkGame::D;

namespace SlgGame {

void GameListLoop::AskForPass() {
  if (layoutGroup_) layoutGroup_->SetDirty();
}

void GameListLoop::SetDirty() {
  geometryStale_ = true;
  AskForPass();
}

void GameListLoop::RepositionNow() {
  if (!Layout) return;
  geometryStale_ = true;
  Layout->CalculateViewpointInContent();
  host::Layout::RebuildNow(Widget());
  if (applyLayoutGroup_) UpdateGroupList();
}

void GameListLoop::OnScrolled(host::Vec2) {
  if (!VisibleInHierarchy()) return;
  Layout->CalculateViewpointInContent();
  if (onPositionChange_ && Layout->CheckPositionChange()) onPositionChange_();
  // Even a hair of a row needs its view.
  if (!Layout->CheckUpdate() && sight_ == host::Vec2(Layout->GetViewportMin(), Layout->GetViewportMax())) return;
  AskForPass();
  Layout->RecordLastPosition();
}

bool GameListLoop::ViewsResized() const {
  bool resized = false;
  for (const View& view : active_) {
    view->ItemData->Measure();
    resized |= view->ItemData->Alive && view->ItemData->resized_;
  }
  return resized;
}

void GameListLoop::OnCalculateLayout() {
  if (!VisibleInHierarchy() || (!geometryStale_ && Widget()->Size() == laidOutSize_ && !ViewsResized())) return;
  Layout->CalculateItemData(entries_, isVertical_, Widget()->Size(), templateLayouts_);
  for (float reach = -INFINITY; const auto& entry : entries_)
    entry->reach_ = reach = std::max(reach, entry->Max), entry->resized_ = false;
  geometryStale_ = entriesChanged_ = false;
  laidOutSize_ = Widget()->Size();
}

// A view that grows or shrinks moves its neighbours at once.
void GameListLoop::OnUpdateLayout() {
  if (!VisibleInHierarchy() || !(applyLayoutGroup_ || ViewsResized())) return;
  UpdateGroupList(true);
  host::Canvas::ForceUpdateCanvases();
}

std::shared_ptr<ListItemData> GameListLoop::FirstInSight() const {
  std::shared_ptr<ItemData> first;
  for (const View& view : active_) {
    const auto& entry = view->ItemData;
    const bool inSight = entry->Alive && entry->Max > Layout->GetViewportMin() && entry->Min < Layout->GetViewportMax();
    if (inSight && (!first || entry->ItemIndex < first->ItemIndex)) first = entry;
  }
  return first;
}

// With `hold` entries that come in before those in sight don't push them away, whatever size they turn out to have.
void GameListLoop::UpdateGroupList(bool hold) {
  applyLayoutGroup_ = false;
  if (!VisibleInHierarchy()) return;
  auto keep = shared_from_this();
  clonesInPass_ = 0;
  int rounds = 0;
  OnCalculateLayout();
  Layout->CalculateViewpointInContent();
  const auto held = hold ? FirstInSight() : nullptr;
  const float place = held ? held->Min - Layout->GetViewportMin() : 0;
  do {  // until none of those that show now gets another size from its callback; those that never agree go on in the next frame
    OnCalculateLayout();
    Layout->CalculateViewpointInContent();  // it may have moved while the list was hidden
    if (const float pushed = held && held->Alive ? held->Min - Layout->GetViewportMin() - place : 0; std::abs(pushed) > 0.01f) {
      Widget()->AnchoredPosition(Widget()->AnchoredPosition() + (isVertical_ ? host::Vec2(0, pushed) : host::Vec2(-pushed, 0)));
      Layout->CalculateViewpointInContent();
    }
    sight_ = {Layout->GetViewportMin(), Layout->GetViewportMax()};
    ReleaseOutside(sight_.x, sight_.y);
    ShowBetween(sight_.x, sight_.y);
  } while (++rounds < 8 && VisibleInHierarchy() && ViewsResized());
}

void GameListLoop::ReleaseOutside(float min, float max) {
  auto released = Utils::ListPool<View>::Claim();
  for (size_t i = active_.size(); i-- > 0;) {
    const ItemData& entry = *active_[i]->ItemData;
    if (entry.Alive && (active_[i]->RemoveTweening() || (entry.Max >= min && entry.Min <= max))) {
      Layout->SetItemUIPosition(*active_[i]);
    } else {
      released.push_back(std::move(active_[i]));
      active_.erase(active_.begin() + long(i));
    }
  }
  for (const View& view : released) Recycle(view);
  Utils::ListPool<View>::Release(released);
}

void GameListLoop::Recycle(const View& view) {
  view->Release();
  if (HasTemplate(view->TemplateType)) slots_[size_t(view->TemplateType)].pool.push_back(view);
}

void GameListLoop::ShowBetween(float min, float max) {
  if (anchor_ < 0 || anchor_ >= Count()) anchor_ = 0;
  if (entries_.empty() || entriesChanged_) return;  // a callback has changed the list, and another pass follows
  anchorFree_ = true;
  auto at = [&](int index) -> const ItemData& { return *entries_[size_t(index)]; };
  auto countWhile = [&](auto holds) { return int(std::ranges::partition_point(entries_, holds) - entries_.begin()); };

  if (min < at(anchor_).Max) {
    int i = std::min(anchor_, countWhile([&](const auto& entry) { return entry->Min < max; }) - 1);
    for (; !entriesChanged_ && i >= 0 && min < at(i).Max; --i) UpdateActiveUI(i);
  }
  if (entriesChanged_) return;
  int i = std::max(anchor_ + 1, countWhile([&](const auto& entry) { return entry->reach_ <= min; }));
  while (i < Count() && at(i).Max <= min) ++i;
  for (; !entriesChanged_ && i < Count() && at(i).Min < max; ++i) UpdateActiveUI(i);
}

void GameListLoop::UpdateActiveUI(int index) {
  if (std::exchange(anchorFree_, false)) anchor_ = index;
  std::shared_ptr entry = entries_[size_t(index)];
  View view = entry->Active ? nullptr : GetItemUI(*entry);
  if (!view) return;
  view->ItemData = entry;
  active_.push_back(view);  // first, so that a callback can remove its own entry
  view->Refresh(entry);
  Layout->SetItemUIPosition(*view);
}

// In a list that is filled anew each row takes the view that it had: a finger may just be on it.
GameListLoop::View GameListLoop::GetItemUI(const ItemData& entry) {
  const int templateType = entry.TemplateType;
  if (!HasTemplate(templateType)) return nullptr;
  Slot& slot = slots_[size_t(templateType)];
  if (!slot.pool.empty()) {
    auto own =
        std::find_if(slot.pool.rbegin(), slot.pool.rend(), [&](const View& view) { return view->shownIndex_ == entry.ItemIndex; });
    if (own == slot.pool.rend()) own = slot.pool.rbegin();
    View view = std::move(*own);
    slot.pool.erase(std::next(own).base());
    return view;
  }
  if (clonesPerPass_ >= 1 && clonesInPass_ >= clonesPerPass_) return AskForPass(), nullptr;
  ++clonesInPass_;
  GameObject* node = GameObject::Instantiate(slot.source->gameObject(), Widget());
  host::DestroyNow(node->GetComponent<GameListLoopLayout>());
  node->transform()->LocalPose(host::Vec3(0), {1, 0, 0, 0}, slot.source->LocalScale());
  node->Name(Format("template{0}_{1}", templateType, slot.clones++));
  auto view = std::make_shared<ItemUI>(*this, node, templateType);
  MakeComponent(*view);
  if (onCreateItemUI_) onCreateItemUI_(*view, view->GetBindComponent());
  return view;
}

void GameListLoop::MakeComponent(ItemUI& view) {
  auto type = size_t(view.TemplateType);
  if (!createTypes_.empty() && type >= createTypes_.size())
    return D::Error("[GameListLoop.MakeComponent] templateType : {0} > createType count !", type);
  auto control = !createTypes_.empty() && createTypes_[type] ? createTypes_[type]() : nullptr;
  if (!control) return D::Error("[GameListLoop.MakeComponent] templateType : {0} component is null !", type);
  Make(*control, view.RectTransform->gameObject(), LogicHandler, this);
  view.SetBindComponent(std::move(control));
  if (type < updateCallBacks_.size()) view.OnItemRefresh = updateCallBacks_[type];
  if (type < disableCallBacks_.size()) view.OnItemDisable = disableCallBacks_[type];
}

}  // namespace SlgGame
