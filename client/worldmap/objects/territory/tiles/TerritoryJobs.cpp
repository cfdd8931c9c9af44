/*
 * Each static entry builds its struct on the spot and runs Execute at once, so a job keeps nothing
 * between calls and answers through the buffers it was handed. The rectangle of TerritoryCalcSize
 * can serve as the origin and size for TerritoryFillingData, which marks the cells.
 * TerritoryAutoTileData reads such marks doubled and names a tile type per corner, and
 * TerritoryGenInstancingData turns the types into atlas places and matrices. Before a job touches
 * a grid it checks the sizes with Holds, and on a mismatch logs and returns.
 */
#include "worldmap/objects/territory/tiles/TerritoryJobs.h"

#include "engine/core/D.h"

namespace SlgGame {

using VlkGame::D;

namespace {

// The shift keeps the sign, so x runs from -32768 to 32767, while the mask leaves y in 0 to 65535:
// 0x00030005 is (3, 5).
glm::ivec2 Unpack(int32_t cell) { return {cell >> 16, cell & 0xFFFF}; }

// Divides rather than multiplies, so large sides can't overflow: 12 elements hold 4 x 3, as 12 / 3
// is 4, but not 5 x 3. A buffer larger than needed passes, and so does a height of 0.
bool Holds(size_t size, int64_t width, int64_t height, const char* job) {
  bool holds = width >= 0 && height >= 0 && (height == 0 || width <= int64_t(size) / height);
  if (!holds) D::Error("[{0}] {1} elements are no grid of {2} x {3}", job, size, width, height);
  return holds;
}

}  // namespace

void TerritoryCalcSize::Execute() const {
  *RectResult = {};
  if (Datas.empty()) return;
  // Both corners are cells of the territory, hence the 1 added to each side below: x from 3 to 5
  // is 3 wide, and a lone cell is 1 x 1.
  glm::ivec2 low = Unpack(Datas[0]), high = low;
  for (int32_t cell : Datas) {
    low = glm::min(low, Unpack(cell));
    high = glm::max(high, Unpack(cell));
  }
  *RectResult = {float(low.x), float(low.y), float(high.x - low.x + 1), float(high.y - low.y + 1)};
}

host::Rect TerritoryCalcSize::GetTerritoryCalcSize(std::span<const int32_t> cells) {
  host::Rect rect;
  TerritoryCalcSize{cells, &rect}.Execute();
  return rect;
}

void TerritoryFillingData::Execute() const {
  if (!Holds(ResultDatas.size(), Width, Height, "TerritoryFillingData")) return;
  std::fill_n(ResultDatas.begin(), size_t(Width) * size_t(Height), 1);
  // A row without cells keeps first = Width and last = -1, so the loop at the end fills nothing
  // there. Order and duplicates among the cells don't matter: columns 5 and 2 give 2 to 5, with
  // the gap.
  std::vector<std::pair<int, int>> spans(size_t(Height), {Width, -1});
  for (int32_t cell : Datas) {
    // In 64 bits, since x minus a far StartX may not fit an int.
    int64_t column = int64_t(Unpack(cell).x) - StartX, row = int64_t(Unpack(cell).y) - StartY;
    if (column < 0 || column >= Width || row < 0 || row >= Height) {
      D::Error("[TerritoryFillingData] cell ({0}, {1}) lies outside the rectangle", Unpack(cell).x, Unpack(cell).y);
      continue;
    }
    auto& [first, last] = spans[size_t(row)];
    first = std::min(first, int(column));
    last = std::max(last, int(column));
  }
  for (int row = 0; auto [first, last] : spans) {
    for (int column = first; column <= last; ++column) Set(column, row, 0);
    ++row;
  }
}

void TerritoryFillingData::DoTerritoryFillingData(std::span<const int32_t> cells, int width, int height, int startX, int startY,
                                                  std::span<uint8_t> resultDatas) {
  TerritoryFillingData{cells, resultDatas, width, height, startX, startY}.Execute();
}

void TerritoryAutoTileData::Execute() const {
  *resultCount = 0;
  // Below 2 x 2 there is no corner between four cells, so this ends without a log. The count is
  // already 0 by then, which the static entry relies on, as it passes an uninitialised one.
  if (Width < 2 || Height < 2 || !Holds(ResultDatas.size(), Width, Height, "TerritoryAutoTileData")) return;
  // Columns are read up to 2 * Width - 2, and rows likewise.
  int64_t column = DataIndexScale < 2 ? -1 : int64_t(Height) * DataIndexScale;
  // A scale below 2 has made column -1, which Holds turns down. Width 4 and Height 3 at scale 2
  // need 7 columns of 6, or 42 bytes.
  if (!Holds(Datas.size(), 2 * int64_t(Width) - 1, column, "TerritoryAutoTileData")) return;
  for (int c = 0; c < Width - 1; ++c) {
    for (int r = 0; r < Height - 1; ++r) {
      // Cell c fills columns 2c and 2c + 1, so i is its last column and i + 1 the first of cell c
      // + 1. For c = 1 these are 3 and 4, and the four reads meet around one corner.
      int i = 2 * c + 1, j = 2 * r + 1;
      uint8_t type = TileType(Get(i + 1, j + 1), Get(i, j + 1), Get(i, j), Get(i + 1, j));
      ResultDatas[size_t(r) + size_t(c) * size_t(Height)] = type;
      *resultCount += type != NoTile;
    }
  }
}

int32_t TerritoryAutoTileData::DoTerritoryFillingData(std::span<const uint8_t> data, int width, int height, int dataIndexScale,
                                                      std::span<uint8_t> resultDatas) {
  int32_t count;
  TerritoryAutoTileData{data, resultDatas, width, height, dataIndexScale, &count}.Execute();
  return count;
}

void TerritoryGenInstancingData::Execute() const {
  if (!Holds(std::min(Datas.size(), CoordinatedataMap.size()), Width, Height, "TerritoryGenInstancingData")) return;
  size_t count = 0, room = std::min(uvOffsetArr.size(), mMatrix4x4.size());
  for (int c = 0; c < Width - 1; ++c) {
    for (int r = 0; r < Height - 1; ++r) {
      // Set to -1 before the tests, so a corner without a tile keeps it, and so does the first
      // tile that finds no room. The corners after that one aren't reached.
      int16_t& number = CoordinatedataMap[size_t(r) + size_t(c) * size_t(Height)] = -1;
      if (Get(c, r) == TerritoryAutoTileData::NoTile) continue;
      if (count == room) return D::Error("[TerritoryGenInstancingData] there are more tiles than the {0} that fit", room);
      // Type 4, with just the lower left cell inside, maps to picture 13: column 13 & 3 = 1, row
      // 13 >> 2 = 3.
      uvOffsetArr[count] = UvOffset(Get(c, r));
      mMatrix4x4[count] = Placed(mRegionPos, mTileScale, c, r);
      number = int16_t(count++);
    }
  }
}

void TerritoryGenInstancingData::DoTerritoryGenInstancingData(std::span<const uint8_t> tileTypes, int width, int height,
                                                              float tileScale, const host::Vec3& startPos,
                                                              std::span<host::Vec4> uvOffsets, std::span<host::Mat4> matrices,
                                                              std::span<int16_t> coordinates) {
  TerritoryGenInstancingData{tileTypes, coordinates, uvOffsets, matrices, startPos, width, height, tileScale}.Execute();
}

void CullingTileInFog::Execute() const {
  // With a height of 1 this is a bounds check: DataLength may be neither negative nor above the
  // shorter list. The sources must not view the result vectors themselves, as insert can move
  // their storage.
  if (!Holds(std::min(uvOffsetArr.size(), mMatrix4x4.size()), DataLength, 1, "CullingTileInFog")) return;
  resultOffsetArr.insert(resultOffsetArr.end(), uvOffsetArr.begin(), uvOffsetArr.begin() + DataLength);
  resultMatrix4x4.insert(resultMatrix4x4.end(), mMatrix4x4.begin(), mMatrix4x4.begin() + DataLength);
}

}  // namespace SlgGame
