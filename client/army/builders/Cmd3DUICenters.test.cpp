/*
 * Checks how the create builder picks distances and sizes for a widget at several map levels, with
 * centring on, off or limited to the offset. It changes the active scene's level before each
 * build.
 */
#include "army/builders/Cmd3DUICenters.h"

#include "army/commands/CommandCenter.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/testing/ObjectsTest.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame {

using Cmd3DUICentersTest = ObjectsTest;

TEST_F(Cmd3DUICentersTest, AWidgetGetsTheBandOfTheMapsLevel) {
  GameSceneUIBase widget;
  const host::Vec2 sizes[] = {{1, 2}, {3, 4}};
  widget.MinDistance = 7;
  widget.MaxDistance = 8;
  widget.Lod_Sizes = sizes;
  struct {
    int level;
    bool centred, onlyCentred;
    // Order: MinDistance, MaxDistance, MinLodSize, MaxLodSize. A 7 and 8 show that the widget's
    // own distances survived. Level 4 gets no sizes, as the list has two entries.
    host::Vec4 distancesAndSizes;
  } cases[] = {{1, true, false, {0, 2, 1, 2}}, {2, true, false, {2, 80, 3, 4}}, {4, true, false, {400, 410, 0, 0}},
               {0, true, false, {7, 8, 0, 0}}, {2, true, true, {7, 8, 3, 4}},   {2, false, false, {7, 8, 0, 0}}};
  for (const auto& one : cases) {
    map->Active->currentKnow.CurrentLod = one.level;
    widget.CanCenterOffset = one.centred;
    widget.OnlyCenterOffset = one.onlyCentred;
    auto* cmd = Cmd3DUICreateCenter::Create3DUICmd(1, nullptr, 0, &widget);
    EXPECT_EQ(host::Vec4(cmd->MinDistance, cmd->MaxDistance, cmd->MinLodSize, cmd->MaxLodSize), one.distancesAndSizes)
        << &one - cases;
    // The command is never posted, so the test gives it back itself.
    ECS::Zarn::CommandCenter::ReleaseCommand(cmd);
  }
}

}  // namespace SlgGame
