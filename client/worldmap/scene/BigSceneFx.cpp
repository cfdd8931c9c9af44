/*
 * Starts, feeds and takes down the camera and the scene of the world map, and answers the facade's
 * questions about them. OnInitialize makes both and connects the slots. LoadBigScene then reads
 * scene data, navigation and heights in that order and gives them to the scene in one go; what
 * lies beyond the edge loads after that and brings the water material. Each frame goes to the
 * camera first and then to the scene. Unloading keeps both objects for the next map, and OnDestroy
 * ends the scene.
 */
#include "worldmap/scene/BigSceneFx.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "facade/Cam.h"
#include "facade/Quality.h"
#include "facade/Wiring.h"
#include "facade/World.h"
#include "host/draw/MeshRenderer.h"
#include "render/quality/QualityMod.h"
#include "resources/handles/GameObjectRes.h"
#include "util/D2.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/height/HeightData.h"
#include "worldmap/scene/height/IHeightQuery.h"
#include "worldmap/scene/systems/ResUtils.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"

namespace Velkin::BigSceneFx {

using SlgGame::D2;
namespace Hooks = SlgGame::Facade;

Scene* ActiveScene() {
  BigSceneFx* module = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
  return module ? module->Active : nullptr;
}

// Without a scene `y` stays as it was and the answer is false.
bool Facade::Common::GetHeight(float x, float z, float& y) {
  Scene* scene = ActiveScene();
  return scene && scene->GetHeight(x, z, y);
}

bool Facade::Common::IsMovingToTarget() {
  Scene* scene = ActiveScene();
  return scene && scene->currentKnow.IsMoving;
}

// Defined here because the unique pointers need the complete types, which the header only
// declares.
BigSceneFx::BigSceneFx() = default;
BigSceneFx::~BigSceneFx() = default;

void BigSceneFx::OnInitialize() {
  // On a second start the old map and camera are let go while their pointers still hold; both
  // objects are replaced below. On the first one there is nothing to do.
  Dispose();
  scene_ = std::make_unique<Scene>();
  camera_ = std::make_unique<SlgCamera>(DefaultSlgCameraArchetypes::StandardCamera());
  Active = scene_.get();
  Camera = camera_.get();
  Active->SetCamera(Camera);
  initialized = true;

  Wire(false);
  Wire(true);  // it may come twice
}

// One list serves both ways, so a slot added here is also let go in OnDestroy. The last two slots
// ask for something and get an answer; the first two only bring news.
void BigSceneFx::Wire(bool on) {
  const SlgGame::Wiring wire{on};
  wire(Hooks::Quality::OnQualitySettingChanged, {this, &BigSceneFx::OnGameQualityChanged});
  wire(Hooks::Cam::OnBigSceneCameraChanged, {this, &BigSceneFx::OnBigSceneCameraChanged});
  wire(Hooks::BigScene::BigSceneOuterResObj, {this, &BigSceneFx::GetBigSceneOuterResObj});
  wire(Hooks::BigScene::GetBigSceneWaterMaterial, {this, &BigSceneFx::GetBigSceneWaterMaterial});
}

void BigSceneFx::LoadBigScene(const std::map<std::string, std::string>& config, const Func<void, const std::string&>& complete) {
  auto answer = [&](const std::string& error) {
    if (complete) complete(error);
  };
  // The reason goes to the log alone. With the fault "x" the log shows "LoadTileScene Failed: name
  // (x)", while the caller gets the text without the brackets.
  auto fail = [&](const std::string& error, const std::string& reason = {}) {
    D2::LogImportant(reason.empty() ? error : error + " (" + reason + ")", host::LogType::Error);
    answer(error);
  };
  // A missing key counts as an empty name. For the navigation and the outer object that means the
  // step is left out.
  auto optional = [&](const char* key) { return config.contains(key) ? config.at(key) : ""; };
  if (Active->IsInitialized()) {
    VlkGame::D::Error("[BigSceneFx.LoadBigScene] the scene is initialized!!!!!");
    return answer("");
  }
  Camera->Start();
  std::string sceneName = config.at("bigscenedata"), navigationName = optional("movecitydetourdata");

  D2::LogImportant("LoadBigScene Step1: Load bigSceneAsset Start");
  HeldAsset<TiledSceneDataV3> sceneData(sceneName);
  if (!sceneData) return fail("LoadTileScene Failed: " + sceneName);
  if (std::string fault = sceneData->Fault(); !fault.empty()) return fail("LoadTileScene Failed: " + sceneName, fault);
  D2::LogImportant("LoadBigScene Step1: Load bigSceneAsset End");

  if (!navigationName.empty()) D2::LogImportant("LoadBigScene Step2: Load movecityDetourRes Start");
  HeldAsset<host::TextAsset> navigation(navigationName);
  if (!navigationName.empty()) {
    if (!navigation) return fail("load detour data failed: " + navigationName);
    navigation->Name(navigationName);
    D2::LogImportant("LoadBigScene Step2: Load movecityDetourRes End");
  }

  D2::LogImportant("LoadBigScene Step4: Load Height Start");
  // Shared, because the scene goes on using the heights after this method has returned. The lambda
  // below takes locals by reference, so it relies on Initialize calling back before it returns.
  auto heights = std::make_shared<HeightQueryImpl_HeightArray>();
  bool unloadedAgain = false;  // by who was told that it has loaded
  heights->Initialize(optional("heightdata"), [&](const std::string& error) {
    if (!error.empty()) return fail("heightImpl initialize error: " + error);
    D2::LogImportant("LoadBigScene Step4: Load Height End");
    D2::LogImportant("LoadBigScene Step5: Last InitializeWork Start");
    // A throw from the scene becomes an error text for the caller. The success call stands outside
    // the try, so an exception from the caller's own code isn't taken for a failed load.
    try {
      Active->Initialize({.sceneData = sceneData.get(), .heightQuery = heights, .movecityDetourData = navigation.get()});
    } catch (...) {
      return fail("LoadTileScene Failed: " + sceneName, host::ExceptionText());
    }
    // Only now that the scene has accepted them do the holders give up the assets; on each earlier
    // way out they still hold them.
    sceneData.HandOver();
    navigation.HandOver();
    Active->SetCamera(Camera);
    answer("");
    // The caller may have unloaded the map inside that call. Then nobody is told that it has
    // loaded, and the outer object isn't fetched for a map that is gone.
    unloadedAgain = !Active->IsInitialized();
    if (unloadedAgain) return;
    Facade::Common::OnBigSceneLoaded();
    D2::LogImportant("LoadBigScene Step5: Last InitializeWork End");
  });

  if (unloadedAgain) return;
  if (std::string outerName = optional("bigmap_out_tile_res_name"); !outerName.empty() && !_outerResObj) {
    _outerResObj = std::make_unique<SlgGame::GameObjectRes>(outerName);
    _outerResObj->SetActive(true);
    // Connected before Load, so that a load that finishes at once isn't missed.
    _outerResObj->OnResLoaded += {this, &BigSceneFx::OnGameOuterTileResLoaded};
    _outerResObj->Load();
  }
}

void BigSceneFx::OnGameOuterTileResLoaded() {
  host::GameObject* object = _outerResObj ? _outerResObj->GameObject() : nullptr;
  if (!object) return;
  auto* renderer = object->GetComponentInChildren<host::MeshRenderer>();
  gameWaterMaterial = renderer ? renderer->SharedMaterial() : nullptr;
  if (!gameWaterMaterial) host::Console::Write(host::LogType::Error, "Get gameWaterMaterial Error!!!");
}

host::Material* BigSceneFx::GetBigSceneWaterMaterial() const { return gameWaterMaterial; }

// Also works without a map, and before the first start, when there is neither scene nor camera.
// Resetting the outer object lets the next load fetch its own, as LoadBigScene skips that while
// one is held.
void BigSceneFx::UnloadBigScene() {
  _outerResObj.reset();
  if (Active) Active->Dispose();
  // A flight, a story or a guide that was cut short with its map would hold the next one's camera, and its player's fingers.
  auto* control = Camera ? Camera->GetComponent<CameraControlComponent>() : nullptr;
  if (!control) return;
  if (auto* flights = Camera->GetComponent<CameraControlCommandQueueComponent>()) flights->StopAll();
  control->SetMode(CameraControlMode::StandardSlg);
  if (auto* hands = control->GetController<StandardSlgCameraController>()) {
    hands->CanClick(true);
    hands->CanDrag(true);
    hands->CanZoom(true);
  }
  if (auto* levels = Camera->GetComponent<CameraLodComponent>()) levels->CancelLodLocked();
}

void BigSceneFx::Clear() {
  if (Active && Active->IsInitialized()) Active->Clear();
}

// The map goes first, since unloading still needs the camera's components. Both objects stay, so
// `Active` and `Camera` remain valid.
void BigSceneFx::Dispose() {
  UnloadBigScene();
  if (Camera) Camera->Dispose();
}

void BigSceneFx::OnDestroy() {
  if (Active) Active->Dispose();
  // Cleared before the scene is destroyed, so that ActiveScene gives none meanwhile and later
  // updates return at once.
  Active = nullptr;
  scene_.reset();
  Wire(false);
  BigSceneHeightDataMgr::Inst().Dispose();
}

// The camera moves first, so the scene works with this frame's view.
void BigSceneFx::Update() {
  if (!initialized || !Active) return;
  Camera->Update();
  Active->Update();
}

void BigSceneFx::LateUpdate() {
  if (!initialized || !Active) return;
  Camera->LateUpdate();
  Active->LateUpdate();
}

void BigSceneFx::SetMainCameraRendering(bool enable, int32_t cullingMask) {
  if (Camera) Camera->SetCameraRendering(enable, cullingMask);
}

// `Active` isn't checked here or below: the slots are connected after it is set and let go in
// OnDestroy, so the facade calls only while it is there.
void BigSceneFx::OnGameQualityChanged() { Active->SetQuality(SlgGame::QualityMod::Inst().Level()); }

void BigSceneFx::OnBigSceneCameraChanged(host::Camera* camera) { Active->ChangeCamera(camera); }

}  // namespace Velkin::BigSceneFx
