#pragma once
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

class MapMarchBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t MarchLineObjId = 0;

  // Its battle is shown as one, with armies of its own. Whether the march itself is seen goes by this as well as by its state.
  bool UnfoldBattle() const { return unfoldBattle_; }
  void UnfoldBattle(bool unfold) { Store(unfoldBattle_, unfold, Bit::StateChanged); }

  void Clear() override {
    unfoldBattle_ = false;
    MarchLineObjId = 0;
    _dirty = 0;
  }

 private:
  bool unfoldBattle_ = false;
};

}  // namespace SlgGame
