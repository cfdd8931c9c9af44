/*
 * Renders one camera into a picture for a callback, or saves the whole screen to a file. Both are
 * done when the call returns.
 */
#include "util/screen/ScreenCaptureUtil.h"

#include "host/base/Log.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"

using namespace host;

namespace Utils {

void ScreenCaptureUtil::CaptureScreenshot(Camera* camera, const Rect& rect, const Func<void, const Picture&>& callback) {
  RenderTexture* before = camera->TargetTexture();
  RenderTexture* target = RenderTexture::Temporary(int(rect.width), int(rect.height));
  camera->TargetTexture(target);
  camera->Render();
  // The camera gets its own target back before anything else happens, so that its next picture
  // goes where it did before.
  camera->TargetTexture(before);
  // Read before the release, after which the temporary target may serve somebody else.
  Picture picture = target->Read();
  RenderTexture::Release(target);
  // Whatever alpha the drawing left would make parts of the picture transparent.
  for (Color32& pixel : picture.pixels) pixel.a = 255;
  // The picture is a local: a callback that wants to keep it has to copy it.
  if (callback) callback(picture);
}

void ScreenCaptureUtil::CaptureScreenshot(const std::string& fileName, int superSize) {
  if (!Graphics::Capture(superSize).SavePng(fileName))
    Console::Write(LogType::Error, "[ScreenCaptureUtil] can't write " + fileName);
}

}  // namespace Utils
