/*
 * Drives the replay through Facade::BattleReportAOT, as the screens do, and checks what the battle
 * module then shows. A test builds a report with Stored, asks for it with Request, plays the
 * server with Answer and lets time pass with Seconds or Frames; a bounty's report is pushed with
 * Recv instead. Errors gather in a log that must be empty at the end, so a test that provokes one
 * has to take it out itself.
 */
#include "battle/frames/BattleReplaceAotMod.h"

#include <gmock/gmock.h>

#include "battle/frames/BattlesRig.h"
#include "ecs/world/SWorldTime.h"
#include "engine/core/ClearMode.h"
#include "facade/Battle.h"
#include "host/entities/World.h"
#include "messages/game/marches.h"

namespace SlgGame {
namespace {

using namespace Message;
using testing::ElementsAre;
using testing::HasSubstr;
using Report = Facade::BattleReportAOT;

struct Replay : testing::Test, BattlesRig, host::Tracked {
  void TearDown() override { EXPECT_EQ(log.Take(), ""); }
  // The last frame carries the stop: Stored(3) holds rounds 1 and 2 and a stop at 3, and Stored(0)
  // has no frames at all.
  static Held<HBattleReport> Stored(int rounds) {
    std::vector<Frame> frames;
    for (int round = 1; round <= rounds; ++round) frames.push_back(round < rounds ? Round(round) : Stop(round));
    auto report = HBattleReport::New();
    report->Battleid(kBattle);
    report->FramesList(frames);
    return report;
  }
  void Answer(const Held<HBattleReport>& report) {
    auto reply = SCRequestHBattleLog::New();
    if (report) reply->Battle(report);
    Recv(reply);
  }
  void Request() {
    Report::RequestHBattleReport(kBattle, kPlayer, kPlayer, [this] { ++left; }, -1);
  }
  int left = 0;
};

TEST_F(Replay, PlaysByItsOwnClockOnTheStage) {
  int ended = 0;
  // The second end starts the replay again from within the handling of its last frame, the case in
  // which next must not be advanced afterwards.
  Facade::HBattle::OnMailBattleWatchEnd += {this, [&] {
                                              if (++ended == 2) Report::AginPlayOnceBattleReport();
                                            }};
  Begin();
  Live(Stop(2));  // it has just ended on the map
  auto report = Stored(20);
  report->FramesList()[0]->BatPos(At(1, 1));
  Request();
  Answer(report);
  Report::StartPlayReport(true);
  Seconds(2);
  EXPECT_EQ(Report::GetCurrentRoundId(), 1);
  EXPECT_EQ(Group()->ScenePos, FightConst::BattleWorldPosition);
  EXPECT_FALSE(Group()->Parameter);

  Report::ResumeBattleReport();
  Seconds(2.5f);
  // Resuming brings a frame at the first tick and then one a second, so 2.5 seconds add three to
  // the one already shown.
  EXPECT_EQ(Report::GetCurrentRoundId(), 4);
  Report::ReportBattleAddSpeed(5);
  Seconds(2);
  // Index 5 wraps to 2, which is 3x: two seconds count as six, and six rounds follow the fourth.
  EXPECT_EQ(Report::GetCurrentRoundId(), 10);
  Report::SkiptRound2End();
  // Twenty frames less three make 17, and the skip itself plays the next one.
  EXPECT_EQ(battles.GetCurrentRoundId(), 18);
  Seconds(3);
  EXPECT_EQ(std::pair(battles.GetCurrentRoundId(), ended), std::pair(20, 1));
  Report::AginPlayOnceBattleReport();
  Frames();
  EXPECT_EQ(battles.GetCurrentRoundId(), 1);
  Report::SkiptRound2End();
  // The bound lets the test fail instead of hanging if the second end never comes.
  for (int frames = 0; ended < 2 && frames < 1000; ++frames) Frames();
  Frames();
  EXPECT_EQ(battles.GetCurrentRoundId(), 1) << "begun anew by its own end";

  Report::ExitReportScene();
  Report::ExitReportScene();
  // The second exit finds the callback already taken, so it has run once.
  EXPECT_TRUE(left == 1 && !Group() && !Report::IsInPlayReport() && Report::GetCurrentReportBattlePlaySpeed() == 0);
}

TEST_F(Replay, KeepsItsPaceAfterAPauseAndASkip) {
  Request();
  Answer(Stored(20));
  Report::StartPlayReport(true);
  Report::ReportBattleAddSpeed(2);
  Report::ResumeBattleReport();
  Seconds(1);
  // One second at 3x gives three rounds, and resuming may add one at once.
  EXPECT_LE(Report::GetCurrentRoundId(), 1 + 4);
  Report::PauseBattleReport();
  Seconds(5);
  Report::SkiptRound2End();
  Seconds(0.2f);
  // Neither the five paused seconds nor the time before the skip may count: 0.2 seconds at 3x make
  // 0.6, too little for another frame.
  EXPECT_EQ(Report::GetCurrentRoundId(), 18);
  Report::SkiptRound2End();
  EXPECT_EQ(Report::GetCurrentRoundId(), 19) << "never back";

  Report::RequestHBattleReport(kBattle + 1, kPlayer, kPlayer, {}, 1);
  auto next = Stored(2);
  next->Battleid(kBattle + 1);
  Answer(next);
  EXPECT_FALSE(Group()) << "makes way for the next report";
}

TEST_F(Replay, KnowsItsOwnersSideFromTheRoundInWhichHeJoined) {
  auto report = Stored(9);
  // Another player stands in the owner's place for the first three rounds, so he can only be found
  // from the fourth frame on.
  for (size_t round : {0, 1, 2}) report->FramesList()[round]->ArmysList()[0]->PlayersList()[0]->PlayerId(kFoe + 1);
  report->PlayerDatasList({HBattlePlayerData::New()});
  report->PlayerDatasList()[0]->PlayerId(kPlayer);
  report->PlayerDatasList()[0]->EnterRounId(3);
  Request();
  Answer(report);
  Report::StartPlayReport(true);
  for (bool skips : {false, true}) {
    EXPECT_NE(Group()->BattleOwnerAtk, ArmyGroup::kOwnerAttacks);
    if (skips) {
      Report::SkiptRound2End();
    } else {
      Report::ResumeBattleReport();
      // Reaches round 5 at the normal pace. The other pass jumps from 1 to 6 over the join at 3,
      // which SetRound2End must then report itself.
      Seconds(3.5f);
    }
    EXPECT_EQ(Group()->BattleOwnerAtk, ArmyGroup::kOwnerAttacks) << skips;
    if (!skips) {
      Report::AginPlayOnceBattleReport();
      Frames();
    }
  }
}

TEST_F(Replay, EndsWithARestartOrItsWorldAndThenTheMapsBattlesShowAgain) {
  host::entities::World world("battles");
  const auto& clock = world.GetOrCreateSystem<::ECS::SWorldTime>();
  for (bool restart : {false, true}) {
    Request();
    Answer(Stored(3));
    Report::StartPlayReport(true);
    Report::ReportBattleAddSpeed(2);
    Report::SetShowArmyHeadUI(false);
    // A reconnect must leave both modules playing; the two ways of ending are tried after it.
    replay.Clear(ClearMode::ForReconnect);
    battles.Clear(ClearMode::ForReconnect);
    EXPECT_TRUE(Report::IsInPlayReport() && Group());
    if (restart) {
      replay.Dispose();
      battles.Dispose();
      replay.Start();
      battles.Start();
    } else {
      replay.Clear(ClearMode::ForLogin);
      battles.Clear(ClearMode::ForLogin);
    }
    EXPECT_FALSE(Report::IsInPlayReport() || Group() || Army(1));
    EXPECT_EQ(clock.BattleTimeScale(), 1);
    EXPECT_FALSE(Report::GetShowArmyHeadUI()) << "the player's choice";
    Live(Round(1, 1, kBattle + 1));
    EXPECT_TRUE(battles.GetGroup(kBattle + 1));
  }
}

TEST_F(Replay, AsksOnceUnlessTheServerHadNoneOrIsLost) {
  Report::SetRequestHBattleReportType(EBattleReportType::EscortPlunder);
  Request();
  Request();
  EXPECT_EQ(Sent<CSRequestHBattleLog>().size(), 1);
  Live(Round(1));
  EXPECT_TRUE(Group()->Parameter) << "the map's battles go on meanwhile";
  Answer(nullptr);
  EXPECT_THAT(log.Take(), HasSubstr("msg.HasBattle == false"));
  EXPECT_FALSE(Report::IsInPlayReport());
  Request();
  EXPECT_EQ(Sent<CSRequestHBattleLog>().at(0)->ServerId(), 1);
  replay.Clear(ClearMode::ForReconnect);
  EXPECT_FALSE(Report::IsInPlayReport());
  Request();
  EXPECT_EQ(Sent<CSRequestHBattleLog>().size(), 1);
  // Lowers the flag without an answer, after which the same battle may be asked for again.
  Report::SetReqPlayReport(false);
  Request();
  EXPECT_EQ(Sent<CSRequestHBattleLog>().size(), 1) << "again after its user gave it up";

  std::vector<int> entered;
  Report::EnterReportScene += {this, [&](int32_t type) { entered.push_back(type); }};
  Answer(Stored(2));
  Answer(Stored(2));
  // The failed request took its EscortPlunder type with it, so the next one falls back to
  // MailReport. The second answer finds the report loaded and nothing awaited.
  EXPECT_THAT(entered, ElementsAre(int(EBattleReportType::MailReport))) << "once, and not as what never came";
}

TEST_F(Replay, MakesRoomForTheLastOfSeveralWishes) {
  int entered = 0;
  Report::EnterReportScene += {this, [&](int32_t) { ++entered; }};
  Request();
  Answer(Stored(20));
  Report::StartPlayReport(true);
  for (int64_t id : {1, 2}) Report::RequestHBattleReport(kBattle + id, kPlayer, kPlayer, {}, -1);
  for (int64_t id : {1, 2}) {
    auto report = Stored(3);
    report->Battleid(kBattle + id);
    Answer(report);
    // The count is 1 from the first report. The answer for id 1 is no longer wanted and leaves it
    // there; the one for id 2 raises it to 2.
    EXPECT_EQ(entered, id);
  }
  EXPECT_THAT(log.Take(), HasSubstr("!= msg.Battle.Battleid"));
}

TEST_F(Replay, GoesOnWhereTheServerHasNoOtherReport) {
  auto requestOther = [] { Report::RequestHBattleReport(kBattle + 1, kPlayer, kPlayer, {}, -1); };
  Report::RequestHBattleReportWithObserver(kBattle, kPlayer, kPlayer, kPlayer, {}, -1);
  Answer(Stored(20));
  Report::StartPlayReport(true);
  requestOther();
  replay.Clear(ClearMode::ForReconnect);
  // Takes out what was sent so far, so that the count below covers the repeated request alone.
  Sent<CSRequestHBattleLog>();
  requestOther();
  EXPECT_EQ(Sent<CSRequestHBattleLog>().size(), 1) << "the first was lost with its connection";
  Answer(nullptr);
  EXPECT_THAT(log.Take(), HasSubstr("msg.HasBattle == false"));
  // The duel mark was copied into playing_ on loading, so forgetting the failed request doesn't
  // touch it.
  EXPECT_TRUE(Report::GetIsBattleAlncDuel()) << "its sides keep their colours";
  Report::AginPlayOnceBattleReport();
  Frames();
  EXPECT_EQ(battles.GetCurrentRoundId(), 1);
  Report::ExitReportScene();
  EXPECT_FALSE(Group());
}

TEST_F(Replay, AGiantLeavesAfterItsBattleUnlessThatHasBegunAnew) {
  auto bringGiant = [](HBattleFrame* frame) {
    auto minor = HBatMinorUnit::New();
    minor->BatGiant(HBatGiant::New());
    minor->BatGiant()->IsMainGaint(1);
    Attacker(frame).UnitId(kCannon);
    Attacker(frame).MinorsList({minor});
  };
  auto report = Stored(2);
  for (auto* frame : report->FramesList()) bringGiant(frame);
  auto other = Round(1, 1, kBattle + 1);
  bringGiant(other.get());
  Live(other);
  Request();
  Answer(report);
  Report::StartPlayReport(true);
  Report::SkiptRound2End();
  battles.RemoveBattleArmy(kBattle + 1);  // another one's end changes nothing
  Seconds(0.8f);
  EXPECT_FALSE(Army(1));
  // Waits of up to 24 frames at 1/30 second cover the 0.8 seconds after which the army was gone
  // above. An end still pending from the last play must not take it from the new one.
  for (int wait = 0; wait < 25; ++wait) {
    Report::SkiptRound2End();
    Frames(wait, 1 / 30.0f);
    Report::AginPlayOnceBattleReport();
    Seconds(0.2f);
    EXPECT_TRUE(Army(1)) << "begun anew " << wait << " frames after its end";
  }
}

TEST_F(Replay, PlayedAgainItShowsNoEffectsOfItsLastPlay) {
  auto report = Stored(2);
  Cast(Attacker(report->FramesList()[0]), {kSpecial});
  Request();
  Answer(report);
  Report::StartPlayReport(true);
  EXPECT_EQ(effects.Running().size(), 1u);
  Report::AginPlayOnceBattleReport();
  // Checked without letting time pass: the restart itself has to stop the effects.
  EXPECT_TRUE(effects.Running().empty());
}

TEST_F(Replay, AnObserverAmongTheDefendersSeesThemAttackUntilHeLeaves) {
  auto report = Stored(2);
  report->PlayerDatasList({HBattlePlayerData::New()});
  report->PlayerDatasList()[0]->PlayerId(kFoe);
  Report::RequestHBattleReportWithObserver(kBattle + 1, kPlayer, kPlayer, kFoe, {}, 1);
  Answer(nullptr);
  log.Take();
  Request();
  Answer(report);
  // The observer and duel marks of the failed request must not pass to the plain one that follows.
  EXPECT_FALSE(Report::GetIsMirrorRecord() || Report::GetIsBattleAlncDuel()) << "that one never came";
  Report::ExitReportScene();

  Report::RequestHBattleReportWithObserver(kBattle, kPlayer, kPlayer, kFoe, {}, 1);
  Answer(report);
  Report::StartPlayReport(true);
  EXPECT_TRUE(Report::GetIsMirrorRecord() && Army(501)->IsAtk() && Army(501)->ArmyColor() == EColorIndex::Blue);
  Report::ExitReportScene();
  EXPECT_FALSE(Report::GetIsMirrorRecord());
}

TEST_F(Replay, ABountysPushBringsItsResult) {
  std::vector<int> entered;
  Report::EnterReportScene += {this, [&](int32_t type) { entered.push_back(type); }};
  auto famous = SCBountyFamousBattleFinish::New();
  famous->Replay(Stored(2));
  Attacker(famous->Replay()->FramesList()[1]).Alive(0);
  Recv(famous);
  const BattleResultReport& result = Report::GetBattleResult();
  EXPECT_EQ(std::tuple(result.IsWin, result.AttackAlive, result.AttackTotal, result.DefAlive), std::tuple(false, 0, 100, 100));

  auto duel = SCBountyMechaBattleFinish::New();
  duel->Report(Stored(0));
  Recv(duel);
  // Refused before anything is loaded, so no scene opens for it.
  EXPECT_THAT(log.Take(), HasSubstr("no frames"));
  duel->Report(Stored(1));
  Recv(duel);
  // The reference still reads the module's one result, now cleared and filled anew; a mecha battle
  // sets only the win.
  EXPECT_TRUE(result.IsWin && result.AttackTotal == 0);
  // FamousCity is 5 and MechaPvp is 3.
  EXPECT_THAT(entered, ElementsAre(5, 3));
}

}  // namespace
}  // namespace SlgGame
