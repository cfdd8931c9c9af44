/*
 * Checks which commands armies post for their soldiers, which widgets they carry and where they
 * stand, on the map and in a battle. ArmyTest feeds march records to a MapArmy, BattleArmyTest
 * feeds battle units to a MapBattleArmy. Place and Enter set the object up; after that a test
 * edits the same message and loads it again with Become or Round. Posted returns what was posted
 * since it was last called, so a bare call discards what the setup has caused.
 */
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "facade/Battle.h"
#include "game/TimeMod.h"
#include "messages/game/hero_battle.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/kinds/army/MapArmyContent.h"
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

using namespace Message;
using namespace ECS::Zarn;
using C = MapObjConst;

struct ArmyTest : MarchesTest {
  // The record stays in info, so that a test can alter it and load it again.
  MapArmy* Place(int64_t owner, int64_t state) {
    info->BaseInfo(MarchBaseInfoMsg::New());
    auto& base = *info->BaseInfo();
    base.PlayerInfo(MarchPlayerInfo::New());
    base.PlayerInfo()->PlayerId(owner);
    base.PlayerInfo()->CurPos(East(0));
    base.MarchStateBit(state);
    army = registry.CreateMapObj<MapArmy>(kMarch);
    army->LoadData(*info);
    army->RefreshData(true);
    registry.SerializeMapObject(army, MapObjMgrMod::RefreshListType::None, MapObjMgrMod::kForever, true);
    Settle();
    return army;
  }
  // Only the state bits differ from the last load, so whatever is posted follows from the change
  // of state.
  void Become(int64_t state) {
    info->BaseInfo()->MarchStateBit(state);
    army->LoadData(*info);
    army->RefreshData(true);
  }

  Held<MarchInfo> info = MarchInfo::New();
  MapArmy* army = nullptr;
};

TEST_F(ArmyTest, ItsStateSaysWhatItsSoldiersDo) {
  Place(kStranger, C::MSB_Stay);
  EXPECT_EQ(Posted(), "Create");
  // The cases run in order on one army, and each depends on the one before. Fighting with Stay
  // posts nothing because the army was already fighting, whereas FightPrepare posts "Fight" each
  // time it is refreshed.
  const std::pair<int64_t, const char*> cases[] = {{C::MSB_Fishing, "Skill"},      {C::MSB_PickupDrop, "Normal"},
                                                   {C::MSB_Fighting, "Fight"},     {C::MSB_Fighting | C::MSB_Stay, ""},
                                                   {C::MSB_FightPrepare, "Fight"}, {C::MSB_Garrison, ""}};
  for (auto [state, commands] : cases) {
    Become(state);
    EXPECT_EQ(Posted(), commands) << state;
    // The bar follows the Fighting bit alone; an army that only prepares has none.
    EXPECT_EQ(HasWidget(army, EHeadUIType::HeadHp), bool(state & C::MSB_Fighting));
  }
  // Standing posts "Normal" twice. The second one carries CleanCityInfo, which is true because the
  // previous state was Garrison.
  Become(C::MSB_Stay);
  EXPECT_TRUE(Last<CmdArmyNormal>().CleanCityInfo) << "it has left its garrison";
  EXPECT_EQ(Posted(), "Normal Normal");
}

TEST_F(ArmyTest, OnlyThePlayersOwnStaysAModelFromAfar) {
  using enum EObjectViewStateType;
  // Both armies start close up and selected. At distance 200 the stranger's has become an icon,
  // while the player's own keeps its model.
  for (auto [owner, state] : {std::pair{kStranger, Icon}, {kPlayer, Model}}) {
    Zoom(30);
    Place(owner, C::MSB_Stay);
    army->EventHandler().Notify_Select(true, true);
    EXPECT_TRUE(army->IsSelecting && HasWidget(army, EHeadUIType::Ctrl));
    Zoom(50);
    Zoom(200);
    EXPECT_EQ(army->Content()->ViewFSM->CurrentStateType(), state);
    EXPECT_EQ(HasWidget(army, EHeadUIType::LODArmy), owner == kPlayer);
    EXPECT_FALSE(HasWidget(army, EHeadUIType::Ctrl));
    // From afar the menu opens over an icon but not over a model. The last turn leaves the army
    // selected, which the return to 30 relies on.
    for (bool selected : {true, false, true}) {
      army->EventHandler().Notify_Select(selected, true);
      EXPECT_EQ(HasWidget(army, EHeadUIType::Ctrl), selected && state == Icon);
    }
    Zoom(30);
    EXPECT_EQ(HasWidget(army, EHeadUIType::Ctrl), owner == kPlayer) << "others are no longer selected";
    // The next pass places an army under the same id, so this one has to go first, and it must
    // leave no widget behind.
    registry.RemoveMapObj(kMarch);
    EXPECT_THAT(Posted(), testing::EndsWith("Destroy"));
    EXPECT_THAT(widgets, testing::IsEmpty());
  }
}

