#pragma once
#include <span>
#include <string>
#include <string_view>

#include "host/base/Format.h"

namespace SlgGame::Facade {

// Texts in the player's language, for those who don't know the language module.
struct LangMain {
  static std::string Get(std::string_view key, std::span<const host::FormatArg> data = {});
  static bool IsSensitive(std::string_view content);
};

}  // namespace SlgGame::Facade
