/*
 * Defines the static actions that the header declares; they belong to no single camera, so
 * listeners can subscribe before one is bound.
 */
#include "worldmap/view/camera/Facade.h"

namespace Velkin::BigSceneFx::Facade {

Action<host::Camera*> Camera::OnCameraBind;
Action<> Camera::OnCameraUnBind, Camera::OnCameraMotionQueueExecute;
Action<const host::Vec3&, const host::Vec3&, const Func<void>&> Camera::OnCameraStartMoving;
Action<> Camera::OnCameraEndMoving, Camera::OnCameraZoomingEnd, Camera::OnCameraRebounding;

}  // namespace Velkin::BigSceneFx::Facade
