#pragma once
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "host/entities/Xorshift.h"

namespace ECS::Zarn {

// From anywhere in the clip, so that neighbours are out of step.
inline CPlayAnimation LoopingClip(const FixedString32& clip, Xorshift& rand, float crossFade) {
  return CPlayAnimation::Create(clip, false, ELoopType::Loop, rand.NextFloat(), BattleDefine::ClipNameNone, crossFade);
}

}  // namespace ECS::Zarn
