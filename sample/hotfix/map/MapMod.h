#pragma once
// The world map on the screen: loads the land, gives the camera its limits and the player's fingers, and starts the day.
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

  // A finger that somebody takes when it comes down doesn't move the camera; he hears where it goes, and whether it lets go.
  Func<bool, int, int> TakesFinger;
  Action<int, int, bool> FingerMoved;
  Action<> FingerLost;    // to a pinch, to the phone or to the back key: what it was about is off
  bool TakeFingerBack();  // it drags the map from here on
  // Asked when one drags the map: whether the camera was following something until now.
  Func<bool> StopsFollowing;
  void WireWheel(bool on);  // to the camera; the map does so itself

  void Start() override;
  void Update() override;
  bool NeedUpdate() const override { return true; }
  void Dispose() override;

 private:
  void SetUpCamera(host::Vec2 place);
  void WireTouches(bool on);
  void FingerDown(int x, int y);
  void FingerMoves(int x, int y);
  void FingerUp(int x, int y, bool moved);
  void FingerGone(int x, int y, bool moved);
  void Pinched(int x, int y, float share, float step);
  void Turned(float angle);
  void Wheeled(int x, int y, float value, float notches);
  void ZoomBegins(int x, int y);
  void TimeOfDayChanged();
  void CastShadows();
  void WaitForTrees();

  std::unique_ptr<LoadProgressGroup> progress_;
  double laidAt_ = 0, grownAt_ = 0;
  int shadersDone_ = 0;
  bool stands_ = false, fingerTaken_ = false;
};

}  // namespace SlgGame::Hotfix
