/*
 * Finds the corners of a border mask's tile in a picture divided five by five, and formats a
 * region as text.
 */
#include "worldmap/objects/territory/CelledRegion.h"

#include "host/base/Format.h"

namespace GeoLib {

using host::Vec2;

std::string CelledRegion::ToString() const {
  return Format("ID={0}, Rect= x:{1} z:{2} width:{3} height:{4}", CustomId, CellX, CellZ, CellWidth, CellHeight);
}

void CellUV::Set(int corner, const Vec2& uv) {
  if (corner >= 0 && corner < 4) *std::array{&c0, &c1, &c2, &c3}[size_t(corner)] = uv;
}

CellUV CellTexCfg::GetImageUV(int colIndex, int rowIndex, float contentOffset) {
  // Draws the tile in by contentOffset on all four sides: column 1 with 1/128 runs from about
  // 0.208 to 0.392.
  Vec2 low = Vec2(colIndex, rowIndex) * 0.2f + contentOffset, high = low + 0.2f - 2 * contentOffset;
  return {low.x, low.y, low.x, high.y, high.x, high.y, high.x, low.y};
}

std::span<const CellUV> CellTexCfg::Normal() {
  static const auto all = [] {
    constexpr size_t kMasks[] = {0, 1, 2, 4, 8, 3, 5, 9, 6, 10, 12, 7, 11, 13, 14, 15, 128, 64, 32, 16};  // as the picture reads
    std::array<CellUV, Mask_Max> uvs;
    // Rows count from the bottom while the list starts at the top: mask 3, at index 5, is column
    // 1, row 3. Unlisted masks keep zero corners.
    for (int i = 0; i < std::ssize(kMasks); ++i) uvs[kMasks[i]] = GetImageUV(i % 4, 4 - i / 4, 1.0f / 128);
    return uvs;
  }();
  return all;
}

}  // namespace GeoLib
