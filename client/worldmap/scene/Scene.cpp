/*
 * Runs the life of a loaded map. Initialize checks the data, sets up navigation and heights,
 * starts the systems in the order of their list and builds the layers; Update and LateUpdate then
 * drive those systems, and Dispose announces the unload before it takes everything down. A start
 * that fails halfway goes through the same TearDown as an unload. SetQuality copies a quality
 * profile into fields and then refreshes what depends on them, with or without a map.
 */
#include "worldmap/scene/Scene.h"

#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Touch.h"
#include "host/base/InvokeEach.h"
#include "host/base/Raised.h"
#include "render/quality/QualityMod.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/contents/LodContent.h"
#include "worldmap/scene/data/Profiles.h"
#include "worldmap/scene/height/IGround.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/navmesh/ObstacleDisplay.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"
#include "worldmap/scene/systems/AsyncEventSystem.h"
#include "worldmap/scene/systems/ResSystem.h"
#include "worldmap/scene/systems/ResUtils.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"
#include "worldmap/scene/tiles/LazyLoadBigSceneResSystem.h"
#include "worldmap/scene/tiles/TileLayerHandler.h"
#include "worldmap/view/batching/BatchRenderingSystem.h"

namespace Velkin::BigSceneFx {

using VlkGame::D;

float Scene::Lod3Distance = 0.5f, Scene::Lod4Distance = 0.5f;
// The order is that of the quality levels, since SetQuality takes the level less 1 as the index.
const std::array<const char*, 4> Scene::BigSceneQualityRes{
    "BigSceneQualityProfiles_Low.asset", "BigSceneQualityProfiles_Medium.asset", "BigSceneQualityProfiles_High.asset",
    "BigSceneQualityProfiles_VeryHigh.asset"};

Scene::Scene()
    : _obstacles(std::make_unique<ObstacleDisplay>("ShowMoveCityObstacle", "_editMoveCityObstalceObj")),
      _instanceObstacles(std::make_unique<ObstacleDisplay>("ShowBloodMoveCityObstacle", "_editBloodMoveCityObstalceObj")) {}

// Defined here because the unique_ptr members need complete types to delete, and the header only
// declares them.
Scene::~Scene() = default;

void Scene::Initialize(InitParam para) {
  if (_isInitialized) return;
  // Checked before a member changes, so data with a fault throws with nothing to undo.
  if (std::string fault = para.sceneData ? para.sceneData->Fault() : "there is no scene data"; !fault.empty())
    throw std::invalid_argument(fault);
  _initParam = std::move(para);
  _initParam.scene = this;
  const TiledSceneDataV3& data = *_initParam.sceneData;
  _worldSize = data.WorldSize;
  _tileSize = data.TileSize;
  _tileCountInAxis = data.TileCountInAxis;
  _validWorldRange = {0, 0, float(_worldSize), float(_worldSize)};

  _movecityDetour = std::make_unique<RecastDetour>();
  Ref<host::TextAsset> navigation = _initParam.movecityDetourData;
  // Navigation is optional, and bytes that can't be read are logged without failing the load.
  if (navigation) _movecityDetour->Load(navigation->Name(), {navigation->Bytes(), kSearchNodes});
  DetourConst::ObstalceAreaMask = 0x1fffffffffffff80;  // areas 7 to 60
  _heightInterface = _initParam.heightQuery;
  if (_heightInterface) _groundInterface = std::make_unique<GroundImpl_Height>(_heightInterface);

  _systemList = {
      &ResSystem::Inst(),       &LayerSystem::Inst(),      &ContentSystem::Inst(),        &AsyncEventSystem::Inst(),
      &ViewDistWatcher::Inst(), &NodeWorldySystem::Inst(), &BatchRenderingSystem::Inst(), &LazyLoadBigSceneResSystem::Inst()};
  // Systems may hold state from here on, so whatever is thrown, by the InitLayers hook too, is
  // undone before it reaches the caller. TearDown is called directly because Dispose returns at
  // once while _isInitialized is false.
  try {
    for (SystemBase* system : _systemList) system->Initialize(this, _initParam);
    InitLayer();
  } catch (...) {
    TearDown();
    throw;
  }
  FillViewGetters();
  // Registered only after the try block, because TearDown doesn't unregister it; Dispose does.
  SlgGame::Facade::Touch::OnSingleTouchEnd += {this, &Scene::OnSingleTouchEnd};
  _isInitialized = true;

  // Once the detour is loaded the scene has no more use for the asset, so it drops its own
  // reference before the release by name.
  _initParam.movecityDetourData = nullptr;
  if (navigation) ResSystem::Inst().ReleaseAsset(std::string(navigation->Name()));
}

void Scene::InitLayer() {
  LayerSystem& layers = LayerSystem::Inst();
  // LayerStatic is created first, as an argument, and LayerTile goes under it. The six layers that
  // follow go under LayerTile.
  Layer* tiles = layers.CreateLayer("LayerTile", std::make_unique<TileLayerHandler>(), layers.CreateLayer("LayerStatic"));
  for (const char* name : {"LayerTerrain", "LayerLowTerrain"})
    layers.CreateLayer(name, std::make_unique<TerrainLayerHandler>(), tiles);
  layers.CreateLayer("LayerDecorations", std::make_unique<DecorationLayerHandler>(), tiles);
  // These three are decorations by name but get the terrain handler, unlike LayerDecorations.
  for (const char* name : {"LayerBloodDecorations", "LayerLeagueDuelDecorations", "LayerDecorations_road"})
    layers.CreateLayer(name, std::make_unique<TerrainLayerHandler>(), tiles);
  // The hook must run before the visit, so that the layers it adds get their Init in the same
  // pass.
  MapObjectHooks::InitLayers();
  layers.ActionVisit([this](Layer* layer) { layer->Init(_initParam); });
}

void Scene::FillViewGetters() {
  using Facade::Common;
  // Each getter reads currentKnow when it is called, so it answers with the latest frame and not
  // with a copy from the time of loading.
  Common::GetViewPos = {this, [this] { return currentKnow.ViewPos; }};
  Common::GetScreenCenterGroundPos = {this, [this] { return currentKnow.ScreenCenterGroundPos; }};
  Common::GetTargetViewPos = {this, [this] { return currentKnow.TargetViewPos; }};
  Common::GetViewDist = {this, [this] { return currentKnow.ViewDist; }};
  Common::CurrentMapLod = {this, [this] { return currentKnow.CurrentLod; }};
  Common::CurrentViewLod = {this, [this] { return currentKnow.CurrentViewLod; }};
}

// By index: what a system calls may unload the map. One that fails doesn't hold up the others.
void Scene::Update() {
  if (!_isInitialized || !EnableUpdate) return;
  // Comes first, so that the systems work with the view of this frame and not with that of the
  // last.
  UpdateFrameKnowledge();
  // The size is read anew in each round. TearDown swaps the list for an empty one, so an unload
  // from within a system ends the loop at the next check.
  for (size_t i = 0; i < _systemList.size(); ++i)
    if (_systemList[i]->Enable()) host::Guarded([&] { _systemList[i]->RunUpdate(); });
}

void Scene::LateUpdate() {
  if (!_isInitialized || !EnableUpdate) return;
  for (size_t i = 0; i < _systemList.size(); ++i) host::Guarded([&] { _systemList[i]->RunLateUpdate(); });
}

void Scene::Clear() {
  for (size_t i = 0; i < _systemList.size(); ++i) _systemList[i]->Clear();
}

void Scene::Dispose() {
  // A nested call returns here, and the outer one carries on with the teardown.
  if (!_isInitialized || tellsOfUnload_) return;
  SlgGame::Facade::Touch::OnSingleTouchEnd -= {this, &Scene::OnSingleTouchEnd};
  {
    host::Raised telling(tellsOfUnload_);  // who hears of it may want to unload the map, too
    host::InvokeEach(Facade::Common::OnBigSceneUnload);
  }
  // Taken before TearDown, which empties _initParam. A Name() of Wide is released as Wide.asset.
  std::string dataName = _initParam.sceneData ? _initParam.sceneData->Name() + ".asset" : "";
  TearDown();
  if (dataName.empty()) return;
  if (SlgGame::Facade::Assets::ReleaseAsset) SlgGame::Facade::Assets::ReleaseAsset(dataName);
  else ResSystem::Inst().ReleaseAsset(dataName);
}

void Scene::TearDown() {
  EnableView(false);
  _isInitialized = false;
  // The list is emptied before the first Dispose, which also stops an update loop that is still
  // running further up the stack. After a failed start it holds systems whose Initialize was never
  // reached, and Dispose is called on those as well.
  for (SystemBase* system : std::exchange(_systemList, {})) host::Guarded([&] { system->Dispose(); });
  _obstacles->Reset();
  _instanceObstacles->Reset();
  _editInstanceMoveCityMeshName.clear();  // it is read anew: a restart may have brought another
  // Detached first, so HeightInterface() already answers null while the heights are disposed.
  if (auto heights = std::exchange(_heightInterface, nullptr)) heights->Dispose();
  _initParam = {};
  // The next map shows all of its layers, and whatever its camera sees is news.
  _layerFilter = ~uint64_t(0);
  _unControlLayerFilter = 0;
  _nodeTagFilterMask = 0;
  _lastKnow = {};
}

void Scene::SetQuality(SlgGame::QualityLevel level) {
  // Level 1 gives index 0. Level 0 gives -1, which wraps to a huge size_t, so the one comparison
  // below rejects both ends; level 5 gives 4 and is logged as Num.
  auto index = size_t(int(level) - 1);
  if (index >= BigSceneQualityRes.size())
    return D::Error("[Scene.SetQuality] invalid level={0}", int(level) == 0                      ? "None"
                                                            : index == BigSceneQualityRes.size() ? "Num"
                                                                                                 : ToText(level));
  // `profile` lives only as long as this if statement, so its values are copied. Without a profile
  // the old values stay, and the calls after it still run.
  if (HeldAsset<BigSceneQualityProfiles> profile(BigSceneQualityRes[index]); profile) {
    GrassDensityPercent = profile->GrassDensity;
    TreeDensityPercent = profile->TreeDensity;
    Lod3Distance = profile->Lod3Distance;
    Lod4Distance = profile->Lod4Distance;
    ForceAllLighthouseVisible = profile->ForceAllLighthouseVisible;
    // exchange stores the new flag and returns the old one, so the terrain is refreshed only when
    // the flag flips.
    if (std::exchange(DisableTerrainLOD0, profile->DisableTerrainLOD0) != profile->DisableTerrainLOD0) RefreshTerrainLod();
  } else {
    D::Error("[Scene.SetQuality] there is no profile {0}", BigSceneQualityRes[index]);
  }
  if (auto* tiles = TileLayerHandler::Find()) tiles->FollowQuality();
  Facade::Common::OnSceneQualityRefreshd();
}

// Hands each terrain content the source level that it keeps, so that a changed DisableTerrainLOD0
// takes effect. Contents with a negative SrcLevel or of another type are passed over, and without
// the layer nothing happens.
void Scene::RefreshTerrainLod() {
  Layer* layer = LayerSystem::Inst().GetLayer("LayerTerrain");
  if (!layer) return;
  std::vector<Content*> contents;
  layer->CollectAllContent(contents, TerrainViewLodSceneAssetContent::kFlag, false);
  for (Content* content : contents)
    if (auto* terrain = dynamic_cast<TerrainViewLodSceneAssetContent*>(content); terrain && terrain->SrcLevel >= 0)
      terrain->UpdateLodLevel(terrain->SrcLevel);
}

}  // namespace Velkin::BigSceneFx
