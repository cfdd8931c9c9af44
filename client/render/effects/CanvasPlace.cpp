/*
 * Turns a point of the scene into a place on a widget's canvas, and tells that canvas's scale.
 */
#include "render/effects/CanvasPlace.h"

#include "host/canvas/Canvas.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "ui/framework/CameraUtils.h"

bool CanvasPlace::Of(const host::Vec3& worldPoint, host::GameObject& uiObject, host::Vec3& place) {
  // On false `place` keeps its old value.
  if (!host::Camera::Main() || !uiObject.GetComponentInParent<host::Canvas>()) return false;
  place = SlgGame::CameraUtils::WorldPointInCanvasRectTransform(worldPoint, &uiObject);
  return true;
}

float CanvasPlace::Unit(const host::GameObject& uiObject) {
  auto* canvas = uiObject.GetComponentInParent<host::Canvas>();
  // Without a canvas, lengths stay as they are.
  return canvas ? canvas->RootCanvas()->transform()->LossyScale().x : 1;
}
