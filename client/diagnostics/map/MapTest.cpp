/*
 * Builds an L-shaped tile map in Start and hands it the adjustable fields in every Update;
 * material and atlas are passed once, in Start.
 */
#include "diagnostics/map/MapTest.h"

#include "host/draw/Shader.h"
#include "host/objects/Fields.h"
#include "host/objects/Loop.h"

REGISTER(MapTest);

void MapTest::Start() {
  host::Loop::TargetFrameRate(25);
  constexpr int kWidth = 9, kHeight = 11;
  // Filled column by column, so cell (x, y) is at x * 11 + y: (5, 6) is at 61 and inside, (4, 6)
  // at 50 and outside.
  std::vector<uint8_t> bitmap;  // 0 is inside: the shape of an L
  for (int x = 0; x < kWidth; ++x)
    for (int y = 0; y < kHeight; ++y) bitmap.push_back(x == 0 || x == kWidth - 1 || (x <= 4 && y >= 6));
  map = std::make_unique<VkTileMap3D::TileMap>(bitmap, 1, host::Vec3(0), kWidth, kHeight);
  map->SetMaterial(mat.get());
  map->SetAtlas(tileAtlas.get());
}

void MapTest::Update() {
  map->SetColor(color);
  map->SetWorldOrigin(regionWorldPos);
  map->SetTileScale(tileScale);
  map->SetEdgeWidth(edgeWidth);
  map->TestUpdate();
}

void MapTest::Fields(host::FieldList& f) {
  f("shader", shader);
  f("mat", mat);
  f("color", color);
  f("tileAtlas", tileAtlas);
  f("regionWorldPos", regionWorldPos);
  f("tileScale", tileScale);
  f("edgeWidth", edgeWidth);
}
