/*
 * Plays hand-made rounds into the battle modules and compares what they leave behind: groups and
 * armies, posted commands, waiting damage numbers, running effects and log lines. Most rounds go
 * in as server messages through Live; a few go straight to SynArmyInfo. Much of it is about order:
 * pages, hooks and listeners that end battles in the middle of a round, and armies that come, fall
 * or are dropped while something still refers to them. Commands stay in their queue until it is
 * cleared, so counts add up within a test.
 */
#include <gmock/gmock.h>

#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/MoveCommands.h"
#include "battle/frames/BattlesRig.h"
#include "ecs/world/BattleSettings.h"
#include "facade/Battle.h"
#include "facade/BigScene.h"
#include "facade/Localize.h"
#include "host/canvas/TextTags.h"
#include "localization/LocalizationMod.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

using namespace Message;
using host::Vec3;
using testing::ElementsAre;
using testing::HasSubstr;

// Tracked is the last base and so is destroyed first, before the rig's destructor plays its
// closing frames.
struct BattleFrames : testing::Test, BattlesRig, host::Tracked {
  // A test that provokes log lines has to take them itself, or it fails here.
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }
  // Of the numbers that have popped up since the last call.
  static std::vector<float> Delays() {
    std::vector<float> delays;
    for (const BattleUIStruct* number : BattleUIMod::Inst().UIList) delays.push_back(number->ShowTime);
    // Hiding the numbers empties the list, so the next call sees new ones alone.
    BattleUIMod::Inst().HideAllUI();
    return delays;
  }
  template <class Cmd>
  static std::vector<Cmd> Posted() {
    // Returns copies and leaves the queue as it is: without a Clear in between, a second call
    // finds the same commands again.
    std::vector<Cmd> found;
    for (const auto& cmd : ::ECS::Zarn::CommandCenter::Inst().WaitingCommands())
      if (auto* one = dynamic_cast<Cmd*>(cmd.get())) found.push_back(*one);
    return found;
  }
  void Buff(int32_t id, int32_t count) {
    // The round stays 2 however often this is called, so a repeated round must still update the
    // buffs.
    auto frame = Round(2);
    Attacker(frame).BuffsList({HBuff::New()});
    Attacker(frame).BuffsList()[0]->BuffId(id);
    Attacker(frame).BuffsList()[0]->Cnt(count);
    Live(frame);
  }
};

TEST(HBattleMod, FoldsDirections) {
  // The pairs fit this rule: a negative angle gives 0, one above 180 first loses 180, and the rest
  // is capped at 90 up to 135 and becomes 0 beyond. So 315 gives 135 and then 90, while 316 gives
  // 136 and then 0.
  for (auto [dir, folded] :
       {std::pair(-1, 0), {0, 0}, {90, 90}, {135, 90}, {136, 0}, {180, 0}, {181, 1}, {270, 90}, {315, 90}, {316, 0}})
    EXPECT_EQ(HBattleMod::GetDir(dir), folded) << dir;
}

TEST_F(BattleFrames, AFirstFrameLaysTheFieldOutAndCountsItsSides) {
  auto frame = Round(1, 4);
  // Turns the length of the field onto the x axis: the attackers, 1 before the middle, stand at x
  // - 1.
  frame->Direction(-90);
  Attacker(frame, 1).UnitId(kMecha);
  Attacker(frame, 2).UnitId(kCannon);
  Attacker(frame, 3).Alive(0);
  Defender(frame).Alive(40);
  frame->ArmysList()[1]->ArmyName("<b>Tom");
  Begin(frame);
  EXPECT_LT(glm::distance(Army(1)->Position(), kStart + Vec3(-1, 0, 0)), 0.01f);
  EXPECT_EQ(Army(1)->ArmyColor(), EColorIndex::Red);
  EXPECT_FALSE(Army(4));
  // A soldier counts 10: the defenders have 40 + 3 * 100 = 340 left of 400, hence 3400 of 4000.
  // The attackers' 100 soldiers give 1000, the fallen fourth unit nothing, and mecha and cannon
  // together add 1.
  EXPECT_EQ(std::tuple(Group()->AtkHp(), Group()->DefHp(), Group()->DefTotalHp()), std::tuple(1001, 3400, 4000));
  // The name has to show as it was written, not act as markup.
  EXPECT_TRUE(Group()->IsMyCare && Group()->DefName == host::AsWritten("<b>Tom"));
  EXPECT_EQ(Group()->DefArmyPlayerInfo[0]->PlayerId(), kFoe);
  EXPECT_TRUE(HasWidget(&Group()->Parameter->BattleObject, EHeadUIType::MapBattleInfo));
}

