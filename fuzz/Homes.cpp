// Does the player's castle open into his town and fold again as it should, whatever he does meanwhile? He zooms, drags, flies, taps
// and builds, his castle grows, moves and takes other looks, and the map, the connection and the game start anew. Every frame is
// watched. At the end the open town and the closed castle must look as in a game that has just started. fuzz/play starts it.
#include <gmock/gmock.h>

#include "ecs/rendering/ScenePrefabInfo.h"
#include "engine/core/ClearMode.h"
#include "engine/core/TimerMod.h"
#include "facade/BigScene.h"
#include "facade/Touch.h"
#include "fuzz/Plates.h"
#include "fuzz/Seeds.h"
#include "fuzz/Spares.h"
#include "game/GameState.h"
#include "game/LoadProgress.h"
#include "game/Profiles.h"
#include "game/TimeMod.h"
#include "host/draw/Renderer.h"
#include "host/draw/Shader.h"
#include "host/entities/World.h"
#include "host/objects/Loop.h"
#include "host/particles/ParticleSystem.h"
#include "messages/game/map_sync.h"
#include "render/effects/EffectMgr.h"
#include "render/quality/QualityMod.h"
#include "resources/manager/StandardResourceManager.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Sights.h"
#include "sample/hotfix/world/WorldMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/environment/AmbientMgr.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"
#include "worldmap/view/environment/TimeOfDayProfile.h"
#include "worldmap/view/visuals/VF.h"

namespace {

using namespace SlgGame;
using namespace Message;
using Collapsiable::eCollapsibleState, Collapsiable::CollapsibleModel;
using host::Vec3;
using Hotfix::HomeMod, Hotfix::MapMod, Hotfix::MapPlay, Hotfix::News, Hotfix::Sights, Hotfix::WorldMod;
using Velkin::BigSceneFx::View::VF;
using enum eCollapsibleState;

// Play also uses it to keep the random seeds of histories apart: step s of history n draws from n
// * 30 + s, so step 5 of history 2 draws from 65. Two histories share no seed as long as none has
// more than 30 steps.
constexpr int kLength = 30;
constexpr int64_t kStranger = 100'002, kGun = 1;
// The town's parts as HomeMod counts them, and the studio's own.
constexpr int64_t kHall = 11, kWall = 12, kFirstHouse = 14, kEnd = 17, kFirstHut = 50, kNeighbours = 60;
// The node under which Found and Visit create their models. The lines of the houses in
// HomePlan.txt begin with the same 6.
constexpr uint32_t kBuildings = 6;
// Set around the limits in Zooms.asset, 13, 17 and 22, so that a zoom ends just below or above
// one: 12.5 is a little nearer than 13, 21 and 24 lie on either side of 22. Watch counts only what
// is beyond 60 as far, so of these only 120 is far by its distance.
constexpr float kDistances[] = {9, 11, 12.5f, 14, 16, 18, 21, 24, 30, 60, 120};

// A new step needs a case in Take and at least one entry in kSteps, or it is never drawn.
enum class Step {
  Wheel,
  Fly,
  Town,
  Out,
  Jump,
  Drag,
  Tap,
  Build,
  Settle,
  Grow,
  Move,
  Rename,
  Fight,
  Vanish,
  Lock,
  Preload,
  Show,
  Wait,
  Stutter,
  Sleep,
  Load,
  Quality,
  Window,
  Speak,
  Visit,
  Trial,
  Reconnect,
  Leave,
  Restart
};
// Repeats are weights: Settle has five of the 44 entries and Wheel four, while Fly has one.
// Adding, removing or reordering entries changes what a given seed plays, so a failure found
// before can't be replayed by its seed afterwards.
constexpr Step kSteps[] = {Step::Wheel,  Step::Wheel,   Step::Wheel,   Step::Wheel, Step::Fly,     Step::Town,    Step::Town,
                           Step::Out,    Step::Jump,    Step::Drag,    Step::Drag,  Step::Tap,     Step::Tap,     Step::Build,
                           Step::Build,  Step::Grow,    Step::Grow,    Step::Move,  Step::Rename,  Step::Fight,   Step::Show,
                           Step::Wait,   Step::Wait,    Step::Stutter, Step::Sleep, Step::Load,    Step::Quality, Step::Reconnect,
                           Step::Leave,  Step::Restart, Step::Vanish,  Step::Lock,  Step::Preload, Step::Window,  Step::Speak,
                           Step::Visit,  Step::Visit,   Step::Trial,   Step::Trial, Step::Settle,  Step::Settle,  Step::Settle,
                           Step::Settle, Step::Settle};

// Giants_Main has a row for level 2 alone, which is why WatchGun looks for a gun only at that
// level. Its muzzle and the burning castle both use Fire.prefab, so Burns has to tell the two
// fires apart by their parents.
constexpr const char* kOwnRows = R"({
    "Common_Params": [{"id": 1, "ParameterName": "ServerViewportSize", "ParameterValue": "60#40#120#80#400#260"},
                      {"id": 2, "ParameterName": "BurnEffect_low", "ParameterValue": "Fire.prefab"},
                      {"id": 3, "ParameterName": "BigMapSmokeEffect_low", "ParameterValue": "Smoke.prefab"}],
    "Giants_Main": [{"id": "big", "level": 2, "unit": 8002, "BigSceneEffectNode": "Muzzle", "BigSceneEffectRes": "Fire.prefab"}],
    "Unit_General": [{"id": 8002, "BattleModel": 8002}], "Model_Base": [{"id": 8002, "UnitModel": "BigGun.prefab"}],
    "MapPos_Instance": [{"id": 1, "Position": [500, 105, 500]}],
    "MapPos_InstanceDeploy": [{"id": 20, "InstanceId": 1, "ObjType": 3, "LocalPosition": [1, 0, 0], "Rotation": [0, 0, 0]}]})";

