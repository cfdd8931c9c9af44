/*
 * Works out the volume, highs, reverb and pitch of a voice from its bus, its category and its
 * controls. Register stops all voices, reads a JSON file into the one current project and attaches
 * the bus setting that was attached before. ApplySnapshot gives the buses new targets, Advance
 * moves them there as time passes, and BendOf combines everything for one voice.
 */
#include "host/sound/SoundProject.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/sound/Mixer.h"
#include "host/sound/SoundBank.h"

namespace host {
namespace {

using Json = nlohmann::json;

// An absent field keeps the value of base: the plain default for a bus, the bus's own value for a
// snapshot.
SoundProject::Bend ReadBend(const Json& json, SoundProject::Bend base) {
  return {json.value("volume", base.volume), json.value("highs", base.highs), json.value("reverb", base.reverb)};
}

template <class List>
auto* Named(List& list, std::string_view name) {
  auto found = std::ranges::find_if(list, [&](auto& one) { return one.name == name; });
  return found == list.end() ? nullptr : &*found;
}

void Unknown(std::string_view what, std::string_view name) {
  Console::Write(LogType::Error, Format("The sound project has no {0} {1}", what, name));
}

}  // namespace

SoundProject& SoundProject::Current() {
  static SoundProject project;
  return project;
}

SoundProject SoundProject::Read(const std::string& path) try {
  Json json = Json::parse(ReadSoundFile(path));
  SoundProject project;
  for (auto& name : json.at("categories")) project.categories.push_back({name});
  // The [] turns an absent list into an empty one, so controls and settings are optional, while at
  // makes the categories a must.
  for (auto& one : json["controls"]) {
    Control plain;
    project.controls.push_back(
        {one.at("name"), one.value("volume", plain.volume), one.value("pitch", plain.pitch), one.value("highs", plain.highs)});
  }
  for (auto& [name, one] : json["settings"].items()) {
    Setting& setting = project.settings_[name];
    for (auto& [bus, bend] : one["buses"].items()) setting.buses[bus] = ReadBend(bend, {});
    for (auto& [snapshot, bends] : one["snapshots"].items()) {
      // Starts as a copy of the setting's buses, so a snapshot has an entry for each of them,
      // whatever it lists. Naming a bus that the setting lacks throws.
      Bends& to = setting.snapshots[snapshot] = setting.buses;
      for (auto& [bus, bend] : bends.items()) to.at(bus) = ReadBend(bend, to.at(bus));
    }
  }
  return project;
} catch (const std::exception& error) {
  throw std::runtime_error("The sound project " + path + " can't be read: " + error.what());
}

void SoundProject::Register(const std::string& path) {
  // Comes before the reading, so a file that fails leaves an empty project and not the old one.
  Unregister();
  // Saved because the assignment below replaces the whole project, the attached name included.
  std::string attached = Current().attached_;
  try {
    Current() = Read(path);
    if (!attached.empty()) AttachBusSetting(attached);
  } catch (const std::runtime_error& error) {
    Console::Write(LogType::Error, error.what());
  }
}

void SoundProject::Unregister() {
  Mixer::StopAll();
  std::string attached = Current().attached_;
  Current() = {};
  Current().attached_ = attached;
}

void SoundProject::AttachBusSetting(const std::string& name) {
  SoundProject& project = Current();
  // Kept even when the setting isn't found, so that Register can attach it once a project is
  // there. That is also why a project without categories, such as the empty one, logs nothing
  // here.
  project.attached_ = name;
  project.buses.clear();
  auto found = project.settings_.find(name);
  if (found == project.settings_.end()) return project.categories.empty() ? void() : Unknown("bus setting", name);
  // All three bends start alike, so Advance changes nothing until a snapshot is applied.
  for (auto& [bus, bend] : found->second.buses) project.buses.push_back({bus, bend, bend, bend});
}

SoundProject::Category* SoundProject::Known(std::string_view category) {
  Category* found = Named(categories, category);
  if (!found) Unknown("category", category);
  return found;
}

void SoundProject::CategoryVolume(std::string_view name, float volume) {
  if (Category* category = Known(name)) category->volume = volume;
}

float SoundProject::CategoryVolume(std::string_view name) {
  Category* category = Known(name);
  return category ? category->volume : 0;
}

void SoundProject::CategoryControl(std::string_view name, const std::string& control, float value) {
  if (!Named(controls, control)) return Unknown("control", control);
  if (Category* category = Known(name)) category->controls[control] = value;
}

void SoundProject::ApplySnapshot(const std::string& name, int milliseconds) {
  auto setting = settings_.find(attached_);
  if (setting == settings_.end() || !setting->second.snapshots.contains(name)) return Unknown("snapshot", name);
  for (Bus& bus : buses) {
    // Starting from the present value lets one snapshot interrupt another without a jump.
    bus.from = bus.now;
    bus.to = setting->second.snapshots[name][bus.name];
  }
  passed_ = 0;
  duration_ = float(milliseconds) / 1000;
}

void SoundProject::Advance(float seconds) {
  passed_ += seconds;
  // 0.3 s into a duration of 0.5 s this is 0.6. A duration of 0 gives 1 at once, without dividing
  // by it.
  float way = passed_ < duration_ ? passed_ / duration_ : 1;
  for (Bus& bus : buses)
    for (float Bend::* value : {&Bend::volume, &Bend::highs, &Bend::reverb})
      bus.now.*value = std::lerp(bus.from.*value, bus.to.*value, way);
}

SoundProject::Bend SoundProject::BendOf(std::string_view categoryName, std::string_view busName, const ControlValues& own) const {
  const Bus* bus = Named(buses, busName);
  const Category* category = Named(categories, categoryName);
  // A bus or category that isn't known has no effect, and isn't logged here.
  Bend bend = bus ? bus->now : Bend();
  if (category) bend.volume *= category->volume;
  for (const Control& control : controls) {
    // A value set on the category replaces the player's own for that control.
    const ControlValues& values = category && category->controls.contains(control.name) ? category->controls : own;
    auto value = values.find(control.name);
    if (value == values.end()) continue;
    // Held between 0 and 1; NaN fails the comparison and counts as 0.
    float way = value->second > 0 ? std::min(value->second, 1.0f) : 0;
    // Volume and highs multiply, while pitches add up in cents. A control whose volume runs from 1
    // to 0.5 gives a factor of 0.75 half way.
    bend.volume *= std::lerp(control.volume[0], control.volume[1], way);
    bend.highs *= std::lerp(control.highs[0], control.highs[1], way);
    bend.cents += std::lerp(control.pitch[0], control.pitch[1], way);
  }
  return bend;
}

}  // namespace host
