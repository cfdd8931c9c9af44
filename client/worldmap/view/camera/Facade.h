#pragma once
#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx::Facade {

// What the strategy camera tells the game.
struct Camera {
  static Action<host::Camera*> OnCameraBind;
  static Action<> OnCameraUnBind;
  static Action<> OnCameraMotionQueueExecute;
  // From, to, and what starts the move: whoever listens must call that, at once or when the way is loaded.
  static Action<const host::Vec3&, const host::Vec3&, const Func<void>&> OnCameraStartMoving;
  static Action<> OnCameraEndMoving;
  static Action<> OnCameraZoomingEnd;
  static Action<> OnCameraRebounding;  // once each time the view springs back from beyond the edge
};

}  // namespace Velkin::BigSceneFx::Facade
