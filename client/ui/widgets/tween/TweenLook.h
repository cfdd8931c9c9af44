#pragma once
#include "ui/widgets/tween/TweenTo.h"

namespace host {
class CanvasGroup;
class Graphic;
class Image;
class Light;
class Renderer;
}  // namespace host

namespace VkGUI {

// Something else that can be faded.
class ITweenAlphaTarget {
 public:
  virtual float Alpha() const = 0;
  virtual void Alpha(float alpha) = 0;

 protected:
  ~ITweenAlphaTarget() = default;
};

// Fades the first there is on the object or below it: a canvas group, a graphic, an ITweenAlphaTarget.
class TweenAlpha : public TweenTo<TweenAlpha, float> {
  DESCRIBE(TweenAlpha, UITweener)

 public:
  TweenAlpha() { from = to = 1; }
  float value() override;
  void value(const float& alpha) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override { TweenTo::OnUpdate(std::clamp(factor, 0.0f, 1.0f), isFinished); }

 private:
  void FindTarget();
  Ref<host::CanvasGroup> group_;
  Ref<host::Graphic> graphic_;
  Ref<host::Component> other_;
};

// Of the graphic, the renderer's own material and the light on the object. A light that gets black goes out.
class TweenColor : public TweenTo<TweenColor, host::Color> {
  DESCRIBE(TweenColor, UITweener)

 public:
  host::Color value() override;
  void value(const host::Color& color) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override { TweenTo::OnUpdate(std::clamp(factor, 0.0f, 1.0f), isFinished); }

 private:
  void FindTargets();
  Ref<host::Graphic> graphic_;
  Ref<host::Renderer> renderer_;
  Ref<host::Light> light_;
};

// Of an image.
class TweenFillAmount : public TweenTo<TweenFillAmount, float> {
  DESCRIBE(TweenFillAmount, UITweener)

 public:
  float value() override;
  void value(const float& amount) override;
};

}  // namespace VkGUI
