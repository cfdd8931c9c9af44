/*
 * Checks the fan geometry directly, then the life of the debug pieces: that they follow a changed
 * record, go with their map object, and stop reading a record once cleared.
 */
#include "worldmap/objects/debug/MapObjDebug.h"

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "messages/game/marches.h"
#include "worldmap/objects/components/MapObjDebugComponent.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

using host::Vec3;

TEST(MapObjDebug, BuildsSectorsAndPolygonsAsFans) {
  MapObjDebug::Lists lists;
  // A centre plus one rim vertex more than there are steps: 90 degrees takes 9 steps, so 1 + 10 =
  // 11 vertices.
  for (auto [angle, vertices] : {std::pair(90.0f, 11), {95, 12}, {360, 38}}) {
    MapObjDebug::CulSphere(2, angle, lists);
    EXPECT_EQ(std::pair(lists.vertices.size(), lists.triangles.size() / 3), std::pair(size_t(vertices), size_t(vertices - 2)));
    // The last rim vertex must lie exactly at half the angle, which for 95 holds only because of
    // the cut.
    EXPECT_NEAR(lists.vertices.back().x, 2 * std::sin(glm::radians(angle / 2)), 1e-4f) << angle;
  }
  // Uneven heights show that the centre takes the first point's 1, not the mean of 4.
  const std::vector<Vec3> square{{0, 1, 0}, {0, 5, 2}, {2, 5, 2}, {2, 5, 0}};
  MapObjDebug::CulCube(square, lists);
  EXPECT_EQ(lists.vertices, (std::vector<Vec3>{{1, 1, 1}, square[0], square[1], square[2], square[3], square[0]}));
  MapObjDebug::CulCube(std::span(square).first(3), lists);
  EXPECT_EQ(lists.triangles, (std::vector{0, 1, 2}));
}

using DebugAreas = KindsTest;

TEST_F(DebugAreas, FollowTheServersRecordAndGoWithTheirObject) {
  MapMainFix::DebugConditionShowSCDebugArea = true;
  auto record = Monster();
  record->Monster()->Debug(Message::MarchDebugInfo::New());
  record->Monster()->Debug()->Raduis(150);
  auto* monster = ShowAs<MapMonster>(record);
  record->Monster()->Debug()->Raduis(300);
  record->Monster()->Debug()->Direction(90);
  Change(record);
  Frames();
  // The switch is static, so it is turned off before an ASSERT can leave the test early.
  MapMainFix::DebugConditionShowSCDebugArea = false;

  const Ref<host::GameObject> disc = Shown(monster, "Debug_Client");
  ASSERT_TRUE(disc);
  // A radius of 300 in the message is a scale of 3 on the map.
  EXPECT_FLOAT_EQ(disc->transform()->LocalScale().x, 3);
  EXPECT_NEAR((Shown(monster, "Debug_ServerDirection")->transform()->Rotation() * Vec3(0, 0, 1)).x, 1, 1e-4f);
  const Ref<host::Material> material = disc->GetComponent<host::Renderer>()->SharedMaterial();
  registry.RemoveMapObj(kMonster);
  Frames(3);
  // Both references turn false once their objects are destroyed, so this covers the material freed
  // in OnDestroy too.
  EXPECT_FALSE(disc || material);
}

TEST_F(DebugAreas, DoNotReadARecordAfterClear) {
  auto record = std::make_unique<MapObjDebugComponent>(nullptr);
  MapObjDebug::CreateArmy(1, host::GameObject::Create("army"), record.get());
  MapObjDebug::Clear(1);
  // Freed before the next frame, so an Update that still held the pointer would read dead memory.
  record.reset();
  Frames();
}

}  // namespace
}  // namespace SlgGame
