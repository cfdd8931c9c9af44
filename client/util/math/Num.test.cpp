/*
 * Checks front and power separately, so a result of the right value that was not scaled back, such
 * as 10.2 and 3 in place of 1.02 and 4, fails as well.
 */
#include "util/math/Num.h"

using Utils::Num;

namespace {

TEST(Num, CalculatesWithPowersOfTen) {
  Num three(3, 0), changed(2, 0);
  // mul changes its argument, whereas `*` works on a copy, which lets the cases below share
  // `three`.
  Num::mul(changed, 0.01);
  struct Case {
    Num value;
    double front;
    int back;
  };
  for (const auto& [value, front, back] : {
           Case{Num(9.5, 3) + Num(7, 2), 1.02, 4},
           Case{Num(1, 10) + Num(5, 2), 1, 10},  // too small to matter
           Case{Num::sub(Num(5, 2), Num(1, 3)), 5, 2},
           Case{changed, 2, -2},
           Case{three * 25, 7.5, 1},
           Case{three * -0.1, -3, -1},
           Case{three * 0, 0, 0},
           Case{three * std::numeric_limits<double>::infinity(), std::numeric_limits<double>::infinity(), 0},
           Case{Num(1234.5), 1.2345, 3},
           Case{Num(0.0), 0, 0},
       }) {
    EXPECT_DOUBLE_EQ(value.front, front);
    EXPECT_EQ(value.back, back) << front;
  }
  EXPECT_DOUBLE_EQ(Num::chu(Num(5, 2), Num(2, 3)), 0.25);
  EXPECT_EQ(Num::chu(Num(5, 2), Num(5, -1)), 0);
}

}  // namespace
