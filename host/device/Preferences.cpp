#include "host/device/Preferences.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/objects/Loop.h"

namespace host {
namespace {

using Value = std::variant<int32_t, float, std::string>;
using Json = nlohmann::json;

struct State {
  std::map<std::string, Value, std::less<>> values;
  std::string folder;  // they came from
  bool changed = false;
};

std::string File() { return Folders::PersistentData() + "/preferences.json"; }

void Read(State& state) {
  std::ifstream file(File());
  if (!file) return;
  Json all = Json::parse(file, nullptr, false);
  if (!all.is_object()) {
    Console::Write(LogType::Error, File() + " is broken: kept as preferences.broken.json, starting anew");
    std::error_code none;
    std::filesystem::rename(File(), Folders::PersistentData() + "/preferences.broken.json", none);
    return;
  }
  for (auto& [key, value] : all.items()) {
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
    return new State;
  }();
  if (state->folder != Folders::PersistentData()) {
    *state = State{.folder = Folders::PersistentData()};
    Read(*state);
  }
  return *state;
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
  if (!state.changed) return;
  Json all = Json::object();
  for (auto& [key, value] : state.values) std::visit([&](auto& one) { all[key] = one; }, value);
  try {
    WriteFile(File(), all.dump(1, ' ', false, Json::error_handler_t::replace));
    state.changed = false;
  } catch (const std::exception& e) {
    Console::Write(LogType::Error, e.what());
  }
}

void Preferences::Reload() { The().folder.clear(); }

}  // namespace host
