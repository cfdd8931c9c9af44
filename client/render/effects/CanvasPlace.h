#pragma once
#include "host/base/Math.h"

namespace host {
class GameObject;
}

// For effects that fly across a canvas.
struct CanvasPlace {
  // Where something on the canvas of `uiObject` covers that point of the scene. False without a canvas or a main camera.
  static bool Of(const host::Vec3& worldPoint, host::GameObject& uiObject, host::Vec3& place);
  // How long one unit of that canvas is in the world.
  static float Unit(const host::GameObject& uiObject);
};
