/*
 * Paints the cities' colours onto three overlays, a sprite mini-map, a near mesh and a far mesh,
 * of which ShowOverlay shows one at most. SetCityColorAndState caches each city's colours and
 * paints the overlays that are there; one that arrives later is painted from the cache by
 * OnLoaded. The far mesh is requested once the game config is ready, the near one from
 * EnterOrOutHome, and the sprite when the camera reaches its distance. The distance watchers lead
 * to ShowOverlay, which makes the choice. Clear resets the state for a login, and Dispose also
 * takes down overlays, watchers and handlers.
 */
#include "worldmap/objects/territory/TerritoryMod.h"

#include "config/tables/TableMap_Color.h"
#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Assets.h"
#include "facade/BigScene.h"
#include "facade/Game.h"
#include "facade/Territory.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/objects/Scene.h"
#include "resources/TheResources.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCityMgr.h"
#include "worldmap/objects/kinds/cityflag/MapFamousCityFlag.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace SlgGame {

using Velkin::BigSceneFx::BigSceneUtils;
using Velkin::BigSceneFx::ViewDistWatcher;
using Velkin::Resources::LoadPriority;
using VlkGame::D;

float TerritoryMod::ShowMinimapDistance = 320, TerritoryMod::NearlineEdge = 0.15f, TerritoryMod::FarlineEdge = 0.5f;
std::string TerritoryMod::MinimapPrefabName = "HMapMiniMap.prefab", TerritoryMod::MinimapMeshPrefabName = "HMapRegionMesh.prefab",
            TerritoryMod::MinimapLodMeshPrefabName = "HLodMapRegionMesh.prefab";

TerritoryMod& TerritoryMod::Inst() {
  static auto* inst = new TerritoryMod;
  return *inst;
}

// One list serves both directions, so a handler added here is also taken off again by Dispose.
void TerritoryMod::Wire(bool on) {
  const Wiring wire{on};
  wire(Facade::Territory::ActivityChangeRefreshCityEffect, {this, &TerritoryMod::ActivityChangeRefreshCityEffect});
  wire(Facade::Territory::AlncInfoChgRefreshCityFlag, {this, &TerritoryMod::AlncInfoChangeRefrshCityFlag});
  wire(Facade::Territory::SetCityColorAndState, {this, &TerritoryMod::SetCityColorAndState});
  wire(Facade::Territory::SetChacheMeshRegionMapObjVisible, {this, &TerritoryMod::SetChacheMeshRegionMapObjVisible});
  wire(Facade::Territory::SetMapCityRegionVisible, {this, &TerritoryMod::SetMapCityRegionVisible});
  wire(Facade::Game::GameConfigInitComplete, {this, &TerritoryMod::GameConfigInitComplete});
  wire(Facade::Game::EnterOrOutHome, {this, &TerritoryMod::EnterOrOutHome});
  wire(Velkin::BigSceneFx::Facade::Common::OnBigSceneLoaded, {this, &TerritoryMod::Watch});
}

void TerritoryMod::Clear(int mode) {
  if (mode != ClearMode::ForLogin) return;
  // Also of a city that the studio has painted by itself.
  for (const auto& [id, material] : std::exchange(cityMaterials_, {})) {
    // The renderer gets the default material back first, because its own goes into the queue and
    // may be recoloured for another city.
    const auto* item = sprite_.binding ? sprite_.binding->GetBindingItem(id) : nullptr;
    if (item && item->renderer) item->renderer->SharedMaterial(spriteDefaultmat);
    CahceMaterialQueue.push_back(material);
  }
  MeshMatBlock.SetColor("_Color", Color());
  for (const MiniMapBinding* binding : {near_.binding.get(), far_.binding.get()})
    for (size_t i = 0; binding && i < binding->Bindings.size(); ++i)
      if (host::Renderer* renderer = binding->Bindings[i].renderer) renderer->SetPropertyBlock(&MeshMatBlock);
  // Lets the next EnterOrOutHome(true) start the watchers again.
  inLoadingdMapCityMesh = false;
  cacheMapCityInfo.clear();
  openCityMeshRegion = true;
}

