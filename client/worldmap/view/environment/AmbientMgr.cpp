/*
 * Passes requests for the map's light on to a CSAmbientProfilesUser component on an object of its
 * own, and hangs named effects on the map's camera. Start creates that object and listens for
 * camera binds; Dispose undoes both. The light calls go through HasUser first, so without the
 * component they log an error and do nothing. Profiles asked for by name are loaded on demand and
 * kept in a map; effects are kept by name too, and are built again once their parent is gone.
 */
#include "worldmap/view/environment/AmbientMgr.h"

#include "engine/core/D.h"
#include "facade/Assets.h"
#include "host/objects/Scene.h"
#include "resources/TheResources.h"
#include "resources/handles/GameObjectRes.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/environment/AmbientTransition.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;

AmbientMgr::AmbientMgr() = default;
AmbientMgr::~AmbientMgr() = default;

AmbientMgr& AmbientMgr::Inst() {
  // Made at the first call and never deleted, so its destructor doesn't run at exit.
  static auto* inst = new AmbientMgr;
  return *inst;
}

void AmbientMgr::Start() {
  Initialize();
  Facade::Camera::OnCameraBind += {this, &AmbientMgr::OnCameraBind};
}

void AmbientMgr::Initialize() {
  if (_ambientUser) return;
  host::GameObject* object = host::GameObject::Create("AmbientMgr");
  host::Scene::DontDestroyOnLoad(object);
  _ambientUser = object->AddComponent<CSAmbientProfilesUser>();

  auto* resources = Resources::TheResources();
  if (!resources) return D::Error("[AmbientMgr.Initialize] resMgr is null!!");
  const std::string name = "GlobalAmbientProfiles.asset";
  // On failure Inst keeps its former value, and the component made above stays in use.
  if (auto* loaded = resources->HasAsset(name) ? resources->GetAssetSync<GlobalAmbientProfiles>(name) : nullptr)
    GlobalAmbientProfiles::Inst = loaded;
  else D::Error("[AmbientMgr.Initialize] Load {0} failed", name);
}

void AmbientMgr::Clear() {
  if (_ambientUser) host::DestroyNow(_ambientUser->gameObject());
}

void AmbientMgr::Dispose() {
  Clear();
  _cameraEffect.clear();  // with what they are made of, before a restart brings other content
  EnableTileAmbientProfile = false;
  CurrentAmbientProfileName.clear();
  Facade::Camera::OnCameraBind -= {this, &AmbientMgr::OnCameraBind};
}

void AmbientMgr::OnCameraBind(host::Camera* camera) {
  if (_ambientUser) _ambientUser->DefaultCamera = camera;
}

// Read from the transition, not from the component, so it needs no HasUser check.
AmbientProfiles* AmbientMgr::CurrentProfile() const { return AmbientTransition::Inst().CurrentProfile(); }

host::Camera* AmbientMgr::SceneCamera() const {
  SlgCamera* camera = ActiveSlgCamera();
  return camera ? camera->Camera() : nullptr;
}

bool AmbientMgr::HasUser(const char* operation) const {
  if (!_ambientUser) D::Error("[AmbientMgr.{0}] _ambientUser is null", operation);
  return bool(_ambientUser);
}

// Either check logs its own error, so callers just skip the call on false. Without the component
// the profile isn't looked at.
bool AmbientMgr::HasUser(const char* operation, const AmbientProfiles* profile) const {
  if (!HasUser(operation)) return false;
  if (!profile) D::Error("[AmbientMgr.{0}] profile is null", operation);
  return profile != nullptr;
}

void AmbientMgr::SetAmbient(AmbientProfiles* profile, float transferDuration, bool forceApply) {
  if (HasUser("SetAmbient", profile)) _ambientUser->SetAmbient(profile, transferDuration, forceApply);
}

// Makes the same call as SetAmbient; only the name in the log differs.
void AmbientMgr::SetTimeOfDayProfiles(AmbientProfiles* profile, float transferDuration, bool forceApply) {
  if (HasUser("SetTimeOfDayProfiles", profile)) _ambientUser->SetAmbient(profile, transferDuration, forceApply);
}

