#pragma once
#include <string>

#include "host/base/Action.h"

namespace SlgGame::Hotfix {

// Asks before something that a tap alone shouldn't do.
struct Question {
  static constexpr char ScreenName[] = "UI-Confirm.prefab";
  std::string title, text, yes;  // yes: on its button
  Func<void> agreed;

  void Ask() const;
};

}  // namespace SlgGame::Hotfix
