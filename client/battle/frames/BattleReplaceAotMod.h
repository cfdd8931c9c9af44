#pragma once
// Plays a stored battle again: it fetches the report, and hands its frames to HBattleMod on a clock of its own. The screens
// of the hot-update half drive it through Facade::BattleReportAOT:
//
//   RequestHBattleReport  ->  EnterReportScene  ->  StartPlayReport  ->  pause, speed, skip, again  ->  ExitReportScene
#include "battle/frames/BattleCodes.h"
#include "engine/core/VlkModule.h"
#include "facade/Message.h"

namespace SlgGame {

namespace Message {
class HBattleFrame;
class HBattleReport;
}  // namespace Message

// How a bounty's battle ended.
struct BattleResultReport {
  bool IsWin = false;
  int32_t AttackAlive = 0, AttackTotal = 0, DefAlive = 0, DefTotal = 0;
  void Clear() { *this = {}; }
};

class BattleReplaceAotMod : public VlkGame::VlkModule {
 public:
  using Msg = Facade::Message::Object;
  static BattleReplaceAotMod& Inst();

  void Start() override;
  void Update() override;
  void Dispose() override;
  void Clear(int mode) override;
  bool NeedUpdate() const override { return true; }

  // `playCallBack` runs when the replay is left. A server below 0 is the player's own.
  void RequestHBattleReplace(int64_t id, int64_t battleOwnerId, int64_t shareId, const Func<void>& playCallBack, int32_t serverID);
  // The sides are swapped where that puts the observer among the attackers.
  void RequestHBattleReplaceWithObserver(int64_t id, int64_t battleOwnerId, int64_t shareId, int64_t oberverId,
                                         const Func<void>& playCallBack, int32_t serverID);
  void SetRequestHBattleReplayType(EBattleReportType type) { request_.type = type; }
  void SetReqReplace(bool requesting) { IsRequestingReplace = requesting; }
  bool IsInReplace() { return IsLoaded() || IsRequestingReplace; }
  void OnSCRequestHBattleLog(const Msg& msg);
  void OnSCBountyMechaBattleFinish(const Msg& msg);
  void OnSCBountyFamousBattleFinish(const Msg& msg);

  void StartPlayReplace(bool doOneFreamPause);
  void FetchOneFrameData();
  void ReplaceBattleAddSpeed(int32_t index);  // 0, 1 and 2 for 1x, 2x and 3x, and round again
  void PauseBattleReplay() { _skipRunning = true; }
  void ResumeBattleReplay();
  void ReplaceBattleRePlay();
  void SetRound2End();  // the last three rounds still play
  void ExitReplaceScene();

 private:
  // What was asked for last.
  struct Request {
    int64_t battleId = 0, ownerId = 0, sharerId = 0, observerId = 0;
    EBattleReportType type = EBattleReportType::None;
    bool isDuel = false;
  };
  // What has come last, until it is left.
  struct Playing {
    Message::Held<Message::MessageBase> report;
    Message::List<Message::HBattleFrame*> frames;  // in it
    EBattleReportType type = EBattleReportType::None;
    int64_t battleId = 0, ownerId = 0;
    int32_t next = 0, joinRound = 0;  // of the frames; the second is 0 where its owner was there from the start
    bool isDuel = false, isDefWatcher = false, isMirrored = false, hasTowers = false;
  };

  BattleReplaceAotMod();
  void Wire(bool on);
  void ForgetRequest() {
    IsRequestingReplace = false;
    request_ = {};
  }
  bool IsLoaded() const { return playing_.report != nullptr; }
  void Load(Message::HBattleReport& report, EBattleReportType type);
  void ReadPlayers(const Message::HBattleReport& report);
  void OnBountyReport(Message::HBattleReport* report, EBattleReportType type, const char* handler);
  void Watch() const;

  int32_t GetPlaySpeed() { return SpeedStepIndex; }
  int32_t GetCurrentRoundId() { return playing_.next; }
  int32_t GetJoinBattleRoundId() { return playing_.joinRound; }
  bool GetShowArmyHeadUI() { return isShowArmyHpInfo; }
  void SetShowArmyHeadUI(bool show) { isShowArmyHpInfo = show; }
  bool GetIsDefWatcher() { return playing_.isDefWatcher; }
  bool GetIsMirrorRecord() { return playing_.isMirrored; }
  bool GetIsBattleAlncDuel() { return IsLoaded() ? playing_.isDuel : request_.isDuel; }
  const BattleResultReport& GetBattleResult() { return battleResultReport; }

  static constexpr float frameTime = 1;  // seconds of the replay
  float currentRunTime = 0;
  double lastTime = 0;
  bool _skipRunning = true;  // the clock stands
  int32_t SpeedStepIndex = 0;

  bool IsRequestingReplace = false;
  Request request_;
  Playing playing_;
  Func<void> PlayEndCallBack;
  bool isShowArmyHpInfo = true;
  BattleResultReport battleResultReport;
};

}  // namespace SlgGame
