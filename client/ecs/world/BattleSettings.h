#pragma once
#include <cstdint>

namespace ECS::Zarn {

// How near the camera is, as the map tells it to those who show armies.
class BattleSettings {
 public:
  // Raised when either level changes; lowered by who has acted on it.
  static bool MapLodChanged;

  static int32_t MapLod() { return sMapLod; }  // 1 to 4
  static void MapLod(int32_t lod) { MapLodChanged |= lod != sMapLod, sMapLod = lod; }
  static int32_t ViewLod() { return sViewLod; }  // 1 to 7
  static void ViewLod(int32_t lod) { MapLodChanged |= lod != sViewLod, sViewLod = lod; }

 private:
  static int32_t sMapLod, sViewLod;
};

}  // namespace ECS::Zarn
