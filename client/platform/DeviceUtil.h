#pragma once

namespace SlgGame {

struct DeviceUtil {
  static bool IsIOS();
  static bool IsAndroid();
  // 0x30002 for OpenGL ES 3.2; -1 for unknown.
  static int GetGlesVersion();
};

}  // namespace SlgGame
