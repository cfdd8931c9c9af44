#pragma once
#include <span>
#include <vector>

#include "army/data/BuildData.h"
#include "army/data/CitySiegeData.h"

namespace ECS::Zarn {

// A city's outline on the ground, about the city's position: convex, and clockwise from above.
struct BlobCityConfig {
  static Blob<BlobCityConfig> Create(int32_t id, std::span<const Vec3> contour);

  // Where the way from `p` to the middle of a city at `t` enters the outline, at the height of `p`.
  bool IntersectContour(const Vec3& p, const Vec3& t, Vec3& hitPos) const;
  bool InCity(const Vec3& p, const Vec3& cityPos) const;

  int32_t Id = 0;
  std::vector<Vec2> Contour;
  Vec2 Center{0};
  float Radius = 2;
};

// Adding an id for the second time throws. Main thread only.
struct CityConfigCache {
  static void InitCityConfigs(const BuildData& build);
  static void CreateConfig(const BuildData::Region& region);
  static void CreateSiegeConfig(std::shared_ptr<CitySiegeData> d);
  static Blob<BlobCityConfig> GetCityConfig(int64_t id);
  static std::shared_ptr<CitySiegeData> GetCitySiege(int64_t modelId);
  static void Clear();
};

}  // namespace ECS::Zarn
