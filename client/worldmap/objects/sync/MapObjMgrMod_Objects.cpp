// Making, finding, removing and pooling.
#include <algorithm>

#include "army/commands/CommandCenter.h"
#include "army/managers/ArmyManager.h"
#include "config/tables/TableAlliance_Build.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/cities/MapCityMapObj.h"
#include "worldmap/objects/cities/StrongholdMgrMod.h"
#include "worldmap/objects/cities/buildings/CityBuildingBase.h"
#include "worldmap/objects/cities/buildings/MapCityBuilding.h"
#include "worldmap/objects/cities/view/MapCityContent.h"
#include "worldmap/objects/kinds/army/MapArmy.h"
#include "worldmap/objects/kinds/client/ExploreObjectMgrMod.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Message::MapObject;
using VlkGame::D;

namespace {

// Runs the life of map objects from record to pool. A record goes through UpdateOrCreateMapObject,
// which finds or makes the object, loads it, stamps its serial number and queues its refresh.
// Objects are indexed by id and by class. Removal takes them out of the indexes and clears them
// into the pool of their class, while owned_ keeps the memory throughout. Fake objects made by the
// client have a group of their own but share the pools. DoGC trims classes that have grown too
// large.
eMapObjType AllianceBuildingTypeOf(const MapObject& record) {
  const auto* building = record.AllianceBuilding();
  if (!building || !building->HasBuildId()) return D::Error("消息格式错误 没有 BuildId)"), eMapObjType::Invalid;
  // The server sends a single type for alliance buildings, and the table row tells which kind it
  // is.
  const auto* row = TableMain::TableAlliance_Build::Get(building->BuildId(), false);
  if (!row) return D::Error("TableAlliance_Build 中没有 id:{0} 的数据)", building->BuildId()), eMapObjType::Invalid;
  switch (row->BuildingType) {
    case 1: return eMapObjType::AllianceFortress;
    case 2: return eMapObjType::AllianceFlag;
    case 3: return eMapObjType::AllianceRes;
    default: return D::Error("未处理的 eAllianceBuildingType:{0})", row->BuildingType), eMapObjType::Invalid;
  }
}

// The registry makes those of them that are a MAP_KIND.
eMapObjType KindOf(const MapObject& record, int64_t id) {
  using Rule = MapObjRule;
  using enum eMapObjType;
  const int32_t type = record.ObjHeader()->ObjType();
  switch (type) {
    case Rule::Server_ObjectType_March: return record.HasHMarch() ? March : (D::Error("消息格式错误 没有 HasHMarch)"), Invalid);
    // Cities are made from StrongholdMgrMod before the kind is asked for, so a city record that
    // gets here belongs to no known city.
    case Rule::Server_ObjectType_City:
      return D::Error("[WorldMsg] UpdateObjectDetailData recv MapObjRule.Server_ObjectType_City objId = {0}", id), Invalid;
    case Rule::Server_ObjectType_CityFlag: return CityFlag;
    case Rule::Server_ObjectType_AlncBuildNew: return AllianceBuildingTypeOf(record);
    case Rule::Server_ObjectType_MarchLine: return MarchLine;
    default: return Rule::OfServerType(type);
  }
}

}  // namespace

// Returns 0 for a record without header or simple object, and callers take 0 as no id.
int64_t MapObjMgrMod::IdOf(const MapObject* record) {
  const auto* header = record ? record->ObjHeader() : nullptr;
  return header && header->SimpleMapObj() ? header->SimpleMapObj()->ObjId() : 0;
}

// Strongholds and explored objects are asked first, so they hide a map object with the same id.
ObjectDataBase* MapObjMgrMod::GetObject(int64_t objId) const {
  if (ObjectDataBase* stronghold = StrongholdMgrMod::Inst().GetObject(objId)) return stronghold;
  if (ObjectDataBase* explored = ExploreObjectMgrMod::Inst().GetObject(objId)) return explored;
  return GetMapObj(objId);
}

