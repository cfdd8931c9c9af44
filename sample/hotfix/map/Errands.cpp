/*
 * Creates three marches on the client alone, by filling the same messages that a march is loaded
 * from. SetOff loads the departure, equips the march, gives it a route out and back, and registers
 * it. A timer then removes it by its id. The ids are fixed, so a march that is still out isn't
 * sent a second time.
 */
#include "sample/hotfix/map/Errands.h"

#include "battle/FightConst.h"
#include "config/tables/TableUnit_General.h"
#include "messages/game/basics.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/march/MapAssemble.h"
#include "worldmap/objects/kinds/march/MapReward.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame::Hotfix {

using namespace Message;

namespace {
constexpr int64_t kFirstId = 290'001;
// The speed is in hundredths: 150 is 1.5 a second, so 14 seconds cover 21, and the turning point
// lies 10.5 from home.
constexpr int32_t kSpeed = 150, kSeconds = 14, kCavalry = 401;

Held<MarchBaseInfoMsg> Departure() {
  const auto& me = PlayerBaseDataMain::Inst();
  auto base = MarchBaseInfoMsg::New();
  base->PlayerInfo(MarchPlayerInfo::New());
  base->PlayerInfo()->PlayerId(me.PlayerId);
  base->PlayerInfo()->PlayerName(me.PlayerName);
  // The castle's place, in the units of the messages. SetOff reads the march's home back from the
  // object once this is loaded.
  base->PlayerInfo()->CurPos(MapUtils::ClientPosToMsgMapPos(me.OriginalCastlePos));
  base->MarchStateBit(MapObjConst::MSB_Going);
  base->MarchType(MapObjConst::MOT_SPACE);
  base->MarchRadius(100);
  return base;
}

// Kind decides the class of the march, and equip gives it soldiers or a model. Only the direction
// of way counts, as its length is normalized, so it must not be zero.
template <class Kind>
void SetOff(int64_t id, host::Vec3 way, auto equip) {
  auto& registry = MapObjMgrMod::Inst();
  if (registry.GetMapObj(id)) return;
  MapSingle* errand = registry.CreateMapObj<Kind>(id);
  errand->LoadData(*Departure());
  equip(*errand);

  // There and back.
  const host::Vec3 home = errand->Position(), end = home + glm::normalize(way) * (kSpeed * 0.01f * kSeconds / 2);
  auto route = MarchRouteInfo::New();
  route->RoutePosList({MarchPathPointMsg::New(), MarchPathPointMsg::New(), MarchPathPointMsg::New()});
  // The points are home, end, home: only the middle one differs.
  for (int i = 0; i < 3; ++i) route->RoutePosList()[size_t(i)]->RoutePos(MapUtils::ClientPosToMsgMapPos(i == 1 ? end : home));
  route->Speed(kSpeed);
  route->SyncTime(0);
  route->Version(1);
  errand->LoadData(*route, true);
  errand->GetComponent<MapObjMarchStateComponent>()->HMarchState(HS_MOVING);
  errand->CanUseRoutePos = true;
  errand->RefreshData(true);
  registry.SerializeMapObject(errand, MapObjMgrMod::RefreshListType::None, MapObjMgrMod::kForever, true);
  // Holds the id and not the pointer, so it doesn't depend on the object's address. The time
  // equals that of the whole way, so the march goes as it gets home.
  errand->Steps.After(kSeconds, [id] { MapObjMgrMod::Inst().RemoveMapObj(id); });
}

// Makes an equip function for marches that show one vehicle instead of soldiers.
auto Rides(int32_t model) {
  return
      [model](MapSingle& errand) { errand.GetComponent<MapObjUnitInfoComponent>()->SetUnitId(model, FightShared::EUnitType::Car); };
}
}  // namespace

// Each errand needs an id of its own, or SetOff would take it for one that is already out.
void SendErrands() {
  SetOff<MapArmy>(kFirstId, {3, 0, 1}, [](MapSingle& army) {
    army.GetComponent<MapObjArmySoldierComponent>()->SetUnitInfos(TableMain::TableUnit_General::Get(kCavalry), nullptr);
  });
  SetOff<MapAssemble>(kFirstId + 1, {3, 0, -0.4f}, Rides(FightConst::MarchModel_AttackCar));
  SetOff<MapReward>(kFirstId + 2, {2, 0, 2}, Rides(FightConst::MarchModel_RescueShip));
}

}  // namespace SlgGame::Hotfix
