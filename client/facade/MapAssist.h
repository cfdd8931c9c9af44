#pragma once
#include <cstdint>

#include "host/base/Action.h"

namespace SlgGame::Facade {

// The marks on the map: the player's own, and those of his alliance.
struct MapAssist {
  static Action<> OnAllBookMarkInit, OnBookMarkDeleteAll;
  static Action<int64_t> OnBookMarkChanged, OnBookMarkDelete;

  static Action<> OnAllAlncMarkInit, OnAlncMarkDeleteAll, OnAlncMarkUIDeleteAll;
  static Action<int64_t> OnAlncMarkChanged, OnAlncMarkDelete;
  static Action<> OnAlncMarkRedPointChanged;
};

struct BookMarkToggle {
  static Action<> DisableBookMark;
  static Action<bool> SwitchBookMarkToggle;
};

}  // namespace SlgGame::Facade
