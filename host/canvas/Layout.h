#pragma once
// How rectangles on a canvas get their sizes and places. A rebuild goes over the tree below a layout root four times:
// widths are asked for, deepest first, then given out from the top down; then the same for heights.
#include "host/base/Math.h"

namespace host {

class RectTransform;
class UIBehaviour;

// Says how much room an object would like. Below 0 means "no opinion"; of several on one object the highest priority
// counts, and among equals the largest value.
class ILayoutElement {
 public:
  virtual void CalculateLayoutInputHorizontal() {}
  virtual void CalculateLayoutInputVertical() {}
  virtual float MinWidth() const { return -1; }
  virtual float PreferredWidth() const { return -1; }
  virtual float FlexibleWidth() const { return -1; }
  virtual float MinHeight() const { return -1; }
  virtual float PreferredHeight() const { return -1; }
  virtual float FlexibleHeight() const { return -1; }
  virtual int LayoutPriority() const { return 0; }

 protected:
  ~ILayoutElement() = default;
};

// Sets sizes and places.
class ILayoutController {
 public:
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;

 protected:
  ~ILayoutController() = default;
};
// Of the object's children.
class ILayoutGroup : public ILayoutController {};
// Of the object itself; comes before the object's group.
class ILayoutSelfController : public ILayoutController {};

class ILayoutIgnorer {
 public:
  virtual bool IgnoreLayout() const = 0;

 protected:
  ~ILayoutIgnorer() = default;
};

class Layout {
 public:
  // The layout that holds the object is rebuilt before the next frame is drawn. What is marked during a rebuild has its
  // turn right after it.
  static void Mark(RectTransform* rect);
  // Rebuilds the object and what is below it at once.
  static void RebuildNow(RectTransform* rect);
  static bool IsRebuilding();

  // What the elements on the object ask for, along axis 0 (width) or 1 (height); at least 0.
  static float Min(RectTransform* rect, int axis);
  static float Preferred(RectTransform* rect, int axis);
  static float Flexible(RectTransform* rect, int axis);
  static bool Ignored(RectTransform* rect);

  // Rebuilds what is marked; called before drawing.
  static void Update();

 private:
  friend class RectTransform;
  static void ChildSwitched(RectTransform* rect);  // on or off
  // Whether a rectangle is just telling its components about a new size.
  static bool resizing_;
};

}  // namespace host
