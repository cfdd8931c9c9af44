#pragma once
#include <deque>

#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/cities/banner/AllianceFlagModelProcessor.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/MeshCircle.h"
#include "worldmap/objects/territory/TerritoryCelledRegionGroup.h"

namespace SlgGame::Hotfix {

// The land that an alliance takes around a resource point, flag by flag. Friends have a border of tiles, the others a mesh.
class AllianceLand {
 public:
  AllianceLand(const host::Vec3& point, int64_t alliance, const std::string& banner);
  ~AllianceLand();
  void Update();

 private:
  void PlantFlag();
  void LayTiles();
  host::GameObject* Show(const char* name, const host::Vec3& place);

  const host::Vec3 point_;
  const bool friends_;
  host::Color color_;
  AllianceFlagData banner_;
  TerritoryCelledRegionGroup tiles_;
  GeoLib::CelledRegionGroup cells_;
  GeoLib::MeshCircle range_;
  std::deque<AllianceFlagModelProcessor> flags_;
  std::vector<std::pair<std::string, Ref<host::GameObject>>> shown_;
  Ref<host::GameObject> border_;
  double nextFlag_ = 0;
};

}  // namespace SlgGame::Hotfix
