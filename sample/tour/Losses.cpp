// A player whose connection breaks wherever he is: the game server stalls, dies for a moment or for long, closes at once, or another one
// answers in its place; or he is away himself, for seconds or a night. In every frame one dialog must say so, or none; nothing may stop
// or jump; and all that he was at must still be there when it is over. It leaves a picture of each moment that counts. Only fuzz/play
// plays this, by hand.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <random>

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/InputField.h"
#include "host/objects/Loop.h"
#include "localization/LocalizationMod.h"
#include "net/NetMod.h"
#include "resources/GameConfig.h"
#include "sample/tour/frame/OnTheMap.h"
#include "sample/tour/frame/Texts.h"
#include "ui/framework/Frame.h"
#include "ui/framework/facade/UI.h"

using namespace SlgGame;
using host::Clock;
using host::Format;
using host::TouchPhase;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;
using VlkGame::Facade::UI;

namespace {

constexpr char kWaiting[] = "UI-Connecting.prefab", kServers[] = "UI-ServerList.prefab", kSettings[] = "UI-Settings.prefab",
               kShowcase[] = "UI-Showcase.prefab", kChat[] = "UI-Chat.prefab", kBattle[] = "UI-Battle.prefab";

bool Connected() { return VlkGame::NetMod::S_bConnected(); }

// Stands in the dead server's place: accepts, says the first word, and closes, or lets everybody wait.
class Doorkeeper {
 public:
  // With opens, guests are let in and sent off by TurnAway. Without it nobody is accepted, so that
  // a client's attempt to connect hangs instead of failing.
  explicit Doorkeeper(bool opens) {
    const std::string& address = GameConfig::TempURL;
    // What follows the last colon is the port, so "host:7001" gives 7001; the host is left aside,
    // as the door stands on this machine.
    const sockaddr_in place{.sin_family = AF_INET,
                            .sin_port = htons(uint16_t(std::stoi(address.substr(address.rfind(':') + 1)))),
                            .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int on = 1;
    // Connections of the dead server may linger in the system, and without this they could keep
    // the port from being bound.
    setsockopt(door_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(door_, reinterpret_cast<const sockaddr*>(&place), sizeof place) || listen(door_, opens ? 8 : 0))
      throw std::runtime_error("the dead server's port is taken");
    // With a backlog of 0 the door's own two connections fill the queue, and the system leaves
    // later ones without an answer. They don't block, or the constructor itself would wait here.
    for (int& one : queue_)
      if (!opens)
        connect(one = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), reinterpret_cast<const sockaddr*>(&place),
                sizeof place);
    opens_ = opens;
  }
  ~Doorkeeper() {
    for (int one : {door_, queue_[0], queue_[1]})
      if (one >= 0) close(one);
  }
  // Pass calls this after a frame. The door doesn't block, so the loop ends as soon as nobody
  // waits. The length is given because the bytes begin with zero, and MSG_NOSIGNAL keeps a guest
  // who has already gone from ending the process.
  void TurnAway() const {
    for (int guest; opens_ && (guest = accept4(door_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0; close(guest))
      send(guest, "\0\0\0\7Key", 7, MSG_NOSIGNAL);
  }

 private:
  const int door_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  int queue_[2] = {-1, -1};
  bool opens_ = false;
};

// Takes up a pastime, breaks the connection in the midst of it and, once it is back, compares the
// open screens and finishes the pastime. The dialog and the marches are watched just in the frames
// that Pass runs. The seed fixes the sequence of random numbers from which all choices are drawn.
class Unlucky {
 public:
  Unlucky(Tour& tour, unsigned seed) : tour_(tour), random_(seed) {}

  void Play(int losses) {
    tour_.Announce("connection lost");
    map_.Enter();
    while (losses-- > 0) Lose();
    tour_.Check(faults_ == 0, "he has nothing to complain of");
  }

 private:
  struct Pastime {
    const char* name;
    std::function<void()> begin, end;
  };

  int Below(int end) { return int(random_() % unsigned(end)); }
  bool OneIn(int count) { return Below(count) == 0; }

  // Counts and goes on, so that one run can gather several faults; Play judges the sum at the end.
  void Complain(const std::string& what) {
    std::printf("losses: at %d, %s\n", Clock::FrameCount(), what.c_str());
    tour_.Picture(Format("fault-{0}", ++faults_));
  }

  // Thirty frames make a second, and a fraction of a frame is cut off: 0.5 gives 15 frames.
  void Pass(float seconds) {
    for (int frames = int(seconds * 30); frames > 0; --frames) {
      const auto begin = std::chrono::steady_clock::now();
      tour_.Frame();
      if (doorkeeper_) doorkeeper_->TurnAway();
      if (std::chrono::steady_clock::now() - begin > std::chrono::seconds(4)) Complain("a frame takes more than 4 seconds");
      WatchDialog();
      WatchMarches();
    }
  }

  void WatchDialog() {
    if (std::exchange(connected_, Connected()) != Connected()) since_ = Clock::RealTime();
    const double seconds = Clock::RealTime() - since_;
    const bool shows = tour_.Node(kWaiting, "Box"), wants = tour_.Node(map_.kScreen, "Play");
    const char* wrong = nullptr;
    // Between 1.4 and 2.5 seconds after a loss both are right, dialog or none: at 2 seconds
    // neither is a fault. Once the connection is back, the dialog has 1.5 seconds to go.
    if (wants && !connected_ && seconds > 2.5f && !shows) wrong = "no dialog tells of the loss";
    if (!connected_ && seconds < 1.4f && shows) wrong = "a dialog tells of a moment";
    if (connected_ && seconds > 1.5f && shows) wrong = "the dialog stays though all is well";
    // Ends as the last canvas in sorted order that is not hidden and draws something; while the
    // dialog shows, it must be the dialog's own.
    const host::Canvas* top = nullptr;
    auto draws = [](const host::Graphic* graphic) { return !graphic->Mesh().vertices.empty(); };  // others only take touches
    for (const host::Canvas* canvas : host::Canvas::Sorted())
      if (!sample::IsHidden(*canvas) &&
          std::ranges::any_of(canvas->gameObject()->GetComponentsInChildren<host::Graphic>(false), draws))
        top = canvas;
    if (shows && top->gameObject() != UI::GetFrame(kWaiting)->gameObject()) wrong = "something lies over the dialog";
    // Complains when the fault changes, not in every frame it lasts. A frame without one clears
    // it, so the same fault can be told again later.
    if (std::exchange(wrong_, wrong) != wrong && wrong) Complain(wrong);
  }

  void WatchMarches() {
    if (!isCaughtUp_) return marches_.clear();  // late news, or another server's
    for (const MapObjBase* march : map_.InView(eMapObjType::March)) {
      // A march seen for the first time is entered with its present place and not compared. For a
      // known one the exchange yields the old entry and stores the new.
      auto [last, isNew] = marches_.try_emplace(march->id, march->Position(), Clock::RealTime());
      const auto [place, time] = std::exchange(last->second, {march->Position(), Clock::RealTime()});
      constexpr float kFastest = 8;  // a second
      // Allows 2 of slack plus 8 for a second gone by, so up to 6 after half a second. A march
      // that was out of view for longer may have come farther.
      if (!isNew && glm::distance(place, march->Position()) > 2 + (Clock::RealTime() - time) * kFastest)
        Complain(Format("march {0} jumps from {1:F1},{2:F1} to {3:F1},{4:F1} in {5:F2} s", march->id, place.x, place.z,
                        march->Position().x, march->Position().z, Clock::RealTime() - time));
    }
  }

  // But for a battle's page, which may close: the battle may be over.
  static std::set<std::string> Screens() {
    std::set<std::string> open;
    for (const VlkGame::Frame* frame : UI::GetFrames())
      if (UI::IsVisible(frame->ResName)) open.insert(frame->ResName);
    // The dialog comes and goes with the connection and is judged by WatchDialog, so it must not
    // count as a difference here.
    for (const char* name : {kWaiting, kBattle, "UI-Backblack.prefab"}) open.erase(name);
    return open;
  }

  // Of each pastime, begin runs before the loss and end after it. The functions outlive this call,
  // so they copy the locals they need rather than refer to them.
  std::vector<Pastime> Pastimes() {
    const Vec2 middle = Tour::Middle();
    auto look = [this](const Vec3& aside, float distance) {
      map_.Camera().ResetPos(map_.kHome + aside, distance);
      map_.Settle();
    };
    auto tap = [this](const char* screen, const char* path, float seconds) {
      return [=, this] {
        tour_.Tap(screen, path);
        Pass(seconds);
      };
    };
    auto leave = [this] {
      tour_.Tap(kShowcase, "Back");
      tour_.Until("he is back", [&] { return tour_.Node(map_.kScreen, "Play"); });
    };
    return {
        {"looks", [] {}, [] {}},
        {"flies",
         [=, this] {
           map_.See("Mountains");
           Pass(0.3f);
         },
         [] {}},
        {"orbits",
         [=, this] {
           map_.See("Orbit");
           Pass(1);
         },
         [this] { Pass(5); }},
        {"drags",
         [=, this] {
           tour_.Finger(TouchPhase::Began, middle);
           tour_.Finger(TouchPhase::Moved, middle + Vec2(60, 20));
         },
         [=, this] { tour_.Finger(TouchPhase::Ended, middle + Vec2(90, 20)); }},
        {"aims",
         [=, this] {
           look({}, 40);
           tour_.Tap(Tour::PointOf(map_.kHome));
           Pass(0.5f);
           tour_.Finger(TouchPhase::Began, Tour::PointOf(map_.kHome));
           // Nine steps of (20, 6) bring the finger to (180, 54) from the castle, where it stays
           // down until end lifts it after the loss.
           for (int i = 1; i < 10; ++i) tour_.Finger(TouchPhase::Moved, Tour::PointOf(map_.kHome) + Vec2(20, 6) * float(i));
         },
         [this] { tour_.Finger(TouchPhase::Ended, Tour::PointOf(map_.kHome) + Vec2(180, 54)); }},
        {"marches",
         [=, this] {
           look({}, 40);
           map_.Cue("march.attack");
           Pass(2);
         },
         [] {}},
        {"fights",
         [=, this] {
           look({26, 0, -24}, 32);
           map_.Cue("battle.own");
           Pass(20);
         },
         [] {}},
        {"watches",
         [=, this] {
           map_.Cue("battle.own");
           tour_.TapText("Watch the battle");
           Pass(4);
         },
         [this] {
           if (tour_.Node(kBattle, "Page")) tour_.Tap(kBattle, "Page/Leave");
         }},
        {"builds", tap(map_.kScreen, "Play/Town", 3), tap(map_.kScreen, "Play/Home", 3)},
        {"searches", tap(map_.kScreen, "Play/Move", 0.5f), tap(map_.kScreen, "Play/Move", 0.5f)},
        {"chooses", tap(map_.kScreen, "Play/Sights", 0.5f), tap(map_.kScreen, "Play/Sights", 0.5f)},
        {"trains", tap(map_.kScreen, "Play/Trial", 3), tap(map_.kScreen, "Play/Home", 3)},
        {"sets", tap(map_.kScreen, "Top/Settings", 0.5f), tap(kSettings, "Box/Close", 0.5f)},
        {"puzzles", tap(map_.kScreen, "Play/Puzzle", 4), leave},
        {"chats",
         [this] {
           tour_.Tap(map_.kScreen, "Play/Chat");
           tour_.UntilShown("Online");
           tour_.Tap(kChat, "Talk/Input");
           // The rest is typed after the loss without a new tap, so both the text and the focus
           // have to survive.
           tour_.Type("Half a sen");
         },
         [=, this] {
           tour_.Type("tence");
           const auto* input = tour_.Node(kChat, "Talk/Input")->GetComponentInChildren<host::InputField>();
           if (!input->text().ends_with("Half a sentence")) Complain("what he has written is " + input->text());
           leave();
         }},
        {"enters",
         [this] {
           tour_.Tap(map_.kScreen, "Top/Back");
           tour_.ToServerList();
           tour_.Tap(kServers, "Bottom/Enter");
           for (int frames = Below(12); frames > 0; --frames) tour_.Frame();
         },
         [this] { map_.UntilItStands(); }},
    };
  }

  void Lose() {
    const auto pastimes = Pastimes();
    const Pastime& pastime = pastimes[size_t(Below(int(pastimes.size())))];
    // 0 drops the link; 1 to 3 stall the servers for 4, 16 or 45 seconds; 4 to 7 kill the game
    // server for 1, 6, 16 or 60; 8 and 9 also put the doorkeeper in its place, for 12 or 20; 10 to
    // 12 send the player away.
    const int kind = Below(13);
    const std::string name = Format("{0:D2}-{1}-{2}", ++count_, pastime.name, kind);
    std::printf("losses: at %d, %s\n", Clock::FrameCount(), name.c_str());
    auto picture = [&](const char* moment) { tour_.Picture(name + "-" + moment); };
    pastime.begin();
    // Taken after begin, so that a screen the pastime has opened counts among those that must
    // still be open later.
    const auto screens = Screens();

    auto meanwhile = [&](float seconds) {
      Pass(1);
      picture("1-moment");
      // The rest takes 2 and then seconds - 3, so 16 is made up of 1, 2 and 13. Being put away
      // comes on top.
      if (seconds == 1) return;
      if (OneIn(4)) LocalizationMod::Inst().SetLang(OneIn(2) ? GameLanguage::ChineseSimplified : GameLanguage::Arabic, false);
      if (OneIn(5)) {
        tour_.PutAway(float(Below(30)));
        Pass(0.3f);
      }
      Pass(2);
      picture("2-lost");
      // His way back to the list is a button of the dialog, so it must show. A restart is possible
      // just with the game server dead, not while the servers stall.
      if (tour_.Node(kWaiting, "Box") && OneIn(4)) return GiveUp(kind >= 4);
      Pass(seconds - 3);
      picture("3-still");
    };
    if (kind >= 10) GoAway(kind);
    else if (kind == 0) map_.Cue("link.drop");
    else if (kind < 4) tour_.WhileServersStand([&] { meanwhile(std::array{4, 16, 45}[size_t(kind - 1)]); });
    else
      tour_.WhileGameServerIsDead([&] {
        if (kind >= 8) doorkeeper_.emplace(kind == 8);
        meanwhile(std::array{1, 6, 16, 60, 12, 20}[size_t(kind - 4)]);
        // Closes the door before the outage ends, so that the port is free for the game server
        // again.
        doorkeeper_.reset();
      });
    isCaughtUp_ = kind == 0;
    // After giving up, the world is entered anew, and neither the comparison of screens nor the
    // pastime's end is carried out: what they rely on is gone.
    if (std::exchange(gaveUp_, false)) {
      LocalizationMod::Inst().SetLang(GameLanguage::English, false);
      map_.Enter();
      picture("4-again");
      connected_ = true;
      return;
    }
    for (int seconds = 40; !Connected() && seconds > 0; --seconds) {
      if (kind == 9) usleep(400'000);  // the system calls again in real seconds
      Pass(1);
    }
    if (!Connected()) Complain("the connection doesn't come back");
    for (const char* moment : {"4-back", "5-back", "6-back"}) {
      picture(moment);
      Pass(0.2f);
    }
    Pass(2);
    picture("7-well");
    // Has to come before end, which may close what begin has opened.
    if (Screens() != screens && pastime.name != std::string_view("enters")) Complain("other screens are open than before");

    pastime.end();
    LocalizationMod::Inst().SetLang(GameLanguage::English, false);
    Pass(2);
    map_.Camera().ResetPos(map_.kHome, 40);
    map_.Settle();
    picture("8-home");
    isCaughtUp_ = true;
  }

  // He goes to the other worlds, or begins anew.
  void GiveUp(bool mayRestart) {
    gaveUp_ = true;
    if (mayRestart && OneIn(2)) return tour_.Restart();
    tour_.Finger(TouchPhase::Canceled, Tour::Middle());  // he may still have held something
    tour_.Tap(kWaiting, "Box/Back");
    tour_.ToServerList();
    Pass(2);
  }

  // For minutes or a night; much happens to him meanwhile.
  void GoAway(int kind) {
    constexpr const char* kEvents[] = {"castle.move",  "castle.burn",  "castle.smoke",  "castle.levelUp",
                                       "castle.skin",  "castle.anew",  "alliance.quit", "alliance.join",
                                       "city.capture", "city.siege",   "castle.raid",   "battle.own",
                                       "march.attack", "march.gather", "march.rally",   "castle.shield"};
    for (int i = 0; i < 3; ++i) map_.Cue(kEvents[Below(int(std::size(kEvents)))]);
    const float seconds = std::array{20, 200, 2000, 30'000}[size_t(Below(4))];
    if (kind == 10) {
      tour_.PutAway(seconds);
    } else if (kind == 11) {
      tour_.Frame(seconds);  // the lid was closed
    } else {
      map_.Cue("link.drop");
      tour_.PutAway(seconds);
    }
    // Starts the dialog's time limits afresh, or 2000 seconds away could count as 2000 seconds
    // without a dialog.
    connected_ = Connected();
    since_ = Clock::RealTime();
  }

  Tour& tour_;
  // Built from tour_, so it must stay declared after it.
  OnTheMap map_{tour_};
  std::mt19937 random_;
  std::optional<Doorkeeper> doorkeeper_;
  std::map<int64_t, std::pair<Vec3, double>> marches_;  // where and when they were last seen
  const char* wrong_ = nullptr;
  int count_ = 0, faults_ = 0;
  bool connected_ = true, gaveUp_ = false, isCaughtUp_ = true;
  double since_ = 0;
};

// The variable is set whenever this runs, as the stop is listed only with it; a text that is no
// number gives seed 0.
void Play(Tour& tour) { Unlucky(tour, unsigned(std::atoi(std::getenv("MISCHIEF_SEED")))).Play(10); }

// Worked out while the program starts: without the variable the right side is skipped and the stop
// isn't listed.
[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"losses", "a connection that breaks", Play}), true);

}  // namespace
