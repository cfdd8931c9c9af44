/*
 * Shows the land of alliance flags and fortresses and answers whether a point or a city lies in
 * it. Covers is the one test of the land, used by IsInFlag and CheckInArea, and
 * RefreshFlagEffectRing puts up the ring for both ways of selection: the building itself through
 * OnSelect, or another of its alliance through OnAllianceFlagSelected. Between calls
 * markedAlliance_ and shownFor_ keep alliance ids rather than reading them again, because the
 * owner can change between selecting and deselecting.
 */
#include "worldmap/objects/kinds/alliance/shared/TerritoryContent.h"

#include "army/StrategyCenter.h"
#include "game/OpStateMain.h"
#include "host/base/Numbers.h"
#include "messages/game/map_objects.h"
#include "util/CommonUtil.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFlagContent.h"
#include "worldmap/objects/kinds/alliance/MapAllianceFortressContent.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"

namespace SlgGame {

using host::Vec3;

namespace {
// The rings are then the business of whoever lets the player place it.
bool PlacingSomething() {
  return OpStateMain::CurrentState == eOpState::MoveCity || OpStateMain::CurrentState == eOpState::AllianceBuilding;
}

// The coordinates are cut to whole numbers before the lookup, so 12.7 asks for 12. The result is
// null where no city is found, and callers rely on that.
const MapCity* CityAt(const Vec3& point) {
  int64_t id = 0;
  const MapCityMgr& cities = MapCityMgr::Inst();
  return cities.GetCityIdByCoord(host::Truncate<int32_t>(point.x), host::Truncate<int32_t>(point.z), id) ? cities.GetObject(id)
                                                                                                         : nullptr;
}
}  // namespace

template <class MAPOBJ, class PROXY>
host::Color TerritoryContent<MAPOBJ, PROXY>::RelationColor() const {
  return this->OBJ->IsMyAlliance() ? ResDef::OwnColor : ResDef::EnemyColor;
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::GetColliderInfo(int& width, int& height) const {
  const MAPOBJ* obj = this->OBJ;
  // Only while a city is being moved does a stranger's working building take up its whole
  // territory. Placing an alliance building keeps the ordinary footprint, so PlacingSomething
  // would be too wide a test here.
  if (obj && OpStateMain::CurrentState == eOpState::MoveCity && !obj->IsMyAlliance() && obj->IsEffectValid()) {
    width = obj->TerritoryRange(0);
    height = obj->TerritoryRange(1);
  } else {
    CommonContent::GetColliderInfo(width, height);
  }
}

template <class MAPOBJ, class PROXY>
bool TerritoryContent<MAPOBJ, PROXY>::IsCollideWith(const Vec3& targetCenter, int targetWidth, int targetHeight) const {
  const MAPOBJ* obj = this->OBJ;
  // The model's size is passed explicitly, so the wide footprint of GetColliderInfo isn't used for
  // a target centred on open ground. Where a city stands at that centre, the base decides.
  if (obj && !obj->IsMyAlliance() && !CityAt(targetCenter))
    return IsCollideWith(obj->ModelWidth(), obj->ModelHeight(), targetCenter, targetWidth, targetHeight);
  return CommonContent::IsCollideWith(targetCenter, targetWidth, targetHeight);
}

template <class MAPOBJ, class PROXY>
bool TerritoryContent<MAPOBJ, PROXY>::Covers(const Vec3& point) const {
  // The point has an extent of 0, so the radius around the building alone decides. OBJ must be
  // bound.
  return this->OBJ->IsEffectValid() && CommonUtil::IsCollide(this->GetPosition(), float(this->OBJ->FlagEffectRadius()), point, 0);
}

template <class MAPOBJ, class PROXY>
bool TerritoryContent<MAPOBJ, PROXY>::IsInFlag(const Vec3& targetCenter) const {
  const MapCity* city = CityAt(targetCenter);
  // A point in the land with no city on it gives false here, while CheckInArea accepts it.
  return this->OBJ->IsMyAlliance() && city && city->IsMyAlliance() && Covers(targetCenter);
}

template <class MAPOBJ, class PROXY>
bool TerritoryContent<MAPOBJ, PROXY>::CheckInArea(const Vec3& pos, bool& isMyAlliance) const {
  // Set before the test, so the caller learns the owner even when the answer is false.
  isMyAlliance = this->OBJ->IsMyAlliance();
  return Covers(pos);
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::RefreshFlagEffectRing(bool show, bool includeMyInvalid, bool includeArmyInvalid, bool) {
  if (!show) return this->ResProxy->HideFlagEffectRing();
  // Where neither condition holds, the ring is left as it was; it is hidden only by a call with
  // show false.
  if (this->OBJ->IsEffectValid() || (this->OBJ->IsMyAlliance() ? includeMyInvalid : includeArmyInvalid))
    this->ResProxy->ShowFlagEffectRing(this->OBJ->FlagEffectRadius(), false);
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::OnSelect(bool isSelect, bool isShowControlMenu) {
  CommonContent::OnSelect(isSelect, isShowControlMenu);
  if (PlacingSomething()) {
    // Set to zero without Unmark, so no OnSelectedFortress(false) goes out for it.
    if (!isSelect) markedAlliance_ = 0;  // all land is hidden after that
    return;
  }
  RefreshFlagEffectRing(isSelect, true, true, true);
  if (!isSelect) return Unmark();
  // A building that failed, or has no alliance, shows its own ring but marks no other land.
  markedAlliance_ = this->OBJ->AlncBuildState() == Message::BUILD_STATE_FAIL ? 0 : this->OBJ->AllianceId();
  if (markedAlliance_) AllianceTerritoryMod::Inst().OnSelectedFortress(true, markedAlliance_);
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::ReleaseContent() {
  Unmark();
  // Left set, it would let a later deselection act for an alliance from before the release.
  shownFor_ = 0;
  AllianceBuildingContent<MAPOBJ, PROXY>::ReleaseContent();
}

// It may fall, change hands or leave the view while it is selected.
template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::Unmark() {
  // The field is cleared before the call, so a second or nested Unmark does nothing.
  if (int64_t alliance = std::exchange(markedAlliance_, 0)) AllianceTerritoryMod::Inst().OnSelectedFortress(false, alliance);
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::OnAllianceFlagSelected(bool selected, int64_t allianceId) {
  CommonContent::OnAllianceFlagSelected(selected, allianceId);
  // If the ring was shown for alliance 7 and the building has since passed to 9, deselecting 7
  // still gets through, because 7 equals shownFor_, and hides the ring. Selecting 7 again is
  // ignored.
  if (PlacingSomething() || (allianceId != this->OBJ->AllianceId() && (selected || allianceId != shownFor_))) return;
  shownFor_ = selected ? allianceId : 0;
  // Unlike in OnSelect, both include flags are false: a building that isn't in effect stays
  // without a ring when merely another of its alliance is selected.
  RefreshFlagEffectRing(selected, false, false, false);
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::OnOperationStateChanged() {
  CommonContent::OnOperationStateChanged();
  // Takes down rings that a placing mode has left behind. While such a mode lasts they are not
  // touched.
  if (!PlacingSomething()) this->ResProxy->HideFlagEffectRing();
}

template <class MAPOBJ, class PROXY>
void TerritoryContent<MAPOBJ, PROXY>::RefreshBattle(uint64_t mask) {
  // The fight is entered or left on every call, whatever the mask says; the mask matters only to
  // the two building steps below.
  if (this->OBJ->BuildingInfoComponent()->IsBattle()) StrategyCenter::Fight(this->OBJ, 0);
  else StrategyCenter::LeaveFight(this->OBJ);
  BuildingSteps::RefreshAttackers(*this->ResProxy, *this->OBJ, mask);
  BuildingSteps::RefreshTransparency(*this->ResProxy, *this->OBJ, mask);
  this->RefreshBattleWidget();
}

// The member bodies are in this source file, so another kind of building needs its own line here
// or it won't link.
template class TerritoryContent<MapAllianceFlag, MapAllianceFlagContentResProxy>;
template class TerritoryContent<MapAllianceFortress, MapAllianceFortressContentResProxy>;

}  // namespace SlgGame
