/*
 * Opening runs as a routine: it asks for the permission, waits for the answer, then plays a new
 * camera texture on the raw image. Meanwhile openingCamera_ turns further calls away, and
 * CloseCamera just leaves a note in closing_ for the routine to find. Start must have run before,
 * as it looks up the image.
 */
#include "ui/widgets/images/CameraTexture.h"

#include "engine/core/D.h"
#include "host/canvas/Image.h"
#include "host/objects/GameObject.h"
#include "host/phone/Permissions.h"
#include "host/video/WebCamTexture.h"

using host::Permissions;
using host::WebCamTexture;

REGISTER(CameraTexture);

namespace {

constexpr const char* Permission = "android.permission.CAMERA";
constexpr int FramesPerSecond = 12;

}  // namespace

void CameraTexture::Start() { img_ = GetComponent<host::RawImage>(); }

// The wait for the player's answer ends with the object.
void CameraTexture::OnDisable() {
  // Left set, openingCamera_ would block each later OpenCamera.
  if (!gameObject()->ActiveInHierarchy()) openingCamera_ = closing_ = false;
}

void CameraTexture::OnScreenShown(bool shown) {
  if (!camText_) return;
  if (shown) camText_->Play();
  else camText_->Stop();
}

void CameraTexture::OpenCamera(int camIdx, int width, int height) {
  if (!img_ || openingCamera_ || !gameObject()->ActiveInHierarchy()) return;
  DropCamera();
  openingCamera_ = true;
  StartRoutine(Open(camIdx, width, height));
}

host::Routine CameraTexture::Open(int camIdx, int width, int height) {
  if (!Permissions::Granted(Permission)) Permissions::Request(Permission);
  co_await host::Until([] { return !Permissions::Asking(Permission); });
  openingCamera_ = false;
  // Taken and cleared at once, so a close cancels this opening and not the next.
  const bool wasClosed = std::exchange(closing_, false);
  if (wasClosed || !Permissions::Granted(Permission) || !img_) co_return;
  const auto& devices = WebCamTexture::Devices();
  // A negative index becomes a huge one and ends here too.
  if (size_t(camIdx) >= devices.size()) co_return VlkGame::D::Error("[CameraTexture] {0}: there is no camera {1}", Name(), camIdx);
  camText_ = new WebCamTexture(devices[size_t(camIdx)].name, width, height, FramesPerSecond);
  camText_->Play();
  img_->Texture(camText_);
  OnCameraOpened();
}

void CameraTexture::CloseCamera() {
  if (openingCamera_) closing_ = true;
  else DropCamera();
}

void CameraTexture::DropCamera() {
  if (!camText_) return;
  // The image may show another texture by now, which stays.
  if (img_ && img_->Texture() == camText_) img_->Texture(nullptr);
  host::DestroyNow(camText_);
}
