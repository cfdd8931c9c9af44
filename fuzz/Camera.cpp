// Does the map's camera obey, whatever came before? It goes through a random history of fingers, flights, stories and other scenes,
// and is watched in each frame. Then it must answer to the same hands as one that has just been put there. fuzz/play starts it.

#include "host/draw/Camera.h"

#include "facade/Audio.h"
#include "facade/Game.h"
#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "fuzz/Seeds.h"
#include "game/GameState.h"
#include "game/input/InputMod.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Format.h"
#include "host/base/Strings.h"
#include "host/device/Screen.h"
#include "host/draw/light/Environment.h"
#include "host/objects/GameObject.h"
#include "host/objects/LivingObjects.h"
#include "host/objects/Transform.h"
#include "host/window/Input.h"
#include "render/camera/CameraMgr.h"
#include "render/quality/QualityMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/BigSceneUtils.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraLodComponent.h"
#include "worldmap/view/camera/CameraPostEffectComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/camera/controllers/CameraPathController.h"
#include "worldmap/view/camera/controllers/StandardSlgCameraController.h"
#include "worldmap/view/testing/ViewRig.h"

namespace {

using namespace Velkin::BigSceneFx;
using host::Format, host::Vec2, host::Vec3, host::Quat;
using SlgGame::InputMod;

// Longest history, in moves. Wander also uses it to space out its random seeds, so steps of
// neighbouring seeds don't overlap: seed 2 uses 60 to 89, seed 3 begins at 90.
constexpr int kLength = 30;
// Rest and Move count time in steps of kStep seconds, not in frames, so a history lasts about as
// long at any frame rate. kLens is the opening given to the timeline's camera, which Lens() then
// expects to see.
constexpr float kStep = 0.04f, kLens = 50;
constexpr auto kSmooth = Interpolation::Method::SimulatedAccelerationAndDeceleration;

// What there is to see, in one frame.
struct Look {
  Vec3 at, euler, eye, lens;
  Vec3 centre, ear, known;  // where the map, the sound and the game take the view to be
  float distance, fog;
  int level;

  // Packs each part into a Vec3, so that Frame can test them all for bad numbers and Difference
  // can compare them all with one loop. The euler angles are left out; WatchHands compares those
  // itself.
  std::vector<std::pair<const char*, Vec3>> Parts() const {
    return {{"view", at},
            {"camera", eye},
            {"distance, level of detail and fog", {distance, level, fog}},
            {"lens", lens},
            {"centre of the map's view", centre},
            {"place of the ear", ear},
            {"view that the game was told of", known}};
  }
};

// Each rig opens it anew.
struct BuiltInAssets {
  // As the first base of Traveller this is destroyed last, so the bundle goes only after the rig
  // and its objects are gone.
  ~BuiltInAssets() { host::DestroyNow(host::BuiltIn::Bundle()); }
};

// Plays one random history on a map of its own. Each move ends up in Frame, which advances the
// game, compares the view before and after, and keeps the first fault in wrong. Wander plays the
// moves and settles everything; Answers then records a fixed set of gestures that a second
// Traveller with the same seed can repeat.
class Traveller : BuiltInAssets, public ViewRig, public RandomHistory {
 public:
  // The seed picks the frame rate: 0 gives 25 frames a second, 1 gives 60, 2 gives 240, 3 gives 25
  // again. Travellers with equal seeds therefore record equally many frames, which Difference
  // relies on.
  explicit Traveller(int seed) : ViewRig(Qualities()), seed_(seed), frame_(1 / std::array{25.0f, 60.0f, 240.0f}[size_t(seed) % 3]) {
    host::GameObject::Create("input")->AddComponent<Fingers>();
    InputMod::Inst().Start();
    InputMod::Inst().EnableTwoTouchRotate = true;
    MapLodProfiles& levels = *profile->lodProfile;
    levels.ZoomingSpeedCurve = Line({8, 2}, {410, 100});
    levels.CameraFOVCurve = Line({8, 20}, {410, 30});
    levels.LinearFogStartCurve = Line({8, 30}, {410, 400});
    levels.LinearFogEndCurve = Line({8, 200}, {410, 1500});
    profile->enableRebound = profile->EnableProhibitAreaZooming = true;
    profile->reboundTime = 0.3f;
    town_->useWorldBounds = true;
    town_->WorldMax = Vec2(100);
    town_->initViewPos = {50, 50, 0};
    town_->initViewDistance = 20;
    town_->limitDist = true;
    town_->minDist = 5;
    town_->maxDist = 30;
    town_->cullingMask = -1;
    SlgGame::Facade::Audio::SetListenerPosition = [this](const Vec3& at, float distance) { ear_ = at; };
    // known_ is put together from two events: x and z are the place on the map, while y holds the
    // distance of the camera and not a height.
    profile->OnViewPosChanged += [this](float x, float z, float, float) {
      known_.x = x;
      known_.z = z;
    };
    profile->OnCameraDistChanged += [this](float distance) { known_.y = distance; };
    SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
    SetUp();
    Part<CameraProfileComponent>().ApplyProfile(profile);
    Rest(2);
    // Counted only once the map has settled, as the measure for Calm, which complains of whatever
    // has become more by the end.
    things_ = Things();
  }
  // Input is reset and a few frames pass while everything is still connected. Then the static
  // hooks are cleared, because their lambdas hold this and would outlive the object.
  ~Traveller() override {
    host::Input::Reset();
    Frames(5);
    Wire(false);
    InputMod::Inst().Dispose();
    SlgGame::CameraMgr::IsInnerCityCamera(false);
    Facade::Camera::OnCameraStartMoving = nullptr;
    SlgGame::Facade::Audio::SetListenerPosition = nullptr;
  }

