#pragma once
#include <string>

#include "host/base/Action.h"
#include "localization/GameLanguage.h"

namespace VkGUI {
enum class FontUsage : int32_t;
}

namespace VlkGame::Facade {

struct UI {
  static Action<const std::string&> HideUI;  // by the name of its template

  // What the game tells its screens.
  struct Externals {
    // An empty name leaves the font as it is.
    static Func<std::string, VkGUI::FontUsage> GetFontByUsage, GetFontTextMeshByUsage;
    static Func<SlgGame::GameLanguage> GetCurrentLanguage;
    static Action<> OnLanguageChanged;
  };
};

}  // namespace VlkGame::Facade
