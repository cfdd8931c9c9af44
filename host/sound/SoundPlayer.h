#pragma once
// How a cue is played. A player holds settings; Start gives them to a new playback, and what is set afterwards reaches that
// only through Update. Playbacks go on when their player is gone.
#include <map>
#include <memory>
#include <string>

#include "host/base/Math.h"
#include "host/sound/SoundBank.h"
#include "host/sound/SoundProject.h"

namespace host {

// Names one playing of a cue; ids are never used again. Every call is safe once it has ended.
struct Playback {
  enum class Status : int32_t { Prep = 1, Playing, Removed };
  static constexpr uint32_t kInvalid = ~0u;

  uint32_t id = 0;

  Status GetStatus() const;
  void Stop(bool atOnce = false) const;  // otherwise it fades over the cue's release
  void Pause(bool pause) const;
  bool IsPaused() const;
  int64_t TimeMs() const;  // within the cue, counted on over loops; -1 once it has ended
  bool operator==(const Playback&) const = default;
};

// A point in the world that sounds come from.
class SoundPlace {
 public:
  Vec3 position{0}, velocity{0};
  // From now on the voices are there.
  void Update() {
    heardPosition_ = position;
    heardVelocity_ = velocity;
  }

 private:
  friend class Voice;
  Vec3 heardPosition_{0}, heardVelocity_{0};
};

struct SoundSettings {
  float volume = 1;
  float pitch = 0;  // cents
  bool loop = false;
  std::shared_ptr<const SoundPlace> place;  // none: it isn't placed
  float timeStretch = 1;                    // a factor on the length that keeps the pitch; only with a pool that stretches
  uint32_t voicePool = 0;                   // see Mixer::AddStretchPool
  SoundProject::ControlValues controls;
};

class SoundPlayer : public SoundSettings {
 public:
  enum class Status : int32_t { Stop, Prep, Playing, PlayEnd, Error };

  int64_t startTimeMs = 0;
  std::map<std::string, std::string> selectorLabels;

  void SetCue(std::shared_ptr<const SoundBank> bank, std::string_view cueName) {
    bank_ = std::move(bank);
    cueName_ = cueName;
  }
  void SetControl(uint32_t id, float value);

  // An unknown cue is logged, and gives the invalid playback.
  Playback Start();
  // A playback whose label is another one now goes on with that wave.
  void Update(Playback playback) const;

  // For all its playbacks.
  void UpdateAll() const;
  void Stop(bool atOnce = false);
  void Pause(bool pause) const;
  bool IsPaused() const;
  Status GetStatus() const;

 private:
  const Wave& Choose(const Cue& cue) const;

  std::shared_ptr<const SoundBank> bank_;
  std::string cueName_;
  std::vector<Playback> playbacks_;
  Status idle_ = Status::Stop;  // while none of them plays
};

}  // namespace host
