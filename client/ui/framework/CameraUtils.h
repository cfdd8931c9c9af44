#pragma once
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class Camera;
class GameObject;
class RectTransform;
}  // namespace host

namespace SlgGame {

// Places in the world, on the screen and in windows. A camera that draws into a picture, which the screen shows later,
// is asked through a copy that draws to the screen: so points on the screen are always those of the device.
class CameraUtils {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;

  // The margins of AdjustUIPos, in parts of the screen; the last one is added at the bottom.
  static Vec2 MobileThreshold;
  static float BattleRatio;

  // Never draws.
  static host::Camera* GetCopyCamera(host::Camera* camera);
  // In the frame of this number the copy is taken as it is. For the game's scripts to set.
  static int SynTimeFrameCount;

  // Without a camera: nothing but zeros, and an error in the log.
  static host::Ray ScreenPointToRayExtend(host::Camera* camera, const Vec3& mousePosition);
  static Vec3 WorldToViewportPointExtend(host::Camera* camera, const Vec3& worldPoint);
  static Vec3 WorldToScreenPointExtend(host::Camera* camera, const Vec3& worldPoint);
  // Without a camera, as overlay canvases count.
  static Vec2 WorldToScreenPoint(host::Camera* camera, const Vec3& worldPoint);

  // Without a camera, the main one.
  static bool IsPosInCameraView(const Vec3& pos, host::Camera* camera = nullptr);
  // Whether one of the points so far to the sides, above and below is in view.
  static bool IsPosInCameraViewWithOffset(const Vec3& pos, float offset, host::Camera* camera = nullptr);

  // Where something on the canvas of `uiObject` covers a point of the world: in the world, or in the canvas's rectangle.
  static Vec3 WorldPointInCanvasRectTransform(const Vec3& worldPoint, host::GameObject* uiObject,
                                              host::Camera* worldCoverCamera = nullptr);
  static Vec2 WorldPointInRootCanvasPoint(const Vec3& worldPoint, host::GameObject* uiObject);
  // Moves an element of a window back between the margins.
  static void AdjustUIPos(host::RectTransform* rectTransform);
};

}  // namespace SlgGame