TEST_F(ArmyTest, ChangesItsCampsColourAlsoWhenItHadDoneSoOutOfView) {
  Place(kStranger, C::MSB_Stay);
  Posted();
  // At 405 the army is out of view, so its change to alliance 0 posts no colour. Back at 30 it is
  // created with the colour of a stranger. The last row returns to 7, the alliance of the first: a
  // comparison with the colour last posted would see no change and send nothing.
  for (auto [alliance, distance, commands] :
       {std::tuple{7, 30.0f, "CampColor"}, {0, 405.0f, "Destroy Destroy"}, {0, 30.0f, "Create"}, {7, 30.0f, "CampColor"}}) {
    Zoom(distance);
    player.AllianceId = 7;
    army->GetAllianceInfo()->AllianceId(alliance);
    army->RefreshData(true);
    EXPECT_EQ(Posted(), commands);
  }
}

TEST_F(ArmyTest, GathersOnFromTheLastRecord) {
  info->MarchPubInfo(MarchPublicInfo::New());
  info->CollectInfo(MarchCollectInfoMsg::New());
  auto& work = *info->CollectInfo();
  work.SyncTime(int32_t(TimeMod::Inst().GetServerTime()) - 10);
  work.CurCollect(20);
  work.LeftCollect(500);
  MapArmy gatherer;
  gatherer.MarchState(C::MSB_Collecting);
  // The record is 10 seconds old. At speed 3 the army has 20 + 30 = 50 of its load of 200, so
  // 0.25, and (200 - 50) / 3 = 50 seconds remain. At speed 24 it has 260, but the mine limits it
  // to 20 + 500 = 520 rather than 9000, so 0.5. Zero load and speed must give zeros, not a
  // division by zero.
  for (auto [load, speed, progress, left] :
       {std::tuple{200, 3.0f, 0.25f, 50.0f}, {9000, 24.0f, 0.5f, 260 / 24.0f}, {0, 0.0f, 0.0f, 0.0f}}) {
    info->MarchPubInfo()->TotalLoad(load);
    work.Speed(speed);
    gatherer.LoadData(*info);
    EXPECT_EQ(std::pair(gatherer.Progress(), gatherer.ProgressReachTime()), std::pair(progress, left));
  }
}

struct BattleArmyTest : MarchesTest {
  BattleArmyTest() {
    FightConst::BattleFieldWidth = FightConst::BattleFieldLength = 10;
    FightConst::BigGunRotationAtk = FightConst::BigGunRotationDef = -20;
    for (auto [spot, x] : {std::pair{&FightConst::CannonMsgPosAtk, 800}, {&FightConst::CannonMsgPosDef, 200}}) {
      *spot = Vector2Msg::New();
      (*spot)->X(x);
      (*spot)->Y(500);
    }
    // The handler reads the field when it is called, so a test can switch mirroring between two
    // armies.
    Facade::BattleReportAOT::GetIsMirrorRecord = {this, [this] { return mirrored; }};
  }
  // On a field of 5 by 5 around kStart, turned by a quarter.
  MapBattleArmy* Enter(int32_t unitId, bool attacks) {
    unit->UnitId(unitId);
    unit->Total(100);
    unit->Alive(100);
    unit->Pos(Vector2Msg::New());
    unit->Pos()->X(500);
    unit->Pos()->Y(100);
    // Enter may be called repeatedly in one test, each time under the same id, so the earlier army
    // is removed first.
    registry.RemoveAllFakeObj();
    army = registry.CreateFakeObj<MapBattleArmy>(int64_t(kArmy));
    Round();
    army->IsAtk(attacks);
    // The position given is the field's corner. With a width of 10 scaled by 0.5 the field
    // measures 5, so stepping back 2.5 puts its centre on kStart.
    army->SetBattlePosition(*MapUtils::ClientPosToMsgMapPos(kStart - host::Vec3(2.5f)), 0.5f, 90);
    army->CreateNode();
    army->RefreshData(true);
    Settle();
    return army;
  }
  void Round() {
    army->LoadData(*unit);
    army->RefreshData(true);
  }

