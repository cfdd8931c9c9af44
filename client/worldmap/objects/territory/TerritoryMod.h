#pragma once
// Colours the lands of the famous cities on three overlays, and shows the one that suits the camera's distance: a near mesh, a far
// mesh, and the mini-map. Nothing shows before Facade::Game has raised GameConfigInitComplete and EnterOrOutHome(true).
#include <deque>
#include <map>

#include "engine/core/VlkModule.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/helpers/MiniMapBinding.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

struct CityMapInfo {
  std::string ID;  // the city's row
  host::Color inColor, outColor;
  int32_t LineState = 0;  // 1 to 3: a pattern on the mini-map
  int32_t ColorId = 0;    // of Map_Color
};

class TerritoryMod : public VlkGame::VlkModule {
 public:
  using Color = host::Color;

  static TerritoryMod& Inst();
  static float ShowMinimapDistance, NearlineEdge, FarlineEdge;
  static std::string MinimapPrefabName, MinimapMeshPrefabName, MinimapLodMeshPrefabName;

  // A city that has had no colour isn't touched for one below 0. An overlay that comes later catches up.
  void SetCityColorAndState(int64_t objId, int32_t colorId, int32_t state);
  void SynCityColorAndState(bool sprite, bool mesh, bool lodMesh);
  static bool FromtMapColorIdGetColor(int32_t colorId, Color& inColor, Color& outColor);  // white without a row
  void SetMapCitySpriteColor(const std::string& id, const Color& inColor, const Color& outColor, int32_t state);
  void SetMapCityMeshColor(const std::string& id, const Color& color, int32_t /*state*/ = 0) { Paint(near_, id, color); }
  void SetMapLodCityMeshColor(const std::string& id, const Color& color, int32_t /*state*/ = 0) { Paint(far_, id, color); }

  // State 1: the camera is beyond the threshold.
  void OnCheckMinimapShowState(int state, float threshold, bool immediate);
  void OnMapViewLodChange(int state, float threshold, bool immediate);
  void CheckResourceLoaderIsBusy();  // the near mesh waits for a quiet moment

  void Start() override { Wire(true); }
  void Clear(int mode) override;
  void Dispose() override;

 private:
  struct Overlay {
    Ref<host::GameObject> object;
    Ref<MiniMapBinding> binding;
    bool loading = false;

    void Show(bool show) const {
      if (object) object->SetActive(show);
    }
  };

  void Wire(bool on);
  void GameConfigInitComplete();
  void EnterOrOutHome(bool flag);
  void SetMapCityRegionVisible(bool state);
  void SetChacheMeshRegionMapObjVisible(bool flag) { near_.Show(flag); }
  void ActivityChangeRefreshCityEffect(bool isOpen);
  void AlncInfoChangeRefrshCityFlag();
  const std::vector<Velkin::BigSceneFx::Content*>& Showing(const Velkin::BigSceneFx::Layer* layer);

  void Load(Overlay& overlay, const std::string& name, Velkin::Resources::LoadPriority priority);
  void OnLoaded(const Overlay& overlay);
  template <class T>
  void Fetch(const std::string& name, Ref<T>& field);
  void Watch();
  void StopWatching();
  void ShowOverlay();  // the one that suits the distance and has come; the others hide
  void Paint(const Overlay& overlay, const std::string& id, const Color& color);

  Overlay sprite_, near_, far_;
  host::PropertyBlock MeshMatBlock;
  std::array<Ref<host::Texture>, 3> miniMapMasks;
  Ref<host::Material> spriteDefaultmat;
  std::map<std::string, Ref<host::Material>> cityMaterials_;  // on the mini-map
  std::deque<Ref<host::Material>> CahceMaterialQueue;
  std::map<std::string, CityMapInfo> cacheMapCityInfo;
  float watchedMinimapDist_ = 0, watchedLodDist_ = 0;
  bool inLoadingdMapCityMesh = false, showMiniMapInfo = false, openCityMeshRegion = true;
  std::vector<Velkin::BigSceneFx::Content*> _contentList;
};

}  // namespace SlgGame
