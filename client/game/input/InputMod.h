#pragma once
// Turns touches into what the player means: taps, drags, zooming, turning and tilting with two fingers, the wheel; raised
// in SlgGame::Facade::Touch. Lets the device rest while nobody touches it. Main thread only.
#include <array>
#include <vector>

#include "engine/core/VlkModule.h"
#include "game/input/InputDataAgent.h"
#include "host/base/Math.h"

namespace SlgGame {

class InputMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  using Vec2 = host::Vec2;
  static InputMod& Inst();

  int TouchCount() const { return _inputAgent.touchCount(); }
  bool TouchFromUI() const { return _touchFromUI; }  // where the finger that is down began
  void TouchFromUI(bool from) { _touchFromUI = from; }
  float LastInputTime() const { return _lastInputTime; }

  // Whether something on the screen is under the mouse or a finger; under this finger; under any finger.
  bool IsTouchedUI() const;
  static bool IsTouchedUI(int fingerId);
  static bool IsPointerOverUIObjectTouch();
  static bool IsTouched3DUI();  // a widget over the map was touched last

  // How far a finger may slip and still click: on screens, and from one frame to the next on the map.
  int PixelDragThreshold() const { return _pixelDragThreshold; }
  void PixelDragThreshold(int pixels);
  int MapPixelDragThreshold() const { return _mapPixelDragThreshold; }
  void MapPixelDragThreshold(int pixels);

  bool EnableTwoTouchRotate = false, EnableTwoTouchPitch = true;
  float TouchRotateCondition_MaxmumOffsetX = 60, TouchRotateCondition_MinmumAngle = 30;

  // Seconds without a touch until the game draws less often.
  int TimesOfEnterNormalMode = 1, TimesOfEnterStandbyMode = 60;
  enum class SaveMode { HIGH, NORMAL, STANDBY };
  SaveMode CurrentSaveMode() const { return _saveMode; }

  void Start() override;
  void Update() override;
  void FixedUpdate() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  InputMod();
  void OnAppFocusLost();
  void OnMouseScrollEvent(int x, int y, float scroll);

  void OneTouch();
  void TwoTouches();
  void BeginSingle(Vec2 at);
  void MoveSingle(Vec2 at);
  void EndSingle(Vec2 at, bool toMulti);
  void ResetTwoTouches();
  void CheckClickRange(Vec2 at);
  void CheckRotate(Vec2 p0, Vec2 p1);
  bool CheckParallelVertical(Vec2 p0, Vec2 p1);
  void CheckSaveMode();
  void EnterSaveMode(SaveMode mode);

  InputDataAgent _inputAgent;
  std::array<int, 3> _inputCountPre{};
  bool hasInput = false;

  bool _isSingleTouching = false, _isMoving = false, _isMovingOutofClickRange = false, _touchFromUI = false;
  glm::ivec2 _lastTouchPos{0};

  bool _isTwoTouchZooming = false, _isTwoTouchMovingParallelVertical = false;
  float _firstTwoTouchDist = 0, _lastTwoTouchDist = 0;
  std::array<Vec2, 2> _twoTouchBeignPos{}, _twoTouchLastPos{};
  std::vector<std::array<Vec2, 2>> _twoTouchPosCache;

  int _pixelDragThreshold = 10, _mapPixelDragThreshold = 10;
  float _lastMouseScrollEventTime = 0, _mouseScrollWheelValue = 1;
  SaveMode _saveMode = SaveMode::NORMAL;
  float _lastInputTime = 0;
};

}  // namespace SlgGame
