/*
 * Turns the server's word on the player's marches into objects on the map and events on the
 * facade. Records pass through CreateOrUpdateArmyEntity, which takes the object from the registry,
 * files it in _allArmys and in one of four lists by purpose, and tells the listeners; Remove
 * undoes this. While no map is loaded, records wait in _cachedMarchObjInfo until OnEnterBigScene
 * replays them. The lists hold bare pointers to the registry's objects, so lists and registry have
 * to change together. Listeners may remove a march in the middle of an update, which is why it is
 * looked up again on the way.
 */
#include "worldmap/objects/player/PlayerMarchData.h"

#include <algorithm>

#include "facade/Player.h"
#include "facade/Wiring.h"
#include "host/base/Numbers.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "messages/game/march_commands.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/constants/DefAttrType.h"
#include "worldmap/objects/hooks/Granted.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/model/IInsObj.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using namespace Message;
using Velkin::BigSceneFx::NodeHelper;

namespace {

// Serves the list of MapSingle as well as those of MapCommonMarch, by linear search. An unknown id
// gives null, which CreateOrUpdateArmyEntity takes as the sign of a new march.
MapSingle* Find(const auto& marches, int64_t id) {
  auto found = std::ranges::find(marches, id, &ObjectDataBase::id);
  return found == marches.end() ? nullptr : *found;
}

// Whoever goes against the player's marches is an enemy, and needn't have news of his own.
void RefreshEnemies() {
  if (MapModMain::Inst().IsLoaded) MapObjMgrMod::Inst().OnAllianceEnemyChange();
}

// A march on a building counts as an attack only if the target has an alliance: with MOT_ATTBUILD,
// a TargetAllianceId of 0 gives false and one of 7 gives true.
bool Attacks(const MapSingle& army) {
  switch (army.MarchType()) {
    case MapObjConst::MOT_CITY:
    case MapObjConst::MOT_BATTLE:
    case MapObjConst::MOT_ATTCOLLECT: return true;
    case MapObjConst::MOT_ATTBUILD:
    case MapObjConst::MOT_ATTALNCBUILD: return army.TargetAllianceId() > 0;
    default: return false;
  }
}

}  // namespace

PlayerMarchData& PlayerMarchData::Inst() {
  static auto* inst = new PlayerMarchData;
  return *inst;
}

// One table serves for connecting and disconnecting, so a handler that is added here is also taken
// off again by Dispose.
void PlayerMarchData::Wire(bool on) {
  using Self = PlayerMarchData;
  using Hooks = Facade::March;
  const Wiring wire{on};
  wire(MsgDef::SCGetAllMarchInfo, {this, &Self::OnSCGetAllMarchInfo});
  wire(MsgDef::SCHMarchCreateOrUpdate, {this, &Self::OnSCHMarchCreateOrUpdate});
  wire(MsgDef::SCHMarchAddSpeed, {this, &Self::OnSCHMarchAddSpeed});
  wire(MsgDef::SCHMarchRecallBack, {this, &Self::OnSCHMarchRecallBack});
  wire(MsgDef::SCHMarchRemove, {this, &Self::OnSCHMarchRemove});
  wire(MsgDef::SCHMarchRetreat, {this, &Self::OnSCHMarchRetreat});
  wire(Hooks::GetCommonMarchList, {this, &Self::GetCommonMarchList});
  wire(Hooks::GetBountyMarchList, {this, &Self::GetBountyMarchList});
  wire(Hooks::GetEscortMarchList, {this, &Self::GetEscortMarchList});
  wire(Hooks::GetAllianceHelpBountyMarchList, {this, &Self::GetAllianceHelpBountyMarchList});
  wire(Hooks::GetMarchIsInState, {this, &Self::GetMarchIsInState});
  wire(Hooks::ClearAllCommonMarch, {this, &Self::ClearAllCommonMarch});
}

