/*
 * Hands touch input on to the camera controllers: an entry method raises the slot that matches it,
 * with its arguments unchanged. It holds no state besides the listeners and doesn't filter.
 */
#pragma once
#include "host/base/Action.h"
#include "worldmap/view/camera/CameraComponent.h"

namespace Velkin::BigSceneFx {

// The map's screen wires the entries to SlgGame::Facade::Touch; the controllers that are on listen to the slots.
class TouchBridgeComponent : public CameraComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.TouchBridgeComponent", TouchBridgeComponent, CameraComponent)

 public:
  // A listener joins when it is enabled and must leave when it is disabled, with the same object
  // and method, as CameraRigController does; otherwise touches would still reach a controller that
  // is off.
  Action<int, int> ActOnSingleTouchBegin, ActOnSingleTouchMoved;
  Action<int, int, bool> ActOnSingleTouchEnd;
  Action<int, int> ActOnTouchZoomBegin;
  Action<int, int, float, float> ActOnTouchZoomed, ActOnScrollWheelZoomed;
  Action<int, int> ActOnSceneClicked;
  Action<float> ActOnTwoTouchRotate;

  void OnSingleTouchBegin(int x, int y) { ActOnSingleTouchBegin(x, y); }
  void OnSingleTouchMoved(int x, int y) { ActOnSingleTouchMoved(x, y); }
  void OnSingleTouchEnd(int x, int y, bool isMoving) { ActOnSingleTouchEnd(x, y, isMoving); }
  void OnTouchZoomBegin(int x, int y) { ActOnTouchZoomBegin(x, y); }
  void OnTouchZoomed(int x, int y, float scroll, float scrollWheel) { ActOnTouchZoomed(x, y, scroll, scrollWheel); }
  void OnScrollWheelZoomed(int x, int y, float scroll, float scrollWheel) { ActOnScrollWheelZoomed(x, y, scroll, scrollWheel); }
  void OnSceneClicked(int x, int y) { ActOnSceneClicked(x, y); }
  void OnTwoTouchRotate(float angle) { ActOnTwoTouchRotate(angle); }
};

}  // namespace Velkin::BigSceneFx
