#pragma once
// The border of one territory, as instanced squares with pictures from an atlas of 4 x 4. It shows only in frames that call Update.
// Set the materials first: atlas and dot line reach only the copies that are there. Main thread only.
#include <span>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace VkTileMap3D {

class TileMap {
 public:
  static constexpr int InitArrayCount = 64, InitUvOffsetArrayCount = 1023;

  // The bitmap goes column by column, with 0 for inside. Tile (0, 0) stands at `regionPos`, on the lower left corner of cell (0, 0).
  TileMap(std::span<const uint8_t> bitmap, float tileScale, const host::Vec3& regionPos, int width, int height);
  TileMap(const TileMap&) = delete;
  ~TileMap() { Dispose(); }

  void SetBitMap(std::span<const uint8_t> bitmap);  // of the same size
  // The same from a grid that has a rim of one cell, and each cell twice in each direction.
  void AutoTile(std::span<const uint8_t> doubled, int dataScale);
  // Both count from the next bitmap on.
  void SetTileScale(float scale) { mTileScale = scale; }
  void SetWorldOrigin(const host::Vec3& position) { mRegionPos = position; }

  // Each makes its copy once.
  void SetMaterial(const host::Material* material) { Adopt(mMat, material); }
  void SetNearMaterial(const host::Material* material) { Adopt(mNearMat, material); }
  void SetAtlas(host::Texture* atlas);
  void SetColor(const host::Color& color);
  void SetEdgeWidth(float width);
  void SetDotLine(float value);

  // From afar, only states 0 and 2 are drawn.
  void Update(bool isNear, int stateArea) { DrawMapPart(isNear, uvOffsetArr, mMatrix4x4, stateArea); }
  void DrawMapPart(bool isNear, std::span<const host::Vec4> offsets, std::span<const host::Mat4> matrices, int stateArea);
  void GenInstancingData(std::span<const host::Vec4> offsets);  // for the next DrawMap
  void DrawMap(bool isNear, int count, std::span<const host::Mat4> matrices, int stateArea);
  void TestUpdate() {}

  // Collects the tiles of a rectangle, for a DrawMapPart of the caller's.
  void AddDrawPart(int startX, int startY, int partWidth, int partHeight);
  void RemovaDrawPart(int /*startX*/, int /*startY*/, int /*partWidth*/, int /*partHeight*/) {}
  int DrawPartCount = 0;
  std::vector<host::Vec4> partUvOffsetArr;
  std::vector<host::Mat4> partMatrix4x4;

  void Dispose();

 private:
  void Adopt(Ref<host::Material>& copy, const host::Material* material) const;
  template <class Set>
  void ForMaterials(Set set) const;

  const int width, height;  // with the rim
  host::Vec3 mRegionPos;
  float mTileScale;
  // Of each tile, column by column.
  std::vector<std::pair<int, int>> mTilePosMap;
  std::vector<host::Vec4> uvOffsetArr;
  std::vector<host::Mat4> mMatrix4x4;

  host::PropertyBlock mMpb;
  host::Color mColor{0, 0, 0, 0};
  float mEdgeWidth = 0;
  Ref<host::Material> mMat, mNearMat;
};

}  // namespace VkTileMap3D
