#pragma once
// All that stands on the map by a table: cities, the alliances' resource points and plain models. It builds them for each map
// that loads, and is where others look them up.
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "worldmap/objects/MapComponent.h"

namespace SlgGame {

class ClientObjBase;
class ClientObjectMgr;
class MapAlncResContent;
class MapAlncResMgr;
class MapCity;
class MapCityContent;
class MapModelMgr;
class ObjectDataBase;
namespace Message {
class AllianceSimpleMsg;
}

class StrongholdMgrMod : public MapComponent {
 public:
  static StrongholdMgrMod& Inst();

  ClientObjBase* GetObject(int64_t id) const;  // cities and points
  MapCity* GetCityObject(int64_t id) const;
  MapCity* GetMapCity(int64_t id) const { return GetCityObject(id); }
  MapCity* FindObjectAreaByPosition(const host::Vec3& position) const;   // the nearest
  MapCity* FindMapCityAreaByPosition(const host::Vec3& position) const;  // in whose square it lies
  MapCity* FindCityBuildingByTabId(int32_t rowId) const;
  const std::vector<int64_t>& GetShowMapCity() const;
  MapModelMgr& ModelMgr() const { return *_MapModelMgr; }

  // Only cities have them.
  std::string GetStrongholdName(const ObjectDataBase* obj, std::string& langName) const;
  int32_t GetStrongholdLevel(const ObjectDataBase* obj) const;
  std::string GetStrongholdIcon(const ObjectDataBase* obj) const;

  // Who holds which points; the hot-update half passes on what the server says.
  void RecvMapAlncResMsg(std::span<const int64_t> ids, std::span<const Message::AllianceSimpleMsg* const> infos);
  void RecvRemoveMapAlncResMsg(std::span<const int64_t> ids);

  void RemoveContent(MapCityContent* content);
  void RemoveContent(MapAlncResContent* content);

  void Start() override;
  void Dispose() override;
  void Update() override;
  void OnEnterBigSceneFirst() override;
  void OnExitBigScene() override;
  void OnLodChanged(int lod) override;

 private:
  StrongholdMgrMod();
  ~StrongholdMgrMod() override;
  std::array<ClientObjectMgr*, 3> Managers() const;

  bool _isInitialized = false;
  std::unique_ptr<MapAlncResMgr> _mapAlncResMgr;
  std::unique_ptr<MapModelMgr> _MapModelMgr;
};

}  // namespace SlgGame
