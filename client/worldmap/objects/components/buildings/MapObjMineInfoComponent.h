#pragma once
#include <string>
#include <vector>

#include "messages/game/map_objects.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace TableMain {
struct TableArsenal_Gather;
struct TableMap_Resource;
struct TableModel_Map;
struct TableResource_Icon;
}  // namespace TableMain

// A place where marches gather: a resource of the map, or a point of the arsenal.
class MapObjMineInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  const TableMain::TableModel_Map* ModelMapCfg = nullptr;
  const TableMain::TableResource_Icon* ResourceIconCfg = nullptr;
  std::vector<Message::Held<Message::SimpleMarchInfo>> SimpleMarchInfoList;
  float GatherSpeed = 0;  // a second
  int32_t MarchSurplusLoad = 0, ExpireTime = 0;
  int64_t OwnerAllianceId = 0;  // of the land around it
  std::string OwnerAllianceNick;

  // One of the two ids is 0. False where a row is missing.
  bool SetResId(int32_t resId, int32_t confType);
  int32_t ResId() const { return _mineResId; }
  int32_t ConfTypeId() const { return _ConfTypeId; }
  const TableMain::TableMap_Resource* MapResTb() const { return _mapResTb; }
  const TableMain::TableArsenal_Gather* MapConfTb() const { return _mapConfTb; }

  int32_t RemainCount() const { return _mineRemainCount; }
  void RemainCount(int32_t count) { Store(_mineRemainCount, count, Bit::ResourceNum); }
  // What the march had gathered at that second of the server.
  int32_t CurrentCollectCount() const { return _currentCollectCount; }
  void CurrentCollectCount(int32_t count) { Store(_currentCollectCount, count, Bit::ResourceNum); }
  int32_t SyncCurrentServerTime() const { return _syncCurrentServerTime; }
  void SyncCurrentServerTime(int32_t time) { Store(_syncCurrentServerTime, time, Bit::ResourceNum); }
  int64_t MarchObjId() const { return _marchObjId; }
  void MarchObjId(int64_t id) { Store(_marchObjId, id, Bit::BuildMarchId); }

  void Clear() override;

 private:
  int32_t _mineResId = -1, _ConfTypeId = 0;
  const TableMain::TableMap_Resource* _mapResTb = nullptr;
  const TableMain::TableArsenal_Gather* _mapConfTb = nullptr;
  int32_t _mineRemainCount = 0, _currentCollectCount = 0, _syncCurrentServerTime = 0;
  int64_t _marchObjId = 0;
};

}  // namespace SlgGame
