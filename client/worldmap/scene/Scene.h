#pragma once
// The world map as one object: its data, what the camera sees of it, its ground, and the systems that stream it in and out.
// There is one, BigSceneFx::Active, with or without a loaded map. It does nothing in a frame until EnableUpdate is set.
// Main thread only.
#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "worldmap/scene/Knowledge.h"
#include "worldmap/scene/SceneInitParam.h"

namespace host {
class Camera;
class Transform;
}  // namespace host
namespace SlgGame {
class LoadProgressGroup;
enum class QualityLevel : int32_t;
}  // namespace SlgGame
namespace Zoruv {
class CPos;
}

namespace Velkin::BigSceneFx {

class AmbientMgr;
class CameraControlComponent;
class CameraLodComponent;
class Content;
class IDetour;
class IGround;
class Layer;
class ObstacleDisplay;
class RecastDetour;
class SlgCamera;
class SystemBase;
class TileLayerHandler;

class IScene {
 public:
  virtual ~IScene() = default;
  virtual float TerrainFlat() const = 0;
  virtual bool GetHeight(Vec3& position) const = 0;
  virtual bool GetHeight(float x, float z, float& y) const = 0;
  virtual bool GetRayHitGroundPos(const host::Ray& ray, Vec3& hit) const = 0;
};

class Scene : public IScene, public host::Tracked {
 public:
  using InitParam = SceneInitParam;
  using Knowledge = Velkin::BigSceneFx::Knowledge;

  Scene();
  ~Scene() override;

  bool EnableUpdate = false;
  bool EnableMovingPreloading = true;  // a flight waits a moment for the tiles on its way
  bool EnableCentralRaycastTest = true;
  Knowledge currentKnow;
  std::vector<int16_t> HeightDataNative;  // the game's own

  // Set from the quality profile.
  uint32_t GrassDensityPercent = 100, TreeDensityPercent = 100;
  bool DisableTerrainLOD0 = false, ForceAllLighthouseVisible = false;
  static float Lod3Distance, Lod4Distance;
  static const std::array<const char*, 4> BigSceneQualityRes;
  void SetQuality(SlgGame::QualityLevel level);
  void RefreshTerrainLod();  // after DisableTerrainLOD0 changed

  void SetCamera(SlgCamera* slgCamera);
  void ChangeCamera(host::Camera* camera);
  host::Camera* Camera();
  host::Transform* CameraTransform();
  class AmbientMgr& AmbientMgr() const;

  // Takes over the references to both assets, unless it throws: then no map is loaded.
  void Initialize(InitParam para);
  bool IsInitialized() const { return _isInitialized; }
  void Update();
  void LateUpdate();
  void Clear();    // the map stays loaded
  void Dispose();  // another can be loaded

  // The view. Queries that answer false leave their results alone.
  bool GetScreenCenterGroundPos(Vec3& pos);
  bool GetViewportWorldSize(Vec2& widthHeight);
  bool GetViewportWorldSize(float& width, float& height);  // both 0 without a camera
  // Lower left, upper left, upper right, lower right.
  const std::array<Vec3, 4>& GetScreenCornerWorldGroundPos();
  bool GetViewportGroundPos(const Vec3& viewportPos, Vec3& hit) const;
  bool GetScreenGroundPos(const Vec3& screenPos, Vec3& hit) const;
  bool GetRayHitGroundPos(const host::Ray& ray, Vec3& hit) const override;
  bool GetRaycastPlanePos(const host::Ray& ray, Vec3& hit) const;  // on the plane that the camera is dragged over
  float GetViewLodDistValue(int viewLod) const;
  bool IsStoryMode() const;

  // Tiles. Without a map they are those of BigMapConst.
  int TileSize() const { return _tileSize; }
  int TileCountInAxis() const { return _tileCountInAxis; }
  int ValidWorldSize() const { return _worldSize; }
  const host::Rect& ValidWorldRange() const { return _validWorldRange; }  // empty before the first map
  Int2 GetTilePos(const Vec3& worldPos) const;
  int GetTileId(int tileX, int tileZ) const;
  int GetTileId(Int2 tilePos) const { return GetTileId(tilePos.x, tilePos.y); }
  Int2 GetTilePosById(int tileId) const { return {tileId % _tileCountInAxis, tileId / _tileCountInAxis}; }
  int GetTileIdByWorldPos(const Vec3& worldPos) const;
  // Throw std::out_of_range beyond the map's list.
  const ViewLodConfig& GetViewLodConfig(int index) const;
  uint32_t GetViewLodMask(int index) const { return GetViewLodConfig(index).viewLodMask; }

