#pragma once
// The steps that work on the actor itself.
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// Whom a step has changed. Who has left the actor meanwhile is changed back all the same.
using Company = std::vector<Ref<IEntity>>;

// From the act's start on it also lets the actor's animation pause, and change its speed, with the act.
class EntityActAnimation : public EntityActComponent {
  ACT_STEP(EntityActAnimation, EntityActComponent, "角色动画", "让角色播放动画")

 public:
  const std::string& AnimationName() const { return animationName; }
  void SetAnimationName(std::string name) { animationName = std::move(name); }
  void SetCrossfadeTime(float seconds) { crossfadeTime = seconds; }
  void SetBackToStand(bool back) { backToStand = back; }

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  struct State : ActStepState {
    Company Paused;
  };

  float crossfadeTime = 0.3f;
  std::string animationName;
  bool backToStand = true;
};

// Freezes the actor and what it carries for a while.
class EntityActPauseAnimation : public EntityActComponent {
  ACT_STEP(EntityActPauseAnimation, EntityActComponent, "暂停角色动画", "让角色暂停播放动画")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void OnResumed(Run& run) override;

 private:
  struct State : ActStepState {
    float Time = 0;
    bool Triggered = false;
    Company Frozen;
  };
  void Freeze(const Run& run, const State& state, bool freeze) const;

  float lifeTime = 1;
  bool forcePause = false, pauseMove = false;
};

class EntityActActorVisible : public EntityActComponent {
  ACT_STEP(EntityActActorVisible, EntityActComponent, "角色可见性", "让角色显示或者隐藏")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void DestroyAct(Run& run) override;

 private:
  struct State : ActStepState {
    Company Changed;
  };

  bool visible = false, destoryRevert = false;
};

class EntityActTurnDegree : public EntityActComponent {
  ACT_STEP(EntityActTurnDegree, EntityActComponent, "旋转指定角度", "将角色旋转指定角度")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;

 private:
  float degree = 0;
};

class EntityActTurnToTarget : public EntityActComponent {
  ACT_STEP(EntityActTurnToTarget, EntityActComponent, "转向目标", "将角色旋转面向技能施法目标")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;

 private:
  bool continuous = false;
};

}  // namespace Velkin::Entities::Act