TEST_F(BattleFrames, ShowsOnlyWhatThePlayerCanSee) {
  // Three frames that must not start a battle: one of another server, one from a far place and one
  // seen from too high up.
  Live(Round(1), 2);
  auto away = Round(1);
  away->BatPos(At(100, 100));
  Live(away);
  Zoom(200);
  Live(Round(1));
  EXPECT_EQ(battles.GetTotalArmyCount(), 0);

  Zoom(30);
  Live(Round(1));
  Live(Round(1, 1, kBattle + 1));
  battles.SetBigMapBattleWatchID(kBattle, kPlayer);
  Live(Round(2, 1, kBattle + 1));
  // This counts battles, not armies, as one battle here has two armies. Watching kBattle has
  // removed its neighbour, and the neighbour's next round does not bring it back.
  EXPECT_EQ(battles.GetTotalArmyCount(), 1);
  Seconds(12);
  EXPECT_TRUE(Group()) << "a watched battle outlasts its silence";

  int ended = 0;
  Facade::HBattle::OnBigMapBattleWatchEnd += {this, [&](int32_t) {
                                                // The second end turns to the next battle from
                                                // inside the event. A reset of the watch after the
                                                // handlers had run would wipe out that choice, which
                                                // the last expectation would notice.
                                                if (++ended == 2) battles.SetBigMapBattleWatchID(kBattle + 1, kPlayer);
                                              }};
  Zoom(200);
  Live(Stop(3));
  EXPECT_EQ(ended, 1) << "its end is told from afar, too";
  EXPECT_EQ(battles.GetBattleReportType(), EBattleReportType::None);
  Live(Stop(4));
  EXPECT_EQ(battles.GetBattleReportType(), EBattleReportType::BigMapWatch) << "of the next, which its page turned to at once";
}

TEST_F(BattleFrames, SkillsEndFromAfarOnTheNextMapToo) {
  Begin();
  for (bool nextMap : {false, true}) {
    if (nextMap) {
      // Stands in for a change of map: the watcher forgets its listeners, and the module has to
      // sign up again when the scene has loaded.
      Velkin::BigSceneFx::ViewDistWatcher::Inst().Clear();
      Velkin::BigSceneFx::Facade::Common::OnBigSceneLoaded();
    }
    Zoom(30);
    ::ECS::Zarn::CommandCenter::Inst().Clear();
    Zoom(60);
    // One command for each of the two armies, posted by the step from 30 to 60 alone.
    EXPECT_EQ(Posted<::ECS::Zarn::CmdStopSkill>().size(), 2u) << nextMap;
  }
}

