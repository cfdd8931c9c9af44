#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "host/base/Action.h"

namespace host {
enum class ScreenOrientation;
}

namespace SlgGame::Facade {

// What the player does with the screen, and what happens to it.
struct UI {
  static Action<int> OnMouseDown;                                       // 0 left, 1 right, 2 middle
  static Action<float, float, int> OnPositionDown;                      // where the left one was pressed
  static Action<int, int, host::ScreenOrientation> OnScrrenInfoChange;  // width and height in pixels

  // How far screens keep from the edges, beside what the device asks for.
  static Func<int32_t> GetOffsetLeft, GetOffsetRight, GetOffsetTop, GetOffsetDown;
  static Action<int32_t, int32_t> OnOffsetChange;   // left, right
  static Action<int32_t, int32_t> OnOffsetChangeY;  // down, top

  static Action<const std::string&> ShowTips, OnUIEffect;
  static Func<std::string, const std::string&> OnGetChatText;
  static Action<> OnChangeLangaue, TryCloseBlur;
  static Action<int32_t> AutoSelectFogGroupByUnLock;

  // Who holds a city that isn't open yet.
  struct CityHolder {
    int64_t allianceId = 0;
    std::string nick;
  };
  static Func<std::optional<CityHolder>, int64_t> GetOccupyMapCityStyleData;
  static Action<> ChangeMyAllianceRefreshCityData;  // the player has another alliance
};

}  // namespace SlgGame::Facade
