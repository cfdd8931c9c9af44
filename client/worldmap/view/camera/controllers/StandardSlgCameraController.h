#pragma once
// The camera in the player's hands: drags with inertia, zooms, twists, and the scripted motions of the command queue. It keeps a
// view position, a distance and a rotation, and writes them to the context each frame. Times are real seconds.
#include <vector>

#include "worldmap/view/camera/ICameraCommandInterface.h"
#include "worldmap/view/camera/controllers/CameraController.h"
#include "worldmap/view/camera/controllers/TimedMotion.h"

namespace host {
class Camera;
}

namespace Velkin::BigSceneFx {

class StandardSlgCameraController : public CameraController, public ICameraCommandInterface {
 public:
  static float TouchAddSpeedParam;  // how fast inertia dies down, per second
  static float ZoomAddSpeedParam;

  void Start(SlgCamera* owner) override { _owner = owner; }
  void OnDestroy() override { UnRegisterTouchHandler(); }
  void Update(CameraControllerContext& context) override;
  void OnCameraProfileApply(const std::shared_ptr<CameraProfile>& profile) override;
  void OnEnable() override;
  void OnDisable() override;
  host::Camera* Camera() const;

  // Jumps: each sets only what it names.
  void ResetPos(const Vec3& viewPos, float vewiDist, const Vec3& rotation);
  void ResetPos(const Vec3& viewPos, float vewiDist);
  void ResetPos(const Vec3& viewPos);
  void ResetRotation(const Vec3& rotation) { _rotateState.CurEuler(rotation); }
  void ResetDist(float dist) { _zoomState.curViewDist = dist; }
  // Ends touches and all motions but flat moving. Nobody is called back.
  void ClearAllState();
  void ClearTouchState();

  // Fingers, in screen pixels.
  void RegisterTouchHandler();
  void UnRegisterTouchHandler();
  void OnTouchBegin(int x, int y);
  void OnTouchMoved(int x, int y);
  void OnTouchEnd(int x, int y, bool isMoving);
  void OnTouchZoomBegin(int x, int y);
  void OnTouchZoomed(int x, int y, float scroll, float scrollWheel);
  void OnScrollWheelZoomed(int x, int y, float scroll, float scrollWheel) { OnTouchZoomed(x, y, scroll, scrollWheel); }
  void OnTwoTouchRotate(float angle);
  bool CanClick() const { return _canClick; }  // off: no gesture counts
  void CanClick(bool can) { _canClick = can; }
  bool CanDrag() const { return _canDrag; }
  void CanDrag(bool can) { _canDrag = can; }
  bool CanZoom() const { return _canZoom; }
  void CanZoom(bool can) { _canZoom = can; }
  bool IsTouching() const { return _touchState.isSingleTouching || _touchState.isMultiTouching; }
  bool IsDragging() const { return _touchState.isDragging; }
  void CurFrameViewPosMoveOffset(const Vec3& offset) { _touchState.curFrameViewPosMoveOffset = offset; }

  // The plane that fingers touch lies at CurFlat.
  float BaseFlat() const { return _baseFlat; }
  void BaseFlat(float flat) { _baseFlat = flat; }
  float CurFlat() const { return _curFlat; }
  void CurFlat(float flat) { _curFlat = flat; }
  void SetCurFlat(float offset) { CurFlat(offset); }
  Vec3 GetTouchPlanePos(int x, int y) const;  // the invalid position where the ray misses
  static bool IsValidPos(const Vec3& pos);
  bool RayCastPlanePos(const host::Ray& ray, Vec3& hitPos) const;
  bool CurPlaneRaycast(const host::Ray& ray, float& enter) const;
  // Eases the view to another height; the plane follows at the end.
  void StartFlatMoving(float targetFlat) { _targetFlat = targetFlat; }
  void StopFlatMoving() { _targetFlat.reset(); }
  float TargetFlat() const;  // where the view is, unless it moves

  const Vec3& CurViewPos() const { return _curViewPos; }
  bool IsInBounds(const Vec3& pos) const;
  void CorrectPosInBounds(Vec3& pos, bool checkZ) const;
  void SetViewPosImmediately(const Vec3& viewPos, bool useViewPosYAsFlat);
  // Facade::Camera::OnCameraStartMoving may put the start off; a newer move or ClearAllState voids it meanwhile.
  bool StartMoveView(Vec3 targetViewPos, float movingTime, Func<void> callback, bool useViewPosYAsFlat, Method method,
                     std::shared_ptr<IPosition> positionInterface) override;
  void MoveViewHandler(Vec3 targetViewPos, float movingTime, Func<void> callback, bool useViewPosYAsFlat, Method method,
                       std::shared_ptr<IPosition> positionInterface);
  void StopMoveView(bool callback);  // at its end
  // For a march, `smoothDuration` is the part of the way made up each frame.
  bool StartFollowing(host::GameObject* target, Func<void> followIngEndCallback, Method method, float smoothDuration,
                      bool isMarch) override;
  void StopFollowing(bool callfunc);
  bool IsFollowingTarget() const { return _followingState.isFollowing; }

  float CurViewDistance() const { return _zoomState.curViewDist; }
  bool StartZooming(float targetDist, float movingTime, Func<void> completeCallback, float flatPlane, Method method,
                    std::shared_ptr<IPosition> positionInterface) override;
  void StopZooming(bool callback);  // at its end
  // The camera doesn't rest between `min` and `max`: it goes on to one of the other two, in `time` seconds.
  void SetZoomingProhibitArea(float min, float max, float zoomingMin, float zoomingMax, float time) {
    _prohibited = {min, max, zoomingMin, zoomingMax, time};
  }
  // The distance along the same ray of sight to ground of another height.
  static float TransferViewDistFlatToFlat(float srcViewDist, float srcFlat, float destFlat, float camearPitch);
  float TransferCurrentViewDistToFlat(float targetFlat) const;
  float TransferFlatViewDistToCurrent(float flatViewDist, float flatPlane) const;
  // One step back into the profile's resting distances. The frame doesn't call it.
  bool DoUpdateZoomRebound();
  static float CalcRebound(float value, float curSpeed, float minValue, float maxValue, float time, float dt, float& outSpeed,
                           bool& changed);

