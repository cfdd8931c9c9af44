/*
 * Computes where list entries lie and which stretch of the content is in view. CalculateItemData
 * passes the breadth of the content to Arrange, which writes X, Y, Min and Max into each entry and
 * sets the content's length. SetItemUIPosition later turns an entry's X and Y into the anchored
 * position of its view. The viewport getters rely on CalculateViewpointInContent having run after
 * the last scroll.
 */
#include "ui/widgets/lists/ListLayout.h"

#include "util/math/MathUtil.h"

using host::Vec2;
using host::Vec3;

namespace SlgGame {

REGISTER(GameListLoopLayout);

namespace {

// Of a template, by axis.
struct Gaps {
  Vec2 space{0}, before{0}, after{0};
};

Gaps GapsOf(ListLayout::Layouts layouts, int templateType) {
  const GameListLoopLayout* layout = size_t(templateType) < layouts.size() ? layouts[size_t(templateType)].get() : nullptr;
  if (!layout) return {};
  const host::RectOffset& padding = layout->Padding;
  return {{layout->Space.x, layout->Space.y}, Vec2(padding.left, padding.top), Vec2(padding.right, padding.bottom)};
}

Vec3 TopLeftOf(const host::RectTransform& rect) { return {rect.Rect().x, rect.Rect().yMax(), 0}; }

}  // namespace

void ListLayout::InitTransform(host::RectTransform* content, host::RectTransform* viewport) {
  ContentRectTransform = content;
  ViewportRectTransform = viewport;
  LastViewpointContentMin = -1;
}

void ListLayout::CalculateItemData(Entries list, bool isVertical, const Vec2& contentSize, Layouts itemLayouts) {
  // A vertical list fills its rows from left to right, so the width is the limit; a horizontal one
  // fills columns against the height.
  if (isVertical) CalculateHorizontalFirst(list, contentSize.x, itemLayouts);
  else CalculateVerticalFirst(list, contentSize.y, itemLayouts);
}

// Not by way of the world: a screen that grows from a scale of 0 has none to come back from.
void ListLayout::CalculateViewpointInContent() {
  if (!ContentRectTransform || !ViewportRectTransform) return;
  host::Rect content = ContentRectTransform->RectIn(*ViewportRectTransform);
  // With the content's top 50 above the viewport's, y is -50, which GetViewportMin negates to 50
  // for a vertical list.
  ViewpointInContentMin = TopLeftOf(*ViewportRectTransform) - Vec3(content.x, content.yMax(), 0);
}

bool ListLayout::CheckPositionChange() const { return !Utils::MathUtil::FloatEqual(GetViewportMin(), LastViewpointContentMin); }

float ListLayout::GetAxisSizeWithScale(ListItemData& entry, int axis) const {
  float size = axis == 0 ? entry.Width() : entry.Height();
  return UseChildScale ? size * entry.LocalScale()[axis] : size;
}

float ListLayout::GetStartOffset(ListItemData& entry, int axis) const {
  if (!UseChildScale) return 0;
  // A width of 100 at scale 0.5 leaves 50 over; centred, the entry shifts by 25, left aligned by
  // 0.
  return ((axis == 0 ? entry.Width() : entry.Height()) - GetAxisSizeWithScale(entry, axis)) * GetAlignmentOnAxis(axis);
}

// In a vertical list 100 wide with gaps of 10 and no padding, three entries of 45 by 20 land at
// (0, 0), (55, 0) and (0, 30), and the content becomes 50 long.
void ListLayoutAlong::Arrange(Entries list, float breadth, Layouts itemLayouts) {
  const int along = axis_, across = 1 - axis_;
  float nextRow = 0, rowStart = 0, rowLength = 0, filled = 0, end = 0;
  int type = -1;
  Gaps gaps;
  for (const auto& entry : list) {
    Vec2 size(GetAxisSizeWithScale(*entry, 0), GetAxisSizeWithScale(*entry, 1)), place;
    if (entry->TemplateType == type && filled + gaps.space[across] + size[across] <= breadth) {
      place[across] = filled + gaps.space[across];
      place[along] = rowStart;
      // A taller entry raises Max but not nextRow: after heights of 20 and 30 with a gap of 10,
      // Max is 40 while the next row starts at 30.
      rowLength = std::max(rowLength, size[along]);
      end = rowStart + rowLength + gaps.space[along];
    } else {
      if (entry->TemplateType != type) {
        // Swaps the gap after the old run for its closing padding: 60 with a gap of 10, padding of
        // 5 and then 3 before the new run gives 58.
        nextRow += gaps.after[along] - gaps.space[along];
        gaps = GapsOf(itemLayouts, type = entry->TemplateType);
        nextRow += gaps.before[along];
      }
      rowStart = nextRow;
      rowLength = std::max(size[along], 0.0f);
      place[across] = GetStartOffset(*entry, across) + gaps.before[across];
      place[along] = rowStart + GetStartOffset(*entry, along);
      nextRow = end = rowStart + rowLength + gaps.space[along];
    }
    filled = place[across] + size[across];
    entry->X = place.x;
    entry->Y = place.y;
    entry->Min = rowStart;
    entry->Max = end;
  }
  if (ContentRectTransform) ContentRectTransform->SetSize(along, end + gaps.after[along] - gaps.space[along]);
}

void ListLayoutAlong::SetItemUIPosition(ListItemUI& view) const {
  host::RectTransform* rect = view.RectTransform;
  if (!rect || !view.ItemData) return;
  // Read before the anchors move, since the size may depend on them, and then put back.
  Vec2 size = rect->Size();
  if (rect->AnchorMin() != Vec2(0, 1) || rect->AnchorMax() != Vec2(0, 1)) {
    rect->Anchors({0, 1}, {0, 1});
    rect->SizeDelta(size);
  }
  if (UseChildScale) size *= Vec2(rect->LocalScale());
  // Y counts downward but anchored positions upward: Y 30, height 20 and a pivot of 0.5 give -40.
  rect->AnchoredPosition({view.ItemData->X + size.x * rect->Pivot().x, -view.ItemData->Y - size.y * (1 - rect->Pivot().y)});
}

}  // namespace SlgGame