MapMarchline* MapObjMgrMod::GetMarchLineObj(int64_t id) const {
  auto found = _mapMarchLineObjMap.find(id);
  return found == _mapMarchLineObjMap.end() ? nullptr : found->second;
}

MapObjMgrMod::ObjClass& MapObjMgrMod::ClassOf(MapObjBase& obj) {
  // The index is worked out once and kept in the object. The table may have gaps: index 5 with
  // three entries makes it six long, with the new ones null until used. Entries sit behind
  // pointers, so growth does not move them.
  if (obj.classIndex_ < 0) {
    const size_t index = ClassIndex(typeid(MapObjBase), typeid(obj));
    if (index >= classes_.size()) classes_.resize(index + 1);
    if (!classes_[index]) classes_[index] = std::make_unique<ObjClass>(&typeid(obj));
    obj.classIndex_ = int32_t(index);
  }
  return *classes_[size_t(obj.classIndex_)];
}

// Null for a class that has had nothing registered, or whose group was empty when RemoveAllMapObj
// last ran.
MapObjGroup<MapObjBase>* MapObjMgrMod::GroupOf(size_t classIndex) {
  ObjClass* objClass = classIndex < classes_.size() ? classes_[classIndex].get() : nullptr;
  return objClass && objClass->grouped ? &objClass->group : nullptr;
}

MapObjBase* MapObjMgrMod::TakeFromPool(size_t classIndex) {
  ObjClass* known = classIndex < classes_.size() ? classes_[classIndex].get() : nullptr;
  if (!known || known->pool.empty()) return nullptr;
  MapObjBase* obj = known->pool.back();
  known->pool.pop_back();
  return obj;
}

// Ownership stays with owned_ in both cases. Pools and groups hold plain pointers.
MapObjBase* MapObjMgrMod::Create(const MapObjClass& objClass) {
  MapObjBase* obj = TakeFromPool(objClass.index);
  return obj ? obj : owned_.emplace_back(objClass.make()).get();
}

MapObjBase* MapObjMgrMod::CreateMapObj(const MapObjClass& objClass, int64_t id) {
  // Taken before the id is checked, so that the report can name the wanted class. If the id is
  // taken or Init fails, the object goes back to the pool unregistered.
  MapObjBase* obj = Create(objClass);
  if (const MapObjBase* holder = GetMapObj(id)) {
    ReportTaken(*holder, typeid(*obj));
  } else if (obj->Init(id)) {
    AddMapObj(obj);
    return obj;
  }
  Release(obj);
  return nullptr;
}

void MapObjMgrMod::ReportTaken(const MapObjBase& holder, const std::type_info& wanted) {
  D::Error("id:{0} 已有对象 类型为:{1}, 不是创建类型{2}", holder.id, host::ShortName(typeid(holder)), host::ShortName(wanted));
}

// Both indexes use obj->id as key, so the id must not change while the object is registered,
// except by way of ChangeObjId.
void MapObjMgrMod::AddMapObj(MapObjBase* obj) {
  _mapObjMap.Add(obj->id, obj);
  ObjClass& objClass = ClassOf(*obj);
  objClass.grouped = true;
  objClass.group.Add(obj->id, obj);
}

void MapObjMgrMod::Unregister(MapObjBase& obj) {
  const int64_t id = obj.id;
  _mapObjMap.Remove(id);
  ClassOf(obj).group.Remove(id);
  _mapMarchLineObjMap.erase(id);
  if (_myAllianceCastleMap.erase(id)) _myAllianceCastleListDirty = true;
  // This map is keyed by army, so the mine has to be searched for by pointer. A leftover entry
  // would lead to an object that is already in the pool.
  if (obj.ObjType() == eMapObjType::ResMine)
    for (auto it = _resMineByArmyIdDic.begin(); it != _resMineByArmyIdDic.end();)
      it = it->second == &obj ? _resMineByArmyIdDic.erase(it) : std::next(it);
  // The refresh lists may still hold the pointer, so the request is withdrawn through its flag.
  obj.awaitsRefresh_ = false;
  obj.OnRemove();
  HotQueue.OnRemove(&obj);
}

