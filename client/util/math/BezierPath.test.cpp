/*
 * Checks curves through way points: smooth joints, movement by share of distance, sampling after a
 * change, closed loops, and roll along a path. The tests build a path with InitPath and then query
 * it; where a loop is wanted, IsLoop comes first. Open paths and loops differ in their number of
 * segments, in what Clear leaves behind and in how a bad position is answered. Where a report is
 * expected, LogLines captures it.
 */
#include "util/math/BezierPath.h"

#include "host/base/LogLines.h"

using namespace Utils;
using host::Vec3;

namespace {

const std::vector<Vec3> kCorner{{0, 0, 0}, {1, 0, 0}, {1, 0, 3}};

void ExpectPoint(const Vec3& a, const Vec3& b, float by = 1e-4f) {
  EXPECT_LT(glm::distance(a, b), by) << a.x << " " << a.y << " " << a.z;
}

TEST(BezierPath, IsSmoothAtEveryWayPoint) {
  BezierPathLoop path;
  for (bool loop : {false, true}) {
    path.IsLoop(loop);
    path.InitPath(std::vector<Vec3>{{0, 0, 0}, {4, 1, 0}, {5, 0, 6}, {1, 2, 7}, {-3, 0, 3}});
    // Slope and bend of the curve before a way point and of the one behind it.
    for (int i = loop ? 0 : 1; i < (loop ? 5 : 4); ++i) {
      // In a loop, way point 0 follows segment 4, as (0 + 4) % 5 is 4. The ends of an open path
      // have a segment on one side only, so they are left out.
      int before = (i + 4) % 5;
      Vec3 knot = path.GetWayPoint(i), a1 = path.GetControlPoint1(before), a2 = path.GetControlPoint2(before);
      Vec3 b1 = path.GetControlPoint1(i), b2 = path.GetControlPoint2(i);
      // A loop is closed by a few repeated points: near enough to be smooth for the eye.
      ExpectPoint(knot - a2, b1 - knot, loop ? 0.05f : 1e-4f);
      // The second derivative is 6 * (a1 - 2 * a2 + knot) where a segment ends and 6 * (knot - 2 *
      // b1 + b2) where one begins. The common 6 drops out.
      ExpectPoint(knot - 2.0f * a2 + a1, b2 - 2.0f * b1 + knot, loop ? 0.05f : 1e-4f);
    }
    ExpectPoint(path.EvaluatePosition(4), {-3, 0, 3});
    ExpectPoint(path.EvaluatePosition(float(path.WaySegCount())), loop ? Vec3(0) : Vec3(-3, 0, 3));
  }
}

TEST(BezierPath, MovesByStraightDistances) {
  BezierPath path;
  path.InitPath(kCorner);
  EXPECT_EQ(path.GetTotalDist(), 4);
  // The legs are 1 and 3 long. Half of 4 is 2, which is 1 into the second leg, so the position is
  // 1 + 1/3. Shares outside 0 to 1 stop at the ends.
  for (auto [percent, pos] : {std::pair{-1.0f, 0.0f}, {0.25f, 1.0f}, {0.5f, 4.0f / 3}, {1.0f, 2.0f}, {2.0f, 2.0f}})
    EXPECT_FLOAT_EQ(path.GetPathPosByMovePercent(percent), pos) << percent;
  // The total distance is 0, so a share of it must not end in a division by 0.
  path.InitPath(std::vector<Vec3>{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}});  // all on one spot
  ExpectPoint(path.GetPositionByMovePercent(0.5f), {1, 2, 3});
  path.InitPath(std::vector<Vec3>{{1, 2, 3}});
  ExpectPoint(path.GetPositionByMovePercent(0.5f), {1, 2, 3});
  ExpectPoint(path.EvaluatePosition(0.5f), {1, 2, 3});  // a little beyond the end
  host::LogLines log;
  EXPECT_THROW(path.EvaluatePosition(1), std::out_of_range);
  EXPECT_THAT(log.Take(), testing::HasSubstr("BUG"));

  path.InitPath(std::vector<Vec3>{{0, 0, 0}, {3, 0, 0}});
  // The tolerance is tighter than the gap to an exact third, so the tiny shortfall is itself
  // pinned.
  ExpectPoint(path.GetControlPoint1(0), {0.99999f, 0, 0}, 1e-6f);
  ExpectPoint(path.GetControlPoint2(0), {1.99998f, 0, 0}, 1e-6f);
}

TEST(BezierPath, IsSampledAnewAfterAChange) {
  BezierPath path;
  path.InitPath(std::vector<Vec3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}});
  // Three segments of 20 samples each, and one for the end.
  EXPECT_EQ(path.SectionPos().size(), 61u);
  EXPECT_NEAR(path.PathLength(), 3, 1e-4f);
  path.AddWayPoint({4, 0, 0});
  path.PrecomputeData();
  path.Resolution(2);
  EXPECT_NEAR(path.PathLength(), 4, 1e-4f);
  EXPECT_EQ(path.SectionPos().size(), 9u);
  // Drops the samples but keeps the way points, unlike Clear of BezierPathLoop below.
  path.Clear();
  EXPECT_TRUE(path.SectionPos().empty());
  EXPECT_EQ(path.WayPointsCount(), 5);
}

TEST(BezierPath, LoopsAndBadPositions) {
  BezierPathLoop path;
  path.IsLoop(true);
  path.InitPath(kCorner);
  EXPECT_EQ(path.WaySegCount(), 3);
  // The way back from (1, 0, 3) to the start adds the root of 1 + 9.
  EXPECT_FLOAT_EQ(path.GetWayPointDist(3), 4 + std::sqrt(10.0f));
  host::LogLines log;
  int a, b;
  EXPECT_TRUE(path.GetBoundingIndices(2.25f, a, b) == 0.25f && a == 2 && b == 0);
  EXPECT_EQ(path.EvaluatePosition(-0.5f), Vec3(0));
  EXPECT_THAT(log.Take(), testing::HasSubstr("WaySegCount:3 pos:-0.5 indexA:-1 indexB:0"));
  Vec3 point;
  EXPECT_TRUE(path.TryGetWayPoint(2, point) && !path.TryGetWayPoint(3, point));
  path.Clear();
  EXPECT_EQ(path.WayPointsCount() + path.WaySegCount(), 0);
}

TEST(BezierPathWithRoll, LiesOnThePath) {
  BezierPathWithRoll path;
  path.InitPath(std::vector<Vec3>{{0, 0, 0}, {5, 0, 0}, {10, 0, 0}}, std::vector<float>{0, 90, 0});
  for (float pos : {0.0f, 1.0f, 2.0f}) {
    ExpectPoint(glm::normalize(path.EvaluateTangent(pos)), {1, 0, 0});
    ExpectPoint(path.EvaluateOrientation(pos) * Vec3(0, 0, 1), {1, 0, 0});
    // The roll of 90 at the middle point tips up over to the side, while forward stays on the
    // tangent.
    ExpectPoint(path.EvaluateOrientation(pos) * Vec3(0, 1, 0), pos == 1 ? Vec3(0, 0, 1) : Vec3(0, 1, 0));
  }
  EXPECT_THROW(path.InitPath(kCorner, std::vector<float>{1}), std::out_of_range);
}

}  // namespace
