/*
 * Turns building outlines into flat polygons around the city's position, answers questions about
 * them, and caches them by id next to the siege data of city models. BuildData fills the outlines
 * in one go, while sieges come in one by one through CreateSiegeConfig. Lookups give null for an
 * unknown id, and Clear must come before the same ids can be added again.
 */
#include "army/data/CityConfig.h"

#include "ecs/world/Math.h"
#include "host/base/Format.h"

namespace ECS::Zarn {
namespace {
std::unordered_map<int64_t, Blob<BlobCityConfig>> cities;
std::unordered_map<int64_t, std::shared_ptr<CitySiegeData>> mCitySieges;
}  // namespace

// Center is the mean of the corners and Radius the distance to the farthest one. Corners (0, -1),
// (0, 1), (4, 1) and (4, -1) give the center (2, 0) and a radius of about 2.24. Without corners
// the defaults stay, a radius of 2 around the origin.
Blob<BlobCityConfig> BlobCityConfig::Create(int32_t id, std::span<const Vec3> contour) {
  auto city = std::make_shared<BlobCityConfig>();
  city->Id = id;
  if (contour.empty()) return city;
  for (const Vec3& point : contour) city->Center += city->Contour.emplace_back(point.x, point.z);
  city->Center /= float(contour.size());
  // The default of 2 would otherwise win over every smaller outline in the max below.
  city->Radius = 0;
  for (const Vec3& point : contour)
    city->Radius = std::max(city->Radius, Math::DistanceXZ(point, {city->Center.x, 0, city->Center.y}));
  return city;
}

bool BlobCityConfig::IntersectContour(const Vec3& p, const Vec3& t, Vec3& hitPos) const {
  hitPos = Vec3(0);
  Vec2 entry(0);
  // The outline is relative to the city, so `p` is moved by `-t` here and the hit is moved back by
  // `t` below. On a miss hitPos stays zero.
  if (!Math::IntersectPolygon(Vec2(p.x - t.x, p.z - t.z), Center, Contour, entry)) return false;
  hitPos = {t.x + entry.x, p.y, t.z + entry.y};
  return true;
}

bool BlobCityConfig::InCity(const Vec3& p, const Vec3& cityPos) const {
  return Math::IsInPolygon({p.x - cityPos.x, p.z - cityPos.z}, Center, Radius, Contour);
}

void CityConfigCache::InitCityConfigs(const BuildData& build) {
  for (const BuildData::Region& region : build.regions) CreateConfig(region);
}

void CityConfigCache::CreateConfig(const BuildData::Region& region) {
  // On a repeated id the first outline stays, and InitCityConfigs stops there with the earlier
  // regions already added.
  if (!cities.try_emplace(region.Id, BlobCityConfig::Create(region.Id, region.Points)).second)
    throw std::invalid_argument(host::Format("City {0} has an outline already", region.Id));
}

void CityConfigCache::CreateSiegeConfig(std::shared_ptr<CitySiegeData> d) {
  // The path table comes first, so a siege with a repeated path throws before it gets into the
  // cache.
  d->InitPathData();
  if (!mCitySieges.try_emplace(d->ModelId, d).second)
    throw std::invalid_argument(host::Format("Model {0} has a siege already", d->ModelId));
}

Blob<BlobCityConfig> CityConfigCache::GetCityConfig(int64_t id) {
  auto found = cities.find(id);
  return found == cities.end() ? nullptr : found->second;
}

std::shared_ptr<CitySiegeData> CityConfigCache::GetCitySiege(int64_t modelId) {
  auto found = mCitySieges.find(modelId);
  return found == mCitySieges.end() ? nullptr : found->second;
}

void CityConfigCache::Clear() {
  cities.clear();
  mCitySieges.clear();
}

}  // namespace ECS::Zarn
