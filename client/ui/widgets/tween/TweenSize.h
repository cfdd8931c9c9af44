/*
 * Tweens a width or height in integers. TweenTo supplies the starting, the stopping and the
 * mixing, with halves rounded to the even number; a kind adds how its number is read from the
 * object and written to it.
 */
#pragma once
#include "host/canvas/RectTransform.h"
#include "ui/widgets/tween/TweenTo.h"

namespace host {
class LayoutElement;
}

namespace VkGUI {

// Of the object's rectangle, in whole units.
class TweenWidth : public TweenTo<TweenWidth, int> {
  DESCRIBE(TweenWidth, UITweener)

 public:
  bool updateTable = false;  // for the owner
  using TweenTo::Begin;
  // The using line above keeps the base's Begin visible beside this one, which would otherwise
  // hide it. The widget must not be null.
  static TweenWidth* Begin(host::RectTransform* widget, float duration, int width) {
    return Begin(widget->gameObject(), duration, width);
  }
  int value() override;
  void value(const int& width) override;
};
class TweenHeight : public TweenTo<TweenHeight, int> {
  DESCRIBE(TweenHeight, UITweener)

 public:
  bool updateTable = false;  // for the owner
  using TweenTo::Begin;
  static TweenHeight* Begin(host::RectTransform* widget, float duration, int height) {
    return Begin(widget->gameObject(), duration, height);
  }
  int value() override;
  void value(const int& height) override;
};

// What a LayoutElement asks for.
class TweenLayoutWidth : public TweenTo<TweenLayoutWidth, int> {
  DESCRIBE(TweenLayoutWidth, UITweener)

 public:
  int value() override;
  void value(const int& width) override;
};
class TweenLayoutHeight : public TweenTo<TweenLayoutHeight, int> {
  DESCRIBE(TweenLayoutHeight, UITweener)

 public:
  int value() override;
  void value(const int& height) override;
};
class TweenLayoutMinWidth : public TweenTo<TweenLayoutMinWidth, int> {
  DESCRIBE(TweenLayoutMinWidth, UITweener)

 public:
  // With no other ends set, it runs from 0 to 100.
  TweenLayoutMinWidth() { to = 100; }
  int value() override;
  void value(const int& width) override;
};

}  // namespace VkGUI
