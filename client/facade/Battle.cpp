/*
 * Holds the slots that join the battles on the map, their replays and the screens that show them.
 * HBattle takes in rounds, live or from a report, and says which battle is watched;
 * BattleReportAOT fetches a report and steers its replay. HBigSceneBattle and Battle carry battles
 * made up by this client and news for the map. The battle types are only declared in the header,
 * which is enough because the slots pass them by pointer, by reference or as enums of a fixed
 * size.
 */
#include "facade/Battle.h"

namespace SlgGame::Facade {

Action<const SlgGame::Message::HBattleFrame&, bool> HBattle::HandleHBattleFrame;
// Two ids of the same type stand side by side, battle before player, so the compiler won't notice
// if they are swapped.
Action<int64_t, int64_t, int32_t, bool, EBattleReportType> HBattle::SetBattleWatchID;
Action<int64_t, int64_t> HBattle::SetBigMapBattleWatchID;
Action<> HBattle::HandleJoinBattle;
Action<int64_t> HBattle::RemoveBattleArmys, HBattle::ExitWatchBattle;
Action<> HBattle::RemoveSelfSequenceBattleInfo;
Func<ArmyGroup*> HBattle::GetCurrentWatchBattleArmyInfo;
Func<ArmyGroup*, int64_t> HBattle::FromMarchIdTryGetbattleInfo;
Func<int32_t> HBattle::GetCurrentRoundId, HBattle::GetTotalArmyCount;
Func<EBattleReportType> HBattle::GetBattleReportType;
Func<int32_t> HBattle::GetSelfSequenceBattleInfoCurrentlevel, HBattle::GetSelfSequenceBattleInfoMaxLevel;
Action<int32_t> HBattle::OnBigMapBattleWatchEnd;
Action<> HBattle::OnMailBattleWatchEnd, HBattle::OnBountyFamousBattleWatchEnd, HBattle::OnEscortPlunderBattleWatchEnd;
Func<EPlaySkillEffectCode, const PlaySkillArmyEffectParam&> HBattle::PlaySkillArmyEffect;
// The effect comes back as a bare pointer, and it is this pointer that ReleaseSkillEffectInfo
// takes when the buff ends.
Func<SkillEffectInfo*, const PlaySkillArmyEffectParam&> HBattle::PlayBuffArmyEffect;
Action<SkillEffectInfo*> HBattle::ReleaseSkillEffectInfo;
Action<int32_t> HBattle::RefreshReportPageInfo;
Action<bool> HBattle::RefreshSkillPageInfo;
Action<ArmyGroup*> HBattle::RefreshMechaDuel;

// The kind of report is a plain int32_t here but an EBattleReportType in
// SetRequestHBattleReportType; the enum is int32_t underneath, so a cast loses nothing, but it has
// to be written out.
Action<int32_t> BattleReportAOT::EnterReportScene;
Action<> BattleReportAOT::ExitReportScene;
Action<int64_t, int64_t, int64_t, const Func<void>&, int32_t> BattleReportAOT::RequestHBattleReport;
// Like the request above, with the watcher's id put in fourth, before the callback.
Action<int64_t, int64_t, int64_t, int64_t, const Func<void>&, int32_t> BattleReportAOT::RequestHBattleReportWithObserver;
Action<EBattleReportType> BattleReportAOT::SetRequestHBattleReportType;
Action<bool> BattleReportAOT::SetReqPlayReport;
Action<bool> BattleReportAOT::StartPlayReport;
Action<> BattleReportAOT::AginPlayOnceBattleReport, BattleReportAOT::PauseBattleReport, BattleReportAOT::ResumeBattleReport;
Action<> BattleReportAOT::SkiptRound2End;
Action<int32_t> BattleReportAOT::ReportBattleAddSpeed;
Func<int32_t> BattleReportAOT::GetCurrentReportBattlePlaySpeed;
Func<int32_t> BattleReportAOT::GetCurrentRoundId, BattleReportAOT::GetJoinBattleRoundId;
Func<bool> BattleReportAOT::IsInPlayReport, BattleReportAOT::GetIsDefWatcher, BattleReportAOT::GetIsMirrorRecord,
    BattleReportAOT::GetIsBattleAlncDuel;
// Returns a reference, so whoever fills it must keep the result alive after the call and not
// return a temporary.
Func<const BattleResultReport&> BattleReportAOT::GetBattleResult;
Func<bool> BattleReportAOT::GetShowArmyHeadUI;
Action<bool> BattleReportAOT::SetShowArmyHeadUI;
Action<> BattleReportAOT::RefreshReportBattleArmyHeadUI;

Action<int64_t, int64_t> HBigSceneBattle::AddFakeBattleInfo, HBigSceneBattle::RemoveFakeBattleInfo;
Action<int64_t> HBigSceneBattle::ClearFakeBattleArmy;

Action<int64_t> Battle::OnTeamObjRefresh;
Action<int64_t, uint64_t> Battle::OnBuildObjRefresh;
Action<> Battle::OnAllianceOut, Battle::OnAllianceJoin;
Action<> Battle::OnBattleRoundEnd;

}  // namespace SlgGame::Facade