// The result tells only that the id was held. The object may still be waiting for removal, or
// already lie cleared in the pool, so it must not be used further.
MapObjBase* MapObjMgrMod::RemoveMapObj(int64_t id) {
  MapObjBase* obj = GetMapObj(id);
  if (!obj) return nullptr;
  // Whoever asks for this was called by its view state, which goes on with it.
  if (auto* content = dynamic_cast<ObjectContent*>(obj->baseContent); content && content->IsAtWork()) {
    _frameDeleteList.push_back(id);
    return obj;
  }
  // The store forgets it, and calls here again.
  if (PlayerMarchData::Inst().Get(id)) {
    PlayerMarchData::Inst().Remove(id);
    return obj;
  }
  Unregister(*obj);
  Release(obj);
  return obj;
}

void MapObjMgrMod::RemoveAllMapObj() {
  for (int slot = 0; slot < _mapObjMap.IndexedListCount(); ++slot)
    if (MapObjBase* obj = _mapObjMap[slot]) RemoveMapObj(obj->id);
  // A class keeps its group while some of its objects wait for a later removal.
  for (auto& objClass : classes_)
    if (objClass && !objClass->group.Count()) objClass->grouped = false;
}

// Expects an object that is out of the indexes, since the next Create of its class may hand it out
// again.
void MapObjMgrMod::Release(MapObjBase* obj) {
  obj->Clear();
  ClassOf(*obj).pool.push_back(obj);
}

MapObjBase* MapObjMgrMod::GetOrCreateMapObj(const MapObject& record, bool checkMap) {
  const auto* header = record.ObjHeader();
  if (!header) return D::Error("消息格式错误 没有 ObjHeader)"), nullptr;
  if (!header->SimpleMapObj()) return D::Error("消息格式错误 没有 SimpleMapObj)"), nullptr;
  if (!header->SimpleMapObj()->HasObjId()) return D::Error("消息格式错误 没有 ObjId)"), nullptr;
  const auto& player = PlayerBaseDataMain::Inst();
  // Records from another server are normal and get no error. The map is compared only on request
  // and once the player's own map is known.
  if (header->ServerId() != player.CurrentServerID()) return nullptr;
  if (checkMap && !player.MapConfID.empty() && player.MapConfID != header->MapConfId()) return nullptr;

  const int64_t id = header->SimpleMapObj()->ObjId();
  if (MapObjBase* obj = GetMapObj(id)) return obj;
  // A city outlasts what stood for it here, as when the map changes its server.
  if (MapCity* city = StrongholdMgrMod::Inst().GetCityObject(id)) return CreateCity(city);
  // The type matters only for making an object. One already held under the id is returned before
  // this.
  if (!header->HasObjType()) return D::Error("消息格式错误 没有 ObjType)"), nullptr;
  const auto& objClass = MapKinds::Get(KindOf(record, id)).objClass;
  return objClass ? CreateMapObj(*objClass, id) : nullptr;
}

// Each is a new object. It takes the memory of one that was released, or every map that loads would leave its cities behind.
template <class T, class Stronghold>
T* MapObjMgrMod::AddStandIn(Stronghold* stronghold) {
  T* obj = static_cast<T*>(TakeFromPool(ClassIndex<MapObjBase, T>()));
  RemoveMapObj(stronghold->id);
  if (obj) {
    // Destroying and constructing in place leaves nothing of the former use behind, while the
    // address that owned_ holds stays valid. The pool holds objects of exactly this class, so the
    // size fits.
    std::destroy_at(obj);
    std::construct_at(obj, stronghold);
  } else {
    obj = static_cast<T*>(owned_.emplace_back(std::make_unique<T>(stronghold)).get());
  }
  AddMapObj(obj);
  return obj;
}

MapCityMapObj* MapObjMgrMod::CreateCity(MapCity* mapCity) {
  mapCity->MapCityMapObj = AddStandIn<MapCityMapObj>(mapCity);
  if (mapCity->Content()) mapCity->Content()->ResProxy->fightLogic.OnNewStandIn();
  return mapCity->MapCityMapObj;
}

