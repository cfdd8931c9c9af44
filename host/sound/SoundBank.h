#pragma once
// Cues by name, and the sheets of them that are loaded. README.md shows the files.
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "host/sound/Wave.h"

namespace host {

enum class CueType : int32_t { Single, Switch };

struct Cue {
  std::string name, category, bus, selector, userData;
  int32_t id = 0;
  int32_t limit = 0;  // of its voices, 0 for none: one more ends the oldest
  float volume = 1, releaseMs = 0;
  float near = 5, far = 50;  // placed in the world, it fades between these distances
  bool loop = false, isPublic = true;
  std::vector<std::pair<std::string, std::shared_ptr<const Wave>>> waves;  // by label; one at least

  CueType Type() const { return selector.empty() ? CueType::Single : CueType::Switch; }
  const Wave& FirstWave() const { return *waves[0].second; }
  int64_t LengthMs() const { return int64_t(FirstWave().Seconds() * 1000); }
};

// It lives as long as anybody holds it, and its voices do.
class SoundBank {
 public:
  // Paths may be relative to the packaged files. Any thread. Throws std::runtime_error, which names the file.
  static std::shared_ptr<const SoundBank> Read(const std::string& acbPath, const std::string& awbPath);

  std::vector<Cue> cues;
  const Cue* Find(std::string_view name) const;
};

class CueSheet {
 public:
  enum class Status : int32_t { Stop, Loading, Complete, Error };

  // Begins to read it on a thread, in place of any other of that name.
  static std::shared_ptr<CueSheet> AddAsync(const std::string& name, const std::string& acbPath, const std::string& awbPath);
  static void Remove(const std::string& name);
  static std::shared_ptr<const SoundBank> FindBank(const std::string& name);  // none until it is complete

  Status LoaderStatus() const { return status_; }
  std::shared_ptr<const SoundBank> Bank() const { return status_ == Status::Complete ? bank_ : nullptr; }
  const std::string& Fault() const { return fault_; }  // once the status is Error

 private:
  std::shared_ptr<const SoundBank> bank_;
  std::string fault_;
  std::atomic<Status> status_{Status::Loading};
};

// The content of a file that is named as sheets and projects are.
std::string ReadSoundFile(const std::string& path);

}  // namespace host
