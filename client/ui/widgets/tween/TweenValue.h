#pragma once
#include "ui/widgets/tween/TweenTo.h"

namespace VkGUI {

// The place in a scroll area, across where it scrolls across.
class TweenScrollRect : public TweenTo<TweenScrollRect, float> {
  DESCRIBE(TweenScrollRect, UITweener)

 public:
  float value() override;
  void value(const float& position) override;
};

// Of a slider on the object or below it.
class TweenProgressBarValue : public TweenTo<TweenProgressBarValue, float> {
  DESCRIBE(TweenProgressBarValue, UITweener)

 public:
  TweenProgressBarValue() { from = to = 1; }
  float value() override;
  void value(const float& value) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override { TweenTo::OnUpdate(std::clamp(factor, 0.0f, 1.0f), isFinished); }
};

// Of the slider on the object. From 0 to 3 it fills three times.
class TweenSlider : public TweenTo<TweenSlider, float> {
  DESCRIBE(TweenSlider, UITweener)

 public:
  bool FixSliderValueRange = true;  // keeps the part after the point of what is above 1
  float value() override { return value_; }
  void value(const float& value) override;
  void Fields(host::FieldList& f) override;

 private:
  float value_ = 0;
};

// A number that the text on the object shows.
class TweenText : public TweenTo<TweenText, float> {
  DESCRIBE(TweenText, UITweener)

 public:
  int digits = 0;  // behind the point
  float value() override { return value_; }
  void value(const float& value) override;
  void Fields(host::FieldList& f) override;

 private:
  float value_ = 0;
};

// Three numbers for whoever wants them.
class TweenVector3 : public TweenTo<TweenVector3, host::Vec3> {
  DESCRIBE(TweenVector3, UITweener)

 public:
  using Call = Func<void, const host::Vec3&, bool>;  // and whether they are the last ones
  Call valueUpdateCall;
  host::Vec3 value() override { return value_; }
  void value(const host::Vec3& value) override { value_ = value; }

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  host::Vec3 value_{0};
};

}  // namespace VkGUI
