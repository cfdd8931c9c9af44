/*
 * Mixes two values by a factor and builds on that the tweens that move one value. A kind supplies
 * one value() to read and one to write; Begin starts from what is read, BeginBetween from a given
 * value, and both store the ends through Set. A step then arrives in OnUpdate with a factor
 * already shaped by easing and curve.
 */
#pragma once
#include "host/base/Math.h"
#include "ui/widgets/tween/UITweener.h"

namespace VkGUI {

inline float Between(float from, float to, float factor) { return from * (1 - factor) + to * factor; }
// Halves go to the even number.
inline int Between(int from, int to, float factor) { return int(std::nearbyint(Between(float(from), float(to), factor))); }
inline host::Vec3 Between(const host::Vec3& from, const host::Vec3& to, float factor) { return from * (1 - factor) + to * factor; }
inline host::Color Between(const host::Color& from, const host::Color& to, float factor) {
  return {Between(from.r, to.r, factor), Between(from.g, to.g, factor), Between(from.b, to.b, factor),
          Between(from.a, to.a, factor)};
}

// Base of the tweens that move one value of their object from one to another.
template <class Kind, class Value>
class TweenTo : public UITweener {
 public:
  Value from{}, to{};

  // What the object shows now.
  virtual Value value() = 0;
  virtual void value(const Value& value) = 0;

  using UITweener::Stop;
  void Stop(const Value& last) {
    Stop();
    // Written straight, past easing and curve, so StopToEnd shows `to` itself even where the curve
    // ends elsewhere.
    value(last);
  }
  void StopToEnd() override { Stop(to); }
  void SetStartToCurrentValue() override { from = value(); }
  void SetEndToCurrentValue() override { to = value(); }
  void SetCurrentValueToStart() { value(from); }
  void SetCurrentValueToEnd() { value(to); }

  // From where the object is now; at once without a duration.
  static Kind* Begin(host::GameObject* go, float duration, const Value& target, Kind* candidate = nullptr) {
    Kind* tween = UITweener::Begin<Kind>(go, duration, candidate);
    tween->Set(tween->value(), target);
    return tween;
  }

  void Fields(host::FieldList& f) override {
    UITweener::Fields(f);
    f("from", from);
    f("to", to);
  }

 protected:
  static Kind* BeginBetween(host::GameObject* go, float duration, float delay, const Value& from, const Value& to) {
    Kind* tween = UITweener::Begin<Kind>(go, duration);
    tween->delay = delay;
    tween->Set(from, to);
    return tween;
  }
  void Set(const Value& start, const Value& end) {
    from = start;
    to = end;
    // Comes last: without a duration it samples the end at once, whatever the delay, and needs
    // both values.
    EndWithoutDuration();
  }
  void OnUpdate(float factor, bool) override { value(Between(from, to, factor)); }
};

}  // namespace VkGUI
