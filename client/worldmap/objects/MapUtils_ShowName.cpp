// What an object is called on its plate.
#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableAlliance_map_resource.h"
#include "game/GameState.h"
#include "host/canvas/TextTags.h"
#include "localization/LangMainMod.h"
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

std::string_view RelationColor(const ObjectDataBase& object) {
  return object.GetRelationInfo() ? std::string_view(object.GetRelationInfo()->RelationColorStr) : "";
}

// The view points into one static string that each call fills again, so a caller must use it up
// before the next call. Here each result is appended to the name at once.
std::string_view Localized(std::string_view key) {
  static std::string text;
  LangMainMod::Inst().GetInto(text, key);
  return text;
}

// An empty colour leaves the text without tags. Tint wraps whatever is already there, so a second
// call puts its tags outside those of the first.
void Tint(std::string& text, std::string_view color) {
  if (!color.empty()) host::FormatInto(text, "<color=#{0}>{1}</color>", std::array<host::FormatArg, 2>{color, text});
}

void NamePlayer(std::string& name, const ObjectDataBase& object, std::string_view color) {
  if (object.GetPlayerInfo()) name = object.GetPlayerInfo()->FullName();
  // AsWritten comes before Tint, so that it works on the player's name alone and not on the colour
  // tags added here.
  Tint(name = host::AsWritten(std::move(name)), color);
}

void NameCastle(std::string& name, const MapCastle& castle, bool isCross) {
  // A bounty castle gets its red here, next to the name, and Tint below may wrap a second colour
  // around it. The result is then outer tag, red tag, name.
  NamePlayer(name, castle, castle.IsBountyObj ? GameConst::STR_COLOR_CASTLE_NAME_RED : "");
  std::string_view color = RelationColor(castle);
  const auto* relation = castle.GetRelationInfo();
  if (isCross) {
    // A server id of 0 doesn't count as foreign, so such a castle keeps the colour of its
    // relation, as does one from the server the player is on.
    if (castle.PlayerServerId() != 0 && castle.PlayerServerId() != PlayerBaseDataMain::Inst().DestServerId)
      color = GameConst::UIBuildingName_CrossColor;
  } else if (GameState::SceneState() == ESceneState::LeagueDuel && relation && !relation->IsMy() && !relation->IsMyAlliance()) {
    // Reached outside the cross view only. A castle without relation info keeps the empty colour
    // and so gets no outer tag.
    color = GameConst::UI3DHEAD_RED;
  }
  Tint(name, color);
}

// Only the nick goes through AsWritten; the caller must hand over the second part ready for
// display. Nick OAK and name Farm give [OAK]Farm.
void AddWithNick(std::string& name, std::string_view nick, std::string_view own) {
  name.append("[").append(host::AsWritten(std::string(nick))).append("]").append(own);
}

}  // namespace

// Returns a static string that the next call clears and fills again, so a caller who wants to keep
// the name must copy it. A null object counts as Invalid and gives an empty name, as does a type
// without a case below.
const std::string& MapUtils::PassingShowName(ObjectDataBase* objData, bool isCross) {
  using enum eMapObjType;
  static std::string name;
  name.clear();
  switch (objData ? objData->ObjType() : Invalid) {
    case Army:
    case Assemble:
    case Rally:
    case Reward: NamePlayer(name, *objData, RelationColor(*objData)); break;
    case Hero: NamePlayer(name, *objData, objData->IsMy() ? GameConst::UI3DHEAD_GREEN : GameConst::UI3DHEAD_YELLOW); break;
    case Castle:
      if (const auto* castle = dynamic_cast<const MapCastle*>(objData)) NameCastle(name, *castle, isCross);
      break;
    case Monster:
      if (const auto* monster = dynamic_cast<const MapMonster*>(objData)) {
        name += Localized(monster->MonsterName());
        Tint(name, GameConst::UI3DHEAD_RED);
      }
      break;
    case AllianceFlag:
    case AllianceRes:
    case AllianceFortress: {
      const auto* building = objData->GetComponent<MapObjAllianceBuildingInfoComponent>();
      // Both the table row and the alliance info are needed; if either is missing the name stays
      // empty instead of half filled.
      if (building && building->AllianceBuildShowConfig && objData->GetAllianceInfo())
        AddWithNick(name, objData->GetAllianceInfo()->AllianceNick(), Localized(building->AllianceBuildShowConfig->BuildingName));
      break;
    }
    case AllianceMapRes: {
      const auto* point = dynamic_cast<const MapAlncRes*>(objData);
      if (!point || !point->AlncConfig) break;
      // An AlncID of 0 gives the bare name, as in Farm; an AlncID of 3 puts the nick in front, as
      // in [OAK]Farm.
      if (point->AlncID < 1) name += Localized(point->AlncConfig->Name);
      else AddWithNick(name, point->NickName, Localized(point->AlncConfig->Name));
      break;
    }
    case AllianceMapTrap:
      if (const auto* trap = objData->GetComponent<MapObjAllianceTrapComponent>())
        AddWithNick(name, trap->allianceNick, host::AsWritten(trap->allianceName));
      break;
    default: break;
  }
  return name;
}

}  // namespace SlgGame