// One player's game for one seed. The constructor starts the modules and enters the map, Play
// takes the steps while Serve answers the map and Watch examines the frames, and the destructor
// leaves the map again. Much of the state lies in singletons that outlive a History, so what a
// step alters there has to be put back by Play, Leave or the destructor.
struct History : PlatesRig, host::Tracked, RandomHistory {
  explicit History(int seed) : PlatesRig(Models()), RandomHistory(seed), seed_(seed) {
    // The tables and the zoom limits are in place before the modules below are run.
    Rows(kOwnRows);
    ZoomProfiles::Default = resources->GetAssetSync<ZoomProfiles>("Zooms.asset");
    Velkin::BigSceneFx::TimeOfDayMgr::Inst().Init();
    for (VlkGame::VlkModule* module :
         std::initializer_list<VlkGame::VlkModule*>{&LoadProgressHelper::Inst(), &Collapsiable::CollapsibleAnimationMod::Inst(),
                                                    &WorldMod::Inst(), &MapMod::Inst(), &HomeMod::Inst()})
      Run(*module);
    // Both events lead to Found, which may therefore be called twice for the same home; it passes
    // over the huts that already stand.
    home.OnRefreshDataVersion += {this, &History::Found};
    MapMainFix::CastleHomeSwitchMod_Setup_MyHomeData += {this, &History::Found};
    // Taken before the clock is advanced, so the destructor's difference includes the earlier
    // histories: after one of 100 s the next starts 100 s on, and if it lasts 50 s itself, past_
    // becomes 150.
    began_ = host::Clock::RealTime();
    host::Clock::Advance(past_);
    Frames();
    // Neighbouring seeds start 7 s apart in a day that lasts about a minute, so a run of seeds
    // meets day, night and the changes between them.
    TimeMod::Inst().OnSyncServerTime(1'700'000'000'000 + int64_t(seed) * 7'000, 0, 0, false);  // at any hour
    // The component is added to the loaded prefabs themselves, so that the castles made from them
    // have it. LampsAreOut finds nothing to judge on a castle without it.
    for (const char* castle : {"Fort.prefab", "Keep.prefab", "Palace.prefab"})
      resources->GetAssetSync<host::GameObject>(castle)->AddComponent<Velkin::BigSceneFx::CSTimeOfDayPrefab>();
    // Serve listens from here to the destructor, not only during Play, because the Enter below
    // already needs the map's requests answered.
    host::Loop::Early() += {this, &History::Serve};
    (QualityMod::Inst().qualityConfig = Make<QualityConfig>())->qualityInfos.resize(4);
    QualityMod::Inst().Level(QualityLevel::High);
    Enter();
  }
  ~History() override {
    host::Loop::Early() -= {this, &History::Serve};
    EndTrial();
    Leave();
    QualityMod::Inst() = QualityMod();
    past_ = host::Clock::RealTime() - began_;
  }

  // What is wrong on its way and at its end.
  std::string Play(const std::vector<bool>& steps) {
    // The constructor has entered the map once, so what a first visit creates and keeps is already
    // in this count. It is compared further down with the count after the steps, also taken just
    // after Leave.
    Leave();
    const std::string unused = InUse();
    Enter();
    host::Loop::Early() += {this, &History::EndLoads};
    // Only now does the watching begin; the entering before it isn't judged.
    host::Loop::Draw() += {this, &History::Watch};
    // The generator is seeded anew for each step, also for one that is left out. So a step draws
    // the same numbers whether or not those before it are taken, and a failing history can be cut
    // down to the few steps that matter.
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) {
        Take(Any(kSteps));
        Frames(Below(10));
      }
    // From here on, what the steps may have left behind is undone: slow loads, a locked home, a
    // battle, a trial, another window. The castle's place, level and dress and the huts stay,
    // since they belong to the player's data and must look the same after a new start.
    loads_ = true;
    if (Root()) {
      Root()->IsLockCollapsing = false;
      excused_ = 20;
    }
    Fight(false, false);
    EndTrial();
    TurnWindow(kWidth, kHeight);
    // Taken in the game that has gone through all the steps; the same picture after Leave and
    // Enter is the measure for it.
    const std::string shown = Picture();
    // Picture has gone out to the map and back by now, so the callbacks handed over in Step::Out
    // should have run. The question has to come before Leave, which sets the count to 0.
    if (leaving_) Complain("somebody still waits for the player to leave the town");
    Tell("start anew");
    Leave();
    if (const std::string left = InUse(); left != unused) wrong_ += "  at first " + unused + "\n  left     " + left + "\n";
    DropSpares();
    Enter();
    // Appended directly and not through Complain, which would drop it if a frame had already been
    // found wrong.
    if (const std::string fresh = Picture(); shown != fresh) wrong_ += "  shown " + shown + "\n  fresh " + fresh + "\n";
    host::Loop::Early() -= {this, &History::EndLoads};
    host::Loop::Draw() -= {this, &History::Watch};
    const std::string logged = log.Take();
    return logged.empty() ? wrong_ : wrong_ + "  logged " + logged + "\n";
  }

 private:
  using MapHooks = Velkin::BigSceneFx::Facade::Common;
  // What See finds of one model in one frame. The default stands for a model that isn't there or
  // doesn't show.
  struct Sight {
    bool seen = false;
    Vec3 at{0};
    float size = 0;
    bool smokesAlone = false;  // or doesn't smoke with it
  };

