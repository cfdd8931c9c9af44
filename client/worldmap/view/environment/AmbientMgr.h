#pragma once
// Chooses the light in force, in one of three ways: for good, with a timed transition; for a while, over the permanent one, until
// it is reverted; or by a blend that the caller drives.
#include <memory>
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "worldmap/view/environment/CSAmbientProfilesUser.h"

namespace SlgGame {
class GameObjectRes;
}

namespace Velkin::BigSceneFx {

class AmbientMgr : public VlkGame::VlkModule {
 public:
  static AmbientMgr& Inst();

  // The game's own notes.
  bool EnableTileAmbientProfile = false;
  float TileAmbientTransitionTime = 0.5f;
  std::string CurrentAmbientProfileName;

  CSAmbientProfilesUser* AmbinetUser() const { return _ambientUser; }
  AmbientProfiles* CurrentProfile() const;  // the permanent one, or what it is on its way to
  host::Camera* SceneCamera() const;

  void SetAmbient(AmbientProfiles* profile, float transferDuration, bool forceApply);
  void SetTimeOfDayProfiles(AmbientProfiles* profile, float transferDuration, bool forceApply);

  // At once, whatever the duration. Without light or camera: those of the map.
  void SetTempAmbient(const std::string& name, host::Light* curLight, host::Camera* curCam, float transferDuration);
  void SetTempAmbient(AmbientProfiles* profile, host::Light* curLight, host::Camera* curCam);
  void RevertToLastBigSceneAmbientProfiles();

  void BeginLerpAmbient(AmbientProfiles* dstProfile);
  void LerpAmbient(float t);
  // True stands for the blend's destination, false for its source.
  void ApplyUnLerpableProfiles(bool dstAmbient);
  void EndLerpAmbient(bool dstAmbient);

  // Templates that hang on the map's camera, such as rain.
  void BindCameraEffect(const std::string& name);
  void SetCameraEffect(const std::string& name, bool active);
  void UnbindCameraEffect(const std::string& name);

  void Start() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }
  void Clear();
  using VlkModule::Clear;

 private:
  AmbientMgr();
  ~AmbientMgr() override;
  void Initialize();
  void OnCameraBind(host::Camera* camera);
  bool HasUser(const char* operation) const;
  bool HasUser(const char* operation, const AmbientProfiles* profile) const;

  Ref<CSAmbientProfilesUser> _ambientUser;
  std::unordered_map<std::string, Ref<AmbientProfiles>> _ambientProfilesMap;
  std::unordered_map<std::string, std::unique_ptr<SlgGame::GameObjectRes>> _cameraEffect;
};

}  // namespace Velkin::BigSceneFx
