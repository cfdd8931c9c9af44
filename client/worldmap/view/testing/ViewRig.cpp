/*
 * Builds a small running engine around a map made of in-memory files and takes it down again. The
 * host's loop reaches the engine root through EngineDriver, and ViewApplication updates the view's
 * modules that are enabled. Frames and Seconds move this loop by hand, so time passes only when a
 * test asks for it.
 */
#include "worldmap/view/testing/ViewRig.h"

#include "engine/core/D.h"
#include "engine/core/testing/IdleApplication.h"
#include "facade/Assets.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/data/LayerProfiles.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/AmbientTransition.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"
#include "worldmap/view/visuals/IGameObjMgr.h"

namespace Velkin::BigSceneFx {
namespace {

// The modules are started, updated and disposed of in this order. As AmbientMgr comes before
// TimeOfDayMgr, an ambient chosen in TimeOfDayMgr's update meets AmbientMgr's own update only in
// the next frame.
std::array<VlkGame::VlkModule*, 4> Modules() {
  return {&AmbientTransition::Inst(), &AmbientMgr::Inst(), &TimeOfDayMgr::Inst(), &View::IGameObjMgr::Inst()};
}

class ViewApplication : public IdleApplication {
  void Update() override {
    for (VlkGame::VlkModule* module : Modules())
      if (module->Enable()) module->Update();
  }
  void DoLogError(const std::string& format, const Texts& param) override {
    // Only the first parameter is filled in; without any, the text is logged as it is, since there
    // is no param[0] to read.
    VlkGame::D::Error(param.empty() ? format : Format(format, param[0]));
  }
};

struct EngineDriver : host::Component {
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override { Vlk::Root()->Update(); }
  void LateUpdate() override { Vlk::Root()->LateUpdate(); }
};

// The map has 10 tiles of 100 along each axis, which matches its size of 1000 and the WorldMax
// that the constructor sets. The clamp lists hold a pair for each of four levels.
ViewRig::Files WithBasics(ViewRig::Files files) {
  files.insert(
      files.end(),
      {{"builtin/PostProcessing/MainPost.asset", R"({"VolumeProfile": {}})"},
       {"map/Map.asset", R"({"TiledSceneDataV3": {"WorldSize": 1000, "TileSize": 100, "TileCountInAxis": 10}})"},
       {"map/Layers.asset", R"({"LayerProfiles": {"ConfigList": [{"name": "LayerTile", "needCreateContentQueue": true}]}})"},
       {"map/GlobalAmbientProfiles.asset", R"({"GlobalAmbientProfiles": {}})"},
       {"map/Lod.asset", R"({"MapLodProfiles": {
                                  "CameraNearClipClampValuePerLod": [[0.1, 1], [1, 4], [5, 20], [30, 40]],
                                  "CameraFarClipClampValuePerLod": [[10, 20], [100, 200], [300, 800], [900, 2000]]}})"}});
  return files;
}

}  // namespace

// `gpu` and `log` are declared before `resources`, so they exist before it is built and outlive
// it.
ViewRig::ViewRig(Files files)
    : resources(WithBasics(std::move(files))),
      profile(std::make_shared<CameraProfile>("BigMap")),
      application_(std::make_unique<ViewApplication>()) {
  host::Clock::DriveByHand();
  host::Screen::Resize(kWidth, kHeight);
  host::BuiltIn::Use(nullptr);
  VlkGame::D::InitLogCallback(false, false, true, true);
  SlgGame::Facade::Assets::Bind(*resources);
  MapLodProfiles::Default = resources->GetAssetSync<MapLodProfiles>("Lod.asset");
  LayerProfiles::Inst = resources->GetAssetSync<LayerProfiles>("Layers.asset");
  map = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
  // Only where the root has none yet, so that it doesn't get a second one here.
  if (!map) map = Vlk::Root()->AddComponent<BigSceneFx>();
  Vlk::Root()->Start(application_.get());
  for (VlkGame::VlkModule* module : Modules()) module->Start();
  host::GameObject::Create("root")->AddComponent<EngineDriver>();

  profile->isBigSceneProfile = profile->useWorldBounds = profile->limitDist = true;
  profile->cullingMask = -1;
  profile->terrainFlat = 100;
  profile->WorldMax = Vec2(1000);
  profile->minDist = 1;
  profile->maxDist = 1000;
  profile->initViewPos = kStart;
  profile->initViewDistance = 50;
  profile->initRotation = {50, 0, 0};
  profile->lodProfile = MapLodProfiles::Default;
  // Comes after the profile is filled in, because Enter hands it to the camera.
  Enter();
  // Drops what the setup logged, so that a test answers only for its own lines.
  log.Take();
}

ViewRig::~ViewRig() {
  // All this runs while `resources` still exists, as members are destroyed after the body.
  // TimeOfDayMgr can thus still give its asset back.
  for (VlkGame::VlkModule* module : Modules()) module->Dispose();
  TimeOfDayMgr::Inst().Release();
  map->Dispose();
  host::Scene::UnloadAll();
  for (const auto& thing : things_) host::DestroyNow(thing);
  // Carries out the destructions that are still queued, so that they don't wait for a later loop.
  host::RunDestroys();
}

void ViewRig::Enter() {
  map->LoadBigScene({{"bigscenedata", "Map.asset"}}, nullptr);
  map->Active->EnableUpdate = true;
  map->Active->EnableMovingPreloading = false;
  map->Camera->BindCamera(nullptr);
  Part<CameraProfileComponent>().AddProfile(profile, true);
  // Two frames of 0.05 seconds, so a test starts after the loop has already run with the map and
  // profile in place.
  Frames(2);
}

void ViewRig::Frames(int count, float seconds) {
  // Afterwards `gpu.draws` holds nothing from before this call.
  gpu.draws.clear();
  host::Loop::Run(count, seconds);
}

void ViewRig::Seconds(float seconds) { Frames(int(std::lround(seconds / 0.05f))); }

SlgCamera& ViewRig::MapCamera() const { return *map->Camera; }

CameraControlComponent& ViewRig::Control() const { return Part<CameraControlComponent>(); }

}  // namespace Velkin::BigSceneFx
