/*
 * Tracks the target of a march and builds the name it is shown under. Setters only raise dirty
 * flags; OnRefreshEvent then has BuildName choose the source by march type, and by object kind for
 * garrisons and attacks on buildings. The result is either finished text in fullName_ or a
 * language key in langName_, and the helpers clear one when they set the other. A name is
 * therefore current only after a refresh.
 */
#include "worldmap/objects/components/moving/MapObjTargetComponent.h"

#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableCity_Level.h"
#include "config/tables/TableMapPos_City.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableMonster_Template.h"
#include "game/MapObjRule.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/constants/MapObjConst.h"
#include "worldmap/objects/display/layers/ClientObjBase.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

void MapObjTargetComponent::MarchType(int32_t type) {
  if (type == marchType_) return;
  LastMarchType = std::exchange(marchType_, type);
  // The name that the march had for its last purpose says nothing of this one.
  marchTypeDirty_ = tabIdDirty_ = playerDirty_ = fullNameDirty_ = true;
}

void MapObjTargetComponent::ObjId(int64_t id) {
  if (id != objId_) {
    LastObjId = std::exchange(objId_, id);
    _dirty |= Bit::TargetChanged;
  }
}

void MapObjTargetComponent::TabId(int32_t id) {
  if (id != tabId_) {
    LastTabId = std::exchange(tabId_, id);
    tabIdDirty_ = fullNameDirty_ = true;
  }
}

void MapObjTargetComponent::Clear() {
  marchType_ = tabId_ = LastMarchType = LastTabId = 0;
  objId_ = allianceId_ = LastObjId = PlayerId = 0;
  RaceType = {};
  for (auto* text : {&PlayerIcon, &PlayerFrameIcon, &AllianceName, &playerName_, &allianceNick_, &fullName_, &langName_})
    text->clear();
  lastPos_ = {};
  position_ = host::Vec3(0);
  marchTypeDirty_ = tabIdDirty_ = playerDirty_ = fullNameDirty_ = false;
  _dirty = 0;
}

void MapObjTargetComponent::OnRefreshEvent(uint64_t& mask) {
  IMapObjDataComponent::OnRefreshEvent(mask);
  marchTypeDirty_ = false;
  if (!std::exchange(fullNameDirty_, false)) return;
  BuildName();
  // Reported even where the branch taken kept the old name.
  mask |= Bit::TargetChanged;
}

const std::string& MapObjTargetComponent::FullName() {
  // A key wins over finished text and is looked up on each call, so a change of language shows
  // without a refresh. The next call may overwrite the string that was returned.
  if (!langName_.empty()) fullName_ = Lang::Get(langName_);
  return fullName_;
}

void MapObjTargetComponent::NamePlayer() {
  // An alliance id below 1 leaves the bare player name.
  Name(host::AsWritten(allianceId_ >= 1 ? NickAndName(allianceNick_, playerName_) : playerName_));
}

void MapObjTargetComponent::BuildName() {
  using C = MapObjConst;
  // A branch consumes only the flag it depends on and otherwise keeps the name. If a player is
  // renamed while the march goes to a mine, the mine's name stays and playerDirty_ waits for a
  // branch that shows players.
  switch (marchType_) {
    case C::MOT_GOHOME:
    case C::MOT_DEAD: return NameByKey("field_your_city");
    case C::MOT_COLLECT:
      if (TakeTabChange()) {
        auto* mine = tabId_ >= 1 ? TableMap_Resource::Get(tabId_) : nullptr;
        NameByKey(mine ? mine->LangResourceName : "");
      }
      return;
    case C::MOT_MONSTER:
      if (TakeTabChange()) {
        // The last two digits are not part of the template's key: 12345 reads row 123.
        auto* monster = tabId_ >= 1 ? TableMonster_Template::Get(tabId_ / 100) : nullptr;
        NameByKey(monster ? monster->LangMonsterName : "");
      }
      return;
    case C::MOT_FISHING:
    case C::MOT_GOTOGOODS:
    case C::MOT_ARCHEOLOGY:
      StrongholdMgrMod::Inst().GetStrongholdName(StrongholdMgrMod::Inst().GetObject(objId_), langName_);
      // The stronghold is named through langName_, so older finished text must go.
      return fullName_.clear();
    case C::MOT_GARRISON:
    case C::MOT_ATTBUILD:
      if (objId_ >= 1) NameBuilding();
      return;
    case C::MOT_NPC:
    case C::MOT_ATTNPC:
    case C::MOT_TELEPORT:
      if (TakeTabChange()) Name("");
      return;
    // No flag guards this one; it is worked out anew at each rebuild.
    case C::MOT_ATTALNCBUILD: return Name(MapUtils::PassingShowName(MapObjMgrMod::Inst().GetMapObj(objId_), false));
    default:
      if (std::exchange(playerDirty_, false)) NamePlayer();
  }
}

void MapObjTargetComponent::NameBuilding() {
  using enum eMapObjType;
  // The kind follows from the id alone, so the object need not be looked up.
  switch (MapObjRule::ToClientObjType(objId_)) {
    case Castle:
      if (std::exchange(playerDirty_, false)) NamePlayer();
      return;
    case Bounty: return NamePlayer();
    case AllianceBuilding:
    case AllianceFlag:
    case AllianceRes:
    case AllianceFortress:
      if (TakeTabChange()) {
        auto* building = TableAlliance_Build_Show::Get(tabId_);
        NameByKey(building ? building->BuildingName : "");
      }
      return;
    case City:
      if (TakeTabChange()) {
        auto* site = TableMapPos_City::Get(objId_);
        if (!site) Name("");
        else if (auto* level = TableCity_Level::Get(site->BuildingID)) NameByKey(level->LangCityName);
      }
      return;
    default: return;
  }
}

}  // namespace SlgGame