void PlayerMarchData::OnEnterBigScene() {
  // The member is emptied before the loop starts. Should a record have to wait again, it goes to
  // the new list and not into the one being walked.
  for (const auto& record : std::exchange(_cachedMarchObjInfo, {})) CreateOrUpdateArmyEntity(record.get());
}

bool PlayerMarchData::IsEscortInView(const MapCommonMarch* march) {
  return march && march->HMarchType() == HM_ESCORT && march->node && NodeHelper::IsVisible(march->node);
}

int32_t PlayerMarchData::MaxNormalNum() const {
  // The property may be 0, but one march is still allowed: 0 gives 1, and 3 gives 3.
  return std::max(1, PlayerPropertyData::Inst().GetPropertyIntValue(DefAttrType::TROOPS_NumberAdd));
}

int32_t PlayerMarchData::GetMapObjTypeCnt(int32_t objType) const {
  return int32_t(std::ranges::count(_allArmys, eMapObjType(objType), &ObjectDataBase::ObjType));
}

MapSingle* PlayerMarchData::Get(int64_t objId) const { return Find(_allArmys, objId); }

// Null stands for an unknown id and also for an object that is no MapCommonMarch.
MapCommonMarch* PlayerMarchData::GetArmy(int64_t objId) const { return dynamic_cast<MapCommonMarch*>(Get(objId)); }

MapSingle* PlayerMarchData::GetBountyMarch(int64_t objId) const { return Find(_bountyMarchs, objId); }

// The first match in the order of their adding wins.
MapCommonMarch* PlayerMarchData::GetArmyByTargetId(int64_t targetObjId) const {
  for (MapSingle* march : _allArmys)
    if (march->TargetObjectId() == targetObjId && march->HMarchState() != HS_BACKING) return dynamic_cast<MapCommonMarch*>(march);
  return nullptr;
}

int32_t PlayerMarchData::SortInstanceMarch(const IInsObj& a, const IInsObj& b) {
  // The unsigned subtraction wraps where a signed one could overflow, and the cast brings the sign
  // back: ids 5 and 7 give -2, 7 and 5 give 2. This needs ids that lie less than 2^31 apart.
  return int32_t(uint64_t(a.InsObjComponent()->DeployCfgId()) - uint64_t(b.InsObjComponent()->DeployCfgId()));
}

int32_t PlayerMarchData::ParseObjTypeToSortNum(int32_t objType) {
  switch (eMapObjType(objType)) {
    case eMapObjType::Army: return 1;
    case eMapObjType::Assemble: return 2;
    case eMapObjType::Hero: return 4;
    case eMapObjType::Reward: return 5;
    default: return 0;
  }
}

// Asked only when a march is new. A later update leaves the march in its first list, even if the
// record then names another type. Types without a case go to the common marches.
PlayerMarchData::Marches& PlayerMarchData::ListOf(int32_t marchType) {
  switch (marchType) {
    case HM_ESCORT: return _allEscort;
    case HM_ALLIANCE_HELP: return _allianceBountyMarchs;
    case HM_EXPLORE: return _bountyMarchs;
    default: return _commonMarchs;
  }
}

MapSingle* PlayerMarchData::CreateCommonMarch(int64_t objId, int32_t) {
  return MapObjMgrMod::Inst().GetOrCreateMapObj<MapCommonMarch>(objId);
}

