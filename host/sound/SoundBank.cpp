/*
 * Reads a JSON list of cues, and the file that holds their sounds end to end, into a SoundBank,
 * and keeps loaded sheets by name. AddAsync gives each sheet a thread, which stores the bank or
 * the fault and only then sets the atomic status that others check first. The map of sheets has no
 * lock, so adding, removing and finding belong on one thread. Banks are shared and may outlive
 * their sheet.
 */
#include "host/sound/SoundBank.h"

#include <pthread.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <thread>

#include "host/base/Files.h"
#include "host/base/Folders.h"

namespace host {
namespace {

// The reader ends with the entry, whoever still holds the sheet.
struct Entry {
  std::shared_ptr<CueSheet> sheet;
  // A jthread joins when it is destroyed, so erasing an entry waits until its files are read.
  std::jthread reader;
};

std::map<std::string, Entry>& Sheets() {
  static std::map<std::string, Entry> sheets;
  return sheets;
}

Cue ReadCue(const nlohmann::json& json, std::string_view sounds) {
  Cue cue;
  cue.name = json.at("name");
  // The cue's own initial value is the default, so an absent field changes nothing.
  auto read = [&](const char* name, auto& value) { value = json.value(name, value); };
  read("category", cue.category);
  read("bus", cue.bus);
  read("selector", cue.selector);
  read("userData", cue.userData);
  read("id", cue.id);
  read("limit", cue.limit);
  read("volume", cue.volume);
  read("release", cue.releaseMs);
  read("near", cue.near);
  read("far", cue.far);
  read("loop", cue.loop);
  read("public", cue.isPublic);
  try {
    // Defaults take part too: "far": 0 alone is refused, because near is then 5.
    if (!(cue.volume >= 0 && cue.releaseMs >= 0 && cue.near >= 0 && cue.far > cue.near))
      throw std::runtime_error("a number is out of range");
    for (auto& wave : json.at("waves")) {
      size_t offset = wave.at("offset"), size = wave.at("size");
      // Subtracting avoids the overflow that offset + size could have. An offset of -1 becomes a
      // huge size_t and fails the first comparison.
      if (offset > sounds.size() || size > sounds.size() - offset)
        throw std::runtime_error("its sound isn't in the file of sounds");
      cue.waves.emplace_back(wave.value("label", ""), std::make_shared<Wave>(sounds.substr(offset, size), false));
    }
    if (cue.waves.empty()) throw std::runtime_error("it has no sound");
  } catch (const std::runtime_error& error) {
    throw std::runtime_error("cue " + cue.name + ": " + error.what());
  }
  return cue;
}

}  // namespace

std::string ReadSoundFile(const std::string& path) {
  bool relative = !path.starts_with('/') && path.find("://") == path.npos;
  return ReadFile(Folders::FilePath(relative ? Folders::PackagedAssets() + "/" + path : path));
}

// The try spans the whole body, so a failure in either file leaves as a runtime_error that begins
// with the list's path.
std::shared_ptr<const SoundBank> SoundBank::Read(const std::string& acbPath, const std::string& awbPath) try {
  auto list = nlohmann::json::parse(ReadSoundFile(acbPath));
  std::string sounds = awbPath.empty() ? "" : ReadSoundFile(awbPath);
  auto bank = std::make_shared<SoundBank>();
  for (auto& cue : list.at("cues")) bank->cues.push_back(ReadCue(cue, sounds));
  return bank;
} catch (const std::exception& error) {
  throw std::runtime_error(acbPath + ": " + error.what());
}

const Cue* SoundBank::Find(std::string_view name) const {
  auto found = std::ranges::find(cues, name, &Cue::name);
  return found == cues.end() ? nullptr : &*found;
}

std::shared_ptr<CueSheet> CueSheet::AddAsync(const std::string& name, const std::string& acbPath, const std::string& awbPath) {
  auto sheet = std::make_shared<CueSheet>();
  std::jthread reader([self = sheet, acbPath, awbPath] {
    pthread_setname_np(pthread_self(), "sound");
    try {
      self->bank_ = SoundBank::Read(acbPath, awbPath);
      // Set after the bank: whoever sees Complete also sees the finished bank.
      self->status_ = Status::Complete;
    } catch (const std::exception& error) {
      self->fault_ = error.what();
      self->status_ = Status::Error;
    }
  });
  // An older entry of that name is replaced here, and the caller waits for its reader to end.
  Sheets()[name] = {sheet, std::move(reader)};
  return sheet;
}

void CueSheet::Remove(const std::string& name) { Sheets().erase(name); }

std::shared_ptr<const SoundBank> CueSheet::FindBank(const std::string& name) {
  auto found = Sheets().find(name);
  return found == Sheets().end() ? nullptr : found->second.sheet->Bank();
}

}  // namespace host
