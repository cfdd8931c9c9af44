#pragma once
#include "ecs/Ecs.h"

namespace ECS::Zarn {

enum class EDeadAction : int32_t { Random, Animation, HitFly, EffectAndAnimation, Num };

// A unit that dies. It follows its army no more, and its skill, its timer and its dash stand still. On an army it is only a mark.
struct CDead {
  enum class EState : int32_t { None, DoAction, WaitDrop, Drop };

  static CDead Create(EDeadAction action, bool dropAndDestroy, bool deathing, bool dealyRemoveChild) {
    return {.Action = action, .DropAndDestroy = dropAndDestroy, .Deathing = deathing, .DealyRemoveChild = dealyRemoveChild};
  }
  void SetState(EState state, float duration) {
    State = state;
    StateElapsedTime = 0;
    StateDuration = duration;
    InvStateDuration = duration > 1e-10f ? 1 / duration : 0;
  }
  // For a throw from MotionSrcPos that lands on MotionDstPos.
  void SetParabolaState(EState state, float duration, float gravity);

  EState State{};
  EDeadAction Action{};
  float StateElapsedTime = 0, StateDuration = 0, InvStateDuration = 0;
  Vec3 MotionSrcPos{0}, MotionDstPos{0};
  float SpeedY0 = 0;
  bool DropAndDestroy = false;    // else it lies there for good
  bool Deathing = false;          // it was dead already: only the last frame shows
  bool DealyRemoveChild = false;  // with EffectAndAnimation: its children stay as long as it does
};

}  // namespace ECS::Zarn
