/*
 * Makes objects from templates for the shows and sets up the village scene that several of them
 * share. LooksShow records what it makes, and its Close destroys the objects and releases their
 * assets. VillageShow adds global settings for camera, shadows, water and environment, so a
 * derived show must call its Open first and its Close last.
 */
#include "sample/hotfix/looks/VillageShow.h"

#include "facade/Assets.h"
#include "facade/Cam.h"
#include "host/canvas/Canvas.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/Shader.h"
#include "host/draw/light/Environment.h"
#include "render/camera/CameraMgr.h"
#include "render/passes/UnderWaterMaskFeature.h"
#include "render/quality/CSVirtualReflectionProbe.h"
#include "render/quality/GraphicsSettingMod.h"
#include "sample/hotfix/looks/LooksMod.h"
#include "ui/framework/FrameMgr.h"

using host::GameObject;

namespace SlgGame::Hotfix {

// The name is kept beside the object because the asset is released by name, once for each call of
// Make.
GameObject* LooksShow::Make(const std::string& name) {
  auto* source = dynamic_cast<GameObject*>(Facade::Assets::GetAssetSync(name));
  return made_.emplace_back(name, GameObject::Instantiate(source)).second;
}

GameObject* LooksShow::MakeScreen(const std::string& name) {
  GameObject* screen = Make(name);
  screen->GetComponent<host::Canvas>()->WorldCamera(VlkGame::FrameMgr::Inst().UICamera());
  LooksMod::KeepClearOfNotch(*screen->transform());
  return screen;
}

void LooksShow::Close() {
  // The list is emptied first, so a second Close finds nothing to destroy or release again.
  for (auto& [name, object] : std::exchange(made_, {})) {
    // The object goes before the asset that it was made from.
    host::DestroyNow(object);
    Facade::Assets::ReleaseAsset(name);
  }
}

void VillageShow::Open() {
  village_ = Make("Village.prefab");
  Facade::Cam::AddBaseCamera(Part("Camera")->GetComponent<host::Camera>());
  GraphicsSettingMod::Inst().ShadowDistance(55);
  Part("Statue")->GetComponent<CSVirtualReflectionProbe>()->ApplyTo(Part("Statue"));
  // The matrix is passed by address, so it belongs to the pond and goes with it.
  UnderWaterData::Inst().SetData(Part("Pond")->GetComponent<host::MeshFilter>()->SharedMesh(),
                                 {&Part("Pond")->transform()->World(), 1});
  CameraMgr::IsInnerCityCamera(true);
}

void VillageShow::Close() {
  CameraMgr::IsInnerCityCamera(false);
  // The camera is a part of the village, so it must be taken out before LooksShow::Close destroys
  // it. Without a village there is none to look for.
  if (village_) Facade::Cam::RemoveBaseCamera(Part("Camera")->GetComponent<host::Camera>());
  LooksShow::Close();
  host::Environment::Current() = {};
  EndRoleLight();
}

void VillageShow::EndRoleLight() { host::Shader::GlobalKeywords().DisableKeyword("_ROLE_GI_TRILIGHT"); }

// Flips the object's own flag and reads it back, so a hidden parent makes no difference to the
// answer.
bool VillageShow::Toggle(const char* path) const {
  Part(path)->SetActive(!Part(path)->ActiveSelf());
  return Part(path)->ActiveSelf();
}

}  // namespace SlgGame::Hotfix