// After a restart the assets are others.
void TerritoryMod::Dispose() {
  Wire(false);
  StopWatching();
  VlkGame::TimerMod::RemoveTimeaction({this, &TerritoryMod::CheckResourceLoaderIsBusy});
  // Resetting the whole overlay also clears `loading`, so a load still under way finds that nobody
  // awaits it and gives its instance back.
  for (Overlay* overlay : {&sprite_, &near_, &far_}) host::Destroy(std::exchange(*overlay, {}).object);
  Clear(ClearMode::ForLogin);
  // This must follow Clear, which has just moved the cities' materials into the queue.
  for (host::Material* material : std::exchange(CahceMaterialQueue, {})) host::Destroy(material);
  showMiniMapInfo = false;
}

bool TerritoryMod::FromtMapColorIdGetColor(int32_t colorId, Color& inColor, Color& outColor) {
  auto parse = [](std::string_view code) { return host::ToColor(host::ParseColor(code).value_or(host::Color32())); };
  // An id without a row, or a code that cannot be parsed, ends in a default colour.
  const auto* row = TableMain::TableMap_Color::Get(colorId);
  inColor = row ? parse(row->ColorCode) : Color();
  outColor = row ? parse(row->BoundaryColorCode) : Color();
  return true;
}

void TerritoryMod::SetCityColorAndState(int64_t objId, int32_t colorId, int32_t state) {
  const std::string id = ToText(MapCityMgr::ObjIdToConfigId(objId));
  auto known = cacheMapCityInfo.find(id);
  // An unknown city without a colour has nothing to paint, and a known one is skipped while colour
  // and state stay the same. A change from colour 3 to -1 passes: the entry starts afresh with its
  // initial colours, and these are painted over the old ones.
  if (known == cacheMapCityInfo.end() ? colorId < 0 : known->second.ColorId == colorId && known->second.LineState == state) return;
  CityMapInfo& info = cacheMapCityInfo[id] = {.ID = id, .LineState = state, .ColorId = colorId};
  // Below 0 is the server's way to say none, and no row that could be missed.
  if (colorId >= 0) FromtMapColorIdGetColor(colorId, info.inColor, info.outColor);
  SetMapCitySpriteColor(id, info.inColor, info.outColor, state);
  SetMapCityMeshColor(id, info.inColor);
  SetMapLodCityMeshColor(id, info.inColor);
}

void TerritoryMod::SynCityColorAndState(bool sprite, bool mesh, bool lodMesh) {
  for (const auto& [id, info] : cacheMapCityInfo) {
    if (sprite) SetMapCitySpriteColor(id, info.inColor, info.outColor, info.LineState);
    if (mesh) SetMapCityMeshColor(id, info.inColor);
    if (lodMesh) SetMapLodCityMeshColor(id, info.inColor);
  }
}

void TerritoryMod::SetMapCitySpriteColor(const std::string& id, const Color& inColor, const Color& outColor, int32_t state) {
  if (!sprite_.binding) return;
  const auto* item = sprite_.binding->GetBindingItem(id);
  if (!item) return D::Error("SetCityColorAndState Get Sprite " + id + " Info Error！！！！");

  // The entry is made even when no material can be had yet. It then stays null and is tried again
  // at the next painting.
  Ref<host::Material>& material = cityMaterials_[id];
  // Takes the first usable material from the queue and drops null entries on the way.
  for (; !material && !CahceMaterialQueue.empty(); CahceMaterialQueue.pop_front()) material = CahceMaterialQueue.front();
  // Each city needs its own copy, since the colours are set on the material itself.
  if (!material && spriteDefaultmat) material = spriteDefaultmat->Clone();
  if (!material) return;

  material->SetColor("_InColor", inColor);
  material->SetColor("_OutColor", outColor);
  material->Keyword("_MASKENABLE_ON", state >= 1);
  material->SetFloat("_MaskEnable", state >= 1);
  // State 1 takes mask 0, state 2 mask 1. A state past the last mask is logged and leaves the
  // texture as it was.
  if (state > std::ssize(miniMapMasks)) D::Error("SetCityColorAndState state = {0} Error!!!", state);
  else if (state >= 1) material->SetTexture("_MaskFlag", miniMapMasks[size_t(state - 1)]);

  if (!item->renderer) return D::Error("SetCityColorAndState sprite renderer null " + id + "!!!");
  item->renderer->SharedMaterial(material);
  item->renderer->gameObject()->SetActive(false);
  item->renderer->gameObject()->SetActive(true);
}

