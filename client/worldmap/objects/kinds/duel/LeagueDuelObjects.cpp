/*
 * Reads server messages into arsenals and drops and plays the flight of a new drop. Loading goes
 * from the common building data to the kind's own part and then to the battle march. Messages can
 * be partial, so a field is written if the message has it and otherwise keeps its value. The table
 * row named by the message supplies the model, and its absence is treated differently: an arsenal
 * refuses the message, while a drop is kept without a new model.
 */
#include "worldmap/objects/kinds/duel/LeagueDuelObjects.h"

#include "config/tables/TableArsenal_Building.h"
#include "engine/core/TimerMod.h"
#include "facade/Audio.h"
#include "messages/game/map_objects.h"
#include "render/effects/EffectMgr.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/display/parts/ArcFlight.h"
#include "worldmap/objects/kinds/duel/LeagueDuelContents.h"

namespace SlgGame {

using TableMain::TableArsenal_Building;
using VlkGame::D;

LeagueDuelBuild::LeagueDuelBuild()
    : MapBuildBattle(Kind),
      _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _buildBasices(AddComponent<LeagueDuelBuildBasicesComponent>()) {
  // The relation component works from the player info, so that one is made before it, in the
  // initializer list.
  AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData));
}

// Null while the object has no content or one of another type, so callers have to check.
LeagueDuelBuildContent* LeagueDuelBuild::Content() const { return dynamic_cast<LeagueDuelBuildContent*>(baseContent); }

bool LeagueDuelBuild::LoadData(const Message::MapObject& msg) {
  MapBuildBattle::LoadData(msg);
  // A false from LoadArsenal ends the load before the battle march is read. A message without an
  // arsenal part is fine and goes on.
  if (msg.ArsenalCity() && !LoadArsenal(*msg.ArsenalCity())) return false;
  return LoadDataBattleMarch(msg);
}

bool LeagueDuelBuild::LoadArsenal(const Message::MapObjectArsenalCity& arsenal) {
  LeagueDuelBuildBasicesComponent& basics = *_buildBasices;
  if (arsenal.HasTabId()) {
    // The row is looked up before anything is written, so an unknown id leaves all the arsenal's
    // own fields as they were, even those the same message would have changed.
    const auto* row = TableArsenal_Building::Get(arsenal.TabId(), false);
    if (!row) return D::Error("[LeagueDuelBuild.LoadData] invalid TabId={0}", arsenal.TabId()), false;
    basics.TableId(row->id);
    _modelInfoData->SetModel(row->model);
  }
  // From here each field stands alone: a message with nothing but a new state leaves times and
  // alliance untouched.
  if (arsenal.HasState()) basics.State(EBuildState(arsenal.State()));
  if (arsenal.HasStateEndTime()) basics.StateEndTime(arsenal.StateEndTime());
  if (arsenal.HasSubState()) basics.SubState(arsenal.SubState());
  if (arsenal.HasSubStateStartTime()) basics.SubStateStartTime(arsenal.SubStateStartTime());
  if (arsenal.HasSubStateEndTime()) basics.SubStateEndTime(arsenal.SubStateEndTime());
  if (arsenal.HasAllianceId()) basics.AllianceId(arsenal.AllianceId());
  if (arsenal.HasAllianceName()) basics.AllianceName(arsenal.AllianceName());
  if (arsenal.HasAllianceNick()) basics.AllianceNick(arsenal.AllianceNick());
  if (arsenal.HasOccupyFirstAllianceId()) basics.FirstOccupyAllianceId(arsenal.OccupyFirstAllianceId());
  return true;
}

LeagueDuelDrop::LeagueDuelDrop()
    : MapBuildBattle(Kind),
      _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _dropBasices(AddComponent<LeagueDuelDropBasicesComponent>()) {
  AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData));
}

LeagueDuelDropContent* LeagueDuelDrop::Content() const { return dynamic_cast<LeagueDuelDropContent*>(baseContent); }
// Moves the drop without a full load, for a message that brings a position alone.
void LeagueDuelDrop::RefreshPosition(const Message::Vector2Msg& pos) { _positionData->SetPos(pos); }

bool LeagueDuelDrop::LoadData(const Message::MapObject& msg) {
  MapBuildBattle::LoadData(msg);
  if (msg.InstanceDrop()) LoadDrop(*msg.InstanceDrop());
  return LoadDataBattleMarch(msg);
}

void LeagueDuelDrop::LoadDrop(const Message::MapObjectInstanceDrop& drop) {
  // Stored ahead of the return below, so a message that changes just the count still takes effect
  // without a table id.
  if (drop.HasDropCnt()) _dropBasices->DropCnt = drop.DropCnt();
  if (!drop.HasTabId()) return;
  _dropBasices->BuildingTableID(drop.TabId());
  // Config is read after BuildingTableID has been set, as it is the row of that id.
  const TableArsenal_Building* row = _dropBasices->Config;
  if (!row) return D::Error("Set Config Error drop.TabId = {0}", drop.TabId());
  _modelInfoData->SetModel(row->bing_model);
  // The size needs both numbers. A row with {5, 1} gives width 5 and height 1; one with {5} is
  // logged and gives 1 by 1, so the footprint is never read past the end of the list.
  const bool sized = row->bing_size.size() >= 2;
  if (!sized) D::Error("[LeagueDuelDrop.LoadData] the bing_size of Arsenal_Building {0} needs two numbers", row->id);
  _modelInfoData->ModelWidth = sized ? row->bing_size[0] : 1;
  _modelInfoData->ModelHeight = sized ? row->bing_size[1] : 1;
}

void LeagueDuelDrop::PlayFlyEffect(const host::Vec3& startPos) {
  constexpr int32_t kFlySound = 500112;
  // The trail lives for two seconds but flies for one, so it stays at the target for another
  // second, while the bloom that starts on arrival runs from second one to second three.
  constexpr float kFlightTime = 1, kLifeTime = 2;
  if (MapModMain::Inst().ViewLod != 2) return;
  // It holds places only: the drop may be picked up meanwhile.
  auto fly = [from = startPos, to = Position()](host::GameObject* trail) {
    // The effect may come without an object, and then neither sound nor bloom follows.
    if (!trail) return;
    FlyInArc(*trail, from, to, 0.7f, 2, kFlightTime);
    if (Facade::Audio::AddSound) Facade::Audio::AddSound(kFlySound, false);
    // Captures the target by value, since the callback above is gone by the time the timer fires.
    VlkGame::TimerMod::SetTimeout([to] { EffectSlot::PlayAt("eff_lianmeng_trailbloom.prefab", to, kLifeTime); }, kFlightTime);
  };
  Zarn::Effect::EffectMgr::Inst().PlayEffect("eff_lianmeng_trail.prefab", nullptr, 0, fly, 0, startPos, {1, 0, 0, 0}, 1, kLifeTime);
}

}  // namespace SlgGame
