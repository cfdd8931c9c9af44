/*
 * Drives monsters on the world map through the helpers of the KindsTest fixture. A test builds a
 * record, puts it on the map with Show or ShowAs, edits the same record and sends it again with
 * Change, then looks at the object's ecsState, head widgets, effects or posted army commands. Zoom
 * sets the player's distance: 30 is near, 50 is too far to see an army, and 200 takes the monster
 * out of view. Rows that a test adds go in before the monster that reads them is shown, and a test
 * that reuses an id removes the earlier monster first.
 */
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/commands/CommandCenter.h"
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/queries/ArmyHelper.h"
#include "config/tables/TableMonster_DeployReplace.h"
#include "config/tables/TableMonster_Template.h"
#include "config/tables/TableMonster_TemplateReplace.h"
#include "facade/MapObjects.h"
#include "facade/Player.h"
#include "game/TimeMod.h"
#include "host/entities/CommandBuffer.h"
#include "host/particles/ParticleSystem.h"
#include "messages/game/alliance.h"
#include "messages/game/marches.h"
#include "render/effects/EffectMgr.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/moving/MapObjTargetComponent.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

using namespace Message;
using enum EHeadUIType;

struct MonsterTest : KindsTest {
  // The bits of the refresh that follows.
  uint64_t Changed(MapMonster* monster, const Held<MapObject>& record) {
    // LoadData has to come first, since the bits tell what this record changed. The qualified name
    // picks ObjectDataBase's own RefreshData even where a subclass overrides it.
    monster->LoadData(*record);
    return monster->ObjectDataBase::RefreshData();
  }
};

TEST_F(MonsterTest, RecordsWithoutATemplateAreRefused) {
  // Template id 77 has no row, so the log names it. The second record fails differently: it has
  // monster data and a MinLv but is given no template id, and Show returns null.
  Show(Monster(77));
  EXPECT_TRUE(Logged("TableMonster_Template id = 77 Config is null"));
  auto nameless = Record(kMonster);
  nameless->Monster(MapObjectMonster::New());
  nameless->Monster()->MinLv(1);
  EXPECT_EQ(Show(nameless), nullptr);
  EXPECT_TRUE(Logged("names no template"));
}

TEST_F(MonsterTest, ItsLevelComesAsNearToThePlayersAsItMay) {
  auto own = Castle(kPlayer, 5), record = Monster();
  own->Castle()->Lv(2);
  for (auto [low, high, level] : {std::tuple{1, 1, 1}, {1, 5, 2}, {2, 5, 2}}) {
    record->Monster()->MinLv(low);
    record->Monster()->MaxLv(high);
    Show({own, record});
    Change(record);
    // The level is the castle's, 2, held within the monster's range, and template 1 at level n
    // uses deploy row 100 + n. So 1..1 gives 101, while 1..5 and 2..5 both give 102.
    EXPECT_EQ(registry.GetMapObj<MapMonster>(kMonster)->MonsterDeployId(), 100 + level);
  }
  record->Monster()->MinLv(1);
  Change(record);
  // The loop leaves the range at 2..5, and with MinLv back at 1 the monster stands at 102. Now the
  // castle's record alone is sent, so the step down to 101 must come from the castle's change.
  own->Castle()->Lv(1);
  Change(own);
  EXPECT_EQ(registry.GetMapObj<MapMonster>(kMonster)->MonsterDeployId(), 101) << "it follows the castle at once";
}

TEST_F(MonsterTest, ItsArmyShowsFromNearAndMakesWayForABattleOnItsGround) {
  auto record = Monster();
  auto* monster = ShowAs<MapMonster>(record);
  // Army and plate are read separately because they go separately: at 50 the army is gone and the
  // plate stays.
  auto seen = [&] { return std::pair(monster->ecsState == eObjECSState::Show, HasWidget(monster, MonsterName)); };
  EXPECT_EQ(seen(), std::pair(true, true));
  Zoom(50);
  EXPECT_EQ(seen(), std::pair(false, true));
  Zoom(30);
  // Hiding takes both the expanded ground and the battle state. Below, the state alone goes back
  // to normal while this flag stays set, and army and plate return.
  record->ObjHeader()->ExpandBatGround(true);
  record->Monster()->State(EMGS_Battle);
  Change(record);
  EXPECT_EQ(seen(), std::pair(false, false));
  Zoom(200);
  Zoom(30);
  EXPECT_EQ(seen(), std::pair(false, false)) << "it comes into view in the middle of the battle";
  record->Monster()->State(EMGS_Normal);
  Change(record);
  EXPECT_EQ(seen(), std::pair(true, true));

  // An invader that comes into view hides as one that was there before.
  Zoom(50);
  monster = ShowAs<MapMonster>(Monster(21, kMonster + 1));
  EXPECT_NE(monster->ecsState, eObjECSState::Show);
  Zoom(30);
  EXPECT_EQ(monster->ecsState, eObjECSState::Show);
  monster->EventHandler().Notify_Select(true, true);
  Zoom(200);
  // The deselection arrives while the monster is out of view. It must still clear the flag, or the
  // monster would come back marked as selected.
  monster->EventHandler().Notify_Select(false, true);
  Zoom(30);
  EXPECT_FALSE(monster->IsSelecting);
}

