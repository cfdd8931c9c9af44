/*
 * Checks who casts, drops, moves or is hidden when march commands reach one army of four units:
 * two mechas, a soldier and a cannon. Seen sums up the casts and visible planes as a short string,
 * so a whole outcome fits in one comparison. It also uses up the casts it reports, which lets one
 * test run several commands in a row.
 */
#include "army/testing/CommandTest.h"
#include "battle/skills/CSkill.h"

namespace ECS::Zarn {
namespace {

struct MarchTest : CommandTest {
  // The units share one config with a march skill, but just the two mechas get a plane, so the
  // digits 1 and 2 stand for them.
  MarchTest() {
    auto config = std::make_shared<BlobUnitConfig>(BlobUnitConfig{.MarchSkill = BlobUnitConfig::Skill::Parse("shot.asset")});
    for (Entity unit : units) entities.Write<CArmyUnit>(unit).Config = config;
    for (int i : {0, 1}) entities.Write<CArmyUnit>(units[i]).PlaneEntity = planes[i];
  }
  // A letter for each unit that casts, and a digit for each plane that shows.
  std::string Seen() {
    std::string seen;
    for (int i = 0; i < 4; ++i)
      if (entities.RemoveComponent<CSkill>(units[i])) seen += "FSNC"[i];
    // Planes are read without being changed, so unlike the casts they carry over to the next
    // command.
    for (int i : {0, 1})
      if (IsVisible(planes[i])) seen += "12"[i];
    return seen;
  }

  // The army must be declared before the units, which are created in it. Their order fixes the
  // letters: F, S, N, C.
  Entity army = Army(1), units[4] = {Unit(army, Mecha_First), Unit(army, Mecha_Second), Unit(army, Near1), Unit(army, Cannon)};
  Entity planes[2] = {Body(Vec3(0), CVisible{true}), Body(Vec3(0), CVisible{true})};
};

TEST_F(MarchTest, TheCastTypeSaysWhoCastsAndWhosePlanesGo) {
  using Type = EMarchSkillCastType;
  // With Mecha_Second, the second mecha and the soldier cast, but just the mecha has a plane to
  // lose, which leaves "SN1".
  std::pair<Type, const char*> cases[] = {{Type::None, "12"},  {Type::OnleyCannon, "C12"}, {Type::IgnoreCannon, "FSN"},
                                          {Type::All, "FSNC"}, {Type::Mecha_First, "F2"},  {Type::Mecha_Second, "SN1"}};
  auto cast = [&](Type type) {
    // Shows both planes again, as the case before may have hidden them.
    Do<CmdArmyMarchMechaPlaneVisible>(1, [](auto& cmd) { cmd.VisibleValue = true; });
    Do<CmdArmyMarchSkill>(1, [&](auto& cmd) { cmd.CastType = type; });
    return Seen();
  };
  for (auto [type, seen] : cases) EXPECT_EQ(cast(type), seen);

  // The first mecha now has no skill: All passes him over and plane 1 stays, while Mecha_First
  // hides that plane though nobody casts.
  entities.Write<CArmyUnit>(units[0]).Config = std::make_shared<BlobUnitConfig>();
  EXPECT_EQ(cast(Type::All), "SNC1");
  EXPECT_EQ(cast(Type::Mecha_First), "2");
}

TEST_F(MarchTest, MechasWithPlanesDrop) {
  Do<CmdArmyMarchMechaDrop>(1, [](auto& cmd) {
    cmd.FormationPosition = Mecha_Second;
    cmd.PlayHeightOrLow = true;
  });
  EXPECT_EQ(Seen() + Asked(units[1]), "S12skill_67.asset");
  // The next command is meant for both mechas, but the second has lost its plane, so just the
  // first drops.
  entities.Write<CArmyUnit>(units[1]).PlaneEntity = {};
  Do<CmdArmyMarchMechaDrop>(1);
  EXPECT_EQ(Seen() + Asked(units[0]), "F12skill_87.asset");
}

TEST_F(MarchTest, MechasAndCannonAreArrangedOnlyNearTheCamera) {
  // The far round comes first, so its checks see the untouched state; the near round then proves
  // that the same commands do work.
  for (bool near : {false, true}) {
    SlgGame::MapModMain::Inst().ViewDist = near ? 0 : 1e6f;
    Do<CmdArmyMarchSecondMeachMoveBattlePos>(1, [](auto& cmd) {
      cmd.MoveDistance_First = 1.5f;
      cmd.MoveDistance_Second = 2;
    });
    Do<CmdArmyMarchCannonVisible>(1, [](auto& cmd) { cmd.VisibleValue = true; });
    Do<CmdArmyMarchMechaPlaneVisible>(1, [](auto& cmd) { cmd.FormationPosition = Mecha_First; });
    EXPECT_EQ(AllWith<CSubUnitMovePoint>().size(), near ? 2u : 0u);
    EXPECT_EQ(IsVisible(units[3]), near);
    EXPECT_EQ(Seen(), near ? "2" : "12");
  }
  EXPECT_THAT(entities.Read<CSubUnitMovePoint>(units[0]).DstPosOffset, At(-1.5f, 0, 0));
  EXPECT_THAT(entities.Read<CSubUnitMovePoint>(units[1]).DstPosOffset, At(2, 0, 0));
}

TEST_F(MarchTest, ThingsHangOnUnitsAndAreHiddenTogether) {
  host::Transform* flag = host::GameObject::Create("flag")->transform();
  // No unit has id 99, so that round attaches nothing and a single CAttachment remains.
  for (int32_t unitId : {99, int32_t(Near1)})
    Do<CmdAttachArmyBone>(1, [&](auto& cmd) {
      cmd.AttachTargetUnitId = unitId;
      cmd.AttachTargetBoneName = "hand";
      cmd.Transform = flag;
    });
  ASSERT_EQ(AllWith<CAttachment>().size(), 1u);
  Entity rider = Column(units[2], &ChildEntity::Value).at(0);
  EXPECT_TRUE(IsVisible(rider) && entities.GetComponentObject<host::Transform>(rider) == flag);

  Do<CmdMonsterAttachmentLinkEffect>(
      1, [](auto& cmd) { cmd.EffectParamsList.assign(2, {.ResName = {EAssetType::Effect, "beam"}, .Follow = true}); });
  // Two effects on each of four units make 8.
  EXPECT_EQ(AllWith<CEffect>().size(), 8u);
  Do<CmdArmyRemoveAttach>(1);
  EXPECT_FALSE(IsVisible(rider) || IsVisible(AllWith<CEffect>()[7]));
}

}  // namespace
}  // namespace ECS::Zarn
