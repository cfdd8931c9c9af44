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
  float LastInputTime() const { return float(_lastInputTime); }

  // Whether something on the screen is under the mouse or a finger; under this finger; under any finger.
  bool IsTouchedUI(bool exclude3DUI = true) const;  // widgets over the map count either way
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

  // A drag with two fingers is told from so many samples, each so many pixels from the one before.
  int ANALYSIS_DATA_COUNT() const { return _ANALYSIS_DATA_COUNT ? _ANALYSIS_DATA_COUNT : 5; }
  void ANALYSIS_DATA_COUNT(int samples) { _ANALYSIS_DATA_COUNT = samples; }
  static constexpr float POINT_DIST_THRESHOLD = 5;
  // Seconds without a touch until the game draws less often.
  int TimesOfEnterNormalMode = 1, TimesOfEnterStandbyMode = 60;
  enum class SaveMode { HIGH, NORMAL, STANDBY };
  SaveMode CurrentSaveMode() const { return _saveMode; }

  void OnAppFocusLost();
  void OnMouseScrollEvent(int x, int y, float scroll);
  // Fingers of the last three updates.
  void RecordInputCount(int count) { _inputCountPre = {count, _inputCountPre[0], _inputCountPre[1]}; }
  bool IsAllInputCountIsZero() const { return _inputCountPre == std::array<int, 3>{}; }

  void Start() override;
  void Update() override;
  void FixedUpdate() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  InputMod();

  void OneTouch();
  void TwoTouches();
  void BeginSingle(Vec2 at);
  void MoveSingle(Vec2 at);
  void EndSingle(Vec2 at, bool toMulti);
  void ResetTwoTouches();
  void CheckClickRange(Vec2 from, Vec2 to);
  void CheckRotate(Vec2 p0, Vec2 p1);
  bool CheckParallelVertical(Vec2 p0, Vec2 p1);
  void CheckSaveMode();
  void EnterSaveMode(SaveMode mode);

  InputDataAgent _inputAgent;
  std::array<int, 3> _inputCountPre{};
  bool hasInput = false;

  bool _isSingleTouching = false, _isMoving = false, _isMovingOutofClickRange = false, _touchFromUI = false;
  glm::ivec2 _lastTouchPos{0};
  Vec2 _lastFixedPos{0};  // where it was in the last fixed step

  bool _isTwoTouchZooming = false, _isTwoTouchMovingParallelVertical = false;
  float _firstTwoTouchDist = 0, _lastTwoTouchDist = 0;
  std::array<Vec2, 2> _twoTouchBeignPos{}, _twoTouchLastPos{};
  std::vector<std::array<Vec2, 2>> _twoTouchPosCache;
  int _ANALYSIS_DATA_COUNT = 0;

  int _pixelDragThreshold = 10, _mapPixelDragThreshold = 10;
  double _lastMouseScrollEventTime = 0;
  float _mouseScrollWheelValue = 1;
  SaveMode _saveMode = SaveMode::NORMAL;
  double _lastInputTime = 0;
};

}  // namespace SlgGame
