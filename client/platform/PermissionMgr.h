#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

// Asks the player for what the game wants to use. Main thread only.
class PermissionMgr {
 public:
  enum class UserAuthorization : int32_t { WebCam = 1, Microphone = 2 };

  // Asks for each of the list once, in order, and goes on whatever the answer is. Without a list that is at once.
  static void StartCheckPermission(Func<void> finishCall);
  static std::vector<std::string> _permissionList;

  static bool GetPermissionFlag(UserAuthorization mode);
  // Calls back with 0 where it was granted already, at once; otherwise with 1 once the player was asked. Whether it is
  // granted now, GetPermissionFlag tells.
  static void CheckPermission(UserAuthorization mode, Func<void, UserAuthorization, int> callback);
};

}  // namespace SlgGame
