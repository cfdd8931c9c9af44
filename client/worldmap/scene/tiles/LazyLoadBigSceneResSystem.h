#pragma once
#include <vector>

#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

class TileContent;

// Loads the water of all tiles while nothing else is loading, from the player's castle outwards. It passes over tiles that
// weren't seen or forced visible yet, and disables itself when it is through.
class LazyLoadBigSceneResSystem : public SystemBase {
 public:
  static int OneFrameLoadCount;  // of tiles
  static LazyLoadBigSceneResSystem& Inst();

  // Once for each map; nothing starts without a castle.
  void StartLazyLoad();
  bool IsWork() const { return !order_.empty(); }
  bool IsLoadOver() const { return loadIndex >= 1 && loadIndex == order_.size(); }
  // It can be started again.
  void QuiteGameClearData() {
    order_.clear();
    loadIndex = 0;
  }
  void InitData() {}

  void Update() override;
  void Dispose() override;
  void OnEnable() override;

 private:
  LazyLoadBigSceneResSystem() { _enable = false; }

  std::vector<TileContent*> order_;
  size_t loadIndex = 0;
};

}  // namespace Velkin::BigSceneFx
