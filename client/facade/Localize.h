#pragma once
#include <string>
#include <string_view>

#include "host/base/Action.h"

namespace SlgGame::Facade {

// What follows the player's language. A change raises the first four, in this order.
struct Localize {
  static Action<> OnPreLangChanged, OnRefreshTextMeshFont, OnRefreshLangString, OnLangChanged;
  static Action<> OnLangInited;
  // Texts of the hot-update half that go before those of the language tables.
  static Func<std::string, std::string_view> GetHotfixStringPatch;
};

}  // namespace SlgGame::Facade
