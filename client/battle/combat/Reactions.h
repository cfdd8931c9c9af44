#pragma once
// What takes a unit out of its formation for a while. Its army doesn't place it while it is pushed, runs back, or dashes.
#include "battle/skills/BlobSkill.h"

namespace ECS::Zarn {

// From a hit until the unit stands in its place again, or sprints or dashes off. Further hits don't move it.
struct CHittedMotion {
  static CHittedMotion Create() { return {}; }
};

// Whether it sprints or dashes: then no hit moves it. It would run back to where it was struck, and stay there among the enemy.
bool MovesByItself(const EntityManager& entities, Entity unit);

// Whether it is out on a sprint. That leads home, so whoever ends it has to send the unit there.
bool Sprints(const EntityManager& entities, Entity unit);

// Where a unit will stand again after the push, the run back or the sprint that it is on; else where it stands.
Vec3 HomeOf(const EntityManager& entities, Entity unit);

// Slides along the ground, faster and faster, and ends three times Dist away.
struct CHittedBack {
  enum class EState : int32_t { None, Motion };
  static CHittedBack Create(float dist, const Vec3& direction, float duration) {
    return {.Dist = dist, .Direction = direction, .Duration = duration, .InvDuration = duration > 1e-10f ? 1 / duration : 0};
  }

  EState State{};
  float Dist = 0;
  Vec3 Direction{0};
  float Duration = 0, InvDuration = 0;
  float Speed = 0, Acc = 0;
  Vec3 SrcPos{0};
  float ElapsedTime = 0;
};

struct CHittedFly {
  enum class EState : int32_t { None, Motion };
  static CHittedFly Create(float dist, const Vec3& direction, float duration, float gravity) {
    return {.Dist = dist,
            .Direction = direction,
            .Duration = duration,
            .InvDuration = duration > 1e-10f ? 1 / duration : 0,
            .Gravity = gravity};
  }

  EState State{};
  float Dist = 0;
  Vec3 Direction{0};
  float Duration = 0, InvDuration = 0, Gravity = 0;
  float SpeedXZ = 0, SpeedY0 = 0;
  Vec3 SrcPos{0}, DstPos{0};
  float ElapsedTime = 0;
};

// Runs back to where it was hit, in a second at most.
struct CHittedMotionMoveBack {
  enum class EState : int32_t { None, Motion };
  static CHittedMotionMoveBack Create(const Vec3& targetPos, float moveSpeed) {
    return {.MoveSpeed = moveSpeed, .TargetPos = targetPos};
  }

  EState State{};
  float MoveSpeed = 0;  // 0: the army's, or else the unit's
  float Duration = 0, InvDuration = 1;
  Vec3 SrcPos{0}, TargetPos{0};
  float ElapsedTime = 0;
};

// Dashes from its slot into the enemy's back rows, hitting those that it passes, and returns.
struct CMotionAttack {
  enum class EState : int32_t { None, MoveTo, MoveBack };
  static CMotionAttack Create(const BlobSEMotionAttack& params, float duration, const Vec3& dstPos, float curveXFactor) {
    return {dstPos,           duration,    params.AttackMotionCurve, params.BackMotionCurve, params.SelectTarget,
            params.HitEffect, curveXFactor};
  }

  Vec3 DstPos{0};      // of the leg at hand
  float Duration = 0;  // out and back
  Blob<BlobMotionCurve> AttackMotionCurve, BackMotionCurve;
  BlobSelectTarget SelectTarget;
  BlobHitEffect HitEffect;
  float CurveXFactor = 0;
  Vec3 SrcPos{0};
  EState State{};
  float StateElapsedTime = 0, StateDuration = 0, InvStateDuration = 0;
  Quat SrcRotation = kNoRotation;  // the frame of the curve
};

}  // namespace ECS::Zarn
