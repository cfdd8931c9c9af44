#pragma once
// The fixed sizes and numbers of the world map. It lies in the plane of x and z, with y up.
#include <cstdint>
#include <limits>

#include "host/base/Math.h"

namespace Velkin::BigSceneFx {

using host::Vec2;
using host::Vec3;
using Int2 = glm::ivec2;

struct BigMapConst {
  static constexpr float TerrainFlat = 100, BaseGroundHeight = 105;
  static constexpr int TileSize = 100, WorldSize = 1400, EdgeTileCount = 0, TileDiagonalSize = 142, LodCount = 6;
  static constexpr int TileCountInAxis = WorldSize / TileSize + 2 * EdgeTileCount;
};

struct Const {
  static constexpr float LODDistThreshold = 25;
  static constexpr int INVALID_HANDLE = 0;
  // Where a node was when it was last culled: beyond the release circle, between that and the view circle, in view.
  static constexpr int VPOS_UNKNOWN = 0, VPOS_OUT = 1, VPOS_MID = 2, VPOS_IN = 3;
  static constexpr int MAP_LOD1 = 1, MAP_LOD2 = 2, MAP_LOD3 = 3, MAP_LOD4 = 4;
  static constexpr int VIEW_LOD1 = 1, VIEW_LOD2 = 2, VIEW_LOD3 = 3, VIEW_LOD4 = 4, VIEW_LOD5 = 5, VIEW_LOD6 = 6, VIEW_LOD7 = 7;

  static const int ShaderPropertyID_HidePercent, ShaderPropertyID_ChangeColor, ShaderPropertyID_OffsetUnits;
  static constexpr const char* TagChangeColor = "ChangeColor";
  static constexpr float ChangeColorSaturation = 0.08f;

  static constexpr Vec3 TileRadius{50, 0, 50};
  static constexpr float MaxTerrianLod0DistSqr = 62500;
  static constexpr Vec3 InvalidPos{std::numeric_limits<float>::lowest()};

  static constexpr int TileMaxNum = 9, TilePlotNum = 4, TilePlotMaxNum = 36;
  static constexpr int CityMaxNum = 10000, byteCapacity = 256, RegionColorCapacity = 16777216, RegionColorStep = 1677;

  // Each region has a colour of its own in the picture of who holds which land. Black is none.
  static host::Color32 GetTerritoryColorById(int regionId);
  static int GetTerritoryIdByColor(host::Color32 color);
};

struct CullingResult {
  static constexpr int Unknown = -1, Out = 0, In = 1, Central = 2, MostCentral = 3;
  static constexpr bool IsVisible(int result) { return result >= In && result <= MostCentral; }
};

// Kinds of scenery. Masks of them have the bit 1 << kind.
enum class ESceneResType : int32_t { Default, Terrain, TerrainLod, River, Ocean, Tree, Grass, Road, Blood, LeagueDuel };

// What becomes of the scenery inside an override area.
struct EOverrideEffect {
  static constexpr uint32_t Falling = 1, Fire = 2, Blow = 4;
};
enum class EOverrideType : int32_t { Normal, FallingEffecit };

// Squared, on the ground: heights don't count.
inline float GroundDistanceSqr(const Vec3& a, const Vec3& b) { return (a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z); }

}  // namespace Velkin::BigSceneFx
