/*
 * Derives level-of-detail distances from a level count and an object's size. CreatLodGroup and
 * GetViewDistance share one lookup, which reads the settings afresh, so values overwritten at run
 * time count from the next call.
 */
#include "ecs/world/EntitySettings.h"

#include "engine/core/D.h"
#include "host/objects/Fields.h"

namespace ECS {

void FrameRateDetectionData::Fields(host::FieldList& f) {
  f("SampleInterval", SampleInterval);
  f("LowFPS", LowFPS);
  f("LowFPSCheckTime", LowFPSCheckTime);
}

FrameRateDetectionData EntitySettings::FrameRateDetection;
float EntitySettings::LodMinDistance2Levels = 30;
Vec2 EntitySettings::LodMinDistance3Levels{20, 50};
Vec3 EntitySettings::LodMinDistance4Levels{16, 35, 60};
Vec4 EntitySettings::LodMinDistance5Levels{15, 30, 45, 60};
float EntitySettings::LodBaseRadius = 0.6f;
Vec2 EntitySettings::LodDistanceScaleRange{0.1f, 3};
int32_t EntitySettings::LodBias = 0;
std::vector<std::string> EntitySettings::MatEffectKeywords;

namespace {

// A count of n uses the first n - 1 entries, as level 0 needs no starting distance; the rest are
// zero padding.
std::optional<Vec4> Distances(int32_t levelCount) {
  switch (levelCount) {
    case 2: return Vec4(EntitySettings::LodMinDistance2Levels, 0, 0, 0);
    case 3: return Vec4(EntitySettings::LodMinDistance3Levels, 0, 0);
    case 4: return Vec4(EntitySettings::LodMinDistance4Levels, 0);
    case 5: return EntitySettings::LodMinDistance5Levels;
    default: return std::nullopt;
  }
}

}  // namespace

CLodGroup EntitySettings::CreatLodGroup(int32_t levelCount, float radius) {
  std::optional<Vec4> distances = Distances(levelCount);
  if (!distances) return VlkGame::D::Error("Unsupport lodLevelCount: {0}", levelCount), CLodGroup();
  // The floor of 0.01 prevents division by zero, since the base radius can be overwritten. By
  // default a radius of 1.2 gives a scale of 2, while 3 gives 5, which is clamped to 3.
  float scale = radius / std::max(0.01f, LodBaseRadius);
  return CLodGroup::Create(levelCount, *distances, std::max(LodDistanceScaleRange.x, std::min(LodDistanceScaleRange.y, scale)));
}

float EntitySettings::GetViewDistance(int32_t levelCount, int32_t level) {
  std::optional<Vec4> distances = Distances(levelCount);
  // The order is reversed: with 4 levels and distances 16, 35, 60, level 1 gets 60 and level 3
  // gets 16. Level 0 and levels from levelCount up are logged and yield 0.
  if (distances && level >= 1 && level < levelCount) return (*distances)[levelCount - 1 - level];
  VlkGame::D::Error("Unsupport lodLevelCount: {0}, lod: {1}", levelCount, level);
  return 0;
}

}  // namespace ECS
