#pragma once
#include "host/base/Action.h"

namespace SlgGame::Facade {

// What fingers, or the mouse, do to the screen. Positions in pixels.
struct Touch {
  // One finger that didn't begin on a screen element; IgnoreUI: wherever it began. Ends also tell whether it moved.
  static Action<int, int> OnSingleTouchBegin, OnSingleTouchMoved;
  static Action<int, int, bool> OnSingleTouchEnd;
  static Action<int, int> OnSingleTouchBeginIgnoreUI, OnSingleTouchMovedIgnoreUI;
  static Action<int, int, bool> OnSingleTouchEndIgnoreUI;
  static Action<> OnSingleClicked;  // each begin, and each end that was a click
  static Action<int, int> OnSceneClicked;

  // Two fingers: their middle, then how far they were apart at first by how far before this step, and the step in pixels.
  static Action<int, int> OnTouchZoomBegin;
  static Action<int, int, float, float> OnTouchZoomed;
  static Action<int, int, float, float> OnScrollWheelZoomed;  // place, value of this turn of the wheel, step
  static Action<> OnTouchZoomEnd;
  static Action<float> OnTwoTouchRotate;                         // degrees
  static Action<float, float> OnTwoTouchMovingParallelVertical;  // how far each finger moved up

  static bool DisableMouseScrollEvent;
  static Action<bool> CloseTouchScreenEffect;
};

}  // namespace SlgGame::Facade
