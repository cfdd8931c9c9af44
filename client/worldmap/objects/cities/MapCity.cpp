/*
 * Joins one table row to the server's records for that city and answers the rest of the map from
 * both. The records are spread over components: each LoadData writes to its own, and State,
 * SubState and IsProtect read back from the one that fits the kind of city. InitData has to
 * succeed before a city is used, since the id, the place and the row come from it. Changes travel
 * outwards through OnRefreshEvent, whose mask bits decide which facades and which parts of the
 * drawn model are told.
 */
#include "worldmap/objects/cities/MapCity.h"

#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableMapPos_FamousCity.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "facade/Alliance.h"
#include "facade/Territory.h"
#include "messages/game/battle.h"
#include "messages/game/map_objects.h"
#include "resources/handles/ModelSettings.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/view/MapCityContent.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjOccupationInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleTypeComponent.h"
#include "worldmap/objects/heads/GameSceneUIUtils.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using Bit = DataRefreshedBitFlag;
using VlkGame::D;

// The relation component is handed the alliance component, so that one has to be added before it.
MapCity::MapCity() {
  _allianceInfoData = AddComponent<MapObjAllianceInfoComponent>();
  _occupationInfoComponent = AddComponent<MapObjOccupationInfoComponent>();
  _modelInfoComponent = AddComponent<MapObjModelInfoComponent>();
  _battleType = AddComponent<MapObjBattleTypeComponent>();
  _famousCityInfoComponent = AddComponent<MapObjFamousCityInfoComponent>();
  _battleMarchData = AddComponent<MapObjBattleMarchInfoComponent>();
  _royalCityInfoComponent = AddComponent<MapObjRoyalCityInfoComponent>();
  _royalCityTowerInfoComponent = AddComponent<MapObjRoyalCityTowerInfoComponent>();
  _mapObjRelationComponent = AddComponent(std::make_unique<MapObjRelationComponent>(this, _allianceInfoData));
}

// A refused row returns before CreateCity, so nothing has been registered and the caller can
// simply drop the city.
bool MapCity::InitData(const TableMain::TableFamousCity_Main* row) {
  if (row->RealCityPos.size() < 2) return D::Error("[MapCity.InitData] FamousCity_Main {0} has no RealCityPos", row->id), false;
  id = MapCityMgr::ConfigIdToObjId(row->id);
  _cityPosCfg = row;
  _cityFamousCity = TableMain::TableMapPos_FamousCity::Get(row->Areaid, false);
  _modelInfoComponent->SetModel(row->CityModel);
  _modelInfoComponent->Layer = Kind.layer;
  if (ModelMapCfg()) {
    // With fewer than two numbers the row is still accepted: the width and height keep the values
    // they had, and only a log line tells of it.
    if (row->BuildingArea.size() >= 2) {
      _modelWidth = row->BuildingArea[0];
      _modelHeight = row->BuildingArea[1];
    } else {
      D::Error("[MapCity.InitData] the BuildingArea of FamousCity_Main {0} needs two numbers", row->id);
    }
  }
  // The table holds hundredths, so 12350 becomes 123.5. Its second number goes to z, because the
  // height is that of the flat terrain.
  _position = {float(row->RealCityPos[0]) / 100, MapUtils::TerrainFlat, float(row->RealCityPos[1]) / 100};
  _scale = host::Vec3(ModelMapCfg() ? ModelMapCfg()->ModelScale : 1);
  IsLoadData = false;
  // This comes last because a MapCityMapObj copies the city's id when it is built, and reads its
  // position through it.
  MapObjMgrMod::Inst().CreateCity(this);
  return true;
}

void MapCity::Clear() {
  MapStrongholdLinkNodeBase::Clear();
  BountyFamousBattle = false;
}

// Each component is destroyed and built again at the same address, so the pointers held here and
// in the relation component still reach it. The model and relation components are left alone. The
// refresh at the end makes listeners read the emptied values.
void MapCity::ForgetRecords() {
  auto renew = [this](auto* component) {
    std::destroy_at(component);
    std::construct_at(component, this);
  };
  renew(_allianceInfoData);
  renew(_occupationInfoComponent);
  renew(_battleType);
  renew(_battleMarchData);
  renew(_famousCityInfoComponent);
  renew(_royalCityInfoComponent);
  renew(_royalCityTowerInfoComponent);
  IsLoadData = false;
  if (MapCityMapObj) MapCityMapObj->version = 0;  // at home again, the record that it had is asked for anew
  Facade::Territory::SetCityColorAndState(id, -1, -1);
  RefreshData(Bit::AllianceChanged | Bit::AllianceNameChanged | Bit::FamousCityInfoChanged | Bit::FamousCitySubStateChanged |
              Bit::MapBattleObjMarchInfoChanged | Bit::MapBattleObjBattleStateChanged);
}

