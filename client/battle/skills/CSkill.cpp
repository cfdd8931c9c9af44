/*
 * Makes a CSkill and resets its clock. Create leaves the state at its zero value, Loading; an Init
 * call then sets the length and moves it to Waiting, from where SSkill counts on.
 */
#include "battle/skills/CSkill.h"

#include "battle/Milliseconds.h"
#include "battle/skills/BlobSkill.h"

namespace ECS::Zarn {

CSkill CSkill::Create(EAction completeAction, float delayTime, int64_t customId, int64_t loopTimes, float swr, bool enableEffectCut,
                      bool changeAnim, bool disablePlaySound) {
  return {.LoopTimes = loopTimes,
          .DelayTime = Milliseconds(delayTime),
          .CustomId = customId,
          .CompleteAction = completeAction,
          .SkillWarningRatio = swr,
          .EnableEffectCut = enableEffectCut,
          .ChangeAnim = changeAnim,
          .DisablePlaySound = disablePlaySound};
}

void CSkill::InitWithData(Blob<BlobSkill> data) {
  // Has to come first, because it clears Data, which is set again below.
  InitWithDuration(data->TotalTime);
  Continuous = data->Continuous;
  Data = std::move(data);
}

void CSkill::InitWithDuration(float totalTime) {
  Data = nullptr;
  TotalTime = SkillMilliseconds(totalTime);
  ElapsedTime = 0;
  CurrentLoopTimes = 0;
  State = EState::Waiting;
  Ended = false;
}

}  // namespace ECS::Zarn
