#pragma once
// The steps that move the scene's camera through its effects.
#include "scene/acts/EntityActInstance.h"
#include "scene/cameras/CameraShakeComponent.h"

namespace Velkin::Entities::Act {

class EntityActCameraShake : public EntityActComponent {
  ACT_STEP(EntityActCameraShake, EntityActComponent, "相机震动", "让主摄像机根据一定规则震动")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void DestroyAct(Run& run) override;

 private:
  using Shaker = Camera::CameraShakeComponent;
  struct State : ActStepState {
    Ref<Shaker> shaker;
    Shaker::ShakeReference shake;
  };
  // None unless this play has started one, and that still has its place.
  Shaker::CameraShakeInfo* Shake(Run& run) const;

  float force = 1024, spring = 256, attenuation = 8, lifeTime = 1;
  Shaker::CameraShakeType shakeType = Shaker::CameraShakeType::VerticalShake;
  bool isTargetOnly = false;
  int groupId = 0;
};

// Zooms in, and out again at its end.
class EntityActCameraZoom : public EntityActComponent {
  ACT_STEP(EntityActCameraZoom, EntityActComponent, "相机拉伸", "让主摄像机根据曲线进行前后拉伸")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;

 private:
  struct CameraZoomState : ActStepState {
    float Time = 0;
    int Version = 0;
  };

  host::AnimationCurve curveIn = host::AnimationCurve::Line(), curveOut = host::AnimationCurve::Line();
  float inTime = 0.5f, outTime = 0.5f, zoomTarget = 1, maxTime = 0;
  bool noAutoDestory = false;  // it holds for its whole time, though the act may stop earlier
};

}  // namespace Velkin::Entities::Act
