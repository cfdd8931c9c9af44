/*
 * Turns moments in the life of an act into calls of Facade::CardBattle, so that a step carries
 * settings but none of the battle's own logic. OnTrigger passes the settings on, with the run's
 * entity where the hook concerns an actor. Steps that switch something on send true there and
 * false from DestroyAct. Two steps also forward the play speed, and the screen effect alone keeps
 * a time and ends by itself.
 */
#pragma once
// The steps that only raise a slot of Facade::CardBattle. Those that undo something at their end do so whenever the act stops,
// triggered or not.
#include "facade/CardBattle.h"
#include "scene/acts/EntityActInstance.h"

namespace SlgGame::Entities::Act {

using Velkin::Entities::Act::EntityActComponent;

class EntityActCardBattleEventPoint : public EntityActComponent {
  ACT_STEP(EntityActCardBattleEventPoint, EntityActComponent, "技能事件点", "技能事件点")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { Facade::CardBattle::SkillPointEvent(run.Entity(), eventId, eventParam); }

 private:
  int eventId = 0;
  std::string eventParam;
};

class EntityActCardBattleSkillEffect : public EntityActComponent {
  ACT_STEP(EntityActCardBattleSkillEffect, EntityActComponent, "技能效果", "技能效果展示")

 public:
  // Crosses the hook as a bare int32_t, so the order is part of the contract: Damage is 0 and Kill
  // is 3. A new kind put in the middle would shift the numbers after it for whoever listens; at
  // the end it shifts none.
  enum class ShowType : int32_t { Damage, Buff, DamageAndDeadCheck, Kill, Guide, CommonSkillEffect, Expand };

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { Facade::CardBattle::SkillShowTipsPointEvent(run.Entity(), int32_t(showType), showParam); }

 private:
  ShowType showType = ShowType::Damage;
  std::string showParam;
};

class EntityActCardBattleShowName : public EntityActComponent {
  ACT_STEP(EntityActCardBattleShowName, EntityActComponent, "显示名字", "显示名字")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { Facade::CardBattle::ShowNameEvent(run.Entity(), durationTime, showName, icon, uipos); }

 private:
  float durationTime = 0;
  std::string showName, icon;
  host::Vec2 uipos{0};
};

class EntityActCardBattleAttacheAnimator : public EntityActComponent {
  ACT_STEP(EntityActCardBattleAttacheAnimator, EntityActComponent, "挂件动作", "挂件动作")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override { Facade::CardBattle::PlayAttacheAnimation(run.Entity(), attacheName, animatorName); }
  // Sends the attachment into its closing animation, "stand" unless the data names another. With
  // destoryPlayAni off no second animation is asked for, and animatorName remains the last one
  // requested.
  void DestroyAct(Run& run) override {
    if (destoryPlayAni) Facade::CardBattle::PlayAttacheAnimation(run.Entity(), attacheName, destoryAniName);
  }
  // Comes before the trigger too, with the speed the act starts at, so a listener hears a speed of
  // 1 first and only then the animation to play.
  void ChangePlaySpeed(Run& run) override {
    if (run.Entity()) Facade::CardBattle::AttacheAnimationSpeed(run.Entity(), attacheName, run.PlaySpeed());
  }

 private:
  std::string attacheName, animatorName, destoryAniName = "stand";
  bool destoryPlayAni = true;
};

class EntityActCardBattleCameraFull : public EntityActComponent {
  ACT_STEP(EntityActCardBattleCameraFull, EntityActComponent, "镜头全屏", "镜头全屏")

 public:
  void OnTrigger(Run&) override { Facade::CardBattle::SetCameraToFull(true); }
  void DestroyAct(Run&) override { Facade::CardBattle::SetCameraToFull(false); }
};

class EntityActCardBattleSceneCamera : public EntityActComponent {
  ACT_STEP(EntityActCardBattleSceneCamera, EntityActComponent, "镜头动作（场景）", "镜头动作（场景）")

 public:
  void Fields(host::FieldList& f) override;
  // Nothing is sent at the end of this step: the hook is told to start the animation, never to
  // stop it.
  void OnTrigger(Run&) override { Facade::CardBattle::PlaySceneCameraAnimation(cameraAnimation); }
  void ChangePlaySpeed(Run& run) override { Facade::CardBattle::SetSceneCameraAnimationSpeed(run.PlaySpeed()); }

 private:
  std::string cameraAnimation;
};

class EntityActCardBattleScreenEffect : public EntityActComponent {
  ACT_STEP(EntityActCardBattleScreenEffect, EntityActComponent, "全屏后效", "全屏后效")

 public:
  void SetEventId(TimelineExt::EBattleEvent id) { eventId = id; }
  void SetMaxTime(float seconds) { maxTime = seconds; }

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override {
    // The time lives in the run's state, because the step's own members hold only settings. It is
    // set to 0 here so that a step triggered again counts from the start.
    TakeState<ScreenEffectStates>(run).Time = 0;
    Facade::CardBattle::SetScreenEffect(eventId, true);
  }
  // Ends the step once maxTime has passed, which brings DestroyAct and its false. When the act
  // stops later, DestroyAct comes once more, so the hook can hear false twice and has to bear
  // that.
  void UpdateAct(Run& run) override { Age(run, TakeState<ScreenEffectStates>(run).Time, maxTime); }
  void DestroyAct(Run&) override { Facade::CardBattle::SetScreenEffect(eventId, false); }

 private:
  struct ScreenEffectStates : Velkin::Entities::Act::ActStepState {
    float Time = 0;
  };

  TimelineExt::EBattleEvent eventId = TimelineExt::EBattleEvent::None;
  // In seconds, and in force when neither the data nor SetMaxTime gives another value.
  float maxTime = 3;
};

class EntityActCardBattleUIPlayAnimation : public EntityActComponent {
  ACT_STEP(EntityActCardBattleUIPlayAnimation, EntityActComponent, "棋盘动画", "棋盘动画")

 public:
  void OnTrigger(Run&) override { Facade::CardBattle::SetUILinkPlayAnimation(true); }
  void DestroyAct(Run&) override { Facade::CardBattle::SetUILinkPlayAnimation(false); }
};

class EntityActVirtualPosition : public EntityActComponent {
  ACT_STEP(EntityActVirtualPosition, EntityActComponent, "设置目标虚拟坐标", "设置目标虚拟坐标")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run&) override {
    // DestroyAct asks the same question, so true and false stay a pair; with the setting off the
    // step raises nothing at all.
    if (isSetToSkillPoint) Facade::CardBattle::SetUnitToSkillPos(true);
  }
  void DestroyAct(Run&) override {
    if (isSetToSkillPoint) Facade::CardBattle::SetUnitToSkillPos(false);
  }

 private:
  bool isSetToSkillPoint = true;
};

}  // namespace SlgGame::Entities::Act
