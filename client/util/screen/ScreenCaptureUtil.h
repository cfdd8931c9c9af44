#pragma once
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class Camera;
struct Picture;
}  // namespace host

namespace Utils {

// A capture that somebody asks for.
struct CaptureParama {
  host::Ref<host::Camera> cam;
  host::Rect rect;
  Func<void, const host::Picture&> action;
};

class ScreenCaptureUtil {
 public:
  // What the camera sees, in a picture as large as the rectangle.
  static void CaptureScreenshot(host::Camera* camera, const host::Rect& rect, const Func<void, const host::Picture&>& callback);
  // The whole screen, `superSize` times as large, as PNG. A failure is logged.
  static void CaptureScreenshot(const std::string& fileName, int superSize = 1);
};

}  // namespace Utils
