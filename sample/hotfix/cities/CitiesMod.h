#pragma once
// What the game adds to the famous cities: their overlays, the name of the land, who holds the resource points, the alliances'
// borders, a gate and a landmark.
#include <map>
#include <memory>

#include "engine/core/VlkModule.h"
#include "facade/Wiring.h"
#include "sample/hotfix/cities/AllianceLand.h"
#include "sample/hotfix/cities/Gate.h"

namespace SlgGame::Hotfix {

class CitiesMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static constexpr const char* ScreenName = "UI-Area.prefab";
  static CitiesMod& Inst();

  // After the map is loaded, and before it is unloaded.
  void Begin();
  void End();
  static int32_t AreaInView();  // the row of its city; 0 for none

  void Update() override;
  void Dispose() override { End(); }
  bool NeedUpdate() const override { return true; }

 private:
  void Wire(Wiring wire);
  void HolderChanged(int64_t, int64_t) { holdersChanged_ = true; }
  void HandOverPoints();

  bool playing_ = false, holdersChanged_ = false;
  std::unique_ptr<Gate> gate_;
  std::map<int64_t, std::unique_ptr<AllianceLand>> lands_;  // by the point in their middle
};

}  // namespace SlgGame::Hotfix
