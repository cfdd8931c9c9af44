#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace host {
class Camera;
}

namespace SlgGame {

// Decides which camera is the main one, keeps the screens' camera above it, and gives it the tier's post effects. It fills
// Facade::Cam.
class CameraMgr : public VlkGame::VlkModule {
 public:
  using Camera = host::Camera;

  static CameraMgr& Inst();

  // The inner city stands upright: its ground lies in x and y. Facade::Game::EnterOrOutCity hears of a change just before.
  static bool IsInnerCityCamera() { return isInnerCityCamera; }
  static void IsInnerCityCamera(bool inner);
  static bool IsZoomCamera() { return isZoomCamera; }
  static void IsZoomCamera(bool zoom);
  static bool IsCardBattleCamera;

  bool IsShowLog = false;    // the strategy camera logs the moves and zooms that it is given
  float cameraClampFOV = 0;  // for the hot-update half

  Camera* CurrentMainCamera() const;
  Camera* OnGetMainCamera() const;  // that one, or else the one tagged so
  // The one that the world map bound last. It is never removed.
  Camera* DefaultSceneCamera() const;
  bool IsDefaultCamera(const Camera* camera) const { return camera && camera == DefaultSceneCamera(); }
  void OnGotDefaultCamera(Camera* camera);

  // The main one before it is switched off, and comes back when this is removed.
  void OnAddBaseCamera(Camera* camera);
  void OnRemoveBaseCamera(Camera* camera);
  // Of the main camera. The last overlay stays the last, unless that of the screens comes.
  void OnAddOverlayCamera(Camera* camera);
  void OnRemoveOverlayCamera(Camera* camera);

  // Whether the screens are drawn sharp by themselves, or as an overlay in the scene's render scale.
  bool UseUICameraIgnoreScale() const { return useUICameraIgnoreScale; }
  void UseUICameraIgnoreScale(bool ignore);
  bool EnablePostProcessing() const { return _enablePostProcessing; }
  void EnablePostProcessing(bool enable);
  void ApplyCameraQuality(Camera* camera);
  void OnQualityChanged();

  void Start() override;
  void Dispose() override;

 private:
  static bool isInnerCityCamera, isZoomCamera;

  void Listen(bool on);
  void SetMainCamera(Camera& camera);
  void SetBaseUICamera(bool setFlag, bool ignoreScale);

  std::vector<Ref<Camera>> _baseCameraList;
  Ref<Camera> _currentMainCamera, _defaultCamera;
  bool useUICameraIgnoreScale = false, _enablePostProcessing = true;
};

}  // namespace SlgGame
