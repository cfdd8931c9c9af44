#pragma once
#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace SlgGame {

// Decides the frame rate and the scale at which scenes are drawn. It stands on the start-up object. The plain fields count
// from the next change of one of the properties on.
class APProvider : public host::Component {
  DESCRIBE(APProvider, host::Component)

 public:
  enum class E_FPS_MODE { HIGH, NORMAL, STANDBY };

  static APProvider* Instance();  // that woke last

  int DebugFPS = 0;
  float MinRenderScale = 0.5f, MaxRenderScale = 1;
  float UIModeRenderScale = 1.5f;
  float SmartRtScale = 0.8f;  // while the camera moves
  float StandbyRtScale = 1;   // while nobody plays
  int HighFps = 30, NormalFps = 30, StandbyFps = 20;
  Action<bool> OnPerfermanceNotify;  // for the hot-update half

  // Counts only without the smart rate, which takes that of the mode.
  int TargetFrameRate() const { return _targetFrameRate; }
  void TargetFrameRate(int rate) {
    _targetFrameRate = rate;
    resetFpsAndScale();
  }
  bool EnableSmartFps() const { return _enableSmartFps; }
  void EnableSmartFps(bool smart) {
    _enableSmartFps = smart;
    resetFpsAndScale();
  }
  E_FPS_MODE FpsMode() const { return _fpsMode; }
  void FpsMode(E_FPS_MODE mode) { Change(_fpsMode, mode); }
  // A screen covers the scene.
  bool UIMode() const { return _uiMode; }
  void UIMode(bool on) { Change(_uiMode, on); }
  float CustomModeScale() const { return customModeScale; }
  void CustomModeScale(float scale) { Change(customModeScale, scale); }
  // The tier's scale, which all others are a part of.
  float CurrentScale() const { return curMaxScale; }
  void CurrentScale(float scale);

  void StartMoveCamera() {
    _cameraMoving = true;
    resetFpsAndScale();
  }
  void StopMoveCamera() {
    _cameraMoving = false;
    resetFpsAndScale();
  }

  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;

 private:
  template <class T>
  void Change(T& field, T value) {
    if (std::exchange(field, value) != value) resetFpsAndScale();
  }
  void resetFpsAndScale();

  float curMaxScale = 1, customModeScale = 1;
  int _targetFrameRate = 30;
  E_FPS_MODE _fpsMode = E_FPS_MODE::NORMAL;
  bool _cameraMoving = false, _enableSmartFps = false, _uiMode = false;
};

}  // namespace SlgGame
