#pragma once
#include <memory>

#include "host/objects/Component.h"
#include "worldmap/objects/territory/tiles/TileMap.h"

// A small territory border to try colours and widths on: its fields count from the next frame.
class MapTest : public host::Component {
  DESCRIBE(MapTest, host::Component)

 public:
  Ref<host::Shader> shader;
  Ref<host::Material> mat;
  host::Color color{1, 1, 1, 1};
  Ref<host::Texture> tileAtlas;
  host::Vec3 regionWorldPos{0};
  float tileScale = 1, edgeWidth = 0;
  std::unique_ptr<VkTileMap3D::TileMap> map;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDestroy() override { map.reset(); }
};