TEST_F(BattleFrames, ABattleGoesAfterItsStopOrOutOfSightButNotFromAfar) {
  Begin();
  Live(Stop(2));
  Seconds(0.8f);
  // A second stop must not start the wait anew: the battle is still there 0.8 after the first stop
  // and gone at 1.2.
  Live(Stop(3));
  EXPECT_TRUE(Group());
  Seconds(0.4f);
  EXPECT_FALSE(Group() || Army(1));
  EXPECT_TRUE(widgets.empty());

  auto goesOn = [&](const Frame& frame) {
    // Twelve seconds are longer than a battle lasts in silence, so a battle that remains was kept
    // by its frames.
    for (int second = 0; second < 12; ++second) {
      Live(frame);
      Seconds(1);
    }
    return Group() != nullptr;
  };
  Begin();
  Zoom(200);
  EXPECT_TRUE(goesOn(Round(2)));
  auto away = Round(2);
  away->BatPos(At(100, 100));
  Zoom(30);
  EXPECT_FALSE(goesOn(away));

  // Zoomed in on one wing, with the middle of the field beside the picture.
  Control().ResetPos(kStart + host::Vec3(9, 0, 0), 10);
  Settle();
  // Makes sure that the middle really is out of the picture; otherwise the next line would prove
  // nothing.
  ASSERT_FALSE(CameraUtils::IsPosInCameraView(kStart));
  EXPECT_TRUE(goesOn(Round(3)));
  Zoom(30);

  // Tries silences from 4 to 9.5 without relying on the exact limit. Where the battle has already
  // gone there is nothing to see; where it is still there, a new round must call off an end that
  // was near.
  for (float silence = 4; silence < 10; silence += 0.5f) {
    Begin();
    Seconds(silence);
    if (!Group()) continue;
    Live(Round(2));
    Seconds(1.5f);
    EXPECT_TRUE(Group()) << "heard again after " << silence;
  }
}

TEST_F(BattleFrames, ArmiesThatMovedUnseenStandWhereTheNextRoundHasThem) {
  Begin();
  // Round 2 follows round 1 directly, so nobody is placed. Round 5 comes after a gap, so both
  // armies are placed.
  for (auto [round, placed] : {std::pair(2, 0u), {5, 2u}}) {
    auto frame = Round(round);
    Attacker(frame).Pos(At(500, 800));
    if (!placed) Attacker(frame).MovePathsList({At(500, 600), At(500, 700)});
    Live(frame);
    const auto moves = Posted<::ECS::Zarn::CmdArmySetPos>();
    ASSERT_EQ(moves.size(), placed);
    EXPECT_EQ(Posted<::ECS::Zarn::CmdArmyNormal>().size(), placed) << "or the way that they were on would lead them away again";
    // (500, 800) is the middle of the field, which lies at kStart.
    if (placed) EXPECT_LT(glm::distance(moves[0].pos, kStart), 0.01f);
  }
  ::ECS::Zarn::CommandCenter::Inst().Clear();
  // Going out of view and back shows the armies again, and the path of round 2 must be forgotten
  // by then.
  Zoom(200);
  Zoom(30);
  EXPECT_TRUE(Posted<::ECS::Zarn::CmdArmyMove>().empty()) << "they set out on the old way again";
}

TEST_F(BattleFrames, BeginsAnewWhereTheRegistryHasDroppedItsArmies) {
  auto monsters = Round(1);
  monsters->ArmysList()[0]->ArmyType(A_MONSTER);
  Begin(monsters);
  log.Take();  // the rows have no names
  // The armies vanish behind the module's back while its group still refers to them. The language
  // change, another battle's start and the next round each have to cope with that.
  registry.RemoveAllFakeObj();
  Facade::Localize::OnLangChanged();
  Live(Round(1, 1, kBattle + 1));
  Live(Round(2));
  EXPECT_EQ(Group()->GetArmy(1), Army(1));
  EXPECT_TRUE(registry.GetFakeObj((kBattle + 1) * 1000 + 1));
}

TEST_F(BattleFrames, TheFallenShowTheirLastNumbersAndStayInTheOwnersList) {
  battles.SetBigMapBattleWatchID(kBattle, kPlayer);
  auto frame = Round(1);
  Attacker(frame).MinorsList({HBatMinorUnit::New()});
  auto& own = *Attacker(frame).MinorsList()[0];
  // The player's own share of the unit, which the group counts separately from the whole army.
  own.PlayerId(kPlayer);
  own.UnitId(kSoldiers);
  own.Alive(100);
  own.Total(100);
  Begin(frame);
  EXPECT_EQ(Group()->MyArmyAliveCount(), 1000);

  own.Alive(0);
  Attacker(frame).Alive(0);
  Hurt(Attacker(frame), {501});
  frame->ArmysList()[0]->MechaDuelList({HMechaDuel::New()});
  // An exception from a page must end up in the log and not stop the round: the fall and the
  // number below come from the same frame.
  Facade::HBattle::RefreshMechaDuel += {this, [](ArmyGroup*) { throw std::runtime_error("the page fails"); }};
  Live(frame);
  EXPECT_THAT(log.Take(), HasSubstr("the page fails"));
  EXPECT_FALSE(Army(1) || Group()->GetArmy(1));
  EXPECT_EQ(Delays().size(), 1);
  // The army is gone, but its 100 soldiers still count as 1000 in the total.
  EXPECT_EQ(std::pair(Group()->MyArmyAliveCount(), Group()->MyArmyTotalCount()), std::pair(0, 1000));
}

