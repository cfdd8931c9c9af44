/*
 * Holds what the client knows of one alliance building, filled by LoadData and emptied by Clear
 * for reuse. Each property is a pair of overloads: without an argument it reads, with one it
 * writes and may raise a bit in _dirty. The public fields are written directly and raise none, so
 * a reader that waits for bits sees them only when something else has changed.
 */
#pragma once
#include <vector>

#include "config/RowKinds.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class MapObjectAllianceBuilding;
// The fixed underlying type lets the enum be held by value below without its enumerators; the full
// definition must name the same type.
enum AllianceBuildingState : int32_t;
}  // namespace Message
namespace TableMain {
// Only pointers to these rows are kept here, so declarations are enough.
struct TableAlliance_Build;
struct TableAlliance_Build_Show;
struct TableModel_Map;
}  // namespace TableMain

// An alliance's flag, fortress or field. Its build state has a bit of its own; all other changes report ResourceNum.
class MapObjAllianceBuildingInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  void SetId(int64_t objId) { _objId = objId; }
  int32_t AllianceBuildingId() const { return _allianceBuildingId; }
  void AllianceBuildingId(int32_t id);  // brings the next four with it
  eAllianceBuildingType AllianceBuildingType = eAllianceBuildingType::Flag;
  // The rows are borrowed from the tables: Clear only drops the pointers. Each is null where its
  // table has no such row, so test before use.
  const TableMain::TableModel_Map* ModelMapConfig = nullptr;
  const TableMain::TableAlliance_Build* AllianceBuildingConfig = nullptr;
  const TableMain::TableAlliance_Build_Show* AllianceBuildShowConfig = nullptr;

  Message::AllianceBuildingState AlncBuildState() const { return _alncBuildState; }
  void AlncBuildState(Message::AllianceBuildingState state) { Store(_alncBuildState, state, Bit::StateChanged); }
  int32_t Durability() const { return _durability; }
  // Many setters share this bit, so a reader that finds it raised must refresh all that it shows
  // of them.
  void Durability(int32_t durability) { Store(_durability, durability, Bit::ResourceNum); }
  int32_t DurabilityMax() const { return _durabilityMax; }
  void DurabilityMax(int32_t durability) { Store(_durabilityMax, durability, Bit::ResourceNum); }
  int32_t RemainRes() const { return _remainRes; }
  void RemainRes(int32_t amount) { Store(_remainRes, amount, Bit::ResourceNum); }
  float Speed() const { return _speed; }  // of building or gathering
  void Speed(float speed);
  int32_t CollectingCount() const { return _collectingCount; }
  void CollectingCount(int32_t players) { Store(_collectingCount, players, Bit::ResourceNum); }
  float FireOrRecoverSpeed() const { return _fireOrRecoverSpeed; }
  void FireOrRecoverSpeed(float speed) { Store(_fireOrRecoverSpeed, speed, Bit::ResourceNum); }
  int32_t ObtainBuildingTime() const { return _obtainBuildingTime; }
  void ObtainBuildingTime(int32_t time) { Store(_obtainBuildingTime, time, Bit::ResourceNum); }
  int32_t NextOutFireTime() const { return _nextOutFireTime; }
  void NextOutFireTime(int32_t time) { Store(_nextOutFireTime, time, Bit::ResourceNum); }
  // These two report each write.
  bool IsBattle() const { return isBattle; }
  void IsBattle(bool battle) {
    isBattle = battle;
    _dirty |= Bit::ResourceNum;
  }
  bool IsFire() const { return isFire; }
  void IsFire(bool fire) {
    isFire = fire;
    _dirty |= Bit::ResourceNum;
  }

  int32_t LastCalcTime = 0;  // when the amounts were as told
  int32_t ExpiredTime = 0;
  int64_t MaxBuildTime = 0;
  bool IsMapCityKernel = false;
  // Player ids in the order of the record, one for each army, so a player with two armies stands
  // here twice.
  std::vector<int64_t> GarrisonPlayerList;
  // False as long as the player's own id is below 1.
  bool HasMyGarrison() const;

  void LoadData(const Message::MapObjectAllianceBuilding& record);
  void Clear() override;

 private:
  int64_t _objId = 0;
  // Zero in a fresh object but -1 after Clear, so an id of 0 counts as a change only after Clear.
  int32_t _allianceBuildingId = 0;
  // Starts as the zero value, since no enumerator can be named here.
  Message::AllianceBuildingState _alncBuildState{};
  int32_t _durability = 0, _durabilityMax = 0, _remainRes = 0, _collectingCount = 0, _obtainBuildingTime = 0, _nextOutFireTime = 0;
  float _speed = 0, _fireOrRecoverSpeed = 0;
  // These differ from their accessors only in the case of the first letter: isFire is the field,
  // IsFire the method.
  bool isBattle = false, isFire = false;
};

}  // namespace SlgGame
