/*
 * Checks that the head colour follows the deployment type, with a log line only for a type that
 * has no side of its own.
 */
#include "worldmap/objects/kinds/client/InsObjExtension.h"

#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/testing/ObjectsTest.h"
#include "worldmap/objects/testing/PlainKind.h"

namespace SlgGame {
namespace {

using InstanceColors = ObjectsTest;

TEST_F(InstanceColors, FollowTheSideThatAnObjectIsDeployedOn) {
  using enum eInstanceDeployType;
  PlainObj obj;
  auto* deployed = obj.AddComponent<InsObjComponent>();
  for (auto [type, color] :
       {std::pair{OurTroop, "73FF00"}, {EnemyTroop, "FF4A37"}, {AssistanceTroop, "FFFFFF"}, {OurCastle, "FF4A37"}}) {
    // The same object is changed each time, so a colour remembered from the type before would
    // fail.
    deployed->DeployType = type;
    EXPECT_EQ(InsObjExtension::GetUIHeadColorStr(&obj), color);
    // OurCastle gets the red of EnemyTroop, so only the log tells the fallback from a real enemy.
    EXPECT_EQ(Logged("eInstanceDeployType:OurCastle"), type == OurCastle);
  }
}

}  // namespace
}  // namespace SlgGame
