// A player who does everything for the first time in a new game, in any order. Whatever he opens must be whole as soon as on later
// times, and nothing may flash up on the way. Only fuzz/play plays this, by hand; it leaves pictures of each first time to look at.
#include <random>

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/draw/Renderer.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "sample/tour/frame/OnTheMap.h"
#include "sample/tour/frame/Texts.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

using host::Format;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;

namespace {

// A sight seen in fewer frames than this, on the first visit alone, counts as a flash.
constexpr int kFlash = 8;  // frames

// One thing to do for the first time. Do plays it three times, so back has to restore what before
// and go expect to find, or the later visits can't serve as a measure for the first.
struct Visit {
  std::string name;
  std::function<void()> go, back;  // from the map at home, and to it
  // How long is watched, counted from go; before and back go unwatched.
  float seconds = 1.5f;
  std::function<void()> before = [] {};
  int patience = 5;  // in frames: what loads by name takes a few, the first time
};

// By what is seen: the frames of the visit in which it showed.
struct Sights : std::map<std::string, std::vector<int>> {
  // Raised at the end of See, so while a frame is recorded this is its index.
  int frames = 0;
  std::map<std::string, int> wholes;  // the screens and plates, by their first frame

  // Since when it has shown at the end; -1 where it is gone by then.
  int Since(const std::string& sight) const {
    // Walks back from the last frame as long as the numbers have no gap. Seen in frames 2, 3, 7, 8
    // and 9 of 10, a sight has shown since 7; if 9 were missing, the answer would be -1.
    auto found = find(sight);
    if (found == end() || found->second.back() != frames - 1) return -1;
    size_t at = found->second.size() - 1;
    while (at > 0 && found->second[at - 1] == found->second[at] - 1) --at;
    return found->second[at];
  }
};

// Plays each visit three times and compares what was seen. Watch subscribes See to the drawing,
// See fills the Sights of the visit, and Do holds the first against the other two. Differences are
// counted in faults_ and not checked at once, so one fault doesn't keep the remaining visits from
// being played.
class FirstTimes : public host::Tracked {
 public:
  FirstTimes(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {}

  void Play() {
    tour_.ToServerList();
    // Entering is done before the shuffle, as all other visits start from the map. Its way back
    // leads to the server list, so that each of the three entries begins there.
    Do({"enter", [this] { tour_.Tap("UI-ServerList.prefab", "Bottom/Enter"); },
        [this] {
          tour_.TapText("Worlds");
          tour_.ToServerList();
          tour_.Wait(2);
        },
        6, [] {}, 15});
    map_.Enter();
    tour_.Announce("TimeoutTime=30s");  // a tap may hit a march, and follow it for longer than the camera's orders last
    auto visits = Visits();
    // The seed settles the order, so a run can be repeated with the same number.
    std::ranges::shuffle(visits, random_);
    for (const Visit& visit : visits) Do(visit);
    tour_.Check(faults_ == 0, Format("first times look like later ones: {0} things don't", faults_));
  }

 private:
  std::vector<Visit> Visits() {
    // Keeps the pointer and not a copy of the text, which is enough for the literals given to it
    // here.
    auto tap = [this](const char* text) { return [this, text] { tour_.TapText(text); }; };
    auto home = [this] {
      map_.Camera().ResetPos(map_.kHome, 45);
      map_.Settle();
    };
    auto leave = [this, home] {
      tour_.Press(host::Key::Escape);
      tour_.Wait(1);
      home();
    };
    // Only builds the move; the camera goes when the result is called.
    auto look = [this](Vec3 aside, float distance) { return [=, this] { map_.Camera().ResetPos(map_.kHome + aside, distance); }; };
    auto openSettings = [this] {
      tour_.Tap(map_.kScreen, "Top/Settings");
      tour_.Wait(1);
    };
    // The settings are opened unwatched in before, so only the effect of the option is seen. The
    // way back picks the usual option first, so that the next visit has something to change again.
    auto choose = [=, this](const char* name, const char* option, const char* usual) {
      return Visit{name, tap(option),
                   [=, this] {
                     tour_.TapText(usual);
                     tour_.Wait(0.5f);
                     tour_.TapText("Close");
                   },
                   1, openSettings};
    };
    auto tapAside = [this] { tour_.Tap(Tour::PointOf(map_.kHome + Vec3(-4, 0, -9))); };
    // Long enough to let a battle or a march play out, so that it doesn't run on into the next
    // visit.
    auto whenOver = [=, this] {
      tour_.Wait(50);
      home();
    };
    // The first night falls where he happens to be.
    auto night = [=, this](const char* name, std::function<void()> before, std::function<void()> back) {
      // The same step is taken in the visit and once more on the way back, and both times 12
      // seconds follow for the change of light.
      auto turn = [] { Velkin::BigSceneFx::TimeOfDayMgr::Inst().NextTimeOfDay(); };
      return Visit{name, turn,
                   [=, this] {
                     turn();
                     back();
                     tour_.Wait(12);
                   },
                   12, before};
    };
    auto goHome = [=, this] {
      tour_.TapText("Home");
      tour_.Wait(3);
      home();
    };
    return {
        {"chat", tap("Chat"), leave, 3, [] {}, 60},  // the first time, all comes from the service
        {"puzzle", tap("Puzzle"), leave, 3},
        {"settings", [this] { tour_.Tap(map_.kScreen, "Top/Settings"); }, tap("Close")},
        {"sights", tap("Sights"), tap("Sights"), 0.5f},
        {"site", tap("Find a site"), tap("Find a site"), 1},
        {"town", tap("Town"),
         [=, this] {
           tour_.TapText("Home");
           tour_.Wait(3);
           home();
         },
         5},
        {"trial", tap("Trial"),
         [=, this] {
           tour_.TapText("Home");
           tour_.Wait(3);
           home();
         },
         3},
        {"target", [this] { tour_.Tap(Tour::PointOf(map_.InView(SlgGame::eMapObjType::Monster).at(0)->Position())); }, tapAside, 1,
         tapAside},
        {"battle", [this] { map_.Cue("battle.own"); }, whenOver, 24, look({34, 0, -27}, 34)},
        {"report", tap("Watch the battle"),
         [=, this] {
           tour_.Press(host::Key::Escape);
           whenOver();
         },
         8,
         [this] {
           // The battle has to be under way before the visit, as the button that go taps comes up
           // only with it.
           map_.Cue("battle.own");
           tour_.UntilShown("Watch the battle");
         }},
        {"replay", tap("Replay"), leave, 6,
         [this] {
           map_.Cue("battle.own");
           tour_.TapText("Watch the battle");
           tour_.UntilShown("It is over", 60);
           tour_.Wait(3);
         }},
        night("night", home, home),
        night("night-far", look({0, 0, 0}, 330), home),
        night(
            "night-town",
            [this] {
              tour_.TapText("Town");
              tour_.Wait(6);
            },
            goHome),
        night(
            "night-trial",
            [this] {
              tour_.TapText("Trial");
              tour_.Wait(3);
            },
            goHome),
        night(
            "night-battle",
            [this, look] {
              // look returns a function, hence the second pair of brackets, which moves the camera
              // now.
              look({34, 0, -27}, 34)();
              map_.Cue("battle.own");
              tour_.Wait(16);
            },
            whenOver),
        night(
            "night-flight",
            [this] {
              map_.See("Fly-over");
              tour_.Wait(1);
            },
            [=, this] {
              tour_.Wait(9);
              home();
            }),
        night("night-settings", openSettings, tap("Close")),
        night(
            "night-puzzle",
            [this] {
              tour_.TapText("Puzzle");
              tour_.Wait(2);
            },
            leave),
        {"mountains", [this] { map_.See("Mountains"); }, home, 4},
        {"flight", [this] { map_.See("Fly-over"); },
         [=, this] {
           tour_.Wait(3);
           home();
         },
         4},
        {"tower", [this] { map_.See("Tower view"); },
         [=, this] {
           tour_.Wait(5);
           home();
         },
         4},
        {"march", [this] { map_.Cue("march.attack"); }, whenOver, 4, look({8, 0, 0}, 26)},
        {"far", look({0, 0, 0}, 120), home, 2},
        {"farther", look({0, 0, 0}, 330), home, 2, [] {}, 15},
        {"farthest", look({0, 0, 0}, 600), home, 2, [] {}, 15},
        choose("chinese", "中文", "English"),
        choose("arabic", "العربية", "English"),
        choose("low", "Low", "High"),
        choose("very-high", "Very high", "High"),
    };
  }

  void Do(const Visit& visit) {
    std::printf("firsts: at %d, %s\n", host::Clock::FrameCount(), visit.name.c_str());
    // Declarators are evaluated from left to right, so the first one really is the first visit.
    // The other two show what is usual, and with two of them a chance delay in one isn't taken for
    // the rule.
    const Sights first = Watch(visit, true), second = Watch(visit, false), third = Watch(visit, false);
    auto complain = [&](const std::string& what) {
      std::printf("firsts: %s: %s\n", visit.name.c_str(), what.c_str());
      ++faults_;
    };
    for (const auto& [sight, frames] : second) {
      // -1 means gone at the end, and 0 means there from the first watched frame; neither tells
      // when the visit brought it up.
      if (second.Since(sight) <= 0 || third.Since(sight) <= 0) continue;  // it comes and goes, or was there before
      if (first.Since(sight) < 0) {
        complain("isn't there at first: " + sight);
        continue;
      }
      // Counted from the first frame of its screen or plate, so that a screen which opens late as
      // a whole isn't held against each of its parts. Add notes the whole of each sight, so at()
      // finds it.
      auto age = [&](const Sights& sights) { return sights.Since(sight) - sights.wholes.at(WholeOf(sight)); };
      // Measured against the slower of the later visits: with ages of 12, 3 and 5 frames it is 7
      // late, which is too much for a patience of 5 but not for one of 15.
      if (const int late = age(first) - std::max(age(second), age(third)); late > visit.patience)
        complain(Format("comes {0} frames late: {1}", late, sight));
    }
    // A flash begins after frame 0, is over before the last frame, and is unknown to both later
    // visits. The frames are counted in all, even if they don't follow one another.
    for (const auto& [sight, frames] : first)
      if (frames[0] > 0 && frames.size() < kFlash && frames.back() < first.frames - 1 && !second.contains(sight) &&
          !third.contains(sight))
        complain(Format("shows only at first, for {0} frames: {1}", frames.size(), sight));
  }

  // Records one visit. Only the time between go and back is seen, as See is subscribed just for
  // that long.
  Sights Watch(const Visit& visit, bool first) {
    visit.before();
    tour_.Wait(1.5f);
    Sights sights;
    // Points to a local, so See must be off the drawing again before this method returns.
    sights_ = &sights;
    host::Loop::Draw() += {this, &FirstTimes::See};
    visit.go();
    // It is See that raises sights.frames, once for each drawing, so the loop ends by what was
    // drawn and not by its own turns.
    for (int last = int(visit.seconds / Tour::FrameSeconds); sights.frames < last;) {
      // Close together at the start, where things load, and once at the very end.
      const bool shown = first && std::ranges::count(std::array{4, 8, 15, 30, last - 1}, sights.frames);
      shown ? void(tour_.Picture(Format("{0}-{1}", visit.name, sights.frames))) : tour_.Frame();
    }
    host::Loop::Draw() -= {this, &FirstTimes::See};
    visit.back();
    return sights;
  }

  void See() {
    SeeCanvases(*sights_);
    SeeLand(*sights_);
    ++sights_->frames;
  }

  // The screen or plate that it is a part of.
  static std::string WholeOf(const std::string& sight) {
    // A plate ends before ".prefab/", a screen at the first slash after its "/UI-" name:
    // "/Root/UI-Bag.prefab/Top/Close" gives "/Root/UI-Bag.prefab". Without "/UI-", npos + 1 wraps
    // to 0, the leading slash is found, and the whole is empty; so all the land shares one whole.
    const bool isPlate = sight.find("/UI-Heads/") != sight.npos;
    return sight.substr(0, isPlate ? sight.find(".prefab/") : sight.find('/', sight.find("/UI-") + 1));
  }

  static void Add(Sights& sights, std::string what) {
    // Counters and numbered copies become one sight: "/Row12" and "/Row47" are both "/Row##". This
    // comes before WholeOf, so that the keys of both maps agree.
    std::ranges::replace_if(what, [](char c) { return c >= '0' && c <= '9'; }, '#');
    sights.wholes.try_emplace(WholeOf(what), sights.frames);
    // Several nodes may have the same path; the frame is noted once, as Since relies on rising
    // numbers without repeats.
    if (auto& frames = sights[what]; frames.empty() || frames.back() != sights.frames) frames.push_back(sights.frames);
  }

  static void SeeCanvases(Sights& sights) {
    for (host::Canvas* root : host::Canvas::Sorted()) {
      if (sample::IsHidden(*root)) continue;
      for (host::Canvas* canvas : root->gameObject()->GetComponentsInChildren<host::Canvas>(false))
        for (const auto& node : canvas->Tree().Nodes()) {
          // Both factors count: a node at 0.5 with a colour of 0.08 comes to 0.04 and passes for
          // unseen.
          if (!node.shown || !node.graphic || node.alpha * node.graphic->Color().a < 0.05f) continue;
          // 0 in the middle and 1 at the edge: with the middle at 640, an x of 1216 gives 0.9. The
          // rim is left out.
          const Vec2 aside = glm::abs(Tour::PointOf(node.rect->gameObject()) / Tour::Middle() - 1.0f);
          if (std::max(aside.x, aside.y) > 0.9f) continue;
          std::string path;
          for (host::Transform* at = node.rect; at; at = at->Parent()) path = "/" + at->Name() + path;
          const auto* text = dynamic_cast<host::TextGraphic*>(node.graphic);
          if (text && text->text().empty()) continue;
          // The picture's name becomes part of the sight, so a picture that is swapped for another
          // after loading counts as a new sight.
          const host::Texture* picture = text ? nullptr : node.graphic->MainTexture();
          if (picture && picture->Name() == "EmptySprite") continue;
          Add(sights, path + (picture ? " " + picture->Name() : ""));
        }
    }
  }

  // Its colours, thick for those who are far.
  static void SeeLand(Sights& sights) {
    // The many renderers under one root make a single sight, which lasts as long as one of them is
    // visible.
    for (const auto& listed : host::Renderer::All())
      if (listed.renderer && listed.renderer->IsVisible() && listed.transform->Root()->Name().find("Region") != std::string::npos)
        Add(sights, "/" + listed.transform->Root()->Name());
  }

  Tour& tour_;
  // Built from tour_, so it has to be declared after it.
  OnTheMap map_{tour_};
  std::mt19937 random_;
  Sights* sights_ = nullptr;
  int faults_ = 0;
};

// Needs the variable to be set, which the condition below makes sure of. Text that isn't a number
// gives seed 0.
void Play(Tour& tour) { FirstTimes(tour, unsigned(std::atoi(std::getenv("MISCHIEF_SEED")))).Play(); }

// Runs before main for its side effect: only with a seed in the environment does the stop join the
// list. The comma turns the result of push_back into true.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"firsts", "first times, and later ones", Play}), true);

}  // namespace
