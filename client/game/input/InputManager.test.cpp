/*
 * Drives the input manager with simulated fingers and compares what its listeners log. One test
 * plays sequences of touches and expects the names of the gestures in order; the other builds a
 * joystick from a packed template and expects the directions and strengths it reports. The
 * platform, the built-in bundle and the input manager are shared by the whole process, so TearDown
 * has to put back what SetUp changed.
 */
#include "game/input/InputManager.h"

#include "engine/core/AtRestart.h"
#include "game/input/StickTouchArea.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/base/Format.h"
#include "host/canvas/CanvasTest.h"
#include "host/canvas/EventSystem.h"
#include "host/canvas/Image.h"
#include "host/device/Device.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/window/Input.h"
#include "ui/widgets/input/EventTriggerListener.h"

using namespace Utils;
using host::GameObject;
using host::Input;
using host::TouchPhase;
using host::Vec2;

namespace {

// A phone with a screen of 800 by 600.
class Gestures : public host::CanvasTest {
 protected:
  void SetUp() override {
    CanvasTest::SetUp();
    host::Device::Current().platform = host::Platform::Android;
    GameObject::Create("events")->AddComponent<host::EventSystem>();
    // The stick is 200 wide, so the thumb reaches 100 pixels from its centre; the strengths
    // expected further down are fractions of that.
    host::BuiltIn::Use(host::AssetBundle::OpenMemory(host::PackBundle({{"Joystick.prefab", R"({
      "components": {"RectTransform": {}, "Canvas": {}, "GraphicRaycaster": {}},
      "children": [{"name": "New Joystick", "components": {"RectTransform": {"size": [200, 200]}, "Image": {}},
                    "children": [{"name": "Thumb", "components": {"RectTransform": {}}}]}]})"}})));
    input.Initialize();
  }
  void TearDown() override {
    input.Destroy();
    // Destroy leaves the listeners in place, and those added by Log hold a pointer to this
    // fixture, so they must go before it does. The cast assigns just the events and leaves the
    // rest of the manager alone.
    static_cast<GestureEvents&>(input) = {};
    host::BuiltIn::Use(nullptr);
    host::Device::Current().platform = host::Platform::Desktop;
    Input::Reset();
    CanvasTest::TearDown();
  }

  static void Touch(int finger, TouchPhase phase, Vec2 at) {
    Input::SendTouch(finger, phase, at);
    // Each touch gets a frame of its own, so that a press and its release aren't handled as one.
    host::Loop::Run(1);
  }
  void Log(GestureEvents::Event& event, const char* name) {
    event += [this, name](const Gesture&) { log += (log.empty() ? "" : " ") + std::string(name); };
  }

  InputManager& input = InputManager::Inst();
  std::string log;
};

TEST_F(Gestures, FingersAreUnderstood) {
  input.Initialize();  // twice is once
  // Destroys and initializes within one frame, while the old component still exists. Were it still
  // connected, gestures would be logged twice.
  input.Destroy();
  input.Initialize();
  const std::pair<GestureEvents::Event&, const char*> events[] = {
      {input.OnSimpleTap, "tap"},     {input.OnDoubleTap, "double"}, {input.OnLongTapStart, "long("}, {input.OnLongTap, "long"},
      {input.OnLongTapEnd, ")long"},  {input.OnDragStart, "drag("},  {input.OnDrag, "drag"},          {input.OnDragEnd, ")drag"},
      {input.OnSwipeStart, "swipe("}, {input.OnSwipe, "swipe"},      {input.OnSwipeEnd, ")swipe"},    {input.OnPinchIn, "in"},
      {input.OnPinchOut, "out"},      {input.On_Pinch, "pinch"},     {input.OnPinchEnd, ")pinch"},    {input.OnTwist, "twist"},
      {input.OnUITouchUp, "ui"}};
  for (auto& [event, name] : events) Log(event, name);

  // A box in the world in the upper right, seen by a camera, and a button in the upper left.
  auto* camera = GameObject::Create("camera")->AddComponent<host::Camera>();
  camera->Orthographic(true);
  camera->OrthographicSize(300);
  input.SetPickCamera(camera);
  input.SetPickCamera(camera);
  auto* box = GameObject::Create("box");
  // The camera shows 600 units over 600 pixels, so a unit is a pixel and the box appears at 400 +
  // 300, 300 + 200, which is (700, 500), where the drags begin.
  box->transform()->Position({300, 200, 10});
  // One case masks out this layer, and the same kind of movement then counts as a swipe instead of
  // a drag.
  box->Layer(13);
  auto mesh = std::make_unique<host::Mesh>();
  mesh->Bounds({{0, 0, 0}, {50, 50, 1}});
  box->AddComponent<host::MeshFilter>()->SharedMesh(mesh.get());
  box->AddComponent<host::MeshRenderer>();
  // Lies at (100, 500) on the screen, 300 left of the middle and 200 above it. A finger that comes
  // down here belongs to the UI, even if it is lifted elsewhere.
  Add<host::Image>(root, {100, 100}, {-300, 200});

  struct Step {
    int finger;
    TouchPhase phase;
    Vec2 at;
  };
  constexpr auto Down = TouchPhase::Began, Move = TouchPhase::Moved, Up = TouchPhase::Ended;
  // A finger that moves 5 pixels still taps; one that moves 50 swipes, or drags if it came down on
  // the box. The first such move logs just the start, the next one the movement. Of three quick
  // taps the second makes the double and the third counts afresh. In the pinch, the distance grows
  // from 100 to 200, which is out, then shrinks to 160, which is in.
  struct {
    const char* expected;
    std::vector<Step> steps;
    unsigned layers = ~0u;
  } cases[] = {
      {"tap", {{1, Down, {400, 100}}, {1, Move, {405, 100}}, {1, Up, {405, 100}}}},
      {"tap double tap",
       {{1, Down, {400, 100}},
        {1, Up, {400, 100}},
        {1, Down, {400, 100}},
        {1, Up, {400, 100}},
        {1, Down, {400, 100}},
        {1, Up, {400, 100}}}},
      {"swipe( swipe )swipe", {{1, Down, {400, 100}}, {1, Move, {450, 100}}, {1, Move, {480, 100}}, {1, Up, {480, 100}}}},
      {"drag( drag )drag", {{1, Down, {700, 500}}, {1, Move, {650, 500}}, {1, Move, {600, 500}}, {1, Up, {600, 500}}}},
      {"swipe( )swipe", {{1, Down, {700, 500}}, {1, Move, {650, 500}}, {1, Up, {650, 500}}}, ~(1u << 13)},
      {"ui", {{1, Down, {100, 500}}, {1, Move, {300, 300}}, {1, Up, {300, 300}}}},
      // The second finger ends what the first began; the one that stays does nothing more.
      {"swipe( )swipe out pinch in pinch )pinch",
       {{1, Down, {400, 100}},
        {1, Move, {450, 100}},
        {2, Down, {500, 100}},
        {2, Move, {600, 100}},
        {2, Move, {560, 100}},
        {2, Up, {560, 100}},
        {1, Move, {100, 100}},
        {1, Up, {100, 100}}}},
      // Whoever holds a button may still zoom with two others.
      {"out pinch )pinch ui",
       {{1, Down, {100, 500}},
        {2, Down, {400, 100}},
        {3, Down, {450, 100}},
        {3, Move, {600, 100}},
        {3, Up, {600, 100}},
        {2, Up, {400, 100}},
        {1, Up, {100, 500}}}},
      {"", {{1, Down, {400, 100}}, {1, TouchPhase::Canceled, {400, 100}}}},
  };
  for (auto& one : cases) {
    host::Loop::Run(1, 1);  // no double taps from case to case
    log.clear();
    input.PickableLayers(one.layers);
    for (const Step& step : one.steps) Touch(step.finger, step.phase, step.at);
    EXPECT_EQ(log, one.expected);
  }

  log.clear();
  Touch(1, Down, {400, 100});
  // Held still for over a second, the finger makes a long tap, and lifting it then adds no plain
  // tap.
  host::Loop::Run(1, 1.1f);
  host::Loop::Run(1);
  Touch(1, Up, {400, 100});
  EXPECT_EQ(log, "long( long )long");

  log.clear();
  auto* tip = Add<host::Image>(root)->gameObject();
  // The image is gone before the finger lifts, so the result rests on what was under it when it
  // came down.
  VkGUI::EventTriggerListener::Get(tip)->onDown += [](GameObject* it) { it->SetActive(false); };
  Touch(1, Down, {400, 300});
  Touch(1, Up, {400, 300});
  EXPECT_EQ(log, "ui") << "what closes under a finger keeps it";
}

TEST_F(Gestures, AJoystickFollowsTheThumb) {
  input.SetMainJoyStickEnable(true);  // there is none yet
  EXPECT_EQ(input.GetMainJoyStickEnableTimestamp(), host::Clock::RealTime());
  EXPECT_FALSE(input.GetMainJoyStickEnable());
  EXPECT_THROW(input.CreateJoystick(""), std::logic_error);
  Joystick* stick = input.CreateJoystick("Main");
  // The first joystick keeps the name, as the next line checks.
  EXPECT_EQ(input.CreateJoystick("Main"), nullptr);
  ASSERT_EQ(input.Joysticks().at("Main"), stick);

  stick->OnJoystickMoveStart += [&] { log += "("; };
  stick->OnJoystickMove += [&](const Vec2& to, float distance) { log += Format("{0:F1},{1:F1}*{2:F1} ", to.x, to.y, distance); };
  stick->OnJoystickMoveEnd += [&] { log += ")"; };
  auto play = [&](Vec2 from, Vec2 to) {
    log.clear();
    Touch(1, TouchPhase::Began, from);
    Touch(1, TouchPhase::Moved, to);
    Touch(1, TouchPhase::Ended, to);
    return log;
  };

  // In the lower left corner.
  EXPECT_EQ(play({100, 100}, {150, 100}), "(1.0,0.0*0.5 )");
  // The thumb is pulled 300 pixels, but the strength stops at 1.0; the 50 pixels before gave 50 /
  // 100 = 0.5.
  EXPECT_EQ(play({100, 100}, {100, 400}), "(0.0,1.0*1.0 )");  // no further than its edge
  stick->EnableYAxis = false;
  // With the vertical axis off nothing is left of this movement, so not even a start is reported.
  EXPECT_EQ(play({100, 100}, {100, 400}), "");
  stick->EnableYAxis = true;
  EXPECT_EQ(play({400, 300}, {450, 300}), "");  // beside it

  // One that comes where the finger lands.
  input.SetJoystickType(Joystick::Type::Dynamic);
  EXPECT_FALSE(input.GetJoystickVisible());
  // The stick centres itself where the finger lands, and y grows upwards: from 300 to 250 is
  // direction -1 at half strength.
  EXPECT_EQ(play({300, 300}, {300, 250}), "(0.0,-1.0*0.5 )");
  // The screen is 800 wide, so 500 lies beyond the middle at 400.
  EXPECT_EQ(play({500, 300}, {500, 250}), "");  // the right half isn't its own
  input.SetJoystickAreaType(Joystick::Area::Right);
  EXPECT_EQ(play({500, 300}, {500, 250}), "(0.0,-1.0*0.5 )");
  EXPECT_FALSE(input.GetJoystickVisible());

  // An area of a screen that moves it.
  input.SetJoystickType(Joystick::Type::Static);
  // Sits in the middle of the screen, at (400, 300), where a touch moved nothing before; what is
  // reported now comes through the area.
  auto* area = Add<StickTouchArea>(root, {100, 100}, {0, 0});
  area->TargetJoystick = stick;
  EXPECT_EQ(play({400, 300}, {380, 300}), "(-1.0,0.0*0.2 )");
  log.clear();
  Touch(1, TouchPhase::Began, {400, 300});
  Touch(1, TouchPhase::Moved, {380, 300});
  // Hidden while the finger is down, the area must still pass on the rest of the touch: 50 pixels
  // to the left make 0.5, and the end is reported.
  area->gameObject()->SetActive(false);
  Touch(1, TouchPhase::Moved, {350, 300});
  Touch(1, TouchPhase::Ended, {350, 300});
  EXPECT_EQ(log, "(-1.0,0.0*0.2 -1.0,0.0*0.5 )");
  area->gameObject()->SetActive(true);
  input.SetExcludeTouchUIObject("node");
  // The same touch moved the stick above; with this name excluded it has no effect.
  EXPECT_EQ(play({400, 300}, {380, 300}), "");

  // A reference turns empty once its object is destroyed, which shows whether the whole joystick
  // went and not just its component.
  Ref<GameObject> object = stick->RootGameObject;
  stick->Destroy();
  host::Loop::Run(1);
  EXPECT_FALSE(object);
  stick = input.CreateJoystick("Main");
  ASSERT_TRUE(stick) << "its name is free again";
  object = stick->RootGameObject;
  // Runs the manager's Destroy through its restart hook. That also undoes Initialize, which is why
  // creating a joystick throws afterwards.
  VlkGame::AtRestart::RenewAll();
  host::Loop::Run(1);
  EXPECT_FALSE(object) << "a restart takes them away";
  EXPECT_THROW(input.CreateJoystick("Main"), std::logic_error);
}

}  // namespace
