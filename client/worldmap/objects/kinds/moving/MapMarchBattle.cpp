/*
 * Loads the battle side of a marching object. Battle records go to the battle component and their
 * buffs to MapObjMgrMod; debug records fill a component that is made at the first one.
 * OnRefreshEvent then gathers the change bits of both.
 */
#include "worldmap/objects/kinds/moving/MapMarchBattle.h"

#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/MapObjDebugComponent.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

MapMarchBattle::MapMarchBattle() : _battleStateData(AddComponent<MapObjBattleStateComponent>()) {}

bool MapMarchBattle::LoadData(const Message::BattleState& state) {
  _battleStateData->RcvBattleData(state);
  MapObjMgrMod::Inst().OnBattleObjBuff(this, {state.BuffsList().begin(), state.BuffsList().size()});
  return true;
}

bool MapMarchBattle::LoadData(const Message::MarchDebugInfo& debug) {
  // A skipped record still counts as loaded.
  if (!MapMainFix::DebugConditionShowSCDebugArea) return true;
  if (!debugData_) debugData_ = AddComponent<MapObjDebugComponent>();
  // Lengths come in hundredths: 250 becomes 2.5. Fields that are absent keep their last value.
  if (debug.HasRaduis()) debugData_->Radius(float(debug.Raduis()) * 0.01f);
  if (debug.HasStatus()) debugData_->State(debug.Status());
  if (debug.HasDirection()) debugData_->Direction(debug.Direction());
  if (debug.CurPos()) debugData_->SetPos(*debug.CurPos());
  if (debug.HasOutOfBattleDis()) debugData_->OutOfBattleDis(float(debug.OutOfBattleDis()) * 0.01f);
  return true;
}

void MapMarchBattle::OnRefreshEvent(uint64_t& mask) {
  MapSingle::OnRefreshEvent(mask);
  _battleStateData->OnRefreshEvent(mask);
  if (debugData_ && MapMainFix::DebugConditionShowSCDebugArea) debugData_->OnRefreshEvent(mask);
  // Tested after the base has added its bits to the mask, as the state may have changed just
  // there.
  if ((mask & DataRefreshedBitFlag::StateChanged) && !IsState(FightStates)) _battleStateData->ClearPower();
}

bool MapMarchBattle::IsBeAttack() const {
  if (IsInDeath() || !(GetInBattle() || IsFighting())) return false;
  const auto& attackers = _battleStateData->AttactMeList;
  // A garrison in battle counts as attacked even with an empty list. Others need two attackers, or
  // a single one that isn't their own target; in a plain duel the answer is no.
  return IsGarrison() || attackers.size() > 1 || (attackers.size() == 1 && attackers[0] != TargetObjectId());
}

}  // namespace SlgGame
