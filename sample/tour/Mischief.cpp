// Bouts of wrong messages: the game goes on, and afterwards shows the truth again. Only fuzz/play plays this, by hand: which of
// two messages the server sends first decides all that follows, so that on a busy machine a seed doesn't play the same way twice.
#include <sys/time.h>

#include <csignal>
#include <random>

#include "battle/frames/HBattleMod.h"
#include "facade/Battle.h"
#include "facade/Message.h"
#include "facade/Wiring.h"
#include "game/MapObjRule.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_sync.h"
#include "sample/tour/frame/AtTheBattle.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame;
using host::Vec2;
using host::Vec3;
using sample::OnTheMap;
using sample::Tour;

namespace {

constexpr auto& kPage = sample::AtTheBattle::kPage;

int Setting(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

// Ends the program, with its stack, once it has computed for so long without another call.
void AllowSeconds(int seconds) {
  std::signal(SIGVTALRM, [](int) { std::abort(); });
  const itimerval timer{.it_value = {.tv_sec = seconds}};
  setitimer(ITIMER_VIRTUAL, &timer, nullptr);
}

// A player who looks around, zooms, and taps whatever there is.
void Fidget(Tour& tour, OnTheMap& map, std::mt19937& random) {
  auto anyOf = [&](const auto& list) { return list[random() % std::size(list)]; };
  auto& battles = HBattleMod::Inst();
  const auto& objects = MapObjMgrMod::Inst().AllMapObjs();
  const unsigned whim = random() % 12;
  if (tour.Node(kPage, "Page/Leave")) {
    const auto button = anyOf(std::array{"Page/Leave", "Page/Leave", "Page/Replay", "Page/Skip", "Page/Speed"});
    if (whim < 8 && tour.Node(kPage, button)) tour.Tap(kPage, button);
  } else if (whim < 2) {
    const Vec3 aside(float(random() % 3) * 30 - 30, 0, float(random() % 3) * 30 - 30);
    if (random() % 6 == 0 && MapCastle::MyCastle)
      map.Camera().ResetPos(MapCastle::MyCastle->Position(), anyOf(std::array{11.f, 17.f}));
    else map.Camera().ResetPos(map.kHome + aside, anyOf(std::array{25.f, 35.f, 45.f, 45.f, 60.f, 75.f, 220.f, 515.f}));
  } else if (whim < 6 && objects.IndexedListCount()) {
    if (MapObjBase* object = objects[int(random() % unsigned(objects.IndexedListCount()))]; object && object->IsLoadedAndVisible())
      tour.Tap(glm::clamp(tour.PointOf(object->Position()), tour.Middle() * 0.4f, tour.Middle() * 1.6f));
  } else if (whim == 6) {
    if (tour.Shows("⚔") && battles.GetTotalArmyCount()) tour.Tap(tour.Middle() + Vec2(random() % 200, random() % 200));
  } else if (whim == 7) {
    map.Cue(anyOf(std::array{"alliance.join", "alliance.quit", "alliance.mark", "battle.own", "march.attack", "march.rally",
                             "march.escort", "phantom.push", "drops.fly"}));
  }
  for (int i = 0; i < 4; ++i) tour.Frame(0.1f);
}

// Once the server is silent, no error may come again and again.
void CheckItCalmsDown(Tour& tour) {
  constexpr int kFrames = 20;
  struct Errors : host::Tracked {
    void Hear(const std::string& line, const std::string&, host::LogType type) {
      std::lock_guard hold(lock);
      if (type != host::LogType::Log && type != host::LogType::Warning) frames[line].insert(frame);
    }
    std::mutex lock;
    std::atomic<int> frame = 0;
    std::map<std::string, std::set<int>> frames;
  } errors;
  host::Console::Listen({&errors, &Errors::Hear});
  for (; errors.frame < kFrames; ++errors.frame) tour.Frame();
  host::Console::Unlisten({&errors, &Errors::Hear});
  for (auto& [line, frames] : errors.frames) tour.Check(frames.size() < kFrames / 2, "this error ends: " + line);
}

// After more than a moment without one, a new connection brings all anew: the castles and mines that show are then those that
// the server names, where it says.
void CheckTheTruthReturns(Tour& tour, OnTheMap& map) {
  struct Truth : host::Tracked {
    void Hear(const Facade::Message::Object& message) {
      answered = true;
      for (const auto* record : MessageAs<Message::SCRetFullMapData>(message)->MapObjsList())
        places[MapObjMgrMod::IdOf(record)] = MapUtils::MsgMapPosToClientPosV2(record->ObjHeader()->Pos());
    }
    void HearChange(const Facade::Message::Object& message) {
      changed.insert(MapObjMgrMod::IdOf(MessageAs<Message::SCMapObjChanged>(message)->MapObj()));
    }
    void Wire(bool on) {
      Wiring{on}(Message::MsgDef::SCRetFullMapData, {this, &Truth::Hear});
      Wiring{on}(Message::MsgDef::SCMapObjChanged, {this, &Truth::HearChange});
    }
    bool answered = false;
    std::set<int64_t> changed;  // meanwhile, by the world's own life
    std::map<int64_t, Vec2> places;
  } truth;
  if (tour.Node(kPage, "Page/Leave")) tour.Tap(kPage, "Page/Leave");
  map.Camera().ResetPos(map.kHome, 60);
  tour.Wait(1);
  truth.Wire(true);
  tour.WhileGameServerIsDead([&] { tour.Wait(2); });
  tour.Until("the connection is back", [&] { return truth.answered; }, 20);
  tour.Wait(1);
  truth.Wire(false);

  tour.Check(MapCastle::MyCastle && MapCastle::MyCastle->id == PlayerBaseDataMain::Inst().PlayerId, "the player has his castle");
  for (auto [id, place] : truth.places) {
    const eMapObjType type = MapObjRule::ToClientObjType(id);
    const Vec2 aside = glm::abs(tour.PointOf(Vec3(place.x, map.kHome.y, place.y)) / tour.Middle() - 1.0f);
    if ((type != eMapObjType::Castle && type != eMapObjType::ResMine) || std::max(aside.x, aside.y) > 0.9f ||
        truth.changed.contains(id))
      continue;
    MapObjBase* object = MapObjMgrMod::Inst().GetMapObj(id);
    tour.Check(object && object->ObjType() == type && object->IsLoadedAndVisible() &&
                   glm::distance(Vec2(object->Position().x, object->Position().z), place) < 0.1f,
               Format("{0} shows where the server says", id));
  }
  for (auto type : {eMapObjType::Castle, eMapObjType::ResMine})
    for (MapObjBase* object : map.InView(type))
      tour.Check(truth.places.contains(object->id) || truth.changed.contains(object->id) || object == MapCastle::MyCastle,
                 Format("the server knows {0}", object->id));
}

void Play(Tour& tour) {
  std::mt19937 random(unsigned(Setting("MISCHIEF_SEED", 1)));
  OnTheMap map(tour);
  map.Enter();
  tour.Announce("");
  map.Cue("mischief.stories");
  for (int bout = 0; bout < Setting("MISCHIEF_BOUTS", 5); ++bout) {
    map.Cue("mischief.begin");
    if (bout % 4 == 3) map.Cue("link.drop");
    for (int step = 0; step < 30; ++step) {
      AllowSeconds(30);
      Fidget(tour, map, random);
    }
    if (bout == 0) tour.Look().SavePng(tour.File("wrong.png"));  // no Picture: its texts needn't make sense
    map.Cue("mischief.end");
    CheckItCalmsDown(tour);
  }
  AllowSeconds(0);
  CheckTheTruthReturns(tour, map);
  tour.Picture("after");
}

[[maybe_unused]] const bool listed =
    std::getenv("MISCHIEF_SEED") && (sample::Stop::All().push_back({"mischief", "a server whose messages are wrong", Play}), true);

}  // namespace
