#include "army/builders/CmdBuildCenters.h"

#include "army/builders/CommandFor.h"
#include "army/queries/ArmyHelper.h"
#include "config/tables/TableModel_Map.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"

namespace SlgGame {

using namespace ECS::Zarn;

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(ObjectDataBase* obj) {
  if (auto* mine = dynamic_cast<MapResMine*>(obj)) return CreateBuildCmd(mine);
  if (auto* build = dynamic_cast<MapBuild*>(obj)) return CreateBuildCmd(build);
  return nullptr;
}

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapBuild* obj) {
  if (!obj->ModelMapCfg()) return nullptr;
  auto* cmd = CommandFor<CmdBuildCreate>(obj);
  cmd->Position = obj->Position(), cmd->CfgId = obj->ModelMapCfg()->FightShapeId, cmd->CampColor = obj->RelationColor();
  return cmd;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(ObjectDataBase* obj) {
  if (auto* mine = dynamic_cast<MapResMine*>(obj)) return UpdateBuildCmd(mine);
  auto* build = dynamic_cast<MapBuild*>(obj);
  return build ? UpdateBuildCmd(build) : nullptr;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(MapBuild* obj) {
  auto* cmd = CommandFor<CmdBuildUpdate>(obj);
  cmd->Position = obj->Position(), cmd->ArmyId = ArmyHelper::GetCityArmyId(obj->id);
  return cmd;
}

CmdBuildDestroy* CmdBuildDestroyCenter::DestroyBuildCmd(ObjectDataBase* obj) {
  return dynamic_cast<MapBuild*>(obj) ? CommandFor<CmdBuildDestroy>(obj) : nullptr;
}

}  // namespace SlgGame
