/*
 * Computes easing curves from a few basic ones that start slowly. Out turns such a curve round so
 * that it ends slowly, and InOut joins half of each; Ease picks the combination for a type.
 */
#include "host/animation/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace host {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// With Quad at 0.25 this is 1 - 0.75 * 0.75 = 0.4375.
template <class In>
float Out(In in, float t) {
  return 1 - in(1 - t);
}
// Both halves run the curve at double pace and half height and meet at 0.5. With Quad, 0.25 gives
// 0.125 and 0.75 gives 0.875.
template <class In>
float InOut(In in, float t) {
  return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float Expo(float t) { return std::exp2(10 * (t - 1)); }
// Needs t from -1 to 1, or the root is of a negative number.
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
// Four arcs of one parabola, seen from the end, which touch 0 where they meet. At t = 0.5, u falls
// in the second: 1 - (0.015625 + 0.75) = 0.234375.
float Bounce(float t) {
  float u = 1 - t;
  auto arc = [&](float middle, float height) { return 1 - (7.5625f * (u - middle) * (u - middle) + height); };
  if (u < 0.3636364f) return arc(0, 0);
  if (u < 0.7272727f) return arc(0.5454546f, 0.75f);
  if (u < 0.9090909f) return arc(0.8181818f, 0.9375f);
  return arc(0.9545454f, 0.984375f);
}
// Below 0 until t = s / (s + 1), which is about 0.63 for 1.70158.
template <int overshoot>  // in millionths
float Back(float t) {
  constexpr float s = overshoot / 1e6f;
  return t * t * ((s + 1) * t - s);
}
float Elastic(float t) {
  if (t == 0 || t == 1) return t;
  // The swing doubles with every tenth of t. The shift of 0.075 is a quarter of the period 0.3, so
  // the sine is -1 at t = 1 and the curve arrives at 1.
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * kPi / 0.3f);
}
float Spring(float t) { return (std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t)); }

}  // namespace

float Ease(EaseType type, float t) {
  using enum EaseType;
  switch (type) {
    case easeInQuad: return Quad(t);
    case easeOutQuad: return Out(Quad, t);
    case easeInOutQuad: return InOut(Quad, t);
    case easeInCubic: return Cubic(t);
    case easeOutCubic: return Out(Cubic, t);
    case easeInOutCubic: return InOut(Cubic, t);
    case easeInQuart: return Quart(t);
    case easeOutQuart: return Out(Quart, t);
    case easeInOutQuart: return InOut(Quart, t);
    case easeInQuint: return Quint(t);
    case easeOutQuint: return Out(Quint, t);
    case easeInOutQuint: return InOut(Quint, t);
    case easeInSine: return Sine(t);
    case easeOutSine: return Out(Sine, t);
    case easeInOutSine: return InOut(Sine, t);
    case easeInExpo: return Expo(t);
    case easeOutExpo: return Out(Expo, t);
    case easeInOutExpo: return InOut(Expo, t);
    case easeInCirc: return Circ(t);
    case easeOutCirc: return Out(Circ, t);
    case easeInOutCirc: return InOut(Circ, t);
    // Clamped because Spring raises 1 - t to a fractional power, which is NaN below 0.
    case spring: return Spring(std::clamp(t, 0.0f, 1.0f));
    case easeInBounce: return Bounce(t);
    case easeOutBounce: return Out(Bounce, t);
    case easeInOutBounce: return InOut(Bounce, t);
    case easeInBack: return Back<1'701'580>(t);
    case easeOutBack: return Out(Back<1'701'580>, t);
    // InOut halves the dip, so the larger overshoot, about 0.2 deep, comes out near the 0.1 of the
    // other two.
    case easeInOutBack: return InOut(Back<2'594'909>, t);
    case easeInElastic: return Elastic(t);
    case easeOutElastic: return Out(Elastic, t);
    case easeInOutElastic: return InOut(Elastic, t);
    case linear:
    case punch: break;
  }
  // Linear, and punch with it, isn't limited above 1.
  return std::max(t, 0.0f);
}

}  // namespace host
