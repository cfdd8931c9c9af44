#pragma once
// For tests: a sound project, and sheets whose cues each have a tone of their own.
#include "host/base/Files.h"
#include "host/testing/Ear.h"

namespace host {

constexpr char kTestSoundProject[] = R"({"categories": ["Music", "Effects"],
  "controls": [{"name": "Far", "volume": [1, 0.25], "pitch": [0, 1200]}],
  "settings": {"DspBusSetting_0": {"buses": {"World": {}}, "snapshots": {"Dialog": {"World": {"highs": 0.02}}, "Hall": {"World": {"reverb": 1}}}}}})";

struct TestCue {
  std::string name;
  float hertz, seconds;
  std::string more = R"("category": "Effects")";  // members of its JSON
};

// Writes PATH.acb and PATH.awb. Each cue has a second wave an octave higher, with the label "High".
inline void WriteSheet(const std::string& path, const std::vector<TestCue>& cues) {
  std::string list, sounds;
  auto wave = [&](std::string file) {
    sounds += file;
    return R"("offset": )" + std::to_string(sounds.size() - file.size()) + R"(, "size": )" + std::to_string(file.size());
  };
  for (const TestCue& cue : cues) {
    list += std::string(list.empty() ? "" : ",") + R"({"name": ")" + cue.name + R"(", )" + cue.more + R"(, "waves": [{)";
    list += wave(Ear::Tone(cue.hertz, cue.seconds)) + R"(}, {"label": "High", )";
    list += wave(Ear::Tone(cue.hertz * 2, cue.seconds)) + "}]}";
  }
  WriteFile(path + ".acb", R"({"cues": [)" + list + "]}");
  WriteFile(path + ".awb", sounds);
}

}  // namespace host
