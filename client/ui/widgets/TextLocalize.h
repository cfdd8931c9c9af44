#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "host/base/Action.h"

namespace VkGUI {

enum class FontUsage : int32_t { None, MainFont, TitleFont };

// Texts of the screens that are written as keys.
struct TextLocalize {
  // The text of a key in the player's language.
  static Func<std::string, std::string_view> GetLang;
};

}  // namespace VkGUI
