#pragma once
// Keeps walkers on the ground. The start-up's scene has neither of these components: whoever needs one adds it.
#include <unordered_map>

#include "scene/entities/IEntity.h"
#include "scene/scenes/ISceneManager.h"

namespace host {
class GameObject;
}

namespace Velkin::Scenes::Detour {

class IDetourInterface : public ISceneComponent {
  DESCRIBE(IDetourInterface, ISceneComponent)

 public:
  // True where it has moved the position onto ground of those layers.
  virtual bool CheckValidPositon(Vec3& position, float distance, int checkLayer) = 0;
};

// Looks down from far above.
class VlkSceneRecastDetour : public IDetourInterface {
  DESCRIBE(VlkSceneRecastDetour, IDetourInterface)

 public:
  bool CheckValidPositon(Vec3& position, float distance, int checkLayer) override;
};

struct GridNode {
  static constexpr uint8_t kWalkable = 0, kSkillObstacle = 2;
  int16_t x = 0, y = 0;
  uint8_t flag = kWalkable;
};

struct SearchGrid {
  int width = 0, height = 0;
  std::vector<uint8_t> flags;  // column after column
  GridNode Node(int x, int y) const { return {int16_t(x), int16_t(y), flags.at(size_t(x) * size_t(height) + size_t(y))}; }
};

enum class DiagonalMovement : int32_t { Always, Never, IfAtLeastOneWalkable, OnlyWhenNoObstacles };
enum class HeuristicMode : int32_t { Manhattan, Euclidean, Chebyshev };

// Holds a scene's grid of walkable cells, and can show it. It moves nobody.
class VlkSceneAStarDetour : public IDetourInterface {
  DESCRIBE(VlkSceneAStarDetour, IDetourInterface)

 public:
  bool OpenDebugMode = false;
  Detour::DiagonalMovement DiagonalMovement = DiagonalMovement::IfAtLeastOneWalkable;
  Detour::HeuristicMode HeuristicMode = HeuristicMode::Euclidean;

  // Until the scene is left. Its first cell lies at that place.
  void SetGrid(SearchGrid grid, int startX, int startZ) {
    searchGrid = std::move(grid);
    mapStartX = startX;
    mapStartZ = startZ;
  }
  bool CheckValidPositon(Vec3&, float, int) override { return false; }
  void OnEnter() override;
  void OnLeave() override;

 private:
  int mapStartX = 0, mapStartZ = 0;
  std::optional<SearchGrid> searchGrid;
};

// Lays a marker on each cell that is walkable, or blocked by a skill.
struct AStarDebugMgr {
  static int StartX, StartZ;
  static std::unordered_map<int, Ref<host::GameObject>> GridGoDic;

  static void InitGridResource();
  static void DrawAllGrid(const SearchGrid& grid, int startx, int startz);
  // Throws std::invalid_argument for a cell that has one.
  static void AddGridGameobject(const GridNode& node);
  static int HashId(int x, int y) { return y + x * 512; }
  static void ClearData();

 private:
  static Ref<host::GameObject> walkableObject, unWalkableObject, obs_skillObject;
};

}  // namespace Velkin::Scenes::Detour

namespace Velkin::Scenes {

struct DetourExtensions {
  static int WalkSurfaceLayer;  // each check complains while it is below 0
  static int ColliderLayaer;    // the ground's layers, a bit each

  static Detour::VlkSceneRecastDetour* GetDetourController(const Common::IVlkContainer* scene);
  static bool CheckValidPositon(ISceneManager* manager, Vec3& position);
};

}  // namespace Velkin::Scenes

namespace Velkin::Entities {

class VlkEntityDetour : public VlkEntityComponent {
  DESCRIBE(VlkEntityDetour, VlkEntityComponent)

 public:
  int ailityFlag = 0xFFFF;  // the kinds of ground that it can cross
};

}  // namespace Velkin::Entities
