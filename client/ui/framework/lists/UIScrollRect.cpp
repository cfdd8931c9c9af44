#include "ui/framework/lists/UIScrollRect.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/base/Guarded.h"
#include "host/canvas/InputField.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/LayoutGroup.h"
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
  if (!cache_) cache_ = GameObject::CreateWith<RectTransform>("cache")->transform()->rectTransform();
  cache_->Parent(transform(), false);
  cache_->gameObject()->SetActive(false);
  OnValueChanged += {this, &UIScrollRect::Scrolled};
  if (!Content()) return;
  if (Content()->GetComponent<host::ContentSizeFitter>()) D::Warn("Content包含ContentSizeFitter组件会影响效率需要删除");
  if (auto* layout = Content()->GetComponent<host::HorizontalOrVerticalLayoutGroup>()) {
    host::RectOffset padding = layout->Padding();
    if (dynamic_cast<host::VerticalLayoutGroup*>(layout)) padding.top = padding.bottom = 0;
    else padding.left = padding.right = 0;
    layout->Padding(padding);
  }
}

void UIScrollRect::Insert(int index, const ScrollData& data) {
  if (index < 0 || index > DataCount()) return;
  const bool refills = start_ >= DataCount();
  datas_.insert(datas_.begin() + index, data);
  if (refills || index == end_ + 1) Stay();  // there may be room for it
  if (!refills) Changed(index, 1);
}
void UIScrollRect::SetData(int index, const ScrollData& data) {
  if (index < 0 || index >= DataCount()) return;
  const ScrollData old = std::exchange(datas_[size_t(index)], data);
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
  datas_.erase(datas_.begin() + index);
  Changed(index, -1);
}
// Behind a change above them the nodes show the same data as before.
void UIScrollRect::Changed(int index, int count) {
  TrySetDirty(index);
  if (index < start_) {
    start_ += count;
    end_ += count;
  }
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
  StartAt(std::clamp(index, 0, std::max(DataCount() - 1, 0)));
  JumpFinishCallback = finish;
}
// Until the next rebuild the nodes still show what was there before, and count for nothing.
void UIScrollRect::StartAt(int index) {
  start_ = index;
  end_ = index - 1;
  offset_ = 0;
  Velocity(Vec2(0));
  dirty_ = true;
}
void UIScrollRect::Refresh() {
  Stay();
  Velocity(Vec2(0));
}
// What is in view is shown anew where it stands.
void UIScrollRect::Stay() {
  if (std::exchange(dirty_, true)) return;
  auto first = std::ranges::find_if(items_, [&](const Item& item) { return InView(item, 1); });
  if (first == items_.end()) return;
  offset_ = Offset();
  for (auto above = items_.begin(); above != first; ++above, ++start_) offset_ -= above->length;
  offset_ = std::max(offset_, 0.0f);
  std::rotate(items_.begin(), first, items_.end());
}
bool UIScrollRect::TrySetDirty(int index) {
  const bool shown = index >= start_ && index <= end_;
  if (shown) Stay();
  return shown;
}

// Items a little outside count as in view.
constexpr float kWide = 1.5f;

bool UIScrollRect::InView(const Item& shown, float size) const {
  if (!shown.node) return false;
  host::Rect item = shown.node->BoundsIn(*rectTransform());
  const host::Rect& view = rectTransform()->Rect();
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
  made->SetActive(true);
  return {made->transform()->rectTransform()};
}

void UIScrollRect::Show(Item& item, int index, bool measureZero) {
  const ScrollData data = GetData(index);  // the callback may change the list
  if (std::exchange(item.data, data) != data) host::InputField::EndWritingIn(item.node->gameObject());
  item.length = -1;
  if (OnUpdateItem && index < DataCount())
    host::Guarded([&] { item.length = OnUpdateItem(data, item.node->gameObject(), index); });  // other rows are shown all the same
  if (item.length > 0 || (item.length == 0 && !measureZero)) return;
  host::Layout::RebuildNow(item.node);
  host::Rect bounds = item.node->BoundsIn(*item.node);
  item.length = Horizontal() ? bounds.width : bounds.height;
}

void UIScrollRect::LateUpdate() {
  FollowSizes();
  if (std::erase_if(items_, [](const Item& item) { return !item.node; })) Stay();  // destroyed from outside
  if (dirty_ && prefab_) {
    if (rectTransform()->Rect().height < 10) return;  // no room yet
    Rebuild();
  }
  ScrollRect::LateUpdate();
}

// The content's edges move outward by as much.
void UIScrollRect::Lengthen(float atStart, float atEnd) {
  Vec2 low = Content()->OffsetMin(), high = Content()->OffsetMax();
  low[Axis()] -= Horizontal() ? atStart : atEnd;
  high[Axis()] += Horizontal() ? atEnd : atStart;
  Content()->OffsetMin(low);
  Content()->OffsetMax(high);
}

