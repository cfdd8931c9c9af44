/*
 * Short forms for getting texts, each passed to the one LangMainMod.
 */
#pragma once
#include "localization/LangMainMod.h"

namespace SlgGame {

// Texts by key in the player's language:  Lang::Get("march_time", minutes)
struct Lang {
  template <class... Args>
  static std::string Get(std::string_view key, const Args&... paras) {
    // The list of arguments is a temporary that lasts until the call returns, so it must not be
    // kept.
    return LangMainMod::Inst().Get(key, std::initializer_list<host::FormatArg>{host::FormatArg(paras)...});
  }
  static std::string Get(std::string_view key, std::span<const host::FormatArg> paras) {
    return LangMainMod::Inst().Get(key, paras);
  }
  static std::string GetTexture(std::string_view key) { return LangMainMod::Inst().GetTexture(key); }
};

}  // namespace SlgGame
