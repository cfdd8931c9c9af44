/*
 * Marks the layout when a fitter's setting really changes, and measures the wishes of a rectangle
 * on behalf of the layout around it.
 */
#include "ui/widgets/layout/SizeFitters.h"

using host::Layout;

namespace VkGUI {

REGISTER(ContentSizeFitterEx);
REGISTER(LayoutContentSizeFitter);

void ContentSizeFitterEx::MaxSize(const host::Vec2& size) {
  if (SetStruct(maxSize_, size)) Layout::Mark(rectTransform());
}

void ContentSizeFitterEx::Fields(host::FieldList& f) {
  ContentSizeFitter::Fields(f);
  f("minSize", minSize);
  f("maxSize", maxSize_);
  f("padding", padding);
}

void LayoutContentSizeFitter::SetFit(int axis, FitMode fit) {
  // Setting the same fit again marks nothing, so callers may repeat it without causing a rebuild.
  if (ContentSizeFitterEx::SetStruct(fit_[axis], fit)) SetDirty();
}

void LayoutContentSizeFitter::Measure(int axis) {
  if (fit_[axis] == FitMode::Unconstrained) return;
  min_[axis] = preferred_[axis] = -1;  // or on its own rectangle it would hear its last answer for ever
  float min = Layout::Min(RectTransform(), axis);
  // With MinSize the minimum serves as the preferred size too: a minimum of 30 is reported as 30
  // and 30.
  preferred_[axis] = fit_[axis] == FitMode::MinSize ? min : Layout::Preferred(RectTransform(), axis);
  min_[axis] = min;
}

void LayoutContentSizeFitter::Fields(host::FieldList& f) {
  f("horizontalFit", fit_[0]);
  f("verticalFit", fit_[1]);
  f("rectTrans", rectTrans_);
}

}  // namespace VkGUI