// Unlike the sprites, a mesh keeps its material and takes a single colour through a property
// block.
void TerritoryMod::Paint(const Overlay& overlay, const std::string& id, const Color& color) {
  if (!overlay.binding) return;
  const auto* item = overlay.binding->GetBindingItem(id);
  if (!item) return D::Error("SetCityColorAndState Get Mesh " + id + " Info Error！！！！");
  if (!item->renderer) return D::Error("SetCityColorAndState mehs renderer null " + id + "!!!");
  MeshMatBlock.SetColor("_Color", color);
  item->renderer->SetPropertyBlock(&MeshMatBlock);
}

void TerritoryMod::Load(Overlay& overlay, const std::string& name, LoadPriority priority) {
  // `loading` is set only when there is no object yet, and a second call during a load ends here.
  // The callback clears it again, so a load that brought nothing can be repeated.
  if (overlay.object || std::exchange(overlay.loading, true)) return;
  auto take = [this, &overlay](const std::string& name, host::Object* instance) {
    auto* object = dynamic_cast<host::GameObject*>(instance);
    const bool awaited = std::exchange(overlay.loading, false);
    // An instance that is no longer awaited, or is no GameObject, has to be given back here, as no
    // overlay will hold it.
    if (!awaited || !object) {
      if (instance) Facade::Assets::ReleaseInstanceAsset(name, instance);
      return;
    }
    host::Scene::DontDestroyOnLoad(object);
    overlay.object = object;
    overlay.binding = object->GetComponent<MiniMapBinding>();
    if (!overlay.binding) D::Error("[TerritoryMod] {0} has no MiniMapBinding", name);
    OnLoaded(overlay);
  };
  Facade::Assets::GetInstanceAsset(name, take, priority);
}

// The mini-map may have come before what it is painted with.
template <class T>
void TerritoryMod::Fetch(const std::string& name, Ref<T>& field) {
  auto take = [this, &field](const std::string&, host::Object* asset) {
    field = dynamic_cast<T*>(asset);
    // Only the sprites use what is fetched this way, the masks and the default material.
    SynCityColorAndState(true, false, false);
  };
  Facade::Assets::GetAsset(name, take, LoadPriority::Default);
}

void TerritoryMod::GameConfigInitComplete() {
  if (const auto& profile = Velkin::BigSceneFx::MapLodProfiles::Default) ShowMinimapDistance = profile->ShowMiniMapDistance;
  // The names count from 1, as the states do: miniMap_mask1.png goes into slot 0 and serves state
  // 1.
  for (size_t i = 0; i < miniMapMasks.size(); ++i) Fetch(Format("miniMap_mask{0}.png", i + 1), miniMapMasks[i]);
  Fetch("SpriteDefaultMat.mat", spriteDefaultmat);
  Load(far_, MinimapLodMeshPrefabName, LoadPriority::Low);
}

void TerritoryMod::OnLoaded(const Overlay& overlay) {
  const bool isMiniMap = &overlay == &sprite_;
  if (isMiniMap && GameState::HomeState() != EHomeState::OutHome) overlay.Show(false);  // he has gone home meanwhile
  else ShowOverlay();
  // Colours that were set while this overlay was loading exist only in the cache, so it is painted
  // from there, and the other two are left alone.
  SynCityColorAndState(isMiniMap, &overlay == &near_, &overlay == &far_);
}

void TerritoryMod::StopWatching() {
  // Uses the distances noted at registration, because ShowMinimapDistance may have been changed by
  // the config since then.
  ViewDistWatcher::Inst().UnRegisterEventHandler(watchedMinimapDist_, {this, &TerritoryMod::OnCheckMinimapShowState});
  ViewDistWatcher::Inst().UnRegisterEventHandler(watchedLodDist_, {this, &TerritoryMod::OnMapViewLodChange});
}

// Again for each map: the last one's watchers went with it. One that stands since the last login has told them all already, and
// tells it now.
void TerritoryMod::Watch() {
  if (!inLoadingdMapCityMesh) return;
  StopWatching();
  watchedMinimapDist_ = ShowMinimapDistance;
  watchedLodDist_ = BigSceneUtils::GetViewLodDist(2);
  ViewDistWatcher::Inst().RegisterEventHandler(watchedMinimapDist_, {this, &TerritoryMod::OnCheckMinimapShowState}, true);
  ViewDistWatcher::Inst().RegisterEventHandler(watchedLodDist_, {this, &TerritoryMod::OnMapViewLodChange}, true);
}

