#pragma once
#include <string>

namespace host {

// What the player lets the game use, by the phone's names for it. Main thread only.
class Permissions {
 public:
  static bool Granted(const std::string& name);
  // Asks the player, once at a time. The answer comes when it comes.
  static void Request(const std::string& name);
  static bool Asking(const std::string& name);
};

}  // namespace host
