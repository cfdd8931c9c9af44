/*
 * Turns a bitmap into three parallel lists, the position, atlas place and matrix of each border
 * tile, and draws them in batches through one shared property block. SetBitMap and AutoTile each
 * rebuild the lists, sorted by column and then by row, and AddDrawPart needs that order for its
 * search. Materials are cloned once, and the setters write into the clones that exist. Update
 * sends the full lists to DrawMapPart, which loads the offsets of a batch before it draws that
 * batch.
 */
#include "worldmap/objects/territory/tiles/TileMap.h"

#include "engine/core/D.h"
#include "host/draw/Graphics.h"
#include "render/camera/MeshUtils.h"
#include "worldmap/objects/territory/tiles/TerritoryJobs.h"

namespace VkTileMap3D {

using Tiling = SlgGame::TerritoryAutoTileData;
using Instancing = SlgGame::TerritoryGenInstancingData;

// The 2 added to each side is a rim of outside cells; without it a territory that touches the edge
// of the bitmap would have no border there. A negative size counts as 0.
TileMap::TileMap(std::span<const uint8_t> bitmap, float tileScale, const host::Vec3& regionPos, int width, int height)
    : width(std::max(width, 0) + 2), height(std::max(height, 0) + 2), mRegionPos(regionPos), mTileScale(tileScale) {
  SetBitMap(bitmap);
}

void TileMap::SetBitMap(std::span<const uint8_t> bitmap) {
  const size_t columns = size_t(width - 2), rows = size_t(height - 2);
  // Returns before the lists are cleared, so after a bitmap that is too short the old tiles stay.
  if (bitmap.size() < columns * rows)
    return VlkGame::D::Error("[TileMap.SetBitMap] {0} bytes are no bitmap of {1} x {2}", bitmap.size(), columns, rows);
  mTilePosMap.clear();
  uvOffsetArr.clear();
  mMatrix4x4.clear();
  // Two columns at a time, with the rim around them.
  std::vector<uint8_t> left(rows + 2, 1), right = left, types(rows + 1);
  // Here left is bitmap column c - 1 and right is column c, and the swap hands each column on. One
  // extra pass, with right all outside, closes the far side. A single inside cell gives tiles (0,
  // 0), (0, 1), (1, 0) and (1, 1) of types 1, 8, 2 and 4.
  for (size_t c = 0; c <= columns; ++c, left.swap(right)) {
    // Copied from index 1 on, so the first and last entries stay 1 as the rim below and above.
    if (c < columns) std::ranges::copy(bitmap.subspan(c * rows, rows), right.begin() + 1);
    else std::ranges::fill(right, 1);
    const uint8_t *l = left.data(), *r = right.data();
    uint8_t* type = types.data();
    // Because of the rim, index j + 1 is bitmap row j, so tile j lies between rows j - 1 and j.
    for (size_t j = 0; j <= rows; ++j) type[j] = Tiling::TileType(r[j + 1], l[j + 1], l[j], r[j]);
    for (size_t j = 0; j <= rows; ++j) {
      if (type[j] == Tiling::NoTile) continue;
      mTilePosMap.emplace_back(c, j);
      uvOffsetArr.push_back(Instancing::UvOffset(type[j]));
    }
  }
  mMatrix4x4.reserve(mTilePosMap.size());
  for (auto [column, row] : mTilePosMap) mMatrix4x4.push_back(Instancing::Placed(mRegionPos, mTileScale, column, row));
}

// Unlike SetBitMap, a grid too small for the size leaves no tiles: the count comes back as 0 and
// the lists are emptied.
void TileMap::AutoTile(std::span<const uint8_t> doubled, int dataScale) {
  // Filled with NoTile because the job leaves the last column and row unwritten, and the scan
  // below would take a 0 there for a tile.
  std::vector<uint8_t> types(size_t(width) * size_t(height), Tiling::NoTile);
  std::vector<int16_t> numbers(types.size());
  auto count = size_t(Tiling::DoTerritoryFillingData(doubled, width, height, dataScale, types));
  uvOffsetArr.resize(count);
  mMatrix4x4.resize(count);
  Instancing::DoTerritoryGenInstancingData(types, width, height, mTileScale, mRegionPos, uvOffsetArr, mMatrix4x4, numbers);
  mTilePosMap.clear();
  // Runs in the order in which the tiles were numbered, so entry n belongs to offset and matrix n.
  // With a height of 5, index 13 is column 2, row 3.
  for (size_t i = 0; i < types.size(); ++i)
    if (types[i] != Tiling::NoTile) mTilePosMap.emplace_back(i / size_t(height), i % size_t(height));
}

// Continues after the first DrawPartCount tiles: a caller who sets it to 0 starts afresh, and
// otherwise tiles shared by overlapping rectangles are collected twice.
void TileMap::AddDrawPart(int startX, int startY, int partWidth, int partHeight) {
  DrawPartCount = std::clamp(DrawPartCount, 0, int(partMatrix4x4.size()));
  partUvOffsetArr.resize(size_t(DrawPartCount));
  partMatrix4x4.resize(size_t(DrawPartCount));
  // Pairs compare by column, then row, so the search lands at the first candidate. The loop stops
  // at the first column past the rectangle, but rows are tested one by one: from (2, 3), 2 x 4
  // takes columns 2 to 3 and rows 3 to 6.
  auto first = size_t(std::ranges::lower_bound(mTilePosMap, std::pair(startX, startY)) - mTilePosMap.begin());
  for (size_t i = first; i < mTilePosMap.size() && mTilePosMap[i].first < int64_t(startX) + partWidth; ++i) {
    if (int row = mTilePosMap[i].second; row < startY || row >= int64_t(startY) + partHeight) continue;
    partUvOffsetArr.push_back(uvOffsetArr[i]);
    partMatrix4x4.push_back(mMatrix4x4[i]);
    ++DrawPartCount;
  }
}

// The first material stays; later calls and null change nothing. Colour and edge width are stored,
// so they may be set before the copy is made.
void TileMap::Adopt(Ref<host::Material>& copy, const host::Material* material) const {
  if (copy || !material) return;
  copy = material->Clone();
  copy->SetOverrideTag("RenderType", "Transparent");
  copy->RenderQueue(3001);
  copy->SetColor("_BaseColor", mColor);
  copy->SetFloat("_EdgeWidth", mEdgeWidth);
}

template <class Set>
void TileMap::ForMaterials(Set set) const {
  for (host::Material* material : {mMat.get(), mNearMat.get()})
    if (material) set(*material);
}

void TileMap::SetAtlas(host::Texture* atlas) {
  ForMaterials([&](host::Material& material) { material.SetTexture("_BaseMap", atlas); });
}

void TileMap::SetColor(const host::Color& color) {
  mColor = color;
  ForMaterials([&](host::Material& material) { material.SetColor("_BaseColor", color); });
}

void TileMap::SetEdgeWidth(float edgeWidth) {
  mEdgeWidth = edgeWidth;
  ForMaterials([&](host::Material& material) { material.SetFloat("_EdgeWidth", edgeWidth); });
}

void TileMap::SetDotLine(float value) {
  ForMaterials([&](host::Material& material) { material.SetFloat("_DotLine", value); });
}

// 2500 tiles go out as 1023, 1023 and 454. Offsets and matrices must advance together, and the
// surplus of the longer list is ignored.
void TileMap::DrawMapPart(bool isNear, std::span<const host::Vec4> offsets, std::span<const host::Mat4> matrices, int stateArea) {
  for (size_t at = 0, all = std::min(offsets.size(), matrices.size()); at < all; at += InitUvOffsetArrayCount) {
    size_t count = std::min<size_t>(all - at, InitUvOffsetArrayCount);
    GenInstancingData(offsets.subspan(at, count));
    DrawMap(isNear, int(count), matrices.subspan(at), stateArea);
  }
}

void TileMap::GenInstancingData(std::span<const host::Vec4> offsets) {
  static const host::PropertyId kOffsets("_UV_Offset_Array");
  if (!offsets.empty()) mMpb.SetVectorArray(kOffsets, offsets);
}

// A near draw takes mNearMat whatever the state is. Without the chosen material nothing is drawn.
void TileMap::DrawMap(bool isNear, int count, std::span<const host::Mat4> matrices, int stateArea) {
  host::Material* material = isNear ? mNearMat.get() : stateArea == 0 || stateArea == 2 ? mMat.get() : nullptr;
  if (!material || count < 1) return;
  host::Graphics::DrawInstanced(MeshUtils::QuadMesh(), 0, material, matrices.first(std::min(size_t(count), matrices.size())), &mMpb,
                                0, nullptr, {.castShadows = host::ShadowCastingMode::Off});
}

// Each member is emptied before its material is destroyed, so when the destructor follows an
// explicit call, the same material isn't destroyed twice.
void TileMap::Dispose() {
  host::DestroyNow(std::exchange(mMat, nullptr));
  host::DestroyNow(std::exchange(mNearMat, nullptr));
  mTilePosMap = {};
  uvOffsetArr = {};
  mMatrix4x4 = {};
}

}  // namespace VkTileMap3D