TEST_F(MonsterTest, AnotherTemplateMakesItAnotherMonster) {
  auto record = Monster();
  auto* monster = ShowAs<MapMonster>(record);
  record->Monster()->MonsterTabId(10);
  Change(record);
  Settle();
  EXPECT_EQ(std::pair(HasWidget(monster, MonsterName), HasWidget(monster, MonsterName_CityBoss)), std::pair(false, true));
  // The type's bit follows the template: 1 << 17 for type 10 in place of 1 << 8 for type 1. An old
  // bit left in the flag would fail the comparison.
  EXPECT_EQ(monster->baseContent->Flag, 23u | 1u << (10 + 7));
  EXPECT_EQ(monster->ecsState, eObjECSState::Show);
}

TEST_F(MonsterTest, ThatACityBossIsChallengedShowsFromNear) {
  auto record = Monster(10);
  record->ObjHeader()->GoingAttackMarhcNum(1);
  Zoom(50);
  auto* boss = ShowAs<MapMonster>(record);
  EXPECT_FALSE(Shown(boss, "eff_mc_tiaozhan"));
  Zoom(30);
  EXPECT_TRUE(Shown(boss, "eff_mc_tiaozhan") && HasWidget(boss, MonsterName_CityBoss));
  // Without ExpandBatGround the battle state takes away the plate but leaves the effect.
  record->Monster()->State(EMGS_Battle);
  Change(record);
  EXPECT_TRUE(Shown(boss, "eff_mc_tiaozhan") && !HasWidget(boss, MonsterName_CityBoss)) << "it fights where it stands";
}

TEST_F(MonsterTest, ABattleOnItsGroundHidesItWhereverThePlayerLooksMeanwhile) {
  for (int type : {10, 21}) {
    auto record = Monster(type, kMonster + type);
    record->ObjHeader()->GoingAttackMarhcNum(1);
    record->ObjHeader()->ExpandBatGround(true);
    auto* monster = ShowAs<MapMonster>(record);
    auto isSeen = [&] { return monster->ecsState == eObjECSState::Show || Shown(monster, "eff_mc_tiaozhan"); };
    record->Monster()->State(EMGS_Battle);
    Change(record);
    EXPECT_FALSE(isSeen());
    Zoom(200);
    Zoom(30);
    EXPECT_FALSE(isSeen()) << type << " comes into view in its midst";
    // False comes first and brings the monster out in mid-battle; true hides it again and leaves
    // the ground flag set for the steps below.
    for (bool onItsGround : {false, true}) {
      record->ObjHeader()->ExpandBatGround(onItsGround);
      Change(record);
      EXPECT_EQ(isSeen(), !onItsGround) << type << " gets its ground back, and loses it again";
    }
    // The battle ends while the camera is at 50, so its end must not bring anything out. Back at
    // 30 the monster shows although the ground flag is still set, because its state is normal.
    Zoom(50);
    record->Monster()->State(EMGS_Normal);
    Change(record);
    EXPECT_FALSE(isSeen()) << type << " is too far away";
    EXPECT_FALSE(HasWidget(monster, MonsterName)) << type << " has a name of its own";
    Zoom(30);
    EXPECT_TRUE(isSeen());
  }
}

