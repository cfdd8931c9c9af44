#pragma once
// The world map on the screen: loads the land, gives the camera its limits, and starts the day.
#include <memory>

#include "engine/core/VlkModule.h"
#include "game/LoadProgress.h"
#include "host/base/Math.h"

namespace Velkin::BigSceneFx {
class BigSceneFx;
}

namespace SlgGame::Hotfix {

class MapMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static constexpr float Ground = 105;
  static MapMod& Inst();
  static Velkin::BigSceneFx::BigSceneFx& Engine();

  // The view begins at that place of the ground. False, with an error in the log, where the map can't be loaded.
  bool Load(host::Vec2 place);
  void Unload();
  bool IsLoaded() const { return bool(progress_); }
  bool Stands() const { return stands_; }
  float Progress() const { return progress_ ? progress_->CurrentProgress() : 0; }

  void Start() override;
  void Update() override;
  bool NeedUpdate() const override { return true; }
  void Dispose() override;

 private:
  void SetUpCamera(host::Vec2 place);
  void TimeOfDayChanged();
  void CastShadows();
  void HoldFlicks();
  void WaitForTrees();

  std::unique_ptr<LoadProgressGroup> progress_;
  double laidAt_ = 0, grownAt_ = 0;
  int shadersDone_ = 0;
  bool stands_ = false;
};

}  // namespace SlgGame::Hotfix
