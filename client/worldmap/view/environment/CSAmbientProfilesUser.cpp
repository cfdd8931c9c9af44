/*
 * Chooses the light and the camera for an ambient request, then passes it to AmbientTransition,
 * which reads them back from this component; so the choice has to come before the call. Permanent
 * requests and driven blends act on the defaults, temporary ones on what the caller brings, and
 * reverting puts the defaults back. Shadow settings go the other way: AmbientTransition sets them
 * here, and they pass on to GraphicsSettingMod.
 */
#include "worldmap/view/environment/CSAmbientProfilesUser.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "render/quality/GraphicsSettingMod.h"
#include "worldmap/view/environment/AmbientTransition.h"

namespace Velkin::BigSceneFx {

using SlgGame::GraphicsSettingMod;
using VlkGame::D;

REGISTER(CSAmbientProfilesUser);

void CSAmbientProfilesUser::Start() {
  // Until this has run there is no controller, and AmbientTransition leaves the height fog out. It
  // starts disabled and is enabled once an applied profile has a fog to show.
  ExpHeightFogCtrl = gameObject()->AddComponent<CSExpHeightFogProfilesUser>();
  ExpHeightFogCtrl->Enabled(false);
}

void CSAmbientProfilesUser::SetAmbient(AmbientProfiles* profiles, float duration, bool forceApply) {
  // Comes before SetLight, which falls back on this light. Without a profile none is made, and
  // AmbientTransition refuses the request.
  if (!DefaultLight) DefaultLight = CreateDefaultLight(profiles);
  SetCamera(nullptr);
  SetLight(nullptr);
  AmbientTransition::Inst().SetAmbient(this, profiles, duration, forceApply);
}

void CSAmbientProfilesUser::SetTempAmbient(AmbientProfiles* profiles, host::Light* curLight, host::Camera* curCamera) {
  // Needed even where the caller brings a light, since the profile also decides whether the sun is
  // on.
  if (!DefaultLight) DefaultLight = CreateDefaultLight(profiles);
  SetCamera(curCamera);
  SetLight(curLight);
  AmbientTransition::Inst().SetTempAmbient(this, profiles);
}

void CSAmbientProfilesUser::RevertToLastBigSceneAmbientProfiles() {
  if (AmbientTransition::Inst().CurrentProfile()) {
    SetCamera(nullptr);
    SetLight(nullptr);
  } else {
    // No permanent ambient was set, so a default that is still empty is no error here and isn't
    // logged.
    CurrentCamera = DefaultCamera;
    CurrentLight = DefaultLight;
  }
  AmbientTransition::Inst().ClearTempAmbient();
  Facade::Common::OnBigMapAmbientProfilesRevert();
}

void CSAmbientProfilesUser::BeginLerpAmbient(AmbientProfiles* dstProfile) {
  // No sun is made here. Without one from an earlier request, the blend leaves the sun's values
  // out.
  SetCamera(nullptr);
  SetLight(nullptr);
  AmbientTransition::Inst().BeginLerpAmbient(this, dstProfile);
}

void CSAmbientProfilesUser::LerpAmbient(float t) { AmbientTransition::Inst().LerpAmbient(t); }
void CSAmbientProfilesUser::EndLerpAmbient(bool dstAmbient) { AmbientTransition::Inst().EndLerpAmbient(dstAmbient); }
void CSAmbientProfilesUser::ApplyUnLerpableProfiles(bool dstAmbient) {
  AmbientTransition::Inst().ApplyUnTransableProfiles(dstAmbient);
}

void CSAmbientProfilesUser::SetCamera(host::Camera* camera) {
  CurrentCamera = camera ? camera : DefaultCamera.get();
  // Only logged, because AmbientTransition checks for a camera before it uses one.
  if (!CurrentCamera) D::Error("[CSAmbientProfilesUser] CurrentCamera is null!");
}

void CSAmbientProfilesUser::SetLight(host::Light* light) {
  CurrentLight = light ? light : DefaultLight.get();
  if (!CurrentLight) D::Error("[CSAmbientProfilesUser] CurrentLight is null!");
}

host::Light* CSAmbientProfilesUser::CreateDefaultLight(const AmbientProfiles* profiles) {
  constexpr unsigned kLitLayers = 0xCED7F1DF;
  if (!profiles) {
    D::Error("CreateDefaultLight: Null AmbientProfiles");
    return nullptr;
  }
  host::GameObject* object = host::GameObject::Find("default_light");
  if (!object) {
    object = host::GameObject::Create("default_light");
    // Later calls find the object by its name, so it has to outlive the scene it was made in.
    host::Scene::DontDestroyOnLoad(object);
  }
  auto* light = object->GetOrAddComponent<host::Light>();
  light->Kind(host::LightType::Directional);
  light->Enabled(true);
  light->CullingMask(kLitLayers);
  light->transform()->EulerAngles(profiles->DirLightRotation);
  light->Intensity(profiles->DirLightIntensity);
  light->Color(profiles->DirLightColor);
  light->Shadows(host::LightShadows::None);
  profiles->ApplyMixLightMode(*light);
  return light;
}

float CSAmbientProfilesUser::ShadowDepthBias() const { return GraphicsSettingMod::Inst().ShadowDepthBias(); }
void CSAmbientProfilesUser::ShadowDepthBias(float bias) { GraphicsSettingMod::Inst().ShadowDepthBias(bias); }
float CSAmbientProfilesUser::ShadowNormalBias() const { return GraphicsSettingMod::Inst().ShadowNormalBias(); }
void CSAmbientProfilesUser::ShadowNormalBias(float bias) { GraphicsSettingMod::Inst().ShadowNormalBias(bias); }
float CSAmbientProfilesUser::ShadowDistance() const { return GraphicsSettingMod::Inst().ShadowDistance(); }

void CSAmbientProfilesUser::ShadowDistance(float distance) {
  // 0 turns the dynamic distance on and leaves the fixed one alone; 80 turns it off and sets 80.
  GraphicsSettingMod::Inst().DynamicShadowDistance(distance <= 0);
  if (distance > 0) GraphicsSettingMod::Inst().ShadowDistance(distance);
}

}  // namespace Velkin::BigSceneFx
