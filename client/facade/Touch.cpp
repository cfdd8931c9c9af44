/*
 * Defines the slots that spread finger and mouse input through the game. The plain and the
 * IgnoreUI slots have the same signatures, so a listener picks its behaviour only by the slot it
 * subscribes to.
 */
#include "facade/Touch.h"

namespace SlgGame::Facade {

Action<int, int> Touch::OnSingleTouchBegin, Touch::OnSingleTouchMoved;
Action<int, int, bool> Touch::OnSingleTouchEnd;
Action<int, int> Touch::OnSingleTouchBeginIgnoreUI, Touch::OnSingleTouchMovedIgnoreUI;
Action<int, int, bool> Touch::OnSingleTouchEndIgnoreUI;
Action<> Touch::OnSingleClicked;
Action<int, int> Touch::OnSceneClicked;
Action<int, int> Touch::OnTouchZoomBegin;
Action<int, int, float, float> Touch::OnTouchZoomed;
Action<int, int, float, float> Touch::OnScrollWheelZoomed;
Action<> Touch::OnTouchZoomEnd;
Action<float> Touch::OnTwoTouchRotate;
Action<float, float> Touch::OnTwoTouchMovingParallelVertical;
// Starts at false, as static storage is zeroed.
bool Touch::DisableMouseScrollEvent;
Action<bool> Touch::CloseTouchScreenEffect;

}  // namespace SlgGame::Facade