TEST_F(BattleFrames, NumbersComeInRowsOfThreeOrAsOneSum) {
  // Sends one round in which the first defender is struck by the given sources, and returns the
  // delays of its new numbers. Source 2 is a mecha, and 77 is no unit of the battle.
  auto blows = [&](int round, std::initializer_list<int32_t> sources) {
    auto frame = Round(round, 2);
    Attacker(frame, 1).UnitId(kMecha);
    Hurt(Defender(frame), sources);
    Live(frame);
    return Delays();
  };
  blows(1, {});
  Settle();
  // Numbers follow each other by 0.25. A round starts at the place in the row of three that the
  // earlier ones left: after 4 numbers, 4 % 3 = 1 gives 0.25, and after 4 + 1 + 6 = 11 it is 2,
  // which gives 0.5. The mecha's 2 is the DelayTime of kSpecial.
  EXPECT_THAT(blows(2, {1, 1, 1, 77}), ElementsAre(0, 0.25f, 0.5f, 0.75f));
  EXPECT_THAT(blows(3, {1}), ElementsAre(0.25f)) << "fills up the row of the round before";
  EXPECT_THAT(blows(4, {1, 1, 1, 1, 1, 1}), testing::SizeIs(6));
  EXPECT_THAT(blows(5, {1, 2}), ElementsAre(0.5f, 2)) << "waits for them; a mecha's comes with its skill";

  Group()->IsMyCare = false;
  ::ECS::Zarn::BattleSettings::SimpleMode(true);
  // The mecha's blow keeps its own number, and the other three become one. The mode is a static
  // setting, so it is switched off again afterwards.
  EXPECT_THAT(blows(9, {1, 2, 1, 77}), ElementsAre(2, 0.25f));
  ::ECS::Zarn::BattleSettings::SimpleMode(false);
}

TEST_F(BattleFrames, NumbersThatStillWaitEndWithTheirBattle) {
  Begin();
  Live(Round(1, 1, kBattle + 1));
  Settle();
  // Both battles have a defender 501, so the waiting numbers must be told apart by battle as well
  // as by unit.
  for (int64_t battle : {kBattle, kBattle + 1}) {
    auto frame = Round(2, 1, battle);
    Hurt(Defender(frame), {1});
    Live(frame);
  }
  battles.RemoveBattleArmy(kBattle);
  EXPECT_THAT(Delays(), testing::SizeIs(1));
}

TEST_F(BattleFrames, AMonstersNameFollowsTheLanguage) {
  Rows(R"({"Lang_English": [{"id": "wolf", "English": "Wolf"}], "Lang_German": [{"id": "wolf", "German": "Graupelz"}]})");
  auto speak = [](GameLanguage language) {
    LocalizationMod::Inst().AddLocalizationInfo({.language = language});
    LocalizationMod::Inst().SetLang(language, true);
    Facade::Localize::OnRefreshLangString();
    Facade::Localize::OnLangChanged();
  };
  auto frame = Round(1);
  frame->ArmysList()[1]->ArmyType(A_MONSTER);
  // A monster's name is sent as a number, from which the shown name is looked up.
  frame->ArmysList()[1]->ArmyName("1");
  Begin(frame);
  // No frame comes in between, so the language event itself has to renew the name.
  speak(GameLanguage::German);
  EXPECT_EQ(Group()->DefName, "Graupelz");
  // The language belongs to a singleton and would otherwise stay German for later tests.
  speak(GameLanguage::English);
}

