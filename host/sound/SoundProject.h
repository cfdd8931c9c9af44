#pragma once
// What all cues share: the volumes of their categories, the buses that they go through, and controls that bend them.
#include <array>
#include <map>
#include <string>
#include <vector>

namespace host {

class SoundProject {
 public:
  using ControlValues = std::map<std::string, float, std::less<>>;
  // What is done to a sound.
  struct Bend {
    float volume = 1, highs = 1, reverb = 0, cents = 0;
  };
  struct Category {
    std::string name;
    float volume = 1;
    ControlValues controls;
  };
  struct Bus {
    std::string name;
    Bend now, from, to;
  };
  struct Control {
    std::string name;
    std::array<float, 2> volume{1, 1}, pitch{0, 0}, highs{1, 1};
  };

  static SoundProject& Current();  // empty while none is registered
  // A broken file is logged and leaves the project empty. The bus setting that was attached is attached again.
  static void Register(const std::string& path);
  static void Unregister();  // ends all voices
  static void AttachBusSetting(const std::string& name);
  // Throws std::runtime_error.
  static SoundProject Read(const std::string& path);

  // A category's and a control's id is its place here.
  std::vector<Category> categories;
  std::vector<Control> controls;
  std::vector<Bus> buses;

  // Unknown names are logged and change nothing.
  void CategoryVolume(std::string_view name, float volume);
  float CategoryVolume(std::string_view name);
  void CategoryControl(std::string_view name, const std::string& control, float value);
  void ApplySnapshot(const std::string& name, int milliseconds);

  // For the mixer.
  void Advance(float seconds);
  Bend BendOf(std::string_view category, std::string_view bus, const ControlValues& own) const;

 private:
  using Bends = std::map<std::string, Bend>;  // by bus
  struct Setting {
    Bends buses;
    std::map<std::string, Bends> snapshots;
  };
  Category* Known(std::string_view category);

  std::map<std::string, Setting> settings_;
  std::string attached_;
  float passed_ = 0, duration_ = 0;  // of the move to a snapshot
};

}  // namespace host
