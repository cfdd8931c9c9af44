#pragma once
#include "host/canvas/Layout.h"
#include "host/canvas/UIBehaviour.h"

namespace host {

// Says by hand how much room the object wants; below 0 leaves it to the other components.
class LayoutElement : public UIBehaviour, public ILayoutElement, public ILayoutIgnorer {
  DESCRIBE(LayoutElement, UIBehaviour)

 public:
  bool IgnoreLayout() const override { return ignore_; }
  void IgnoreLayout(bool ignore) { Set(ignore_, ignore); }
  float MinWidth() const override { return min_.x; }
  void MinWidth(float width) { Set(min_.x, width); }
  float MinHeight() const override { return min_.y; }
  void MinHeight(float height) { Set(min_.y, height); }
  float PreferredWidth() const override { return preferred_.x; }
  void PreferredWidth(float width) { Set(preferred_.x, width); }
  float PreferredHeight() const override { return preferred_.y; }
  void PreferredHeight(float height) { Set(preferred_.y, height); }
  float FlexibleWidth() const override { return flexible_.x; }
  void FlexibleWidth(float width) { Set(flexible_.x, width); }
  float FlexibleHeight() const override { return flexible_.y; }
  void FlexibleHeight(float height) { Set(flexible_.y, height); }
  int LayoutPriority() const override { return priority_; }
  void LayoutPriority(int priority) { Set(priority_, priority); }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    Layout::Mark(rectTransform());
  }
  Vec2 min_{-1}, preferred_{-1}, flexible_{-1};
  bool ignore_ = false;
  int priority_ = 1;
};

// Makes the object as large as its content asks for.
class ContentSizeFitter : public UIBehaviour, public ILayoutSelfController {
  DESCRIBE(ContentSizeFitter, UIBehaviour)

 public:
  enum class FitMode { Unconstrained, MinSize, PreferredSize };

  FitMode HorizontalFit() const { return fit_[0]; }
  void HorizontalFit(FitMode fit) { Set(0, fit); }
  FitMode VerticalFit() const { return fit_[1]; }
  void VerticalFit(FitMode fit) { Set(1, fit); }

  void SetLayoutHorizontal() override { Fit(0); }
  void SetLayoutVertical() override { Fit(1); }

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // The size that it takes along an axis, for what the content asks for there.
  virtual float Fitted(int axis, float asked) const { return asked; }

  FitMode fit_[2] = {};

 private:
  void Set(int axis, FitMode fit);
  void Fit(int axis);
  float fitted_[2] = {-1, -1};  // what it has taken last
};

}  // namespace host
