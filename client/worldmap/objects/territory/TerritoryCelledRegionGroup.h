#pragma once
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/tiles/TileMap.h"

namespace SlgGame {

// The land of one alliance. A tile map draws its border.
class TerritoryCelledRegionGroup : public GeoLib::CelledRegionList {
 public:
  using CelledRegionList::CelledRegionList;

  int64_t ID = 0;  // the alliance's
  std::string AlnName, AlnNike;
  host::Rect WorldInfo;
  bool LastVisableState = false;
  std::unique_ptr<VkTileMap3D::TileMap> TileMap;

  void Dispose() {
    DropRegions();
    TileMap = nullptr;
  }
};

}  // namespace SlgGame