  // The generator is seeded anew for each step, so leaving a step out doesn't shift the draws of
  // those after it. With seed 2, step 5 starts from 65 whether or not step 4 was taken.
  void Wander(const std::vector<bool>& steps) {
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step]) Take();
    Calm();
  }
  // Goes there at once.
  void Begin(const Look& look) {
    // Main passes the first look of the other Traveller's answers, so both begin from the same
    // place, distance and angle.
    Control().ResetPos(look.at, look.distance, host::FromEuler(look.euler));
    Rest(2);
  }
  // A drag, a pinch, a flight and a rest.
  std::vector<Look> Answers() {
    // While answers_ holds a list, Frame appends each look to it. At 25 frames a second the list
    // ends up with 83 looks: the one before the first touch, and one for each frame of the
    // gestures below.
    answers_.emplace();
    // Needed for a fresh Traveller, which hasn't been through Calm: otherwise the arrival of the
    // flight below could set off a random deed.
    calm_ = true;
    answers_->push_back(Now());
    Touch(0, host::TouchPhase::Began, {500, 300});
    Move({{25, -12}}, 8);
    Lift(0);
    Rest(20);
    Touch(0, host::TouchPhase::Began, {500, 300});
    Touch(1, host::TouchPhase::Began, {700, 500});
    Move({{-9, 18}, {7, -25}}, 8);
    Lift(0);
    Lift(1);
    Rest(10);
    Fly({520, 105, 480}, 60, 0.5f, CameraActionPlayMode::StopOthers);
    Rest(30);
    // Moves the list out and leaves answers_ empty, which also ends the recording.
    return *std::exchange(answers_, {});
  }

  // Stays empty while all is well, and holds only the first complaint, since later ones may just
  // follow from it.
  std::string wrong;

 private:
  // The game's modules come after the engine's.
  struct Fingers : host::Component {
    unsigned Passes() const override { return host::kFixedUpdate | host::kUpdate; }
    void FixedUpdate() override { InputMod::Inst().FixedUpdate(); }
    // The deed is taken out before it is called, so it runs once, in the middle of a frame, as
    // when the game's own code ends a show.
    void Update() override {
      InputMod::Inst().Update();
      std::exchange(deed, nullptr)();
    }
    static inline Action<> deed;
  };
  // A target that never stands still: each time it is asked for its place it goes 0.1 further
  // along x, so ten questions take it 1 away.
  struct Walker : IPosition {
    explicit Walker(const Vec3& from) : at(from) {}
    bool GetUpdatePosition(Vec3& position) override {
      position = at += Vec3(0.1f, 0, 0);
      return true;
    }
    Vec3 at;
  };
  // The files the rig finds in place of real assets: the prefab that the orbit in Show asks for,
  // and one profile for each quality level. Doubled braces come out of Format as single ones.
  static Files Qualities() {
    Files files{{"rigs/Orbit.prefab", R"({"components": {"VirtualCamera": {"followOffset": [0, 6, -9], "orbitSpeed": 20}}})"}};
    for (auto [name, margin] : {std::pair("Low", 30), {"Medium", 60}, {"High", 150}})
      files.push_back({Format("map/BigSceneQualityProfiles_{0}.asset", name),
                       Format(R"({{"BigSceneQualityProfiles": {{"Lod3Distance": {0}}}}})", margin)});
    return files;
  }
  // Both keys get the slope of the straight line as their tangents, so the curve doesn't bend
  // between them. From {8, 20} to {410, 30} the value at 209, halfway, is 25. The two x must
  // differ, or the slope divides by zero.
  static host::AnimationCurve Line(Vec2 from, Vec2 to) {
    const float slope = (to.y - from.y) / (to.x - from.x);
    return {{{from.x, from.y, slope, slope}, {to.x, to.y, slope, slope}}};
  }
  // As the map's screen does once the map is loaded.
  void SetUp() {
    Wire(true);
    Part<CameraPostEffectComponent>().UpdateTouchZoomingSpeed(true);
    Hands().SetZoomingProhibitArea(76, 105, 75, 106, 0.3f);
    Ordinary();
  }
  // What the game may have asked for otherwise.
  void Ordinary() {
    // Town switches between the two places, so it may be called only when the other profile is in
    // use. It comes first because the lines below set limits on the map's own profile.
    if (Part<CameraProfileComponent>().CurrentProfile() != profile.get()) Town();
    profile->minDist = 8;
    profile->maxDist = 410;
    profile->reboundDistMin = 2;
    profile->reboundDistMax = 10;
    profile->maxReboundRange = Vec2(12);
    profile->useDynamicWorldBounds = false;
    profile->WorldMax = Vec2(1000);
    UseOwnCamera();
    Part<CameraLodComponent>().CancelLodLocked();
    Part<CameraPostEffectComponent>().AutoUpdateCameraPara(true);
    stutters_ = false;
    host::Screen::Resize(kWidth, kHeight);
    map->Active->SetQuality(SlgGame::QualityLevel::High);
    Hands().CanClick(true);
    Hands().CanDrag(true);
    Hands().CanZoom(true);
    // Where they lead over land that isn't loaded, flights wait a little.
    Facade::Camera::OnCameraStartMoving = [this](const Vec3&, const Vec3&, const Func<void>& start) {
      // Frame counts this down: 2, 1, 0, and at 0, in the third frame, it lets the flight start.
      // The entry stays in the list and goes on below zero, so it doesn't start a second time.
      departures_.emplace_back(3, start);
    };
    // The settings above may move the view at once, so the next frame isn't held against the
    // fingers.
    jumped_ = true;
  }
  // Connects the touch events to the bridge of the present map, or takes them off again. The
  // events are static, so they have to be taken off before that map is disposed of, as Restart and
  // the destructor do.
  void Wire(bool on) {
    using Touch = SlgGame::Facade::Touch;
    using Bridge = TouchBridgeComponent;
    Bridge* bridge = &Part<Bridge>();
    const SlgGame::Wiring wire{on};
    wire(Touch::OnSingleTouchBegin, {bridge, &Bridge::OnSingleTouchBegin});
    wire(Touch::OnSingleTouchMoved, {bridge, &Bridge::OnSingleTouchMoved});
    wire(Touch::OnSingleTouchEndIgnoreUI, {bridge, &Bridge::OnSingleTouchEnd});
    wire(Touch::OnTouchZoomBegin, {bridge, &Bridge::OnTouchZoomBegin});
    wire(Touch::OnTouchZoomed, {bridge, &Bridge::OnTouchZoomed});
    wire(Touch::OnScrollWheelZoomed, {bridge, &Bridge::OnScrollWheelZoomed});
    wire(Touch::OnTwoTouchRotate, {bridge, &Bridge::OnTwoTouchRotate});
  }
  // Looked up on each call and not kept, because ChangeMap and Restart unload the map in the
  // middle of a history.
  StandardSlgCameraController& Hands() const { return *Control().GetController<StandardSlgCameraController>(); }
  CameraControlCommandQueueComponent& Orders() const { return Part<CameraControlCommandQueueComponent>(); }
  // Only reads. The ear and the known view are what the callbacks were last told, so they show
  // whether the sound and the game were kept up to date with the camera.
  Look Now() const {
    const host::Camera& eye = Eye();
    return {.at = Control().ViewPos(),
            .euler = Control().RotationEuler(),
            .eye = eye.transform()->Position(),
            .lens = {eye.FieldOfView(), eye.NearClip(), eye.FarClip()},
            .centre = map->Active->currentKnow.ScreenCenterGroundPos,
            .ear = ear_,
            .known = known_,
            .distance = Control().ViewDist(),
            .fog = host::Environment::Current().fogEndDistance,
            .level = Part<CameraLodComponent>().CurrentViewLod()};
  }

  void Take() {
    // After the others, the camera may be elsewhere when a show is over.
    constexpr bool kStays = true;
    // The third value marks moves after which the camera must still come back to its old view when
    // a show ends. UseFingers has by far the largest weight, 14 of 45, because drags and pinches
    // need several moves in a row.
    static constexpr Chance<Traveller> kMoves[] = {
        {1, &Traveller::TakeFingers, kStays},
        {1, &Traveller::Sleep, kStays},
        {3, &Traveller::PassTime, kStays},
        {2, &Traveller::TurnWheel},
        {3, &Traveller::FlySomewhere},
        {1, &Traveller::Turn},
        {1, &Traveller::StopFlights},
        {1, &Traveller::JumpSomewhere},
        {2, &Traveller::Follow},
        {2, &Traveller::Show, kStays},
        {1, &Traveller::Town},
        {1, &Traveller::ResizeWindow},
        {1, &Traveller::ChangeQuality},
        {1, &Traveller::ChangeLimits},
        {1, &Traveller::Guide},
        {1, &Traveller::Restart},
        {1, &Traveller::Stutter},
        {1, &Traveller::ChangeCamera},
        {1, &Traveller::LockLevel},
        {1, &Traveller::SwitchLens},
        {1, &Traveller::NarrowBounds},
        {1, &Traveller::FlyToWalker},
        {1, &Traveller::CutShort},
        {1, &Traveller::ChangeMap},
        {14, &Traveller::UseFingers, kStays},
    };
    const auto& move = Draw(kMoves);
    if (!move.marked) {
      // Any other move may rightly change the view during a show, so the look to come back to is
      // forgotten.
      lent_.reset();
      rested_.reset();
    }
    move.Take(*this);
  }
  void TakeFingers() {
    Tell("the phone takes the fingers");
    LoseFingers();
  }
  void Sleep() {
    Tell("the phone sleeps");
    // Reset drops the touches without sending their end, so fingers_ is cleared by hand to agree
    // with it. The frame after it lasts 1 or 20 seconds, like the gap after waking up.
    host::Input::Reset();
    fingers_.clear();
    SlgGame::Facade::Game::OnApplicationFocusLost();
    Frame(float(Any({1, 20})));
  }
  void PassTime() {
    const int steps = 1 + Below(30);
    Tell("{0} steps of time", steps);
    Rest(steps);
  }
  void TurnWheel() {
    const int notches = Below(7) - 3;
    Tell("wheel {0}", notches);
    for (int i = 0; i < std::abs(notches); ++i) Wheel(notches > 0 ? 40 : -40);
  }
  void FlySomewhere() {
    const Vec3 to = Anywhere();
    // From 8 to 107 away, in 0 to 1.9 seconds; a flight that takes no time at all is among the
    // cases.
    const float distance = float(8 + Below(100)), seconds = float(Below(20)) / 10;
    const auto mode = Maybe() ? CameraActionPlayMode::Queued : CameraActionPlayMode::StopOthers;
    Tell("fly to {0}, {1}, {2} from {3} in {4} s{5}", to.x, to.y, to.z, distance, seconds,
         mode == CameraActionPlayMode::Queued ? ", later" : "");
    Fly(to, distance, seconds, mode);
  }
  void StopFlights() {
    if (Maybe()) {
      Tell("stop what flies");
      return Orders().StopCurrent();
    }
    Tell("stop all flights");
    Orders().StopAll();
  }
  void JumpSomewhere() {
    const Vec3 to = Anywhere();
    Tell("jump to {0}, {1}, {2}", to.x, to.y, to.z);
    // Set before the jump, whichever way it is done, so that the next frame doesn't take it for an
    // unexplained movement.
    jumped_ = true;
    enum { kPlaceAndTurn, kDistanceAndTurn, kView, kPlace };
    switch (Any({kPlaceAndTurn, kDistanceAndTurn, kView, kPlace})) {
      case kPlaceAndTurn: return Control().ResetPos(to, 30, host::FromEuler({60, 45, 0}));
      case kDistanceAndTurn: {
        Control().ResetDist(30);
        return Control().ResetRotation({60, 45, 0});
      }
      case kView: return Hands().SetViewPosImmediately(to, true);
      case kPlace: return Control().ResetPos(to);
    }
  }
  void ResizeWindow() {
    const Vec2 size = Any({Vec2(1280, 720), {720, 1280}, {1600, 600}});
    Tell("window {0} x {1}", size.x, size.y);
    // Fingers go before the size changes: one at x 1200 of a window 1280 wide would lie outside
    // one that is 720 wide.
    LoseFingers();
    host::Screen::Resize(int(size.x), int(size.y));
    host::Screen::SafeArea({float(Below(2) * 40), 0, size.x - 60, size.y});
  }
  void ChangeQuality() {
    const auto quality = Any({SlgGame::QualityLevel::Low, SlgGame::QualityLevel::Medium, SlgGame::QualityLevel::High});
    Tell("quality {0}", int(quality));
    map->Active->SetQuality(quality);
  }
  void ChangeLimits() {
    // The least is at most 30 and the most at least 60, so the limits never cross.
    const float least = Any({5.0f, 8.0f, 30.0f}), most = Any({60.0f, 200.0f, 410.0f}), more = float(Below(3) * 5);
    Tell("between {0} and {1}, and {2} more", least, most, more);
    jumped_ = true;
    BigSceneUtils::SetMinMaxViewDist(least, most);
    BigSceneUtils::SetCameraRebound(2, more);
  }
  void Guide() {
    const bool click = Maybe(), drag = Maybe(), zoom = Maybe();
    Tell("a guide lets him click {0}, drag {1}, zoom {2}", click, drag, zoom);
    Hands().CanClick(click);
    Hands().CanDrag(drag);
    Hands().CanZoom(zoom);
  }
  void Stutter() {
    stutters_ = Maybe();
    Tell(stutters_ ? "each frame takes another time" : "the game runs smoothly");
  }
  // Goes to and fro between the two cameras. The first one is remembered in own_ before the
  // change; while own_ is set, Lens expects nothing of the opening.
  void ChangeCamera() {
    Tell(own_ ? "its own camera" : "another camera");
    if (own_) return UseOwnCamera();
    own_ = &Eye();
    map->Camera->ChangeCamera(Prop()->AddComponent<host::Camera>());
  }
  void LockLevel() {
    auto& levels = Part<CameraLodComponent>();
    if (Maybe()) {
      Tell("free levels of detail");
      return levels.CancelLodLocked();
    }
    Tell("a fixed level of detail");
    levels.SetLodLocked(2, 3);
  }
  void SwitchLens() {
    const bool follows = Maybe();
    LoseFingers();
    Tell("lens and fog {0}", follows ? "follow the view" : "stay");
    Part<CameraPostEffectComponent>().AutoUpdateCameraPara(follows);
  }
  void NarrowBounds() {
    Tell("narrower bounds from afar");
    // Bounds that shrink with distance push the view about, so Frame leaves out WatchHands and the
    // check of flights until Ordinary turns this off again.
    profile->useDynamicWorldBounds = true;
    profile->worldMaxDown = Vec2(1000);
    profile->worldMinUp = Vec2(300);
    profile->worldMaxUp = Vec2(700);
  }
  void FlyToWalker() {
    auto walker = std::make_shared<Walker>(Anywhere());
    const bool moves = Maybe();
    Tell("{0} to what walks", moves ? "fly" : "zoom in");
    if (moves) Orders().Push_MoveView(walker->at, 1, -1, kSmooth, walker, IsHome());
    else Orders().Push_Zooming(20, 1, -1, kSmooth, walker);
    Depart(CameraActionPlayMode::Queued);
  }
  void CutShort() {
    Tell("cut short what moves");
    Frame();
    // Set after the frame, because Frame uses up the flag; set before it, it would excuse the
    // wrong frame.
    jumped_ = true;
    Hands().StopMoveView(true);
    Hands().StopZooming(true);
    Hands().StopNormalRotate(true);
    Hands().EndRotateAround(true);
    rested_.reset();
  }
  void ChangeMap() {
    // The way home and the borrowed camera are undone while the old map still exists; Ordinary
    // then sets up the new one like the first.
    if (IsHome()) Town();
    UseOwnCamera();
    Tell("another map");
    map->UnloadBigScene();
    Enter();
    Ordinary();
  }
  // At home the plane is x and y with z at 0; on the map it is x and z, with a height of 105 or,
  // one time in three, 102.
  Vec3 Anywhere() { return IsHome() ? Vec3(Below(100), Below(100), 0) : Vec3(Below(1000), Any({105, 105, 102}), Below(1000)); }
  static bool IsHome() { return SlgGame::CameraMgr::IsInnerCityCamera(); }

  void UseFingers() {
    // Without fingers one always comes. Otherwise 0 adds another if there are fewer than three, 1
    // lifts one, and the rest, as well as 0 with three fingers down, moves them all.
    const int deed = Below(5);
    if (fingers_.empty() || (deed == 0 && fingers_.size() < 3)) {
      // Takes the lowest free number: with fingers 0 and 2 down, the new one is 1.
      int id = 0;
      while (fingers_.contains(id)) ++id;
      const Vec2 at(Below(host::Screen::Width()), Below(host::Screen::Height()));
      Tell("finger {0} comes to {1}, {2}", id, at.x, at.y);
      return Touch(id, host::TouchPhase::Began, at);
    }
    if (deed == 1) {
      const int id = std::next(fingers_.begin(), Below(int(fingers_.size())))->first;
      Tell("finger {0} leaves", id);
      return Lift(id);
    }
    std::vector<Vec2> steps;
    // One step of -30 to 30 pixels each way for each finger, in the order of their numbers, which
    // is how Move hands them out.
    for (size_t i = 0; i < fingers_.size(); ++i) steps.emplace_back(Below(61) - 30, Below(61) - 30);
    const int times = 1 + Below(12);
    std::string way;
    for (const Vec2& step : steps) way += Format(" {0}, {1};", step.x, step.y);
    Tell("they move by{0} {1} times", way, times);
    Move(steps, times);
  }
  void Touch(int id, host::TouchPhase phase, Vec2 at) {
    fingers_[id] = at;
    host::Input::SendTouch(id, phase, at);
    // Removed before the frame runs, so that Frame already counts the fingers without it.
    if (phase == host::TouchPhase::Ended) fingers_.erase(id);
    Frame();
  }
  void Lift(int id) { Touch(id, host::TouchPhase::Ended, fingers_.at(id)); }
  void LoseFingers() {
    for (const auto& [id, at] : std::exchange(fingers_, {})) host::Input::SendTouch(id, host::TouchPhase::Canceled, at);
    Frame();
  }
  // Moves each finger by its step in every kStep seconds, cut to the length of the frame. At 60
  // frames a second a step of 25 pixels becomes about 10.4 a frame, and 8 times take 20 frames.
  // There must be at least as many steps as fingers.
  void Move(const std::vector<Vec2>& steps, int times) {
    const Vec2 corner(host::Screen::Width(), host::Screen::Height());
    // The small remainder allows for rounding; without it a sum that should reach 0 could add one
    // more frame.
    for (float left = float(times) * kStep; left > 0.001f;) {
      const float seconds = Seconds();
      left -= seconds;
      size_t i = 0;
      for (auto& [id, at] : fingers_) {
        const Vec2 to = glm::clamp(at + steps[i++] * (seconds / kStep), Vec2(0), corner);
        // Measured before the touch is sent, with the camera as it still stands. The furthest
        // finger counts, since this is what WatchHands allows the view to move by.
        reach_ = std::max(reach_, glm::distance(Ground(at), Ground(to)));
        host::Input::SendTouch(id, host::TouchPhase::Moved, at = to);
      }
      Frame(seconds);
    }
  }
  // How long the next frame takes.
  float Seconds() { return stutters_ ? Any({0.004f, 0.008f, 0.016f, 0.033f, 0.05f, 0.3f}) : frame_; }
  Vec3 Ground(Vec2 at) const { return Hands().GetTouchPlanePos(int(at.x), int(at.y)); }
  void Wheel(float pixels) {
    // The wheel may change the distance for a while. Frame counts down before it checks, so three
    // frames (2, 1, 0) are excused and the fourth, at -1, is judged.
    zooms_ = 3;
    Part<TouchBridgeComponent>().OnScrollWheelZoomed(640, 360, 0, pixels);
    Frame();
  }

  void Fly(const Vec3& to, float distance, float seconds, CameraActionPlayMode mode) {
    Orders().Push_MoveView(to, seconds, -1, kSmooth, nullptr, IsHome());
    Orders().Push_Zooming_Parallel(distance, seconds, -1, kSmooth);
    Depart(mode);
  }
  // Whoever asked hears of its end, once.
  void Depart(CameraActionPlayMode mode) {
    const int next = Below(10);
    // A flight must call just one of these two, once. If it calls none or both, flying_ isn't 0 at
    // the end and Calm complains.
    const Func<void> ended = [this] { --flying_; };
    const Func<void> arrived = [this, next] {
      --flying_;
      jumped_ = true;
      // Once things are to settle, an arrival starts nothing new; otherwise half of the draws lead
      // on to another flight, a change of place, a show or a jump.
      if (calm_) return;
      if (next < 2) Fly(Anywhere(), 30, 1, CameraActionPlayMode::Queued);
      else if (next == 2) Town();
      else if (next == 3) Show();
      else if (next == 4) Control().ResetPos(Anywhere(), 30);
    };
    // Counted before Execute, since a flight may end within that call. If it is refused, the count
    // is taken back and the commands pushed for it are cleared, lest they go along with the next
    // flight.
    ++flying_;
    if (!Orders().Execute(mode, arrived, ended, Below(5))) {
      --flying_;
      Orders().ClearCurrentCacheCmd();
    }
  }
  void Turn() {
    const float degree = float(Below(360)), pitch = float(40 + Below(40)), seconds = float(1 + Below(20)) / 10;
    const int kind = Below(3);
    Tell("{0} to {1}, {2} in {3} s", kind == 0 ? "turn" : kind == 1 ? "circle" : "circle on", pitch, degree, seconds);
    if (kind == 0) Orders().Push_Rotate({pitch, degree, 0}, seconds, kSmooth);
    else Orders().Push_RotateAround(degree, seconds, kSmooth, kind == 2);
    Depart(CameraActionPlayMode::Queued);
  }
  void Rest(int steps) {
    for (float left = float(steps) * kStep; left > 0.001f;) {
      const float seconds = Seconds();
      left -= seconds;
      Frame(seconds);
    }
  }

  // A march comes along, or goes away.
  void Follow() {
    if (march_) {
      Tell("the march is gone");
      // What is followed can vanish in two ways, destroyed or only switched off, and the camera
      // has to cope with both. One that is switched off stays in props_ until Calm.
      Maybe() ? host::Destroy(march_) : march_->SetActive(false);
      march_ = nullptr;
      return;
    }
    march_ = Prop();
    march_->transform()->Position({Below(1000), 105, Below(1000)});
    const bool closely = Maybe();
    Tell("follow a march{0}", closely ? "" : ", softly");
    if (!closely) {
      Orders().StopCurrent();
      Hands().StartFollowing(march_, nullptr, kSmooth, 0.1f, true);
      return;
    }
    Orders().Push_Following(march_, [this] { Orders().StopCurrent(); }, kSmooth);
    Depart(CameraActionPlayMode::StopOthers);
  }

  // Others have the camera for a while.
  void Show() {
    using Params = CameraControlComponent;
    const Func<void> end = [this] {
      jumped_ = true;
      Control().SetMode(CameraControlMode::StandardSlg);
    };
    if (!InHand()) {
      Tell("the show is over");
      if (calm_) return end();
      // Outside of Calm the show ends from within a frame, in the Update of Fingers, and not
      // between two frames.
      Fingers::deed = end;
      return Frame();
    }
    // The view is remembered only if the camera stood still in the last frame. One still in motion
    // would have gone on, and there would be no fixed view to return to.
    lent_ = rested_ == Eye().transform()->Position() ? std::optional(Now()) : std::nullopt;
    host::Transform* eye = Eye().transform();
    const Vec3 to = Anywhere() + Vec3(0, 30, 0);
    enum { kStory, kTimeline, kFlyOver, kOrbit };
    switch (Any({kStory, kTimeline, kFlyOver, kOrbit})) {
      case kStory: {
        const bool takesAlong = Maybe();
        Tell("a story{0}", takesAlong ? " takes the camera along" : "");
        Control().SetMode(CameraControlMode::Story);
        if (takesAlong) eye->Position(to);
        return;
      }
      case kTimeline: {
        Tell("a timeline");
        auto* other = Prop()->AddComponent<host::Camera>();
        other->transform()->Position(to);
        other->FieldOfView(kLens);
        films_ = true;
        return Control().SetMode(CameraControlMode::Timeline, Params::TimelineModeParams{other});
      }
      case kFlyOver: {
        const bool endsItself = Maybe();
        Tell("a fly-over{0}", endsItself ? " that ends by itself" : "");
        auto path = CameraPath::Get();
        // There and back within a second, so the camera ends where it began. Without a callback
        // the path goes on until a later Show, or Calm, ends it.
        for (const Vec3& at : {eye->Position(), to, eye->Position()}) path->AddPos(at, eye->Rotation());
        path->TotalTime(1);
        return Control().SetMode(CameraControlMode::Path, Params::PathModeParams{path, endsItself ? end : nullptr});
      }
      case kOrbit: {
        Tell("an orbit");
        auto* castle = Prop();
        castle->transform()->Position(to);
        return Control().SetMode(
            CameraControlMode::CameraRig,
            Params::CameraRigModeParams{.resName = "Orbit.prefab", .followTarget = castle, .lookAtTarget = castle});
      }
    }
  }

  void Town() {
    auto& profiles = Part<CameraProfileComponent>();
    // Saving is drawn only while the player has the camera; during a show it would keep the view
    // of the show.
    const bool goes = profiles.CurrentProfile() == profile.get(), saves = Maybe() && InHand();
    Tell(goes ? saves ? "go home, to come back here" : "go home" : "leave home");
    jumped_ = true;
    if (goes && saves) profiles.SaveCameraStateToProfile("BigMap");
    Orders().StopAll();
    films_ = false;  // they belong to the place
    // The state and the flag change before the profile is applied, so what reacts to the new
    // profile already sees the right place.
    SlgGame::GameState::HomeState(goes ? SlgGame::EHomeState::InHome : SlgGame::EHomeState::OutHome);
    SlgGame::CameraMgr::IsInnerCityCamera(goes);
    profiles.ApplyProfile(goes ? town_ : profile);
  }

  void UseOwnCamera() {
    if (own_) {
      map->Camera->ChangeCamera(own_);
      own_ = nullptr;
      films_ = false;
    }
  }
  // Takes everything down from the outside in: events, input, camera, map. Then it builds them up
  // again, with the state back outside of home before the map is entered.
  void Restart() {
    Tell("restart");
    UseOwnCamera();
    Wire(false);
    InputMod::Inst().Dispose();
    map->Camera->UnBindCamera(true);
    map->Dispose();
    SlgGame::GameState::HomeState(SlgGame::EHomeState::OutHome);
    SlgGame::CameraMgr::IsInnerCityCamera(false);
    InputMod::Inst().Start();
    Enter();
    SetUp();
  }

  // Destroyed at the end.
  host::GameObject* Prop() { return props_.emplace_back(host::GameObject::Create("prop")); }
  // Counts only what is active, by name, so objects put away for later use don't pass for
  // leftovers.
  static std::map<std::string, int> Things() {
    std::map<std::string, int> counts;
    for (host::Object* thing : host::LivingObjects::All())
      if (auto* object = dynamic_cast<host::GameObject*>(thing); object && object->ActiveInHierarchy()) ++counts[thing->Name()];
    return counts;
  }

  // All that goes on comes to its end.
  void Calm() {
    // The order matters: first nothing new may begin, then fingers and shows end, then limits
    // return to normal and the march leaves. The 400 steps, 16 seconds, let flights finish before
    // they are said to hang.
    calm_ = true;
    while (!fingers_.empty()) Lift(fingers_.begin()->first);
    if (!InHand()) Show();
    Rest(60);
    Ordinary();
    if (march_) Follow();
    Rest(400);
    if (Orders().HasAction() && !Orders().IsLastActionLoop()) Complain("a flight hangs");
    // The props are the test's own, so they go before the objects are counted.
    for (const auto& prop : std::exchange(props_, {})) host::Destroy(prop);
    Orders().StopAll();
    Rest(50);
    for (const auto& [name, count] : Things())
      if (count > things_[name]) Complain(Format("{0} {1} left", count - things_[name], name));
    if (flying_) Complain(Format("{0} flights never ended", flying_));
    const char* patience = "[CameraControlCommandQueueComponent.Run] TimeoutTime=30s\n";  // with a march that goes on
    if (const std::string logged = host::ReplaceAll(log.Take(), patience, ""); !logged.empty()) Complain("logs " + logged);
  }

  void Frame() { Frame(Seconds()); }
  // Every check hangs on this. It notes the state, lets one frame pass and judges the difference;
  // the order of the lines after it matters, as several counters are used up here for the next
  // frame.
  void Frame(float seconds) {
    const Look before = Now();
    const CameraControllerContext& context = Control().Context();
    const bool scripted = Scripted(), inHand = InHand();
    const Vec3 target = context.TargetMovingViewPos;
    if (march_) march_->transform()->Position(march_->transform()->Position() + Vec3(0.1f, 0, 0));
    for (size_t i = 0; i < departures_.size(); ++i)
      if (--departures_[i].first == 0) departures_[i].second();
    Frames(1, seconds);

    const Look now = Now();
    if (answers_) answers_->push_back(now);
    for (const auto& [name, part] : now.Parts())
      if (!std::isfinite(glm::length(part))) Complain(Format("the {0} is no number", name));
    // Only a frame that begins and ends in the player's hands, on the big map, is held to the
    // map's limits.
    const bool free = inHand && InHand() && map->Camera->CurProfile() == profile.get();
    if (free) WatchLimits(now);
    if (InHand() && glm::distance(now.eye, Control().Context().FinalCameraPos()) > 0.01f)
      Complain("the camera isn't where it belongs");
    // What is left of a twist, a sixth of a degree at most, counts only now.
    if (InHand() && !inHand && lent_ && glm::distance(now.eye, lent_->eye) > 0.01f + 0.003f * now.distance)
      Complain("the view is another after the show");
    rested_ = now.eye == before.eye ? std::optional(now.eye) : std::nullopt;
    if (const float lens = Lens(now.distance); lens > 0 && std::abs(now.lens.x - lens) > 0.01f)
      Complain(Format("the lens opens by {0} in place of {1}", now.lens.x, lens));
    zooms_ = fingers_.size() > 1 ? 3 : zooms_ - 1;
    // The old flag excuses this frame, and the new one excuses the next if this one wasn't free.
    // So the first frame after a show or a stay at home isn't judged either.
    const bool explained = std::exchange(jumped_, !free) || scripted || Scripted(), squeezed = profile->useDynamicWorldBounds;
    if (free && !explained && !squeezed) WatchHands(before, now, seconds);
    else steady_ = 0;
    // Counts frames in a row. From the third on, a flight whose target hasn't changed must not get
    // further away from it.
    flies_ = free && !squeezed && context.IsMoving && !context.IsFollowing ? flies_ + 1 : 0;
    if (flies_ > 2 && target == context.TargetMovingViewPos &&
        glm::distance(now.at, target) > glm::distance(before.at, target) + 0.01f)
      Complain("flies away from where it should go");
    // The speed of the finger fades by a fifth in 0.04 seconds, 10 to 8, but not while the view
    // coasts, since the coast is measured against it.
    if (glm::length(context.ReleaseSpeed) == 0) fastest_ *= std::pow(0.8f, seconds / kStep);
    fastest_ = std::max(fastest_, (1.5f * reach_ + 3 * std::abs(now.at.y - before.at.y)) / seconds);
    // Kept for one frame more, because the view may follow the finger a frame late.
    reachBefore_ = std::exchange(reach_, 0);
    fingerBefore_ = fingers_.size() == 1 && Hands().IsDragging() ? std::optional(fingers_.begin()->second) : std::nullopt;
  }
  // As far as it should open; 0 where others decide.
  float Lens(float distance) const {
    if (own_ || !Part<CameraPostEffectComponent>().AutoUpdateCameraPara()) return 0;
    if (Control().CurrentMode() == CameraControlMode::Timeline) return films_ ? kLens : 0;
    return InHand() && map->Camera->CurProfile() == profile.get() ? profile->lodProfile->CameraFOVCurve.Evaluate(distance) : 0;
  }
  bool InHand() const { return Control().CurrentMode() == CameraControlMode::StandardSlg; }
  bool Scripted() const {
    const CameraControllerContext& context = Control().Context();
    return context.IsMoving || context.IsFollowing || context.IsZooming || Orders().HasAction();
  }
  void Complain(const std::string& what) {
    if (wrong.empty()) {
      wrong = "  " + what + "\n";
      Tell("--- {0}", what);
    }
  }
  void WatchLimits(const Look& now) {
    if (now.eye.y < 104.7f && !Control().Context().IsMoving) Complain(Format("below the ground: {0}", now.eye.y));
    if (now.distance < profile->MinmumDist() - 0.001f || now.distance > profile->MaxmumDist() + 0.001f)
      Complain(Format("{0} away", now.distance));
    if (BeyondEdge(now) > 0.001f) Complain(Format("beyond the edge: {0}, {1}", now.at.x, now.at.z));
  }
  // Below zero within it.
  float BeyondEdge(const Look& look) const {
    Vec2 min, max;
    CameraProfileTool::GetWorldRange(look.distance, profile.get(), min, max);
    min -= profile->maxReboundRange;
    max += profile->maxReboundRange;
    return std::max({min.x - look.at.x, min.y - look.at.z, look.at.x - max.x, look.at.z - max.y});
  }
  // The view moves no further than fingers, a coast or a rebound take it, and the ground stays under the finger that holds it.
  void WatchHands(const Look& before, const Look& now, float seconds) {
    const float speed = glm::length(Control().Context().ReleaseSpeed), coast = speed * seconds;
    const bool inside = BeyondEdge(now) < -0.01f;
    if (inside && speed > 1.5f * fastest_ + 0.01f) Complain(Format("coasts at {0}, where a finger went {1}", speed, fastest_));
    // With a range of 12 and 0.3 seconds, a frame of 0.04 seconds may spring back by 2.4.
    const float rebound = profile->maxReboundRange.x * 1.5f * seconds / profile->reboundTime;
    const float moved = glm::distance(before.at, now.at), may = 1.5f * std::max(reach_, reachBefore_) + coast + rebound + 0.01f;
    if (moved > may) Complain(Format("jumps by {0}, where {1} is explained", moved, may));
    if (zooms_ < 0 && glm::distance(host::Vec4(now.euler, now.distance), host::Vec4(before.euler, before.distance)) > 0.01f)
      Complain(Format("zooms from {0} to {1}, turns from {2} to {3} by itself", before.distance, now.distance, before.euler.y,
                      now.euler.y));

    // The ground can be compared only while one finger drags, clicks and drags are allowed, and
    // neither height nor distance changes.
    const bool holds = fingerBefore_ && Hands().IsDragging() && Hands().CanClick() && Hands().CanDrag() &&
                       before.at.y == now.at.y && before.distance == now.distance;
    steady_ = holds && inside ? steady_ + 1 : 0;
    // Uses the finger's place of a frame ago with the camera of now, and compares it with the
    // ground found the same way in the last frame.
    const Vec3 held = std::exchange(held_, holds ? Ground(*fingerBefore_) : Vec3(0));
    const bool slips = steady_ > 2 && glm::distance(held, held_) > 0.05f;
    if (std::exchange(slipped_, slips) && slips)  // it takes hold with its first step
      Complain(Format("the ground slips by {0} under the finger", glm::distance(held, held_)));
  }

  const int seed_;
  const float frame_;  // while the game runs smoothly
  std::shared_ptr<CameraProfile> town_ = std::make_shared<CameraProfile>("Town");
  std::map<int, Vec2> fingers_;
  Ref<host::GameObject> march_;
  std::vector<Ref<host::GameObject>> props_;
  std::map<std::string, int> things_;
  std::vector<std::pair<int, Func<void>>> departures_;  // in how many frames flights may start
  int flying_ = 0;
  Vec3 ear_{0}, known_{0};
  float reach_ = 0, reachBefore_ = 0;  // how far a finger went over the ground
  std::optional<Vec2> fingerBefore_;   // the one that drags
  Vec3 held_{0};                       // the ground under it
  int steady_ = 0, flies_ = 0;         // for how many frames
  bool slipped_ = false, jumped_ = true, stutters_ = false, calm_ = false, films_ = false;
  int zooms_ = 0;          // for how many frames more it may
  float fastest_ = 0;      // that a finger went lately
  Ref<host::Camera> own_;  // while another is in use
  std::optional<std::vector<Look>> answers_;
  std::optional<Vec3> rested_;  // where the camera has stood in the last frame
  std::optional<Look> lent_;    // what is to be seen again when the show is over
};

