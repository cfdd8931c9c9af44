#pragma once
#include "host/base/Action.h"

namespace host {
enum class ScreenOrientation;
}

namespace SlgGame::Facade {

// What the player does with the screen, and what happens to it.
struct UI {
  static Action<int> OnMouseDown;                  // 0 left, 1 right, 2 middle
  static Action<float, float, int> OnPositionDown;  // where the left one was pressed
  static Action<int, int, host::ScreenOrientation> OnScrrenInfoChange;  // width and height in pixels
};

}  // namespace SlgGame::Facade
