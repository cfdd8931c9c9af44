/*
 * Groups static overloads by the command they make; the structs hold no state. Creating, updating
 * and destroying can start from any ObjectDataBase, and give null for a class that they don't
 * handle.
 */
#pragma once
// The builders of commands for buildings and cities.
#include "army/commands/LookCommands.h"

namespace SlgGame {

class CityBuildingBase;
class MapBuild;
class MapCityBuilding;
class MapCityMapObj;
class MapResMine;
class ObjectDataBase;

struct CmdBuildCreateCenter {
  using Cmd = ::ECS::Zarn::CmdBuildCreate;
  static Cmd* CreateBuildCmd(ObjectDataBase* obj);
  // None without its row of Model_Map.
  static Cmd* CreateBuildCmd(MapBuild* obj);
  // Adds the collecting march to what the MapBuild overload makes, and gives none where that gives
  // none.
  static Cmd* CreateBuildCmd(MapResMine* obj);
  // Has no city to draw on, so the command carries no colours or siege data.
  static Cmd* CreateBuildCmd(CityBuildingBase* obj);
  static Cmd* CreateBuildCmd(MapCityBuilding* obj);
  static Cmd* CreateBuildCmd(MapCityMapObj* obj);
};

struct CmdBuildUpdateCenter {
  using Cmd = ::ECS::Zarn::CmdBuildUpdate;
  static Cmd* UpdateBuildCmd(ObjectDataBase* obj);
  static Cmd* UpdateBuildCmd(MapBuild* obj);
  static Cmd* UpdateBuildCmd(MapResMine* obj);
};

struct CmdBuildDestroyCenter {
  static ::ECS::Zarn::CmdBuildDestroy* DestroyBuildCmd(ObjectDataBase* obj);
};

// There is no entry by ObjectDataBase here or for garrisons: the caller must already hold the
// concrete type.
struct CmdCityBuildingColorCenter {
  static ::ECS::Zarn::CmdCityBuildingColor* ColorArmyCmd(MapCityBuilding* obj, const host::Color& color);
  static ::ECS::Zarn::CmdCityBuildingColor* ColorArmyCmd(MapCityMapObj* obj, const host::Color& color);
};

struct CmdCityChangeGarrisonCenter {
  static ::ECS::Zarn::CmdCityChangeGarrison* ChangeGarrisonCmd(MapCityBuilding* obj, int32_t lastHeroId, int32_t heroId);
  static ::ECS::Zarn::CmdCityChangeGarrison* ChangeGarrisonCmd(MapCityMapObj* obj, int32_t lastHeroId, int32_t heroId);
};

}  // namespace SlgGame
