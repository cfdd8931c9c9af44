/*
 * Gives the three shared screen and pointer events their storage.
 */
#include "app/facade/UI.h"

namespace SlgGame::Facade {
Action<int> UI::OnMouseDown;
Action<float, float, int> UI::OnPositionDown;
Action<int, int, host::ScreenOrientation> UI::OnScrrenInfoChange;
}  // namespace SlgGame::Facade
