/*
 * Tests the log cache by itself, then the debug module through its slots, touches, mouse gesture
 * and drawn shapes. The module tests add the component to a fresh object and step frames by hand,
 * since Start and Update do their work only when a frame runs. Shapes are checked by looking at
 * points of the picture, and markers by finding their objects in the scene.
 */
#include "diagnostics/debug/DebugMod.h"

#include "facade/Game.h"
#include "facade/Message.h"
#include "facade/ZDebug.h"
#include "host/draw/MeshRenderer.h"
#include "host/testing/Stage.h"
#include "messages/game/basics.h"
#include "messages/game/map_sync.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UITest.h"

using namespace SlgGame;
using host::Console;
using host::GameObject;
using host::Input;
using host::LogType;
using SlgGame::Facade::ZDebug;

namespace {

DebugMod* AddDebugMod() {
  ZDebug::IsDebug = true;
  return GameObject::Create("debug")->AddComponent<DebugMod>();
}

TEST(LogCache, FiltersAndColoursTheNewestLinesAndDropsTheOldestTenth) {
  LogCache cache;
  cache.Initialize(20);
  Console::Write(LogType::Log, "hello");
  // Written from a second thread to go through the locked queue; the join keeps the order of the
  // three lines fixed.
  std::thread([] { Console::Write(LogType::Warning, "careful"); }).join();
  Console::Write(LogType::Exception, "broken", "here");
  cache.Update();
  // Numbers run on through the whole process, so the expected texts are built from the first one:
  // "[5] hello" gives 5.
  int first = std::stoi(cache.GetLogString(true, false, false, 99, true, "").substr(1));
  // In turn: a broken pattern that filters nothing, a pattern that leaves out the exception, a
  // limit of 0 that still yields one whole line, and no kinds at all.
  const std::pair<std::string, const char*> cases[] = {
      {cache.GetLogString(true, true, true, 999, true, "["),
       "<color=#FF0000>[{2}] broken \nhere</color>\n<color=#FFFF00>[{1}] careful</color>\n[{0}] hello\n"},
      {cache.GetLogString(true, true, true, 999, false, "l+o$|^c"), "[{1}] careful\n[{0}] hello\n"},
      {cache.GetLogString(true, true, false, 0, false, ""), "[{1}] careful\n......"},
      {cache.GetLogString(false, false, false, 999, false, ""), ""},
  };
  for (auto& [text, expected] : cases) EXPECT_EQ(text, Format(expected, first, first + 1, first + 2));
  EXPECT_EQ(cache.GetLogList(true, true, true, 2, false, "").size(), 2u);

  // With 3 lines there already, the last of these 18 finds the cache full at 20. Two lines go and
  // one comes, which leaves 19, and the two lost are "hello" and "careful".
  for (int i = 0; i < 18; ++i) cache.HandleLog("more", "", LogType::Log);
  cache.Update();
  EXPECT_EQ(cache.GetLogList(true, true, true, 99, false, "").size(), 19u);
  EXPECT_EQ(cache.GetLogString(true, true, false, 99, false, "hello|careful"), "");
}

using DebugScreens = VlkGame::UITest;

TEST_F(DebugScreens, TheSlotsAreFilledInDebugModeWhileTheModuleLives) {
  ZDebug::IsDebug = false;
  GameObject::Create("refused")->AddComponent<DebugMod>();
  EXPECT_THAT(log.Take(), testing::HasSubstr("不应该启动DebugMod"));
  EXPECT_FALSE(DebugMod::Inst());

  DebugMod* debug = AddDebugMod();
  // A frame has to pass so that Start can subscribe before the event is raised.
  Run(0);
  Facade::Game::OnModuleMgrStart();
  Console::Write(LogType::Log, "kept");
  log.Take();
  // The line waits in the queue until Update takes it into the cache.
  Run(0);
  EXPECT_THAT(ZDebug::GetLogString(true, false, false, 99, false, ""), testing::EndsWith("] kept\n"));

  auto object = Message::SimpleMapObject::New();
  auto reply = Message::SCRetSimpleMapData::New(), none = Message::SCRetSimpleMapData::New();
  object->ObjId(7);
  reply->SimpleMapObjsList(std::vector{object});
  reply->SerNum(3);
  reply->InstanceId(5);
  std::vector<std::vector<uint8_t>> sent;
  Facade::Message::DoSendMsgDirectly = [&](const Facade::Message::Object& request) { sent.push_back(request->Bytes()); };
  ZDebug::OnSetRetSimpleMapData(*reply);
  // This is no reply of map data, so it must send nothing; the empty reply after it still sends a
  // request without ids.
  ZDebug::OnSetRetSimpleMapData(*object);
  ZDebug::OnSetRetSimpleMapData(*none);
  Facade::Message::DoSendMsgDirectly = nullptr;
  EXPECT_EQ(sent, (decltype(sent){{8, 7, 16, 3, 24, 5}, {16, 0, 24, 0}}));

  host::DestroyNow(debug);
  EXPECT_FALSE(ZDebug::GetLogString || ZDebug::ShowFPS || ZDebug::OnSetRetSimpleMapData || DebugMod::Inst());
}

TEST_F(DebugScreens, ThreeFingersHeldOpenTheGmScreenAndTheCornerRestoresTheScreens) {
  Template(DebugMod::UIDebugPrefab, 10);
  DebugMod* debug = AddDebugMod();
  // The first two holds last 5 seconds together, more than the 3 needed, and prove that time isn't
  // carried over.
  for (float seconds : {2.5f, 2.5f, 3.5f}) {
    EXPECT_FALSE(UI::IsVisible(DebugMod::UIDebugPrefab));
    for (int finger : {0, 1, 2}) Input::SendTouch(finger, host::TouchPhase::Began, {400, 300});
    Run(seconds);
    Input::Reset();
    // Gives Update a frame without fingers, which sets the timer back.
    Run(0.1f);
  }
  EXPECT_TRUE(UI::IsVisible(DebugMod::UIDebugPrefab));

  int restored = 0;
  ZDebug::ExitUIDisableMode = [&] { ++restored; };
  debug->IsDisableUIMode = true;
  // The second round taps with the mode already off, so the count must stay at 1.
  for (int twice = 0; twice < 2; ++twice) {
    Input::SendMouseMove({70, 580});
    // Update has to see the mode before it listens to the GUI pass; only then can the tap meet a
    // button.
    Run(0.1f);
    Tap(Vec2(70, 580));
    Run(0.1f);
  }
  EXPECT_TRUE(restored == 1 && !debug->IsDisableUIMode);
  ZDebug::ExitUIDisableMode = nullptr;
}

TEST_F(DebugScreens, FiveLoopsInARowAreTheGesture) {
  DebugMod* debug = AddDebugMod();
  // Any 350 pixels that end within 175 of their start count, so each turn of this circle is one loop.
  auto done = [&](int turns) {
    int count = 0;
    Input::SendMouseButton(0, true);
    // Each step of 15 degrees is a chord of about 15.7 pixels, above the 10 that a new point
    // needs. A loop is complete at its 25th point, as 23 chords make 360 pixels and the newest
    // chord isn't counted.
    for (int step = 0; step < turns * 24; ++step) {
      float angle = glm::radians(15.0f * float(step));
      Input::SendMouseMove(Vec2(400, 300) + 60.0f * Vec2(std::cos(angle), std::sin(angle)));
      Run(0);
      count += debug->isGestureDone();
    }
    Input::SendMouseButton(0, false);
    Run(0);
    // The gesture is fed only from this call, so without it the release would go unseen and the
    // count would carry over.
    debug->isGestureDone();
    return count;
  };
  EXPECT_EQ(done(4), 0);
  EXPECT_EQ(done(4), 0);
  // 144 points hold five loops of 25, and a sixth would need 150, so just one call says true.
  EXPECT_EQ(done(6), 1);
}

using DebugShapes = host::Stage;

TEST_F(DebugShapes, NamedShapesStayAndTemporaryOnesAreDrawnOnce) {
  // Looks at three places side by side, because a line is thin and may miss a single one.
  auto near = [&](float x, float y) { return Shows(x - 0.1f, y) || Shows(x, y) || Shows(x + 0.1f, y); };
  DebugMod* debug = AddDebugMod();
  debug->DrawGizmos("a", {-6, 0, 0}, 1, {});
  // The same name and kind replaces the first sphere, whose edge at -7 must be gone; the rectangle
  // below shares the name but is another kind and stays beside it.
  debug->DrawGizmos("a", {-3, 0, 0}, 1, {});
  debug->DrawGizmos("a", host::Rect{0, 0, 2, 2}, {}, 0);
  debug->DrawGizmos("b", {}, host::Ray{{4, -1, 0}, {0, 1, 0}}, 2);
  debug->DrawAABBTemp({6, 0, 0}, {2, 2, 2}, {});
  auto seen = [&] {
    Frame();
    return std::array{near(-7, 0), near(-4, 0), near(2, 0), near(4, 0), near(7, 0)};
  };
  EXPECT_EQ(seen(), (std::array{false, true, true, true, true}));
  debug->ClearGizmos("a");
  // The sphere and the rectangle went with their name, and the box had its one drawing; only the
  // ray is left.
  EXPECT_EQ(seen(), (std::array{false, false, false, true, false}));
}

TEST_F(DebugShapes, MarkersCoverTheirRectangles) {
  using Velkin::Resources::ResourcesTest;
  ResourcesTest resources(
      ResourcesTest::Files{{"debug/Area.mat", R"({"shader": "unlit"})"},
                           {"debug/DebugArea.prefab", R"({"components": {"MeshRenderer": {"materials": ["Area.mat"]}}})"}});
  DebugMod* debug = AddDebugMod();
  debug->DrawGameObjectRect("farm", {10, 20, 40, 10}, 3, {1, 0, 0, 1});
  Ref<GameObject> marker;
  // The marker gets its name only once its template has loaded, so the search is repeated until
  // then.
  ASSERT_TRUE(resources.Run([&] { return bool(marker = GameObject::Find("/DebugAreaRoot/farm")); }));
  // The middle of the rectangle: 10 + 40 / 2 = 30 and 20 + 10 / 2 = 25, at height 3.
  EXPECT_EQ(marker->transform()->Position(), host::Vec3(30, 3, 25));
  EXPECT_EQ(marker->transform()->LocalScale(), host::Vec3(4, 1, 1));
  EXPECT_EQ(marker->GetComponent<host::MeshRenderer>()->Material()->GetColor("_BaseColor"), (host::Color{1, 0, 0, 1}));
  debug->ClearGameObjectRect();
  Frame();
  EXPECT_FALSE(GameObject::Find("/DebugAreaRoot/farm"));
}

}  // namespace
