#pragma once
#include "host/draw/Camera.h"
#include "worldmap/view/environment/CSExpHeightFog.h"

namespace Velkin::BigSceneFx {

// Knows which light and which camera an ambient acts on, and hands every request to AmbientTransition.
class CSAmbientProfilesUser : public host::Component {
  DESCRIBE_AS("CSAmbientProfilesUser", CSAmbientProfilesUser, host::Component)

 public:
  Ref<host::Light> DefaultLight;    // the sun; made by the first request, without shadows
  Ref<host::Camera> DefaultCamera;  // the map's
  Ref<host::Light> CurrentLight;
  Ref<host::Camera> CurrentCamera;
  Ref<CSExpHeightFogProfilesUser> ExpHeightFogCtrl;

  void SetAmbient(AmbientProfiles* profiles, float duration, bool forceApply);
  void SetTempAmbient(AmbientProfiles* profiles, host::Light* curLight, host::Camera* curCamera);
  void RevertToLastBigSceneAmbientProfiles();
  void BeginLerpAmbient(AmbientProfiles* dstProfile);
  void LerpAmbient(float t);
  void EndLerpAmbient(bool dstAmbient);
  void ApplyUnLerpableProfiles(bool dstAmbient);

  // None stands for the default one.
  void SetCamera(host::Camera* camera);
  void SetLight(host::Light* light);
  // There is one for the whole run: a later call sets it up anew.
  host::Light* CreateDefaultLight(const AmbientProfiles* profiles);

  float ShadowDepthBias() const;
  void ShadowDepthBias(float bias);
  float ShadowNormalBias() const;
  void ShadowNormalBias(float bias);
  float ShadowDistance() const;
  void ShadowDistance(float distance);  // 0 or less: it follows the view

 protected:
  void Start() override;
};

}  // namespace Velkin::BigSceneFx