// Returns the first difference, or nothing. The list shown must be at least as long as the fresh
// one.
std::string Difference(const std::vector<Look>& shown, const std::vector<Look>& fresh) {
  for (size_t i = 0; i < fresh.size(); ++i) {
    const auto before = shown[i].Parts(), now = fresh[i].Parts();
    for (size_t part = 0; part < now.size(); ++part) {
      const auto& [name, a] = before[part];
      const Vec3 b = now[part].second;
      // Written as a negation so that a value that is no number counts as different. The allowance
      // grows with distance: at 60 it is 0.23.
      if (!(glm::distance(a, b) < 0.05f + 0.003f * fresh[i].distance))
        return Format("  frame {0} of the answers: the {1} is {2:F2}, {3:F2}, {4:F2}, of a fresh one {5:F2}, {6:F2}, {7:F2}\n", i,
                      name, a.x, a.y, a.z, b.x, b.y, b.z);
    }
  }
  return "";
}

}  // namespace

int main(int count, char** words) {
  // Must come before the first object is made, as Things() counts from this list.
  host::LivingObjects::Keep();
  return PlaySeeds(count, words, [](int seed) {
    return PlayShortest(kLength, [seed](const std::vector<bool>& steps) {
      std::string told, wrong;
      std::vector<Look> shown;
      {
        // The block ends this Traveller before the fresh one is made, because both use the same
        // static hooks and the same InputMod.
        Traveller traveller(seed);
        traveller.Wander(steps);
        shown = traveller.Answers();
        told = traveller.told;
        wrong = traveller.wrong;
      }
      if (wrong.empty()) {
        // Only a history without complaints is compared, and only by its answers. The text
        // returned is empty if all is well, else the moves told and the fault.
        Traveller fresh(seed);
        fresh.Begin(shown[0]);
        wrong = Difference(shown, fresh.Answers());
      }
      return wrong.empty() ? wrong : told + wrong;
    });
  });
}