MapCityBuilding* MapObjMgrMod::CreateCityBuilding(CityBuildingBase* cityBuilding) {
  return AddStandIn<MapCityBuilding>(cityBuilding);
}

MapArmy* MapObjMgrMod::GetOrCreateMapArmy(const Message::MarchInfo& marchInfo) {
  const auto* owner = marchInfo.BaseInfo() ? marchInfo.BaseInfo()->PlayerInfo() : nullptr;
  if (!owner) return D::Error("[MapObjMgrMod.GetOrCreateMapArmy] the record has no PlayerInfo"), nullptr;
  const int64_t id = owner->ObjId();
  MapArmy* army = GetOrCreateMapObj<MapArmy>(id);
  if (army && !army->LoadData(marchInfo)) RemoveMapObj(id);
  return GetMapObj<MapArmy>(id);  // none, too, where who heard of its kills has removed it
}

MapObjBase* MapObjMgrMod::UpdateOrCreateMapObject(const MapObject& record, int32_t serial, RefreshListType listType, bool,
                                                  bool checkMap) {
  // What is still falling under this id goes first, so that the record gets a fresh object and
  // does not revive the dying one.
  Bury(IdOf(&record));
  MapObjBase* obj = GetOrCreateMapObj(record, checkMap);
  if (!obj) return nullptr;
  const int64_t id = obj->id;
  // Has to happen before LoadData. If the id is in the list afterwards, a listener put it there
  // during loading, and the object counts as removed.
  std::erase(_frameDeleteList, id);  // it is there again
  const bool isOfUse = obj->LoadData(record);
  // Who heard of its data has removed it: at once, or from within its own content.
  if (GetMapObj(id) != obj || std::ranges::count(_frameDeleteList, id)) return nullptr;
  // LoadData reports false when the record gives no reason to keep the object, even one that was
  // held before.
  if (!isOfUse) {
    RemoveMapObj(id);
    return nullptr;
  }
  SerializeMapObject(obj, listType, serial);
  return obj;
}

void MapObjMgrMod::Bury(int64_t id) {
  // The mark is struck out in either case. The player's own castle stays registered, and the
  // pending timer then finds nothing to remove.
  if (std::erase(leaving_, id) && GetMapObj(id) != OwnCastle()) RemoveMapObj(id);
}

void MapObjMgrMod::SerializeMapObject(MapObjBase* obj, RefreshListType listType, int32_t serial, bool) {
  std::erase(_frameDeleteList, obj->id);
  std::erase(leaving_, obj->id);  // it is there again
  HotQueue.Touch(obj, serial);
  // With None the caller sees to the refresh himself.
  if (listType == RefreshListType::None) return;
  obj->awaitsRefresh_ = true;
  (listType == RefreshListType::Batch ? _batchRefreshList : _frameRefreshList).push_back(obj);
}

void MapObjMgrMod::RekeyShown(ObjectDataBase& obj, int64_t oldId, Velkin::BigSceneFx::Layer* layer) {
  if (layer && obj.node) obj.node = Velkin::BigSceneFx::NodeHelper::SetNodeId(oldId, layer->ID, obj.id);
  if (layer && obj.baseContent) layer->SetContentId(oldId, obj.id);
  // Whoever had the new id is being removed, and goes under the old one.
  auto& armies = ECS::Zarn::ArmyManager::Inst();
  // obj.id is already the new one. For an object going from 5 to 9 the tries are 5 to 9, then an
  // exchange of both, then 9 to 5, and the first that succeeds ends it.
  const bool swapped = armies.SetArmyId(oldId, obj.id) || armies.SwapArmyId(oldId, obj.id) || armies.SetArmyId(obj.id, oldId);
  const bool isBuilding = !swapped && armies.ContainsArmy(oldId);  // that keeps its id
  if (!isBuilding) ECS::Zarn::CommandCenter::Inst().SwapArmyIds(oldId, obj.id);
}