// Null has several meanings: the record waits for a map, belongs to another server, is malformed,
// has an unknown id but no march part, or a listener removed the march during the update.
MapSingle* PlayerMarchData::CreateOrUpdateArmyEntity(const MapObject* record, int32_t, ERefreshFlag flag) {
  if (!record) return nullptr;
  if (!MapModMain::Inst().IsLoaded) {
    // Copied, because it has to outlast the message that brought it.
    _cachedMarchObjInfo.push_back(Copy(*record));
    return nullptr;
  }
  const auto* header = record->ObjHeader();
  // Checked ahead of the malformed case, so a record of another server is dropped without an error
  // in the log.
  if (header && header->ServerId() != PlayerBaseDataMain::Inst().CurrentServerID()) return nullptr;
  if (!header || !header->SimpleMapObj()) return VlkGame::D::Error("服务器消息 MapObject.ObjHeader 异常"), nullptr;

  const int64_t id = MapObjMgrMod::IdOf(record);
  MapSingle* march = Get(id);
  const bool isNew = !march;
  if (isNew) {
    // The march part is required only for a new id; a known march can be updated without it.
    if (!record->HMarch() || !(march = CreateCommonMarch(id))) return nullptr;
    march->DataSerialNum(MapObjMgrMod::kForever);
    // Listed before LoadData, so that a listener which runs there can find the march and remove
    // it. The comparison after LoadData relies on this, since a march that isn't listed would look
    // removed.
    _allArmys.push_back(march);
    ListOf(record->HMarch()->MarchType()).push_back(static_cast<MapCommonMarch*>(march));
  }
  // Set ahead of LoadData, so that it is in place when the new path is read.
  if (flag == ERefreshFlag::AddSpeed) march->NeedCheckRoutePathDataSynPos = true;
  march->LoadData(*record);
  if (Get(id) != march) return nullptr;  // who heard that it has lost its node has removed it
  march->version = host::WrapAdd(march->version, 1);
  const eMapObjType type = march->ObjType();
  if (type == eMapObjType::Army) Facade::Player::MyBattleStateChange();
  if (!march->node) {
    // Watches are added only along with a new node, so a later change of _nearStrongholdInfoDic
    // doesn't reach marches that have theirs. An explore radius of 10 and a distance of 5 give a
    // watch of 15.
    march->CreateNode();
    for (auto [layer, distance] : _nearStrongholdInfoDic)
      NodeHelper::AddWatchNearObject(march->node, layer, MapMainFix::GetExploreRadius(type) + distance);
  }
  march->RefreshData(true);
  RefreshEnemies();
  if (Get(id) != march) return nullptr;  // the refresh was its end

  // isNew was settled before the march was listed; by now Get would find it in either case.
  if (auto* common = dynamic_cast<MapCommonMarch*>(march))
    (isNew ? Facade::March::OnCommonAddMarch : Facade::March::OnCommonMarchChange)(common);
  Facade::Player::MyMarchUpdate(id);
  if (type == eMapObjType::Army) Facade::Player::OnMarchFightAudio(id, Attacks(*march));
  return march;
}

void PlayerMarchData::Remove(MapSingle* mapSingle) {
  // The erase doubles as the guard: a march that isn't listed, or was removed already, ends here,
  // so a second or nested call raises no events.
  if (!mapSingle || !std::erase(_allArmys, mapSingle)) return;
  // Read before the registry takes the object back, since the events below still need both.
  const int64_t id = mapSingle->id;
  const eMapObjType type = mapSingle->ObjType();
  if (type == eMapObjType::Army) Facade::Player::MyBattleStateChange();
  // From all of them: its purpose may have changed on the way.
  for (Marches* list : {&_commonMarchs, &_bountyMarchs, &_allEscort, &_allianceBountyMarchs}) std::erase(*list, mapSingle);
  MapObjMgrMod::Inst().RemoveMapObj(id);
  RefreshEnemies();
  Facade::Player::MyMarchDelete(id, int32_t(type));
  Facade::March::OnCommonMarchRemove(dynamic_cast<MapCommonMarch*>(mapSingle));
}

void PlayerMarchData::ClearAllCommonMarch() {
  // Each list is copied, because Remove erases from it during the loop. As each march is in one of
  // the four, this empties _allArmys too.
  for (Marches* list : {&_commonMarchs, &_bountyMarchs, &_allEscort, &_allianceBountyMarchs})
    for (MapCommonMarch* march : Marches(*list)) Remove(march);
  _cachedMarchObjInfo.clear();  // they may be another player's
  Facade::Player::MyMarchDataUpdate();
  Facade::Player::MyMarchClear();
}