TEST_F(BattleFrames, CastsTheSpecialSkillAndThePassiveOneUnlessItMoves) {
  using namespace ::ECS::Zarn;
  Begin();
  auto frame = Round(2);
  Cast(Attacker(frame), {kPlain, kPassive, kSpecial});
  Live(frame);
  Live(frame);
  auto skills = Posted<CmdArmySkill>();
  auto passives = Posted<CmdArmyPassiveSkill>();
  // Two rounds give one special and one passive skill each; the plain one gives way to the
  // special.
  ASSERT_EQ(std::pair(skills.size(), passives.size()), std::pair(size_t(2), size_t(2)));
  EXPECT_EQ(std::pair(skills[0].skillId, skills[0].TargetArmyId), std::pair(std::string("special"), Army(501)->id));
  EXPECT_TRUE(!passives[0].SkipSkillPlay && passives[1].SkipSkillPlay) << "its effect plays once a battle";

  Attacker(frame).MovePathsList({At(500, 600), At(500, 800)});
  Live(frame);
  // Still the two from before: a round with a way to go adds no cast.
  EXPECT_EQ(Posted<CmdArmySkill>().size(), 2);
  EXPECT_EQ(Army(1)->RoutePosList().size(), 2);
}

TEST_F(BattleFrames, TellsThePageOfCannonsAndTowers) {
  std::vector<int> heard;
  Facade::HBattle::RefreshReportPageInfo += {this, [&](int32_t flags) { heard.push_back(flags); }};
  // Page events go into the same list as negative numbers, -1 for a rebuilt list and -2 for a
  // refreshed one, so that the order of both events can be compared.
  Facade::HBattle::RefreshSkillPageInfo += {this, [&](bool rebuilt) { heard.push_back(rebuilt ? -1 : -2); }};
  battles.SetBattleWatchID(kBattle, kPlayer, 0, true, EBattleReportType::BigMapWatch);
  auto play = [&](int round, int towerCd, int cannonSkill, int towerSkill = kPlain) {
    auto frame = Round(round);
    frame->ArmysList()[1]->TowerSkillsList({HTowerSkills::New()});
    auto& tower = *frame->ArmysList()[1]->TowerSkillsList()[0];
    tower.SkillId(towerSkill);
    tower.TotalCd(4);
    tower.CurCd(towerCd);
    Defender(frame).UnitId(kCannon);
    if (cannonSkill) {
      Defender(frame).CannonShowSkillList({HCannonSkill::New()});
      auto& shot = *Defender(frame).CannonShowSkillList()[0];
      shot.SkillId(cannonSkill);
      shot.ActionType(int(round == 3 ? ECannonState::Cast : ECannonState::Hide));
      shot.TargetIdsList({1});
    }
    battles.SynArmyInfo(*frame);
    // Hands over what was heard and leaves the list empty for the next round.
    return std::exchange(heard, {});
  };
  EXPECT_THAT(play(1, 1, kPlain), ElementsAre(0, -1));
  EXPECT_THAT(play(2, 2, 0), ElementsAre(0));
  EXPECT_THAT(play(3, 0, kSpecial), ElementsAre(4, -2));
  // The frame names unit 1, and the skill item holds the full army id.
  EXPECT_THAT(Group()->DefCannonSkillItemList().at(0)->TargetIDList(), ElementsAre(kBattle * 1000 + 1));
  EXPECT_EQ(effects.Running().at(0)->followTarget, Army(1));
  EXPECT_THAT(play(4, 1, 0, kSpecial), ElementsAre(0, -2)) << "another tower, in step with the first";
  battles.RemoveBattleArmy(kBattle);
  // The new battle has the same id, but nothing of the old one may count as known, so the list is
  // rebuilt.
  EXPECT_THAT(play(5, 1, 0), ElementsAre(0, -1));
  EXPECT_THAT(play(6, 2, kPlain), ElementsAre(4)) << "a cannon's first skills";
  EXPECT_EQ(Group()->DefCannonSkillItemList().size(), 1u);
}

