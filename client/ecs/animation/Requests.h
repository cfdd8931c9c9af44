#pragma once
#include "ecs/animation/CAnimationState.h"

namespace ECS {

// Starts a clip, as soon as the entity has a CAnimationState. Fade and offset are shares of the new clip.
struct CPlayAnimation {
  static CPlayAnimation Create(const FixedString32& name, bool forceReplay, ELoopType loopType, float timeOffset,
                               const FixedString32& nexClipName, float crossFadeDuration = 0.2f, float speed = 1) {
    return {name, crossFadeDuration, timeOffset, speed, loopType, forceReplay, nexClipName};
  }

  FixedString32 ClipName;
  float CrossFadeDuration = 0, TimeOffset = 0, Speed = 1;
  ELoopType LoopType{};
  bool ForceReplay = false;  // also where it plays already
  FixedString32 NexClipName;
};

// The same for a skill; the battles take it up.
struct CPlaySkillAnimation {
  static CPlaySkillAnimation Create(const FixedString32& name, float crossFadeDuration = 0, float speed = 1,
                                    ELoopType loopType = ELoopType::Clamp) {
    return {name, crossFadeDuration, speed, loopType};
  }

  FixedString32 ClipName;
  float CrossFadeDuration = 0, Speed = 1;
  ELoopType LoopType{};
};

struct CPlaySpeed {
  static CPlaySpeed Create(float c) { return {c, true}; }

  float Value = 0;
  bool IsEnable = false;  // follows SWorldTime::BattleTimeScale
};

// A singleton: the battle time scale that was last announced.
struct CPlaySpeedChgEvent {
  static CPlaySpeedChgEvent Create(float speed) { return {true, speed}; }

  bool Chg = false;
  float Value = 0;
};

}  // namespace ECS
