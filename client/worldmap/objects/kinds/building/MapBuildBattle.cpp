/*
 * Loads a building's fight and its marches into two separate components. LoadData takes the
 * garrison's battle state, and LoadDataBattleMarch takes the header's counts when the kind calls
 * it. OnRefreshEvent later moves the node to the loaded position.
 */
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

#include "messages/game/map_objects.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using namespace Velkin::BigSceneFx;

MapBuildBattle::MapBuildBattle(const KindInfo& kind)
    : MapBuild(kind),
      _battleData(AddComponent<MapObjBattleStateComponent>()),
      _battleMarchData(AddComponent<MapObjBattleMarchInfoComponent>()) {}

bool MapBuildBattle::LoadData(const Message::MapObject& msg) {
  MapBuild::LoadData(msg);
  if (msg.BattleState()) LoadData(*msg.BattleState());
  return true;
}

void MapBuildBattle::LoadData(const Message::BattleState& state) {
  if (const Message::Garrison* garrison = state.Garrison()) {
    // A garrison sent without a hero id has none, so the old id is emptied before the rest is
    // read. With no garrison in the message both ids stay.
    if (!garrison->HasMainHeroId()) _battleData->MainHeroId("");
    if (!garrison->HasSubHeroId()) _battleData->AssHeroId("");
  }
  _battleData->RcvBattleData(state);
  MapObjMgrMod::Inst().OnBattleObjBuff(this, state.BuffsList());
}

bool MapBuildBattle::LoadDataBattleMarch(const Message::MapObject& msg) {
  if (!msg.ObjHeader()) return true;
  // The end of one battle arms the blast and the start of the next spends it. The expand test
  // comes first, so a battle of the other sort leaves it armed.
  const bool before = _battleMarchData->InBattle();
  _battleMarchData->LoadData(*msg.ObjHeader());
  if (before == _battleMarchData->InBattle()) return true;
  if (before) {
    _battleMarchData->CanShowBoomEffect = true;
  } else if (IsExpandBattle() && std::exchange(_battleMarchData->CanShowBoomEffect, false)) {
    ShowBoomEffect(true);
    Steps.After(2, {this, &MapBuildBattle::HideBoomEffect});
  }
  return true;
}

void MapBuildBattle::SpareTrees() {
  // The node may have gone during the delay.
  if (node) NodeHelper::ChangeOverrideEffectType(node, 0);
}

void MapBuildBattle::OnRefreshEvent(uint64_t& mask) {
  MapBuild::OnRefreshEvent(mask);
  if (!(mask & DataRefreshedBitFlag::PositionChanged) || !node) return;
  const host::Vec3 at = Position(), before = NodeHelper::GetPosition(node);
  // Height isn't compared, so a change of y alone moves the node and fells no trees.
  if (ObjType() == eMapObjType::Castle && (at.x != before.x || at.z != before.z)) {
    // The trees fall where a castle lands. On land that loads later there are none: they would fall each time.
    constexpr float kHasLanded = 10;
    NodeHelper::ChangeOverrideEffectType(node, EOverrideEffect::Falling);
    Steps.After(kHasLanded, {this, &MapBuildBattle::SpareTrees});
  }
  NodeHelper::SetPosition(node, at.x, at.y, at.z, false);
}

}  // namespace SlgGame
