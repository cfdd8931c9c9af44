#pragma once
// Puts the game's objects on the world map: it makes their layers, runs the map components, and tells them, the contents and
// the rest of the game how the view changes. See README.md.
#include <array>
#include <vector>

#include "engine/core/VlkModule.h"
#include "facade/Message.h"
#include "host/base/Action.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

class MapComponent;
enum class EHomeState : int32_t;

class MapModMain : public VlkGame::VlkModule {
 public:
  using Vec3 = host::Vec3;
  using Layer = Velkin::BigSceneFx::Layer;
  using ThresholdHandler = Func<void, int, float, bool>;

  static MapModMain& Inst();

  bool IsLoaded = false;
  Velkin::BigSceneFx::Scene* BigScene = nullptr;  // while it is loaded
  int MapLod = 0, ViewLod = 0;                    // 1 to 4, and 0 to 7
  Vec3 ViewPos{0};
  float ViewDist = 0;
  bool IsSeenFromAfar() const;          // beyond view level 2: neither soldiers nor most models show
  bool DisableRefreshViewPort = false;  // the registry stands still meanwhile

  Action<float, float> Event_OnViewPosChanged;  // x and z
  Action<float> Event_OnViewDistChanged;
  Action<int> Event_OnLodChanged, Event_OnViewLodChanged;
  Action<const Vec3&> Event_OnViewRotateChanged;
  Action<const std::array<Vec3, 4>&> Event_OnMiniViewportChanged;  // the ground under the screen's corners

  // Of the loaded map. Both sorts of marks share one layer.
  Ref<Layer> LayerRoot, LayerStatic, LayerTile, LayerTerrain, LayerLowTerrain, LayerDecorations, LayerBloodDecorations,
      LayerLeagueDuelDecorations, LayerDecorationsRoad;
  Ref<Layer> LayerDynamic, LayerMapObject, LayerMapCastle, LayerMapResMine, LayerMapMonster, LayerMapCommonMarch, LayerMapMarchLine,
      LayerMapArmy, LayerMapAssemble, LayerMapReward, LayerMapAllianceFlag, LayerMapAllianceRes, LayerCityFlag,
      LayerMapAllianceFortress, LayerBounty, LayerBattleArmy, LayerMapAllianceMapTrap, LayerMapModel_Monster, LayerMapWormTower,
      LayerMapWormVortex, LayerLeagueDuelBuild, LayerLeagueDuelDrop;
  Ref<Layer> LayerClientObject, LayerCity, LayerMapAssisitMark, LayerMapAllianceMark, LayerMapSpace, LayerCreateSeat,
      LayerMapAllianceMapRes, LayerMapModel;
  int LayerIDStatic = 0, LayerIDTile = 0, LayerIDTerrain = 0, LayerIDLowTerrain = 0, LayerIDDecorations = 0,
      LayerIDBloodDecorations = 0, LayerIDLeagueDuelDecorations = 0, LayerIDDecorationsRoad = 0;
  int LayerIDDynamic = 0, LayerIDMapObject = 0, LayerIDMapCastle = 0, LayerIDMapResMine = 0, LayerIDMonster = 0,
      LayerIDCommonMarch = 0, LayerIDMarchLine = 0, LayerIDArmy = 0, LayerIDAssemble = 0, LayerIDReward = 0,
      LayerIDAllianceFlag = 0, LayerIDAllianceRes = 0, LayerIDCityFlag = 0, LayerIDAllianceFortress = 0, LayerIDBattleArmy = 0,
      LayerIDAllianceTrap = 0, LayerIDMapWormTower = 0, LayerIDMapWormVortex = 0, LayerIDLeagueDuelBuild = 0,
      LayerIDLeagueDuelDrop = 0;
  int LayerIDClientObject = 0, LayerIDCity = 0, LayerIDMapPersonalMark = 0, LayerIDMapAlncMark = 0, LayerIDMapSpace = 0,
      LayerIDCreateSeat = 0, LayerIDAllianceMapRes = 0;

  // The map calls these three; the first once the layers of the land are there.
  void InitLayers();
  void OnBigSceneLoaded();
  void OnBigSceneUnload();

  // Handed on to the hot-update half (see MapMainFix); the two of the rallies only once the map is loaded.
  void OnSCGetAllRally(const Facade::Message::Object& message);
  void OnSCSyncRallyInfo(const Facade::Message::Object& message);
  void OnSCAlncTerritory(const Facade::Message::Object& message);
  void OnSCGetAlncBuildingInfo(const Facade::Message::Object& message);

  bool GetLayerVisible(int layerId) const;
  // To the contents of a layer and of those below it whose flags share a bit with the mask: those that show, or all.
  void NotifyShowingContent(IObjEventData& eventData, int layerId, uint32_t mask);
  void NotifyAllContent(IObjEventData& eventData, int layerId, uint32_t mask);
  void DisableLayerLOD3UI(int layerId, bool disable, bool notify);
  void NotifyLod3UIToggleEvent(int layerID);
  void NotifyMapObjChangeSkin(int layerId, bool changeOrRevert, uint32_t mask);

  // The map is flat, and every way is straight: no path is ever found.
  bool GetHeight(Vec3& position) const;
  Vec3 ParseWorldPosHeight(float x, float z) const;
  bool FindPath(const Vec3& start, const Vec3& end, std::vector<Vec3>& results, bool enableDebugLog = false) const { return false; }
  float FindPathDistance(const Vec3& start, const Vec3& end) const { return glm::distance(start, end); }
  float FindPathDistance(const Vec3& start, const Vec3& end, bool& found) const {
    found = false;
    return FindPathDistance(start, end);
  }

  void ForceSetViewPos(const Vec3& position) { OnViewPosChanged(position, position); }
  // See ViewDistWatcher. The handler is told at once how things stand.
  void AddViewDistThresholdEventHandler(float distThreshold, ThresholdHandler handler);
  void RemoveViewDistThresholdEventHanlder(float distThreshold, const ThresholdHandler& handler);

  void Start() override;
  bool NeedUpdate() const override { return true; }
  void Update() override;
  void Clear(int mode) override;
  void Dispose() override;

 protected:
  bool EnableInCurrentState() const override;

 private:
  MapModMain();
  void Wire(bool on);
  void ReadKnowledge();
  void OnLodChanged(int lod);
  void OnViewLodChanged(int viewLod);
  void OnViewPosChanged(const Vec3& current, const Vec3& target);
  void OnViewDistChanged(float distance);
  void FollowHomeState();

  std::vector<MapComponent*> _mapComponentList;
  int _lastKnowledgeVersion = 0;
  bool _viewPosChanging = false;
  EHomeState _homeState{};  // as the contents were last told
};

}  // namespace SlgGame
