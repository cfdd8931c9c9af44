#pragma once
// The ways in which armies and units move. A walk's own system finds its start and its duration in the first update, and
// takes the component away on arrival.
#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

// Along the army's PathPoint buffer.
struct CArmyMove {
  static CArmyMove Create(int32_t currentPointIndex, float elapsedTime, bool pause, float vehicleOffset) {
    return {elapsedTime >= 0 ? elapsedTime : 0, currentPointIndex, pause, vehicleOffset};
  }

  float ElapsedTime = 0;
  int32_t CurrentPointIndex = 0;
  bool Pause = false;
  float VehicleOffset = 0;
  int32_t SetUpFrame = -1;
};

// The unit keeps to its slot.
struct CFollowArmy {
  static CFollowArmy Create(bool inSrcCity) { return {inSrcCity}; }

  bool InSrcCity = false;  // it hasn't come through the gate yet
};

// The army is held at this offset from another.
struct CGluing {
  static CGluing Create(const Vec3& offset) { return {offset}; }

  Vec3 Offset{0};
};

// The unit walks into a city, and ends there.
struct CEnterCity {
  enum class EState : int32_t { None, Move };
  static CEnterCity Create(Entity city, float moveSpeed) { return {city, moveSpeed > 0.01f ? moveSpeed : 0.01f}; }
  void EntityFields(EntityVisitor visit) { visit(City); }

  Entity City;
  float MoveSpeed = 0;
  EState State = EState::None;
  float MoveDuration = 0, InvMoveDuration = 1, ElapsedTime = 0;
  Vec3 SrcPos{0}, DstPos{0};
};

struct CMoveToFormationPoint {
  static CMoveToFormationPoint Create(bool useArmyMoveSpeed, bool isJoinOther, bool careCenter, float addSpeed) {
    return {.UseArmyMoveSpeed = useArmyMoveSpeed, .IsJoinOther = isJoinOther, .CareCenter = careCenter, .AddSpeed = addSpeed};
  }

  float MoveDuration = 0, InvMoveDuration = 1, ElapsedTime = 0;
  Vec3 SrcPos{0};
  bool UseArmyMoveSpeed = false, IsJoinOther = false, CareCenter = false;
  float AddSpeed = 0;
};

// A sub-unit steps out of its army, or back into it.
struct CSubUnitMovePoint {
  static CSubUnitMovePoint Create(const Vec3& offset, bool isShrink) { return {.DstPosOffset = offset, .IsShrink = isShrink}; }
  // The first to the left, any other to the right.
  static CSubUnitMovePoint StepOut(int32_t subIndex) { return Create({subIndex == 1 ? -0.65f : 0.65f, 0, 0}, false); }
  static CSubUnitMovePoint Create(const Vec3& offset, float moveDuration) {
    return {.MoveDuration = moveDuration, .DstPosOffset = offset};
  }

  float MoveDuration = 0, InvMoveDuration = 1, ElapsedTime = 0;
  Vec3 SrcPos{0}, DstPosOffset{0};
  bool IsShrink = false;
};

struct CSubUnitMoveTarget {
  static CSubUnitMoveTarget Create() { return {}; }

  float MoveDuration = 0, ElapsedTime = 0;
  Vec3 SrcPos{0}, DstPos{0};
};

// A monster that looks around, strolls and strikes at the air. Times are milliseconds.
struct CTimingPlayPatrol {
  // Its system fills it, whatever is given here.
  static CTimingPlayPatrol Create(const Vec3& position, float radius, int32_t gridSize) { return {}; }
  void RandPos(Xorshift& random);
  void RandRotation(Xorshift& random);

  bool Running = false, PlayAnimation = false, Loop = false;
  uint32_t ElapsedTime = 0;
  bool Pause = false;
  uint32_t Interval = 0;
  glm::uvec2 IntervalRange{0};
  Vec3 TargetPosition{0};
  Vec2 limitPostionMin{0}, limitPostionMax{0};
  int32_t Radians = 0;  // holds degrees
  bool CanRandomMove = false;
};

}  // namespace ECS::Zarn
