/*
 * Tests the line pool with a template that leaves its newest renderer in drawn. Loads finish only
 * at Arrive, so each test can act on a line before its renderer exists, then check what was
 * applied, reused or given back.
 */
#include "worldmap/objects/heads/lines/MarchLinePoolMod.h"

#include "host/particles/LineRenderer.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"

using host::Vec3;

namespace SlgGame {
namespace {

struct Lines : HeadsTest {
  Lines() {
    templates["Line.prefab"] = [this](GameObject& root) { drawn = root.AddComponent<host::LineRenderer>(); };
  }
  // The pool is a singleton, so lines left in it would be lent to the next test.
  ~Lines() override { pool.Dispose(); }
  MarchLinePoolMod& pool = MarchLinePoolMod::Inst();
  host::LineRenderer* drawn = nullptr;
};

TEST_F(Lines, WhatIsSetWhileItLoadsHoldsAndTheNextLineIsTheSame) {
  auto line = pool.GetLine("Line.prefab");
  line->UpdateHeight = false;
  line->HeightOffset = 1;
  std::vector<Vec3> points{{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
  line->SetPositions(points);
  line->SetWidth(3);
  line->SetColor({1, 0, 0, 1});
  line->SetName("Route");
  line->SetActive(false);
  // Emptied before the load ends, to prove that the handle took a copy.
  points.clear();
  Arrive();
  line->UpdateEndPos({9, 9, 9}, false);
  // The first two points got y = 0 + 1 from HeightOffset, without the ground's height; the last
  // was replaced as given.
  EXPECT_THAT(std::vector(drawn->Positions().begin(), drawn->Positions().end()),
              testing::ElementsAre(Vec3(1, 1, 0), Vec3(2, 1, 0), Vec3(9)));
  EXPECT_TRUE(drawn->EndWidth() == 3 && drawn->EndColor().g == 0 && drawn->gameObject()->Name() == "Route" &&
              drawn->gameObject()->ActiveSelf());

  line->Release();
  // Were the line pooled twice, the last GetLine below would return it again.
  line->Release();
  EXPECT_FALSE(drawn->gameObject()->ActiveSelf());
  EXPECT_EQ(pool.GetLine("Line.prefab"), line);
  EXPECT_TRUE(drawn->gameObject()->ActiveSelf());
  EXPECT_TRUE(drawn->StartWidth() == 1 && drawn->EndColor() == host::Color()) << "as in the template";
  line->SetPositions(Vec3(1, 0, 0), Vec3(2, 0, 0));
  EXPECT_FLOAT_EQ(drawn->Positions().front().y, 105.1f) << "on the ground, unlike the line before";
  EXPECT_NE(pool.GetLine("Line.prefab"), line);
}

TEST_F(Lines, ATemplateThatDidNotComeIsAskedForAgain) {
  // The handle goes back to the pool without a renderer, so the next GetLine gets the same one and
  // must start a new load.
  FailingLoads([&] { pool.GetLine("Line.prefab")->Release(); });
  pool.GetLine("Line.prefab");
  Arrive();
  EXPECT_TRUE(drawn);
}

TEST_F(Lines, OneThatWentWhileLoadingNeverShows) {
  pool.GetLine("Line.prefab")->Destroy();
  auto released = pool.GetLine("Line.prefab");
  released->SetWidth(3);
  released->Release();
  Arrive();
  // The destroyed line's instance was given back on arrival, so one remains. Its width is 1, as
  // Release dropped the cached 3.
  EXPECT_TRUE(lent->size() == 1 && !drawn->gameObject()->ActiveSelf() && drawn->StartWidth() == 1);
  pool.Dispose();
  EXPECT_TRUE(lent->empty());
}

}  // namespace
}  // namespace SlgGame