  static constexpr int64_t kArmy = 7001;
  Held<HBattleUnit> unit = HBattleUnit::New();
  MapBattleArmy* army = nullptr;
  bool mirrored = false;
};

TEST_F(BattleArmyTest, StandsAndFacesByItsSide) {
  struct {
    int32_t unit;
    bool attacks, mirrored;
    // Positions are thousandths of the field. The unit's Y of 100 lies 0.4 before the middle,
    // which is 2 of 5, and the quarter turn makes that 2 to the west. The attacker's cannon at X
    // 800 lies 0.3 beyond, which turns into 1.5 to the south. Cannons face 90 - 20 = 70 or 270 -
    // 20 = 250. Mirroring turns soldiers round in place, but gives a cannon the other side's spot.
    float east, north, facing;
  } cases[] = {{1, true, false, -2, 0, 90},    {1, false, false, -2, 0, 270},   {1, true, true, -2, 0, 270},
               {6, true, false, 0, -1.5f, 70}, {6, false, false, 0, 1.5f, 250}, {6, true, true, 0, 1.5f, 250}};
  for (auto one : cases) {
    mirrored = one.mirrored;
    Enter(one.unit, one.attacks);
    // A further round with the same data must not move or turn it.
    Round();
    EXPECT_LT(glm::distance(army->Position(), host::Vec3(kStart.x + one.east, 105, kStart.z + one.north)), 0.02f) << one.facing;
    EXPECT_NEAR(host::ToEuler(army->Rotation()).y, one.facing, 0.1f);
    EXPECT_EQ(HasWidget(army, EHeadUIType::BattleArmyHpInfo), one.unit == 1);
  }
}

TEST_F(BattleArmyTest, ItsBarWaitsForItsSoldiers) {
  Enter(1, true);
  // Going far and coming straight back leaves the model still to be entered. The short frames stop
  // at the very moment it is, before the soldiers can have appeared.
  Zoom(200);
  Control().ResetPos(kStart, 30);
  auto isModel = [&] { return ContentOf(army).BaseFSM->CurrentStateType() == EObjectViewStateType::Model; };
  ASSERT_FALSE(isModel());
  for (int i = 0; i < 20 && !isModel(); ++i) Frames(1, 0.001f);
  ASSERT_TRUE(isModel());
  EXPECT_FALSE(HasWidget(army, EHeadUIType::BattleArmyHpInfo)) << "over an empty meadow";
  // After another 0.3 seconds the soldiers are there, and the bar with them.
  Frames(6, 0.05f);
  EXPECT_TRUE(HasWidget(army, EHeadUIType::BattleArmyHpInfo));
}

TEST_F(BattleArmyTest, ReinforcementsTakeTheSlotsOfTheFallen) {
  Enter(1, true);
  Posted();
  unit->Alive(50);
  Round();
  const std::vector<int32_t> fallen = Last<CmdArmyUnitDeath>().UnitLayoutIndex;
  EXPECT_EQ(fallen.size(), 2u);
  unit->Alive(100);
  Round();
  std::vector<int32_t> filled;
  for (const auto& added : Last<CmdArmyAddUnit>().mUnitIndexs) filled.push_back(added.LayoutIndex);
  // The order of filling is free, but the slots must be exactly those emptied before.
  EXPECT_THAT(filled, testing::UnorderedElementsAreArray(fallen));
}

