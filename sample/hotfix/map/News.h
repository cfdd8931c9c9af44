#pragma once
// What the map's screen tells the player: the latest news for some seconds, or else what he is about; and short tips.
#include <string>

#include "localization/Lang.h"

namespace SlgGame::Hotfix {

struct News {
  template <class... Args>
  static void Say(std::string_view key, const Args&... args) {
    Tell(Lang::Get(key, args...));
  }
  static void Tell(std::string text);
  static void TakeBack(std::string_view text);  // where it still shows, but isn't so any more
  static void Tip(std::string text);
  // What the player has begun, by its key, in place of earlier news; none once it has ended.
  static void Task(const char* key);
  static bool HasTask();
  static void Clear();  // tells but the task, in the language of now

  static std::string_view Shown();
  static std::string_view ShownTip();
};

}  // namespace SlgGame::Hotfix
