#include "diagnostics/tools/DataContainerTest.h"
#include "diagnostics/tools/DrawlineTest.h"
#include "host/base/Format.h"
#include "host/base/LogLines.h"
#include "host/base/Random.h"
#include "host/gui/Gizmos.h"
#include "host/particles/LineRenderer.h"
#include "host/testing/Stage.h"

using namespace Velkin::BigSceneFx::Test;
using host::Vec2;

namespace {

TEST(MapTrials, EveryContainerReportsItsSteps) {
  host::LogLines log;
  host::Random::Seed(1);
  DataContainerTest::Main();
  std::string text = log.Take();
  EXPECT_EQ(std::ranges::count(text, '\n'), 15);
  // A hundredth of the ground is searched.
  for (const char* name : {"QuadTreeF isDynamic=False", "QuadTreeF isDynamic=True", "UniformCell", "ChunkNativeArray"})
    EXPECT_THAT(text, testing::ContainsRegex(
                          Format("{0} Insert 100000 .*{0} Search1? Result: Num=(9|10)[0-9][0-9],.*{0} Delete 1000 ", name)));

  CollectionsTest::NativeSharedIntTest();
  EXPECT_THAT(log.Take(), testing::HasSubstr("GetSortedIndices == 3 7 0 1 2 5 6 4 \nGetSharedIndexArray == 1 1 1 0 3 1 2 0 \n"));
}

using Lines = host::Stage;

TEST_F(Lines, FollowTheirSettingsAndShowCubesWhenSelected) {
  auto* test = host::GameObject::Create("line")->AddComponent<DrawlineTest>();
  const std::tuple<Vec2, Vec2, const char*> cases[] = {
      {{2, 2}, {2.9f, 2}, "22 "},
      {{0, 0}, {3, 3}, "00 01 12 23 33 "},
      {{2, 4}, {0, 0}, "24 14 13 02 01 00 "},
      {{0, 0}, {3, 0}, "00 00 10 20 30 "},
  };
  for (auto [start, end, expected] : cases) {
    test->Start = start;
    test->End = end;
    Frame();
    std::string cells;
    for (auto& at : test->GetComponent<host::LineRenderer>()->Positions()) cells += Format("{0}{1} ", at.x - 0.5f, at.z - 0.5f);
    EXPECT_EQ(cells, expected);
  }
  EXPECT_FALSE(Shows(2.5f, 0.3f));
  host::Gizmos::Selected() = test->gameObject();
  Frame();
  EXPECT_TRUE(Shows(2.5f, 0.3f));
}

}  // namespace
