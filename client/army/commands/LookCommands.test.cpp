/*
 * Sends look commands to real entities and checks the components they leave behind. The fixture
 * supplies armies, buildings and units, and Do runs a command on the object with the given id
 * after a lambda has filled in its fields. Several tests send a command twice with one field
 * changed, so that the second result shows what that field decides.
 */
#include "army/components/C3DUI.h"
#include "army/testing/CommandTest.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/SEffectParticles.h"

namespace ECS::Zarn {
namespace {

struct LookTest : CommandTest {
  bool IsRed(Entity entity) { return entities.Read<CColor>(entity).Value == kRed; }
};

TEST_F(LookTest, ColoursReachUnitsTheirParticlesAndTheIcon) {
  Entity army = Army(1, Vec3(0), [](auto& cmd) { cmd.IconResName = "icon.asset"; }), unit = Unit(army), guard = Unit(Building(50));
  // The two children differ just in CEffectParticles, so the colour reaching one and not the other
  // shows that this component decides.
  Entity sparks = Body(Vec3(0), CColor{}, CEffectParticles{}), shadow = Body(Vec3(0), CColor{});
  EntityHelper::AddChildEntity(unit, sparks);
  EntityHelper::AddChildEntity(unit, shadow);
  Do<CmdArmyColor>(1, [](auto& cmd) { cmd.color = kRed; });
  EXPECT_TRUE(IsRed(army) && IsRed(unit) && IsRed(sparks));
  EXPECT_FALSE(IsRed(shadow) || IsRed(ArmyOf(army).Icon));

  for (int64_t id : {1, 50}) Do<CmdArmyCampColor>(id, [](auto& cmd) { cmd.CampColor = kRed; });
  Do<CmdCityBuildingColor>(50, [](auto& cmd) { cmd.color = kRed; });
  EXPECT_TRUE(IsRed(ArmyOf(army).Icon) && ArmyOf(army).CampColor == kRed && IsRed(guard));
}

TEST_F(LookTest, TheRimStaysAsItIsUntilItIsTakenAway) {
  Entity unit = Unit(Army(1));
  entities.AddSharedComponentData(
      unit, CMeshRenderer{.Layer = 1, .CurrentMaterials = std::make_shared<MaterialArray::element_type>(), .MatEffectId = 2});
  Do<CmdArmyRimColor>(1, [](auto& cmd) { cmd.IsShowRimColor = true; });
  // The 3 serves as a marker: it would be lost if the second command replaced the component
  // instead of leaving it.
  entities.Write<CMaterialEffect>(unit).ElapsedTime = 3;
  Do<CmdArmyRimColor>(1, [](auto& cmd) { cmd.IsShowRimColor = true; });
  EXPECT_TRUE(entities.Read<CMaterialEffect>(unit).AlwayExist && entities.Read<CMaterialEffect>(unit).ElapsedTime == 3);
  Do<CmdArmyRimColor>(1);
  EXPECT_FALSE(Has<CMaterialEffect>(unit) || entities.GetSharedComponentData<CMeshRenderer>(unit).MatEffectId);
}

TEST_F(LookTest, ABuildingBringsItsArmyMovesItAndTakesItAway) {
  // A garrison's id is its building's id plus bit 62, which keeps it apart from ordinary small
  // ids.
  constexpr int64_t kGarrison = (int64_t(1) << 62) + 7;
  Entity city = Building(7, {1, 0, 2}), hero = Unit(city, MainHero), soldier = Unit(city);
  // A new garrison stands 105 above its city, whereas an update later puts it exactly at the given
  // position.
  EXPECT_THAT(Position(Registered(kGarrison)), At(1, 105, 2));
  // The first round moves both to 5. The second, with -1, moves just the city to 6, so the
  // garrison must still be at 5.
  for (int64_t armyId : {kGarrison, int64_t(-1)})
    Do<CmdBuildUpdate>(7, [&](auto& cmd) {
      cmd.Position = Vec3(armyId > 0 ? 5 : 6);
      cmd.ArmyId = armyId;
    });
  EXPECT_THAT(Position(city), At(6, 6, 6));
  EXPECT_THAT(Position(Registered(kGarrison)), At(5, 5, 5));

  Do<CmdCityChangeGarrison>(7, [](auto& cmd) { cmd.LastHeroId = int32_t(MainHero); });
  EXPECT_TRUE(!entities.IsAlive(hero) && entities.IsAlive(soldier));
  Do<CmdBuildDestroy>(7);
  EXPECT_FALSE(armies.ContainsArmy(7) || armies.ContainsArmy(kGarrison));
}

TEST_F(LookTest, ThePlayersOwnArmyOutlastsItsBuilding) {
  Entity gatherers = Army(1, Vec3(0), [](auto& cmd) { cmd.isLocalArmy = true; });
  // Naming an army makes it the building's own instead of a new garrison; being local, it survives
  // the building.
  Do<CmdBuildCreate>(7, [](auto& cmd) { cmd.ArmyId = 1; });
  EXPECT_EQ(ArmyOf(gatherers).CityId, 7);
  Do<CmdBuildDestroy>(7);
  EXPECT_TRUE(armies.ContainsArmy(1));

  // Id 1 is an army without CBuild: this is logged, and the army is removed all the same.
  Do<CmdBuildDestroy>(1);
  EXPECT_THAT(log.Take(), HasSubstr("id=1 不存在CBuild"));
  EXPECT_FALSE(armies.ContainsArmy(1));
}

TEST_F(LookTest, AWidgetsAnchorFollowsItsTargetAndParksTheWidget) {
  Entity army = Army(1), unit = Unit(army);
  host::Transform* widget = host::GameObject::Create("bar")->transform();
  Do<Cmd3DUICreate>(9, [&](auto& cmd) {
    cmd.transform = widget;
    cmd.TargetEntity = unit;
  });
  Entity anchor = Registered(9);
  EXPECT_EQ(entities.Read<C3DUI>(anchor).TargetObj, unit);
  // Creating id 9 again keeps the same anchor entity, which is why the old handle can still be
  // read below.
  Do<Cmd3DUICreate>(9, [&](auto& cmd) {
    cmd.transform = widget;
    cmd.TargetEntity = unit;
    cmd.targetId = 1;
  });
  EXPECT_EQ(entities.Read<C3DUI>(anchor).TargetObj, army);

  // Without the flag the 4 is ignored and MaxLodSize stays 0; with it the 4 arrives.
  for (bool banded : {false, true}) {
    Do<Cmd3DUIUpdate>(9, [&](auto& cmd) {
      cmd.ScaleAndOffset = banded;
      cmd.MaxLodSize = 4;
    });
    EXPECT_EQ(entities.Read<C3DUI>(anchor).MaxLodSize, banded ? 4 : 0);
  }
  Do<Cmd3DUIDestroy>(9, [&](auto& cmd) { cmd.Trans = widget; });
  EXPECT_FALSE(entities.IsAlive(anchor) || armies.ContainsArmy(9));
  EXPECT_THAT(widget->Position(), At(0, 3000, 0));
}

}  // namespace
}  // namespace ECS::Zarn
