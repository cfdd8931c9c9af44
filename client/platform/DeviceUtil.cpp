/*
 * Tells the phone platforms apart and packs the OpenGL ES version into one integer.
 */
#include "platform/DeviceUtil.h"

#include <cstdio>

#include "host/device/Device.h"

namespace SlgGame {

bool DeviceUtil::IsIOS() { return host::Device::Current().platform == host::Platform::IPhone; }
bool DeviceUtil::IsAndroid() { return host::Device::Current().platform == host::Platform::Android; }

int DeviceUtil::GetGlesVersion() {
  int major = 0, minor = 0;
  int read = std::sscanf(host::Device::Current().graphicsVersion.c_str(), "OpenGL ES %d.%d", &major, &minor);
  // Both numbers must have been read; text after them is ignored.
  return read == 2 ? major << 16 | minor : -1;
}

}  // namespace SlgGame
