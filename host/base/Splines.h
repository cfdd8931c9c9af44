#pragma once
// Points on curves, for floats and vectors. `t` may leave 0 to 1.

namespace host {

// From the first point to the last, drawn toward those between.
template <class V>
V Bezier(float t, const V& p0, const V& p1, const V& p2) {
  float u = 1 - t;
  return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}
template <class V>
V Bezier(float t, const V& p0, const V& p1, const V& p2, const V& p3) {
  float u = 1 - t;
  return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

// From `a` to `b`, without a corner on a way that comes from `before` and goes on to `after`.
template <class V>
V CatmullRom(float t, const V& before, const V& a, const V& b, const V& after) {
  return a + 0.5f * t * (b - before + t * (2.0f * before - 5.0f * a + 4.0f * b - after + t * (3.0f * (a - b) + after - before)));
}

}  // namespace host