TEST_F(MonsterTest, IsAnEnemyWhileItFightsThePlayersAlliance) {
  player.AllianceId = 7;
  auto record = Monster();
  auto* monster = ShowAs<MapMonster>(record);
  record->Monster()->BattlePlayerInfo(MarchPlayerInfo::New());
  record->Monster()->BattlePlayerInfo()->AllianceSimple(AllianceSimpleMsg::New());
  // Enemy takes both conditions: the player's alliance, 7, and a fighting status. Alliance 7 with
  // Stay fails on the status, and alliance 8 with MoveFighting fails on the alliance.
  for (auto [alliance, status, relation] : {std::tuple{7, MonsterStat_Fighting, eRelationType::Enemy},
                                            {7, MonsterStat_Stay, eRelationType::Other},
                                            {8, MonsterStat_MoveFighting, eRelationType::Other}}) {
    record->Monster()->BattlePlayerInfo()->AllianceSimple()->AllianceId(alliance);
    record->Monster()->Status(status);
    Change(record);
    EXPECT_EQ(monster->RelationType(), relation) << status;
  }
}

TEST_F(MonsterTest, ACityBossThatHealsSaysSoOnce) {
  auto record = Monster(10);
  auto* boss = ShowAs<MapMonster>(record);
  record->Monster()->ShowHP(DMonsterHP::New());
  record->Monster()->ShowHP()->TotalNum(100);
  // The bit marks the step from wounded to full, out of 100. The first 100 has no wound before it,
  // 40 to 100 sets the bit, a repeated 100 does not, and 60 to 100 sets it again.
  for (auto [hp, healed] : {std::pair{100, false}, {40, false}, {100, true}, {100, false}, {60, false}, {100, true}}) {
    record->Monster()->ShowHP()->AliveNum(hp);
    EXPECT_EQ((Changed(boss, record) & DataRefreshedBitFlag::MapMonsterFullHpStateChanged) != 0, healed) << hp;
  }
}

TEST_F(MonsterTest, AStagedDeathRemovesItAndNeverItsSuccessor) {
  auto* fallen = ShowAs<MapMonster>(Monster());
  fallen->SetFakeBattleDeadInfo(1, eSMORT_PVEDie);
  EXPECT_TRUE(HasWidget(fallen, EHeadUIType::MonsterName));
  // The plate goes before the body: after 3.8 seconds the object is still registered but has no
  // plate, and after 4.4 it is gone.
  Seconds(3.8f);
  EXPECT_TRUE(registry.GetMapObj(kMonster));
  EXPECT_FALSE(HasWidget(fallen, EHeadUIType::MonsterName)) << "its full bar would outlast its body";
  Seconds(0.6f);
  EXPECT_FALSE(registry.GetMapObj(kMonster));

  ShowAs<MapMonster>(Monster())->SetFakeBattleDeadInfo(-1, eSMORT_PVEDie);
  Zoom(200);
  Zoom(30);
  EXPECT_FALSE(registry.GetMapObj(kMonster)) << "it would stand there alive for who looks back";

  auto* first = ShowAs<MapMonster>(Monster());
  first->SetFakeBattleDeadInfo(-1, eSMORT_None);
  registry.RemoveMapObj(kMonster);
  // The removed object is handed out again under the next id, which is asserted because the rest
  // depends on it. A removal left over from its first life must not strike the new monster.
  ASSERT_EQ(ShowAs<MapMonster>(Monster(1, kMonster + 1)), first);
  Seconds(4);
  EXPECT_EQ(registry.GetMapObj(kMonster + 1), first);
  first->SetFakeBattleDeadInfo(-1, eSMORT_System);
  EXPECT_FALSE(registry.GetMapObj(kMonster + 1));
}

TEST_F(MonsterTest, ItsPlateFallsWithItThoughItsLastWoundIsToldInTheSameFrame) {
  for (auto reason : {eSMORT_Die, eSMORT_System}) {
    auto record = Monster();
    auto* monster = ShowAs<MapMonster>(record);
    EXPECT_TRUE(HasWidget(monster, MonsterName));
    // The wound carries version 2 and its own copy of the record, and the deletion follows with no
    // Seconds or Frames call in between. Whatever the update does to the plate, it must be down
    // once the deletion is in, while the body is still registered.
    auto wound = SCMapObjChanged::New();
    record->Monster()->State(EMGS_Battle);
    record->ObjHeader()->SimpleMapObj()->Version(2);
    wound->ChangeType(eSMOCT_Update);
    wound->MapObj(Copy(*record));
    Recv(wound);
    Change(record, eSMOCT_Del, reason);
    EXPECT_TRUE(registry.GetMapObj(kMonster) && !HasWidget(monster, MonsterName)) << reason;
    registry.RemoveMapObj(kMonster);
  }
}

