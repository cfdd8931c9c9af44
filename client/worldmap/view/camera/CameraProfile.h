#pragma once
#include <limits>
#include <map>
#include <optional>
#include <string>

#include "host/base/Action.h"
#include "worldmap/view/ViewMath.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace Velkin::BigSceneFx {

// The limits and defaults under which the strategy camera works in one kind of scene. The world map's is named "BigMap".
// Shared between the game, which may change it at any time, and the camera.
class CameraProfile {
 public:
  // What the camera goes back to when the profile is applied again.
  struct StateSnapshot {
    std::map<std::string, bool> ComponentEnable;  // components and controllers, by the full names of their classes
    Vec3 lastSaveViewPos{std::numeric_limits<float>::lowest()};
    float lastSaveViewDist = -1;
    Vec3 lastSaveRotation{0}, lastSaveCameraPosition{0};
  };

  explicit CameraProfile(std::string name) : name_(std::move(name)) {}
  const std::string& Name() const { return name_; }
  bool Equals(const CameraProfile& other) const { return name_ == other.name_; }

  bool isBigSceneProfile = false;  // the map streams only under such a one
  bool isInstanceProfile = false;
  float terrainFlat = 0;
  int32_t cullingMask = 0;

  // Bounds of the view position on the ground: fixed, or from Down at the least distance to Up at the greatest.
  Vec2 WorldMin{0}, WorldMax{0};
  Vec2 worldMinDown{0}, worldMaxDown{0}, worldMinUp{0}, worldMaxUp{0};
  bool useWorldBounds = false, useDynamicWorldBounds = false;

  float minDist = 0, maxDist = 0;
  float reboundDistMin = 0, reboundDistMax = 0;  // how far a zoom may pass them
  bool limitDist = false;
  float MinDist() const { return minDist; }
  void MinDist(float dist) { minDist = dist; }
  float MaxDist() const { return maxDist; }
  void MaxDist(float dist) { maxDist = dist; }
  float MinmumDist() const { return std::max(minDist - reboundDistMin, 0.1f); }
  float MaxmumDist() const { return maxDist + reboundDistMax; }

  // A drag may pass the bounds by so much, and the view springs back in so many seconds.
  bool enableRebound = false;
  Vec2 maxReboundRange{0.15f};
  float reboundTime = 0.15f;
  bool enableRotateAroundViewCenter = true, enableRotateAroundRebound = false;

  float nearClip = 0.2f, farClip = 900;
  Vec3 initViewPos{0};
  float initViewDistance = 0;
  Vec3 initRotation{0};
  float fov = 20;
  std::optional<StateSnapshot> snapshot;
  Ref<MapLodProfiles> lodProfile;  // without one there are no levels of detail

  Action<float, float, float, float> OnViewPosChanged;  // the two ground coordinates, twice
  Action<float> OnCameraDistChanged;
  Action<float> OnCameraRotateChanged;  // for the profile's owner to raise
  Action<int> OnLodChanged;             // the map level

  static float MobileScrollScale, ScrollSpeedControlParam, ScrollRotateSpeedControlParam;
  bool EnableProhibitAreaZooming = false;

 private:
  std::string name_;
};

struct CameraProfileTool {
  // False without a profile, or for a distance that is not above 0.
  static bool GetWorldRange(float CurViewDistance, const CameraProfile* profile, Vec2& min, Vec2& max);
};

}  // namespace Velkin::BigSceneFx