void AmbientMgr::SetTempAmbient(const std::string& name, host::Light* curLight, host::Camera* curCam, float) {
  using SlgGame::Facade::Assets;
  if (!HasUser("SetTempAmbient")) return;
  if (name.empty()) return D::Error("[AmbientMgr.SetTempAmbient] name is null");
  // A new name gets an empty entry here. It stays empty when the load fails, so the next call
  // tries again.
  Ref<AmbientProfiles>& profile = _ambientProfilesMap[name];
  if (!profile) {
    // HasAsset may be unset, and then the load is tried without asking first.
    bool known = Assets::GetAssetSync && (!Assets::HasAsset || Assets::HasAsset(name));
    host::Object* asset = known ? Assets::GetAssetSync(name) : nullptr;
    if (!asset) return D::Error("GetAssetSync " + name + " failed!");
    profile = dynamic_cast<AmbientProfiles*>(asset);
    if (!profile) {
      // The asset did load but is of another class, so it is given back; the entry is null by now.
      Assets::ReleaseAsset(name);
      return D::Error("Cast " + name + " to AmbientProfiles failed!");
    }
  }
  SetTempAmbient(profile, curLight, curCam);
}

void AmbientMgr::SetTempAmbient(AmbientProfiles* profile, host::Light* curLight, host::Camera* curCam) {
  if (HasUser("SetTempAmbient", profile)) _ambientUser->SetTempAmbient(profile, curLight, curCam);
}

void AmbientMgr::RevertToLastBigSceneAmbientProfiles() {
  if (HasUser("RevertToLastBigSceneAmbientProfiles")) _ambientUser->RevertToLastBigSceneAmbientProfiles();
}

// The caller opens a blend here, drives it with LerpAmbient and closes it with EndLerpAmbient.
// Nothing in this class checks that order.
void AmbientMgr::BeginLerpAmbient(AmbientProfiles* dstProfile) {
  if (HasUser("BeginLerpAmbient", dstProfile)) _ambientUser->BeginLerpAmbient(dstProfile);
}

void AmbientMgr::LerpAmbient(float t) {
  if (HasUser("LerpAmbient")) _ambientUser->LerpAmbient(t);
}

void AmbientMgr::ApplyUnLerpableProfiles(bool dstAmbient) {
  if (HasUser("ApplyUnLerpableProfiles")) _ambientUser->ApplyUnLerpableProfiles(dstAmbient);
}

void AmbientMgr::EndLerpAmbient(bool dstAmbient) {
  if (HasUser("EndLerpAmbient")) _ambientUser->EndLerpAmbient(dstAmbient);
}

void AmbientMgr::BindCameraEffect(const std::string& name) {
  // One whose camera is gone went with it.
  if (auto bound = _cameraEffect.find(name); bound == _cameraEffect.end() || !bound->second->parent()) {
    host::Camera* camera = SceneCamera();
    // Has to return before the map is touched: an entry without a handle would be dereferenced by
    // the lookup above at the next bind.
    if (!camera) return D::Error("[AmbientMgr.BindCameraEffect] SceneCamera is null!");
    auto& effect = _cameraEffect[name] = std::make_unique<SlgGame::GameObjectRes>(name);
    effect->parent(camera->transform());
    effect->localPosition(Vec3(0));
    effect->localScale(Vec3(1));
    effect->localRotation(host::kNoRotation);
    effect->Load();
  }
  // A bind of a known name skips the setup, but still shows an effect that had been switched off.
  SetCameraEffect(name, true);
}

// A name that isn't bound is ignored without an error.
void AmbientMgr::SetCameraEffect(const std::string& name, bool active) {
  if (auto found = _cameraEffect.find(name); found != _cameraEffect.end()) found->second->SetActive(active);
}

// Destroys the handle, so the next bind builds and loads the effect again; SetCameraEffect with
// false keeps it for reuse.
void AmbientMgr::UnbindCameraEffect(const std::string& name) { _cameraEffect.erase(name); }

}  // namespace Velkin::BigSceneFx
