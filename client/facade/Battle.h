#pragma once
// Battles on the world map: those that run, those that play again from a report, and what they tell the map.
#include <cstdint>

#include "host/base/Action.h"

namespace SlgGame {
class ArmyGroup;
class PlaySkillArmyEffectParam;
struct BattleResultReport;
struct SkillEffectInfo;
enum class EBattleReportType : int32_t;
enum class EPlaySkillEffectCode : int32_t;
namespace Message {
class HBattleFrame;
}
}  // namespace SlgGame

namespace SlgGame::Facade {

struct HBattle {
  // A round of a battle, from the server or from a report.
  static Action<const SlgGame::Message::HBattleFrame&, bool> HandleHBattleFrame;

  // Which battle the player watches: battle, player, the round he joined in, whether towers have skills, why.
  // -1 watches none.
  static Action<int64_t, int64_t, int32_t, bool, EBattleReportType> SetBattleWatchID;
  static Action<int64_t, int64_t> SetBigMapBattleWatchID;  // battle, player
  static Action<> HandleJoinBattle;                        // the replay got to the round he joined in
  static Action<int64_t> RemoveBattleArmys, ExitWatchBattle;
  static Action<> RemoveSelfSequenceBattleInfo;

  static Func<ArmyGroup*> GetCurrentWatchBattleArmyInfo;
  static Func<ArmyGroup*, int64_t> FromMarchIdTryGetbattleInfo;
  static Func<int32_t> GetCurrentRoundId, GetTotalArmyCount;
  static Func<EBattleReportType> GetBattleReportType;
  static Func<int32_t> GetSelfSequenceBattleInfoCurrentlevel, GetSelfSequenceBattleInfoMaxLevel;

  static Action<int32_t> OnBigMapBattleWatchEnd;  // the kind of report
  static Action<> OnMailBattleWatchEnd, OnBountyFamousBattleWatchEnd, OnEscortPlunderBattleWatchEnd;

  static Func<EPlaySkillEffectCode, const PlaySkillArmyEffectParam&> PlaySkillArmyEffect;
  // The caller gives the effect back when the buff ends.
  static Func<SkillEffectInfo*, const PlaySkillArmyEffectParam&> PlayBuffArmyEffect;
  static Action<SkillEffectInfo*> ReleaseSkillEffectInfo;

  static Action<int32_t> RefreshReportPageInfo;  // bit 1: attacking cannons have other skills; bit 2: defending ones
  static Action<bool> RefreshSkillPageInfo;      // whether the list was made anew
  static Action<ArmyGroup*> RefreshMechaDuel;
};

// A battle that plays again.
struct BattleReportAOT {
  static Action<int32_t> EnterReportScene;  // the kind of report
  static Action<> ExitReportScene;
  // Battle, its owner, share id, (who watches,) what to do at the end, server (negative: where the player is).
  static Action<int64_t, int64_t, int64_t, const Func<void>&, int32_t> RequestHBattleReport;
  static Action<int64_t, int64_t, int64_t, int64_t, const Func<void>&, int32_t> RequestHBattleReportWithObserver;
  static Action<EBattleReportType> SetRequestHBattleReportType;
  static Action<bool> SetReqPlayReport;

  static Action<bool> StartPlayReport;
  static Action<> AginPlayOnceBattleReport, PauseBattleReport, ResumeBattleReport;
  static Action<> SkiptRound2End;
  static Action<int32_t> ReportBattleAddSpeed;
  static Func<int32_t> GetCurrentReportBattlePlaySpeed;

  static Func<int32_t> GetCurrentRoundId, GetJoinBattleRoundId;
  static Func<bool> IsInPlayReport, GetIsDefWatcher, GetIsMirrorRecord, GetIsBattleAlncDuel;
  static Func<const BattleResultReport&> GetBattleResult;

  static Func<bool> GetShowArmyHeadUI;
  static Action<bool> SetShowArmyHeadUI;
  static Action<> RefreshReportBattleArmyHeadUI;
};

// Battles that only this client shows: march, target.
struct HBigSceneBattle {
  static Action<int64_t, int64_t> AddFakeBattleInfo, RemoveFakeBattleInfo;
  static Action<int64_t> ClearFakeBattleArmy;  // of a target
};

struct Battle {
  static Action<int64_t> OnTeamObjRefresh;             // a team has other soldiers
  static Action<int64_t, uint64_t> OnBuildObjRefresh;  // what changed of a building, in bits
  static Action<> OnAllianceOut, OnAllianceJoin;
  static Action<> OnBattleRoundEnd;
};

}  // namespace SlgGame::Facade
