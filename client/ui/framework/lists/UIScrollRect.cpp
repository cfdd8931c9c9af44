/*
 * Turns scrolling and data changes into rows being added, moved to the other end or parked. Two
 * paths fill the view: Scrolled adds rows one by one at an end of the content, and Rebuild sets up
 * the rows again in LateUpdate from the place held in rebuildAt_. Edits to data in view only note
 * that place through Stay, so several in one frame cost one rebuild. On both paths Show runs
 * OnUpdateItem on a node, and Lengthen stretches the content by the resulting length. Neither path
 * runs until Awake has found the template.
 */
#include "ui/framework/lists/UIScrollRect.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Guarded.h"
#include "host/base/Raised.h"
#include "host/canvas/InputField.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using host::GameObject;
using host::RectTransform;
using host::Vec2;

namespace VlkGame {

REGISTER(UIScrollRect);

void UIScrollRect::Awake() {
  host::Transform* item = Content() ? Content()->Find("Template") : nullptr;
  if (!item) return D::Error("[UIScrollRect] {0} has no content with a Template", Name());
  prefab_ = item->gameObject();
  prefab_->SetActive(false);
}

void UIScrollRect::Start() {
  // The cache is inactive, so a row is hidden simply by becoming its child and needs no switching
  // of its own.
  if (!cache_) cache_ = GameObject::CreateWith<RectTransform>("cache")->transform()->rectTransform();
  cache_->Parent(transform(), false);
  cache_->gameObject()->SetActive(false);
  OnValueChanged += {this, &UIScrollRect::Scrolled};
  if (!Content()) return;
  if (Content()->GetComponent<host::ContentSizeFitter>()) D::Warn("Content包含ContentSizeFitter组件会影响效率需要删除");
  if (auto* layout = Content()->GetComponent<host::HorizontalOrVerticalLayoutGroup>()) {
    host::RectOffset padding = layout->Padding();
    // The content's length has to equal the sum of its rows' lengths, so padding along the
    // scrolling axis goes; padding across it may stay.
    if (dynamic_cast<host::VerticalLayoutGroup*>(layout)) padding.top = padding.bottom = 0;
    else padding.left = padding.right = 0;
    layout->Padding(padding);
  }
}

void UIScrollRect::Insert(int index, const ScrollData& data) {
  if (index < 0 || index > DataCount()) return;
  if (start_ >= DataCount() || index == End()) Stay();  // there may be room for it
  // Must run before the insertion, as it compares rows with the old DataCount().
  Changed(index, 1);
  datas_.insert(datas_.begin() + index, data);
}
void UIScrollRect::SetData(int index, const ScrollData& data) {
  if (index < 0 || index >= DataCount()) return;
  const ScrollData old = std::exchange(datas_[size_t(index)], data);
  // The node takes over the new data at once, so TakeFor finds it as the row's own and Show sees
  // no change of data that would end writing in its input fields.
  for (Item& item : items_)
    if (item.data == old) item.data = data;
  TrySetDirty(index);
}
ScrollData UIScrollRect::GetData(int index) const {
  return index >= 0 && index < DataCount() ? datas_[size_t(index)] : ScrollData();
}
int UIScrollRect::GetDataIndex(const ScrollData& data) const {
  auto found = std::ranges::find(datas_, data);
  return found == datas_.end() ? -1 : int(found - datas_.begin());
}
void UIScrollRect::RemoveAt(int index) {
  if (datas_.empty()) return;
  index = std::clamp(index, 0, DataCount() - 1);
  Changed(index, -1);
  datas_.erase(datas_.begin() + index);
}
// Before rows come or go at a place: those behind it move on.
void UIScrollRect::Changed(int index, int more) {
  // Comes before the shift: Stay may record a place from the old start_, and that place then has
  // to move along with it. With start_ 5, an insertion at 2 makes it 6, and the same data stays in
  // view. A row equal to index doesn't move, so what is inserted there shows up, or the successor
  // of what was removed.
  TrySetDirty(index);
  auto follow = [&](int& row) {
    if (index < row && row < DataCount()) row += more;
  };
  follow(start_);
  if (rebuildAt_) follow(rebuildAt_->index);
}
void UIScrollRect::Remove(const ScrollData& data) {
  int index = GetDataIndex(data);
  if (index >= 0) RemoveAt(index);
}
void UIScrollRect::RemoveAll() {
  datas_.clear();
  StartAt(0);
}

void UIScrollRect::JumpTo(int index, const Func<void>& finish) {
  // On an empty list this gives 0. A second jump before the rebuild replaces both the place and
  // the callback of the first.
  StartAt(std::clamp(index, 0, std::max(DataCount() - 1, 0)));
  JumpFinishCallback = finish;
}
void UIScrollRect::StartAt(int index) {
  rebuildAt_ = {index, 0};
  Velocity(Vec2(0));
}
void UIScrollRect::Refresh() {
  Stay();
  Velocity(Vec2(0));
}
// What is in view is shown anew where it stands.
void UIScrollRect::Stay() {
  if (shows_) changed_ = true;  // the rows aren't in their places yet
  else if (!rebuildAt_) rebuildAt_ = Here();
}
// Finds the first row in view and how much of it is scrolled past. With rows of 100 and 80 and an
// offset of 130, the first is out of view and the result is the second row with 30 hidden.
UIScrollRect::Place UIScrollRect::Here() const {
  float above = 0;
  for (size_t i = 0; i < items_.size(); ++i) {
    if (InView(items_[i], 1)) return {start_ + int(i), std::max(Offset() - above, 0.0f)};
    above += items_[i].length;
  }
  return {start_, 0};
}
bool UIScrollRect::TrySetDirty(int index) {
  const bool shown = index >= start_ && index < End();
  if (shown) Stay();
  return shown;
}

// Items a little outside count as in view.
constexpr float kWide = 1.5f;

bool UIScrollRect::InView(const Item& shown, float size) const {
  if (!shown.node) return false;
  host::Rect item = shown.node->BoundsIn(*rectTransform());
  const host::Rect& view = rectTransform()->Rect();
  // Half of the extra goes to each side: at size 1.5 an item 100 high counts as 25 higher at both
  // ends.
  Vec2 more = Vec2(item.width, item.height) * (size - 1) * 0.5f;
  return item.x - more.x < view.xMax() && item.xMax() + more.x > view.x && item.y - more.y < view.yMax() &&
         item.yMax() + more.y > view.y;
}
bool UIScrollRect::IsShowIndex(int index) const {
  int at = index - start_;
  return at >= 0 && size_t(at) < items_.size() && InView(items_[size_t(at)], 1);
}

UIScrollRect::Item UIScrollRect::Take() {
  if (cache_->ChildCount() > 0) {
    host::Transform* spare = cache_->Child(0);
    spare->Parent(Content(), false);
    return {spare->rectTransform()};
  }
  GameObject* made = GameObject::Instantiate(prefab_, Content());
  // A copy of the inactive template starts inactive, unlike spares from the cache, which were
  // active when parked.
  made->SetActive(true);
  return {made->transform()->rectTransform()};
}

void UIScrollRect::Show(Item& item, int index, bool measureZero) {
  const host::Raised showing(shows_);  // the callback may change the list
  const ScrollData data = GetData(index);
  const bool isOther = !(item.data == data);
  item.data = data;
  // Stays negative if there is no callback or it fails, which leads to measuring below.
  item.length = -1;
  if (isOther) host::InputField::EndWritingIn(item.node->gameObject());
  // An earlier row's callback may have shortened the list, so the index can be past its end.
  if (OnUpdateItem && index < DataCount())
    host::Guarded([&] { item.length = OnUpdateItem(data, item.node->gameObject(), index); });  // other rows are shown all the same
  if (item.length > 0 || (item.length == 0 && !measureZero)) return;
  host::Layout::RebuildNow(item.node);
  host::Rect bounds = item.node->BoundsIn(*item.node);
  item.length = Horizontal() ? bounds.width : bounds.height;
}

void UIScrollRect::LateUpdate() {
  FollowSizes();
  const bool isBroken = std::ranges::any_of(items_, [](const Item& item) { return !item.node; });  // destroyed from outside
  if (isBroken) Stay();
  if (rebuildAt_ && prefab_) {
    // The request stays in rebuildAt_ and is tried again in the next late update.
    if (rectTransform()->Rect().height < 10) return;  // no room yet
    Rebuild();
  }
  ScrollRect::LateUpdate();
}

// The content's edges move outward by as much.
void UIScrollRect::Lengthen(float atStart, float atEnd) {
  Vec2 low = Content()->OffsetMin(), high = Content()->OffsetMax();
  // The start is the left edge, the low one, when horizontal, but the top edge, the high one, when
  // vertical.
  low[Axis()] -= Horizontal() ? atStart : atEnd;
  high[Axis()] += Horizontal() ? atEnd : atStart;
  Content()->OffsetMin(low);
  Content()->OffsetMax(high);
}

void UIScrollRect::LayOut() {
  host::Layout::RebuildNow(Content());
  // Remembers the sizes after layout, so that FollowSizes sees only what changes later.
  for (Item& item : items_) item.size = SizeOf(item);
}
// Nodes may grow and shrink by themselves, as their texts change with the language.
void UIScrollRect::FollowSizes() {
  host::Layout::Update();  // before rows are added, which takes all sizes as known
  float grown = 0;
  for (Item& item : items_) {
    const float more = SizeOf(item) - item.size;
    // Only the difference is added, because the length told by the callback may differ from the
    // node's size. Told 110 for a node of 100 that grows to 130, the row becomes 140.
    item.length += more;
    item.size += more;
    grown += more;
  }
  if (grown != 0) Lengthen(0, grown);
}

// One of the nodes from before, or a new one. A row keeps its own: the player may just press or write there.
UIScrollRect::Item UIScrollRect::TakeFor(int index, std::vector<Item>& before) {
  const ScrollData data = GetData(index);
  const int rows = int(items_.size() + before.size());
  auto isOwn = [&](const Item& item) { return item.data == data; };
  auto isNeededByNone = [&](const Item& item) {
    const int other = GetDataIndex(item.data);
    // A node whose data is still near is left for its own row. With 6 rows in all and index 10,
    // the node of row 3 may be taken, that of row 5 not.
    return other < 0 || std::abs(other - index) > rows;
  };
  auto node = std::ranges::find_if(before, isOwn);
  if (node == before.end()) node = std::ranges::find_if(before, isNeededByNone);
  if (node == before.end()) return Take();
  Item taken = std::move(*node);
  before.erase(node);
  return taken;
}

void UIScrollRect::Rebuild() {
  // Both requests are taken out first, so that a new one made by a callback survives this rebuild.
  const Place place = *std::exchange(rebuildAt_, std::nullopt);
  const Func<void> finish = std::exchange(JumpFinishCallback, nullptr);
  Content()->AnchoredPosition(Vec2(0));
  Content()->SetSize(Axis(), 0);

  std::vector<Item> before = std::exchange(items_, {});
  std::erase_if(before, [](const Item& item) { return !item.node; });
  start_ = std::clamp(place.index, 0, std::max(DataCount() - 1, 0));
  const float view = ViewLength(), wanted = view + place.hidden;
  float length = 0, hidden = place.hidden;
  // Goes on past an exact fit. With a view of 300, 30 hidden and rows of 100, four rows are made.
  while (length <= wanted && End() < DataCount()) {
    const int index = End();
    Item& item = items_.emplace_back(TakeFor(index, before));
    item.node->SetAsLastSibling();
    Show(item, index, false);
    Lengthen(0, item.length);
    length += item.length;
  }
  // Near the end of the data, rows before the place fill what is left. Jumping to the last of ten
  // rows of 100 in a view of 300 adds three before it; hidden becomes 300, but the position is
  // held to 400 - 300 = 100, so the last three are in view.
  while (length <= wanted && start_ > 0) {
    Item& item = *items_.insert(items_.begin(), TakeFor(start_ - 1, before));
    --start_;
    item.node->SetAsFirstSibling();
    Show(item, start_, false);
    Lengthen(0, item.length);
    length += item.length;
    hidden += item.length;
  }

  for (const Item& unused : before) unused.node->Parent(cache_, false);
  LayOut();
  Vec2 position(0);
  position[Axis()] = std::max(std::min(hidden, length - view), 0.0f) * Factor();  // nothing but items in view
  Content()->AnchoredPosition(position);
  if (std::exchange(changed_, false)) Stay();
  if (!finish) return;
  finish();
  Scrolled({});
}

// Where more data follow, the content's end isn't the list's.
Vec2 UIScrollRect::Overshoot(const Vec2& shift) const {
  Vec2 back = ScrollRect::Overshoot(shift);
  const bool isAtStart = back[Axis()] * Factor() > 0;
  const bool goesOn = isAtStart ? start_ > 0 : End() < DataCount();
  if (goesOn) back[Axis()] = 0;
  return back;
}

void UIScrollRect::Scrolled(Vec2) {
  // While a rebuild is due, items_ may not match datas_, so no rows are added.
  if (!prefab_ || rebuildAt_) return;
  const float view = ViewLength();
  if (Offset() < 0 && start_ > DataCount()) return Stay();  // most of it was taken out unseen
  while (Offset() < 0 && start_ > 0) Add(true);
  auto endsInView = [&] { return view > Content()->Size()[Axis()] - Offset(); };
  while (endsInView() && End() < DataCount()) Add(false);  // also while it is pulled: the view may have grown
  if (std::exchange(changed_, false)) Stay();
  // After a turn of the wheel or a slow frame the last one may end far before the view.
  if (const Vec2 back = Overshoot(Vec2(0)); std::abs(back[Axis()]) >= view) {
    StopMovement();
    SetContentAnchoredPosition(Content()->AnchoredPosition() + back);
  }
  const bool pulled = Offset() < 0;
  // A list shorter than the view counts as at its end, so it reports 1 unless pulled at the start.
  if (OnUpdateToTopOrBottom && (pulled || endsInView())) OnUpdateToTopOrBottom(pulled ? 0 : 1);
}

// The next row, on a new node, or on the one at the other end where nobody sees that.
void UIScrollRect::Add(bool atStart) {
  const bool needsNode = items_.empty() || InView(atStart ? items_.back() : items_.front(), kWide);
  Item item;
  if (needsNode) {
    item = Take();
  } else if (atStart) {
    item = std::move(items_.back());
    items_.pop_back();
  } else {
    item = std::move(items_.front());
    items_.erase(items_.begin());
    ++start_;
  }
  // What the content loses at the other end; 0 for a node from Take.
  const float left = item.length;
  if (atStart) {
    --start_;
    item.node->SetAsFirstSibling();
  } else {
    item.node->SetAsLastSibling();
  }
  // End() doesn't count the new row yet, so it is that row's index.
  const int index = atStart ? start_ : End();
  Item& shown = *items_.insert(atStart ? items_.begin() : items_.end(), std::move(item));
  Show(shown, index, true);
  // A row of 80 put first on a node that was 100 long at the end adds 80 at the start and takes
  // 100 off the end.
  if (atStart) Lengthen(shown.length, -left);
  else Lengthen(-left, shown.length);
  // Places must be up to date before the next call asks InView about the row at the other end.
  LayOut();
}

// The copy gets data of its own.
void UIScrollRect::OnCopied(const host::Copies& copies) {
  ScrollRect::OnCopied(copies);
  for (const Item& item : items_)
    if (auto* row = copies.Of(item.node.get())) host::DestroyNow(row->gameObject());
}

void UIScrollRect::Fields(host::FieldList& f) {
  ScrollRect::Fields(f);
  f("cache", cache_);
}

}  // namespace VlkGame