TEST_F(BattleFrames, APageMayEndAllBattlesInTheMiddleOfARound) {
  constexpr int64_t kLast = kBattle + 8;  // more than are pooled
  auto endAll = [this] {
    // Ends the battles from the last to the first. Once kLast has gone, the loop starts at 0 and
    // does nothing, so later calls have no effect.
    for (int64_t id = battles.GetGroup(kLast) ? kLast : 0; id >= kBattle; --id) battles.RemoveBattleArmy(id);
  };
  for (int64_t id = kBattle; id <= kLast; ++id) Live(Round(1, 1, id));
  battles.SetBattleWatchID(kBattle, kPlayer, 0, false, EBattleReportType::MechaPvp);
  Facade::HBattle::RefreshMechaDuel += {this, [endAll](ArmyGroup*) { endAll(); }};
  auto last = Stop(2);
  last->ArmysList()[0]->MechaDuelList({HMechaDuel::New()});
  // The handler removes the very group that this call is working on, so the rest of the round must
  // not go on with it.
  battles.SynArmyInfo(*last);
  EXPECT_EQ(battles.GetTotalArmyCount(), 0);

  battles.SetBattleWatchID(0, 0, 0, false, EBattleReportType::None);
  for (int64_t id = kBattle; id <= kLast; ++id) Begin(Round(1, 1, id));
  // The capture is made before the assignment, so free holds the previous hook and not this one.
  MapMainFix::FreeHeadUI = [endAll, free = MapMainFix::FreeHeadUI](const MapMainFix::HeadUI& held) {
    free(held);
    endAll();
  };
  auto fall = Round(2);
  Attacker(fall).Alive(0);
  Live(fall);
  EXPECT_EQ(battles.GetTotalArmyCount(), 0) << "ended as a fallen army's widget went";

  MapMainFix::ShowOrRefreshHeadUI = [this, show = MapMainFix::ShowOrRefreshHeadUI](
                                        int32_t type, host::GameObject* at, ObjectDataBase* obj, const MapMainFix::HeadUI& held) {
    auto widget = show(type, at, obj, held);
    // The battle ends before its widget has been handed back. The caller then holds a widget of a
    // battle that is gone and has to free it, or widgets would not be empty.
    battles.RemoveBattleArmy(kBattle);
    return widget;
  };
  battles.SynArmyInfo(*Round(1));
  EXPECT_TRUE(!Group() && widgets.empty()) << "ended as its widget came up";
}

// A frame names the attackers first.
TEST_F(BattleFrames, WhoComesOrFallsInARoundIsStruckWhereHeStands) {
  using namespace ::ECS::Zarn;
  // Attackers are read first, so the two passes cover casters that come before their targets in
  // the frame and casters that come after them.
  for (bool attackersCast : {true, false}) {
    Begin(Round(1, 2));
    // The third unit on each side is new in this round, and comes is the one that gets struck.
    auto round = Round(2, 3);
    auto &comes = attackersCast ? Defender(round, 2) : Attacker(round, 2),
         &falls = attackersCast ? Defender(round) : Attacker(round);
    Cast(attackersCast ? Attacker(round) : Defender(round), {kSpecial}, int32_t(comes.ObjId()));
    Cast(attackersCast ? Attacker(round, 1) : Defender(round, 1), {kSpecial}, int32_t(falls.ObjId()));
    falls.Alive(0);
    Live(round);
    ASSERT_EQ(effects.Running().size(), 2u);
    // The armies stand 1 from kStart, so an effect that found its target ends within 2 of it.
    for (const auto& effect : effects.Running()) EXPECT_LT(glm::distance(effect->EndPosition, kStart), 2) << attackersCast;

    size_t shots = 0;
    for (const auto& cmd : CommandCenter::Inst().WaitingCommands()) {
      // Stops at the first death, so that just the shots posted ahead of it are counted.
      if (dynamic_cast<CmdArmyUnitDeath*>(cmd.get())) break;
      shots += dynamic_cast<CmdArmySkill*>(cmd.get()) != nullptr;
    }
    EXPECT_EQ(shots, 2u) << "or they would find nobody to aim at";
    battles.RemoveBattleArmy(kBattle);
    // Lets the effects run out, since the next pass again expects exactly two.
    Seconds(2);
  }
}

