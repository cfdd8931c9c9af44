/*
 * Keeps the settings in a map in memory and writes them as one JSON object to the persistent data
 * folder. The public methods reach that state through The(), which reads the file on first use and
 * again when the folder differs. Setters only mark the state as changed; Save then writes on the
 * calling thread, while SaveNowAndThen hands a finished text to a background one. The result of a
 * background write is collected before the next write starts, so two never run at once and a
 * failed one is repeated.
 */
#include "host/device/Preferences.h"

#include <filesystem>
#include <fstream>
#include <future>
#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/objects/Loop.h"

namespace host {
namespace {

using Value = std::variant<int32_t, float, std::string>;
using Json = nlohmann::json;

struct State {
  // With less<> a string_view can be looked up without building a string.
  std::map<std::string, Value, std::less<>> values;
  std::string folder;  // they came from
  bool changed = false;
  std::future<bool> saving;  // in the background
  double nextSaving = 0;
};

std::string File() { return Folders::PersistentData() + "/preferences.json"; }

void Read(State& state) {
  std::ifstream file(File());
  if (!file) return;
  // Told not to throw, the parser gives a discarded value for broken text. That is no object
  // either, so one test covers both cases.
  Json all = Json::parse(file, nullptr, false);
  if (!all.is_object()) {
    Console::Write(LogType::Error, File() + " is broken: kept as preferences.broken.json, starting anew");
    std::error_code none;
    std::filesystem::rename(File(), Folders::PersistentData() + "/preferences.broken.json", none);
    return;
  }
  for (auto& [key, value] : all.items()) {
    // Values of other kinds, such as true or null, are skipped and so vanish from the file with
    // the next write.
    if (value.is_number_float()) state.values[key] = value.get<float>();
    else if (value.is_number_integer()) state.values[key] = int32_t(value.get<int64_t>());
    else if (value.is_string()) state.values[key] = value.get<std::string>();
  }
}

State& The() {
  static State* state = [] {
    Application::Quitting() += [] { Preferences::Save(); };
    // A phone ends games in the background without a word.
    Application::PauseChanged() += [](bool paused) {
      if (paused) Preferences::Save();
    };
    // A save that still runs as the process ends is finished.
    std::atexit([] {
      if (state->saving.valid()) state->saving.wait();
    });
    return new State;
  }();
  // The folder is empty at first and after Reload, so both lead to a read. Replacing the state
  // also drops its future, which waits for a write still running; the file is complete before it
  // is read.
  if (state->folder != Folders::PersistentData()) {
    *state = State{.folder = Folders::PersistentData()};
    Read(*state);
  }
  return *state;
}

std::string TextOf(const State& state) {
  Json all = Json::object();
  // A float of 2 is written as 2.0, which lets Read tell it from a whole number.
  for (auto& [key, value] : state.values) std::visit([&](auto& one) { all[key] = one; }, value);
  // By default dump throws on text that isn't UTF-8; here the bad bytes are replaced.
  return all.dump(1, ' ', false, Json::error_handler_t::replace);
}

// Also runs in the background, so it works on its own path and text and leaves the state alone.
// Callers turn false back into changed.
bool Write(const std::string& path, const std::string& text) {
  try {
    WriteFileForGood(path, text);
    return true;
  } catch (const std::exception& e) {
    Console::Write(LogType::Error, e.what());
    return false;
  }
}

template <class T>
T Get(std::string_view key, T none) {
  auto found = The().values.find(key);
  const T* value = found == The().values.end() ? nullptr : std::get_if<T>(&found->second);
  return value ? *value : none;
}

void Set(std::string_view key, Value value) {
  The().values.insert_or_assign(std::string(key), std::move(value));
  The().changed = true;
}

}  // namespace

int32_t Preferences::GetInt(std::string_view key, int32_t none) { return Get(key, none); }
void Preferences::SetInt(std::string_view key, int32_t value) { Set(key, value); }
float Preferences::GetFloat(std::string_view key, float none) { return Get(key, none); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
std::string Preferences::GetString(std::string_view key, std::string_view none) { return Get(key, std::string(none)); }
void Preferences::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Preferences::HasKey(std::string_view key) { return The().values.contains(key); }

void Preferences::DeleteKey(std::string_view key) {
  auto found = The().values.find(key);
  if (found == The().values.end()) return;
  The().values.erase(found);
  The().changed = true;
}

void Preferences::DeleteAll() {
  The().values.clear();
  The().changed = true;
}

void Preferences::Save() {
  State& state = The();
  // Waits for the background write, since both go to the same file.
  if (state.saving.valid()) state.changed |= !state.saving.get();
  if (state.changed) state.changed = !Write(File(), TextOf(state));
}

void Preferences::SaveNowAndThen() {
  constexpr double kPause = 5;
  State& state = The();
  double now = Clock::RealTime();
  if (now < state.nextSaving) return;
  if (state.saving.valid()) {
    if (state.saving.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    // Only ever adds to changed: a value set while the write ran still has to be written, even if
    // that write went well.
    state.changed |= !state.saving.get();
  }
  if (!state.changed) return;
  state.nextSaving = now + kPause;
  state.changed = false;
  // The text is made here, on the calling thread, so later setters can't disturb the writer. The
  // old future is empty by now, so assigning doesn't block.
  state.saving = std::async(std::launch::async, Write, File(), TextOf(state));
}

void Preferences::SaveSoon() {
  The().nextSaving = 0;
  SaveNowAndThen();
}

void Preferences::Reload() { The().folder.clear(); }

}  // namespace host
