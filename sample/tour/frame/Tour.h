#pragma once
// A player who follows a script. The game starts with the first frame that the script asks for, so settings and the phone's
// answers are set before that. Whatever goes wrong ends the stop with one line. Points are pixels from the lower left.
#include <cstdlib>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "app/GameRun.h"
#include "host/base/Log.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"
#include "host/draw/Picture.h"
#include "host/phone/Phone.h"
#include "host/window/Input.h"
#include "sample/tour/frame/Backstage.h"
#include "sample/tour/frame/Census.h"
#include "sample/tour/frame/Flashes.h"

namespace host {
class GameObject;
}

namespace sample {

class Tour {
 public:
  using Vec2 = host::Vec2;
  static const float FrameSeconds;  // on average
  static float NextFrame();         // how long it takes

  Tour(std::string pictures, Backstage& backstage);
  ~Tour();

  host::Phone phone;
  bool paintsEveryFrame = false;  // for what is drawn once and kept; otherwise only pictures are painted
  bool endsWithRestart = true;
  std::optional<float> cutsAt;  // the second of the game's time at which the stop is cut short, and ends as at its end
  void ForceDebugMode();        // before the first frame

  // Time. Before each frame, the game's other threads and the servers finish what they have to do.
  void Frame(float seconds = NextFrame());
  void Wait(float seconds);
  void Until(const std::string& what, const std::function<bool()>& holds, float seconds = 30);
  int64_t Allocations() const { return allocations_; }  // of the last frame, on the main thread

  // The servers stand still meanwhile, so that what waits for them can be seen.
  void WhileServersStand(const std::function<void()>& play);
  // The game server is killed before, and afterwards a fresh one listens in its place.
  void WhileGameServerIsDead(const std::function<void()>& play);

  // What the player sees. Texts count where they hold these words; paths are "Top/Search" within a screen's template.
  bool Shows(const std::string& words) const;
  void UntilShown(const std::string& words, float seconds = 30);
  host::GameObject* Node(const std::string& screen, const std::string& path) const;  // none unless it shows
  static Vec2 PointOf(host::GameObject* node);                                       // of a canvas: its middle
  static Vec2 PointOf(const host::Vec3& world);                                      // through the main camera
  static Vec2 Middle();
  host::Picture Look();                             // plays one painted frame
  host::Picture Picture(const std::string& name);   // and leaves it as <stop>-<name>.png
  std::string File(const std::string& name) const;  // the path of <stop>-<name>, beside the pictures

  // What the player does. Taps on nodes and texts wait until these show.
  void Tap(Vec2 point);       // what has opened under the last tap takes one after a moment
  void TapTwice(Vec2 point);  // a double click
  void Tap(const std::string& screen, const std::string& path);
  void TapText(const std::string& text);                        // the foremost that reads exactly so
  void Finger(host::TouchPhase phase, Vec2 point, int id = 0);  // and one frame
  void Drag(Vec2 from, Vec2 to, float seconds = 0.5f);          // lets go on the move
  void TwoFingers(Vec2 fromA, Vec2 toA, Vec2 fromB, Vec2 toB, float seconds = 0.5f);
  void Wheel(Vec2 point, int notches);  // up is positive; a notch a frame
  void Press(host::Key key);
  void Type(const std::string& text);
  void Resize(int width, int height);  // 1280 x 720 at most
  void PutAway(float seconds);         // out of sight, as on a phone: the game stands still, the world goes on

  // Ways that many stops take.
  void ToServerList();
  void OpenShowcase(const std::string& title);
  void LeaveShowcase();
  void Restart();  // in the game, from wherever it is, up to the list of worlds

  void Check(bool holds, const std::string& what);
  // Errors in the log that hold these words are expected from now on.
  void Announce(const std::string& words);
  // Restarts the game and fails for what it then holds beyond its first start; quits it and fails for what it leaves behind.
  void End();

 private:
  void Hear(const std::string& line, const std::string& stack, host::LogType type);
  void CheckLog();
  bool IsReadyFor(Vec2 tap) const;
  void FollowStart();

  const std::string pictures_;
  Backstage& backstage_;
  std::optional<SlgGame::GameRun> game_;
  int64_t allocations_ = 0;
  struct {
    Vec2 at{0};
    double when = -1;
    Ref<host::GameObject> what;
  } lastTap_;
  // Of the first start and of the last: when the list of worlds first stood.
  std::optional<Census> first_, last_;
  std::optional<Flashes> flashes_;

  std::mutex lock_;
  std::vector<std::string> announced_;
  std::string firstError_;
};

struct Stop {
  std::string name, about;
  void (*play)(Tour&);
  bool byHand;  // too long for the whole tour: it plays only where it is named
  static std::vector<Stop>& All();
};

// STOP(launch, "what it shows") { tour.ToServerList(); ... }
#define STOP(name, about) LIST_STOP(name, about, false)
#define STOP_BY_HAND(name, about) LIST_STOP(name, about, true)
#define LIST_STOP(name, about, byHand)                                                                             \
  static void Play(sample::Tour& tour);                                                                            \
  [[maybe_unused]] static const bool listed = (sample::Stop::All().push_back({#name, about, Play, byHand}), true); \
  static void Play(sample::Tour& tour)

}  // namespace sample