TEST_F(MonsterTest, ACityKeeperWhoFallsUnseenStillBringsItsScore) {
  Rows(R"({"Monster_Template": [{"id": 9, "Type": 9, "ModelSize": [2, 2], "LangMonsterName": "keeper"}]})");
  Zoom(50);
  ShowAs<MapMonster>(Monster(9))->SetFakeBattleDeadInfo(-1, eSMORT_PVEDie);
  // The failed city lookup logs a line, and that line is the proof that the score step was
  // reached.
  EXPECT_TRUE(Logged("Find MapCity")) << "there is none here";
}

TEST_F(MonsterTest, EachHasItsOwnBirthAndContentFlag) {
  // Type 10 plays one birth effect for each id and type 1 plays none. The counts are exact, so the
  // 3.5 seconds at the end of a case must let its effect run out before the next.
  for (auto [type, id, births] : {std::tuple{10, kMonster, 1}, {10, kMonster + 1, 1}, {1, kMonster + 2, 0}}) {
    auto record = Monster(type, id);
    record->Monster()->BirthTime(int32_t(TimeMod::Inst().GetServerTime()));
    auto* monster = ShowAs<MapMonster>(record);
    EXPECT_EQ(Zarn::Effect::EffectMgr::Inst().PlayingCount(), births) << id;
    EXPECT_EQ(monster->baseContent->Flag, 23u | 1u << (type + 7));
    registry.RemoveMapObj(id);
    Seconds(3.5f);
  }
}

TEST_F(MonsterTest, ASkinReplacesRowsOnlyForThatMonster) {
  TableMain::TableMonster_TemplateReplace look{.LangMonsterName = "pumpkin"};
  TableMain::TableMonster_DeployReplace troops{.monsterSolider = {{8001, 50}}};
  // The stubs give the same row for whatever id they are asked about, so the wolf's unchanged name
  // cannot come from them. They capture by reference, so a later assignment to look or troops
  // changes what they return.
  Facade::MapObjSkin::GetMonsterTemplateReplace = {this, [&](eMapObjType, int32_t) { return &look; }};
  Facade::MapObjSkin::GetMonsterDeployReplace = {this, [&](eMapObjType, int32_t) { return &troops; }};
  Facade::MapObjSkin::HaveChangeSkinInfo = {this, [](eMapObjType) { return true; }};
  Show({Monster(2), Monster(1, kMonster + 1)});
  auto* boss = registry.GetMapObj<MapMonster>(kMonster);
  EXPECT_EQ(boss->MonsterName(), "pumpkin");
  EXPECT_EQ(registry.GetMapObj<MapMonster>(kMonster + 1)->MonsterName(), "wolf");
  // The skin is already on, so there is nothing to change and the call returns false.
  EXPECT_FALSE(boss->ChangeSkin(true));

  module.NotifyMapObjChangeSkin(module.LayerIDMonster, false, boss->GetAddFlags());
  EXPECT_EQ(boss->ecsState, eObjECSState::Hide);
  Frames();
  EXPECT_EQ(boss->ecsState, eObjECSState::Show);
  EXPECT_EQ(boss->MonsterName(), "boss");

  // The new row sets an icon but no name, so the name falls back to the monster's own row, while
  // the total of 70 comes from the replaced troops.
  look = {.icon = "snow"};
  troops.monsterSolider = {{8001, 70}};
  boss->ChangeSkin(true);
  EXPECT_EQ(boss->MonsterName(), "boss") << "another skin, without a name";
  EXPECT_EQ(boss->TotalSoldierCount(), 70);
}

TEST_F(MonsterTest, ASkinThatComesOrGoesWhileABossIsOutOfSightIsSeenWhenHeIsBack) {
  TableMain::TableMonster_TemplateReplace look{.LangMonsterName = "pumpkin"};
  bool on = false;
  Facade::MapObjSkin::GetMonsterTemplateReplace = {this, [&](eMapObjType, int32_t) { return &look; }};
  Facade::MapObjSkin::HaveChangeSkinInfo = {this, [&](eMapObjType) { return on; }};
  auto record = Monster(2);
  auto* boss = ShowAs<MapMonster>(record);
  // The skin comes and goes twice, first told by the notification alone, then with a record after
  // it. He is out of view each time, so the template must be right on his return either way.
  for (auto [festival, recordComes] : {std::pair{true, false}, {false, false}, {true, true}, {false, true}}) {
    Zoom(200);
    on = festival;
    module.NotifyMapObjChangeSkin(module.LayerIDMonster, on, boss->GetAddFlags());
    if (recordComes) Change(record);
    Zoom(30);
    EXPECT_EQ(boss->MonsterTemplateCfg()->LangMonsterName, festival ? "pumpkin" : "boss") << recordComes;
  }
}