// Without a row the type is 0, and without a place row the level is 1. The royal centre needs type
// 2 and level 7, so a city that lacks either row counts as an ordinary famous one or, with type 3,
// as a tower.
int32_t MapCity::CityType() const { return _cityPosCfg ? _cityPosCfg->buildingType : 0; }
int32_t MapCity::CityLevel() const { return _cityFamousCity ? _cityFamousCity->CityType : 1; }
bool MapCity::IsUnLock() const { return MapMainFix::Ask(MapMainFix::ContainsTransportCity, const_cast<MapCity*>(this)); }
int32_t MapCity::CityEffectRadius() const {
  return _cityPosCfg && !_cityPosCfg->RavagesofWar.empty() ? _cityPosCfg->RavagesofWar[0] : 0;
}

int32_t MapCity::RoyalCityEffectRadius() const {
  return _cityPosCfg && !_cityPosCfg->RoyalAreaSize.empty() ? _cityPosCfg->RoyalAreaSize[0] : 0;
}

// Despite its name the radius is the full side of a square centred on the drawn object. With a
// side of 10, a point 4 away in x and 5 in z is inside, and one 5.1 away in either is not. Height
// is ignored, and a side of 0 contains nothing.
bool MapCity::ContainsGridSize(const host::Vec3& pos) const {
  float half = float(CityEffectRadius()) * 0.5f;
  if (half == 0 || !Proxy()) return false;
  host::Vec3 way = host::Abs(pos - Proxy()->MainGo()->transform()->Position());
  return way.x <= half && way.z <= half;
}

MapCityContent* MapCity::Content() const { return dynamic_cast<MapCityContent*>(baseContent); }
MapCityContentResProxy* MapCity::Proxy() const { return Content() && Content()->MainGO() ? Content()->ResProxy : nullptr; }
MapCityModelSetting* MapCity::MapCityModelSetting() const { return Proxy() ? Proxy()->MapCityModelSetting() : nullptr; }

// The row's numbers are paired once and kept; an odd last number is dropped, so five numbers give
// two offsets. Offsets set from outside take precedence, even an empty list. The head widget's own
// profile serves only when neither exists, and is looked up again on each call. The span points
// into the kept list, so setting new offsets invalidates it.
std::span<const host::Vec2> MapCity::LodUIOffset() {
  if (!_lodUIOffset && _cityPosCfg && !_cityPosCfg->LodUIOffset.empty()) {
    const auto& numbers = _cityPosCfg->LodUIOffset;
    _lodUIOffset.emplace();
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) _lodUIOffset->emplace_back(numbers[i], numbers[i + 1]);
  }
  if (_lodUIOffset) return *_lodUIOffset;
  const auto* profile = GameSceneUIUtils::GetUIHeadSetting("UI-3DFamousCityName.prefab");
  return profile ? std::span<const host::Vec2>(profile->Offsets) : std::span<const host::Vec2>();
}

const std::string& MapCity::allianceNike() const { return _allianceInfoData->AllianceNick(); }
const AllianceFlagData& MapCity::FlagData() const { return _allianceInfoData->AllianceFlagData(); }
const std::vector<int32_t>& MapCity::DeBuffLists() const { return _allianceInfoData->DeBuffs; }
host::Color MapCity::RelationColor() const { return _mapObjRelationComponent->RelationColor; }
MapCommonMarch* MapCity::MineMarchInBuild() const {
  if (IsMyAlliance()) return PlayerMarchData::Inst().GetArmyByTargetId(id);
  return nullptr;
}

int64_t MapCity::OpenTime() const { return _occupationInfoComponent->OpenTime(); }

int32_t MapCity::AtkCount() const { return _battleMarchData->AtkCount(); }
int32_t MapCity::DefCount() const { return _battleMarchData->DefCount(); }
bool MapCity::InBattle() const { return _battleMarchData->InBattle(); }
bool MapCity::IsExpandBattle() const { return _battleMarchData->ExpandBattle(); }
bool MapCity::GetInBattle() const { return _battleType->IsInBattle(); }

