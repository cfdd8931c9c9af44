/*
 * Finds the name of a map object, for its plate or for a sentence in the news. Both ways try one
 * kind after another and the first match answers, so the order of the checks matters. InNews has
 * its own words for the common kinds and asks OnPlate for the rest; where that gives nothing, it
 * falls back on a general word.
 */
#include "sample/hotfix/map/Names.h"

#include "config/tables/TableAlliance_Boss_Main.h"
#include "config/tables/TableArsenal_Building.h"
#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableMercenary_Camp.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/components/buildings/LeagueDuelComponents.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame::Hotfix {

// The client names none of what tasks and activities put on the map.
std::string Names::OnPlate(ObjectDataBase& object) {
  // Nick ABC and name Flag give "[ABC]Flag"; without a nick the name stands alone, with no empty
  // brackets.
  auto held = [](const std::string& nick, const std::string& name) {
    return nick.empty() ? name : "[" + host::AsWritten(nick) + "]" + name;
  };
  if (auto* bounty = dynamic_cast<MapBounty*>(&object))
    return !bounty->CastleName.empty() ? Lang::Get("Mercenary_Dig2_pvp_robotname", bounty->CastleName)
           : bounty->cfgMerenaryCamp   ? Lang::Get(bounty->cfgMerenaryCamp->CampName)
                                       : "";
  // Without its config this one ends with an empty name, while a trap without one goes on to the
  // checks below.
  if (auto* arsenal = object.GetComponent<LeagueDuelBuildBasicesComponent>())
    return arsenal->Config() ? held(arsenal->AllianceNick(), Lang::Get(arsenal->Config()->name)) : "";
  if (auto* trap = object.GetComponent<MapObjAllianceTrapComponent>(); trap && trap->BossMainConfig())
    return held(trap->allianceNick, Lang::Get(trap->BossMainConfig()->Name));
  if (auto* drop = object.GetComponent<LeagueDuelDropBasicesComponent>()) return Lang::Get("name_points", drop->DropCnt);
  switch (object.ObjType()) {
    case eMapObjType::CityFlag: return held(object.AllianceNick(), Lang::Get("name_flag"));
    case eMapObjType::MapWormTower: return held(object.AllianceNick(), Lang::Get("name_worm_tower"));
    case eMapObjType::MapWormVortex: return held(object.AllianceNick(), Lang::Get("name_vortex"));
    default: return MapUtils::GetObjectShowName(&object, false);
  }
}

std::string Names::InNews(ObjectDataBase* object) {
  // Null stands for open land; past this line the object is there.
  if (!object) return Lang::Get("name_land");
  auto* owner = object->GetPlayerInfo();
  // Stays empty where the object has no player info.
  const std::string lord = owner ? host::AsWritten(owner->PlayerName()) : "";
  // A mine without its table row isn't named here and goes on to the later checks.
  if (auto* mine = dynamic_cast<MapResMine*>(object); mine && mine->MapResTb())
    return Lang::Get("name_mine", Lang::Get(mine->MapResTb()->LangResourceName), mine->Level());
  if (auto* monster = dynamic_cast<MapMonster*>(object)) return Lang::Get(monster->MonsterName());
  if (object->ObjType() == eMapObjType::Castle)
    return object->IsMy() ? Lang::Get("name_own_castle") : Lang::Get("name_castle", lord);
  // Asked before the cast to MapSingle, so that a battle isn't told as a march, whatever its
  // class.
  if (object->ObjType() == eMapObjType::BattleArmy) return Lang::Get("name_battle");
  if (dynamic_cast<const MapSingle*>(object)) return object->IsMy() ? Lang::Get("name_own_march") : Lang::Get("name_march", lord);
  if (const auto* city = dynamic_cast<const MapCity*>(object); city && city->CityPosCfg())
    return Lang::Get(city->CityPosCfg()->Name);
  const std::string name = OnPlate(*object);
  // An empty name would leave a gap in the sentence.
  return name.empty() ? Lang::Get("name_something") : name;
}

}  // namespace SlgGame::Hotfix
