/*
 * Fetches a stored battle and feeds its frames one by one to the code that shows the map's
 * battles. A request waits in request_ until its answer comes; Load then fills playing_, from
 * which the replay runs, so a failed request leaves a running replay alone. A bounty's battle
 * arrives as a push and enters by the same Load. The clock then stands until StartPlayReplace;
 * Update counts scaled real time and has FetchOneFrameData pass on a frame for each second of it.
 */
#include "battle/frames/BattleReplaceAotMod.h"

#include "battle/FightConst.h"
#include "battle/frames/ArmyGroup.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/world/SWorldTime.h"
#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "messages/game/MsgDef.h"
#include "messages/game/basics.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using ECS::EntityHelper;
using VlkGame::D;

namespace SlgGame {

namespace {
using Battle = Facade::HBattle;
using Reports = Facade::BattleReportAOT;
using Message::MsgDef;
constexpr float kTick = 0.1f;

// Overwrites the position in the frame itself, so a second play finds the same place. Whole units
// are kept and multiplied by 100, and the stage's z goes into Y: an x of 12.7 becomes 1200.
void MoveToStage(Message::HBattleFrame& frame) {
  const ESceneState scene = GameState::SceneState();
  const host::Vec3& stage = scene == ESceneState::BloodBattle  ? FightConst::BloodBattleWorldPosition
                            : scene == ESceneState::LeagueDuel ? FightConst::LeagueDuelBattleWorldPosition
                                                               : FightConst::BattleWorldPosition;
  if (!frame.BatPos()) frame.BatPos(Message::Vector2Msg::New());
  frame.BatPos()->X(host::Truncate(stage.x) * 100);
  frame.BatPos()->Y(host::Truncate(stage.z) * 100);
}

void Count(const Message::HBattleArmy& side, int32_t& alive, int32_t& total) {
  for (const auto* unit : side.UnitsList()) {
    alive = int32_t(int64_t(alive) + unit->Alive());
    total = int32_t(int64_t(total) + unit->Total());
  }
}
}  // namespace

BattleReplaceAotMod& BattleReplaceAotMod::Inst() {
  static auto* inst = new BattleReplaceAotMod;
  return *inst;
}

BattleReplaceAotMod::BattleReplaceAotMod() { UpdateInterval(kTick); }

void BattleReplaceAotMod::Start() { Wire(true); }

void BattleReplaceAotMod::Dispose() {
  Wire(false);
  Clear(ClearMode::ForLogin);
}

// What plays goes on while the game reconnects, but not after a restart or in another world. A request is lost with its connection.
void BattleReplaceAotMod::Clear(int mode) {
  ForgetRequest();
  if (mode == ClearMode::ForReconnect) return;
  ReplaceBattleAddSpeed(0);  // the battles' clock is everybody's
  // The assignment below resets the callback too, which is dropped without being called; only this
  // choice is carried over.
  const bool isShown = isShowArmyHpInfo;
  *this = BattleReplaceAotMod();
  isShowArmyHpInfo = isShown;  // the player's choice
}

void BattleReplaceAotMod::Wire(bool on) {
  using Me = BattleReplaceAotMod;
  const Wiring wire{on};
  wire(MsgDef::SCRequestHBattleLog, {this, &Me::OnSCRequestHBattleLog});
  wire(MsgDef::SCBountyMechaBattleFinish, {this, &Me::OnSCBountyMechaBattleFinish});
  wire(MsgDef::SCBountyFamousBattleFinish, {this, &Me::OnSCBountyFamousBattleFinish});
  wire(Reports::IsInPlayReport, {this, &Me::IsInReplace});
  wire(Reports::SetReqPlayReport, {this, &Me::SetReqReplace});
  wire(Reports::ExitReportScene, {this, &Me::ExitReplaceScene});
  wire(Reports::RequestHBattleReport, {this, &Me::RequestHBattleReplace});
  wire(Reports::RequestHBattleReportWithObserver, {this, &Me::RequestHBattleReplaceWithObserver});
  wire(Reports::SetRequestHBattleReportType, {this, &Me::SetRequestHBattleReplayType});
  wire(Reports::StartPlayReport, {this, &Me::StartPlayReplace});
  wire(Reports::AginPlayOnceBattleReport, {this, &Me::ReplaceBattleRePlay});
  wire(Reports::ReportBattleAddSpeed, {this, &Me::ReplaceBattleAddSpeed});
  wire(Reports::GetCurrentReportBattlePlaySpeed, {this, &Me::GetPlaySpeed});
  wire(Reports::GetCurrentRoundId, {this, &Me::GetCurrentRoundId});
  wire(Reports::SkiptRound2End, {this, &Me::SetRound2End});
  wire(Reports::GetShowArmyHeadUI, {this, &Me::GetShowArmyHeadUI});
  wire(Reports::SetShowArmyHeadUI, {this, &Me::SetShowArmyHeadUI});
  wire(Reports::GetJoinBattleRoundId, {this, &Me::GetJoinBattleRoundId});
  wire(Reports::GetIsDefWatcher, {this, &Me::GetIsDefWatcher});
  wire(Reports::GetIsMirrorRecord, {this, &Me::GetIsMirrorRecord});
  wire(Reports::GetIsBattleAlncDuel, {this, &Me::GetIsBattleAlncDuel});
  wire(Reports::GetBattleResult, {this, &Me::GetBattleResult});
  wire(Reports::PauseBattleReport, {this, &Me::PauseBattleReplay});
  wire(Reports::ResumeBattleReport, {this, &Me::ResumeBattleReplay});
}

void BattleReplaceAotMod::RequestHBattleReplace(int64_t id, int64_t ownerId, int64_t shareId, const Func<void>& playCallBack,
                                                int32_t serverID) {
  // Taken over even where the request is dropped as a repeat, so the last caller is the one told
  // of the end.
  PlayEndCallBack = playCallBack;
  // Compares with the pending request if there is one, otherwise with what plays. With A playing
  // and B awaited, asking for B sends nothing, but asking for A sends a new request.
  if (id == (IsRequestingReplace ? request_.battleId : playing_.battleId) && IsInReplace()) return;
  IsRequestingReplace = true;
  // A fresh Request drops the observer and the duel mark of the previous one. The type is kept,
  // because a call of its own sets it beforehand.
  request_ = {.battleId = id, .ownerId = ownerId, .sharerId = shareId, .type = request_.type};
  auto request = Message::CSRequestHBattleLog::New();
  request->BattleId(id);
  request->ServerId(serverID < 0 ? PlayerBaseDataMain::Inst().DestServerId : serverID);
  Facade::Message::PushMsg(request);
}

void BattleReplaceAotMod::RequestHBattleReplaceWithObserver(int64_t id, int64_t ownerId, int64_t shareId, int64_t oberverId,
                                                            const Func<void>& playCallBack, int32_t serverID) {
  // Has to come first: it rebuilds request_ and would wipe the two fields set below.
  RequestHBattleReplace(id, ownerId, shareId, playCallBack, serverID);
  request_.observerId = oberverId;
  request_.isDuel = true;
}

// Rebuilding playing_ puts the next frame and the join round back to 0 and clears the mirror mark,
// so what is read from the players must be filled in afterwards. A report without frames keeps
// battleId 0.
void BattleReplaceAotMod::Load(Message::HBattleReport& report, EBattleReportType type) {
  if (IsLoaded()) Battle::RemoveBattleArmys(playing_.battleId);  // all reports play on one stage
  const auto frames = report.FramesList();
  playing_ = {.report = &report, .frames = frames, .type = type, .ownerId = request_.ownerId, .isDuel = request_.isDuel};
  if (!frames.empty()) playing_.battleId = frames[0]->Battleid();
  IsRequestingReplace = false;
  _skipRunning = true;
}

void BattleReplaceAotMod::OnSCRequestHBattleLog(const Msg& message) {
  const auto* msg = MessageAs<Message::SCRequestHBattleLog>(message);
  if (!msg) return;
  Message::HBattleReport* report = msg->Battle();
  if (!report) {
    ForgetRequest();
    return D::Error("msg.HasBattle == false");
  }
  if (report->Battleid() != request_.battleId) {
    IsRequestingReplace &= IsLoaded();  // an earlier request's, while another plays: the last one's is still to come
    return D::Error("RequestHBattleId = {0} != msg.Battle.Battleid {1}", request_.battleId, report->Battleid());
  }
  const bool isAwaited = std::exchange(IsRequestingReplace, false);
  // Where nothing is loaded, the answer to the last request is taken even if SetReqReplace has
  // lowered the flag meanwhile.
  if (IsLoaded() && !isAwaited) return;  // it was asked for twice, and plays already

  Load(*report, request_.type == EBattleReportType::None ? EBattleReportType::MailReport : request_.type);
  ReadPlayers(*report);
  if (!playing_.frames.empty()) {
    const auto sides = playing_.frames[0]->ArmysList();
    // Goes by place in the list, not by the Atk mark, which ReadPlayers may have turned round: the
    // player must be in the second of exactly two sides.
    playing_.hasTowers = sides.size() == 2 && HasPlayer(sides[1]->PlayersList(), PlayerBaseDataMain::Inst().PlayerId);
  }
  Reports::EnterReportScene(int32_t(playing_.type));
}

void BattleReplaceAotMod::ReadPlayers(const Message::HBattleReport& report) {
  const auto players = report.PlayerDatasList();
  for (auto* player : players) {
    playing_.isMirrored |= player->PlayerId() == request_.observerId && !player->IsAtk();
    if (playing_.isMirrored) player->IsAtk(!player->IsAtk());
  }
  if (playing_.isMirrored)
    for (const auto* frame : playing_.frames)
      for (auto* side : frame->ArmysList()) side->Atk(int32_t(int64_t(1) - side->Atk()));

  auto find = [&](int64_t id) { return std::ranges::find_if(players, [&](auto* player) { return player->PlayerId() == id; }); };
  if (auto owner = find(request_.ownerId); owner != players.end()) playing_.joinRound = (*owner)->EnterRounId();
  if (auto sharer = find(request_.sharerId); sharer != players.end()) playing_.isDefWatcher = !(*sharer)->IsAtk();
}

void BattleReplaceAotMod::OnSCBountyMechaBattleFinish(const Msg& message) {
  if (const auto* msg = MessageAs<Message::SCBountyMechaBattleFinish>(message))
    OnBountyReport(msg->Report(), EBattleReportType::MechaPvp, "OnSCBountyMechaBattleFinish");
}

void BattleReplaceAotMod::OnSCBountyFamousBattleFinish(const Msg& message) {
  if (const auto* msg = MessageAs<Message::SCBountyFamousBattleFinish>(message))
    OnBountyReport(msg->Replay(), EBattleReportType::FamousCity, "OnSCBountyFamousBattleFinish");
}

void BattleReplaceAotMod::OnBountyReport(Message::HBattleReport* report, EBattleReportType type, const char* handler) {
  // The checks come before Load, so a push that can't be used leaves the running replay and the
  // previous result untouched.
  if (!report) return D::Error("{0} msg.HasBattle == false", handler);
  const auto frames = report->FramesList();
  if (frames.empty()) return D::Error("{0}: the report has no frames", handler);
  const Message::HBattleFrame& last = *frames[frames.size() - 1];
  const auto sides = last.ArmysList();
  const bool counted = type == EBattleReportType::FamousCity;
  if (sides.size() < (counted ? 2 : 1)) return D::Error("{0}: the last frame lacks armies", handler);

  Load(*report, type);
  auto& result = battleResultReport;
  result.Clear();
  result.IsWin = std::ranges::any_of(sides[0]->UnitsList(), [](auto* unit) { return unit->Alive() > 0; });
  if (counted) {
    Count(*sides[0], result.AttackAlive, result.AttackTotal);
    Count(*sides[1], result.DefAlive, result.DefTotal);
  }
  Reports::EnterReportScene(int32_t(type));
}

void BattleReplaceAotMod::Watch() const {
  Battle::SetBattleWatchID(playing_.battleId, playing_.ownerId, playing_.joinRound, playing_.hasTowers, playing_.type);
}

void BattleReplaceAotMod::StartPlayReplace(bool doOneFreamPause) {
  EntityHelper::ClearReplaceDeadEntity();
  ReplaceBattleAddSpeed(0);
  ResumeBattleReplay();
  if (!playing_.frames.empty()) Watch();
  if (doOneFreamPause) {
    FetchOneFrameData();
    // Must follow the fetch, which sets _skipRunning from the frame's Stop and could start the
    // clock again.
    PauseBattleReplay();
  }
}

void BattleReplaceAotMod::ResumeBattleReplay() {
  _skipRunning = false;
  // The comparison in Update is strict, so the smallest step beyond this full frame is enough.
  // Taking the time anew keeps the pause from being counted.
  currentRunTime = frameTime;
  lastTime = host::Clock::RealTime();  // the next tick brings a frame
}

void BattleReplaceAotMod::Update() {
  if (_skipRunning || !IsLoaded()) return;
  const double now = host::Clock::RealTime();
  currentRunTime += float(now - std::exchange(lastTime, now)) * float(SpeedStepIndex + 1);
  if (currentRunTime <= frameTime) return;
  // Keeps the rest, so the pace stays even: at 3x, ticks of 0.1 bring the run time from 0.3 to
  // 0.6, 0.9 and 1.2, then a frame plays and 0.2 remains. After a stall the frames are caught up
  // one a tick.
  currentRunTime -= frameTime;
  FetchOneFrameData();
}

void BattleReplaceAotMod::FetchOneFrameData() {
  const int32_t index = playing_.next;
  if (size_t(index) >= playing_.frames.size()) return PauseBattleReplay();
  const Message::Held frame = playing_.frames[size_t(index)];  // its end may load the next report
  if (IsStaged(playing_.type)) MoveToStage(*frame);
  // Set before the frame is handed over: its end may call ReplaceBattleRePlay, whose clock would
  // otherwise be stopped again here.
  _skipRunning = frame->Stop();
  Battle::HandleHBattleFrame(*frame, false);
  if (playing_.next != index) return;  // begun anew
  ++playing_.next;
  // next now equals the number of frames played: with a join round of 3 the call follows the third
  // frame.
  if (playing_.joinRound > 0 && playing_.joinRound == playing_.next) Battle::HandleJoinBattle();
}

void BattleReplaceAotMod::ReplaceBattleAddSpeed(int32_t index) {
  // Adding 3 brings negatives into range: 5 gives 2, and so does -1.
  SpeedStepIndex = (index % 3 + 3) % 3;
  if (auto* clock = ECS::SWorldTime::Inst()) clock->BattleTimeScale(float(SpeedStepIndex + 1));
}

void BattleReplaceAotMod::ReplaceBattleRePlay() {
  Battle::ExitWatchBattle(playing_.battleId);
  Watch();
  playing_.next = 0;
  ResumeBattleReplay();
  BattleUIMod::Inst().HideAllUI();
  EntityHelper::ClearReplaceDeadEntity();
}

void BattleReplaceAotMod::SetRound2End() {
  // With 20 frames, 10 of them played, next becomes 17 and the frames 18 to 20 remain. After 18
  // frames the max keeps it at 18, so it only brings the next one forward. The size is made signed
  // before the subtraction, so two frames give -1 and not a huge number.
  const int32_t now = playing_.next, last = std::max(int32_t(playing_.frames.size()) - 3, now);
  // FetchOneFrameData reports the join only when next lands exactly on it. One that is jumped over
  // is reported here, while one at last + 1 is left to the fetch below.
  const bool skipsJoin = now < playing_.joinRound && playing_.joinRound <= last;
  playing_.next = last;
  if (skipsJoin) Battle::HandleJoinBattle();
  currentRunTime = 0;
  lastTime = host::Clock::RealTime();
  FetchOneFrameData();
}

void BattleReplaceAotMod::ExitReplaceScene() {
  Battle::SetBattleWatchID(-1, -1, -1, false, EBattleReportType::None);
  Battle::ExitWatchBattle(playing_.battleId);
  ForgetRequest();
  playing_ = {};
  ReplaceBattleAddSpeed(0);
  PauseBattleReplay();
  // Emptied before the call, and called last: a second exit doesn't run it again, and a callback
  // that requests the next replay keeps its new one.
  if (const Func<void> done = std::exchange(PlayEndCallBack, nullptr)) done();
}

}  // namespace SlgGame