void PlayerMarchData::NotifyMyObjsContentLodChanged(int32_t lod) {
  using enum Velkin::BigSceneFx::eViewContentState;
  // By index with the size read anew, since those who hear of the level may change _allArmys,
  // which would invalidate iterators.
  for (size_t i = 0; i < _allArmys.size(); ++i) {
    MapSingle* march = _allArmys[i];
    if (!march->LogicVisible() && march->baseContent && march->baseContent->ViewState() == Showing)
      march->EventHandler().Notify_LodChanged(lod);
  }
}

// The message is the whole truth: with marches 1 and 2 known and a list of 2 and 3, 1 is removed,
// 2 updated and 3 created. Waiting records are dropped first, or older ones would be replayed
// along with these.
void PlayerMarchData::OnSCGetAllMarchInfo(const Msg& message) {
  const auto* all = MessageAs<SCGetAllMarchInfo>(message);
  if (!all) return;
  // Others have ended, perhaps while the connection was lost for a moment.
  _cachedMarchObjInfo.clear();
  // Walks a copy, because Remove erases from _allArmys.
  for (MapSingle* march : std::vector(_allArmys))
    if (!std::ranges::count(all->MapObjList(), march->id, &MapObjMgrMod::IdOf)) Remove(march);
  for (const MapObject* record : all->MapObjList()) CreateOrUpdateArmyEntity(record);
  Facade::Player::MyMarchDataUpdate();
}

void PlayerMarchData::OnSCHMarchCreateOrUpdate(const Msg& message) {
  if (const auto* update = MessageAs<SCHMarchCreateOrUpdate>(message)) CreateOrUpdateArmyEntity(update->March());
}

void PlayerMarchData::OnSCHMarchRemove(const Msg& message) {
  const auto* removal = MessageAs<SCHMarchRemove>(message);
  if (!removal) return;
  // Or it would come back with the map, and stay for good.
  std::erase_if(_cachedMarchObjInfo, [&](const auto& record) { return MapObjMgrMod::IdOf(record.get()) == removal->ObjId(); });
  MapCommonMarch* march = GetArmy(removal->ObjId());
  // IsEscortInView is false for null, so past this line march is valid. An escort that arrives in
  // view stays listed for kEscortArrivalTime while its animation plays; others go at once.
  if (removal->Reason() != eSMORT_EscortReach || !IsEscortInView(march)) return Remove(removal->ObjId());
  march->PlayScortArriveAnimation();
  march->Steps.After(kEscortArrivalTime, [this, march] { Remove(march); });
}

void PlayerMarchData::OnSCHMarchAddSpeed(const Msg& message) {
  const auto* reply = Granted<SCHMarchAddSpeed>(message);
  const MapObject* record = reply ? reply->March() : nullptr;
  if (!record) return;
  const MapSingle* march = Get(MapObjMgrMod::IdOf(record));
  // The path gives speed in ten-thousandths, so 15000 is compared as 1.5.
  const auto* path = record->HMarch() ? record->HMarch()->Path() : nullptr;
  // Near its target, a faster march may well arrive in the same second.
  if (march && path && march->ReachTimeMS() / 1000 == path->ReachTime() && march->Speed() == float(path->Speed()) * 0.0001f) return;
  CreateOrUpdateArmyEntity(record, 0, ERefreshFlag::AddSpeed);
}

void PlayerMarchData::OnSCHMarchRecallBack(const Msg& message) {
  if (const auto* reply = Granted<SCHMarchRecallBack>(message)) CreateOrUpdateArmyEntity(reply->March());
}

void PlayerMarchData::OnSCHMarchRetreat(const Msg& message) {
  // The march itself isn't changed here. Listeners get null if the id isn't among the player's
  // marches.
  if (const auto* reply = Granted<SCHMarchRetreat>(message)) Facade::March::OnMarchRetreat(GetArmy(reply->ObjId()));
}

}  // namespace SlgGame
