// The words for a march's target, and the names of the map's objects.
#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableArsenal_Gather.h"
#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/buildings/MapObjMineInfoComponent.h"
#include "worldmap/objects/components/moving/MapMonsterBasicesComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleUnitInfoComponent.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using namespace SlgGame::TableMain;
using enum SlgGame::eMapObjType;

namespace SlgGame {

namespace {
// What a row of March_StatusNew can ask for.
enum Param : int32_t {
  Countdown = 1,
  // The numbers are what the table rows hold, and names without one count on from the name above:
  // TargetLevel is 4, OtherName 12, NameOrHome 17. A name put in between would shift those after
  // it. 2 and 13 have no name here and give an empty text.
  TargetName = 3,
  TargetLevel,
  MonsterName,
  AllianceTag,
  BuildingName,
  StrongholdLevel,
  StrongholdName,
  ResourceName,
  ResourceLevel,
  OtherName,
  EnemyName = 14,
  NameByKind,
  CityTitle,
  NameOrHome
};

std::string NameOfMine(const MapObjMineInfoComponent& mine) {
  // The resource row wins, as it also knows the level; the other row gives a bare name. With
  // neither the text is empty.
  if (auto* row = mine.MapResTb())
    return host::Format("{0} {1}{2}", Lang::Get(row->LangResourceName), Lang::Get("common_level"), row->ResourceLevel);
  return mine.MapConfTb() ? Lang::Get(mine.MapConfTb()->name) : "";
}

std::string NameOfCity(const MapCity& city) {
  auto* row = city.CityPosCfg();
  if (!row) return "";
  std::string title = host::Format("{0}{1} {2}", Lang::Get("common_level"), row->Level, Lang::Get(row->Name));
  // Alliance ids count from 1; a city below that belongs to none and shows its title alone.
  return city.AllianceId() >= 1 ? NickAndName(host::AsWritten(city.AllianceNick()), title) : title;
}

// Takes only StrongholdLevel, StrongholdName and CityTitle; whatever isn't one of the first two is
// worded as the full title.
std::string DescribeStronghold(const MapSingle& march, int32_t param) {
  auto& strongholds = StrongholdMgrMod::Inst();
  auto* place = strongholds.GetObject(march.TargetObjectId());
  if (param == StrongholdLevel) return std::to_string(strongholds.GetStrongholdLevel(place));
  std::string key, name = strongholds.GetStrongholdName(place, key);
  if (param == StrongholdName) return name;
  // Only a centre city goes without its level. A place that is no MapCity fails the cast and gets
  // the level too, as in "Lv.3" directly followed by the name.
  if (auto* city = dynamic_cast<MapCity*>(place); !city || !city->IsCenterCity())
    name = host::Format("Lv.{0}{1}", strongholds.GetStrongholdLevel(place), name);
  return march.TargetAllianceNick().empty() ? name : NickAndName(host::AsWritten(march.TargetAllianceNick()), name);
}
}  // namespace

// Works from the target data that the march carries, and looks up an object only for strongholds
// and the player's castle. Whatever can't be found gives an empty text, so the sentence around it
// still forms.
std::string MarchStateMod::GetMarchDescParam(const MapSingle* march, int32_t paramType) const {
  if (!march) return "";
  // Null for a march that can't fight. The cases below that fall back on battle data test it
  // first.
  auto* fighter = dynamic_cast<const MapMarchBattle*>(march);
  // Asks this same method for another parameter. Only NameByKind uses it, and for parameters that
  // don't call it again, so it goes one level deep.
  auto param = [&](Param other) { return GetMarchDescParam(march, other); };
  switch (paramType) {
    // A pattern for three numbers, not a finished text: no time is worked out here.
    case Countdown: return "{0:00}:{1:00}:{2:00}";
    case TargetName:
    case MonsterName:
    case OtherName: return march->TargetFullName().empty() && fighter ? fighter->BattleFullName() : march->TargetFullName();
    case TargetLevel:
      // The level is the last two digits of the tab id: 1205 gives 5. Without a tab id of its own,
      // a fighting march takes that of its battle target, where a negative one counts as 0.
      return std::to_string(
          (march->TargetTabId() < 1 && fighter ? std::max(fighter->BattleTargetTabId(), 0) : march->TargetTabId()) % 100);
    case AllianceTag: return march->TargetAllianceId() >= 1 ? host::AsWritten(NickAndName(march->TargetAllianceNick(), "")) : "";
    case BuildingName: {
      auto* building = TableAlliance_Build_Show::Get(march->TargetTabId());
      return building ? Lang::Get(building->BuildingName) : "";
    }
    case ResourceName:
    case ResourceLevel: {
      auto* mine = TableMap_Resource::Get(march->TargetTabId());
      return !mine ? "" : paramType == ResourceName ? Lang::Get(mine->LangResourceName) : std::to_string(mine->ResourceLevel);
    }
    case StrongholdLevel:
    case StrongholdName:
    case CityTitle: return DescribeStronghold(*march, paramType);
    // MapTeam derives from MapMarchBattle, so fighter can't be null once this cast succeeds.
    case EnemyName: return dynamic_cast<const MapTeam*>(march) ? fighter->BattleFullName() : "";
    case NameByKind:
      // The kind is read from the target's id alone, so this works without the object being on the
      // map.
      switch (MapObjRule::ToClientObjType(march->TargetObjectId())) {
        case Castle:
        case Army:
        case Hero:
        case Rally:
        case Reward:
        case Bounty:
        case Monster: return param(TargetName);
        case ResMine: return param(ResourceName);
        case AllianceBuilding:
        // The tag is empty for a target without an alliance, which leaves just the building's
        // name.
        case AllianceFlag: return param(AllianceTag) + param(BuildingName);
        case City:
        case CityTerritory: return param(CityTitle);
        default: return "";
      }
    case NameOrHome: {
      const MapCastle* home = PlayerBaseDataMain::Inst().MyCastle;
      // The player's castle may not be there yet, hence the null check before the ids are
      // compared.
      return home && home->id == march->TargetObjectId() ? Lang::Get("MarchTarget_MyCastle") : march->TargetFullName();
    }
    default: return "";
  }
}

// Names an object by its own type and components, where GetMarchDescParam goes by a march's
// target. A missing component or table row gives an empty name.
std::string MarchStateMod::GetMarchName(ObjectDataBase* obj) const {
  if (!obj) return "";
  switch (obj->ObjType()) {
    case Castle:
    case March:
    case Army:
    case Assemble:
    case Rally:
    case Reward: return obj->GetPlayerInfo() ? host::AsWritten(obj->GetPlayerInfo()->FullPlayerName()) : "";
    case ResMine: {
      auto* mine = obj->GetComponent<MapObjMineInfoComponent>();
      return mine ? NameOfMine(*mine) : "";
    }
    case Monster: {
      auto* monster = obj->GetComponent<MapMonsterBasicesComponent>();
      // The monster's name is a language key, not the text to show, so an empty one is never
      // looked up.
      return monster && !monster->Name().empty() ? Lang::Get(monster->Name()) : "";
    }
    case AllianceFlag:
    case AllianceRes:
    case AllianceFortress: {
      auto* building = obj->GetComponent<MapObjAllianceBuildingInfoComponent>();
      auto* row = building ? building->AllianceBuildShowConfig : nullptr;
      // Only the nick goes through AsWritten; the building's name comes from the language table
      // and is left as it is.
      return row ? NickAndName(host::AsWritten(obj->AllianceNick()), Lang::Get(row->BuildingName)) : "";
    }
    case AllianceMapTrap: {
      auto* trap = obj->GetComponent<MapObjAllianceTrapComponent>();
      return trap ? host::AsWritten(NickAndName(trap->allianceNick, trap->allianceName)) : "";
    }
    case AllianceMapRes: {
      auto* point = dynamic_cast<MapAlncRes*>(obj);
      return point ? point->ResourceName() : "";
    }
    case City: {
      // The city is fetched by id from the stronghold manager rather than cast from obj, so one
      // that the manager doesn't know has no name.
      auto* city = StrongholdMgrMod::Inst().GetMapCity(obj->id);
      return city ? NameOfCity(*city) : "";
    }
    case BattleArmy: {
      auto* unit = obj->GetComponent<MapObjBattleUnitInfoComponent>();
      return unit && unit->GetUnitGeneral() ? Lang::Get(unit->GetUnitGeneral()->LangUnitName) : "";
    }
    case ClientEmptyObject: return Lang::Get("UI_Map_Interactive_Empty");
    // A type without a case above logs an error each time its name is asked for, so a new type
    // that gets named needs its own case.
    default: VlkGame::D::Error("{0} 未处理名称显示", NameOf(obj->ObjType())); return "";
  }
}

}  // namespace SlgGame
