#include <fstream>
#include <map>
#include <sstream>

#include "host/device/Screen.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;

namespace {

// The next frames at half their size, three in a row, to see what moves or flashes.
void Sheet(Tour& tour, const std::string& name, int frames) {
  constexpr int kColumns = 3;
  const int rows = (frames + kColumns - 1) / kColumns;
  host::Picture sheet;
  for (int i = 0; i < frames; ++i) {
    const host::Picture shot = tour.Look();
    const int width = shot.width / 2, height = shot.height / 2;
    if (i == 0) sheet = host::Picture(kColumns * width, rows * height);
    const int left = i % kColumns * width, below = (rows - 1 - i / kColumns) * height;
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) sheet.At(left + x, below + y) = shot.At(2 * x, 2 * y);
    }
  }
  sheet.SavePng(tour.File(name + ".png"));
}

struct Line {
  std::istringstream words;

  float Number() {
    float value = 0;
    if (!(words >> value)) throw std::runtime_error("a number is missing in \"" + words.str() + "\"");
    return value;
  }
  Vec2 Point() {
    const float x = Number();
    return {x, Number()};
  }
  Vec3 Place() {
    const Vec2 place = Point();
    return {place.x, OnTheMap::kHome.y, place.y};
  }
  std::string Rest() {
    std::string text;
    std::getline(words >> std::ws, text);
    return text;
  }
};

struct Player {
  Tour& tour;
  OnTheMap& map;
  Line& line;
};

// Points are pixels from the lower left, places are x and z of the map.
const std::map<std::string, void (*)(Player)> kVerbs{
    // Where to: the list of worlds, the recommended world, "show Puzzle" and out of it, a restart in the game.
    {"list", [](Player the) { the.tour.ToServerList(); }},
    {"enter", [](Player the) { the.map.Enter(); }},
    {"show", [](Player the) { the.tour.OpenShowcase(the.line.Rest()); }},
    {"leave", [](Player the) { the.tour.LeaveShowcase(); }},
    {"restart", [](Player the) { the.tour.Restart(); }},
    // The fingers: "text" taps what reads so, "twice" is a double click, "ground" a place of the map, "drag" goes from a point to a point in seconds.
    {"text", [](Player the) { the.tour.TapText(the.line.Rest()); }},
    {"tap", [](Player the) { the.tour.Tap(the.line.Point()); }},
    {"twice", [](Player the) { the.tour.TapTwice(the.line.Point()); }},
    {"ground", [](Player the) { the.tour.Tap(Tour::PointOf(the.line.Place())); }},
    {"drag",
     [](Player the) {
       const Vec2 from = the.line.Point(), to = the.line.Point();
       the.tour.Drag(from, to, the.line.Number());
     }},
    {"wheel", [](Player the) { the.tour.Wheel(Tour::Middle(), int(the.line.Number())); }},
    {"type", [](Player the) { the.tour.Type(the.line.Rest()); }},
    {"back", [](Player the) { the.tour.Press(host::Key::Escape); }},
    {"key",
     [](Player the) {
       static const std::map<std::string, host::Key> keys{
           {"Left", host::Key::Left}, {"Right", host::Key::Right}, {"Up", host::Key::Up},        {"Down", host::Key::Down},
           {"Home", host::Key::Home}, {"End", host::Key::End},     {"Delete", host::Key::Delete}};
       std::string name;
       the.line.words >> name;
       if (name == "Return" || name == "Backspace") the.tour.Type(name == "Return" ? "\n" : "\b");  // they come as text
       else the.tour.Press(keys.at(name));
     }},
    // The map: the camera above a place at a distance, one of "Sights", a cue of the server's scripts, the next time of day.
    {"at",
     [](Player the) {
       const Vec3 place = the.line.Place();
       the.map.Camera().ResetPos(place, the.line.Number());
     }},
    {"see", [](Player the) { the.map.See(the.line.Rest()); }},
    {"cue", [](Player the) { the.map.Cue(the.line.Rest()); }},
    {"night", [](Player) { Velkin::BigSceneFx::TimeOfDayMgr::Inst().NextTimeOfDay(); }},
    // What happens to the player: another window (1280 x 720 at most), a notch that covers so many pixels at the left and right,
    // seconds with the game put away, with all its servers silent, or with the game's own dead.
    {"size",
     [](Player the) {
       const Vec2 size = the.line.Point();
       the.tour.Resize(int(size.x), int(size.y));
     }},
    {"notch",
     [](Player the) {
       const Vec2 strips = the.line.Point();
       host::Screen::SafeArea({strips.x, 0, float(host::Screen::Width()) - strips.x - strips.y, float(host::Screen::Height())});
     }},
    {"away", [](Player the) { the.tour.PutAway(the.line.Number()); }},
    {"stand", [](Player the) { the.tour.WhileServersStand([&] { the.tour.Wait(the.line.Number()); }); }},
    {"lost", [](Player the) { the.tour.WhileGameServerIsDead([&] { the.tour.Wait(the.line.Number()); }); }},
    // Seconds; a picture; "sheet hit 30" has the next thirty frames in one picture.
    {"wait", [](Player the) { the.tour.Wait(the.line.Number()); }},
    {"pic", [](Player the) { the.tour.Look().SavePng(the.tour.File(the.line.Rest() + ".png")); }},
    {"sheet",
     [](Player the) {
       std::string name;
       the.line.words >> name;
       Sheet(the.tour, name, int(the.line.Number()));
     }},
};

}  // namespace

// The quickest way to play something by hand and look at it: SCRIPT names a file with one of these verbs a line.
STOP_BY_HAND(script, "what the file SCRIPT says: taps, places, pictures") {
  const char* name = std::getenv("SCRIPT");
  std::ifstream file(name ? name : "");
  tour.Check(bool(file), "SCRIPT names a file");
  tour.Announce("");  // errors stand in the log, and the script goes on
  tour.endsWithRestart = false;
  OnTheMap map(tour);
  for (std::string text; std::getline(file, text);) {
    Line line{std::istringstream(text)};
    std::string verb;
    if (!(line.words >> verb) || verb[0] == '#') continue;
    const auto found = kVerbs.find(verb);
    tour.Check(found != kVerbs.end(), "the script knows \"" + verb + "\"");
    std::puts(text.c_str());
    found->second({tour, map, line});
  }
}
