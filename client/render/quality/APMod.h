#pragma once
#include "engine/core/VlkModule.h"

namespace SlgGame {

// While the player moves the map's camera, trades sharpness for frames (see APProvider).
class APMod : public VlkGame::VlkModule {
 public:
  void Start() override;
  void LateUpdate() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  template <class... Args>
  void OnGesture(Args...) {
    _startMoveFlag = true;
  }
  void Listen(bool on);
  void StartMove();
  void StopMove();

  double _stopMovingTime = 0;
  bool _moving = false, _startMoveFlag = false;
};

}  // namespace SlgGame