void UIScrollRect::LayOut() {
  host::Layout::RebuildNow(Content());
  for (Item& item : items_) item.size = SizeOf(item);
}
// Nodes may grow and shrink by themselves, as their texts change with the language.
void UIScrollRect::FollowSizes() {
  host::Layout::Update();  // before rows are added, which takes all sizes as known
  float grown = 0;
  for (Item& item : items_) {
    const float more = SizeOf(item) - item.size;
    item.length += more;
    item.size += more;
    grown += more;
  }
  if (grown != 0) Lengthen(0, grown);
}

// Brings a node to its place, one from behind the first `used`. A row keeps its own: the player may just press or write there.
void UIScrollRect::TakeFor(int index, size_t place, size_t used) {
  auto find = [&](auto suits) { return std::find_if(items_.begin() + std::ptrdiff_t(used), items_.end(), suits); };
  auto node = find([data = GetData(index)](const Item& item) { return item.data == data; });
  if (node == items_.end())
    node = find([&](const Item& item) {
      const int other = GetDataIndex(item.data);
      return other < 0 || std::abs(other - index) > int(items_.size());  // nor does another one need it
    });
  if (node == items_.end()) node = items_.insert(node, Take());
  std::rotate(items_.begin() + std::ptrdiff_t(place), node, node + 1);
}

void UIScrollRect::Rebuild() {
  dirty_ = false;
  Content()->AnchoredPosition(Vec2(0));
  Content()->SetSize(Axis(), 0);

  const float view = ViewLength(), wanted = view + offset_;
  float offset = std::exchange(offset_, 0.0f), length = 0;
  size_t used = 0;
  start_ = std::clamp(start_, 0, std::max(DataCount() - 1, 0));
  end_ = start_ - 1;
  auto show = [&](size_t place, int index) {
    TakeFor(index, place, used++);
    Item& item = items_[place];
    if (place == 0) item.node->SetAsFirstSibling();
    else item.node->SetAsLastSibling();
    Show(item, index, false);
    length += item.length;
    Lengthen(0, item.length);
  };
  while (length <= wanted && end_ < DataCount() - 1) show(used, ++end_);
  while (length <= wanted && start_ > 0) {
    show(0, --start_);
    offset += items_[0].length;
  }

  for (size_t i = used; i < items_.size(); ++i) items_[i].node->Parent(cache_, false);
  items_.resize(used);
  LayOut();
  Vec2 position(0);
  position[Axis()] = std::max(std::min(offset, length - view), 0.0f) * Factor();  // nothing but items in view
  Content()->AnchoredPosition(position);
  if (auto finish = std::exchange(JumpFinishCallback, nullptr)) {
    finish();
    Scrolled({});
  }
}

// Where more data follow, the content's end isn't the list's.
Vec2 UIScrollRect::Overshoot(const Vec2& shift) const {
  Vec2 back = ScrollRect::Overshoot(shift);
  if (back[Axis()] * Factor() > 0 ? start_ > 0 : end_ < DataCount() - 1) back[Axis()] = 0;
  return back;
}

void UIScrollRect::Scrolled(Vec2) {
  if (!prefab_ || dirty_) return;
  float view = ViewLength();
  while (Offset() < 0 && start_ > 0) {
    if (start_ > DataCount()) {  // most of it was taken out unseen
      dirty_ = true;
      return;
    }
    Add(true);
  }
  auto endsInView = [&] { return view > Content()->Size()[Axis()] - Offset(); };
  while (endsInView() && end_ < DataCount() - 1) Add(false);  // also while it is pulled: the view may have grown
  // After a turn of the wheel or a slow frame the last one may end far before the view.
  if (const Vec2 back = Overshoot(Vec2(0)); std::abs(back[Axis()]) >= view) {
    StopMovement();
    SetContentAnchoredPosition(Content()->AnchoredPosition() + back);
  }
  const bool pulled = Offset() < 0;
  if (OnUpdateToTopOrBottom && (pulled || endsInView())) OnUpdateToTopOrBottom(pulled ? 0 : 1);
}

// The next row, on a new node, or on the one at the other end where nobody sees that.
void UIScrollRect::Add(bool atStart) {
  if (items_.empty() || InView(atStart ? items_.back() : items_.front(), kWide)) {
    items_.insert(atStart ? items_.begin() : items_.end(), Take());
  } else if (atStart) {
    --end_;
    std::rotate(items_.begin(), items_.end() - 1, items_.end());
  } else {
    ++start_;
    std::rotate(items_.begin(), items_.begin() + 1, items_.end());
  }
  Item& item = atStart ? items_.front() : items_.back();
  const float left = item.length;
  if (atStart) item.node->SetAsFirstSibling();
  else item.node->SetAsLastSibling();
  Show(item, atStart ? --start_ : ++end_, true);
  if (atStart) Lengthen(item.length, -left);
  else Lengthen(-left, item.length);
  LayOut();
}

void UIScrollRect::Fields(host::FieldList& f) {
  ScrollRect::Fields(f);
  f("cache", cache_);
}

}  // namespace VlkGame
