#pragma once
// Areas of the map as rectangles of square cells. Cell (x, z) reaches from (x, z) to (x + 1, z + 1) times the unit size.
#include <array>
#include <span>
#include <string>
#include <vector>

#include "host/base/Math.h"

namespace GeoLib {

struct CelledRegion {
  int32_t CustomId = 0, CellX = 0, CellZ = 0, CellWidth = 0, CellHeight = 0;

  int32_t MaxCellX() const { return CellX + CellWidth - 1; }
  int32_t MaxCellZ() const { return CellZ + CellHeight - 1; }
  bool ContainsCell(int x, int z) const { return CellX <= x && x <= MaxCellX() && CellZ <= z && z <= MaxCellZ(); }
  bool OverlappedWith(const CelledRegion& other) const { return Meets(other, 0, 0); }
  // Also side by side, but not corner to corner.
  bool OverlappedWithEx(const CelledRegion& other) const { return Meets(other, 1, 0) || Meets(other, 0, 1); }
  CelledRegion Extend(int n) const { return {0, CellX - n, CellZ - n, CellWidth + 2 * n, CellHeight + 2 * n}; }
  // Whatever their ids.
  bool Equals(const CelledRegion& other) const {
    return CellX == other.CellX && CellZ == other.CellZ && CellWidth == other.CellWidth && CellHeight == other.CellHeight;
  }
  std::string ToString() const;

 private:
  bool Meets(const CelledRegion& other, int gapX, int gapZ) const {
    return other.MaxCellX() + gapX >= CellX && MaxCellX() + gapX >= other.CellX && other.MaxCellZ() + gapZ >= CellZ &&
           MaxCellZ() + gapZ >= other.CellZ;
  }
};

// A cell on a border, with one of the masks of CellTexCfg.
struct CellInfo {
  int32_t CellX = 0, CellZ = 0, Mask = 0;
  bool operator==(const CellInfo&) const = default;
};

struct CellVertex {
  host::Vec3 pos{0};
  host::Vec2 uv{0};
};

// Where a cell's four corners lie in the picture of borders: lower left first, clockwise.
struct CellUV {
  CellUV() = default;
  CellUV(float x0, float y0, float x1, float y1, float x2, float y2, float x3, float y3)
      : c0(x0, y0), c1(x1, y1), c2(x2, y2), c3(x3, y3) {}
  explicit CellUV(const std::array<host::Vec2, 4>& corners) : c0(corners[0]), c1(corners[1]), c2(corners[2]), c3(corners[3]) {}

  host::Vec2 operator[](int corner) const { return corner == 0 ? c0 : corner == 1 ? c1 : corner == 2 ? c2 : c3; }
  void Set(int corner, const host::Vec2& uv);

  host::Vec2 c0{0}, c1{0}, c2{0}, c3{0};
};

struct CellUtils {
  static constexpr int Left = 0, Top = 1, Right = 2, Bottom = 3;
  static constexpr int Diagonal_LeftTop = 4, Diagonal_LeftBottom = 5, Diagonal_RightTop = 6, Diagonal_RightBottom = 7;
  static constexpr glm::ivec2 CellNeighbours[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};
  static constexpr glm::ivec2 CellDiagonalNeightbours[] = {{-1, 1}, {-1, -1}, {1, 1}, {1, -1}};
  static constexpr int MAX_CELL_POS = 4096;

  static constexpr int GetCellIndex(int x, int z) { return x + z * MAX_CELL_POS; }
  static constexpr int GetMask(int left, int top, int right, int bottom) {
    return (left & 1) << Left | (top & 1) << Top | (right & 1) << Right | (bottom & 1) << Bottom;
  }
  static constexpr int CalcEdgeCellCount(int width, int height) { return (width + height) * 2 - 4; }  // from 2 x 2 on
};

// A mask names the neighbours that lie outside; where none does, the first diagonal one that does.
struct CellTexCfg {
  static constexpr int Mask_Empty = 0, Mask_One_Left = 1, Mask_One_Top = 2, Mask_One_Right = 4, Mask_One_Bottom = 8;
  static constexpr int Mask_Two_LeftTop = 3, Mask_Two_LeftRight = 5, Mask_Two_RightTop = 6, Mask_Two_LeftBottom = 9,
                       Mask_Two_TopBottom = 10, Mask_Two_RightBottom = 12;
  static constexpr int Mask_Three_TopMid = 7, Mask_Three_LeftMid = 11, Mask_Three_BottomMid = 13, Mask_Three_RightMid = 14;
  static constexpr int Mask_Four = 15, Mask_Max = 255;
  static constexpr int Mask_InnerCorner_DLT = 16, Mask_InnerCorner_DLB = 32, Mask_InnerCorner_DRT = 64, Mask_InnerCorner_DRB = 128;

  static CellUV GetImageUV(int colIndex, int rowIndex, float contentOffset);
  static std::span<const CellUV> Normal();  // by mask
};

class CellConfig {
 public:
  explicit CellConfig(float cellUnitSize, std::span<const CellUV> uvs = {})
      : CellUnitSize(cellUnitSize), uvs_(uvs.begin(), uvs.end()) {}

  const float CellUnitSize;
  std::span<const CellUV> CellUVMaps() const { return uvs_; }  // without any there are no border meshes
  void Dispose() { uvs_ = {}; }

 private:
  std::vector<CellUV> uvs_;
};

}  // namespace GeoLib
