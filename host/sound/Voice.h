#pragma once
// One sound on its way through the mixer. Used inside host/sound alone. Voices are used again; playbacks name them meanwhile.
#include "host/sound/SoundPlayer.h"

namespace host {

inline Vec3 RightHanded(const Vec3& v) { return {v.x, v.y, -v.z}; }

class Voice {
 public:
  static std::vector<std::unique_ptr<Voice>>& All();
  // It is heard from the mixer's next update on, when its place is known. Invalid where the mixer has no voice left.
  static Playback Start(std::shared_ptr<const Cue> cue, const Wave& wave, const SoundSettings& settings, double seconds);
  static Voice* Find(Playback playback);  // none once it has ended
  static void AdvanceAll(float seconds);
  static void EndAll();

  Voice();
  ~Voice();

  const Cue& GetCue() const { return *cue_; }
  bool Sounds() const { return bool(cue_); }
  bool Started() const { return started_; }
  bool Paused() const { return paused_; }
  double Seconds() const { return seconds_; }

  void Change(const Wave& wave, const SoundSettings& settings);
  void Pause(bool pause);
  void Stop(bool atOnce);

 private:
  class Stream;
  bool Loops() const { return settings_.loop || cue_->loop; }
  float Stretch() const;
  void Begin();
  void Advance(float seconds);
  float Shape();
  void Silence();
  void End();

  unsigned source_ = 0, filter_ = 0;
  Playback playback_;
  std::shared_ptr<const Cue> cue_;
  const Wave* wave_ = nullptr;
  SoundSettings settings_;
  std::unique_ptr<Stream> stream_;
  double seconds_ = 0;
  float fade_ = 1, stretch_ = 1;
  SoundProject::Bend given_;  // to the source
  bool started_ = false, paused_ = false, stopping_ = false, placed_ = false;
};

}  // namespace host
