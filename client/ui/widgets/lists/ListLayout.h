#pragma once
// Where the entries of a GameListLoop lie. Entries of one template fill a row (in a horizontal list a column); another
// template begins a new one. A row is as high as its first entry.
#include <span>

#include "host/canvas/LayoutGroup.h"
#include "ui/widgets/lists/ListItem.h"

namespace SlgGame {

struct ListLoopSpace {
  float x = 0, y = 0;
  void Fields(host::FieldList& f) {
    f("x", x);
    f("y", y);
  }
};

// On a template: the gaps between its entries, and the padding around each run of them.
class GameListLoopLayout : public host::Component {
  DESCRIBE(GameListLoopLayout, host::Component)

 public:
  ListLoopSpace Space;
  host::RectOffset Padding;
  void Fields(host::FieldList& f) override {
    f("Space", Space);
    f("Padding", Padding);
  }
};

class ListLayout {
 public:
  using Entries = std::span<const std::shared_ptr<ListItemData>>;
  using Layouts = std::span<const Ref<GameListLoopLayout>>;  // by template type

  virtual ~ListLayout() = default;

  Ref<host::RectTransform> ContentRectTransform, ViewportRectTransform;
  float LastViewpointContentMin = -1;
  host::Vec3 ViewpointInContentMin{0};  // from the content's top left corner to the viewport's
  bool UseChildScale = false;
  host::TextAnchor ChildAlignment = host::TextAnchor::UpperLeft;  // of a scaled view in its slot

  void InitTransform(host::RectTransform* content, host::RectTransform* viewport);

  // Also gives the content its length.
  virtual void CalculateItemData(Entries list, bool isVertical, const host::Vec2& contentSize, Layouts itemLayouts);
  virtual void CalculateVerticalFirst(Entries /*list*/, float /*contentSize*/, Layouts /*itemLayouts*/) {}
  virtual void CalculateHorizontalFirst(Entries /*list*/, float /*contentSize*/, Layouts /*itemLayouts*/) {}

  // Along the list, as of the last CalculateViewpointInContent.
  virtual float GetViewportSize() const { return 0; }
  virtual float GetViewportMin() const { return 0; }
  virtual float GetViewportMax() const { return 0; }
  void CalculateViewpointInContent();

  // Whether it has moved since RecordLastPosition: far enough for an update, or at all.
  virtual bool CheckUpdate() const { return false; }
  bool CheckPositionChange() const;
  void RecordLastPosition() { LastViewpointContentMin = GetViewportMin(); }
  void ForceUpdate() { LastViewpointContentMin += 1.1f; }

  virtual void SetItemUIPosition(ListItemUI& /*view*/) const {}
  float GetAxisSizeWithScale(ListItemData& entry, int axis) const;
  float GetStartOffset(ListItemData& entry, int axis) const;
  float GetAlignmentOnAxis(int axis) const { return float(axis == 0 ? int(ChildAlignment) % 3 : int(ChildAlignment) / 3) * 0.5f; }
};

// Both directions: the list runs along axis 0 (x) or 1 (y).
class ListLayoutAlong : public ListLayout {
 public:
  float GetViewportSize() const override { return ViewportRectTransform ? ViewportRectTransform->Size()[axis_] : 0; }
  float GetViewportMin() const override { return axis_ == 0 ? ViewpointInContentMin.x : -ViewpointInContentMin.y; }
  float GetViewportMax() const override { return GetViewportMin() + GetViewportSize(); }
  bool CheckUpdate() const override { return std::abs(GetViewportMin() - LastViewpointContentMin) > threshold_; }
  void SetItemUIPosition(ListItemUI& view) const override;

 protected:
  ListLayoutAlong(int axis, float threshold) : axis_(axis), threshold_(threshold) {}
  void Arrange(Entries list, float breadth, Layouts itemLayouts);

 private:
  int axis_;
  float threshold_;
};

class ListLayoutX : public ListLayoutAlong {
 public:
  static constexpr float Threshold = 0.1f;
  ListLayoutX() : ListLayoutAlong(0, Threshold) {}
  void CalculateVerticalFirst(Entries list, float contentSize, Layouts itemLayouts) override {
    Arrange(list, contentSize, itemLayouts);
  }
};

class ListLayoutY : public ListLayoutAlong {
 public:
  ListLayoutY() : ListLayoutAlong(1, 1) {}
  void CalculateHorizontalFirst(Entries list, float contentSize, Layouts itemLayouts) override {
    Arrange(list, contentSize, itemLayouts);
  }
};

}  // namespace SlgGame
