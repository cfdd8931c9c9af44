// What an object is called on its plate.
#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableAlliance_map_resource.h"
#include "game/GameState.h"
#include "localization/Lang.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/points/MapAlncRes.h"
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/buildings/MapObjAllianceTrapComponent.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {
namespace {

std::string PlayerName(const ObjectDataBase& object) { return object.GetPlayerInfo() ? object.GetPlayerInfo()->FullName() : ""; }
std::string RelationColor(const ObjectDataBase& object) {
  return object.GetRelationInfo() ? object.GetRelationInfo()->RelationColorStr : "";
}

std::string CastleName(const MapCastle& castle, bool isCross) {
  std::string name = PlayerName(castle), color = RelationColor(castle);
  if (castle.IsBountyObj) name = MapUtils::ParseColorText(name, GameConst::STR_COLOR_CASTLE_NAME_RED);
  const auto* relation = castle.GetRelationInfo();
  if (isCross) {
    if (castle.PlayerServerId() != 0 && castle.PlayerServerId() != PlayerBaseDataMain::Inst().DestServerId)
      color = GameConst::UIBuildingName_CrossColor;
  } else if (GameState::SceneState() == ESceneState::LeagueDuel && relation && !relation->IsMy() && !relation->IsMyAlliance()) {
    color = GameConst::UI3DHEAD_RED;
  }
  return MapUtils::ParseColorText(name, color);
}

}  // namespace

std::string MapUtils::GetObjectShowName(ObjectDataBase* objData, bool isCross) {
  using enum eMapObjType;
  switch (objData ? objData->ObjType() : Invalid) {
    case Army:
    case Assemble:
    case Rally:
    case Reward: return ParseColorText(PlayerName(*objData), RelationColor(*objData));
    case Hero:
      return ParseColorText(PlayerName(*objData), objData->IsMy() ? GameConst::UI3DHEAD_GREEN : GameConst::UI3DHEAD_YELLOW);
    case Castle: {
      const auto* castle = dynamic_cast<const MapCastle*>(objData);
      return castle ? CastleName(*castle, isCross) : "";
    }
    case Monster: {
      const auto* monster = dynamic_cast<const MapMonster*>(objData);
      return monster ? ParseColorText(Lang::Get(monster->MonsterName()), GameConst::UI3DHEAD_RED) : "";
    }
    case AllianceFlag:
    case AllianceRes:
    case AllianceFortress: {
      const auto* building = objData->GetComponent<MapObjAllianceBuildingInfoComponent>();
      if (!building || !building->AllianceBuildShowConfig || !objData->GetAllianceInfo()) return "";
      return "[" + objData->GetAllianceInfo()->AllianceNick() + "]" + Lang::Get(building->AllianceBuildShowConfig->BuildingName);
    }
    case AllianceMapRes: {
      const auto* point = dynamic_cast<const MapAlncRes*>(objData);
      if (!point || !point->AlncConfig) return "";
      return (point->AlncID < 1 ? "" : "[" + point->NickName + "]") + Lang::Get(point->AlncConfig->Name);
    }
    case AllianceMapTrap: {
      const auto* trap = objData->GetComponent<MapObjAllianceTrapComponent>();
      return trap ? "[" + trap->allianceNick + "]" + trap->allianceName : "";
    }
    default: return "";
  }
}

}  // namespace SlgGame
