#include "sample/hotfix/map/MapMod.h"

#include "army/data/BuildData.h"
#include "config/tables/TableMap_Main.h"
#include "config/tables/TableMap_NavMesh.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/LayerConst.h"
#include "game/input/InputMod.h"
#include "host/base/Clock.h"
#include "host/draw/Light.h"
#include "render/quality/ShaderMod.h"
#include "resources/TheResources.h"
#include "resources/bundles/VlkBundleInfo.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/preload/PreLoadMod.h"
#include "resources/preload/PreloadPack.h"
#include "sample/hotfix/map/MapTouch.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/scene/tiles/LazyLoadBigSceneResSystem.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/AmbientTransition.h"
#include "worldmap/view/environment/CSAmbientProfilesUser.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

namespace Map = Velkin::BigSceneFx;

namespace SlgGame::Hotfix {

constexpr char kAhead[] = "map";

// What hangs over the map and stands on it or in the town, or it would come late and piece by piece the first time.
static void LoadAhead() {
  auto pack = std::make_shared<Preload::PreloadPack>(kAhead);
  pack->LifeTime = std::numeric_limits<float>::infinity();
  const auto& resources = dynamic_cast<Velkin::Resources::Standard::StandardResourceManager&>(*Velkin::Resources::TheResources());
  for (const char* bundle : {"heads", "map", "town"}) {
    const auto info = resources.GetBundleInfoByName(bundle);
    for (const std::string& name : info ? info->Files : std::vector<std::string>())
      if (name.ends_with(".prefab") || name.ends_with(".png")) pack->AddItem(std::make_shared<Preload::PreloadAsset>(name));
  }
  Preload::PreLoadMod::Inst().AddPack(pack);
}

static host::Light* Sun() {
  auto* ambient = Map::AmbientMgr::Inst().AmbinetUser();
  return ambient ? ambient->DefaultLight.get() : nullptr;
}

MapMod& MapMod::Inst() {
  static MapMod inst;
  return inst;
}

Map::BigSceneFx& MapMod::Engine() { return *Map::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root()); }

void MapMod::Start() { ECS::Zarn::BuildData::PreLoad(); }

// A show-case has the map without a world, and so without the module that tells the game how the view changes.
void MapMod::Update() {
  if (IsLoaded() && !MapModMain::Inst().Enable()) MapModMain::Inst().Update();
  if (IsLoaded()) {
    CastShadows();
    WaitForTrees();
    HoldFlicks();
  }
}

// The land is laid out without them, and would stand bare until they have loaded and grown. Meanwhile the shaders are compiled, a
// list a frame, or the map would halt when the player first zooms out.
void MapMod::WaitForTrees() {
  constexpr int kMapShaders = 0;
  constexpr float kLeast = 0.2f, kMost = 1;
  if (stands_) return;
  if (shadersDone_ < ShaderMod::Inst().GetTotalWarmUpCount(kMapShaders)) shadersDone_ = ShaderMod::Inst().WarmUp(kMapShaders, 0);
  const double now = host::Clock::RealTime();
  if (!progress_->IsLoaded()) laidAt_ = now;
  const bool loads = Velkin::Resources::TheResources()->LoaderBusyInfo() != std::array{0, 0, 0};
  if (grownAt_ == 0 && now - laidAt_ >= (loads ? kMost : kLeast)) grownAt_ = now + Map::MapLodProfiles::Default->FadeInDuration;
  if (grownAt_ == 0 || now < grownAt_) return;
  stands_ = true;
  Facade::Assets::IncreaseLoadingPriority(false);
}

// The day makes its sun without shadows. From far above they end before the ground, which would still look for them in every pixel.
void MapMod::CastShadows() {
  const bool reach = Engine().Active->currentKnow.ViewDist < 1.3f * Map::MapLodProfiles::Default->MaxShadowDistance;
  if (host::Light* sun = Sun()) sun->Shadows(reach ? host::LightShadows::Soft : host::LightShadows::None);
}

// From far above, a flick would otherwise end in another land.
void MapMod::HoldFlicks() {
  constexpr float kNear = 2, kFar = 7;
  const auto& levels = *Map::MapLodProfiles::Default;
  const float share = Engine().Active->currentKnow.ViewDist / levels.Lod4_RelativeDist;
  Map::StandardSlgCameraController::TouchAddSpeedParam = std::lerp(kNear, kFar, std::clamp(share, 0.0f, 1.0f));
}

void MapMod::Dispose() {
  Unload();
  ECS::Zarn::BuildData::Destroy();
  shadersDone_ = 0;
}

