/*
 * Draws the debug area of a marching army or of a building at its root object, or clears it while
 * the debug switch is off.
 */
#include "config/tables/TableModel_Map.h"
#include "worldmap/objects/debug/MapObjDebug.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/building/MapBuild.h"
#include "worldmap/objects/kinds/moving/MapMarchBattle.h"

namespace SlgGame {

void CommonContentResProxy::DrawDebugArea() {
  // Reads _baseData without a check, so an object must be bound by now. ClearDebugArea has no such
  // need.
  if (!MapMainFix::DebugConditionShowSCDebugArea) MapObjDebug::Clear(_baseData->id);
  else if (auto* march = dynamic_cast<MapMarchBattle*>(_baseData)) MapObjDebug::CreateArmy(march->id, _mainGo, march->DebugData());
  else if (auto* build = dynamic_cast<MapBuild*>(_baseData); build && build->ModelMapCfg())
    MapObjDebug::CreateBuild(build->id, _mainGo, build->ModelMapCfg()->FightShapeId);
}

void CommonContentResProxy::ClearDebugArea() { MapObjDebug::Clear(boundId_); }

}  // namespace SlgGame