TEST_F(MonsterTest, ItsTypeDecidesHowItsArmyIsMade) {
  // Patrols, stands on a base, and does so at low quality too.
  for (auto [type, invadeType, expected] : {std::tuple{1, 0, "pb-"}, {5, 0, "-b-"}, {21, 1, "---"}, {21, 2, "-bl"}}) {
    auto* monster = ShowAs<MapMonster>(Monster(type));
    // Set before the command is built, since its flags depend on it: type 21 gets no base with 1,
    // and with 2 a base that stays at low quality.
    monster->BossInvadeType = invadeType;
    std::unique_ptr<CmdArmyCreateCenter::Cmd> cmd(
        CmdArmyCreateCenter::CreateArmyCmd(static_cast<MapObjBase*>(monster), nullptr, 1));
    EXPECT_EQ(
        (std::string{cmd->AutoPatrol ? 'p' : '-', cmd->BaseDecoration ? 'b' : '-', cmd->IgnoreLowQualityDecoration ? 'l' : '-'}),
        expected);
    EXPECT_EQ(cmd->unitInfos.at(0).unitInfo->prefabName, "Monster.prefab") << "its own model is missing";
    EXPECT_EQ(cmd->rotate, host::Quat(1, 0, 0, 0));
    registry.RemoveMapObj(kMonster);
  }
}

TEST_F(MonsterTest, AnInvadersShieldGlowsOnWhenHeIsTappedAndGoesWithHisRally) {
  auto* invader = ShowAs<MapMonster>(Monster(21));
  invader->BossInvadeType = 2;
  auto shield = [&](int32_t state) {
    invader->BossInvadeState = state;
    invader->Content()->ViewFSM->OnRefresh(DataRefreshedBitFlag::StateChanged);
    return Shown(invader, "ecs_eff_guaiwuchaoxue_baohuzhao");
  };
  ASSERT_TRUE(shield(1));
  // The particle system serves as a clock. After one second it must still read at least 0.9
  // through both selecting and deselecting; an effect that was started again would read close to
  // 0.
  auto* glow = shield(1)->AddComponent<host::ParticleSystem>();
  Seconds(1);
  for (bool selected : {true, false}) {
    invader->EventHandler().Notify_Select(selected, false);
    EXPECT_GE(glow->Time(), 0.9f) << "it would flare up anew";
  }
  EXPECT_FALSE(shield(2));
  for (int32_t type : {1, 2, 1}) {
    invader->BossInvadeType = type;
    shield(0);
    EXPECT_EQ(HasWidget(invader, EHeadUIType::MonsterBossInvadeName), type == 1);
    EXPECT_EQ(HasWidget(invader, EHeadUIType::MonsterBossInvadeNameRally), type == 2);
  }
}