// Type 2 at level 7 is the centre and type 3 a tower, so the two tests cannot both hold.
// Everything else, type 2 at a lower level included, uses the famous city's component.
const CityInfoComponent& MapCity::Info() const {
  if (IsCenterCity()) return *_royalCityInfoComponent;
  if (IsPowerTower()) return *_royalCityTowerInfoComponent;
  return *_famousCityInfoComponent;
}

// While the city is not open, only the locked and countdown states protect it. Once it is open the
// phase decides: a famous city is protected in phases 5 to 8, so not in contest phase 4, and a
// royal one in 0, 1 and 3, so not in its fight, phase 2.
bool MapCity::IsProtect() const {
  if (State() != kOpen) return State() == kLocked || State() == kCountdown;
  int32_t phase = SubState();
  return IsFamousCity() ? phase >= kControlProtection && phase <= kLastPhase : phase == 0 || phase == 1 || phase == 3;
}

void MapCity::LoadData(const Message::MapObjectFamousCity* record) {
  if (!record) return D::Error("Load CityData Error! MapObjectFamousCity == null! id = {0}", id);
  _famousCityInfoComponent->LoadData(*record);
  // A record without a control id leaves the former alliance id in place, while the names below
  // are overwritten each time.
  if (record->HasControlId()) _allianceInfoData->AllianceId(record->ControlId());
  _allianceInfoData->AllianceName(record->OccupyName());
  _allianceInfoData->AllianceNick(record->OccupyNick());
  // Without a colour both values are sent as -1, the same pair that ForgetRecords uses to clear
  // the city's colour.
  bool colored = record->HasColorId();
  Facade::Territory::SetCityColorAndState(id, colored ? record->ColorId() : -1, colored ? record->LineId() : -1);
  IsLoadData = true;
}

void MapCity::LoadData(const Message::BattleState& state) {
  MapObjMgrMod::Inst().OnBattleObjBuff(this, {state.BuffsList().begin(), state.BuffsList().size()});
}

// The effect marks the step from peace into battle, so the old state must be read before the
// component loads the new one. Leaving a battle sets the flag again and the next start spends it:
// further records of the same battle find wasInBattle true and return early. A record without a
// header changes nothing.
void MapCity::LoadDataBattleMarch(const Message::MapObject& record) {
  if (!record.ObjHeader()) return;
  bool wasInBattle = InBattle();
  _battleMarchData->LoadData(*record.ObjHeader());
  if (wasInBattle && !InBattle()) _battleMarchData->CanShowBoomEffect = true;
  if (wasInBattle || !InBattle() || !std::exchange(_battleMarchData->CanShowBoomEffect, false)) return;
  if (MapCityMapObj) MapCityMapObj->ShowBeAttackedEffect(true);
  Steps.After(2, {this, &MapCity::HideBeAttackedEffect});
}

void MapCity::HideBeAttackedEffect() {
  // The registry may have removed the object between the start of the effect and this delayed
  // call, hence the second test.
  if (MapCityMapObj) MapCityMapObj->ShowBeAttackedEffect(false);
}

// The base class gets the mask by reference and runs first, so the tests below see whatever it
// leaves there. The facades are told whether or not the city is drawn; only the calls on the proxy
// need a loaded model.
void MapCity::OnRefreshEvent(uint64_t& mask) {
  MapStrongholdLinkNodeBase::OnRefreshEvent(mask);
  if (mask & Bit::AllianceChanged) Facade::Alliance::OnCityAllianceChange(id, AllianceId());
  MapCityContentResProxy* proxy = Proxy();
  if (proxy && !proxy->Model) proxy = nullptr;  // its load brings it up to date
  if (mask & Bit::FamousCityInfoChanged) {
    if (proxy) {
      proxy->SetProtectEffect();
      proxy->RefreshCityStateInfo();
      proxy->RefreshGassionInfoEffect();
    }
    Facade::Alliance::OnRoyalControlAllianceIDChange();
  }
  if (proxy && mask & Bit::RoyalPowerTowerFireTimeChange) proxy->RefreshRoyalCotyTowerPowerFireEffect();
}

std::string MapCity::GetDebugString(bool) const {
  return Format("MapCity id={0} position={1}", id, Utils::MathUtil::Vector3ToString(_position));
}

}  // namespace SlgGame
