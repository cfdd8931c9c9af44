// A player who never waits for anything. Only fuzz/play plays this, by hand: on a busy machine a seed doesn't play the same way
// twice, so the log tells all that he did.
#include <sys/time.h>

#include <csignal>
#include <random>

#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/InputField.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/device/Screen.h"
#include "host/objects/Loop.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"
#include "puzzle/view/InitLinkGame.h"
#include "puzzle/view/TipPath.h"
#include "sample/tour/frame/OnTheMap.h"
#include "sample/tour/frame/Texts.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace host;
using sample::OnTheMap;
using sample::Tour;
using namespace Assets::AOTAssembly::Game::Link;

namespace {

constexpr char kServers[] = "UI-ServerList.prefab", kSettings[] = "UI-Settings.prefab", kMenu[] = "UI-Menu.prefab",
               kShowcase[] = "UI-Showcase.prefab";

// A value that isn't a number counts as 0, not as the default.
int Setting(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

// Ends the program, with its stack, once it has computed for so long without another call.
void AllowSeconds(int seconds) {
  // The virtual timer counts the time the process computes, so sleeping or waiting for a server
  // doesn't use it up. The abort comes while the endless code still runs, hence with its stack.
  std::signal(SIGVTALRM, [](int) { std::abort(); });
  // The interval stays zero, so the timer fires once. Each call replaces the time that was left,
  // and 0 seconds switch the timer off.
  const itimerval timer{.it_value = {.tv_sec = seconds}};
  setitimer(ITIMER_VIRTUAL, &timer, nullptr);
}

// Plays with up to three fingers, keys and disturbances, all drawn from one random source. Play
// runs frame by frame: Begin puts fingers down, Move leads them on and lifts them, and Tell logs
// it. LetGo has to follow before anybody else taps, or fingers would still be down. The tour is
// held by reference and must outlive the player.
class Restless : public Tracked {
 public:
  Restless(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {
    VlkGame::Facade::UI::OnOpenFrame += {this, [](const std::string& screen) { Tell("sees " + screen); }};
  }

  void Play(int frames) {
    // One new finger in so many frames on average. Disturb may call Play again from within, and
    // the hurry drawn there then holds for the rest of the outer call too.
    hurry_ = AnyOf({1, 3, 10, 40});
    while (frames-- > 0) {
      if (OneIn(hurry_) && fingers_.size() < 3) Begin();
      if (OneIn(Writes() ? 10 : 60)) Key();
      if (OneIn(300)) Disturb();
      Move();
      // Set anew before each frame, so the 60 seconds are for one frame and not for the whole
      // bout.
      AllowSeconds(60);
      tour_.paintsEveryFrame = OneIn(100);
      SlgGame::Facade::ZDebug::HideDebugUI();  // developers' tools, which may hide all screens for good
      // About one frame in a hundred lasts 1.5 seconds, and a fifth of the others 0.1, as on a
      // phone that stutters.
      tour_.Frame(OneIn(100) ? 1.5f : OneIn(5) ? 0.1f : Tour::NextFrame());
      if (OneIn(30)) Read();
      // Control sets the watch when it aims. After 30 frames the screens are compared with what
      // they showed before the tap, which finds buttons that do nothing.
      if (watched_ && --watched_->left == 0) {
        Tell((Appearance() == watched_->before ? "nothing comes of " : "something comes of ") + watched_->path);
        watched_.reset();
      }
    }
    tour_.paintsEveryFrame = false;
  }

  void LetGo() {
    // With no frames left a finger counts as ended at its next Move, even one put down just
    // before. The frame after that lets the game see the touches end.
    for (Finger& finger : fingers_) finger.frames = 0;
    Move();
    tour_.Frame();
  }

  // He leaves most of a long menu unseen, left to himself.
  void OpenShowcase() {
    GameObject* list = tour_.Node(kMenu, "Box/List");
    if (!list) return;
    const auto buttons = list->GetComponentsInChildren<Button>(false);
    GameObject* one = buttons[random_() % buttons.size()]->gameObject();
    Tell("opens " + NameOf(one));
    tour_.Tap(Tour::PointOf(one));
    tour_.Wait(1);
  }

  bool OneIn(int count) { return random_() % unsigned(count) == 0; }
  template <class T>
  T AnyOf(std::initializer_list<T> list) {
    // A value that stands several times in the list comes up more often: of {1, 1, 1, 1, 2, 30} a
    // 1 comes four times in six. The list must not be empty.
    return list.begin()[random_() % list.size()];
  }

 private:
  // The way has at least one point, as Move subtracts one from its size. With 2 frames, a finger
  // is put down in the first frame, moves in the second and is lifted in the third.
  struct Finger {
    int id;
    std::vector<Vec2> way;
    int frames, age = 0;
  };

  Vec2 Anywhere() {
    return Vec2(Screen::Width(), Screen::Height()) * Vec2(float(random_() % 1000), float(random_() % 1000)) / 1000.0f;
  }

  // The middle of something that a tap reaches. Every other time it is what he has tried least.
  std::optional<Vec2> Control() {
    std::vector<std::pair<int, GameObject*>> all;
    for (Canvas* canvas : Canvas::Sorted())
      for (Component* one : canvas->gameObject()->GetComponentsInChildren<Component>(false))
        if (one->ActiveAndEnabled() && dynamic_cast<IPointerClickHandler*>(one) && one->transform()->rectTransform() &&
            one->transform()->rectTransform()->Canvas())
          all.emplace_back(TimesTried(one->gameObject()), one->gameObject());
    // Shuffled first, because the stable sort keeps the order of equals: among controls tried
    // equally often, chance decides.
    std::ranges::shuffle(all, random_);
    if (OneIn(2)) std::ranges::stable_sort(all, {}, &std::pair<int, GameObject*>::first);
    // Casting a ray for each control is work, so 20 candidates at most are tested; if none of them
    // can be reached, the caller gets nothing.
    all.resize(std::min<size_t>(all.size(), 20));
    for (auto [times, one] : all) {
      // Counted before the ray is cast, so a control that lies covered also moves back in the
      // order and doesn't take up the first places each time. Without a text, path and name are
      // the same key, which then grows by two.
      ++tried_[PathOf(one)];
      ++tried_[NameOf(one)];
      const Vec2 point = Tour::PointOf(one);
      std::vector<RaycastResult> hits;
      EventSystem::RaycastAll(point, hits);
      // The topmost thing hit must hand its click to this very control; otherwise something else
      // lies above it or takes the tap.
      if (hits.empty() || EventSystem::HandlerOf<IPointerClickHandler>(hits[0].gameObject) != one) continue;
      Tell("aims at " + NameOf(one));
      // One control is watched at a time. The appearance is taken here, before Begin sends the
      // touch.
      if (!watched_) watched_ = {PathOf(one), Appearance(), 30};
      return point;
    }
    return {};
  }

  static std::string PathOf(GameObject* object) {
    std::string path;
    for (Transform* at = object->transform(); at; at = at->Parent()) path = "/" + at->Name() + path;
    return path;
  }
  // What it says tells the items of a list apart.
  static std::string NameOf(GameObject* object) {
    auto* text = object->GetComponentInChildren<TextGraphic>();
    return PathOf(object) + (text ? " \"" + text->text() + "\"" : "");
  }
  // A long list counts for little.
  int TimesTried(GameObject* object) { return tried_[PathOf(object)] / 8 + tried_[NameOf(object)]; }

  // Of the things on the map he takes the rare ones as often as the others.
  std::optional<Vec2> ThingOnTheMap() {
    if (!tour_.Node(OnTheMap::kScreen, "Play")) return {};
    std::map<SlgGame::eMapObjType, std::vector<Vec2>> seen;
    const auto& all = SlgGame::MapObjMgrMod::Inst().AllMapObjs();
    for (int slot = 0; slot < all.IndexedListCount(); ++slot) {
      // The list has empty slots, and things that are not loaded have nothing to tap.
      if (!all[slot] || !all[slot]->IsLoadedAndVisible()) continue;
      const Vec2 point = Tour::PointOf(all[slot]->Position());
      // A point that clamping leaves as it was lies on the screen, since twice the middle is the
      // upper right corner.
      if (point == glm::clamp(point, Vec2(0), 2.0f * Tour::Middle())) seen[all[slot]->ObjType()].push_back(point);
    }
    if (seen.empty()) return {};
    // First a type is drawn, then one of its things. With forty things of one type and a single
    // one of another in view, each type still gets half of the taps.
    const auto& [type, points] = *std::next(seen.begin(), long(random_() % seen.size()));
    Tell(Format("aims at a thing of type {0}", int(type)));
    return points[random_() % points.size()];
  }

  // Over chips of one colour, while the puzzle waits for that.
  static std::vector<Vec2> Chain() {
    std::vector<Vec2> way;
    auto* game = InitLinkGame::GetInstance();
    // An empty way tells Begin to do something else. The level can be asked for its state once
    // both the game and the level exist.
    if (!game || !game->ServerLevel() || !game->ServerLevel()->FsmControl->IsWaitState()) return way;
    for (Position pos : FindTipPath(*game->ServerLevel()->ChessBoard()))
      if (auto* chip = game->displayLevel->GetChip(pos); chip && chip->Object()) way.push_back(Tour::PointOf(chip->Object()));
    return way;
  }

  Vec2 Something() {
    // Each source may come back empty, and then the next one is asked; a random point is the last
    // resort, so there is a result in any case.
    std::optional<Vec2> point;
    if (OneIn(3)) point = ThingOnTheMap();
    if (!point && !OneIn(5)) point = Control();
    return point.value_or(Anywhere());
  }

  void Begin() {
    // The lowest number that no finger on the screen has, so that two touches don't share an id.
    int id = 0;
    while (std::ranges::count(fingers_, id, &Finger::id)) ++id;
    std::vector<Vec2> way;
    if (OneIn(3)) way = Chain();
    // Three frames for each chip: a chain of 5 takes 15. Without a chain this is 0 and is set
    // below.
    int frames = int(way.size()) * 3;
    const bool stays = way.empty() && !OneIn(4);
    if (way.empty()) {
      way = {Something()};
      // Half of the strokes lead to some other target; the rest are short, at most 15 % of the
      // screen's width and height from where they begin.
      if (!stays) way.push_back(OneIn(2) ? Something() : way[0] + (Anywhere() - Tour::Middle()) * 0.3f);
      frames = stays ? AnyOf({1, 1, 1, 1, 2, 30}) : AnyOf({2, 5, 15, 40});
    }
    Tell(Format("finger {0} goes from {1},{2} to {3},{4} in {5} frames", id, int(way[0].x), int(way[0].y), int(way.back().x),
                int(way.back().y), frames));
    Input::SendTouch(id, TouchPhase::Began, way[0]);
    // The first touch ends and a second begins in the same frame under the same id. It ends on a
    // beginning, so the finger stored below is still down and Move can lift it.
    if (stays && OneIn(4))  // a double tap
      for (auto phase : {TouchPhase::Ended, TouchPhase::Began}) Input::SendTouch(id, phase, way[0]);
    fingers_.push_back({id, std::move(way), frames});
  }

  void Move() {
    std::erase_if(fingers_, [&](Finger& finger) {
      // Begin has already sent this frame's touch, so the first Move just counts. A finger that
      // LetGo has set to 0 frames passes by and ends at once.
      if (finger.age == 0 && finger.frames > 0) {
        ++finger.age;
        return false;
      }
      const bool ends = finger.age++ >= finger.frames;
      const float gone = ends ? 1 : float(finger.age) / float(finger.frames + 1);
      // The position on the way in points: with 3 points and 9 frames, age 5 gives 5/10 of 2,
      // which is 1.0, exactly the second point. At the end it is 2.0, and the minimum below keeps
      // the next index within the way.
      const float at = gone * float(finger.way.size() - 1);
      const size_t from = size_t(at), to = std::min(from + 1, finger.way.size() - 1);
      // One touch in twenty is cancelled instead of lifted, as when the system takes it over.
      Input::SendTouch(finger.id, ends ? OneIn(20) ? TouchPhase::Canceled : TouchPhase::Ended : TouchPhase::Moved,
                       glm::mix(finger.way[from], finger.way[to], at - float(from)));
      return ends;
    });
  }

  // What the screens show, but for their numbers.
  static size_t Appearance() {
    // The addresses of the graphics go into the sum, so the result can be compared within one run
    // but not between runs. The order counts too.
    size_t all = 0;
    for (Canvas* canvas : Canvas::Sorted())
      if (!sample::IsHidden(*canvas))
        for (auto* one : canvas->gameObject()->GetComponentsInChildren<Graphic>(false))
          if (one->ActiveAndEnabled()) all = all * 31 + size_t(one);
    sample::ForEachText([&](TextGraphic& text) {
      std::string words = text.text();
      // Without this a countdown or a growing stock would look like the answer to a tap.
      std::erase_if(words, [](char c) { return c >= '0' && c <= '9'; });
      all = all * 31 + std::hash<std::string>()(words);
    });
    return all;
  }

  void Read() {
    // Each fault is told once, however often it is seen again.
    for (const std::string& fault : sample::TextFaults())
      if (noticed_.insert(fault).second) Tell("notices " + fault);
  }

  static bool Writes() {
    // While an input field is selected, Play presses keys about six times as often.
    GameObject* selected = EventSystem::Current() ? EventSystem::Current()->CurrentSelected() : nullptr;
    return selected && selected->GetComponent<InputField>();
  }

  void Key() {
    switch (random_() % 4) {
      case 0:
        Tell("Escape");
        for (bool down : {true, false}) Input::SendKey(host::Key::Escape, down);
        break;
      case 1:
        // Among them are a backspace, line breaks, accents, Chinese, Arabic that runs from right
        // to left, markup, placeholders of format strings and an emoji: what a text field or a
        // chat may stumble over.
        Input::SendText(
            AnyOf<const char*>({"a", "12", "\b", "\n", "Ödön", "城堡", "قلعة", "<b>", "%s {1}", "👑", "Who rides with me?\n"}));
        Input::SendComposing(AnyOf<const char*>({"", "", "ni hao", "녕"}));
        break;
      case 2: Input::SendScroll({0, AnyOf({-3.0f, -1.0f, 1.0f, 3.0f})}); break;
      case 3:
        const auto key = AnyOf({host::Key::Left, host::Key::Return, host::Key::Tab, host::Key::Space, host::Key::End});
        for (bool down : {true, false}) Input::SendKey(key, down);
        break;
    }
  }

  // What happens to a phone and its connection.
  void Disturb() {
    // Windows, absences and battles come twice in eight each, low memory and lost servers once.
    switch (random_() % 8) {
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
        // The fingers are dropped together with the input, or Move would go on with touches from
        // before the absence.
        Input::Reset();
        fingers_.clear();
        tour_.PutAway(away);
        break;
      }
      case 4:
      case 5:
        if (!tour_.Node(OnTheMap::kScreen, "Play")) break;
        Tell("a battle begins nearby");
        OnTheMap(tour_).Cue(AnyOf({"battle.own", "march.attack", "march.hunt", "castle.raid"}));
        break;
      case 6:
        Tell("memory runs low");
        InvokeEach(Application::LowMemory());
        break;
      case 7:
        // The Play below may come to Disturb again. The flag keeps a second outage from starting
        // inside the first, and leaving here doesn't clear it, as it belongs to the outer call.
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

  // Used by reference and not owned.
  Tour& tour_;
  std::mt19937 random_;
  std::vector<Finger> fingers_;
  std::map<std::string, int> tried_;
  std::set<std::string> noticed_;
  struct Watch {
    std::string path;
    size_t before;
    int left;
  };
  std::optional<Watch> watched_;
  int hurry_ = 3;
  bool disturbed_ = false;
};

// From wherever he is, as any player could.
void BackToTheMap(Tour& tour) {
  // Disturb may have left a narrow or flat window, and the checks that follow count on this size.
  tour.Resize(1280, 720);
  auto plays = [&] { return tour.Node(OnTheMap::kScreen, "Play") && !tour.Node(kSettings, "Box"); };
  for (int tries = 0; tries < 60 && !plays(); ++tries) {
    // Two tries in three tap Enter. The others press Escape instead, which can close something
    // that lies over the button. While the map is loading and no settings are open, nothing is
    // pressed. At one second a try he has about a minute.
    if (tour.Node(kServers, "Bottom/Enter") && tries % 3) tour.Tap(Tour::PointOf(tour.Node(kServers, "Bottom/Enter")));
    else if (tour.Node(kSettings, "Box") || !tour.Node(OnTheMap::kScreen, "Loading")) tour.Press(Key::Escape);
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
  const Vec2 beside = Tour::Middle() - Vec2(300, 0);  // a castle that is selected would send a march
  // From 300 to 100 pixels left of the middle, so the finger doesn't touch the castle there.
  tour.Drag(beside, beside + Vec2(200, 0));
  tour.Wait(1);
  tour.Check(glm::distance(map.Camera().ViewPos(), before) > 1, "a drag moves the map");
  tour.Picture("played");
}

// By those buttons that show.
void GoTo(Tour& tour, std::initializer_list<std::pair<const char*, const char*>> buttons) {
  // Each button is looked up when its turn comes, as the tap before may have opened its screen.
  // One that is missing is passed over, so the order of the list is the order of the way.
  for (auto [screen, button] : buttons)
    if (GameObject* node = tour.Node(screen, button)) {
      tour.Tap(Tour::PointOf(node));
      tour.Wait(1);
    }
}

void Play(Tour& tour) {
  const auto seed = unsigned(Setting("MISCHIEF_SEED", 1));
  Restless player(tour, seed);
  tour.ToServerList();
  // An update and the cloud without a server, and one that dies; and what the shop and its gifts tell in red.
  for (const char* words : {"[VMS] CheckUpdate", "[OSS]", "connection lost", "---->", "SDKGiftExchange"}) tour.Announce(words);
  try {
    for (int bout = 0; bout < Setting("MISCHIEF_BOUTS", 5); ++bout) {
      // Half of the bouts begin with Enter, a quarter in the show-case, and the rest wherever the
      // last one ended.
      if (player.OneIn(2)) {
        GoTo(tour, {{kServers, "Bottom/Enter"}});
      } else if (player.OneIn(2)) {
        GoTo(tour, {{kShowcase, "Back"}, {OnTheMap::kScreen, "Top/Back"}, {kServers, "Menu"}});
        player.OpenShowcase();
      }
      player.Play(600);
      player.LetGo();
      if (player.OneIn(3)) BackToTheMap(tour);
    }
  } catch (const std::exception&) {
    // A quit that was asked for reaches this place as an exception. Any other exception is a real
    // failure and goes on.
    if (!Application::QuitAsked()) throw;
    std::puts("player: quits, as a dialog offers it while there is no connection");
    // Leaves at once, with success and without destructors, so the check of the map below is left
    // out.
    std::_Exit(0);
  }
  // The check doesn't set the timer anew with each frame, so the last limit must not run on into
  // it.
  AllowSeconds(0);
  CheckTheMapPlays(tour);
}

// Runs before main. The comma makes the value true after the stop has been added; without the
// variable the right side isn't evaluated, and the stop isn't listed.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"restless", "a player who never waits", Play}), true);

}  // namespace
