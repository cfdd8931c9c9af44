/*
 * Decides whether an army counts as fighting, announces changes of the player's own armies, and
 * writes their state out as text for debugging.
 */
#include "worldmap/objects/kinds/army/ArmyTeam.h"

#include "facade/Player.h"
#include "host/base/Format.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

bool ArmyTeam::IsInClientCulFightState() const {
  if (IsState(FightStates) || IsContainsAttackList()) return true;
  // An army at peace still counts as fighting when its target fights. The target is asked for its
  // plain state, not through this method, so two armies aimed at each other can't recurse. A
  // target that isn't found counts as not fighting.
  auto* enemy = BattleTargetObjectId() > 0 ? MapObjMgrMod::Inst().GetMapObj<MapSingle>(BattleTargetObjectId()) : nullptr;
  return enemy && enemy->IsState(FightStates);
}

void ArmyTeam::AnnounceOwn(uint64_t mask) {
  if (!IsMy()) return;
  if (mask & DataRefreshedBitFlag::BattleStateChanged) Facade::Player::MyBattleStateChange();  // it may be removed there
  if (!IsMy() || !(mask & DataRefreshedBitFlag::StateChanged) || LogicVisible() == LastLogicVisible) return;
  // The values differ here, so flipping makes them equal. It is done before the notice, so a
  // nested call finds nothing left to announce.
  LastLogicVisible = !LastLogicVisible;
  EventHandler().Notify_LogicVisibleChange();
}

std::string ArmyTeam::DescribeFight() const {
  return host::Format("{0} IsInClientCulFightState={1} IsInBattle={2}", MapTeam::GetDebugString(false), IsInClientCulFightState(),
                      GetInBattle());
}

std::string ArmyTeam::DescribeSoldiers() const {
  std::string soldiers, units, attackers;
  // Each entry ends in a space, and an empty list prints as [].
  for (const auto& kind : ArmyInfoList()) soldiers += host::Format("{0}:{1} ", kind.SoldierId, kind.SoldierCnt);
  for (const auto& unit : unitInfos()) units += host::Format("{0}:{1} ", unit.unitInfo->unitId, unit.num);
  for (int64_t attacker : _battleStateData->AttactMeList) attackers += host::Format("{0} ", attacker);
  return host::Format("AllianceId={0} Soldiers=[{1}] Units=[{2}]\n", AllianceId(), soldiers, units) +
         host::Format("TotalHp={0} HP={1} TotalSoldierCount={2} CurSoldierCount={3} ChiefId={4} AssistantId={5}\n", TotalHp(), HP(),
                      TotalSoldierCount(), CurSoldierCount(), ChiefId(), AssistantId()) +
         host::Format("Injured={0} ChiefPower={1} IsBeAttack={2} Attackers=[{3}] Radius={4}", InjuredSoldierCount(), ChiefPower(),
                      IsBeAttack(), attackers, Radius());
}

}  // namespace SlgGame
