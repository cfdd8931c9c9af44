// A player who never waits for anything. Only fuzz/play plays this, by hand: on a busy machine a seed doesn't play the same way
// twice, so the log tells all that he did.
#include <sys/time.h>

#include <csignal>
#include <random>

#include "facade/ZDebug.h"
#include "game/input/InputMod.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/objects/Loop.h"
#include "sample/tour/frame/OnTheMap.h"

using namespace host;
using sample::OnTheMap;
using sample::Tour;

namespace {

constexpr char kServers[] = "UI-ServerList.prefab", kSettings[] = "UI-Settings.prefab";

int Setting(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

// Ends the program, with its stack, once it has computed for so long without another call.
void AllowSeconds(int seconds) {
  std::signal(SIGVTALRM, [](int) { std::abort(); });
  const itimerval timer{.it_value = {.tv_sec = seconds}};
  setitimer(ITIMER_VIRTUAL, &timer, nullptr);
}

class Restless {
 public:
  Restless(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {}

  void Play(int frames) {
    hurry_ = AnyOf({1, 3, 10, 40});
    while (frames-- > 0) {
      if (OneIn(hurry_) && fingers_.size() < 3) Begin();
      if (OneIn(60)) Key();
      if (OneIn(300)) Disturb();
      Move();
      AllowSeconds(60);
      tour_.paintsEveryFrame = OneIn(100);
      SlgGame::Facade::ZDebug::HideDebugUI();  // developers' tools, which may hide all screens for good
      tour_.Frame(OneIn(100) ? 1.5f : OneIn(5) ? 0.1f : Tour::FrameSeconds);
    }
    tour_.paintsEveryFrame = false;
  }

  void LetGo() {
    for (Finger& finger : fingers_) finger.frames = 0;
    Move();
    tour_.Frame();
  }

  bool OneIn(int count) { return random_() % unsigned(count) == 0; }
  template <class T>
  T AnyOf(std::initializer_list<T> list) {
    return list.begin()[random_() % list.size()];
  }

 private:
  struct Finger {
    int id;
    Vec2 from, to;
    int frames, age = 0;
  };

  Vec2 Anywhere() {
    return Vec2(Screen::Width(), Screen::Height()) * Vec2(float(random_() % 1000), float(random_() % 1000)) / 1000.0f;
  }

  // The middle of something that a tap reaches.
  std::optional<Vec2> Control() {
    std::vector<GameObject*> all;
    for (Canvas* canvas : Canvas::Sorted())
      for (Component* one : canvas->gameObject()->GetComponentsInChildren<Component>(false))
        if (one->ActiveAndEnabled() && dynamic_cast<IPointerClickHandler*>(one) && one->transform()->rectTransform() &&
            one->transform()->rectTransform()->Canvas())
          all.push_back(one->gameObject());
    for (int tries = 0; tries < 20 && !all.empty(); ++tries) {
      GameObject* one = all[random_() % all.size()];
      const Vec2 point = Tour::PointOf(one);
      std::vector<RaycastResult> hits;
      EventSystem::RaycastAll(point, hits);
      if (hits.empty() || EventSystem::HandlerOf<IPointerClickHandler>(hits[0].gameObject) != one) continue;
      Tell("aims at " + PathOf(one));
      return point;
    }
    return {};
  }

  static std::string PathOf(GameObject* object) {
    std::string path;
    for (Transform* at = object->transform(); at; at = at->Parent()) path = "/" + at->Name() + path;
    return path;
  }

  void Begin() {
    const Vec2 from = OneIn(4) ? Anywhere() : Control().value_or(Anywhere());
    const bool stays = !OneIn(4);
    const Vec2 to = stays ? from : OneIn(2) ? Anywhere() : from + (Anywhere() - Tour::Middle()) * 0.3f;
    int id = 0;
    while (std::ranges::count(fingers_, id, &Finger::id)) ++id;
    fingers_.push_back({id, from, to, stays ? AnyOf({1, 1, 1, 1, 2, 30}) : AnyOf({2, 5, 15, 40})});
    Input::SendTouch(id, TouchPhase::Began, from);
    Tell(Format("finger {0} goes from {1},{2} to {3},{4} in {5} frames", id, int(from.x), int(from.y), int(to.x), int(to.y),
                fingers_.back().frames));
    if (stays && OneIn(4))  // a double tap
      for (auto phase : {TouchPhase::Ended, TouchPhase::Began}) Input::SendTouch(id, phase, from);
  }

  void Move() {
    std::erase_if(fingers_, [&](Finger& finger) {
      if (finger.age == 0 && finger.frames > 0) return ++finger.age, false;
      const bool ends = finger.age++ >= finger.frames;
      const float way = ends ? 1 : float(finger.age) / float(finger.frames + 1);
      Input::SendTouch(finger.id, ends ? OneIn(20) ? TouchPhase::Canceled : TouchPhase::Ended : TouchPhase::Moved,
                       glm::mix(finger.from, finger.to, way));
      return ends;
    });
  }

  void Key() {
    switch (random_() % 4) {
      case 0:
        Tell("Escape");
        for (bool down : {true, false}) Input::SendKey(host::Key::Escape, down);
        break;
      case 1: Input::SendText(AnyOf<const char*>({"a", "12", "\b", "\n", "Ödön", "城堡", "قلعة", "<b>", "%s {0}", "👑"})); break;
      case 2: Input::SendScroll({0, AnyOf({-3.0f, -1.0f, 1.0f, 3.0f})}); break;
      case 3:
        const auto key = AnyOf({host::Key::Left, host::Key::Return, host::Key::Tab, host::Key::Space, host::Key::End});
        for (bool down : {true, false}) Input::SendKey(key, down);
        break;
    }
  }

  // What happens to a phone and its connection.
  void Disturb() {
    switch (random_() % 6) {
      case 0:
      case 1: {
        const Vec2 size = AnyOf<Vec2>({{1280, 720}, {1280, 720}, {720, 720}, {960, 540}, {405, 720}, {1200, 300}});
        Tell(Format("the window becomes {0} x {1}", int(size.x), int(size.y)));
        Screen::Resize(int(size.x), int(size.y));
        Screen::Orientation(size.x >= size.y ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait);
        break;
      }
      case 2:
      case 3: {
        const float away = AnyOf({0.1f, 3.0f, 40.0f, 700.0f});
        Tell(Format("the game is away for {0} seconds", away));
        Input::Reset(), fingers_.clear();
        InvokeEach(Application::FocusChanged(), false), InvokeEach(Application::PauseChanged(), true);
        tour_.Frame(away);
        InvokeEach(Application::PauseChanged(), false), InvokeEach(Application::FocusChanged(), true);
        break;
      }
      case 4: Tell("memory runs low"), InvokeEach(Application::LowMemory()); break;
      case 5:
        if (std::exchange(disturbed_, true)) break;
        if (OneIn(2)) {
          Tell("the servers stand");
          tour_.WhileServersStand([&] { Play(AnyOf({30, 100, 400})); });
        } else {
          Tell("the game server dies");
          tour_.WhileGameServerIsDead([&] { Play(AnyOf({30, 100, 400})); });
        }
        Tell("the servers are back");
        disturbed_ = false;
        break;
    }
  }

  static void Tell(const std::string& what) { std::printf("player: %.1f s, %s\n", double(Clock::RealTime()), what.c_str()); }

  Tour& tour_;
  std::mt19937 random_;
  std::vector<Finger> fingers_;
  int hurry_ = 3;
  bool disturbed_ = false;
};

// From wherever he is, as any player could.
void BackToTheMap(Tour& tour) {
  auto plays = [&] { return tour.Node(OnTheMap::kScreen, "Play") && !tour.Node(kSettings, "Box"); };
  for (int tries = 0; tries < 60 && !plays(); ++tries) {
    if (tour.Node(kServers, "Bottom/Enter") && tries % 3) tour.Tap(Tour::PointOf(tour.Node(kServers, "Bottom/Enter")));
    else if (tour.Node(kSettings, "Box") || !tour.Node(OnTheMap::kScreen, "Top")) tour.Press(Key::Escape);
    tour.Wait(1);
  }
  tour.Check(plays(), "the player gets back to the map");
}

void CheckTheMapPlays(Tour& tour) {
  OnTheMap map(tour);
  BackToTheMap(tour);
  tour.Picture("back");
  tour.Tap(map.kScreen, "Play/Home");
  tour.Wait(3);
  map.Settle();
  const Vec3 before = map.Camera().ViewPos();
  tour.Check(glm::distance(before, map.kHome) < 1, "the map goes home");
  tour.Drag(Tour::Middle(), Tour::Middle() + Vec2(200, 0));
  tour.Wait(1);
  tour.Check(glm::distance(map.Camera().ViewPos(), before) > 1, "a drag moves the map");
  tour.Picture("played");
}

void Play(Tour& tour) {
  const auto seed = unsigned(Setting("MISCHIEF_SEED", 1));
  Restless player(tour, seed);
  if (seed % 2) {  // the input module decides once whether it reads fingers or the mouse
    Device::Current().platform = Platform::Android;
    SlgGame::InputMod::Inst();
    Device::Current().platform = Platform::Desktop;
  }
  tour.ToServerList();
  // An update and the cloud without a server; and what the shop and its gifts tell in red.
  for (const char* words : {"[VMS] CheckUpdate", "[OSS]", "---->", "SDKGiftExchange"}) tour.Announce(words);
  try {
    for (int bout = 0; bout < Setting("MISCHIEF_BOUTS", 5); ++bout) {
      if (player.OneIn(2) && tour.Node(kServers, "Bottom/Enter")) tour.Tap(Tour::PointOf(tour.Node(kServers, "Bottom/Enter")));
      player.Play(600);
    }
    player.LetGo();
  } catch (const std::exception&) {
    if (!Application::QuitAsked()) throw;
    std::puts("player: quits, as a dialog offers it while there is no connection");
    std::_Exit(0);
  }
  AllowSeconds(0);
  tour.Resize(1280, 720);
  CheckTheMapPlays(tour);
}

[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"restless", "a player who never waits", Play}), true);

}  // namespace
