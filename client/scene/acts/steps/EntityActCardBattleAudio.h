#pragma once
#include "engine/core/facade/IAudioManager.h"
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// A cue that keeps in step with its act: it is stretched to the play speed, and pauses at half speed and below.
class EntityActCardBattleAudio : public EntityActComponent {
  ACT_STEP(EntityActCardBattleAudio, EntityActComponent, "卡牌战斗音效")

 public:
  static float SoundInterpolationExpectedTime;  // seconds, times the slow speed, that it plays on before that pause

  struct AudioStates : ActStepState {
    float Time = 0;
    Criware::AudioHandle Handle;
    bool IsInit = false;                   // it has really started
    bool IsPause = false, IsKill = false;  // while the game stands; while it is too slow
    double SoundInterpolationPauseTime = 0;
  };

  void SetGroupName(std::string name) { groupName = std::move(name); }
  void SetCueName(std::string name) { cueName = std::move(name); }
  void SetMaxTime(float seconds) { maxTime = seconds; }
  // ChangePlaySpeed does both by itself.
  void SoundInterpolation() {}
  void SetTimeRatio() {}
  void PlayOnce(Run& instance, AudioStates& state);

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void LateUpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  // None without a handle.
  AudioStates* Playing(Run& run) const;

  std::string groupName = "Battle_KP", cueName;
  bool mLoop = false, use3DSound = false, needTimeScale = true;
  float maxTime = 0;
};

}  // namespace Velkin::Entities::Act
