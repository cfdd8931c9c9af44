#pragma once
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

// What the map's camera sees in this frame. Read it instead of asking the camera. While the view isn't enabled, what
// describes it keeps its last values.
struct Knowledge {
  int Version = 0;  // counts the frames with an enabled view
  bool IsViewportEnable = false;
  int FrameCount = 0;
  float DeltaTime = 0, Time = 0, RealtimeSinceStartup = 0;

  Vec3 ScreenCenterGroundPos{0};
  Vec3 ViewPos{0};  // what is looked at
  float ViewDist = 0;
  float ViewRadius = 0;  // of the ground that is shown, 25 to 400
  Vec2 ViewportWorldSize{0};
  float CameraToFarPlaneDistance = 0;  // to the ground at the top of the screen, and 10 more
  int CurrentLod = 0, CurrentViewLod = 0;
  Vec3 TargetViewPos{0};
  Vec3 CameraRotation{0}, CameraPosition{0};  // degrees from 0 to 360

  bool IsMoving = false, IsZooming = false, IsFollowing = false, IsTouch = false, IsTouchInerital = false;
  Vec3 ReleaseSpeed{0};

  // Against the value when each was last set, so that a slow drift is told once it has added up.
  bool IsLodChanged = false, IsViewLodChanged = false, IsRotationChanged = false, IsViewPosChanged = false,
       IsViewDistChanged = false;

  void BeginFrame();
  // Sets the change flags of `current`; `last` takes the values that changed.
  static void CompareDiff(Knowledge& current, Knowledge& last);
};

}  // namespace Velkin::BigSceneFx
