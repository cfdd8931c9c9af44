/*
 * Plays the game frame by frame as a person would, and throws as soon as something doesn't hold.
 * Frame is the heart: it moves the clock, lets the servers and other threads catch up, runs the
 * window's frame and then checks the log. Waits, gestures and screen changes are built on it. Hear
 * collects errors under a lock, and CheckLog throws the first of them from the tour's own thread.
 * FollowStart takes a census at each start of the game, which End compares to find what a restart
 * leaks.
 */
#include "sample/tour/frame/Tour.h"

#include "app/GameMain.h"
#include "engine/core/ModuleMgr.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/Gpu.h"
#include "host/draw/Graphics.h"
#include "host/objects/GameObject.h"
#include "host/objects/LivingObjects.h"
#include "host/objects/Loop.h"
#include "host/window/Window.h"
#include "resources/GameConfig.h"
#include "sample/tour/frame/Heap.h"
#include "sample/tour/frame/Texts.h"
#include "ui/framework/Frame.h"
#include "ui/framework/facade/UI.h"

using namespace host;

namespace sample {
namespace {

constexpr char kServerList[] = "UI-ServerList.prefab";

GameObject* ForemostText(const std::function<bool(const std::string&)>& fits) {
  GameObject* found = nullptr;
  ForEachText([&](TextGraphic& text) {
    if (fits(WordsOf(text))) found = text.gameObject();
  });
  // The last match wins, being drawn over the others.
  return found;
}

bool ListsWorlds(const Tour& tour) {
  return tour.Node(kServerList, "List") && GameObject::Find("/Castle") && !GameObject::Find("UI-Launch");
}

// None for the open map.
Ref<GameObject> ClickedAt(Vec2 point) {
  std::vector<RaycastResult> hits;
  EventSystem::RaycastAll(point, hits);
  return hits.empty() ? nullptr : EventSystem::HandlerOf<IPointerClickHandler>(hits[0].gameObject.get());
}

// Rounded, and at least one: at 30 frames a second, 0.2 s are 6 frames and 0.01 s is 1.
int Frames(float seconds) { return std::max(int(std::lround(seconds / Tour::FrameSeconds)), 1); }

}  // namespace

static const std::string frameRate = std::getenv("FRAME_RATE") ? std::getenv("FRAME_RATE") : "30";
// Must stay below frameRate, as statics of one file are set up in order. "uneven" counts as 30,
// because its table holds 30 frames that add up to 1000 ms.
const float Tour::FrameSeconds = 1 / (frameRate == "uneven" ? 30 : std::stof(frameRate));

float Tour::NextFrame() {
  // A second of them: each takes another time, and once the game stands still.
  static constexpr int kMilliseconds[] = {4,  50, 8,  33, 16, 17, 33, 4, 50, 8, 20, 33, 16, 4,  300,
                                          50, 8,  33, 17, 33, 16, 40, 8, 50, 4, 33, 16, 30, 33, 33};
  static size_t next = 0;
  return frameRate == "uneven" ? float(kMilliseconds[next++ % std::size(kMilliseconds)]) / 1000 : FrameSeconds;
}

std::vector<Stop>& Stop::All() {
  // Built at the first call, so that static initialisers in whatever file can add to it.
  static std::vector<Stop> all;
  return all;
}

Tour::Tour(std::string pictures, Backstage& backstage) : pictures_(std::move(pictures)), backstage_(backstage) {
  LivingObjects::Keep();
  // Listens before the window opens, so that errors from opening it count too.
  Console::Listen({this, &Tour::Hear});
  Window::Open({.offScreen = true});
  if (std::getenv("FLASHES")) flashes_.emplace(pictures_);
}

Tour::~Tour() { Console::Unlisten({this, &Tour::Hear}); }

void Tour::ForceDebugMode() {
  std::filesystem::create_directories(host::Folders::PersistentData());
  host::WriteFile(host::Folders::PersistentData() + "/force_debug.txt", "");
}

void Tour::Frame(float seconds) {
  if (!game_) game_.emplace();
  Clock::Advance(seconds);
  // After the clock, so that the servers learn this frame's time and everybody's work is done
  // before the game looks for it.
  backstage_.CatchUp(Clock::UtcMilliseconds());
  Gpu::Paints = paintsEveryFrame || flashes_;
  // Only the window's frame lies between the two readings, so catching up and checking don't
  // count.
  const int64_t before = HeapAllocations();
  Window::Frame();
  allocations_ = HeapAllocations() - before;
  if (flashes_) flashes_->See(Graphics::Capture());
  CheckLog();
  Check(!Application::QuitAsked(), "the game goes on");
  FollowStart();
  if (first_ && cutsAt && Clock::RealTime() >= *cutsAt) {
    // End plays frames itself while it restarts the game; it clears cutsAt first, or they would
    // end up here again.
    End();
    std::exit(0);
  }
}

void Tour::FollowStart() {
  // No modules means that the game is down between two runs. Clearing last_ tells Restart so, and
  // has the next server list counted afresh.
  if (VlkGame::ModuleMgr::Inst().AllMods().empty()) return last_.reset();
  if (last_ || !ListsWorlds(*this)) return;
  last_ = Census::Take();
  if (!first_) first_ = last_;
}

void Tour::Wait(float seconds) {
  // Half a frame early, so that rounding in the clock can't add one: for 6 frames the end lies at
  // 5.5, and the sixth passes it.
  const double end = Clock::RealTime() + (float(Frames(seconds)) - 0.5f) * FrameSeconds;
  do Frame();
  while (Clock::RealTime() < end);
}

void Tour::Until(const std::string& what, const std::function<bool()>& holds, float seconds) {
  // Looks before it plays, so what holds already costs no frame, except that the game must exist
  // first. With 30 frames allowed it looks 31 times.
  for (int left = Frames(seconds); !game_ || !holds(); Frame())
    if (left-- == 0) throw std::runtime_error(Format("waited {0} seconds in vain until {1}", seconds, what));
}

void Tour::WhileServersStand(const std::function<void()>& play) {
  backstage_.HoldServers(true);
  try {
    play();
  } catch (...) {
    // Stopped processes don't go on by themselves, so they are woken even when the play fails.
    backstage_.HoldServers(false);
    throw;
  }
  backstage_.HoldServers(false);
}

void Tour::WhileGameServerIsDead(const std::function<void()>& play) {
  backstage_.KillGameServer();
  play();
  const std::string& address = SlgGame::GameConfig::TempURL;
  // The fresh server takes the port at the end of the address that the client already uses.
  backstage_.StartGameServer(std::stoi(address.substr(address.rfind(':') + 1)));
}

bool Tour::Shows(const std::string& words) const {
  return ForemostText([&](const std::string& text) { return text.find(words) != text.npos; });
}

void Tour::UntilShown(const std::string& words, float seconds) {
  Until("a text shows \"" + words + "\"", [&] { return Shows(words); }, seconds);
}

GameObject* Tour::Node(const std::string& screen, const std::string& path) const {
  if (!VlkGame::Facade::UI::IsVisible(screen)) return nullptr;
  // Reached only for a visible screen. Whatever is absent or inactive gives null, which lets Until
  // poll for it.
  GameObject* root = VlkGame::Facade::UI::GetFrame(screen)->gameObject();
  Transform* node = root ? root->transform()->Find(path) : nullptr;
  return node && node->gameObject()->ActiveInHierarchy() ? node->gameObject() : nullptr;
}

Vec2 Tour::PointOf(GameObject* node) {
  RectTransform* rect = node->transform()->rectTransform();
  auto corners = rect->WorldCorners();
  // Two opposite corners give the middle, seen through the canvas's own camera and not the main
  // one.
  return RectTransform::WorldToScreen(rect->Canvas()->EventCamera(), (corners[0] + corners[2]) * 0.5f);
}
Vec2 Tour::PointOf(const Vec3& world) { return RectTransform::WorldToScreen(Camera::Main(), world); }
Vec2 Tour::Middle() { return Vec2(Screen::Width(), Screen::Height()) * 0.5f; }

host::Picture Tour::Look() {
  // Painting may be off to save time, so it is forced for the one frame that gets captured.
  bool before = std::exchange(paintsEveryFrame, true);
  Frame();
  paintsEveryFrame = before;
  return Graphics::Capture();
}

host::Picture Tour::Picture(const std::string& name) {
  host::Picture picture = Look();
  // Saved before it is judged, so that a picture that fails is there to look at.
  Check(picture.SavePng(File(name + ".png")), "the picture " + name + " can be written");
  Check(std::ranges::any_of(picture.pixels, [&](Color32 pixel) { return pixel != picture.pixels[0]; }),
        "the picture " + name + " has more than one colour");
  const auto faults = TextFaults();
  // The message is put together even when there is no fault, so faults[0] needs its guard.
  Check(faults.empty(), "the picture " + name + " can be read" + (faults.empty() ? "" : ": " + faults[0]));
  return picture;
}

std::string Tour::File(const std::string& name) const { return pictures_ + "-" + name; }

void Tour::Finger(TouchPhase phase, Vec2 point, int id) {
  Input::SendTouch(id, phase, point);
  // A frame for each event, so that the game never gets a touch's beginning and end at once.
  Frame();
}

bool Tour::IsReadyFor(Vec2 tap) const {
  constexpr float kNear = 50, kMoment = 0.6f;
  // Only a tap within 50 of the last one and 0.6 s after it, where something else lies by now, has
  // to wait. A second tap on the same button goes through at once.
  return glm::distance(tap, lastTap_.at) > kNear || Clock::RealTime() > lastTap_.when + kMoment ||
         lastTap_.what.Same(ClickedAt(tap));
}

void Tour::Tap(Vec2 point) {
  while (!IsReadyFor(point)) Frame();
  // Noted before the touch, since the tap may change what lies there.
  lastTap_ = {point, Clock::RealTime(), ClickedAt(point)};
  Finger(TouchPhase::Began, point);
  Finger(TouchPhase::Ended, point);
  Frame();
}

void Tour::TapTwice(Vec2 point) {
  Tap(point);
  Wait(0.1f);
  // Sent without asking IsReadyFor, which could hold it back if the first tap has changed what
  // lies there.
  Finger(TouchPhase::Began, point);
  Finger(TouchPhase::Ended, point);
  lastTap_.when = Clock::RealTime();
}

void Tour::Tap(const std::string& screen, const std::string& path) {
  // The node is looked up anew each time, because a screen may be rebuilt between frames.
  Until(screen + " shows " + path, [&] { return Node(screen, path) && IsReadyFor(PointOf(Node(screen, path))); });
  Tap(PointOf(Node(screen, path)));
}

void Tour::TapText(const std::string& text) {
  // The whole text must match, while Shows is content with a part of it.
  auto find = [&] { return ForemostText([&](const std::string& one) { return one == text; }); };
  Until("a text reads \"" + text + "\"", [&] { return find() && IsReadyFor(PointOf(find())); });
  Tap(PointOf(find()));
}

void Tour::Drag(Vec2 from, Vec2 to, float seconds) {
  Finger(TouchPhase::Began, from);
  // Starts at 1, so that the last move lands exactly on the goal. A drag of 0.2 s at 30 frames a
  // second takes 6 moves, and 8 frames with both ends.
  for (int i = 1, count = Frames(seconds); i <= count; ++i) Finger(TouchPhase::Moved, glm::mix(from, to, float(i) / float(count)));
  Finger(TouchPhase::Ended, to);
}

void Tour::TwoFingers(Vec2 fromA, Vec2 toA, Vec2 fromB, Vec2 toB, float seconds) {
  auto both = [&](TouchPhase phase, float way) {
    // The first finger is sent without a frame, so that both move in the same one.
    Input::SendTouch(0, phase, glm::mix(fromA, toA, way));
    Finger(phase, glm::mix(fromB, toB, way), 1);
  };
  both(TouchPhase::Began, 0);
  for (int i = 1, count = Frames(seconds); i <= count; ++i) both(TouchPhase::Moved, float(i) / float(count));
  both(TouchPhase::Ended, 1);
}

void Tour::Wheel(Vec2 point, int notches) {
  Input::SendMouseMove(point);
  for (int i = 0; i < std::abs(notches); ++i) {
    Input::SendScroll({0, notches > 0 ? 1 : -1});
    Frame();
  }
}

void Tour::Press(Key key) {
  for (bool down : {true, false}) {
    Input::SendKey(key, down);
    Frame();
  }
}

void Tour::Type(const std::string& text) {
  Input::SendText(text);
  Frame();
}

void Tour::Resize(int width, int height) {
  Screen::Resize(width, height);
  Wait(0.2f);
}

void Tour::PutAway(float seconds) {
  InvokeEach(Application::FocusChanged(), false);
  InvokeEach(Application::PauseChanged(), true);
  // Time passes in 60 steps without a frame of the game, while servers and other threads catch up
  // after each: 120 s go by 2 s at a time.
  for (int steps = 60; steps-- > 0; backstage_.CatchUp(Clock::UtcMilliseconds())) Clock::Advance(seconds / 60);
  InvokeEach(Application::PauseChanged(), false);
  InvokeEach(Application::FocusChanged(), true);
  Frame();
}

void Tour::ToServerList() {
  Until("the worlds are listed before the town", [&] { return ListsWorlds(*this); }, 60);
}

void Tour::OpenShowcase(const std::string& title) {
  ToServerList();
  Tap(kServerList, "Menu");
  TapText(title);
  Until("the show-case opens", [&] { return Node("UI-Showcase.prefab", "Back"); });
}

void Tour::LeaveShowcase() {
  Tap("UI-Showcase.prefab", "Back");
  Tap("UI-Menu.prefab", "Box/Close");
  ToServerList();
}

void Tour::Restart() {
  // The first is for the login alone; the second is how the hot-update half gets new content in mid-game.
  const bool atLogin = SlgGame::GameState::CurrentState() == SlgGame::GameState::LOGIN;
  for (int twice = 0; twice < 2; ++twice) atLogin ? SlgGame::GameMain::RestartGame() : SlgGame::Facade::Game::QuiteGame2Rsync();
  // Without this wait the old server list could pass for the new one.
  Until("the game starts anew", [&] { return !last_; });
  ToServerList();
}

void Tour::Check(bool holds, const std::string& what) {
  // `what` states what should be true, as in "the game goes on".
  if (!holds) throw std::runtime_error("it doesn't hold that " + what);
}

void Tour::Announce(const std::string& words) {
  std::lock_guard hold(lock_);
  // Counts only for lines logged from now on.
  announced_.push_back(words);
}

void Tour::Hear(const std::string& line, const std::string&, LogType type) {
  bool leak = line.starts_with("Never destroyed");
  // Leaks come as warnings but count as errors.
  if (type == LogType::Log || (type == LogType::Warning && !leak)) return;
  if (line.starts_with("sdklog---")) return;  // a marketing event, in red so that testers see it
  std::lock_guard hold(lock_);
  if (std::ranges::any_of(announced_, [&](auto& words) { return line.find(words) != line.npos; })) return;
  // Only noted here, as any thread may log. The first error stays, since later ones often follow
  // from it.
  if (firstError_.empty()) firstError_ = line.substr(0, line.find('\n'));
}

void Tour::CheckLog() {
  std::lock_guard hold(lock_);
  if (!firstError_.empty()) throw std::runtime_error("the log holds an error: " + firstError_);
}

void Tour::End() {
  cutsAt.reset();
  if (game_ && endsWithRestart) {
    // Ends at the server list, where last_ has just been taken in the same state as first_, so the
    // two can be compared.
    Restart();
    const std::string leaks = last_->Leaks(*first_);
    Check(leaks.empty(), "a restart leaks nothing: " + leaks);
  }
  game_.reset();
  Window::Close();
  // Carries out destruction that was put off, before what is left gets counted.
  RunDestroys();
  Console::Filter(LogType::Log);
  Object::ReportLeaks();
  // Comes after the report, because Hear keeps its first "Never destroyed" line, which tells more
  // than the bare number below.
  CheckLog();
  Check(Object::Count() == 0, Format("nothing is left: {0} objects were never destroyed", Object::Count()));
}

}  // namespace sample
