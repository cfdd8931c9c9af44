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
  void SetRequestHBattleReplayType(EBattleReportType type) { RequestBattleReplayType = type; }
  void SetReqReplace(bool requesting) { IsRequestingReplace = requesting; }
  bool IsInReplace() { return _isInReplace || IsRequestingReplace; }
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
  BattleReplaceAotMod();
  void Wire(bool on);
  void ForgetRequest();
  void Load(Message::HBattleReport& report, EBattleReportType type);
  void ReadPlayers(const Message::HBattleReport& report);
  void OnBountyReport(Message::HBattleReport* report, EBattleReportType type, const char* handler);
  void Watch(int64_t battleId) const;

  int32_t GetPlaySpeed() { return SpeedStepIndex; }
  int32_t GetCurrentRoundId() { return CurrentDoFrameIndex; }
  int32_t GetJoinBattleRoundId() { return joinBattleFrame; }
  bool GetShowArmyHeadUI() { return isShowArmyHpInfo; }
  void SetShowArmyHeadUI(bool show) { isShowArmyHpInfo = show; }
  bool GetIsDefWatcher() { return isDefWatcher; }
  bool GetIsMirrorRecord() { return isMirrorRecord; }
  bool GetIsBattleAlncDuel() { return isAlncDuelReport; }
  const BattleResultReport& GetBattleResult() { return battleResultReport; }

  static constexpr float frameTime = 1;  // seconds of the replay
  float currentRunTime = 0, currentPlaySpeed = 1, lastTime = 0;
  bool _skipRunning = true;  // the clock stands
  int32_t CurrentDoFrameIndex = 0, SpeedStepIndex = 0;

  Func<void> PlayEndCallBack;
  bool IsRequestingReplace = false, _isInReplace = false;
  int64_t RequestHBattleId = 0, battleOwnerId = 0, battleSharePlayerId = 0, battleObserverId = 0;
  EBattleReportType RequestBattleReplayType = EBattleReportType::None, eBattleReplayType = EBattleReportType::None;

  Message::Held<Message::MessageBase> report_;
  Message::List<Message::HBattleFrame*> HBattleFrameList;  // in it
  int32_t joinBattleFrame = 0;
  bool isAlncDuelReport = false, isDefWatcher = false, isMirrorRecord = false, haveTowerSkillInfo = false;
  bool isShowArmyHpInfo = true;
  BattleResultReport battleResultReport;
};

}  // namespace SlgGame