TEST_F(BattleFrames, WhoHearsOfASkillMayEndItsBattle) {
  Begin();
  MapObjBase* army = Army(1);
  army->EventHandler().AddEventListener(SkillEvent::SEventId(), [&](IObjEventData&) { battles.RemoveBattleArmy(kBattle); });
  // The second unit comes with this round: if the round went on after the listener had ended the
  // battle, Army(2) would appear.
  auto frame = Round(2, 2);
  Cast(Attacker(frame), {kPlain});
  Live(frame);
  EXPECT_FALSE(Group() || Army(1) || Army(2));
  army->EventHandler().Clear();
}

TEST_F(BattleFrames, AnExtraEffectShowsForItsTimeAndAFullPoolGivesObjectsBack) {
  Begin();
  auto frame = Round(2);
  Cast(Attacker(frame), {kSpecial});
  for (int i = 0; i < 12; ++i) Live(frame);
  const auto played = effects.Running();
  FinishLoads();
  host::GameObject* spark = played[0]->Prefab();
  // The object is loaded but stays hidden until the effect's StartTime of 0.5.
  EXPECT_FALSE(spark->ActiveSelf());
  Until([&] {
    Frames();
    return spark->ActiveSelf();
  });
  EXPECT_LT(glm::distance(spark->transform()->Position(), Army(501)->Position() + Vec3(0, 2, 0)), 0.01f);
  Seconds(1);
  EXPECT_TRUE(effects.Running().empty() && !spark->ActiveSelf());
  // Twelve effects have ended. Ten keep their object for reuse, and the two that no longer fit
  // have given theirs back.
  EXPECT_EQ(std::ranges::count(played, nullptr, &SkillEffectInfo::Prefab), 2);
}

TEST_F(BattleFrames, ABuffShowsWithinItsCountsAndIsNotLentOutBeforeItsRelease) {
  Begin();
  for (auto [count, shows] : {std::pair(1, 0), {2, 1}, {3, 1}, {4, 0}}) {
    Buff(1, count);
    EXPECT_EQ(effects.Running().size(), shows) << count;
  }
  Buff(2, 1);
  // Longer than the effect's EndTime of 1: it has run out, but the army still holds it.
  Seconds(1.5f);
  const SkillEffectInfo* ranOut = Army(1)->CurrentBuffEffect.at(0);
  PlaySkillArmyEffectParam request;
  request.ConfExtraEffect = ranOut->ConfExtraEffect();
  const SkillEffectInfo* others = effects.PlayBuffArmyEffect(request);
  EXPECT_NE(others, ranOut);
  // Count 0 makes the army release its effect. Had that one been lent out again, this would end
  // the other borrower's effect.
  Buff(2, 0);
  EXPECT_EQ(effects.Running().at(0).get(), others);
  // No army owns this one, so it is released by hand.
  effects.ReleaseSkillEffectInfo(effects.Running()[0].get());
}

TEST_F(BattleFrames, ABuffHangsOnItsArmyWheneverThatShows) {
  Live(Round(1));
  Buff(1, 2);
  // The army has no node before its loads are done, so the buff cannot hang anywhere yet. It has
  // to be tried again in a later round and not be noted as shown.
  EXPECT_TRUE(effects.Running().empty());
  Settle();
  Buff(1, 2);
  EXPECT_EQ(effects.Running().size(), 1);
  Army(1)->RemoveNode(false);
  EXPECT_TRUE(effects.Running().empty());
  Army(1)->CreateNode();
  Settle();
  Buff(1, 2);
  EXPECT_EQ(effects.Running().size(), 1);
}

