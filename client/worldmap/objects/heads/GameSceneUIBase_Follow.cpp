// Where a head widget stands.
#include "host/base/Vectors.h"
#include "host/canvas/Canvas.h"
#include "ui/framework/CameraUtils.h"
#include "ui/framework/FrameMgr.h"
#include "ui/widgets/helpers/UI3DRefreshJob.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"

using host::Vec2;
using host::Vec3;

namespace SlgGame {
namespace {

// A floor for BaseY: something followed at height 20 counts as 100, at height 140 as 140.
constexpr float kLowestBase = 100;

host::RectTransform* CanvasRectAbove(const host::GameObject& node) {
  auto* canvas = node.GetComponentInParent<host::Canvas>();
  return canvas ? canvas->transform()->rectTransform() : nullptr;
}

// What lies behind the camera would otherwise be kept at the opposite edge of the screen.
Vec3 BroughtBefore(const host::Camera* camera, const Vec3& point) {
  if (!camera) return point;
  const Vec3 forward = camera->transform()->Forward();
  // How far the point falls short of the near plane, measured along the view. With a near clip of
  // 0.3 and a point 2 behind the camera the dot product is -2, so 2.3 is missing; moved that far
  // forward, the point lies on the near plane and keeps its sideways distance.
  const float missing = camera->NearClip() - glm::dot(point - camera->transform()->Position(), forward);
  return missing > 0 ? point + missing * forward : point;
}

}  // namespace

void GameSceneUIBase::FollowTarget(host::Transform* target) {
  _followTarget = target;
  // Without a target BaseY stays as it was; ClearFollow resets it to 100 through FollowPosition.
  if (target) BaseY = std::max(target->Position().y, kLowestBase);
}

void GameSceneUIBase::FollowPosition(const Vec3& position) {
  _followPosition = position;
  BaseY = std::max(position.y, kLowestBase);
}

void GameSceneUIBase::ClearFollow() {
  FollowTarget(nullptr);
  FollowPosition(Vec3(0));
  FollowOffset = _lastFillPosition = _lastFollowOffset = Vec3(0);
  FollowEntity = {};
  EntityId = 0;
  ECSUpdate = SmoothFollowTarget = false;
  // A widget that places itself goes on doing so for its next owner.
  isSkipUpdatePos = placesItself_;
}

bool GameSceneUIBase::FillData(SceneUICalculationData& data, bool force, int lod) {
  host::Transform* target = _followTarget;
  Vec3 point = target ? target->Position() : _followPosition;
  // Only the place and the offset are compared. After a change of level, limits or lists the
  // caller must pass force, or the record keeps the old values.
  if (!force && !parked_ && host::Same(point, _lastFillPosition) && host::Same(FollowOffset, _lastFollowOffset)) return false;
  parked_ = false;

  data.UIBasesSmooth = SmoothFollowTarget;
  data.UIWorldPositions = _lastFillPosition = point;
  data.UIFollowOffset = _lastFollowOffset = FollowOffset;
  BaseY = std::max(point.y, kLowestBase);
  data.MinDistances = MinDistance;
  data.MaxDistances = MaxDistance;
  data.InitDistances = InitDistance;
  data.MinScales = MinScale;
  data.MaxScales = MaxScale;
  data.AutoCloses = AutoClose;
  data.UseY = DisenableHomeState || !IsInHomeUI;
  data.BaseYs = data.UseY ? BaseY : BaseZ;

  // Beyond the last level that has a size, the far values of that level hold.
  bool beyond = !Lod_Sizes.empty() && lod > int(Lod_Sizes.size());
  // The number of sizes decides the index for the other lists too. With three sizes, level 5 reads
  // index 2 and a size pair of (1, 0.6) gives 0.6 at both ends, while level 2 reads index 1 with
  // near and far apart.
  int index = (beyond ? int(Lod_Sizes.size()) : lod) - 1;
  auto read = [&](ByLod list, float otherwise, float& first, float& second) {
    Vec2 pair = PairAt(list, index, otherwise);
    first = beyond ? pair.y : pair.x;
    second = pair.y;
  };
  read(Lod_Sizes, 1, data.MinScaleSizes, data.MaxScaleSizes);
  read(Lod_Height_Offsets, 0, data.MinOffsetYs, data.MaxOffsetYs);
  read(Offsets, 0, data.OffsetXs, data.OffsetZs);

  data.Radiuses = radius;
  data.ChangeRadiusOffsets = CanCenterOffset;
  // The direction counts only times the radius, and is the dearest value here.
  data.FollowForward = target && radius != 0 ? target->Forward() : Vec3(0);
  return true;
}

template <class Project>
void GameSceneUIBase::Follow(bool force, bool worldPosToUIPos, bool adjustPos, Project project) {
  if (!gameObject) return;
  host::Transform* target = _followTarget;
  Vec3 point = target ? target->Position() : _followPosition;
  // A target shown on a canvas is projected on each call, since a moving camera shifts its screen
  // place even while it rests. A fixed point that hasn't changed is projected again only with
  // force or after parking.
  if (force || parked_ || !host::Same(point, _lastFillPosition) || (target && worldPosToUIPos)) {
    parked_ = false;
    // Remembered before the offset is added, because the next call compares the bare place of the
    // target.
    _lastFillPosition = point;
    if (target) point += FollowOffset;
    if (worldPosToUIPos) point = project(adjustPos ? BroughtBefore(host::Camera::Main(), point) : point);
    // NaN or infinity in one part carries through the sum, so a single test covers all three. The
    // widget then keeps its former place.
    if (std::isfinite(point.x + point.y + point.z)) Position(point);
  }
  if (adjustPos && Widget()) CameraUtils::AdjustUIPos(Widget());
}

void GameSceneUIBase::UpdateFollowPosition(bool force, bool worldPosToUIPos, bool adjustPos) {
  Follow(force, worldPosToUIPos, adjustPos,
         [&](const Vec3& point) { return CameraUtils::WorldPointInCanvasRectTransform(point, gameObject); });
}

void GameSceneUIBase::UpdateFollowPosition(bool force, bool worldPosToUIPos, bool adjustPos, const host::Mat4& worldToView,
                                           float pixelWidth, float pixelHeight) {
  Follow(force, worldPosToUIPos, adjustPos,
         [&](const Vec3& point) { return WorldPointInCanvasRectTransform_RT(point, worldToView, pixelWidth, pixelHeight); });
}

Vec3 GameSceneUIBase::WorldToScreenPoint(const Vec3& worldPoint, const host::Mat4& worldToView, float pixelWidth,
                                         float pixelHeight) {
  // Borrows the job's own arithmetic, so that a place worked out here agrees with the job's.
  return UI3DRefreshJob{.WorldToViewMatrix = worldToView, .PixelWidth = pixelWidth, .PixelHeight = pixelHeight}.WorldToScreenPoint(
      worldPoint);
}

Vec3 GameSceneUIBase::WorldPointInCanvasRectTransform_RT(const Vec3& worldPoint, const host::Mat4& worldToView, float pixelWidth,
                                                         float pixelHeight) const {
  host::RectTransform* plane = gameObject ? CanvasRectAbove(*gameObject) : nullptr;
  // Without a canvas above it the widget's own rectangle serves as the plane; without that too,
  // the result is the origin.
  if (!plane) plane = Widget();
  host::Camera* camera = VlkGame::FrameMgr::Inst().uiCamera;
  Vec3 point(0);
  if (plane)
    plane->ScreenToWorld(WorldToScreenPoint(worldPoint, worldToView, pixelWidth, pixelHeight),
                         camera ? camera : host::Camera::Main(), point);
  return point;
}

void GameSceneUIJustBase::OnInit() {
  GameSceneUIBase::OnInit();
  // Looked up once and kept until Dispose. The base comes first, and the node must exist by now.
  if (!OrginRectTransform) OrginRectTransform = CanvasRectAbove(*gameObject);
}

void GameSceneUIJustBase::Dispose() {
  GameSceneUIBase::Dispose();
  OrginRectTransform = nullptr;
}

void GameSceneUIJustBase::OnLateUpdate() {
  if (NeedJustPosition()) UpdatePosition();
}

void GameSceneUIJustBase::UpdatePosition() {
  if (!FollowTarget() || !OrginRectTransform) return;
  Vec2 screen = CameraUtils::WorldToScreenPoint(host::Camera::Main(), FollowTarget()->Position()), local;
  // Only x comes from the target: with local (120, -40) and the widget at y 300 it goes to (120,
  // 300). If the conversion fails, it stays where it is.
  if (OrginRectTransform->ScreenToLocal(screen, VlkGame::FrameMgr::Inst().uiCamera, local)) UIPosition({local.x, UIPosition().y});
}

}  // namespace SlgGame
