#pragma once
#include "ui/widgets/tween/TweenTo.h"

namespace host {
class Slider;
class TextGraphic;
}  // namespace host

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
  static TweenProgressBarValue* Begin(host::GameObject* go, float duration, float from, float to, float startDelay = 0) {
    return BeginBetween(go, duration, startDelay, from, to);
  }
  float value() override;
  void value(const float& value) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override { TweenTo::OnUpdate(std::clamp(factor, 0.0f, 1.0f), isFinished); }

 private:
  host::Slider* Bar();
  Ref<host::Slider> bar_;
};

// Of the slider on the object. From 0 to 3 it fills three times.
class TweenSlider : public TweenTo<TweenSlider, float> {
  DESCRIBE(TweenSlider, UITweener)

 public:
  bool FixSliderValueRange = true;  // keeps the part after the point of what is above 1
  bool NeedCarry = false;           // for the owner
  static TweenSlider* Begin(host::Slider* slider, float duration, float delay, float from, float to);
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
  static TweenText* Begin(host::TextGraphic* label, float duration, float delay, float from, float to);
  float value() override { return value_; }
  void value(const float& value) override;
  void Fields(host::FieldList& f) override;

 protected:
  virtual host::TextGraphic* Label() const;

 private:
  float value_ = 0;
};
// The same for the text mesh, where the object has both kinds.
class TweenTextMesh : public TweenText {
  DESCRIBE(TweenTextMesh, TweenText)

 protected:
  host::TextGraphic* Label() const override;
};

// Of the sound source on the object, which is switched off while it is as good as silent.
class TweenVolume : public TweenTo<TweenVolume, float> {
  DESCRIBE(TweenVolume, UITweener)

 public:
  float value() override;
  void value(const float& volume) override;
};

// Three numbers for whoever wants them.
class TweenVector3 : public TweenTo<TweenVector3, host::Vec3> {
  DESCRIBE(TweenVector3, UITweener)

 public:
  using Call = Func<void, const host::Vec3&, bool>;  // and whether they are the last ones
  Call valueUpdateCall;
  static TweenVector3* Begin(host::GameObject* go, float duration, float delay, const host::Vec3& from, const host::Vec3& to,
                             Call valueUpdateCall = {});
  host::Vec3 value() override { return value_; }
  void value(const host::Vec3& value) override { value_ = value; }

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  host::Vec3 value_{0};
};

}  // namespace VkGUI
