/*
 * Asks for permissions in routines that run on SDKUtils, so that waiting for the player doesn't
 * block the game. One path walks a list, the other asks for a single permission and reports back.
 * Neither reports the player's answer.
 */
#include "platform/PermissionMgr.h"

#include "host/phone/Permissions.h"
#include "platform/SDKUtils.h"

namespace SlgGame {

using host::Permissions;
using host::Routine;

namespace {

std::string NameOf(PermissionMgr::UserAuthorization mode) {
  // Every value but Microphone is taken as the camera.
  return mode == PermissionMgr::UserAuthorization::Microphone ? "android.permission.RECORD_AUDIO" : "android.permission.CAMERA";
}

Routine Walk(Func<void> finishCall) {
  for (size_t i = 0; i < PermissionMgr::_permissionList.size(); ++i) {
    // Copied, and the size is read anew each round, because the list may change during the wait.
    const std::string permission = PermissionMgr::_permissionList[i];
    if (Permissions::Granted(permission)) continue;
    Permissions::Request(permission);
    co_await host::Seconds(0.2f);
  }
  if (finishCall) finishCall();
}

Routine Ask(PermissionMgr::UserAuthorization mode, Func<void, PermissionMgr::UserAuthorization, int> callback) {
  const std::string permission = NameOf(mode);
  Permissions::Request(permission);
  co_await host::Seconds(0.5f);
  // Asks a second time if the permission isn't there after half a second, and then waits for that
  // request to end.
  if (!Permissions::Granted(permission)) {
    Permissions::Request(permission);
    co_await host::Until([permission] { return !Permissions::Asking(permission); });
  }
  co_await host::Seconds(0.5f);
  if (callback) callback(mode, 1);
}

}  // namespace

std::vector<std::string> PermissionMgr::_permissionList;

void PermissionMgr::StartCheckPermission(Func<void> finishCall) {
  static host::RoutineHandle walk;
  auto& driver = ZarnThird::SDKUtils::Inst();
  // One walk at a time: a new start ends the earlier one, whose finishCall is then not called.
  driver.StopRoutine(walk);
  walk = driver.StartRoutine(Walk(std::move(finishCall)));
}

bool PermissionMgr::GetPermissionFlag(UserAuthorization mode) { return Permissions::Granted(NameOf(mode)); }

void PermissionMgr::CheckPermission(UserAuthorization mode, Func<void, UserAuthorization, int> callback) {
  if (!GetPermissionFlag(mode)) ZarnThird::SDKUtils::Inst().StartRoutine(Ask(mode, std::move(callback)));
  else if (callback) callback(mode, 0);
}

}  // namespace SlgGame
