#pragma once

namespace Utils {

// front * 10^back, for amounts of any size. Not below zero. Where one number is more than `c` powers of ten larger than
// another, the smaller one doesn't matter.
struct Num {
  static inline int c = 7;

  Num(double front, int back) : front(front), back(back) {}
  explicit Num(double value);  // to 7 digits

  double ToDouble() const;
  static bool isBig(const Num& a, const Num& b) { return a.back > b.back || (a.back == b.back && a.front > b.front); }
  static Num sum(const Num& a, const Num& b);
  static Num sub(const Num& a, const Num& b);            // the larger less the smaller
  static Num& mul(Num& a, double factor);                // changes a
  static double chu(const Num& little, const Num& big);  // the first by the second
  friend Num operator+(const Num& a, const Num& b) { return sum(a, b); }
  friend Num operator*(Num a, double factor) { return mul(a, factor); }

  double front;
  int back;
};

}  // namespace Utils
