/*
 * Answers questions of place on the map: the territory under a position, snapping to cells,
 * keeping within bounds, and whether two things overlap. The territory grid is read at the first
 * question and kept until a restart; the other functions hold no state. Most of them work on the
 * ground plane, x and z, and leave the height alone.
 */
#include <algorithm>

#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "host/assets/TextAsset.h"
#include "util/CommonUtil.h"

namespace SlgGame {
namespace {

constexpr int kMapSize = 1400, kCellSize = 5;

// The territory of each cell, row by row.
struct TerritoryGrid {
  int width = 0;
  std::string cells;
} grid;
const VlkGame::AtRestart renewGrid([] { grid = {}; });

// A failure leaves the grid empty, so the next question tries to load again.
bool Load() {
  host::Object* asset = Facade::Assets::GetAssetSync ? Facade::Assets::GetAssetSync("binary.bytes") : nullptr;
  if (!asset) return VlkGame::D::Error("ShowOrHideCityName::{fileName} load fail"), false;
  auto* file = dynamic_cast<host::TextAsset*>(asset);
  if (!file) return VlkGame::D::Error("ShowOrHideCityName::{fileName} text asset is null"), false;
  // Width, height, a size that nobody needs, and the number of cells: highest byte first.
  const std::string& bytes = file->Bytes();
  auto header = [&](size_t index) {
    uint32_t value = 0;
    // The cast keeps bytes from 128 up from turning negative where char is signed. Bytes 0, 0, 1,
    // 24 give 256 + 24 = 280.
    for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(bytes[index * 4 + i]);
    return value;
  };
  // The length must be tested first, since header reads within the first 16 bytes. Bytes after the
  // last cell are allowed.
  if (bytes.size() < 16 || bytes.size() - 16 < header(3) || header(0) == 0 || header(0) > header(3))
    return VlkGame::D::Error("binary.bytes is broken"), false;
  grid = {int(header(0)), bytes.substr(16, header(3))};
  return true;
}

}  // namespace

int CommonUtil::GetTerritoryIdByPos(const Vec3& pos) {
  if (grid.cells.empty() && !Load()) return 0;
  // Put as a negated range so that NaN, which fails every comparison, also gives 0.
  if (!(pos.x >= 0 && pos.x < kMapSize && pos.z >= 0 && pos.z < kMapSize)) return 0;
  // At x 12 and z 7 this is column 2 of row 1; with a width of 280, cell 282.
  size_t cell = size_t(grid.width) * size_t(int(pos.z) / kCellSize) + size_t(int(pos.x) / kCellSize);
  return cell < grid.cells.size() ? uint8_t(grid.cells[cell]) : 0;
}

host::Vec3 CommonUtil::HomeGrid2WorldPosition(int x, int y, const Vec3& homePosition) {
  // Offsets count in ten-thousandths: x 10000 and y 0 move the result by about 0.707 along both x
  // and z.
  Vec3 turned = RotateAround(Vec3(0), {0, 1, 0}, {float(x), 0, float(y)}, -45);
  return {homePosition.x + turned.x * 0.0001f, homePosition.y, homePosition.z + turned.z * 0.0001f};
}

host::Vec3 CommonUtil::RotateAround(const Vec3& center, const Vec3& axis, const Vec3& position, float angle) {
  // The axis may have any length but zero, which cannot be normalised.
  return center + glm::angleAxis(glm::radians(angle), glm::normalize(axis)) * (position - center);
}

void CommonUtil::FixPositionToGrid(Vec3& worldPos, int width, int height) {
  auto fix = [](float at, int size) {
    float whole = std::trunc(at);
    // An odd size has its centre in the middle of a cell, so 3.2 becomes 3.5. An even one has it
    // on a line: 3.7 becomes 4, while 3.5 stays at 3.
    if (size % 2 == 1) return whole + 0.5f;
    return at - whole > 0.5f ? whole + 1 : whole;
  };
  worldPos.x = fix(worldPos.x, width);
  worldPos.z = fix(worldPos.z, height);
}

void CommonUtil::LimitPosInBounds2D(Vec3& pos, const Vec2& boundsMin, const Vec2& boundsMax) {
  // The upper bound is applied last and wins if the bounds cross.
  pos.x = std::min(std::max(pos.x, boundsMin.x), boundsMax.x);
  pos.z = std::min(std::max(pos.z, boundsMin.y), boundsMax.y);
}
void CommonUtil::LimitPosInBounds2D(Vec3& pos, const Vec3& boundsMin, const Vec3& boundsMax) {
  LimitPosInBounds2D(pos, Vec2(boundsMin.x, boundsMin.z), Vec2(boundsMax.x, boundsMax.z));
}
void CommonUtil::LimitPosInBounds3D(Vec3& pos, const Vec3& boundsMin, const Vec3& boundsMax) {
  pos = glm::min(glm::max(pos, boundsMin), boundsMax);
}

bool CommonUtil::IsCollide(const Vec3& a, float aRadius, const Vec3& b, float bRadius) {
  float x = a.x - b.x, z = a.z - b.z, reach = aRadius + bRadius;
  // Comparing squares spares the root; circles that just touch collide.
  return x * x + z * z <= reach * reach;
}
bool CommonUtil::IsCollide(const Vec3& a, float awidth, float aheight, const Vec3& b, float bwidth, float bheight) {
  // Positions are centres. Widths 2 and 4 still touch at a distance of 3, as 6 <= 6.
  return 2 * std::abs(a.x - b.x) <= awidth + bwidth && 2 * std::abs(a.z - b.z) <= aheight + bheight;
}

bool CommonUtil::Contains1d(const std::vector<std::vector<int>>& array, int value) {
  // Looks at the first number of each row: {{1, 5}, {}, {3}} contains 3 but not 5.
  return std::any_of(array.begin(), array.end(), [&](const auto& row) { return !row.empty() && row[0] == value; });
}

}  // namespace SlgGame
