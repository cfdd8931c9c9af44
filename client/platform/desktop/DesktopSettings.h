#pragma once
#include <string>

// Of the deployment: GameConfig::ReadSettings fills them by these names.
struct DesktopSettings {
  static std::string PCSDK_PAGE_HOST;    // where the publisher's pages are: "https://HOST"
  static std::string PCSDK_UCENTER_URL;  // its user centre, the same way
  static std::string WINDOW_TITLE;       // what the window opens with
  static std::string WINDOW_CAPTION;     // the game's name for players
};
