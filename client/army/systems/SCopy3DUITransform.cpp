/*
 * Projects the followed entities from the scene camera into the UI camera and moves and sizes
 * their widgets to match. Each update builds one read-only job from both cameras. A parallel walk
 * stores new results in the widgets and gathers those that changed noticeably, and only these have
 * their transforms written afterwards.
 */
#include "army/components/C3DUI.h"
#include "army/components/CArmy.h"
#include "ecs/world/Math.h"
#include "ecs/world/Systems.h"
#include "facade/BigScene.h"
#include "host/draw/Camera.h"
#include "host/entities/Gathered.h"
#include "host/objects/Transform.h"
#include "render/camera/CameraMgr.h"
#include "ui/framework/FrameMgr.h"

namespace ECS::Zarn {
namespace {

constexpr Vec3 kParked{2000, 0, 0}, kOutOfView{0, -2000, 100};
constexpr float kUiDepth = 100, kFarBehind = -10;

// Whether it changed enough to be written to the widget.
bool Change(Vec3& kept, const Vec3& value) {
  // Compares with the value last kept, not with that of the last frame, so a slow drift adds up
  // until it is written.
  const bool changes = glm::distance(kept, value) > 0.01f;
  if (changes) kept = value;
  return changes;
}

Vec2 PixelSize(const host::Camera& camera) { return {camera.PixelRect().width, camera.PixelRect().height}; }

struct Copy3DUITransforms {
  Copy3DUITransforms(const EntityManager& entities, const host::Camera& scene, const host::Camera& ui)
      : entities(entities),
        worldToClip(scene.Projection() * scene.View()),
        uiClipToWorld(glm::inverse(ui.Projection() * ui.View())),
        sceneToUiPixels(PixelSize(scene) / PixelSize(ui)),
        CamPosY(scene.transform()->Position().y) {
    if (const auto& viewDist = Velkin::BigSceneFx::Facade::Common::GetViewDist) ViewDist = viewDist();
  }

  // Whether the widget must be moved or sized.
  bool Place(C3DUI& widget) const {
    const Translation* target = widget.IsRelease ? nullptr : entities.Find<Translation>(widget.TargetObj);
    // A released widget, or one whose target is gone, is parked. It counts as changed only on the
    // first time, so it then rests.
    if (!target) return Change(widget.resultPosition, kParked);

    Vec3 offset(0);
    if (const CArmy* army = entities.Find<CArmy>(widget.TargetObj))
      offset = entities.Read<Rotation>(widget.TargetObj).Value * army->GetBoundingSphere().Center;
    if (widget.ScaleAndOffset) widget.FollowOffset = Vec3(0);
    // This comes before the position because CaclOffsetAndScale also adds to the offset used
    // there.
    const float scale = widget.ScaleAndOffset ? CaclOffsetAndScale(widget, offset) : CaclUIScales(widget);
    // Kept in a variable so that both results are updated; a short circuit would leave one of them
    // stale.
    const bool sized = Change(widget.resultScale, {scale, scale, 1});
    return Change(widget.resultPosition, UiPoint(target->Value + widget.FollowOffset + offset)) || sized;
  }

  Vec3 UiPoint(const Vec3& point) const {
    const Vec4 clip = worldToClip * Vec4(point, 1);
    if (clip.z < kFarBehind || clip.w == 0) return kOutOfView;
    // Goes through pixels, as the cameras may differ in size. With 1000 pixels for the scene and
    // 2000 for the UI, the middle of the scene, 0, becomes 1 * 0.5 - 1 = -0.5.
    const Vec2 uiClip = (Vec2(clip) / std::fabs(clip.w) + 1.0f) * sceneToUiPixels - 1.0f;
    const Vec4 world = uiClipToWorld * Vec4(uiClip, 0, 1);
    return {Vec2(world) / world.w, kUiDepth};
  }

  float CaclUIScales(const C3DUI& widget) const {
    if (!widget.IsCanScale) return 1;
    float scale = std::fmax(std::fmin(widget.InitDistance / ViewDist, widget.MaxScale), widget.MinScale);
    // With such a band, the camera's height above BaseY replaces the scale by view distance: for
    // 10 to 30 and scales from 1 down to 0.5, a height of 20 gives 0.75.
    if (widget.MinDistance > 0 && widget.MaxDistance != std::numeric_limits<float>::max()) {
      const float height = CamPosY - widget.BaseY;
      if (height <= widget.MinDistance) scale = widget.MaxScale;
      else if (height >= widget.MaxDistance) scale = widget.MinScale;
      else
        scale =
            std::lerp(widget.MaxScale, widget.MinScale, (height - widget.MinDistance) / (widget.MaxDistance - widget.MinDistance));
    }
    // A widget that closes by itself vanishes at either limit, not only when far away.
    return widget.AutoClose && (scale <= widget.MinScale || scale >= widget.MaxScale) ? 0 : scale;
  }

  float CaclOffsetAndScale(const C3DUI& widget, Vec3& offset) const {
    const float t = (ViewDist - widget.MinDistance) / (widget.MaxDistance - widget.MinDistance);
    // Equal limits divide by zero; the offset then stays as it was.
    if (!std::isfinite(t)) return 1;
    offset += Vec3(widget.OffsetX, std::lerp(widget.MinLHOffsetY, widget.MaxLHOffsetY, t), widget.OffsetZ);
    return std::lerp(widget.MinLodSize, widget.MaxLodSize, t);
  }

  const EntityManager& entities;
  Mat4 worldToClip, uiClipToWorld;
  Vec2 sceneToUiPixels;
  float CamPosY, ViewDist = 0;
};

}  // namespace

// Puts widgets over the entities that they follow. One that stands still costs the canvas nothing.
class SCopy3DUITransform : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<C3DUI, Translation, host::Transform>()); }

  void OnUpdate() override {
    const host::Camera* mainCam = SlgGame::CameraMgr::Inst().CurrentMainCamera();
    if (!uiCam) uiCam = VlkGame::FrameMgr::Inst().uiCamera;
    if (!mainCam || !uiCam) return;

    const Copy3DUITransforms job(Entities(), *mainCam, *uiCam);
    mQuery.ParallelForEach([&](Entity entity, SortKey key, C3DUI& widget) {
      if (job.Place(widget)) mTransChangedEntities.Add(key, entity);
    });
    // Transform objects are touched only here, after the parallel walk has ended.
    mTransChangedEntities.Drain([this](Entity entity) {
      auto* rect = Entities().GetComponentObject<host::Transform>(entity);
      if (!rect) return;
      const C3DUI& widget = Entities().Read<C3DUI>(entity);
      rect->LocalScale(widget.resultScale);
      rect->Position(widget.resultPosition);
      // Setting the world position also set a depth, so the local z is put back to 0, into the
      // plane of the parent.
      rect->LocalPosition(rect->LocalPosition() * Vec3(1, 1, 0));
    });
  }

  Query mQuery;
  Ref<host::Camera> uiCam;
  host::entities::Gathered<Entity> mTransChangedEntities;
};
REGISTER_SYSTEM(SCopy3DUITransform, .group = "LateSimulationSystemGroup", .after = {"SCopyArmyTransform"});

}  // namespace ECS::Zarn