void TerritoryMod::EnterOrOutHome(bool flag) {
  // A false flag returns before the exchange, so it does not use up the one start allowed until
  // the next Clear.
  if (!flag || std::exchange(inLoadingdMapCityMesh, true)) return;
  Watch();
  if (!near_.binding) CheckResourceLoaderIsBusy();
}

void TerritoryMod::CheckResourceLoaderIsBusy() {
  auto* resources = Velkin::Resources::TheResources();
  // A highest value of 5 or more puts the mesh off and asks again later. At 4 or less, or without
  // a resource system, it is requested at once.
  if (resources && std::ranges::max(resources->LoaderBusyInfo()) > 4)
    VlkGame::TimerMod::SetTimeout({this, &TerritoryMod::CheckResourceLoaderIsBusy}, 5);
  else Load(near_, MinimapMeshPrefabName, LoadPriority::HighPrior);
}

void TerritoryMod::OnCheckMinimapShowState(int state, float, bool) {
  if (!openCityMeshRegion) return;
  showMiniMapInfo = state == 1;
  ShowOverlay();
  // On the first crossing the sprite is not there yet, so ShowOverlay has chosen a mesh, and
  // OnLoaded makes the choice again when the sprite arrives.
  if (showMiniMapInfo) Load(sprite_, MinimapPrefabName, LoadPriority::HighPrior);
}

void TerritoryMod::OnMapViewLodChange(int, float, bool) {
  if (openCityMeshRegion) ShowOverlay();
}

void TerritoryMod::ShowOverlay() {
  const bool isFar = ViewDistWatcher::Inst().CurrentViewDist() > BigSceneUtils::GetViewLodDist(2);
  host::Shader::Globals().SetFloat("Global_ColorOP", isFar ? FarlineEdge : NearlineEdge);
  // Each step overrides the one before: first a mesh by distance, with the far one standing in
  // until the near one is loaded; then the sprite, if it is wanted and loaded; then none at all
  // while the regions are switched off or EnterOrOutHome has not started them.
  const Overlay* suits = isFar || !near_.object ? &far_ : &near_;
  if (showMiniMapInfo && sprite_.object) suits = &sprite_;
  if (!openCityMeshRegion || !inLoadingdMapCityMesh) suits = nullptr;
  for (const Overlay* overlay : {&sprite_, &near_, &far_}) overlay->Show(overlay == suits);
}

void TerritoryMod::SetMapCityRegionVisible(bool state) {
  // A repeated state ends here, so a call that changes nothing does not take the mini-map away.
  if (state == std::exchange(openCityMeshRegion, state)) return;
  showMiniMapInfo = false;  // it comes back when the camera next crosses its distance
  ShowOverlay();
}

// The callers share one list, so the result holds only until it is next filled, here or in
// AlncInfoChangeRefrshCityFlag. Without a layer it is empty.
const std::vector<Velkin::BigSceneFx::Content*>& TerritoryMod::Showing(const Velkin::BigSceneFx::Layer* layer) {
  _contentList.clear();
  if (layer) layer->CollectShowingContent(_contentList, ~0u, false);
  return _contentList;
}

void TerritoryMod::ActivityChangeRefreshCityEffect(bool isOpen) {
  for (auto* content : Showing(MapModMain::Inst().LayerCity))
    if (auto* city = dynamic_cast<MapCityContent*>(content)) city->ResProxy->OnActivityStatusChanged(isOpen);
}

// The hidden ones too: a flag that is being planted may have become the player's to see.
void TerritoryMod::AlncInfoChangeRefrshCityFlag() {
  const Velkin::BigSceneFx::Layer* layer = MapModMain::Inst().LayerCityFlag;
  if (!layer) return;
  // Copied, so that the loop does not run over the layer's own list while the flags are being
  // refreshed.
  _contentList = layer->GetContentList();
  for (auto* content : _contentList) {
    auto* flag = dynamic_cast<MapFamousCityFlagContent*>(content);
    if (!flag || !flag->OBJ) continue;
    flag->OBJ->RefreshForceInVisible();
    flag->ResProxy->RefreshAllianceFlagEffect();
  }
}

}  // namespace SlgGame
