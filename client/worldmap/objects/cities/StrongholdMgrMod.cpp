/*
 * Runs three managers of map objects, cities, alliance points and plain models, through one life
 * cycle and passes lookups on to the one that has the object. Managers() lists all three, so each
 * stage, from Start to Dispose, is a loop over the same array. _isInitialized is true between the
 * loading of data on entry and the exit or Dispose, and Update does nothing outside that span.
 * Start must come before the entry, since it replaces two of the managers and whatever they had
 * loaded.
 */
#include "worldmap/objects/cities/StrongholdMgrMod.h"

#include "config/tables/TableFamousCity_Main.h"
#include "engine/core/D.h"
#include "localization/Lang.h"
#include "util/D2.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/cities/models/MapModelMgr.h"
#include "worldmap/objects/cities/points/MapAlncResMgr.h"

namespace SlgGame {

StrongholdMgrMod::StrongholdMgrMod()
    : _mapAlncResMgr(std::make_unique<MapAlncResMgr>()), _MapModelMgr(std::make_unique<MapModelMgr>()) {}
StrongholdMgrMod::~StrongholdMgrMod() = default;

StrongholdMgrMod& StrongholdMgrMod::Inst() {
  // Made on first use and never deleted, so no destructor runs at exit while other static objects
  // are going away.
  static auto* inst = new StrongholdMgrMod;
  return *inst;
}

// The array is built afresh on each call, so it holds the managers that the last Start made. The
// pointers own nothing: cities belong to a singleton, the other two to this object.
std::array<ClientObjectMgr*, 3> StrongholdMgrMod::Managers() const {
  return {&MapCityMgr::Inst(), _mapAlncResMgr.get(), _MapModelMgr.get()};
}

void StrongholdMgrMod::Start() {
  // Both old managers are destroyed here, so a reference taken from ModelMgr() before Start must
  // not be used after it. The city manager is shared and stays the same object.
  _mapAlncResMgr = std::make_unique<MapAlncResMgr>();
  _MapModelMgr = std::make_unique<MapModelMgr>();
  for (ClientObjectMgr* manager : Managers()) manager->Start();
  UpdateInterval = 1;
}

void StrongholdMgrMod::Dispose() {
  // The managers are disposed of but not released, so lookups still have an object to call. With
  // the flag down, Update leaves them alone.
  _isInitialized = false;
  for (ClientObjectMgr* manager : Managers()) manager->Dispose();
}

void StrongholdMgrMod::OnEnterBigSceneFirst() {
  D2::LogImportant("StrongholdMgrMod.OnEnterBigSceneFirst Start");
  // The test covers the loop alone. A second entry without an exit between them loads nothing
  // twice, though it still writes the log.
  if (!_isInitialized)
    for (ClientObjectMgr* manager : Managers()) manager->LoadData();
  _isInitialized = true;
  D2::LogImportant("StrongholdMgrMod.OnEnterBigSceneFirst After Initialize");
  D2::LogImportant("StrongholdMgrMod.OnEnterBigSceneFirst End");
}

void StrongholdMgrMod::OnExitBigScene() {
  // The exchange reads and lowers the flag in one step, so one load is cleared once, and an exit
  // without a load clears nothing. The next entry then loads again.
  if (std::exchange(_isInitialized, false))
    for (ClientObjectMgr* manager : Managers()) manager->Clear();
}

void StrongholdMgrMod::Update() {
  if (_isInitialized)
    for (ClientObjectMgr* manager : Managers()) manager->CheckUpdate(UpdateInterval);
}

void StrongholdMgrMod::OnLodChanged(int lod) {
  // Not held back by _isInitialized, unlike Update: the managers are told of a new level of detail
  // even before their data is loaded.
  for (ClientObjectMgr* manager : Managers()) manager->OnLodChanged(lod);
}

ClientObjBase* StrongholdMgrMod::GetObject(int64_t id) const {
  // The type is worked out from the id itself, so only one manager is asked. Ids of other types,
  // plain models among them, give null.
  switch (MapObjRule::ToClientObjType(id)) {
    case eMapObjType::AllianceMapRes: return _mapAlncResMgr->GetObject(id);
    case eMapObjType::City: return GetCityObject(id);
    default: return nullptr;
  }
}

MapCity* StrongholdMgrMod::GetCityObject(int64_t id) const { return MapCityMgr::Inst().GetObject(id); }
MapCity* StrongholdMgrMod::FindCityBuildingByTabId(int32_t rowId) const {
  return MapCityMgr::Inst().FindCityBuildingByTabId(rowId);
}
const std::vector<int64_t>& StrongholdMgrMod::GetShowMapCity() const { return MapCityMgr::Inst().GetShowCitys(); }

MapCity* StrongholdMgrMod::FindObjectAreaByPosition(const host::Vec3& position) const {
  return MapCityMgr::Inst().FindCityBuilding(position);
}

MapCity* StrongholdMgrMod::FindMapCityAreaByPosition(const host::Vec3& position) const {
  return MapCityMgr::Inst().FindCityBuildingByGridSize(position);
}

// Gives two results: langName receives the language key, and the return value is its text in the
// current language. For null or for anything but a city both are empty, as dynamic_cast passes
// null through.
std::string StrongholdMgrMod::GetStrongholdName(const ObjectDataBase* obj, std::string& langName) const {
  auto* city = dynamic_cast<const MapCity*>(obj);
  langName = city ? std::string_view(city->CityPosCfg()->Name) : "";
  return city ? Lang::Get(langName) : "";
}

int32_t StrongholdMgrMod::GetStrongholdLevel(const ObjectDataBase* obj) const {
  // Null has to be dealt with first, because typeid on a null pointer's target throws. So null
  // gives 0, and an object that is no city gives 1 with an error in the log.
  if (!obj) return 0;
  if (auto* city = dynamic_cast<const MapCity*>(obj)) return city->CityLevel();
  VlkGame::D::Error("该据点{0}没有等级，默认为1", host::ShortName(typeid(*obj)));
  return 1;
}

std::string StrongholdMgrMod::GetStrongholdIcon(const ObjectDataBase* obj) const {
  auto* city = dynamic_cast<const MapCity*>(obj);
  return city ? std::string(city->CityPosCfg()->Icon) : "";
}

void StrongholdMgrMod::RecvMapAlncResMsg(std::span<const int64_t> ids, std::span<const Message::AllianceSimpleMsg* const> infos) {
  _mapAlncResMgr->RecvMapAlncResMsg(ids, infos);
}

void StrongholdMgrMod::RecvRemoveMapAlncResMsg(std::span<const int64_t> ids) { _mapAlncResMgr->RecvRemoveMapAlncResMsg(ids); }
// The two overloads send a content back to the manager of its kind, chosen by the pointer's static
// type.
void StrongholdMgrMod::RemoveContent(MapCityContent* content) { MapCityMgr::Inst().RemoveContent(content); }
void StrongholdMgrMod::RemoveContent(MapAlncResContent* content) { _mapAlncResMgr->RemoveContent(content); }

}  // namespace SlgGame
