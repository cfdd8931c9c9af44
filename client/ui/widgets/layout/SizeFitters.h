/*
 * Two ways to follow the size of some content. One is a fitter that bounds and pads the size its
 * base class is about to give the object. The other sizes nothing itself: it measures a rectangle,
 * its own or another, during the layout pass and hands the result to the parent's layout as its
 * own wish. Its setters and changes of its state or parent mark the layout, so that the wish is
 * measured again.
 */
#pragma once
#include "host/canvas/LayoutElement.h"
#include "host/canvas/RectTransform.h"

namespace VkGUI {

// Makes its object as large as the content asks for, within bounds, and adds a padding.
class ContentSizeFitterEx : public host::ContentSizeFitter {
  DESCRIBE(ContentSizeFitterEx, host::ContentSizeFitter)

 public:
  // Plain fields: writing them marks no layout, unlike MaxSize, so set them before something else
  // causes a rebuild.
  host::Vec2 minSize{0}, padding{0};

  const host::Vec2& MaxSize() const { return maxSize_; }
  void MaxSize(const host::Vec2& size);

  // True where that was a change.
  template <class T>
  static bool SetStruct(T& current, const T& value) {
    const bool changes = current != value;
    current = value;
    return changes;
  }
  void Fields(host::FieldList& f) override;

 protected:
  float Fitted(int axis, float asked) const override {
    // The lower bound wins where the two cross: at least 100 and at most 80 gives 100. Padding
    // comes on top, so the result may exceed maxSize_.
    return std::max(minSize[axis], std::min(asked, maxSize_[axis])) + padding[axis];
  }

 private:
  host::Vec2 maxSize_{1000};
};

// Asks the layout around it for the sizes that another rectangle asks for.
class LayoutContentSizeFitter : public host::UIBehaviour,
                                public host::ILayoutElement,
                                public host::ILayoutGroup,
                                public host::ILayoutIgnorer {
  DESCRIBE(LayoutContentSizeFitter, host::UIBehaviour)

 public:
  using FitMode = host::ContentSizeFitter::FitMode;

  FitMode HorizontalFit() const { return fit_[0]; }
  void HorizontalFit(FitMode fit) { SetFit(0, fit); }
  FitMode VerticalFit() const { return fit_[1]; }
  void VerticalFit(FitMode fit) { SetFit(1, fit); }
  host::RectTransform* RectTransform() const { return rectTrans_ ? rectTrans_.get() : rectTransform(); }
  void RectTransform(host::RectTransform* rect) {
    rectTrans_ = rect;
    SetDirty();
  }

  void CalculateLayoutInputHorizontal() override { Measure(0); }
  void CalculateLayoutInputVertical() override { Measure(1); }
  // Applying the layout changes no rectangle here; it only refreshes the measured values.
  void SetLayoutHorizontal() override { Measure(0); }
  void SetLayoutVertical() override { Measure(1); }
  float MinWidth() const override { return min_.x; }
  float MinHeight() const override { return min_.y; }
  float PreferredWidth() const override { return preferred_.x; }
  float PreferredHeight() const override { return preferred_.y; }
  int LayoutPriority() const override { return 1; }
  bool IgnoreLayout() const override { return false; }
  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override {
    UIBehaviour::OnEnable();
    SetDirty();
  }
  void OnDisable() override {
    UIBehaviour::OnDisable();
    SetDirty();
  }
  void OnParentChanged() override { SetDirty(); }

 private:
  // Marks its own rectangle even when it measures another, for it is here that the wish is
  // reported.
  void SetDirty() { host::Layout::Mark(rectTransform()); }
  void SetFit(int axis, FitMode fit);
  void Measure(int axis);

  FitMode fit_[2] = {};
  Ref<host::RectTransform> rectTrans_;
  // Both stay -1 on an axis that never had a fit.
  host::Vec2 min_{-1}, preferred_{-1};
};

}  // namespace VkGUI