TEST_F(BattleArmyTest, ShownAgainItLacksAllWhoHaveFallenMeanwhile) {
  Enter(1, true);
  unit->Alive(70);
  Round();
  // Out of view, the losses can't be posted as deaths. The new "Create" has to name all 3 empty
  // slots, including those emptied while the army was still visible.
  Zoom(405);
  unit->Alive(20);
  Round();
  Zoom(30);
  EXPECT_EQ(Last<CmdArmyCreate>().EmptySlots.size(), 3u);
  Posted();
  unit->Alive(100);
  Round();
  // Had the army forgotten which slots it was created without, fewer than 3 would be filled.
  EXPECT_EQ(Last<CmdArmyAddUnit>().mUnitIndexs.size(), 3u);
}

TEST_F(BattleArmyTest, AfterALookFromAfarItLacksAllWhoHaveFallenMeanwhile) {
  Enter(1, true);
  Zoom(200);
  // Three rounds of losses pass while it is an icon. On the return a single death command must
  // carry all 3 soldiers, not just those of the last round.
  for (int32_t alive : {70, 50, 20}) {
    unit->Alive(alive);
    Round();
  }
  Posted();
  Zoom(30);
  EXPECT_EQ(Last<CmdArmyUnitDeath>().UnitLayoutIndex.size(), 3u) << Posted(kArmy);
}

TEST_F(BattleArmyTest, IsShownAnewWhenItsMechaTakesOtherArms) {
  Rows(R"({"KPMecha_Main": [{"id": "steel", "unitId": 1, "modelId": 1}],
           "KPMecha_Equip": [{"id": "axe", "bigmap_id": 12}, {"id": "club", "bigmap_id": 13}]})");
  unit->MinorsList({HBatMinorUnit::New()});
  unit->MinorsList()[0]->BatMecha(HBatMecha::New());
  auto& mecha = *unit->MinorsList()[0]->BatMecha();
  mecha.MechaId("steel");
  mecha.IsMainMecha(1);
  mecha.EquipIdList({"axe"});
  Enter(1, true);
  Posted();
  // Loading the same arms again must not rebuild the army; only other arms do.
  for (auto [arms, commands] : {std::pair{"axe", ""}, {"club", "Destroy Create"}}) {
    mecha.EquipIdList({arms});
    Round();
    Frames();
    EXPECT_EQ(Posted(kArmy), commands);
  }
  // A rebuilt army would stand still unless its route were posted again after "Create".
  unit->MovePathsList({Vector2Msg::New(), Vector2Msg::New()});
  unit->MovePathsList()[1]->X(900);
  mecha.EquipIdList({"axe"});
  Round();
  army->SetRoutePath(unit->MovePathsList());
  Frames();
  EXPECT_EQ(Posted(kArmy), "Destroy Create Move") << "it walks on";
  mecha.EquipIdList({"club"});
  Round();
  // The army is hidden between the change of arms and the frames that would show it anew, so the
  // pending rebuild must not bring it back.
  army->Content()->ViewFSM->EnterState(EObjectViewStateType::Hide);
  Frames();
  EXPECT_EQ(army->ecsState, eObjECSState::Hide) << "it has left the view meanwhile";
}

TEST_F(BattleArmyTest, ACannonChargesFiresAndHides) {
  Enter(6, true);
  Posted();
  unit->CannonShowSkillList({HCannonSkill::New()});
  unit->CannonShowSkillList()[0]->SkillId(11);
  using enum ECannonState;
  // The same skill passes through all three states, so each command must come from the change of
  // ActionType.
  for (auto [state, commands] : {std::pair{Charge, "MarchCannonVisible PlaySkillAsset"},
                                 {Cast, "MarchCannonVisible Skill"},
                                 {QueueCast, "MarchCannonVisible"}}) {
    unit->CannonShowSkillList()[0]->ActionType(int32_t(state));
    Round();
    Frames();
    EXPECT_EQ(Posted(kArmy), commands);
  }
}

}  // namespace
}  // namespace SlgGame
