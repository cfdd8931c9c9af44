#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapMarchBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool UnfoldBattle = false;  // its battle is shown as one, with armies of its own
  int64_t MarchLineObjId = 0;

  void Clear() override { UnfoldBattle = false, MarchLineObjId = 0; }
};

}  // namespace SlgGame
