#include "army/builders/CmdBuildCenters.h"

#include "army/builders/CommandFor.h"
#include "army/queries/ArmyHelper.h"
#include "config/tables/TableModel_Map.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"

namespace SlgGame {

using namespace ECS::Zarn;

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(ObjectDataBase* obj) {
  if (auto* mine = Exactly<MapResMine>(obj)) return CreateBuildCmd(mine);
  if (auto* build = dynamic_cast<MapBuild*>(obj)) return CreateBuildCmd(build);
  if (auto* inCity = dynamic_cast<CityBuildingBase*>(obj)) return CreateBuildCmd(inCity);
  if (auto* inCity = dynamic_cast<MapCityBuilding*>(obj)) return CreateBuildCmd(inCity);
  if (auto* city = dynamic_cast<MapCityMapObj*>(obj)) return CreateBuildCmd(city);
  return nullptr;
}

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapBuild* obj) {
  if (!obj->ModelMapCfg()) return nullptr;
  auto* cmd = CommandFor<CmdBuildCreate>(obj);
  cmd->Position = obj->Position(), cmd->CfgId = obj->ModelMapCfg()->FightShapeId, cmd->CampColor = obj->RelationColor();
  return cmd;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(ObjectDataBase* obj) {
  if (auto* mine = Exactly<MapResMine>(obj)) return UpdateBuildCmd(mine);
  auto* build = dynamic_cast<MapBuild*>(obj);
  return build ? UpdateBuildCmd(build) : nullptr;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(MapBuild* obj) {
  auto* cmd = CommandFor<CmdBuildUpdate>(obj);
  cmd->Position = obj->Position(), cmd->ArmyId = ArmyHelper::GetCityArmyId(obj->id);
  return cmd;
}

CmdBuildDestroy* CmdBuildDestroyCenter::DestroyBuildCmd(ObjectDataBase* obj) {
  bool builds = dynamic_cast<MapBuild*>(obj) || dynamic_cast<CityBuildingBase*>(obj) || dynamic_cast<StrongholdMapObj*>(obj);
  return builds ? CommandFor<CmdBuildDestroy>(obj) : nullptr;
}

}  // namespace SlgGame
