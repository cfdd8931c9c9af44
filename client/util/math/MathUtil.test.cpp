/*
 * Pins down MathUtil's geometry, text and random helpers and MathEx's curve and turning helpers
 * with small inputs whose answers can be worked out by hand. Computed vectors are compared through
 * ExpectNear, which allows for rounding, while texts, indices and counts must match exactly. The
 * tests share no state, so each can run alone.
 */
#include "util/math/MathUtil.h"

#include "util/math/MathEx.h"

using namespace host;
using Utils::MathEx;
using Utils::MathUtil;

namespace {

// A failure is reported at this line rather than the caller's, so pass the computed value as `a`:
// it is the one that gets printed.
void ExpectNear(const Vec3& a, const Vec3& b) { EXPECT_LT(glm::distance(a, b), 1e-4f) << MathUtil::Vector3ToString(a); }

TEST(MathUtil, ComparesAndMeasures) {
  EXPECT_FALSE(MathUtil::Approximately(Vec3(0), Vec3(0.0001f, 0, 0)));
  EXPECT_TRUE(MathUtil::Approximately(Vec3(0), Vec3(0.00009f, 0, 0)));
  // 1.0000005f lies about four float steps above 1, and 1e-44f only a few of the smallest steps
  // above zero.
  EXPECT_TRUE(MathUtil::FloatEqual(1, 1.0000005f));
  EXPECT_TRUE(MathUtil::FloatEqual(0, 1e-44f));
  EXPECT_FALSE(MathUtil::FloatEqual(0, 0.000001f));

  std::vector<Vec3> route{{0, 5, 0}, {3, 0, 4}, {3, 1, 14}};
  // Height doesn't count: the legs measure 5 (3 and 4 across) and 10, although the points also
  // differ in y.
  EXPECT_FLOAT_EQ(MathUtil::Distance(route), 15);
  Vec3 pos;
  // After the first leg of 5, 4 of the 9 are left, which leads from z = 4 to z = 8. The index is
  // that of the knot ahead, and the height is that knot's, too.
  EXPECT_EQ(MathUtil::IndexByDistance(route, {0, 0, 0}, 9, pos), 2);
  ExpectNear(pos, {3, 1, 8});
  // A distance beyond the end stops at the last knot.
  EXPECT_EQ(MathUtil::IndexByDistance(route, {0, 0, 0}, 99, pos), 2);
  ExpectNear(pos, {3, 1, 14});

  Quat rotation;
  // Points that differ only in height give no direction on the ground, hence false.
  EXPECT_FALSE(MathUtil::GetRotation({1, 2, 3}, {1, 0, 3}, rotation));
  // The rotation looks from the second point to the first, flattened: (2, 7, 0) becomes +x.
  EXPECT_TRUE(MathUtil::GetRotation({3, 9, 0}, {1, 2, 0}, rotation));
  ExpectNear(rotation * Vec3(0, 0, 1), {1, 0, 0});
}

TEST(MathUtil, Boxes) {
  using Origin = MathUtil::BoundOriginType;
  Bounds box = MathUtil::DimensionToBound({2, 4, 6}, Origin::BOT_BOTTOM_CENTER);
  ExpectNear(box.center, {0, 2, 0});
  ExpectNear(box.Size(), {2, 4, 6});
  ExpectNear(MathUtil::DimensionToBound({2, 4, 6}, Origin(7)).center, {0, 0, 0});

  // The second value of Bounds is half the size, so these boxes reach 0.5 from their centres and
  // just touch at x = 0.5. Touching is enough for the plain check, but not for the one that
  // returns the shared box.
  Bounds unit{Vec3(0), Vec3(0.5f)}, neighbour{{1, 0, 0}, Vec3(0.5f)}, shared;
  EXPECT_TRUE(MathUtil::BoundIntersect(unit, neighbour));
  EXPECT_FALSE(MathUtil::BoundIntersect(unit, neighbour, shared));
  neighbour.center.x = 0.5f;
  EXPECT_TRUE(MathUtil::BoundIntersect(unit, neighbour, shared));
  // The overlap runs from x = 0 to 0.5, so its centre is at 0.25.
  ExpectNear(shared.center, {0.25f, 0, 0});

  float distance = 0;
  EXPECT_TRUE(MathUtil::RaycastBound({{-3, 0, 0}, {1, 0, 0}}, unit, distance));
  EXPECT_FLOAT_EQ(distance, 2.5f);
  EXPECT_FALSE(MathUtil::RaycastBound({{-3, 0, 0}, {-1, 0, 0}}, unit));
  EXPECT_FALSE(MathUtil::RaycastBound({{-3, 1, 0}, {1, 0, 0}}, unit));
  // The direction has length 2 and needn't be normalised. The ray passes the centre at exactly the
  // radius, 1, which still counts as a hit.
  EXPECT_TRUE(MathUtil::RaySphereIntersect({0, 0, 0}, {0, 0, 2}, {1, 0, 5}, 1));
  EXPECT_FALSE(MathUtil::RaySphereIntersect({0, 0, 0}, {0, 0, -1}, {1, 0, 5}, 1));
}

TEST(MathUtil, LinesCrossBorders) {
  struct Case {
    Vec2 from, to;
    bool crosses;
    Vec2 at;
  };
  // The box spans (0, 0) to (4, 4). `at` is checked for the misses, too, where the point must come
  // out as zero. The last line climbs one for one and is already at y = 5 when it reaches x = 0.
  for (const auto& [from, to, crosses, at] : {
           Case{{2, 2}, {2, 9}, true, {2, 4}},    // from the inside
           Case{{-1, 2}, {9, 2}, true, {0, 2}},   // through it: the nearer side
           Case{{1, 1}, {3, 3}, false, {0, 0}},   // all inside
           Case{{5, 1}, {9, 3}, false, {0, 0}},   // all on one side
           Case{{-2, 3}, {1, 6}, false, {0, 0}},  // past a corner
       }) {
    Vec2 cross;
    EXPECT_EQ(MathUtil::GetNearestCrossPoint(from, to, {0, 0}, {4, 4}, cross), crosses);
    EXPECT_LT(glm::distance(cross, at), 1e-4f) << from.x << " " << from.y;
  }
  // The distance is squared: 3 * 3 + 4 * 4 = 25.
  EXPECT_EQ(MathUtil::GetClosestDistance({7, 8}, {0, 0, 4, 4}), 25);
  EXPECT_EQ(MathUtil::GetClosestDistance({4, 4}, {0, 0, 4, 4}, false), 0);
}

TEST(MathUtil, ReadsAndWritesTexts) {
  // Parts after the third are ignored. Too few give a zero vector, whereas ToQuaternion throws.
  EXPECT_EQ(MathUtil::ToVector3("1,2.5,3,4"), Vec3(1, 2.5f, 3));
  EXPECT_EQ(MathUtil::ToVector3("1;2", ";"), Vec3(0));
  EXPECT_THROW(MathUtil::ToVector3("1,b,3"), std::invalid_argument);
  Quat q(4, 1, 2, 3);  // w first
  // The text has w last, unlike the constructor.
  EXPECT_EQ(MathUtil::QuatToString(q), "1,2,3,4");
  EXPECT_EQ(MathUtil::ToQuaternion("1,2,3,4"), q);
  EXPECT_THROW(MathUtil::ToQuaternion("1,2"), std::out_of_range);
  EXPECT_EQ(MathUtil::ColorToString({1, 0, 0, 1}), "(1,0,0,1)");
  EXPECT_EQ(MathUtil::StringToColor("(1,0,0,1)"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(MathUtil::HexChar2Int('F') + MathUtil::HexChar2Int('g'), 15);

  // Both characters pass a limit of 3 although they take six bytes in UTF-8, so this is no plain
  // cut of the bytes.
  EXPECT_EQ(MathUtil::LimitStringByByte("城堡城", 3), "城堡");
  EXPECT_EQ(MathUtil::LimitStringByByte("abcdef", 3), "abc");
  // A number within the limits keeps its digits as typed, leading zeros included; outside them,
  // the limit itself is returned.
  EXPECT_EQ(MathUtil::LimitNumberString("0012px", 5, 100), "0012");
  EXPECT_EQ(MathUtil::LimitNumberString("0012px", 20, 100), "20");
  EXPECT_EQ(MathUtil::LimitNumberString("0012px", 5, 10), "10");
  EXPECT_THROW(MathUtil::LimitNumberString("px", 5, 10), std::invalid_argument);
}

TEST(MathUtil, RandomValueOutsideAList) {
  std::set<int> drawn;
  // The upper end is excluded, and repeated or out-of-range entries in the list do no harm. If the
  // four values left are equally likely, 200 draws practically can't miss one.
  for (int i = 0; i < 200; ++i) drawn.insert(MathUtil::RandomVlue(0, 6, std::vector<int>{0, 3, 3, 9}));
  EXPECT_EQ(drawn, (std::set<int>{1, 2, 4, 5}));
  // With nothing left to draw it throws.
  EXPECT_THROW(MathUtil::RandomVlue(0, 2, std::vector<int>{1, 0}), std::invalid_argument);
}

TEST(MathEx, Curves) {
  std::vector<Vec3> points{{0, 0, 0}, {1, 4, 0}, {3, 0, 2}, {5, 0, 0}};
  for (float t : {0.0f, 0.3f, 1.0f}) {
    // The last argument is how many of the points count, so 3 leaves out the fourth.
    ExpectNear(MathEx::BezierMany(t, points, 3), MathEx::CalculateCubicBezierPoint(t, points[0], points[1], points[2]));
    ExpectNear(MathEx::BezierMany(t, points, 4), MathEx::Bezier3(t, points[0], points[1], points[2], points[3]));
  }
  EXPECT_EQ(MathEx::Calc_combination_number(5, 2), 10);
  // The middle (0, 0, 2) plus twice the direction, which is not normalised.
  ExpectNear(MathEx::GetBezierCenterPoint({0, 0, 4}, {0, 0, 0}, 2, {0, 1, 1}), {0, 2, 4});
  // Moves 3 towards the second point and keeps the height; when nearer than that, it ends on the
  // second point.
  ExpectNear(MathEx::CulFormToPoint({10, 1, 0}, {0, 0, 0}, 3), {7, 1, 0});
  ExpectNear(MathEx::CulFormToPoint({2, 1, 0}, {0, 0, 0}, 3), {0, 0, 0});

  auto corners = MathEx::CalcTurnPointPaths({0, 0, 0}, std::vector<Vec3>{{4, 0, 0}, {4, 0, 10}, {20, 0, 10}}, 3);
  ASSERT_EQ(corners.size(), 2u);
  // The legs at the first corner are 4 and 10 long, so the 3 asked for shrink to 2.
  ExpectNear(corners[0][0], {2, 0, 0});  // half of the shorter way, and no more from there on
  ExpectNear(corners[1][2], {6, 0, 10});
}

TEST(MathEx, TurnsAtASpeed) {
  Quat ahead(1, 0, 0, 0), right = FromEuler({0, glm::degrees(1.0f), 0});
  // Speed is in radians a second: 2 * 0.1 = 0.2 of the one radian between them. With 0.6 seconds
  // the step of 1.2 would overshoot and ends exactly on the target.
  EXPECT_NEAR(MathEx::angle(ahead, MathEx::rotateTowards(ahead, right, 2, 0.1f)), 0.2f, 1e-4f);
  EXPECT_EQ(MathEx::rotateTowards(ahead, right, 2, 0.6f), right);
  // A difference as small as 0.2 degrees is closed at once, even at speed 0.
  EXPECT_EQ(MathEx::rotateTowards(ahead, FromEuler({0, 0.2f, 0}), 0, 0.1f), FromEuler({0, 0.2f, 0}));
  // Just above 1, where a bare acos would give NaN.
  float cosine = std::nextafter(1.0f, 2.0f);
  EXPECT_FLOAT_EQ(MathEx::angle({0, 0, 1}, {0, 0, -cosine}), float(M_PI));
}

}  // namespace
