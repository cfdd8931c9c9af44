/*
 * Defines the slots for presses, screen size, edge offsets and short texts, through which screens
 * and the game reach each other.
 */
#include "facade/UI.h"

namespace SlgGame::Facade {

Action<int> UI::OnMouseDown;
Action<float, float, int> UI::OnPositionDown;
Action<int, int, host::ScreenOrientation> UI::OnScrrenInfoChange;
Func<int32_t> UI::GetOffsetLeft, UI::GetOffsetRight, UI::GetOffsetTop, UI::GetOffsetDown;
Action<int32_t, int32_t> UI::OnOffsetChange;
// Down comes before top, though the getters name top first; swapped values would still compile.
Action<int32_t, int32_t> UI::OnOffsetChangeY;
Action<const std::string&> UI::ShowTips, UI::OnUIEffect;
Func<std::string, const std::string&> UI::OnGetChatText;
Action<> UI::OnChangeLangaue, UI::TryCloseBlur;
Action<int32_t> UI::AutoSelectFogGroupByUnLock;
Func<std::optional<UI::CityHolder>, int64_t> UI::GetOccupyMapCityStyleData;
Action<> UI::ChangeMyAllianceRefreshCityData;

}  // namespace SlgGame::Facade
