/*
 * Gives the size tweens their reads and writes, in whole numbers over components that hold floats.
 * Width and height go through Size to the RectTransform, the layout tweens through Wish to the
 * LayoutElement. Where the component is missing, a read gives 0 and a write does nothing, so the
 * tween runs on without effect.
 */
#include "ui/widgets/tween/TweenSize.h"

#include "host/base/Numbers.h"
#include "host/canvas/LayoutElement.h"
#include "host/canvas/RectTransform.h"

using host::LayoutElement;
using host::Truncate;

namespace VkGUI {

REGISTER(TweenWidth);
REGISTER(TweenHeight);
REGISTER(TweenLayoutWidth);
REGISTER(TweenLayoutHeight);
REGISTER(TweenLayoutMinWidth);

namespace {

// Axis 0 is the width, 1 the height.
int Size(const host::Component& tween, int axis) {
  host::RectTransform* rect = tween.transform()->rectTransform();
  return rect ? Truncate(rect->SizeDelta()[axis]) : 0;
}
void Size(const host::Component& tween, int axis, int value) {
  host::RectTransform* rect = tween.transform()->rectTransform();
  if (!rect) return;
  // Reads both axes and replaces one, so width and height can be tweened together.
  host::Vec2 size = rect->SizeDelta();
  size[axis] = float(value);
  rect->SizeDelta(size);
}

using Read = float (LayoutElement::*)() const;
using Write = void (LayoutElement::*)(float);
int Wish(const host::Component& tween, Read read) {
  auto* element = tween.GetComponent<LayoutElement>();
  return element ? Truncate((element->*read)()) : 0;
}
void Wish(const host::Component& tween, Write write, int value) {
  if (auto* element = tween.GetComponent<LayoutElement>()) (element->*write)(float(value));
}

}  // namespace

int TweenWidth::value() { return Size(*this, 0); }
void TweenWidth::value(const int& width) { Size(*this, 0, width); }
int TweenHeight::value() { return Size(*this, 1); }
void TweenHeight::value(const int& height) { Size(*this, 1, height); }

// PreferredWidth names both a getter and a setter; the cast to Read or Write picks which of them
// to point at.
int TweenLayoutWidth::value() { return Wish(*this, Read(&LayoutElement::PreferredWidth)); }
void TweenLayoutWidth::value(const int& width) { Wish(*this, Write(&LayoutElement::PreferredWidth), width); }
int TweenLayoutHeight::value() { return Wish(*this, Read(&LayoutElement::PreferredHeight)); }
void TweenLayoutHeight::value(const int& height) { Wish(*this, Write(&LayoutElement::PreferredHeight), height); }
int TweenLayoutMinWidth::value() { return Wish(*this, Read(&LayoutElement::MinWidth)); }
void TweenLayoutMinWidth::value(const int& width) { Wish(*this, Write(&LayoutElement::MinWidth), width); }

}  // namespace VkGUI
