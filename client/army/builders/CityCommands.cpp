// What the builders and StrategyCenter do for cities and their buildings. Either may have outlived its city.
#include "army/StrategyCenter.h"
#include "army/builders/CmdBuildCenters.h"
#include "army/builders/CmdFightCenters.h"
#include "army/builders/CommandFor.h"
#include "config/tables/TableModel_Map.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"

namespace SlgGame {

using namespace ECS::Zarn;

namespace {

// The outline of a table's building goes by its id.
CmdBuildCreate* Create(const ObjectDataBase* obj, const MapCity* city) {
  auto* cmd = CommandFor<CmdBuildCreate>(obj);
  cmd->Position = obj->Position(), cmd->CfgId = obj->id;
  // Without a city the command still carries the position and the table id, while the colours, the
  // siege base and SiegeId keep their defaults. This happens for a CityBuildingBase, which passes
  // null, and for a building whose MapCity() gives null.
  if (!city) return cmd;
  cmd->Color = city->FlagData().BgColor(), cmd->CampColor = city->RelationColor();
  cmd->SiegeBasePos = city->Position(), cmd->SiegeBaseRot = city->Rotation();
  // The model row is tested apart from the city, because a city can be there without one. SiegeId
  // then keeps its default although the colours and the base are filled.
  if (city->ModelMapCfg()) cmd->SiegeId = city->ModelMapCfg()->id;
  return cmd;
}

// Shared by both FightArmyCmd overloads, which pass their pointer on unchecked. A null building
// stays null when converted to the base class, so this one test covers both, and callers must
// expect null back.
CmdArmyFight* Defend(const StrongholdMapObj* obj, int32_t cityMainHeroId) {
  if (!obj) return nullptr;
  auto* cmd = CommandFor<CmdArmyFight>(obj);
  cmd->targetType = EArmy::Army, cmd->position = obj->Position(), cmd->CityMainHeroId = cityMainHeroId;
  return cmd;
}

CmdCityBuildingColor* Tint(const StrongholdMapObj* obj, const host::Color& color) {
  auto* cmd = CommandFor<CmdCityBuildingColor>(obj);
  cmd->color = color;
  return cmd;
}

CmdCityChangeGarrison* Relieve(const StrongholdMapObj* obj, int32_t lastHeroId, int32_t heroId) {
  auto* cmd = CommandFor<CmdCityChangeGarrison>(obj);
  cmd->LastHeroId = lastHeroId, cmd->HeroId = heroId;
  return cmd;
}

}  // namespace

CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(CityBuildingBase* obj) { return Create(obj, nullptr); }
// The object is dereferenced here to reach its city, so it must not be null; only the city may be.
CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapCityBuilding* obj) { return Create(obj, obj->MapCity()); }
CmdBuildCreate* CmdBuildCreateCenter::CreateBuildCmd(MapCityMapObj* obj) { return Create(obj, obj->MapCity()); }

CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapCityBuilding* obj, int32_t cityMainHeroId) { return Defend(obj, cityMainHeroId); }
CmdArmyFight* CmdArmyFightCenter::FightArmyCmd(MapCityMapObj* obj, int32_t cityMainHeroId) { return Defend(obj, cityMainHeroId); }

// Gives the command back whatever the state of the object, so posting it is up to the caller.
// CityBuildingColor below fills the same command but posts it itself, and only for an object in
// the Show state.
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

// The state is tested before the command is made, so none is taken that would not be posted. For
// an object in another state the colour is dropped, not kept here for later.
void StrategyCenter::CityBuildingColor(MapCityBuilding* obj, const host::Color& color) {
  if (obj->ecsState == eObjECSState::Show) CommandCenter::Inst().Post(Tint(obj, color));
}

void StrategyCenter::CityBuildingColor(MapCityMapObj* obj, const host::Color& color) {
  if (obj->ecsState == eObjECSState::Show) CommandCenter::Inst().Post(Tint(obj, color));
}

// Follows the same rule as the colour: a change of garrison that comes while the object isn't in
// the Show state posts nothing and isn't repeated from here.
void StrategyCenter::CityChangeGarrison(MapCityBuilding* obj, int32_t lastHeroId, int32_t heroId) {
  if (obj->ecsState == eObjECSState::Show) CommandCenter::Inst().Post(Relieve(obj, lastHeroId, heroId));
}

void StrategyCenter::CityChangeGarrison(MapCityMapObj* obj, int32_t lastHeroId, int32_t heroId) {
  if (obj->ecsState == eObjECSState::Show) CommandCenter::Inst().Post(Relieve(obj, lastHeroId, heroId));
}

}  // namespace SlgGame
