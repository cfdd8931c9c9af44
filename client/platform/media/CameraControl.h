#pragma once
// The screen that shows what a camera sees, takes a photo of it and lets the player keep it or try again. The photo's
// texture is the caller's to destroy, but for one that the player tries again (OnCancel).
#include "host/canvas/Image.h"
#include "host/objects/GameObject.h"
#include "host/video/WebCamTexture.h"

namespace ZarnThird {

class CameraControl : public host::Component {
  DESCRIBE_AS("ZarnThird.CameraControl", CameraControl, host::Component)

 public:
  using Saved = Func<void, host::Texture*>;

  Ref<host::RawImage> webCamImg, showImg;  // the live picture fills the screen from its lower left
  Ref<host::GameObject> posSign, takeGroup, useGroup;
  int32_t maxMb = 4;

  host::WebCamDevice curDevice;
  Ref<host::WebCamTexture> webCamTex;
  Ref<host::Texture> nowTex;  // the photo
  int32_t curIdx = 0;
  bool canTakePic = false, isFront = false, isMirrored = false;
  std::string webCamFilePath;

  void OnShow();
  void OnHide();
  void OnTransCamera();
  void OnTakePhoto();
  void OnCancel();
  void OnSure() {}  // the photo is at webCamFilePath already
  void Reset();

  void Save(host::Texture* t2d, const Saved& callback);
  // The camera's own picture, into the media folder.
  void SaveCameraImage(host::WebCamTexture* webTex, const std::string& fileName, int maxMB, const Saved& callback);

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDestroy() override {
    host::Destroy(webCamTex);
    host::Destroy(nowTex);
  }

 private:
  void StartCamera();
  host::Routine OpenCamera();
  host::Routine TakePhoto();
  void ShowPhoto(host::Texture* stored);

  host::RoutineHandle opening_;
  bool hidden_ = false;
};

}  // namespace ZarnThird