TEST_F(MonsterTest, BlowsAndBuffsPopUpByWhatTheyAre) {
  Rows(
      R"({"Buff_Battle": [{"id": 1, "IsGain": true, "LangBuffFloat": "haste"}, {"id": 2, "IsGain": false, "LangBuffFloat": "slow"}]})");
  auto* monster = ShowAs<MapMonster>(Monster());
  auto& numbers = BattleUIMod::Inst();
  auto& events = monster->EventHandler();
  auto buff = [&](ECmdBuffStatus status, int32_t id) { monster->Content()->ViewFSM->OnBuff(status, {0, id, 0, 0, 0, 0, 2}); };
  struct Case {
    std::function<void()> happens;
    EHeadUIType type;
    int frequency;
  };
  // The second argument of the skill event decides between damage (2) and treatment (1), and the
  // last is the frequency. A gain shows as Buff, any other as DeBuff, and an update of a buff
  // shows nothing.
  const Case cases[] = {
      {[&] { monster->Content()->ResProxy->OnPlayHurt(7); }, EnemyDamage, 0},
      {[&] { events.Notify_PlaySkillHurtEvent(9, 2, 7, 1); }, EnemyHeroSkillDamage, 1},
      {[&] { events.Notify_PlaySkillHurtEvent(9, 1, 7, 3); }, OwnTreatment, 3},
      {[&] { buff(ECmdBuffStatus::Add, 1); }, Buff, 2},
      {[&] { buff(ECmdBuffStatus::Add, 2); }, DeBuff, 2},
      {[&] { buff(ECmdBuffStatus::Update, 2); }, Null, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(&c - cases);
    numbers.Start();
    c.happens();
    Frames();
    // An empty list is compared as a default struct, which is what the case with Null and 0
    // expects.
    const BattleUIStruct shown = numbers.UIList.empty() ? BattleUIStruct() : *numbers.UIList.back();
    EXPECT_EQ(std::pair(shown.Type, shown.Frequency), std::pair(c.type, c.frequency));
    numbers.Dispose();
  }
}

TEST_F(MonsterTest, ABesiegerStrikesAtItsCastleAgainAndAgain) {
  Rows(
      R"({"Monster_Deploy": [{"id": 801, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1}, "BigMapAttackAnim": "claw"}]})");
  auto record = Monster(8);
  record->Monster()->Gve(DMonsterGVE::New());
  record->Monster()->Gve()->OwnerCastleId(kCastle);
  Show({record, Castle(kCastle, 5)});
  FinishLoads();
  // Empties the queue, runs 20 frames of 0.05 seconds for each second, 140 for 7 seconds, and
  // counts the strikes left waiting. Skill and target army must both match, so a claw aimed
  // elsewhere does not count.
  auto strikes = [&](int seconds) {
    ::ECS::Zarn::CommandCenter::Inst().Clear();
    Frames(seconds * 20, 0.05f);
    return std::ranges::count_if(::ECS::Zarn::CommandCenter::Inst().WaitingCommands(), [](const auto& posted) {
      auto* strike = dynamic_cast<::ECS::Zarn::CmdPlaySkillAsset*>(posted.get());
      return strike && strike->SkillAsset == "claw" && strike->TargetArmyId == ::ECS::Zarn::ArmyHelper::GetCityArmyId(kCastle);
    });
  };
  EXPECT_EQ(strikes(7), 2);
  record->Monster()->State(EMGS_Battle);
  Change(record);
  EXPECT_EQ(strikes(7), 0) << "it has another fight";
}

TEST_F(MonsterTest, AnInvaderThatIsAttackedOnItsWayHaltsAndFights) {
  Rows(R"({"Monster_Deploy": [{"id": 2101, "monsterSolider": {"8001": 10}, "monsterSoliderDisplay": {"8001": 1},
    "BigMapFakeBattleAnim": "claw"}]})");
  auto record = Monster(21);
  ShowAs<MapMonster>(record)->InFakeWatchMecha = true;
  for (auto [status, last] :
       {std::pair{MonsterStat_Walking, ""}, {MonsterStat_Fighting, "halts, fights"}, {MonsterStat_Fighting, ""}}) {
    auto& center = ::ECS::Zarn::CommandCenter::Inst();
    record->Monster()->Status(status);
    center.Clear();
    Change(record);
    std::string does;
    for (const auto& posted : center.WaitingCommands()) {
      // Halting assigns and fighting appends, so a halt posted after the fight would wipe it from
      // the text and fail the test.
      if (dynamic_cast<::ECS::Zarn::CmdArmyNormal*>(posted.get())) does = "halts";
      if (dynamic_cast<::ECS::Zarn::CmdPlaySkillAsset*>(posted.get())) does += ", fights";
    }
    EXPECT_EQ(does, last);
  }
}

TEST_F(MonsterTest, AsATargetItHasItsRowsNameAndItsTypeCountsOnFrom400) {
  MapObjTargetComponent target(nullptr);
  uint64_t changes = 0;
  target.MarchType(MapObjConst::MOT_MONSTER);
  target.TabId(200);
  // The language row is loaded after this refresh, so FullName has to look the text up when it is
  // asked; a text stored here would miss it.
  target.OnRefreshEvent(changes);
  Rows(R"({"Lang_English": [{"id": "boss", "English": "Old Bear"}]})");
  EXPECT_EQ(target.FullName(), "Old Bear") << "not in the language in which the march set off";
  auto* boss = ShowAs<MapMonster>(Monster(2));
  EXPECT_EQ(MarchStateMod::Inst().GetMarchName(boss), "Old Bear");
  // This is 400 plus the type, 2. A mine gives 300, and null gives 0.
  EXPECT_EQ(MapObjRule::ToMarch_TargetSelectDisPlayType(boss), 402);
  EXPECT_EQ(MapObjRule::ToMarch_TargetSelectDisPlayType(Show(Mine())), 300);
  EXPECT_EQ(MapObjRule::ToMarch_TargetSelectDisPlayType(nullptr), 0);
}

}  // namespace
}  // namespace SlgGame
