/*
 * Stands between the registry and a city: questions about size, alliance and place are passed on
 * to the city, and server records are split up and handed to it. The link runs both ways, the city
 * pointing back through its MapCityMapObj member, and OnRemove cuts both ends. After that the
 * object answers with plain defaults, such as a size of 1 and alliance 0.
 */
#include "worldmap/objects/cities/MapCityMapObj.h"

#include "config/CommonParam.h"
#include "messages/game/map_objects.h"
#include "render/effects/EffectMgr.h"
#include "render/effects/EffectMod.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/constants/ResDef.h"

namespace SlgGame {

StrongholdMapObj::StrongholdMapObj(int64_t objId) : _positionData(AddComponent<MapObjPositionComponent>()) { id = objId; }

int32_t StrongholdMapObj::ModelWidth() const { return MapCity() ? MapCity()->ModelWidth() : 1; }
int32_t StrongholdMapObj::ModelHeight() const { return MapCity() ? MapCity()->ModelHeight() : 1; }
int64_t StrongholdMapObj::AllianceId() const { return MapCity() ? MapCity()->AllianceId() : 0; }
bool StrongholdMapObj::IsMyAlliance() const { return MapCity() && MapCity()->IsMyAlliance(); }

bool StrongholdMapObj::LoadData(const Message::MapObject& record) {
  MapObjBase::LoadData(record);
  // This fills the position component only. A MapCityMapObj answers Position from its city, so a
  // record does not move the city off its table place.
  if (record.ObjHeader() && record.ObjHeader()->Pos()) _positionData->SetPos(*record.ObjHeader()->Pos());
  return true;
}

std::string StrongholdMapObj::GetDebugString(bool) const {
  return Format("MapCityObj id={0} version={1} position={2}", id, version, Utils::MathUtil::Vector3ToString(Position()));
}

MapCityMapObj::MapCityMapObj(SlgGame::MapCity* city) : StrongholdMapObj(city->id), city_(city) {}

MapCity* MapCityMapObj::MapCity() const { return city_; }
eMapObjType MapCityMapObj::ObjType() const { return city_ ? city_->ObjType() : eMapObjType{}; }
host::Vec3 MapCityMapObj::Position() const { return city_ ? city_->Position() : host::Vec3(0); }
bool MapCityMapObj::ForceReqDetail() const { return city_ && city_->IsCenterCity(); }
float MapCityMapObj::GetEffectScale() { return CommonParam<float>::GetValue("ChengshiEffectScale", 0); }

// Each part of a record is optional, and one that is absent leaves what the city had. The refresh
// comes once, after all parts are in, so listeners do not see a half-loaded city. Without a city
// the record is still accepted, but only the base classes take it.
bool MapCityMapObj::LoadData(const Message::MapObject& record) {
  StrongholdMapObj::LoadData(record);
  SlgGame::MapCity* city = city_;
  if (!city) return true;
  if (record.BattleState()) city->LoadData(*record.BattleState());
  if (record.FamousCity()) city->LoadData(record.FamousCity());
  if (record.RoyalCity()) city->LoadData(*record.RoyalCity());
  if (record.RoyalCityTower()) city->LoadData(*record.RoyalCityTower());
  city->LoadDataBattleMarch(record);
  city->RefreshData();
  return true;
}

void MapCityMapObj::OnRemove() {
  StrongholdMapObj::OnRemove();
  // The city's pointer is cleared only if it still names this object, so that a newer object for
  // the same city keeps its link.
  if (city_ && city_->MapCityMapObj == this) city_->MapCityMapObj = nullptr;
  city_ = nullptr;
  // Hiding needs only the handler, so it still works with the city link already cut.
  ShowBeAttackedEffect(false);
}

// Hiding empties the member before the handler is stopped, so a second hide does nothing. Showing
// is refused while an effect is held, when no effect is named, or from too far: a ViewLod of 2
// still shows it, 3 does not. The level is tested only at the start.
void MapCityMapObj::ShowBeAttackedEffect(bool show) {
  if (!show && _beAttackedEffect) EffectMod::Inst().UnPlayEffectHandler(std::exchange(_beAttackedEffect, nullptr));
  if (!show || _beAttackedEffect || MapModMain::Inst().ViewLod > 2 || ResDef::GetBeAttackedEffectString().empty()) return;
  _beAttackedEffect = Zarn::Effect::EffectMgr::Inst().PlayEffectEx(ResDef::GetBeAttackedEffectString(), nullptr, {}, 0, Position(),
                                                                   host::Quat(1, 0, 0, 0), GetEffectScale(), 2);
}

}  // namespace SlgGame