TEST_F(BattleFrames, BadRecordsAreNamedAndSkipped) {
  const std::pair<std::function<void(Frame&)>, const char*> cases[] = {
      {[](auto& frame) { frame = HBattleFrame::New(); }, "no batPos"},
      {[](auto& frame) {
         frame->ArmysList()[0]->UnitsList({HBattleUnit::New()});
         // With nobody alive the unit would be passed over, and its missing fields would not be
         // noticed.
         Attacker(frame).Alive(1);
       },
       "ObjHeader"},
      {[](auto& frame) { Cast(Attacker(frame), {99}); }, "skillId = 99 = null"},
      {[](auto& frame) { frame->ArmysList()[1]->ArmyType(A_MONSTER); }, "\"Tom\" is no number"}};
  for (const auto& [spoil, line] : cases) {
    auto frame = Round(1);
    spoil(frame);
    Live(frame);
    EXPECT_THAT(log.Take(), HasSubstr(line));
    // Without a position there is no battle at all; in the other cases the defender still comes,
    // as one bad record does not spoil the rest.
    EXPECT_EQ(Army(501) != nullptr, frame->BatPos() != nullptr) << line;
    battles.RemoveBattleArmy(kBattle);
  }
}

TEST_F(BattleFrames, AnArmyBelongsToOneBattleAndDoesNotRiseInTheRoundOfItsFall) {
  auto neighbour = Round(1, 1, kBattle - 1);
  // 8999 * 1000 + 1001 = 9000001, which is the id of unit 1 in kBattle.
  Attacker(neighbour).ObjId(1001);
  Live(neighbour);
  EXPECT_THAT(log.Take(), HasSubstr("unit 1001 has no id of its own"));
  EXPECT_FALSE(Army(1));
  battles.RemoveBattleArmy(kBattle - 1);
  Begin();

  auto twice = Round(2, 2);
  Attacker(twice).Alive(0);
  // The same id twice in one frame, first fallen and then alive: the second must not bring the
  // army back.
  Attacker(twice, 1).ObjId(1);
  Live(twice);
  EXPECT_THAT(log.Take(), HasSubstr("unit 1 has no id of its own"));
  EXPECT_FALSE(Army(1) || Group()->GetArmy(1));
}

TEST_F(BattleFrames, AnArmyIsKnownByTheIdItTakesOver) {
  MapBattleArmy* army = battles.CreateObj(70);
  battles.FakeObjToInsObj(army, 80);
  EXPECT_EQ(battles.GetArmyById(80), army);
  // Removing by the new id must leave nothing behind under the old one.
  battles.RemoveObjById(80);
  EXPECT_FALSE(registry.GetFakeObj(70) || battles.GetArmyById(70));
}

TEST_F(BattleFrames, ACannonOnTheWrongSideLeavesNoOldSkillsAndMayAimAtAnyNumber) {
  for (int round : {1, 2}) {
    auto frame = Round(round);
    // Unit 7 begins with the attackers and is then listed among the defenders. It stays an
    // attacker, and its new skills replace the old ones there.
    auto& cannon = round == 1 ? Attacker(frame) : Defender(frame);
    cannon.ObjId(7);
    cannon.UnitId(kCannon);
    cannon.CannonShowSkillList({HCannonSkill::New(), HCannonSkill::New()});
    for (int32_t skill = kPlain + round - 1; auto* shot : cannon.CannonShowSkillList()) {
      shot->SkillId(skill++);
      shot->ActionType(int(ECannonState::Cast));
      // Adding battle * 1000 to this target would overflow an int64_t, so such an id has to be
      // caught before the sum.
      shot->TargetIdsList({INT64_MAX});
    }
    Live(frame);
  }
  const auto& skills = Army(7)->CannonSkillList();
  EXPECT_THAT(Group()->AtkCannonSkillItemList(), ElementsAre(skills.at(0).get(), skills.at(1).get()));
  EXPECT_THAT(Group()->DefCannonSkillItemList(), ElementsAre());
}

}  // namespace
}  // namespace SlgGame
