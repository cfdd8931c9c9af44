/*
 * Chooses a level of detail by comparing a scaled, squared distance with up to four switch
 * distances. CalculateLODParams boils the camera down once to a factor and a position;
 * CalculateDistanceSqr applies them to a reference point, and the level or its mask is read from
 * the result. The overloads that take a point do the last two steps together.
 */
#pragma once
#include "ecs/Ecs.h"

namespace host {
class LodGroup;
struct LodParameters;
class Transform;
}  // namespace host

namespace ECS {

// The engine's way of choosing levels of detail, for those who draw without its groups.
class LODGroupExtensions {
 public:
  struct LODParams {
    float distanceScale = 0;
    Vec3 cameraPos{0};
    bool isOrtho = false;
    float orthosize = 0;

    bool operator==(const LODParams&) const = default;
    static bool Equals(const LODParams& x, const LODParams& y) { return x == y; }
    bool Equals(const LODParams& other) const { return *this == other; }
    // Throws: these are no keys.
    int GetHashCode() const;
  };

  static float CalculateLodDistanceScale(float fieldOfView, float globalLodBias, bool isOrtho, float orthoSize);
  // A bias of 0 means that of the quality settings.
  static LODParams CalculateLODParams(const host::LodParameters& parameters, float overrideLODBias = 0);
  static LODParams CalculateLODParams(const host::Camera& camera, float overrideLODBias = 0);

  // Under an orthographic camera distance doesn't change the size on screen, so the scale alone
  // counts, wherever the point is. Otherwise a scale of 0.5 and a point 10 away give 0.25 * 100 =
  // 25.
  static float CalculateDistanceSqr(const Vec3& worldReferencePoint, const LODParams& lodParams) {
    Vec3 way = lodParams.cameraPos - worldReferencePoint;
    return lodParams.distanceScale * lodParams.distanceScale * (lodParams.isOrtho ? 1 : glm::dot(way, way));
  }
  // -1 beyond the last distance.
  static int CalculateCurrentLODLevel(const Vec4& lodDistances, float measuredDistanceSqr) {
    // The distances have to ascend, as the first that is larger wins. With (10, 20, 40, 80) a
    // measure of 25 gives level 0, and 400 gives level 2, since a point right at a distance
    // belongs to the next level. A distance of 0 is never chosen.
    for (int level = 0; level < 4; ++level)
      if (measuredDistanceSqr < lodDistances[level] * lodDistances[level]) return level;
    return -1;
  }
  static int CalculateCurrentLODLevel(const Vec4& lodDistances, const Vec3& worldReferencePoint, const LODParams& lodParams) {
    return CalculateCurrentLODLevel(lodDistances, CalculateDistanceSqr(worldReferencePoint, lodParams));
  }
  // The level's bit; 16 beyond the last distance.
  static int CalculateCurrentLODMask(const Vec4& lodDistances, float measuredDistanceSqr) {
    int level = CalculateCurrentLODLevel(lodDistances, measuredDistanceSqr);
    // Levels 0 to 3 take the bits 1, 2, 4 and 8, so 16 can't be mistaken for one of them.
    return level < 0 ? 16 : 1 << level;
  }
  static int CalculateCurrentLODMask(const Vec4& lodDistances, const Vec3& worldReferencePoint, const LODParams& lodParams) {
    return CalculateCurrentLODMask(lodDistances, CalculateDistanceSqr(worldReferencePoint, lodParams));
  }

  static float GetWorldSpaceScale(const host::Transform& transform);
  static float GetWorldSpaceSize(const host::LodGroup& group);
  static Vec3 GetWorldPosition(const host::LodGroup& group);
  static float CalculateLODSwitchDistance(float fieldOfView, const host::LodGroup& group, int level);
};

}  // namespace ECS
