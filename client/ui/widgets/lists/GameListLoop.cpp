// Set-up, the entries and scrolling. GameListLoop_Views.cpp gives views to those in sight.
#include "ui/widgets/lists/GameListLoop.h"

#include "engine/core/D.h"
#include "host/canvas/ScrollRect.h"
#include "ui/framework/lists/GameUILayoutTween.h"
#include "ui/widgets/lists/GameListLayoutGroup.h"
#include "ui/widgets/lists/LayoutTweenConfig.h"

using VlkGame::D;

namespace SlgGame {

void GameListLoop::OnInit() {
  GameUIComponent::OnInit();
  host::Transform* parent = gameObject->transform()->Parent();
  // The list's node is the scrolled content: its parent is the viewport, and the ScrollRect stands
  // on the grandparent or else on the viewport. Without them the set-up stops here, which is why
  // later methods test Widget(), Layout and scrollRect_.
  viewport_ = parent && Widget() ? parent->rectTransform() : nullptr;
  if (!viewport_) return D::Error("[GameListLoop.OnInit] get viewportRectTransform error !");
  scrollRect_ = parent->Parent() ? parent->Parent()->GetComponent<host::ScrollRect>() : nullptr;
  if (!scrollRect_) scrollRect_ = parent->GetComponent<host::ScrollRect>();
  if (!scrollRect_) return D::Error("[GameListLoop.OnInit] get scrollRect error !");

  layoutGroup_ = gameObject->GetOrAddComponent<GameListLayoutGroup>();
  // The node may still carry the group of an earlier list, with that list's views below it.
  layoutGroup_->DropViews();
  layoutGroup_->m_Rect = Widget();
  layoutGroup_->OnCalculateLayout = {this, &GameListLoop::OnCalculateLayout};
  layoutGroup_->OnApplyLayout = {this, &GameListLoop::OnApplyLayout};
  layoutGroup_->OnUpdateLayout = {this, &GameListLoop::OnUpdateLayout};

  // A ScrollRect that can move horizontally makes a horizontal list, even if it can move
  // vertically too.
  isVertical_ = !scrollRect_->Horizontal();
  if (isVertical_) Layout = std::make_unique<ListLayoutY>();
  else Layout = std::make_unique<ListLayoutX>();
  Layout->InitTransform(Widget(), viewport_);
  // Has to follow the creation of Layout, to which the setters pass their values. A removal tween
  // on the node forces child scale on, while a wish made before OnInit is kept.
  UseChildScale(useChildScale_ || gameObject->GetComponent<VkGUI::LayoutItemRemoveTweenConfig>());
  ChildAlignment(host::TextAnchor::UpperLeft);
  scrollRect_->OnValueChanged += {this, &GameListLoop::OnScrolled};
  scrollRect_->DragEnded += {this, &GameListLoop::OnDragEnd};
  FindTemplates();
}

void GameListLoop::FindTemplates() {
  host::Transform* holder = Widget();
  if (holder->ChildCount() > 0 && holder->Child(0)->Name() == TEMPLATE) holder = holder->Child(0);
  // The number of children, up to NUM_TEMPLATE, bounds the numbers looked for: with 3 children
  // only 0 to 2 are tried. A missing number leaves its slot empty, so that the others keep their
  // type ids.
  slots_.assign(size_t(std::min(holder->ChildCount(), NUM_TEMPLATE)), {});
  templateLayouts_.assign(slots_.size(), {});
  for (size_t i = 0; i < slots_.size(); ++i) {
    host::Transform* source = holder->Find(Format("{0}{1}", TEMPLATE, i));
    if (!source) continue;
    source->gameObject()->SetActive(false);
    slots_[i].source = source->rectTransform();
    templateLayouts_[i] = source->GetComponent<GameListLoopLayout>();
  }
}

void GameListLoop::OnHide() {
  GameUIComponent::OnHide();
  for (const View& view : active_) view->AbandonRemoval();
}

void GameListLoop::Dispose() {
  Clear();
  GameUIComponent::Dispose();
  // active_ is emptied first, so whatever runs during Recycle finds no views left in it.
  for (const View& view : std::exchange(active_, {})) Recycle(view);
  slots_.clear();
  if (scrollRect_) {
    scrollRect_->OnValueChanged -= {this, &GameListLoop::OnScrolled};
    scrollRect_->DragEnded -= {this, &GameListLoop::OnDragEnd};
  }
  if (layoutGroup_) {
    layoutGroup_->Dispose();
    host::DestroyNow(layoutGroup_);
  }
  createTypes_.clear();
  updateCallBacks_.clear();
  disableCallBacks_.clear();
  OnOverDrag = nullptr;
}

void GameListLoop::SetUICallBack(std::vector<ControlType> createTypes, std::vector<CallBack> updateCallBackList) {
  createTypes_ = std::move(createTypes);
  updateCallBacks_ = std::move(updateCallBackList);
}

void GameListLoop::SetScrollEnable(bool enable) {
  if (scrollRect_) scrollRect_->Enabled(enable);
}

void GameListLoop::UseChildScale(bool use) {
  useChildScale_ = use;
  geometryStale_ = true;
  if (Layout) Layout->UseChildScale = use;
}

void GameListLoop::ChildAlignment(host::TextAnchor alignment) {
  childAlignment_ = alignment;
  geometryStale_ = true;
  if (Layout) Layout->ChildAlignment = alignment;
}

int GameListLoop::AddItem(int typeId) {
  AddItem(typeId, 1);
  // New entries go to the end, so the last index is that of the new one.
  return HasTemplate(typeId) ? Count() - 1 : -1;
}

void GameListLoop::AddItem(int typeId, int count) {
  if (count > 0 && !HasTemplate(typeId)) return D::Error("需要的模板类型{0}在当前层级下不存在。", typeId);
  while (count-- > 0) InsertItem(typeId, Count());
}

void GameListLoop::InsertItem(int typeId, int pos) {
  if (pos < 0) throw std::out_of_range("[GameListLoop.InsertItem] the place is negative");
  if (!HasTemplate(typeId)) return;
  const host::RectTransform& source = *slots_[size_t(typeId)].source;
  auto entry = std::make_shared<ItemData>();
  entry->TemplateType = typeId;
  entry->Max = -INFINITY;  // out of sight until it has a place: a callback that adds thousands gives no views to all of them
  entry->InitSize(source.Size().x, source.Size().y, source.LocalScale());
  // A place past the end means the end: 9 in a list of 4 becomes 4. Only a negative one throws.
  pos = std::min(pos, Count());
  entries_.insert(entries_.begin() + pos, std::move(entry));
  Renumber(pos);
}

void GameListLoop::Renumber(int from) {
  // ItemIndex has to match the place in entries_, because RemoveEntry erases by it; so each
  // insertion and removal renumbers all that follow.
  for (int i = from; i < Count(); ++i) entries_[size_t(i)]->ItemIndex = i;
  SetDirty();
}

GameListLoop::View GameListLoop::ViewOf(int pos) const {
  if (pos < 0 || pos >= Count()) return nullptr;
  // Matches by entry and not by index, and finds only entries that have a view just now; the
  // others give null.
  auto found = std::ranges::find(active_, entries_[size_t(pos)], [](const View& view) -> auto& { return view->ItemData; });
  return found != active_.end() ? *found : nullptr;
}

void GameListLoop::RemoveItem(int pos) {
  if (View view = ViewOf(pos)) RemoveItem(view.get());
  else if (pos >= 0 && pos < Count()) RemoveEntry(entries_[size_t(pos)]);
}

void GameListLoop::RemoveItem(ItemUI* itemUI) {
  auto found = std::ranges::find(active_, itemUI, &View::get);
  if (found == active_.end()) return;
  // The copies keep view and entry alive after the erase. The view leaves active_ before Recycle,
  // and the entry goes last.
  View view = *found;
  std::shared_ptr entry = view->ItemData;
  active_.erase(found);
  Recycle(view);
  RemoveEntry(entry);
}

// The callbacks of its view may have changed the list meanwhile.
void GameListLoop::RemoveEntry(std::shared_ptr<ItemData> entry) {
  // Alive guards against a second erase, at an index that may belong to another entry by now.
  if (!entry || !entry->Alive) return;
  entry->Alive = false;
  entries_.erase(entries_.begin() + entry->ItemIndex);
  Renumber(entry->ItemIndex);
}

void GameListLoop::RemoveItemWithTween(int pos, Func<void> tweenFinishCallBack) {
  if (pos < 0 || pos >= Count()) return;
  // Nobody sees a hidden list's entry go.
  const bool isSeen = VisibleInHierarchy() && gameObject->GetComponent<VkGUI::LayoutItemRemoveTweenConfig>();
  // With a tween the entry stays in the list for the time being, and a view already on its way out
  // is not started again. Without one the entry goes at once and the callback follows directly.
  if (View view = isSeen ? ViewOf(pos) : nullptr) {
    if (!view->RemoveTweening()) {
      view->CheckDoItemRemoveTween(std::move(tweenFinishCallBack));
      SetDirty();
    }
    return;
  }
  RemoveItem(pos);
  if (tweenFinishCallBack) tweenFinishCallBack();
}

// Keeps the entries that fit and changes only the end: from 5 to 3 it drops 4 and then 3, from 2
// to 5 it adds three. Entries kept also keep their old type. A negative count empties the list.
void GameListLoop::SetItemAndRefresh(int templateType, int count) {
  if (count < Count())  // without those that are on their way out
    for (const View& view : std::vector(active_))
      if (view->RemoveTweening()) view->removeTween_->ClearTweens();
  while (Count() > std::max(count, 0)) RemoveItem(Count() - 1);
  AddItem(templateType, std::max(count, 0) - Count());
  RefreshNow();
}

// Counts from 1, unlike the other methods: 1 refreshes entry 0, and 0 does nothing.
void GameListLoop::ModifyItem(int pos) {
  if (View view = pos >= 1 ? ViewOf(pos - 1) : nullptr) view->Refresh(view->ItemData);
}

void GameListLoop::RefreshNow() {
  // Goes by index and holds each view, since a refresh may run callbacks that change active_.
  for (size_t i = 0; i < active_.size(); ++i)
    if (View view = active_[i]; view->ItemData->Alive) view->Refresh(view->ItemData);
}

void GameListLoop::Clear() {
  // Views still share these entries after the list lets go of them; the flag tells that they no
  // longer belong to it.
  for (const auto& entry : entries_) entry->Alive = false;
  entries_.clear();
  jump_ = nullptr;
  for (const View& view : active_) view->AbandonRemoval();
  SetDirty();
}

void GameListLoop::ScrollToPercent(float pos) {
  jump_ = nullptr;
  if (!scrollRect_) return;
  // The ScrollRect counts 1 at the top and 0 at the bottom, so a quarter of the way down is 0.75.
  if (isVertical_) scrollRect_->VerticalNormalizedPosition(1 - pos);
  else scrollRect_->HorizontalNormalizedPosition(pos);
}

// Again while those that show now tell another size, for then the place lies elsewhere.
void GameListLoop::ScrollUntil(const Place& wanted) {
  if (!Widget() || !Layout) return;
  // A hidden list does not scroll; the wish is kept in jump_, and a later one replaces it.
  if (!VisibleInHierarchy()) return void(jump_ = wanted);
  host::Layout::RebuildNow(Widget());
  for (int round = 0; round < 8; ++round) {
    // With content of 1000 and 300 in sight, 700 are hidden: a place of 350 becomes 0.5, and the
    // INFINITY of ScrollToEnd is cut to 700, which is 1.
    const float sight = Layout->GetViewportSize(), hidden = std::max(Widget()->Size()[Axis()] - sight, 0.0f),
                place = std::clamp(wanted(sight), 0.0f, hidden);
    Layout->CalculateViewpointInContent();
    // The first round always scrolls and updates the views. Later ones stop once the place holds
    // still within 0.1, and after eight it is left as it is.
    if (round > 0 && std::abs(Layout->GetViewportMin() - place) < 0.1f) return;
    ScrollToPercent(hidden > 0 ? place / hidden : 0);
    Layout->CalculateViewpointInContent();
    host::Layout::RebuildNow(Widget());
    UpdateGroupList();
  }
}

GameListLoop::ItemUI* GameListLoop::ScrollTo(int pos, bool centred) {
  if (pos < 0 || pos >= Count()) return nullptr;
  // Holds the entry and not its index, and reads its bounds anew each round. Centred, an entry
  // from 400 to 500 with 300 in sight gives 300, so that both middles lie at 450.
  ScrollUntil([centred, entry = entries_[size_t(pos)]](float sight) {
    return centred ? (entry->Min + entry->Max - sight) / 2 : entry->Min;
  });
  return ViewOf(pos).get();
}
void GameListLoop::ScrollToEnd() {
  ScrollUntil([](float) { return INFINITY; });
}

int GameListLoop::GetCurrentPos(int fromIndex) const {
  if (entries_.empty()) return 0;
  float start = Layout->GetViewportMin();
  // The lower bound belongs to an entry and the upper to the next, so two adjoining ones never
  // both match. 0 also means that none was found, as when the sight begins in a gap.
  for (int i = std::max(fromIndex, 0); i < Count(); ++i)
    if (entries_[size_t(i)]->Min <= start && start < entries_[size_t(i)]->Max) return i;
  return 0;
}

float GameListLoop::GetScrollPercent() const { return scrollRect_ ? scrollRect_->HorizontalNormalizedPosition() : 0; }

bool GameListLoop::CanShowAllPanel() const { return Layout && Widget() && Layout->GetViewportSize() >= Widget()->Size()[Axis()]; }

void GameListLoop::SetOverDrag(Func<void, bool> onOverDrag, float threshold) {
  OnOverDrag = std::move(onOverDrag);
  OverDragThreshold = threshold;
}

void GameListLoop::OnDragEnd() {
  if (OverDragThreshold < 0 || !OnOverDrag || !Widget()) return;
  // Positive toward the end on both axes: content moves up in a vertical list but to the left in a
  // horizontal one, hence the minus.
  float scrolled = isVertical_ ? Widget()->AnchoredPosition().y : -Widget()->AnchoredPosition().x;
  // Called through a copy, so the callback may set another one while it runs. With a threshold of
  // 50 and 700 hidden, it hears false below -50 and true above 750.
  auto tell = OnOverDrag;
  if (scrolled < -OverDragThreshold) tell(false);
  else if (scrolled > std::max(Widget()->Size()[Axis()] - Layout->GetViewportSize(), 0.0f) + OverDragThreshold) tell(true);
}

}  // namespace SlgGame