bool MapObjMgrMod::InitFakeObj(IFakeObj& fake, const std::any& param) {
  MapObjBase* obj = fake.MapObj();
  const bool isBattleArmy = obj->ObjType() == eMapObjType::BattleArmy;
  const bool bringsId = isBattleArmy || obj->ObjType() == eMapObjType::MapModel_Monster;
  const int64_t* given = std::any_cast<int64_t>(&param);
  // Battle armies and monster models must bring an int64_t id that no other fake holds. Others
  // count downwards: after a reset they get -1, -2 and so on, and a number spent on a failed one
  // is not reused.
  if (bringsId && (!given || GetFakeObj(*given))) {
    D::Error("[MapObjMgrMod.CreateFakeObj] a {0} needs an id of its own, not {1}", host::ShortName(typeid(*obj)),
             given ? *given : 0);
    Release(obj);
    return false;
  }
  fake.FakeId(bringsId ? *given : --FakeIndex);
  if (!obj->Init(fake.FakeId()) || !fake.FakeInit(param)) {
    Release(obj);
    return false;
  }
  // Entered only after both Init and FakeInit succeeded, so a failed fake needs nothing more than
  // its release.
  AddFakeObj(&fake);
  obj->DataSerialNum(kForever);
  if (!isBattleArmy) obj->CreateNode();
  return true;
}

IFakeObj* MapObjMgrMod::RemoveFakeObj(int64_t fakeId) {
  IFakeObj* fake = _fakeObjGroup.Remove(fakeId);
  if (!fake) return nullptr;
  // Done while the fake still has its data, as Release clears it.
  if (auto* deployed = dynamic_cast<IInsObj*>(fake)) InstanceObjMod::Inst().Forget(*deployed);
  MapObjBase* obj = fake->MapObj();
  obj->OnRemove();
  HotQueue.OnRemove(obj);
  Release(obj);
  return fake;
}

void MapObjMgrMod::RemoveAllFakeObj() {
  for (int slot = 0; slot < _fakeObjGroup.IndexedListCount(); ++slot)
    if (IFakeObj* fake = _fakeObjGroup[slot]) RemoveFakeObj(fake->FakeId());
  // Numbering may start again only because no fake is left that could hold the same id.
  FakeIndex = 0;
}

void MapObjMgrMod::DoGC() {
  for (size_t index = 0; index < classes_.size(); ++index) {
    auto* group = GroupOf(index);
    if (!group || !group->Count()) continue;
    // The kind is read from the first object present. The count above is not zero, so the search
    // ends.
    int slot = 0;
    while (!(*group)[slot]) ++slot;
    const eMapObjType type = (*group)[slot]->ObjType();
    // March lines have limits of their own, half of what may be shown. Other kinds may exceed the
    // cache size by a fifth, 120 for a size of 100, and cities are left out.
    if (type == eMapObjType::MarchLine) CheckGC_Common(*group, MapUtils::GetShowMarchLineCount() / 2, MarchLineMaxSerialNumChg);
    else if (type != eMapObjType::City) CheckGC_Common(*group, int32_t(MaxTypeDataCacheSize * 1.2), MaxSerialNumChg);
  }
}

void MapObjMgrMod::CheckGC_Common(MapObjGroup<MapObjBase>& group, int32_t keep, int32_t lag) {
  int32_t excess = group.Count() - keep;
  if (excess <= 0) return;
  // With a lag of 3 and a complete serial number of 10, an object stamped 6 is stale and one
  // stamped 7 is not.
  auto isStale = [&](MapObjBase* obj) { return CompleteSerialNum() - obj->DataSerialNum() > lag && obj->CanRelease(); };
  auto& stale = group.ToList();
  std::erase_if(stale, std::not_fn(isStale));
  std::ranges::sort(stale, std::greater(), [](MapObjBase* obj) { return obj->DataSerialNum(); });
  // Stops once the excess is gone: with 130 held and 120 to keep, at most ten go, or fewer if not
  // enough are stale. Each is tested again, since an earlier removal may have changed it.
  for (size_t i = 0; i < stale.size() && excess > 0; ++i)
    if (isStale(stale[i]) && RemoveMapObj(stale[i]->id)) --excess;
}

}  // namespace SlgGame
