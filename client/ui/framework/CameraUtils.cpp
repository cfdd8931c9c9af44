/*
 * Converts points between the world, the screen and canvases. The conversions first pass their
 * camera through OnScreen, which swaps in the copy where it is needed. The canvas functions work
 * in two steps: the world's camera turns the point into pixels, then the UI camera carries the
 * pixels to the canvas. GetCopyCamera hands the same camera to everybody, so its result should be
 * used at once and not kept.
 */
#include "ui/framework/CameraUtils.h"

#include <algorithm>

#include "engine/core/D.h"
#include "facade/CameraRenderTarget.h"
#include "host/base/Clock.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "ui/framework/FrameMgr.h"

using namespace host;

namespace SlgGame {
namespace {

// The copy steps in only for a camera with a target texture, and only while the hook is set and
// says yes. Null passes through as null, which the callers test for.
Camera* OnScreen(Camera* camera) {
  bool substitute = camera && camera->TargetTexture() && Facade::CameraRenderTarget::UseIntermediateRT &&
                    Facade::CameraRenderTarget::UseIntermediateRT();
  return substitute ? CameraUtils::GetCopyCamera(camera) : camera;
}

// The search starts at the object itself and goes upward; without a canvas the object's own
// rectangle serves. It must have a RectTransform then.
RectTransform* CanvasOf(GameObject* uiObject) {
  auto* canvas = uiObject->GetComponentInParent<Canvas>();
  return (canvas ? canvas->transform() : uiObject->transform())->rectTransform();
}

Camera* UiCameraOr(Camera* camera) {
  Camera* ui = VlkGame::FrameMgr::Inst().uiCamera;
  return ui ? ui : camera;
}

}  // namespace

Vec2 CameraUtils::MobileThreshold(0.2f, 0.15f);
float CameraUtils::BattleRatio = 0.7f;
int CameraUtils::SynTimeFrameCount = 0;

Camera* CameraUtils::GetCopyCamera(Camera* camera) {
  static Ref<Camera> copy;
  if (!copy) {
    copy = GameObject::Create("CopyCamera")->AddComponent<Camera>();
    // Keeps the copy through scene changes. Should it be destroyed all the same, the Ref reads as
    // null and the next call makes a new one.
    Scene::DontDestroyOnLoad(copy->gameObject());
  } else if (host::Clock::FrameCount() == SynTimeFrameCount) {
    // `camera` is not looked at here: in this frame the copy keeps the settings of whichever
    // camera was copied last.
    return copy;
  }
  // Has to come before the next two lines, since it brings the source's target texture along.
  copy->CopyFrom(*camera);
  copy->TargetTexture(nullptr);
  copy->Enabled(false);
  return copy;
}

Ray CameraUtils::ScreenPointToRayExtend(Camera* camera, const Vec3& mousePosition) {
  if ((camera = OnScreen(camera))) return camera->ScreenPointToRay(Vec2(mousePosition));
  VlkGame::D::Error("ScreenPointToRayExtend Camera is Null!");
  return {};
}

Vec3 CameraUtils::WorldToViewportPointExtend(Camera* camera, const Vec3& worldPoint) {
  if ((camera = OnScreen(camera))) return camera->WorldToViewportPoint(worldPoint);
  VlkGame::D::Error("WorldToViewportPointExtend Camera is Null!");
  return Vec3(0);
}

Vec3 CameraUtils::WorldToScreenPointExtend(Camera* camera, const Vec3& worldPoint) {
  if ((camera = OnScreen(camera))) return camera->WorldToScreenPoint(worldPoint);
  VlkGame::D::Error("WorldToScreenPointExtend Camera is Null!");
  return Vec3(0);
}

Vec2 CameraUtils::WorldToScreenPoint(Camera* camera, const Vec3& worldPoint) {
  return RectTransform::WorldToScreen(OnScreen(camera), worldPoint);
}

bool CameraUtils::IsPosInCameraView(const Vec3& pos, Camera* camera) {
  if (!camera) camera = Camera::Main();
  if (!camera) return false;
  Vec3 v = WorldToViewportPointExtend(camera, pos);
  // All bounds are exclusive: a point exactly on the border or on a clip plane is out of view.
  return v.x > 0 && v.x < 1 && v.y > 0 && v.y < 1 && v.z > camera->NearClip() && v.z < camera->FarClip();
}

bool CameraUtils::IsPosInCameraViewWithOffset(const Vec3& pos, float offset, Camera* camera) {
  // Only the four shifted points are asked about, not `pos` itself.
  for (const Vec3& by : {Vec3(offset, 0, 0), Vec3(-offset, 0, 0), Vec3(0, offset, 0), Vec3(0, -offset, 0)})
    if (IsPosInCameraView(pos + by, camera)) return true;
  return false;
}

Vec3 CameraUtils::WorldPointInCanvasRectTransform(const Vec3& worldPoint, GameObject* uiObject, Camera* worldCoverCamera) {
  if (!worldCoverCamera) worldCoverCamera = Camera::Main();
  Vec3 point(0);
  CanvasOf(uiObject)->ScreenToWorld(WorldToScreenPoint(worldCoverCamera, worldPoint), UiCameraOr(worldCoverCamera), point);
  return point;
}

Vec2 CameraUtils::WorldPointInRootCanvasPoint(const Vec3& worldPoint, GameObject* uiObject) {
  Vec2 point(0);
  CanvasOf(uiObject)->ScreenToLocal(WorldToScreenPoint(Camera::Main(), worldPoint), UiCameraOr(Camera::Main()), point);
  return point;
}

void CameraUtils::AdjustUIPos(RectTransform* rectTransform) {
  Camera* camera = VlkGame::FrameMgr::Inst().uiCamera;
  Vec2 screen{Screen::Width(), Screen::Height()}, margin = MobileThreshold * screen;
  Vec2 at = WorldToScreenPoint(camera, rectTransform->Position());
  // On a screen of 1000 by 2000 the default margins are 200 and 300, so top is 2000 - 300 = 1700
  // and bottom is 300 + 0.7 * 2000 = 1700. With these values the two meet, and each element ends
  // up at that height.
  float top = screen.y - margin.y, bottom = margin.y + BattleRatio * screen.y;
  // The lower bound is tested first, so it wins if the settings ever put it above the upper one.
  Vec2 within(std::min(std::max(at.x, margin.x), screen.x - margin.x), at.y < bottom ? bottom : std::min(at.y, top));
  Vec3 place;
  // An element already within the margins is not written to, which spares it the rounding of the
  // way to the screen and back.
  if (within != at && rectTransform->ScreenToWorld(within, camera, place)) rectTransform->Position(place);
}

}  // namespace SlgGame