  // The small assets that stand for the game's own. HomeWall has no renderer, only a
  // ScenePrefabInfo that starts disabled, so See has to judge it by that component.
  static Files Models() {
    const std::string box = R"("components": {"BoxCollider": {}, "MeshFilter": {}, "MeshRenderer": {"materials": ["Stone.mat"]}})";
    Files files;
    for (std::string name : {"HomeHall", "HomeFloor", "House", "Manor", "Cottage", "Tree"})
      files.push_back({"home/" + name + ".prefab", "{" + box + R"(, "children": [{"name": "Common_effect"}]})"});
    files.push_back({"home/HomeWall.prefab", R"({"components": {"ScenePrefabInfo": {"enabled": false}}})"});
    files.push_back({"home/BigGun.prefab", "{" + box + R"(, "children": [{"name": "Muzzle"}]})"});
    for (std::string name : {"jiahao_01", "shuzi_1"}) files.push_back({"home/eff_scene_fuben_dige_" + name + ".prefab", "{}"});
    files.push_back({"home/Scaffold.prefab", R"({"components": {"Animation": {}}})"});
    // The lines in their order are the parts 11 to 16: hall, wall, floor, house, cottage, tree.
    // Whoever adds or moves a line has to adapt kHall, kWall, kFirstHouse and kEnd.
    files.push_back({"home/HomePlan.txt",
                     "2 HomeHall.prefab 0 0.7 0 1.8\n3 HomeWall.prefab 0 0 0 1\n4 HomeFloor.prefab 0 0 0 1\n"
                     "6 House.prefab 2 0 0 0.14\n6 Cottage.prefab -2 1 90 0.2\n6 Tree.prefab 0 -2 0 0.1\n"});
    // The town starts to open at 22 and is fully open at 13. Watch and WatchCastle repeat these
    // limits as plain numbers (12.9, 22.1 and 22), so they have to change together.
    files.push_back({"home/Zooms.asset", R"({"ZoomProfiles": {
        "Expand_Start_Camera_Dist": 22, "Hall_StartTransitionDist": 17, "Expand_Full_Camera_Dist": 13, "WallEndScaleViewDist": 13,
        "Fade_OuterPosDist": 22, "MinmumDistAfterEnterHome": 6, "DefaultDistAfterEnterHome": 11, "DefaultDistAfterExitHome": 30,
        "InHomeZoomSpeedParam": 2.5, "GrassStartScale": 0, "GrassEndScale": 0.8, "GrassScaleEndViewDist": 15}})"});
    // The three sizes depend on each other: 10 tiles of 100 make the world's 1000.
    files.push_back(
        {"map/BigSceneData.asset", R"({"TiledSceneDataV3": {"WorldSize": 1000, "TileSize": 100, "TileCountInAxis": 10}})"});
    // A day of a minute: its sun is red, the night's isn't.
    for (auto [name, sun] : {std::pair<std::string, std::string>{"Day", "#ff00ff"},
                             {"Night", "#0000ff"},
                             {"Home", "#ffff00"},
                             {"HomeNight", "#00ff00"}})
      files.push_back({"map/" + name + ".asset", R"({"AmbientProfiles": {"DirLightColor": ")" + sun + R"("}})"});
    // The frames of each profile add up to 24 hours, 16 and 8, and 86,400 s * 0.0007 is about 60
    // s. Both profiles have the same hours, so day and night fall together in the town and on the
    // map.
    files.push_back({"map/TimeOfDayProfile.asset", R"({"TimeOfDayProfile": {"Days": [
      {"Name": "Home", "TimeScale": 0.0007, "TimeFrames": [{"Hours": 16, "TransitionTime": 3, "Profile": "Home.asset"},
                                                          {"Hours": 8, "TransitionTime": 3, "Profile": "HomeNight.asset"}]},
      {"Name": "World", "TimeScale": 0.0007, "TimeFrames": [{"Hours": 16, "TransitionTime": 3, "Profile": "Day.asset"},
                                                           {"Hours": 8, "TransitionTime": 3, "Profile": "Night.asset"}]}]}})"});
    return files;
  }

  // Unloads the map first, so that the scene is built anew even if one still stands, then sends
  // the player's castle and waits until all has come to rest. The excuse covers the first frames,
  // in which the castle appears from nowhere.
  void Enter() {
    excused_ = 8;
    host::Console::Filter(host::LogType::Exception);  // this land has no cities
    map->UnloadBigScene();
    TellHome();
    Settled();
    host::Console::Filter(host::LogType::Log);
    log.Take();
  }
  // Sends castle_ as the home's data. Move and Rename call it too, so that the home learns of the
  // same changes as the map.
  void TellHome() {
    auto reply = SCRetPlayerCastle::New();
    reply->PlayerCatle(castle_);
    Recv(reply);
  }
  // Takes the player out of the map as for a new login. castle_ and huts_ are kept, so the next
  // Enter brings back the same castle, and Found the same huts. Those who still wait for him to
  // leave the town are no longer counted.
  void Leave() {
    WorldMod::Inst().Dispose();
    WorldMod::Inst().Start();
    module.Clear(ClearMode::ForLogin);
    home.Clear(ClearMode::ForLogin);
    leaving_ = 0;
  }
  // The frames after the loads let what has just arrived be placed and shown.
  void Settled() {
    Frames(60);
    FinishLoads();
    Frames(20);
  }

  // Carries out one step and tells it, so that a failing history can be read. A step that isn't
  // possible just now, such as a jump while the camera is in another mode, returns untold. Steps
  // that make the castle jump rightly set excused_ first, or WatchCastle would complain.
  void Take(Step step) {
    switch (step) {
      case Step::Wheel: return Wheel(Any(kDistances), 1 + Below(4));
      case Step::Fly: {
        // Two flights of three go to the castle, the third to a place 150 east of it.
        const host::Vec2 place = Below(3) ? host::Vec2(kStart.x, kStart.z) : host::Vec2(kStart.x + 150, kStart.z);
        const float distance = Any(kDistances);
        Tell("fly to {0}, {1}", place.x, distance);
        MapPlay::Inst().GoTo(place, distance, "");
        // The number of frames is random, so the next step often comes in the middle of the
        // flight. Town, Out and Show do the same.
        return Frames(Below(50));
      }
      case Step::Town:
        Tell("to the town");
        HomeMod::Inst().Enter();
        return Frames(Below(100));
      case Step::Out:
        Tell("out of the town");
        // Stays counted until the callback below has run. Play expects 0 at the end.
        ++leaving_;
        MapHooks::ExitHomeSceneEx({this, [this] { --leaving_; }});
        return Frames(Below(50));
      case Step::Jump: {
        const float distance = Any(kDistances);
        const Vec3 at = kStart + Vec3(Below(3) ? 0 : 150, 0, 0);
        if (Control().CurrentMode() != Velkin::BigSceneFx::CameraControlMode::StandardSlg) return;
        Tell("jump to {0}, {1}", at.x, distance);
        excused_ = 8;
        return Control().ResetPos(at, distance);
      }
      case Step::Drag: return Drag();
      case Step::Tap: return Tap(kFirstHouse + Below(2));
      case Step::Build: return Build();
      case Step::Settle: return Settle();
      case Step::Grow: return Grow();
      case Step::Move: {
        // 0, 6 or 12 to the east. With 0 the castle goes back to its first place or stays there.
        const float east = float(Below(3) * 6);
        castle_->ObjHeader()->Pos(MapUtils::ClientPosToMsgMapPos(kStart + Vec3(east, 0, 0)));
        Tell("move the castle to {0}", east);
        excused_ = 60;
        // An open town folds at its old place before the castle appears at the new one, which may
        // take longer than the 60 frames. WatchCastle then excuses the hop when the home has
        // closed.
        moves_ = state_ != Collapsed;
        Change(castle_);
        return TellHome();
      }
      case Step::Rename: {
        // One of three ids: kPlayer, or 10 or 20 more. The one the castle has already is passed
        // over.
        const int64_t id = kPlayer + 10 * Below(3);
        if (id == MapObjMgrMod::IdOf(castle_.get())) return;
        Tell("the castle has the id {0}", id);
        castle_->ObjHeader()->SimpleMapObj()->ObjId(id);
        // Only the home's data is sent here. The map gets the castle under its new id with the
        // next view that Serve answers.
        return TellHome();
      }
      case Step::Fight: {
        const bool fights = Maybe(), inPlace = Maybe();
        Tell("the castle {0}{1}", fights ? "fights" : "rests", inPlace ? " in its place" : "");
        return Fight(fights, inPlace);
      }
      case Step::Vanish:
        Tell("the castle vanishes, and comes back");
        // Covers the up to nine frames without a castle and its coming back.
        excused_ = 60;
        Change(castle_, eSMOCT_Del);
        Frames(Below(10));
        return Change(castle_, eSMOCT_Add);
      case Step::Lock: {
        auto* root = Root();
        if (root) {
          root->IsLockCollapsing = !root->IsLockCollapsing;
          excused_ = 20;
          Tell(root->IsLockCollapsing ? "lock the home" : "unlock the home");
        }
        return;
      }
      case Step::Preload:
        // Root is null unless MyCastle and its Content exist, so the call below can go through
        // both without asking again.
        if (Root() && Root()->CurrentState() == Collapsed) {
          Tell("preload the town");
          MapCastle::MyCastle->Content()->ResProxy->PreloadCastleForExpand(nullptr);
        }
        return;
      case Step::Show: {
        const int which = Below(3);
        Tell("show {0}", which);
        which == 0 ? Sights::Inst().FlyOver() : which == 1 ? Sights::Inst().LookFromTower() : MapPlay::Inst().GoHome();
        return Frames(Below(100));
      }
      case Step::Wait: Tell("wait"); return Frames(50);
      // Two frames of half a second each. The limits in Way and WatchLight grow with the frame's
      // length, so a slow frame alone isn't taken for a jump.
      case Step::Stutter: Tell("stutter"); return Frames(2, 0.5f);
      case Step::Sleep: {
        // 5 to 104 s pass in one single frame. That may be more than a whole day of about 60 s, so
        // the light gets a new span of time to become right.
        const int seconds = 5 + Below(100);
        Tell("the phone sleeps for {0} s", seconds);
        excused_ = 8;
        dusk_ = 0;
        return Frames(1, float(seconds));
      }
      case Step::Load:
        // While loads are slow, EndLoads no longer finishes them in each frame, and the checks
        // that need the models to be there are put off. The excuse lets those still under way
        // arrive.
        loads_ = !loads_;
        excused_ = 30;
        return Tell(loads_ ? "loads are fast" : "loads are slow");
      case Step::Quality: {
        const auto level = Any({QualityLevel::Low, QualityLevel::High});
        Tell("quality {0}", int(level));
        return QualityMod::Inst().Level(level);
      }
      case Step::Window: {
        const auto [width, height] = Any({std::pair(kWidth, kHeight), {1600, 600}, {600, 800}});
        Tell("window {0} x {1}", width, height);
        return TurnWindow(width, height);
      }
      case Step::Speak:
        Speak(!SpeaksGerman());
        Tell(SpeaksGerman() ? "speak German" : "speak English");
        // News that is still shown was written before the switch, so the switch must have cleared
        // it.
        return News::Shown().empty() ? void() : Complain("the news is told in the old language");
      case Step::Visit: return Visit();
      case Step::Trial: return Trial();
      case Step::Reconnect:
        // Unlike Leave, this step neither enters anew nor excuses any frame. What the map asks for
        // afterwards is answered by Serve as usual.
        Tell("reconnect");
        module.Clear(ClearMode::ForReconnect);
        home.Clear(ClearMode::ForReconnect);
        return registry.OnPlayerReconnected();
      case Step::Leave:
        Tell("leave, and enter again");
        Leave();
        return Enter();
      case Step::Restart: {
        Tell("restart the game");
        // Stopped in the reverse of the order in which they are started, so a module ends before
        // those started ahead of it.
        for (auto running = modules_.rbegin(); running != modules_.rend(); ++running) (*running)->Dispose();
        for (auto* running : modules_) running->Start();
        leaving_ = 0;
        return Enter();
      }
    }
  }
  // It sinks, to make room for a battle that isn't fought in its place.
  void Fight(bool fights, bool inPlace) {
    castle_->ObjHeader()->BatState(fights);
    castle_->ObjHeader()->ExpandBatGround(!inPlace);
    castle_->BattleState(BattleState::New());
    castle_->BattleState()->IsInBattle(fights);
    Change(castle_);
  }
  // The direction is settled once, at the start. From 30 to 14 it zooms in until the distance is
  // 14 or less; from 9 to 14 it zooms out until it is more than 14. It gives up after 60 turns,
  // since the camera may be held at a distance that never passes the goal.
  void Wheel(float to, int pause) {
    const bool in = Control().ViewDist() > to;
    Tell("zoom {0} to {1}, each {2} frames", in ? "in" : "out", to, pause);
    for (int i = 0; i < 60 && (Control().ViewDist() > to) == in; ++i) {
      Facade::Touch::OnScrollWheelZoomed(640, 360, 0, in ? 1 : -1);
      Frames(pause);
    }
  }
  void Drag() {
    using Touch = Facade::Touch;
    int x = 640, y = 360;
    // -40 to 39 pixels a frame, ten times over, so a drag goes up to 400 pixels each way.
    const int dx = Below(80) - 40, dy = Below(80) - 40;
    Tell("drag by {0}, {1}", dx, dy);
    Touch::OnSingleTouchBegin(x, y);
    for (int i = 0; i < 10; ++i) {
      Touch::OnSingleTouchMoved(x += dx, y += dy);
      Frames();
    }
    Touch::OnSingleTouchEnd(x, y, true);
    Touch::OnSingleTouchEndIgnoreUI(x, y, true);
  }
  // Where he sees a house.
  void Tap(int64_t id) {
    const Sight house = Root() ? See(Root()->GetModel(id)) : Sight();
    // If there is no home, house.seen is false and the line returns before Root() is used. A
    // building site that is already up would make the result of the tap unclear.
    if (!house.seen || Root()->CurrentState() != Expanded || distance_ > 15 || host::GameObject::Find("BuildingSite")) return;
    const Vec3 point = Eye().WorldToScreenPoint(house.at);
    // While loads are slow, the building site couldn't be expected at once, so there is no tap
    // then.
    if (point.x < 0 || point.x > kWidth || point.y < 0 || point.y > kHeight || !loads_) return;
    Tell("tap house {0}", id);
    // Read before the tap. A Manor is fully grown and must not get a building site, any other
    // house must: both "grown with a site" and "not grown without one" are complaints.
    const bool isGrown = Root()->GetModel(id)->ModelParam.ResName() == "Manor.prefab";
    HomeMod::Inst().TakesTap({point.x, point.y});
    if (isGrown == (host::GameObject::Find("BuildingSite") != nullptr)) Complain("the tap misses the house");
  }
  // The player's builders have finished a house.
  void Build() {
    // One time in three, and only while there is a home, the wall is built up in place of a house.
    if (CollapsibleModel* wall = Root() && !Below(3) ? Root()->GetModel(kWall) : nullptr) {
      Tell("build the wall up");
      return wall->SwitchModel("HomeWall.prefab", 0, {});
    }
    auto* house = MapMainFix::CastleHomeSwitchMod_FindHomeBuilding(kFirstHouse + Below(2), true);
    if (!house) return;
    const char* name = Any({"House.prefab", "Manor.prefab", "Cottage.prefab"});
    const bool inPlace = Maybe();
    excused_ = 30;  // it may still be rising, and then begins anew
    Tell(inPlace ? "change a house to {0}" : "switch a house to {0}", name);
    inPlace ? house->ChangeRes(name, 0, {}) : house->SwitchRes(name, 0, {});
  }
  // The studio's half has buildings of its own, at places beside the castle.
  struct Hut {
    // What the player wants of a building, kept apart from its model: the model goes with the
    // home, and Found makes it anew from this.
    std::string name;
    Vec3 at{0};
    bool hidden = false;
    // changed counts the frames since the last change, and WatchHuts leaves the first five alone.
    // jumps counts down the frames in which the hut may be off its place.
    int changed = 0, jumps = 0;
  };
  // Puts the huts into a home that has come or been refreshed. It may run any number of times,
  // since a model with a Version stands already. Those pulled down are gone from huts_ and so
  // don't come back.
  void Found(Collapsiable::CollapsibleRoot* root) {
    for (const auto& [id, hut] : huts_) {
      root->GetOrCreateNode(kBuildings, "", true);
      CollapsibleModel* model = root->GetOrCreateModel(id, kBuildings);
      if (model->Version > 0) continue;
      model->ModelParam.ResName(hut.name);
      model->ModelParam.LocalPosition(hut.at);
      model->Version = 1;
      model->UseAutoGenKey = true;
      if (hut.hidden) model->SetVisibleByPosition(false);
      // In a closed home the model is only prepared. Shown there, it would stand beside the
      // castle, and WatchHuts complains of that.
      if (root->CurrentState() == Expanding || root->CurrentState() == Expanded) model->Show();
    }
  }
  void Settle() {
    const int64_t id = kFirstHut + Below(4);
    // Has to be asked before huts_[id], which creates the entry.
    const bool isNew = !huts_.contains(id);
    Hut& hut = huts_[id];
    hut.changed = 0;
    auto* root = Root();
    CollapsibleModel* model = root ? root->GetModel(id) : nullptr;
    if (isNew) {
      hut.name = Any({"House.prefab", "Cottage.prefab"});
      hut.at = Vec3(3, 0, Below(4));
      Tell("found {0}, a {1}", id, hut.name);
      // Without a home the hut just waits in huts_ until Found is called for one.
      return root ? Found(root) : void();
    }
    if (!Below(4)) {
      Tell("pull {0} down", id);
      // From here on the reference hut is no longer valid, so only id and model are used.
      huts_.erase(id);
      return model ? model->Node->RemoveModel(model) : void();
    }
    if (!model) return;
    enum { kShowOrHide, kMove, kChange, kSwitch, kJump };
    switch (Any({kShowOrHide, kMove, kChange, kSwitch, kJump})) {
      case kJump:
        Tell("{0} jumps", id);
        // DoJump lifts it off its place on purpose, so WatchHuts doesn't look at it for 15 frames.
        hut.jumps = 15;
        return model->DoJump(1, 0.5f);
      case kShowOrHide:
        Tell("{0} {1}", hut.hidden ? "show" : "hide", id);
        hut.hidden = !hut.hidden;
        return model->SetVisibleByPosition(!hut.hidden);
      case kMove:
        if (hut.hidden) return;
        hut.at = Vec3(4, 0, Below(4));
        Tell("put {0} to {1}", id, hut.at.z);
        model->ModelParam.LocalPosition(hut.at);
        return model->RefreshPosition();
      case kChange:
        hut.name = Any({"House.prefab", "Cottage.prefab"});
        Tell("make {0} a {1}", id, hut.name);
        return model->ChangeModel(hut.name, 0, {});
      case kSwitch:
        hut.name = Any({"House.prefab", "Cottage.prefab"});
        Tell("turn {0} into a {1}", id, hut.name);
        return model->SwitchModel(hut.name, 0, {});
    }
  }
  // The town of the player's neighbour, as the studio's half shows it to guests.
  static Collapsiable::CollapsibleRoot* NeighboursRoot() {
    // Null until the neighbour's castle is loaded and visible, in the same way as Root for the
    // player's own.
    auto* castle = dynamic_cast<MapCastle*>(MapObjMgrMod::Inst().GetMapObj(kStranger));
    return castle && castle->Content() && castle->IsLoadedAndVisible() ? castle->Content()->GetCollapsibleRoot() : nullptr;
  }
  // Opens the neighbour's town with a single house, or folds it if the house is there already.
  void Visit() {
    auto* root = NeighboursRoot();
    if (!root) return;
    if (auto* house = root->GetModel(kNeighbours)) {
      Tell("the neighbour's town folds");
      return house->Node->RemoveModel(house);
    }
    Tell("the neighbour's town opens");
    visited_ = 0;
    root->GetOrCreateNode(kBuildings, "", true);
    CollapsibleModel* house = root->GetOrCreateModel(kNeighbours, kBuildings);
    house->ModelParam.ResName("House.prefab");
    house->ModelParam.LocalPosition({2, 0, 0});
    house->Version = 1;
    house->Show();
  }
  void WatchNeighbour() {
    auto* root = NeighboursRoot();
    CollapsibleModel* house = root ? root->GetModel(kNeighbours) : nullptr;
    // Frames without the house, or with slow loads, start the count again.
    if (!house || !loads_) return void(visited_ = 0);
    const Sight sight = See(house);
    // Two unseen frames in all are let pass after the opening; the third is a complaint.
    if (!sight.seen && ++visited_ > 2) Complain("the neighbour's house is gone");
    if (sight.seen && glm::distance(sight.at, root->LocalPosToWorldPos({2, 0, 0})) > 0.01f)
      Complain("the neighbour's house has moved");
    // The player's castle gives way to the hall when his town opens, but the neighbour's has to
    // stay, with its lamps, while the house stands beside it. If there is no castle to judge,
    // value_or keeps this quiet.
    if (LampsAreOut(root->GetModel(kStranger)).value_or(false)) Complain("the neighbour's castle has no lamps");
    if (!See(root->GetModel(kStranger)).seen && module.ViewLod <= 2) Complain("the neighbour's castle is gone");
  }
  // The seats of a trial show while the player drags a troop, also beside his town.
  void Trial() {
    if (!trial.IsInInstance) {
      Tell("a trial begins");
      trial.Start();
      trial.EnterInstance(0, 1, InstanceTypeDefine::IPT_Prairie);
      trial.SeatMgr->LoadCreateSeat();
      // The assignment is also the argument: the trial begins with no troop dragged, and each
      // later call turns drags_ over and passes on the new value.
      return trial.SeatMgr->RefreshVisible(drags_ = false);
    }
    if (Below(3) == 0) {
      Tell("the trial ends");
      return EndTrial();
    }
    Tell(drags_ ? "let the troop go" : "drag a troop");
    trial.SeatMgr->RefreshVisible(drags_ = !drags_);
  }
  // Does nothing outside a trial, so Play and the destructor can call it whatever the steps have
  // done.
  void EndTrial() {
    if (trial.IsInInstance) {
      trial.ExitInstance();
      trial.Dispose();
    }
  }
  // Compares each hut with its entry in huts_. That it shows when it shouldn't is wrong at once.
  // That it is gone, out of place or of the wrong look counts only after five quiet frames.
  void WatchHuts(Collapsiable::CollapsibleRoot& root, bool open) {
    for (auto& [id, hut] : huts_) {
      CollapsibleModel* model = root.GetModel(id);
      const Sight sight = See(model);
      if (sight.smokesAlone) Complain(Format("{0} doesn't smoke as it shows", id));
      // The second half is there to count down; it is true whenever the first is.
      if (hut.jumps > 0 && hut.jumps--) continue;
      // A hidden hut may still have an active model, as long as that is tiny or 50 or more away
      // from the home.
      if (sight.seen && (!open || (hut.hidden && sight.size > 0.05f && glm::distance(sight.at, root.Position()) < 50)))
        Complain(Format("{0} shows", id));
      if (!loads_ || !open) hut.changed = 0;
      if (hut.hidden || hut.changed++ < 5) continue;
      if (!sight.seen) return Complain(Format("{0} is gone", id));
      const Vec3 way = sight.at - model->Node->LocalPosToWorldPos(hut.at);
      // Only too great a height is wrong; a hut may lie below its place, as when the ground sinks
      // with the castle.
      if (std::hypot(way.x, way.z) > 0.01f || way.y > 0.05f)
        Complain(Format("{0} is {1}, {2}, {3} away from its place", id, way.x, way.y, way.z));
      // The object is named after its prefab: "House.prefab" is cut to "House", which
      // "House(Clone)" starts with.
      if (!model->TryGetGameObject()->Name().starts_with(hut.name.substr(0, hut.name.find('.'))))
        Complain(Format("{0} is a {1}", id, model->TryGetGameObject()->Name()));
    }
  }
  void Grow() {
    auto& castle = *castle_->Castle();
    castle.Lv(1 + Below(2));
    castle.GiantsLv(Below(3));
    // Fire and smoke are drawn separately, so the castle may have both, one or neither. Watch
    // holds IsFire against the fire that is really seen.
    castle.BitState(Below(2) << CastleSt_Fire | Below(2) << CastleSt_Smoke);
    castle.DressUpInfosList({MapObjDressUpInfo::New()});
    castle.DressUpInfosList()[0]->DressType("MainCity");
    // One time in three the palace, otherwise no dress.
    castle.DressUpInfosList()[0]->DressId(Below(3) ? "" : "palace");
    Tell("level {0}, gun {1}, bits {2}, dress {3}", castle.Lv(), castle.GiantsLv(), castle.BitState(),
         castle.DressUpInfosList()[0]->DressId());
    Change(castle_);
  }

  // Null while the castle is away, still loading or invisible. It is asked for anew each time
  // because a step, or even a single frame, may bring another castle and home.
  static Collapsiable::CollapsibleRoot* Root() {
    MapCastle* own = MapCastle::MyCastle;
    return own && own->Content() && own->IsLoadedAndVisible() ? own->Content()->GetCollapsibleRoot() : nullptr;
  }
  // The server answers each view, and the studio's half shows the plates of the town or those of the map.
  void Serve() {
    // A root is active if its side matches the player's: one with activeInHome shows while he is
    // InHome, one without it while he is elsewhere.
    for (const auto& root : heads.UI3DRootConfigs)
      if (root && !root->ignoreHomeState)
        heads.SetUIRootActive(root->type, root->activeInHome == (GameState::HomeState() == EHomeState::InHome));
    if (Sent<CSReqSimpleMapData>().empty()) return;
    // Both replies carry the number of the same request, the simple one first.
    const int32_t serial = registry.RequestingSerialNum();
    const Records records{castle_, stranger_};
    Recv(SimpleReply(serial, records));
    Recv(FullReply(serial, records));
  }
  void EndLoads() {
    // With fast loads, what has been asked for is there before the frame is drawn, so Watch can
    // demand it almost at once.
    if (loads_) Until([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
  }
  // Keeps the first complaint alone, as later ones are mostly its consequences. An empty text is
  // ignored, so Watch can pass on WrongPlate's answer unasked.
  void Complain(const std::string& what) {
    if (wrong_.empty() && !what.empty()) {
      wrong_ = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }
  // A model shows if its object is active, lies below a height of 5000 and has an enabled renderer
  // with a material or, having no renderer, an enabled ScenePrefabInfo. Whatever has a
  // Common_effect child needs a renderer too, since its smoke is compared with that.
  static Sight See(CollapsibleModel* model) {
    host::GameObject* go = model ? model->TryGetGameObject() : nullptr;
    if (!go || !go->ActiveInHierarchy()) return {};
    auto* renderer = go->GetComponent<host::Renderer>();
    auto* wall = go->GetComponent<ECS::ScenePrefabInfo>();
    const Vec3 at = go->transform()->Position();
    const host::Transform* smoke = go->transform()->Find("Common_effect");
    return {(renderer ? renderer->Enabled() && renderer->SharedMaterial() : wall && wall->Enabled()) && at.y < 5000, at,
            go->transform()->LossyScale().x, smoke && smoke->gameObject()->ActiveInHierarchy() != renderer->Enabled()};
  }
  // Once all is done that comes before drawing.
  void Watch() {
    Complain(WrongPlate());
    // Comes before the question for the player's own home, since the neighbour's town doesn't
    // depend on it.
    WatchNeighbour();
    MapCastle* own = MapCastle::MyCastle;
    Collapsiable::CollapsibleRoot* root = Root();
    if (!root) {
      // With the castle away, the last sights are forgotten; otherwise its return would be
      // measured against the place where it was.
      main_ = {};
      return parts_.clear();
    }
    const float distance = map->Active->currentKnow.ViewDist, moved = std::abs(distance - std::exchange(distance_, distance));
    const eCollapsibleState state = root->CurrentState();
    const Sight castle = See(root->GetModel(own->id)), hall = See(root->GetModel(kHall));
    // BeforeExpanding still counts as closed: the castle shows and the town doesn't.
    const bool open = state == Expanding || state == Expanded, far = module.ViewLod > 2 || distance > 60;
    if (castle.seen && hall.seen) Complain("the castle shows twice");
    // One of the two has to be seen. Two frames with neither are let pass, the third is a
    // complaint.
    if (castle.seen || hall.seen || far || !loads_) changed_ = 0;
    else if (++changed_ > 2) Complain("the castle is gone");  // its old look goes before the new one has come
    // Wall, floor and houses show exactly while the home is open. With slow loads they may be
    // absent from an open town, but never show in a closed one.
    for (int64_t id = kWall; id < kEnd; ++id)
      if (root->GetModel(id) && See(root->GetModel(id)).seen != open && (loads_ || !open))
        Complain(Format("{0} {1} in state {2}", id, open ? "doesn't show" : "shows", int(state)));
    WatchGun(*own, *root, castle);
    // Wrong are a visible castle with its lamps out and a hidden one with its lamps on. Without an
    // answer from LampsAreOut neither case applies.
    if (LampsAreOut(root->GetModel(own->id)) == castle.seen) Complain("the castle's lamps aren't seen with it");
    // What glows or smokes on the castle isn't hidden with it.
    if (state == Expanded)
      for (auto* particles : own->Content()->MainGO()->GetComponentsInChildren<host::ParticleSystem>())
        if (particles->gameObject()->ActiveInHierarchy())
          Complain("the castle's " + particles->transform()->Parent()->Name() + " shows in the town");
    const bool rests = (state == Expanded || (state == Collapsed && castle.seen)) && loads_ && module.ViewLod <= 2;
    // A fire belongs only on a castle that burns and is closed; in the open town there is none.
    // More than five wrong frames in a row are needed, since the effect comes and goes a little
    // later than the state.
    unlike_ = rests && Burns(*own, "Fire") != (own->IsFire() && state == Collapsed) ? unlike_ + 1 : 0;
    if (unlike_ > 5) Complain(own->IsFire() ? "the burning castle has no fire" : "the castle burns on");
    // The castle may have sunk because of a battle when the town opens. It has 20 frames to come
    // up again.
    sunk_ = state == Expanded && hall.at.y < 105 ? sunk_ + 1 : 0;
    if (sunk_ > 20) Complain(Format("the town lies at {0}", hall.at.y));
    // Neither its preparation nor its opening may stick.
    const bool passing = state == BeforeExpanding || (state == Expanding && (distance < 12.9f || distance > 22.1f));
    // Between 12.9 and 22.1 the camera's distance decides how far the town is open, so Expanding
    // may last there as long as the player likes. Elsewhere it has 50 frames, as has
    // BeforeExpanding anywhere.
    stuck_ = passing && loads_ ? stuck_ + 1 : 0;
    if (stuck_ > 50) Complain(Format("the home sticks in state {0} at {1}", int(state), distance));
    const EHomeState home = GameState::HomeState();
    // Only the two resting states are tied to the player's; while the home opens or folds, either
    // may be ahead.
    if ((state == Expanded && home != EHomeState::InHome) || (state == Collapsed && home == EHomeState::InHome))
      Complain(Format("the player is in state {0}, with his home in state {1}", int(home), int(state)));
    // The hall, if seen, is followed as if it were the castle, so the change from one to the other
    // must happen at the same place and size. This call has to stay ahead of WatchLight and
    // WatchTown: it renews pace_, turns_ and excused_, which they use.
    WatchCastle(hall.seen ? hall : castle, state, distance, moved);
    WatchHuts(*root, open);
    WatchLight(state == Expanded, state == Expanded || state == Collapsed);
    WatchTown(*root);
  }
  // Has three answers: out, lit, or none if there is no active castle with lamps to look at.
  static std::optional<bool> LampsAreOut(CollapsibleModel* castle) {
    host::GameObject* go = castle ? castle->TryGetGameObject() : nullptr;
    auto* lamps = go && go->ActiveInHierarchy() ? go->GetComponent<Velkin::BigSceneFx::CSTimeOfDayPrefab>() : nullptr;
    return lamps ? std::optional(lamps->ForceHide()) : std::nullopt;
  }
  // The gun has a fire of its own.
  static bool Burns(const MapCastle& own, const std::string& effect) {
    for (auto* part : own.Content()->MainGO()->GetComponentsInChildren<host::Transform>())
      if (part->Name() == effect + "(Clone)" && part->Parent()->Name() != "Muzzle" && part->gameObject()->ActiveInHierarchy())
        return true;
    return false;
  }
  void WatchGun(const MapCastle& own, Collapsiable::CollapsibleRoot& root, const Sight& castle) {
    const Sight gun = See(root.GetModel(kGun));
    // Whenever no gun is due, or loads are slow, or the view is too far, the count goes back to 0.
    const bool armed = own.GunLevel() == 2 && loads_ && module.ViewLod <= 2;
    const bool right = gun.seen == castle.seen && (!gun.seen || glm::distance(gun.at, castle.at) < 0.01f);
    guns_ = armed && !right ? guns_ + 1 : 0;
    if (guns_ > 3) Complain(gun.seen ? "the gun stands alone" : "the gun is gone");
  }
  // How much may change in one frame. With the camera at rest it is 0.01, or 0.3 in the frame in
  // which the home changes its state. A camera moving by 1 in each frame brings pace_ towards 2,
  // as 2 / 2 + 1 is 2, and so the limit towards 0.25.
  float Step() const { return 0.12f * pace_ + (turns_ ? 0.3f : 0.01f); }
  // What has been seen in the frame before may move and grow only with the camera.
  void WatchCastle(const Sight& main, eCollapsibleState state, float distance, float moved) {
    // The player may come near without opening it, and its town may load late.
    pace_ = pace_ / 2 + moved;
    turns_ = std::exchange(state_, state) != state;
    // Renewed in each frame as long as this lasts, so that the leap with which the home catches up
    // afterwards is excused too.
    if (state == Collapsed ? distance < 22 : state == BeforeExpanding && ++late_ > 3) excused_ = 8;
    if (state != BeforeExpanding) late_ = 0;
    if (turns_ && state == Collapsed && std::exchange(moves_, false)) excused_ = 8;  // its open town has folded first
    // An excuse of 8 covers this frame and the next seven. In the eighth it reaches 0, and
    // WatchLight and WatchTown, which come later in the frame, already judge again.
    if (excused_ > 0) --excused_;
    else if (const float step = Step(); main.seen && main_.seen) {
      const float grown = std::abs(main.size - main_.size), went = Way(main, main_);
      if (grown > step) Complain(Format("the castle grows from {0} to {1} at {2}", main_.size, main.size, distance));
      if (went > step) Complain(Format("the castle hops by {0} at {1}", went, distance));
    }
    // Kept also in excused frames, so that the first judged one is compared with the one just
    // before it.
    main_ = main;
  }
  // Its houses grow out of the castle as the camera comes down.
  void WatchTown(Collapsiable::CollapsibleRoot& root) {
    std::map<int64_t, Sight> parts;
    for (int64_t id = kWall; id < kEnd; ++id)
      if (const Sight part = See(root.GetModel(id)); part.seen) {
        // Only a part seen in both frames is compared; one that has just appeared has nothing to
        // be held against.
        parts[id] = part;
        if (auto before = parts_.find(id); before != parts_.end() && !excused_ && loads_) {
          // Eight times the castle's limit, because the houses travel from the castle to their
          // places while it hardly moves. At rest that is 0.08.
          if (Way(part, before->second) > 8 * Step()) Complain(Format("{0} hops by {1}", id, Way(part, before->second)));
          if (id != kWall && std::abs(part.size - before->second.size) > Step())
            Complain(Format("{0} grows from {1} to {2}", id, before->second.size, part.size));
        }
      }
    // Replaced as a whole, so a part that has gone is forgotten and may reappear elsewhere.
    parts_ = parts;
  }
  // The map's and the town's light blend into each other, as day and night do.
  void WatchLight(bool atHome, bool rests) {
    using namespace Velkin::BigSceneFx;
    auto* user = AmbientMgr::Inst().AmbinetUser();
    if (!user || !user->DefaultLight) return;
    const host::Color now = user->DefaultLight->Color(), before = std::exchange(light_, now);
    const float step = std::max({std::abs(now.r - before.r), std::abs(now.g - before.g), std::abs(now.b - before.b)});
    // Allows for the camera's movement and the time gone by: with the camera at rest, a frame of
    // 0.5 s may change a colour by 0.25 + 0.05 = 0.3.
    if (step > 0.15f * pace_ + 0.5f * host::Clock::DeltaTime() + 0.05f && !excused_)
      Complain(Format("the light jumps by {0}", step));
    const bool isNight = TimeOfDayMgr::Inst().CurrentTime() == ETimeOfDay::Night;
    if (!rests || std::exchange(isNight_, isNight) != isNight) dusk_ = 0;
    // The assets are coloured so that red means day and green means the town: Day has red alone of
    // the two, Home both, HomeNight green alone, Night neither. That must hold once the home has
    // rested for 4 s in the same part of the day.
    if ((dusk_ += host::Clock::DeltaTime()) > 4 && (now.r > 0.5f == isNight || now.g > 0.5f != atHome))
      Complain(Format("the light is {0} {1} {2}, {3} at {4}", now.r, now.g, now.b, atHome ? "at home" : "outside",
                      isNight ? "night" : "day"));
  }
  // It may sink or rise slowly.
  static float Way(const Sight& from, const Sight& to) {
    const Vec3 way = to.at - from.at;
    // Sideways the whole way counts; of the height, 2.5 a second are free. In a frame of 0.1 s a
    // drop of 0.4 counts as 0.15. The result is never negative, as the sideways part isn't.
    return std::max(std::hypot(way.x, way.z), std::abs(way.y) - 2.5f * host::Clock::DeltaTime());
  }

  // Without a map.
  std::string InUse() {
    // Thirty frames of 0.2 s, 6 s in all, let effects and timers run out that end by themselves;
    // what is counted after that has stayed.
    Frames(30, 0.2f);
    FinishLoads();
    Frames();
    int handles = 0;
    for (int handle = 1; handle < 3000; ++handle) handles += VF::GetSafeObj(handle) != nullptr;
    return Format("{0} handles, {1} effects, {2} timers", handles, Zarn::Effect::EffectMgr::Inst().PlayingCount(),
                  VlkGame::TimerMod::Functions().size());
  }

  // Of the closed castle, and of the open town.
  std::string Picture() {
    std::string picture;
    // Both pictures start from far above the castle, so where the steps left the camera makes no
    // difference.
    MapPlay::Inst().GoTo({kStart.x, kStart.z}, 120, "");
    // Twice, because what the first wait brings may ask for further loads.
    Settled();
    Settled();
    // Closed first, then open, so the player is in his town when this returns.
    for (bool inside : {false, true}) {
      inside ? HomeMod::Inst().Enter() : MapPlay::Inst().GoHome();
      Settled();
      Settled();
      auto* root = home.GetCollapsibleRoot(MapCastle::MyCastle->id);
      // The distance is rounded, so a tiny difference in the camera's way doesn't count as another
      // look.
      picture += Format("\n    {0}: state {1}, {2} away", inside ? "open" : "closed", int(root->CurrentState()),
                        std::round(Control().ViewDist()));
      // The huts aren't among these ids; WatchHuts judges them in each frame. A part that doesn't
      // show is left out of the text, and so makes it differ.
      std::vector<int64_t> ids{MapCastle::MyCastle->id, kGun};
      for (int64_t id = kHall; id < kEnd; ++id) ids.push_back(id);
      for (int64_t id : ids)
        if (const Sight part = See(root->GetModel(id)); part.seen)
          picture += Format(", {0} at {1} {2} {3} of {4}", id, part.at.x, part.at.y, part.at.z, part.size);
      // These two belong to the whole scene and not to a part of the castle, so traces left there
      // by the town wouldn't be found in the list above.
      picture += Format(", grass {0}, layers {1}", host::Shader::Globals().GetFloat("_GrassShrink"), Eye().CullingMask());
    }
    return picture;
  }

  InstanceObjMod& trial = InstanceObjMod::Inst();
  Collapsiable::CollapsibleMod& home = Collapsiable::CollapsibleMod::Inst();
  static inline double past_ = 0;  // of earlier histories: no clock may go back
  double began_ = 0;
  const int seed_;
  host::entities::World world_{host::entities::kDefaultWorld};  // the townsfolk's
  // The steps change this one castle_ for the whole history, and TellHome, Change and Serve send
  // it. The stranger's castle stays as it is.
  const Held<MapObject> castle_ = Castle(kPlayer), stranger_ = Castle(kStranger, 12);
  std::map<int64_t, Hut> huts_;
  // loads_ says whether EndLoads finishes the loads in each frame.
  bool loads_ = true, drags_ = false;
  bool moves_ = false;  // the castle, once its town has folded
  int visited_ = 0;
  // The camera's distance in the frame watched last; Watch gets its speed from it, and Tap asks it
  // whether the houses are near enough.
  float distance_ = 0;
  float pace_ = 0;      // of the camera
  bool turns_ = false;  // the home has just changed its state
  // All but the last count frames in a row in which something wasn't as it should be, and a
  // complaint or excuse follows only beyond a limit. excused_ runs the other way, down to 0.
  int guns_ = 0, unlike_ = 0, sunk_ = 0, stuck_ = 0, late_ = 0, changed_ = 0, excused_ = 0;
  eCollapsibleState state_ = None;
  int leaving_ = 0;  // those who wait for the player to leave the town
  host::Color light_;
  bool isNight_ = false;
  float dusk_ = 0;  // how long the light should have been the same
  Sight main_;
  std::map<int64_t, Sight> parts_;
  // The first complaint, and after it the differences found at the end. It isn't emptied between
  // calls, so a History is good for one Play.
  std::string wrong_;
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words, kLength); }
