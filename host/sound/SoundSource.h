#pragma once
// What gives and hears sound in a scene.
#include "host/objects/Component.h"
#include "host/sound/SoundPlayer.h"

namespace host {

// The world is heard from the one that was activated last.
class SoundListener : public Component {
  DESCRIBE(SoundListener, Component)

 public:
  bool activateOnEnable = true;
  void Activate();
  void Fields(FieldList& f) override { f("activateOnEnable", activateOnEnable); }

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void OnEnable() override;
  void LateUpdate() override;
};

// A player whose place follows its object. What is set here reaches its playbacks at once; they stop when it is switched off,
// or its screen closes.
class SoundSource : public Component {
  DESCRIBE(SoundSource, Component)

 public:
  SoundPlayer& Player() { return player_; }

  float Volume() const { return player_.volume; }
  void Volume(float volume) {
    player_.volume = volume;
    player_.UpdateAll();
  }
  float Pitch() const { return player_.pitch; }  // cents
  void Pitch(float cents) {
    player_.pitch = cents;
    player_.UpdateAll();
  }
  bool Loop() const { return player_.loop; }
  void Loop(bool loop) { player_.loop = loop; }  // from the next play on
  bool Use3dPositioning() const { return bool(player_.place); }
  void Use3dPositioning(bool use);

  void Stop() { player_.Stop(); }
  void Pause(bool pause) { player_.Pause(pause); }
  bool IsPaused() const { return player_.IsPaused(); }
  bool IsPlaying() const;

  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kLateUpdate | kOnlyOnShow; }
  void OnEnable() override { LateUpdate(); }
  void LateUpdate() override;
  void OnDisable() override { Stop(); }
  void OnDestroyed() override;

  SoundPlayer player_;

 private:
  std::shared_ptr<SoundPlace> place_ = std::make_shared<SoundPlace>();
};

// Plays cues of a sheet that is loaded.
class CueSource : public SoundSource {
  DESCRIBE(CueSource, SoundSource)

 public:
  CueSource() { Use3dPositioning(true); }

  std::string cueSheet;
  std::string cueName;  // its own, for those who name none
  Playback Play(std::string_view cue);
  void Fields(FieldList& f) override;
};

// Samples that belong to no sheet: a recording, a download, the sound of a video.
class AudioClip : public Object {
  DESCRIBE(AudioClip, Object)

 public:
  AudioClip(std::vector<float> samples, int channels, int frequency);
  explicit AudioClip(std::shared_ptr<const Wave> wave);  // one that doesn't stream

  std::span<const float> Data() const { return GetWave().Decoded(); }  // the channels of a frame side by side
  int64_t Samples() const { return GetWave().Frames(); }               // of each channel
  int Channels() const { return GetWave().Channels(); }
  int Frequency() const { return GetWave().Rate(); }
  float Length() const { return float(GetWave().Seconds()); }

 private:
  friend class AudioSource;
  const Wave& GetWave() const { return bank_->cues[0].FirstWave(); }
  std::shared_ptr<SoundBank> bank_;
};

class AudioSource : public SoundSource {
  DESCRIBE(AudioSource, SoundSource)

 public:
  Ref<AudioClip> clip;
  // In place of what it played. Silent without a clip, and while it is switched off.
  Playback Play(double fromSeconds = 0);
};

}  // namespace host