  const Vec3& CurRotationEuler() const { return _rotateState.CurEuler(); }
  bool StartNormalRotate(Vec3 targetRotationEuler, float rotateTime, Func<void> complete, Method method) override;
  void StopNormalRotate(bool callback);  // at its end
  // Degrees say where the camera stands as seen from the view's centre: its yaw and half a turn.
  float GetCurrentRotateAroundDegreeIn360() const;
  bool StartRotateAround(float targetDegress, float duration, Func<void> complete, Method method, bool loop) override;
  bool StartRotateAround(const Vec3& /*aroundPoint*/, float targetDegress, float duration, Func<void> complete, Method method,
                         bool loop);
  void EndRotateAround(bool callback) override;

  // The steps of Update, in their order.
  void UpdateTouch(CameraControllerContext& context);
  void UpdateRotate(CameraControllerContext& context);
  void UpdateZooming(CameraControllerContext& context);
  void UpdateMoving(CameraControllerContext& context);
  // Their parts. Those with an answer tell whether they ran.
  Vec3 UpdateTouchInertial(float dt);
  bool DoUpdateZooming(CameraControllerContext& context);
  bool UpdateFollowing();
  bool UpdateMoving();
  bool UpdateFlatMoving();
  bool UpdateRebounding();

 private:
  // All that decides which ground lies under a finger.
  struct TouchedView {
    Vec3 pos;
    float dist, lens;
    Quat rotation;
    bool operator==(const TouchedView&) const = default;
  };
  struct TouchState {
    struct Sample {
      double time;
      float length, duration;
    };
    // The ground that a drag keeps under the finger, for as long as nothing but the drag moves the view.
    struct Hold {
      Vec3 ground;
      TouchedView view;
    };
    Vec3 curFrameViewPosMoveOffset{0};
    float curFrameViewDistOffset = 0;
    bool isSingleTouching = false, isMultiTouching = false, isDragging = false, isDragEnd = false;
    std::optional<Hold> hold;
    Vec3 dragDir{0}, releaseSpeed{0};
    double releaseTime = 0;
    std::vector<Sample> dragHistroy;

    void DropOldSamples();
    void StopInertia() {
      releaseSpeed = Vec3(0);
      releaseTime = 0;
    }
  };
  struct MovingViewState : TimedMotion {
    Vec3 startViewPos{0}, targetViewPos{0};
    std::shared_ptr<IPosition> positionInterface;
    uint32_t order = 0;  // of the latest move that was asked for

    Vec3 GetTargetPosition();
    void OnComplete(bool callback);
    void Clear() {
      End();
      positionInterface = nullptr;
      ++order;
    }
  };
  struct FollowState {
    bool isFollowing = false, isMarch = false;
    Ref<host::GameObject> followTarget;
    Func<void> followingEndAct;
    double startTime = 0;
    float smoothDuration = 0;
  };
  struct ZoomState : TimedMotion {
    float curViewDist = 0, startDist = 0, endDist = 0;
    std::shared_ptr<IPosition> positionInterface;

    void OnComplete(bool callback);
  };
  struct NormalRotateState : TimedMotion {
    Quat startRotation = host::kNoRotation, targetRotation = host::kNoRotation;
  };
  struct RotateAroundState : TimedMotion {
    float startDegress = 0, targetDegress = 0, loopSpeed = 0;
    bool loop = false;
  };
  // The rotation in both forms, converted only when it changes.
  class RotateState {
   public:
    NormalRotateState normalRotateState;
    RotateAroundState rotateAroundState;

    const Quat& CurRotation() const { return rotation_; }
    void CurRotation(const Quat& rotation);
    const Vec3& CurEuler() const { return euler_; }
    void CurEuler(const Vec3& euler);

   private:
    Quat rotation_ = host::kNoRotation;
    Vec3 euler_{0};
  };

  // The distances between which the camera doesn't rest, where it goes on to, and how long that takes.
  struct ProhibitedBand {
    float min = 0, max = 0, inwards = 0, outwards = 0, duration = 2;
  };

  bool ListenToTouches(bool listen);
  TouchedView Touched() const;
  bool WorldRange(Vec2& min, Vec2& max) const;
  void MoveFlatTo(float flat);
  void TouchWhereTheViewIs();
  void LeaveProhibitedBand(float lastViewDist);
  void Publish(CameraControllerContext& context);

  SlgCamera* _owner = nullptr;
  std::shared_ptr<CameraProfile> _profile;
  bool _regTouchEvent = false, _canClick = true, _canDrag = true, _canZoom = true;
  float _baseFlat = 0, _curFlat = std::numeric_limits<float>::lowest();
  std::optional<float> _targetFlat;
  Vec3 _curViewPos{0};
  TouchState _touchState;
  MovingViewState _movingViewState;
  FollowState _followingState;
  ZoomState _zoomState;
  RotateState _rotateState;

  bool isCallRebounding = false;
  Vec2 _reboundSpeed{0};
  ProhibitedBand _prohibited;

  // What the sound's listener was last told.
  Vec3 lastTargetMovingViewPos{0};
  float lastViewDistance = 0;
};

}  // namespace Velkin::BigSceneFx
