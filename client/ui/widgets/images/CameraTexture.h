#pragma once
#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace host {
class RawImage;
class WebCamTexture;
}  // namespace host

// Shows what a camera of the device sees on the raw image of its object, once the player allows it. It films nothing while
// its screen is closed.
class CameraTexture : public host::Component {
  DESCRIBE(CameraTexture, host::Component)

 public:
  Action<> OnCameraOpened;

  void OpenCamera(int camIdx, int width, int height);
  void CloseCamera();

 protected:
  void Start() override;
  void OnDisable() override;
  void OnScreenShown(bool shown) override;
  void OnDestroy() override { DropCamera(); }

 private:
  host::Routine Open(int camIdx, int width, int height);
  void DropCamera();

  Ref<host::RawImage> img_;
  Ref<host::WebCamTexture> camText_;
  bool openingCamera_ = false, closing_ = false;
};
