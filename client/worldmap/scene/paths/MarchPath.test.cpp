/*
 * Checks march routes in three uses: the position at a given moment, the flattened lists for
 * lines, and the path that a node receives. The fixture's road runs straight along z for 100 units
 * at height 110, so the expected positions can be worked out by hand.
 */
#include "worldmap/scene/paths/MarchPath.h"

#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/paths/JobSmoothPath.h"
#include "worldmap/scene/paths/NodeMarchPath.h"

using namespace Velkin::BigSceneFx;
using namespace ECS::Zarn;

namespace {

struct Routes : testing::Test {
  Routes() {
    // Time must stand still between In() and the call under test, or the expected positions would
    // drift.
    host::Clock::DriveByHand();
    road->InitPath(std::array<Vec3, 3>{{{0, 110, 0}, {0, 110, 50}, {0, 110, 100}}}, 2);
  }
  // The cache is static, so roads from one test would otherwise still be there in the next.
  ~Routes() override { BezierPathCache::Clear(); }
  int64_t In(int64_t milliseconds) const { return SlgGame::TimeMod::Inst().GetServerTimeMS() + milliseconds; }

  std::shared_ptr<Utils::BezierPath> road = std::make_shared<Utils::BezierPath>();
  MarchPath march;
};

TEST_F(Routes, TheServersClockPlacesAMarch) {
  march.SyncPos = {20, 100, -30};
  march.Speed = 4;
  // Points lie at height 100 and the ground is expected at 105: a result at 105 took the ground's
  // height, one at 110 kept that of the curve.
  const Vec3 start{0, 100, 0}, goal{20, 100, 0};
  // 1234 ms round to 1.23 s, which at the march's speed of 4 is 4.92 short of the goal; 1236 ms
  // round to 1.24 s, at the point's own speed of 1.
  struct Case {
    MarchPath::Route route;
    Vec3 at;
    int index;
  } cases[] = {
      {{}, {20, 105, -30}, 0},
      {{{.pos = goal, .reachTime = In(-1)}}, {20, 105, 0}, 0},
      {{{.pos = goal, .reachTime = In(1234)}}, {20, 105, -4.92f}, 0},
      {{{.pos = goal, .speed = 1, .reachTime = In(1236)}}, {20, 105, -1.24f}, 0},
      {{{.pos = start, .reachTime = In(-9)}, {.pos = goal, .reachTime = In(2500)}}, {10, 105, 0}, 1},
      {{{.reachTime = In(-9), .duration = 10, .bezier = road}, {.reachTime = In(4000)}}, {0, 110, 60}, 1},
      {{{.reachTime = In(-9), .duration = 10, .bezier = road, .bezierReverse = true}, {.reachTime = In(4000)}}, {0, 110, 40}, 1},
  };
  // One march serves all cases. The first two return before the index is written, so they still
  // see its initial 0.
  for (const Case& c : cases) {
    march.RoutePosList() = c.route;
    EXPECT_LT(glm::distance(march.CalculatePosition(true), c.at), 0.001f) << &c - cases;
    EXPECT_EQ(march.CurRouteIndex, c.index);
  }
}

TEST_F(Routes, AreFlattenedForLines) {
  std::vector<Vec3> positions;
  // Starts with a stale entry that must be gone from the result.
  std::vector<bool> ignoreHeights{true};
  std::vector<int> segments;
  BPVector3::ParseVector3(std::vector<BPVector3>{{}, {}, {.bezier = road, .bezierReverse = true}, {}}, positions, ignoreHeights,
                          segments);
  EXPECT_EQ(ignoreHeights, (std::vector{false, false, true, true, true, true, true, false}));
  // Running ends: two plain points, then five of the road, then one more. The reversed road begins
  // at its far end, z = 100.
  EXPECT_EQ(segments, (std::vector{2, 7, 8}));
  EXPECT_EQ(positions.at(2), Vec3(0, 110, 100));
}

TEST_F(Routes, ANodeGetsWhatIsLeftOfThem) {
  host::entities::EntityManager entities;
  Entity node = entities.CreateWith(CPos{{-10, 0, 0}});
  auto path = [&](MarchPath::Route route) -> std::string {
    march.RoutePosList() = std::move(route);
    if (!SetupNodeMarchPath(node, march, entities)) return "none";
    std::string text;
    for (const ECS::PathPoint& point : entities.FindBuffer<ECS::PathPoint>(node))
      text += Format("{0}s:{1},{2} ", point.Time, point.Pos.x, point.Pos.z);
    return text + ToText(entities.FindBuffer<ECS::Bezier3ControlPoint>(node).Length());
  };
  BPVector3 past{.pos = {1, 0, 0}, .reachTime = In(-2000)}, soon{.pos = {5, 0, 0}, .reachTime = In(1000), .duration = 3};
  BPVector3 twin{.pos = {5.1f, 0, 0}, .reachTime = In(2000)}, late{.pos = {9, 0, 0}, .reachTime = In(4000)};
  BPVector3 curve{.reachTime = In(4000), .bezier = road, .bezierReverse = true},
      passedCurve{.reachTime = In(-1000), .bezier = road};
  EXPECT_EQ(path({past, curve}), "-2s:0,100 1s:0,50 4s:0,0 4s:0,0 4");
  // `soon` and `twin` are 0.1 apart, squared 0.01 and thus below MinRotLimit, so only the later
  // one stays.
  EXPECT_EQ(path({past, soon, twin, late}), "-2s:1,0 2s:5.1,0 4s:9,0 0");
  EXPECT_EQ(path({soon, late}), "-2s:8,0 1s:5,0 4s:9,0 0");
  // A road already passed leaves just its point, as the start.
  EXPECT_EQ(path({past, passedCurve, late}), "-1s:0,0 4s:9,0 0");
  // Nothing lies ahead in the first route, and the second has fewer than two points.
  EXPECT_EQ(path({past, past}) + path({late}), "nonenone");
}

}  // namespace
