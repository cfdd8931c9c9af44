#pragma once
// Components that hold a value or two, and report nothing.
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapMineComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  int32_t MineTime = 0;
  int32_t MineType() const { return 0; }  // mines have none
  void MineType(int32_t) {}
  void Clear() override {}
};

class MapObjBarbarianCampInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  int32_t TabId = 0;
  void LoadData() {}
  void Clear() override {}
};

// The troops that a fortress has of its own.
class MapObjDurabilityNpcComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  int32_t AliveNum = 0, TotalNum = 0;
  void Clear() override { AliveNum = TotalNum = 0; }
};

}  // namespace SlgGame