  // Heights. Without a map there are none.
  IHeightQuery* HeightInterface() const { return _heightInterface.get(); }
  IGround* GroundInterface() const { return _groundInterface.get(); }
  float TerrainFlat() const override { return BigMapConst::TerrainFlat; }
  bool GetHeight(Vec3& position) const override;
  bool GetHeight(float x, float z, float& y) const override;
  void GetHeight(Zoruv::CPos& position) const;
  bool GetMaxHeight(std::span<const Vec3> points, float& maxHeight) const;
  bool GetMaxHeight(float centerX, float centerZ, float radius, float& maxY);
  bool GetMaxHeightWithRandom(float centerX, float centerZ, float radius, int randomCount, float& maxY);

  // Layers. Masks have the bit 1 << id.
  uint64_t LayerFilter() const { return _layerFilter; }
  bool GetLayerVisible(int layerId) const;
  void SetLayerVisible(int layerId, bool visible, bool recursion);
  void SetAllLayerVisible(bool visible);
  void SetLayerVisibleByMask(uint64_t layerMask);
  bool SetLayerVisibleImpl(Layer* layer, bool visible, bool recursion);  // false where it may not
  uint64_t _unControlLayerFilter = 0;                                    // those that the calls above leave alone
  void SetUnControlLayerFilter(uint64_t mask) { _unControlLayerFilter = mask; }

  // Nodes with a tag show only where it shares a bit with this; 0 shows all.
  uint32_t GetNodeFilterMask() const { return _nodeTagFilterMask; }
  void SetNodeTagFilter(uint32_t mask) {
    _nodeTagFilterMask = mask;
    ForceCullingNextFrame(true);
  }
  void AddOrNodeTagFilter(uint32_t bits) { SetNodeTagFilter(_nodeTagFilterMask | bits); }
  void RemoveOrNodeTagFilter(uint32_t bits) { SetNodeTagFilter(_nodeTagFilterMask & ~bits); }
  void ForceCullingNextFrame(bool force);

  // Seconds of a frame that go to showing contents.
  float MaxContentLoadingTimePerframe() const;
  void MaxContentLoadingTimePerframe(float seconds);
  void IncreaseLoadingFrameTime(bool increase) { MaxContentLoadingTimePerframe(increase ? 1.0f / 24 : 1.0f / 90); }
  void SetAllTileForceVisible(bool forceVisible, bool withTerrain, SlgGame::LoadProgressGroup* progressGroup);
  bool IsAllTileLoaded() const;
  void ResetLoadProgressGroup();

  // Where trees fall, burn or blow away: bits of EOverrideEffect, and of the kinds of scenery that it is done to.
  void CreateBreakingArea(int64_t id, const Vec3& center, float radius, uint32_t effectFlag, uint32_t resTypeFilter);
  bool RemoveBreakingTreeArea(int64_t id);

  // Where a castle can't be moved to, on the world map and on an instance's.
  IDetour* MovecityDetour() const;
  IDetour* BloodMovecityDetour() const;  // none until its obstacles were shown
  void ShowMoveCityObstacle(const std::string& templateName, const std::string& materialName);
  void HideMoveCityObstacle();
  void ShowInstanceMoveCityObstacle(const std::string& templateName, const std::string& materialName);
  void HideInstanceMoveCityObstacle();

 private:
  static constexpr int32_t kSearchNodes = 32;  // of one search for a path

  void InitLayer();
  void EnableView(bool enable);
  void FillViewGetters();
  void TearDown();
  void UpdateFrameKnowledge();
  float CalcCameraToFarGroundPos(float fallback);
  TileLayerHandler* Tiles(const char* operation) const;
  void OnSingleTouchEnd(int x, int y, bool isMoving);
  void OnCameraStartMoving(const Vec3& currentPos, const Vec3& targetPos, const Func<void>& moveAction);
  void OnCameraEndMoving() {}
  void PreloadAlong(Layer& tiles, Int2 from, Int2 to);
  bool LoadInstanceNavigation();

  Ref<host::Camera> _sceneCamera;
  SlgCamera* _slgCamera = nullptr;
  CameraControlComponent* _cameraControlComponent = nullptr;
  CameraLodComponent* _cameraLodComponent = nullptr;
  Knowledge _lastKnow;
  std::array<Vec3, 4> _cornersPos{};

  InitParam _initParam;
  bool _isInitialized = false, tellsOfUnload_ = false;
  int _worldSize = BigMapConst::WorldSize, _tileSize = BigMapConst::TileSize, _tileCountInAxis = BigMapConst::TileCountInAxis;
  host::Rect _validWorldRange;
  std::shared_ptr<IHeightQuery> _heightInterface;
  std::unique_ptr<IGround> _groundInterface;
  std::vector<SystemBase*> _systemList;

  uint64_t _layerFilter = ~uint64_t(0);
  uint32_t _nodeTagFilterMask = 0;
  std::vector<Content*> _lastPreloadContentList;
  std::vector<Vec3> _tmpVertsListForHeight;

  std::unique_ptr<RecastDetour> _movecityDetour, _bloodMovecityDetour;
  std::unique_ptr<ObstacleDisplay> _obstacles, _instanceObstacles;
  std::string _editInstanceMoveCityMeshName;
};

}  // namespace Velkin::BigSceneFx