bool MapMod::Load(host::Vec2 place) {
  auto* row = TableMain::TableMap_Main::Get("1");
  auto* navigation = row ? TableMain::TableMap_NavMesh::Get(row->MoveCityDataid) : nullptr;
  std::string fault;
  Engine().LoadBigScene({{"bigscenedata", "BigSceneData.asset"},
                         {"movecitydetourdata", navigation ? std::string(navigation->NavigateMesh) : ""},
                         {"bigmap_out_tile_res_name", "OceanEdge.prefab"}},
                        {this, [&](const std::string& error) { fault = error; }});
  if (!fault.empty()) return VlkGame::D::Error("[MapMod.Load] {0}", fault), false;

  Map::Scene& scene = *Engine().Active;
  GameState::HomeState(EHomeState::OutHome);
  SetUpCamera(place);
  Map::NodeWorldySystem::Inst().AddOverrideSystem();
  Map::BigSceneUtils::MarchLineHeightOffset = 0.15f;  // lines face the camera, so half of each would lie below the ground
  scene.EnableUpdate = true;

  Map::Facade::Common::OnTimeOfDayChanged += {this, &MapMod::TimeOfDayChanged};
  Map::TimeOfDayMgr& day = Map::TimeOfDayMgr::Inst();
  day.InitAmbient("World", false);
  // Who comes at night doesn't watch the sun set first.
  day.CurrentTime(day.GetTimeOfDay());
  day.ApplyAmbient(false, true);

  progress_ = std::make_unique<LoadProgressGroup>("Map");
  scene.IncreaseLoadingFrameTime(true);
  Facade::Assets::IncreaseLoadingPriority(true);
  scene.SetAllTileForceVisible(true, true, progress_.get());
  progress_->OnLoaded += {this, [&scene] {
                            scene.ResetLoadProgressGroup();
                            scene.IncreaseLoadingFrameTime(false);
                            Map::LazyLoadBigSceneResSystem::Inst().StartLazyLoad();
                          }};
  progress_->Start();
  LoadAhead();
  return true;
}

void MapMod::Unload() {
  if (!progress_) return;
  Facade::Assets::IncreaseLoadingPriority(false);
  Preload::PreLoadMod::Inst().RemovePack(kAhead);
  Engine().Active->ResetLoadProgressGroup();
  progress_.reset();
  stands_ = false;
  grownAt_ = 0;
  Map::Facade::Common::OnTimeOfDayChanged -= {this, &MapMod::TimeOfDayChanged};
  MapTouch::Inst().Wire(false);
  Facade::Game::QuiteGameClearData();
  Engine().UnloadBigScene();
  Engine().Camera->UnBindCamera(true);
  // No day goes on without the map, nor does a sunset.
  Map::AmbientTransition::Inst().Dispose();
  Map::TimeOfDayMgr::Inst().Release();
  Map::TimeOfDayMgr::Inst().Init();
  if (host::Light* sun = Sun()) sun->Enabled(false);
}

void MapMod::SetUpCamera(host::Vec2 place) {
  Map::MapLodProfiles* levels = Map::MapLodProfiles::Default;
  auto profile = std::make_shared<Map::CameraProfile>("BigMap");
  profile->isBigSceneProfile = true;
  profile->lodProfile = levels;
  profile->terrainFlat = Ground;
  profile->cullingMask = ~(1 << LayerConst::Layer_UI | 1 << LayerConst::Layer_NoDrawUI);
  profile->useWorldBounds = profile->enableRebound = profile->limitDist = profile->enableRotateAroundViewCenter = true;
  profile->WorldMin = host::Vec2(0);
  profile->WorldMax = host::Vec2(1400);
  profile->maxReboundRange = host::Vec2(12);
  profile->reboundTime = 0.3f;
  profile->minDist = levels->Lod2_MinmumViewDist;
  profile->maxDist = levels->Lod4_RelativeDist;
  profile->EnableProhibitAreaZooming = true;
  profile->initViewPos = {place.x, Ground, place.y};
  profile->initViewDistance = levels->InitViewDistance;
  profile->initRotation = levels->CameraDefaultAngle;

  Map::SlgCamera& camera = *Engine().Camera;
  camera.BindCamera(nullptr);
  camera.GetComponent<Map::CameraProfileComponent>()->AddProfile(profile, true);
  camera.GetComponent<Map::CameraPostEffectComponent>()->UpdateTouchZoomingSpeed(true);
  // Where models turn into markers, the view doesn't rest.
  float change = levels->Lod2_RelativeDist;
  camera.GetComponent<Map::CameraControlComponent>()->GetController<Map::StandardSlgCameraController>()->SetZoomingProhibitArea(
      change - 4, change + 25, change - 5, change + 26, 0.3f);
  MapModMain::Inst().MapLod = 2;
  InputMod::Inst().EnableTwoTouchRotate = true;
  MapTouch::Inst().Wire(true);
}

// Each change of the day stops fog and clip planes from following the view.
void MapMod::TimeOfDayChanged() {
  Sun()->Enabled(true);
  CastShadows();
  Engine().Camera->GetComponent<Map::CameraPostEffectComponent>()->AutoUpdateCameraPara(true);
}

}  // namespace SlgGame::Hotfix
