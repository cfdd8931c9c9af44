#pragma once
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// Plays one of several sounds, by chance, through Velkin::Audio::IAudioManager. Where the root has none it is silent.
class EntityActAudio : public EntityActComponent {
  ACT_STEP(EntityActAudio, EntityActComponent, "播放音效")

 public:
  static const EntityActParameterKey AudioVolume;  // a factor; 0 is none

  virtual std::string GetAudioName(const Run* instance);
  void CheckSoundList();

  void Fields(host::FieldList& f) override;
  void Preload(Run& run) override;
  void GatherAssetName(std::set<std::string>& assets) override;
  void OnTrigger(Run& run) override;
  void UpdateAct(Run& run) override;
  void DestroyAct(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;

 private:
  struct AudioStates;
  void PlayOnce(Run& run, AudioStates& state);
  IEntity* Carrier(Run& run, const Archetype* archetype) const;

  std::string mSoundName;  // with commas between them
  float mPlayProbability = 1, mVolFix = 1, mVolRand = 0, mPitchFix = 1, mPitchRand = 0, mSpatialBlend = 0;
  bool mLoop = false, stopOnDestroy = true, isRepeat = false, isSceneAudio = false, needTimeScale = false;
  int priority = 0;
  float maxTime = 0, dontDestroyTime = 0, repeatInterval = 0.1f;
  std::vector<std::string> mSoundNameList;
  std::string cachedSoundName;
};

}  // namespace Velkin::Entities::Act
