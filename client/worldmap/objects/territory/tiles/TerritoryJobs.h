#pragma once
// From the cells of a territory to the tiles along its border, step by step. All buffers are the caller's, and all runs on his
// thread. A cell is x << 16 | y. Grids go column by column: (i, j) of one of height H is at j + i * H. 0 is inside, 1 outside.
#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "host/base/Math.h"

namespace SlgGame {

// The rectangle around the cells; empty without any.
struct TerritoryCalcSize {
  std::span<const int32_t> Datas;
  host::Rect* RectResult = nullptr;

  void Execute() const;
  static host::Rect GetTerritoryCalcSize(std::span<const int32_t> cells);
};

// In each row, all between the first and the last cell is inside.
struct TerritoryFillingData {
  std::span<const int32_t> Datas;
  std::span<uint8_t> ResultDatas;
  int32_t Width = 0, Height = 0, StartX = 0, StartY = 0;

  void Execute() const;
  uint8_t Set(int i, int j, uint8_t value) const { return ResultDatas[size_t(j) + size_t(i) * size_t(Height)] = value; }
  static void DoTerritoryFillingData(std::span<const int32_t> cells, int width, int height, int startX, int startY,
                                     std::span<uint8_t> resultDatas);
};

// A tile stands on each corner whose four cells aren't all alike. The last column and row of the result are not written.
struct TerritoryAutoTileData {
  static constexpr uint8_t NoTile = 255;

  std::span<const uint8_t> Datas;  // with each cell twice in each direction
  std::span<uint8_t> ResultDatas;
  int32_t Width = 0, Height = 0, DataIndexScale = 2;
  int32_t* resultCount = nullptr;

  void Execute() const;
  uint8_t Get(int i, int j) const { return Datas[size_t(j) + size_t(i) * size_t(Height) * size_t(DataIndexScale)]; }
  static int32_t DoTerritoryFillingData(std::span<const uint8_t> data, int width, int height, int dataIndexScale,
                                        std::span<uint8_t> resultDatas);
  // A bit for each cell inside: upper right, upper left, lower left, lower right.
  static uint8_t TileType(uint8_t a, uint8_t b, uint8_t c, uint8_t d) {
    int sum = a + b + c + d;
    return sum == 0 || sum == 4 ? NoTile : uint8_t(!a | !b << 1 | !c << 2 | !d << 3);
  }
};

// For each tile its place in the atlas of 4 x 4, and in the world.
struct TerritoryGenInstancingData {
  std::span<const uint8_t> Datas;
  std::span<int16_t> CoordinatedataMap;  // each tile's number, or -1
  std::span<host::Vec4> uvOffsetArr;
  std::span<host::Mat4> mMatrix4x4;
  host::Vec3 mRegionPos{0};
  int32_t Width = 0, Height = 0;
  float mTileScale = 1;

  void Execute() const;
  uint8_t Get(int i, int j) const { return Datas[size_t(j) + size_t(i) * size_t(Height)]; }
  static void DoTerritoryGenInstancingData(std::span<const uint8_t> tileTypes, int width, int height, float tileScale,
                                           const host::Vec3& startPos, std::span<host::Vec4> uvOffsets,
                                           std::span<host::Mat4> matrices, std::span<int16_t> coordinates);
  static int Map(int tileType) {
    constexpr uint8_t kAtlasIndex[] = {5, 8, 9, 0, 13, 6, 2, 14, 12, 1, 5, 15, 3, 11, 10};
    return uint8_t(tileType) < std::size(kAtlasIndex) ? kAtlasIndex[uint8_t(tileType)] : 5;
  }
  static host::Vec4 UvOffset(int tileType) { return {Map(tileType) & 3, Map(tileType) >> 2, 0, 0}; }
  static host::Mat4 Placed(const host::Vec3& origin, float scale, int column, int row) {
    host::Mat4 matrix(scale);
    matrix[3] = {origin.x + scale * float(column), origin.y, origin.z + scale * float(row), 1};
    return matrix;
  }
};

// The fog hides no tile: all are appended to the results.
struct CullingTileInFog {
  std::vector<host::Vec4>& resultOffsetArr;
  std::vector<host::Mat4>& resultMatrix4x4;
  std::span<const host::Vec4> uvOffsetArr;
  std::span<const host::Mat4> mMatrix4x4;
  const std::unordered_map<int32_t, host::Rect>* WarFogDataMapping = nullptr;
  int32_t DataLength = 0;

  void Execute() const;
};

}  // namespace SlgGame
