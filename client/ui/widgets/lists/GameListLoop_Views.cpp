// A change marks the content, and the canvas's layout pass places the entries anew. After each pass those in sight get their
// views, if any of that has changed, before anything is drawn. Callbacks may change the list at any point of this.
#include "engine/core/D.h"
#include "host/canvas/Canvas.h"
#include "ui/widgets/lists/GameListLayoutGroup.h"
#include "ui/widgets/lists/GameListLoop.h"
#include "util/pools/ListPool.h"

using VlkGame::D;

namespace SlgGame {

void GameListLoop::SetDirty() {
  geometryStale_ = true;
  if (layoutGroup_) layoutGroup_->SetDirty();
}

void GameListLoop::RepositionNow() {
  if (!Layout) return;
  geometryStale_ = true;
  Layout->CalculateViewpointInContent();
  host::Layout::RebuildNow(Widget());
  UpdateGroupList();
}

void GameListLoop::OnScrolled(host::Vec2) {
  if (!VisibleInHierarchy()) return;
  Layout->CalculateViewpointInContent();
  if (onPositionChange_ && Layout->CheckPositionChange()) onPositionChange_();
  if (!Layout->CheckUpdate()) return;
  sight_ = kNever;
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
  for (float reach = -INFINITY; const auto& entry : entries_) {
    entry->reach_ = reach = std::max(reach, entry->Max);
    entry->resized_ = false;
  }
  geometryStale_ = false;
  laidOutSize_ = Widget()->Size();
}

// Even a hair of a row needs its view, and one that grows or shrinks moves its neighbours at once.
void GameListLoop::OnUpdateLayout() {
  if (!VisibleInHierarchy()) return;
  if (const Place jump = std::exchange(jump_, nullptr)) ScrollUntil(jump);
  if (!geometryStale_ && Sight() == sight_ && !ViewsResized()) return;
  UpdateGroupList(true);
  host::Canvas::ForceUpdateCanvases();
}

host::Vec2 GameListLoop::Sight() const {
  Layout->CalculateViewpointInContent();
  return {Layout->GetViewportMin(), Layout->GetViewportMax()};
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
  if (!VisibleInHierarchy()) return;
  auto keep = shared_from_this();
  clonesInPass_ = 0;
  int rounds = 0;
  OnCalculateLayout();
  sight_ = Sight();
  const auto held = hold ? FirstInSight() : nullptr;
  const float place = held ? held->Min - sight_.x : 0;
  do {  // until none of those that show now gets another size from its callback; those that never agree go on in the next frame
    OnCalculateLayout();
    const float pushed = held && held->Alive ? held->Min - Sight().x - place : 0;
    if (std::abs(pushed) > 0.01f) {
      const host::Vec2 back = isVertical_ ? host::Vec2(0, pushed) : host::Vec2(-pushed, 0);
      Widget()->AnchoredPosition(Widget()->AnchoredPosition() + back);
    }
    sight_ = Sight();
    ReleaseOutside(sight_.x, sight_.y);
    ShowBetween(sight_.x, sight_.y);
  } while (++rounds < 8 && VisibleInHierarchy() && (geometryStale_ || ViewsResized()));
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
  const auto first = std::ranges::partition_point(entries_, [&](const auto& entry) { return entry->reach_ <= min; });
  for (auto i = size_t(first - entries_.begin()); i < entries_.size() && entries_[i]->Min < max; ++i)
    if (entries_[i]->Max > min) UpdateActiveUI(entries_[i]);
}

void GameListLoop::UpdateActiveUI(std::shared_ptr<ItemData> entry) {
  View view = entry->Active ? nullptr : GetItemUI(*entry);
  if (!view) return;
  view->ItemData = entry;
  active_.push_back(view);  // first, so that a callback can remove its own entry
  view->Refresh(entry);
  Layout->SetItemUIPosition(*view);
}

// In a list that is filled anew each row takes the view that it had, for a finger may just be on it, or else one from far away.
GameListLoop::View GameListLoop::GetItemUI(const ItemData& entry) {
  const int templateType = entry.TemplateType;
  if (!HasTemplate(templateType)) return nullptr;
  Slot& slot = slots_[size_t(templateType)];
  if (!slot.pool.empty()) {
    auto suits = [&](const View& view) {
      const int away = std::abs(view->shownIndex_ - entry.ItemIndex);
      return away == 0 ? INT_MAX : away;
    };
    auto best = std::max_element(slot.pool.rbegin(), slot.pool.rend(),
                                 [&](const View& one, const View& other) { return suits(one) < suits(other); });
    View view = std::move(*best);
    slot.pool.erase(std::next(best).base());
    return view;
  }
  if (clonesPerPass_ >= 1 && clonesInPass_ >= clonesPerPass_) {
    sight_ = kNever;
    return nullptr;
  }
  ++clonesInPass_;
  GameObject* node = GameObject::Instantiate(slot.source->gameObject(), Widget());
  layoutGroup_->AddView(node);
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
