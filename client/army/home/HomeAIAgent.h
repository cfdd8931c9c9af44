#pragma once
#include <map>
#include <string>

#include "army/home/MoveComponent.h"
#include "ecs/animation/CAnimationState.h"

// Somebody who walks through the home base. HomeAIMod makes and moves them; the hot-update half gives them their errands.
class HomeAIAgent {
 public:
  using Entity = ECS::Entity;
  using Entities = std::map<std::string, Entity>;  // by model

  host::Vec3 Position() const;
  void Position(const host::Vec3& position);
  host::Quat Rotation() const;
  void Rotation(const host::Quat& rotation);
  void LookAt(const host::Vec3& lookAtPos);
  void SetColor(const host::Color& color);

  bool ActiveSelf() const { return AIEntity && _activeSelf; }
  void SetActive(bool isActive);
  void SetEntityActive(bool isActive);  // shows or hides it, and no more

  void SetEntity(int32_t groupId, Entity entity) {
    GroupId = groupId;
    AIEntity = entity;
  }
  void SetEntity(int32_t groupId, const std::string& resName, float scale, const host::Color& color, int32_t layer, Entity entity,
                 bool isInPool);
  // Under its present ResName, unless the pool has one of `resName`.
  void AddToEntityPool(const std::string& resName, Entity entity);
  Entity GetEntityFromPool(const std::string& resName) const;
  // The other takes the place of its entity, which is hidden.
  void SwitchEntity(const std::string& resName, Entity entity);

  // Goes on with "idle".
  void PlayAnim(const std::string& anim, bool forceReplay, ECS::ELoopType loopType);
  float GetAnimLen(const std::string& anim) const;
  void PlaySkill(const std::string& skillName, int32_t loopTime);
  void StopSkill();

  void Update();
  bool IsInRange();
  bool Move();  // true at the end of the path
  bool IsComplete();
  void Perform() { MoveComp.InvokePerform(); }
  void ClearMoveComp() { MoveComp.Clear(); }

  int32_t GroupId = 0;
  std::string ResName;
  MoveComponent MoveComp;
  Entity AIEntity;
  Entities EntityPool;  // the hot-update half's own
  float Scale = 0;
  host::Color Color{0, 0, 0, 0};
  int32_t Layer = 0;

 private:
  friend class HomeAIMod;

  Entities _entityPool;
  bool _activeSelf = true;
  std::string _playingSkillName;
};
