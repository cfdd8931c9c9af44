/*
 * Turns buildings, mines and cities into commands that create, update, destroy, recolour or
 * regarrison them. The ObjectDataBase overloads find the runtime class and pass on to the typed
 * overloads, which take a command bound to the object's id and fill it. Null means that there is
 * nothing to post, either because the class isn't handled or because a needed table row is absent.
 * Nothing is posted here.
 */
#include "army/builders/CmdBuildCenters.h"

#include "army/builders/CommandFor.h"
#include "army/queries/ArmyHelper.h"
#include "config/tables/TableModel_Map.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"

namespace SlgGame {

using namespace ECS::Zarn;

namespace {

// The outline of a table's building goes by its id. It may have outlived its city.
CmdBuildCreate* CreateInCity(const ObjectDataBase* obj, const MapCity* city) {
  auto* cmd = CommandFor<CmdBuildCreate>(obj);
  cmd->Position = obj->Position();
  cmd->CfgId = obj->id;
  // Without a city the command is still returned, with the colours and siege fields at their
  // defaults.
  if (!city) return cmd;
  cmd->Color = city->FlagData().BgColor();
  cmd->CampColor = city->RelationColor();
  cmd->SiegeBasePos = city->Position();
  cmd->SiegeBaseRot = city->Rotation();
  // A city without a model row leaves SiegeId alone, while its position and colours still go
  // along.
  if (city->ModelMapCfg()) cmd->SiegeId = city->ModelMapCfg()->id;
  return cmd;
}

CmdCityBuildingColor* Tint(const StrongholdMapObj* obj, const host::Color& color) {
  auto* cmd = CommandFor<CmdCityBuildingColor>(obj);
  cmd->color = color;
  return cmd;
}

CmdCityChangeGarrison* Relieve(const StrongholdMapObj* obj, int32_t lastHeroId, int32_t heroId) {
  auto* cmd = CommandFor<CmdCityChangeGarrison>(obj);
  cmd->LastHeroId = lastHeroId;
  cmd->HeroId = heroId;
  return cmd;
}

}  // namespace

// The mine is tested before MapBuild because it is one too, and would otherwise lose its ArmyId. A
// subclass of MapResMine fails the exact test and is built as a plain MapBuild. Null fails every
// cast and gives null.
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
  cmd->Position = obj->Position();
  // The outline comes from the row's FightShapeId here, whereas CreateInCity uses the object's own
  // id.
  cmd->CfgId = obj->ModelMapCfg()->FightShapeId;
  cmd->CampColor = obj->RelationColor();
  return cmd;
}

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapResMine* obj) {
  // The cast selects the MapBuild overload; without it this function would call itself forever.
  // The result can be null when the model row is absent, hence the check below.
  Cmd* cmd = CreateBuildCmd(static_cast<MapBuild*>(obj));
  // An ArmyId of -1 stands for a mine where nobody is collecting.
  if (cmd) cmd->ArmyId = obj->IsCollectingState() ? obj->MarchObjId() : -1;
  return cmd;
}

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(CityBuildingBase* obj) { return CreateInCity(obj, nullptr); }
CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapCityBuilding* obj) { return CreateInCity(obj, obj->MapCity()); }
CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapCityMapObj* obj) { return CreateInCity(obj, obj->MapCity()); }

// City buildings and cities have no update and give null.
CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(ObjectDataBase* obj) {
  if (auto* mine = Exactly<MapResMine>(obj)) return UpdateBuildCmd(mine);
  auto* build = dynamic_cast<MapBuild*>(obj);
  return build ? UpdateBuildCmd(build) : nullptr;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(MapBuild* obj) {
  auto* cmd = CommandFor<CmdBuildUpdate>(obj);
  cmd->Position = obj->Position();
  cmd->ArmyId = ArmyHelper::GetCityArmyId(obj->id);
  return cmd;
}

CmdBuildUpdate* CmdBuildUpdateCenter::UpdateBuildCmd(MapResMine* obj) {
  Cmd* cmd = UpdateBuildCmd(static_cast<MapBuild*>(obj));
  // Replaces the army that the MapBuild version looked up by the object's id with the mine's own
  // march.
  if (cmd) cmd->ArmyId = obj->MarchObjId();
  return cmd;
}

CmdBuildDestroy* CmdBuildDestroyCenter::DestroyBuildCmd(ObjectDataBase* obj) {
  // StrongholdMapObj covers both MapCityBuilding and MapCityMapObj, which derive from it.
  bool builds = dynamic_cast<MapBuild*>(obj) || dynamic_cast<CityBuildingBase*>(obj) || dynamic_cast<StrongholdMapObj*>(obj);
  return builds ? CommandFor<CmdBuildDestroy>(obj) : nullptr;
}

CmdCityBuildingColor* CmdCityBuildingColorCenter::ColorArmyCmd(MapCityBuilding* obj, const host::Color& color) {
  return Tint(obj, color);
}

CmdCityBuildingColor* CmdCityBuildingColorCenter::ColorArmyCmd(MapCityMapObj* obj, const host::Color& color) {
  return Tint(obj, color);
}

CmdCityChangeGarrison* CmdCityChangeGarrisonCenter::ChangeGarrisonCmd(MapCityBuilding* obj, int32_t lastHeroId, int32_t heroId) {
  return Relieve(obj, lastHeroId, heroId);
}

CmdCityChangeGarrison* CmdCityChangeGarrisonCenter::ChangeGarrisonCmd(MapCityMapObj* obj, int32_t lastHeroId, int32_t heroId) {
  return Relieve(obj, lastHeroId, heroId);
}

}  // namespace SlgGame
