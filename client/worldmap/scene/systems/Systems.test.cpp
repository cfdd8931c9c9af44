/*
 * Tests the map's systems on a loaded map: which frames the update modes pick, how waits for
 * contents end, when view distance thresholds are told, and how a model is split into parts.
 * Callbacks and probes write words into one text, and Heard() gives what came since it was last
 * asked, so each expectation lists only the new words, in their order.
 */
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/scene/systems/AsyncEventSystem.h"
#include "worldmap/scene/systems/ResUtils.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/batching/RenderMesh.h"

using namespace Velkin::BigSceneFx;

namespace {

struct Systems : SceneTest {
  template <class Handler>
  std::shared_ptr<Handler> Wait(const std::string& name, int64_t key, float timeout, Func<void, Content*> then = nullptr) {
    // Without a callback of its own, a wait writes its name when it is met. When it runs out it
    // writes the name with "-late". The name also serves as the tag for RemoveByTag.
    if (!then) then = Note<Content*>(name);
    std::shared_ptr<Handler> handler;
    if constexpr (std::is_same_v<Handler, ContentExistEventHandler>)
      handler = std::make_shared<Handler>(layer->ID, key, then, Note(name + "-late"), timeout, name);
    else handler = std::make_shared<Handler>(layer->ID, key, then, Note(name + "-late"), timeout, false, name);
    waits.AddEventHandler(handler);
    return handler;
  }

  Layer* layer = AddLayer("LayerA");
  AsyncEventSystem& waits = AsyncEventSystem::Inst();
};

TEST_F(Systems, UpdateInTheFramesThatTheirModePicks) {
  struct Counter : SystemBase {
    void Update() override { calls += "u"; }
    void LateUpdate() override { calls += "l"; }
    bool CheckNeedUpdata(float) override { return calls.size() == 2; }
    std::string calls;
  };
  using enum eUpdateMode;
  for (auto [mode, calls] :
       {std::pair{No, "....."}, {PerFrame, "ul.ul.ul.ul.ul."}, {Interval, "ul..ul.ul.."}, {Custom, "..ul.ul.."}}) {
    Counter system;
    system.UpdateMode = mode;
    system.UpdateInterval(0.08f);
    for (int frame = 0; frame < 5; ++frame) {
      Frames();
      // The force makes Interval and Custom run in frame 3, where neither is due, and does nothing
      // for No. Interval runs in frames 0 and 2 by itself, as two frames reach its 0.08 seconds
      // and one doesn't.
      if (frame == 3) system.ForceUpdateNextFrame = true;
      system.RunUpdate();
      system.RunLateUpdate();
      system.calls += ".";
    }
    EXPECT_EQ(system.calls, calls);
  }
}

TEST_F(Systems, WaitForContents) {
  Probe& a = AddProbe("a", layer, 1);
  a.position = kStart + Vec3(200, 0, 0);
  Wait<ContentExistEventHandler>("there", 1, 0);
  EXPECT_EQ(Heard(), "there ");
  Wait<ContentExistEventHandler>("never", 2, 1);
  Wait<ContentShowEventHandler>("slow", 1, 2);
  // Key 3 has no content yet, and this wait outlives its 1 second; "slow", whose content exists
  // but isn't shown, does run out.
  Wait<ContentShowEventHandler>("shown", 3, 1);
  Wait<ContentEnterCameraViewEventHandler>("seen", 1, 0);
  Seconds(3);
  EXPECT_EQ(Heard(), "never-late slow-late ");
  AddProbe("c", layer, 3).OnVisible();
  Frames();
  EXPECT_EQ(Heard(), "c.init c.show shown ");
  a.position = kStart;
  Frames(2);
  EXPECT_EQ(Heard(), "seen ");
  EXPECT_FALSE(waits.CheckNeedUpdata(0));
}

TEST_F(Systems, ACallbackMayChangeTheWaits) {
  AddProbe("a", layer, 1).ViewState(eViewContentState::Showing);
  auto idle = Wait<ContentShowEventHandler>("idle", 2, 1);
  // This changes the waits while they are being gone through: both "dropped" ones stay silent
  // though their content is showing, and "next" is heard only in a later frame.
  Wait<ContentShowEventHandler>("", 1, 1, [&](Content*) {
    waits.RemoveEventHandler(idle.get());
    waits.RemoveByTag("dropped");
    Wait<ContentShowEventHandler>("next", 1, 1);
  });
  for (const char* name : {"dropped", "kept", "dropped", "last"}) Wait<ContentShowEventHandler>(name, 1, 1);
  Frames();
  EXPECT_EQ(Heard(), "last kept ");
  Frames(2);
  EXPECT_EQ(Heard(), "next ");
}

TEST_F(Systems, TellWhenTheViewDistanceCrossesAThreshold) {
  auto& watcher = ViewDistWatcher::Inst();
  ViewDistWatcher::Callback note = [&](int state, float threshold, bool now) {
    heard += Format("{0}:{1}:{2} ", state, threshold, now);
  };
  // 50.04, 50.01 and 50 all give the key 500, so they share one group with 50.04 as its threshold.
  // A callback that throws doesn't keep the next one from being called.
  watcher.RegisterEventHandler(50.04f, [](int, float, bool) { throw std::runtime_error("one of two"); }, false);
  watcher.RegisterEventHandler(50.04f, note, true);
  EXPECT_EQ(Heard(), "");
  Frames(2);
  watcher.RegisterEventHandler(50.01f, note, true);
  EXPECT_EQ(Heard(), "0:50.04:False 0:50.01:True ");
  watcher.UnRegisterEventHandler(50, note);
  LookAt(kStart, 60);
  EXPECT_EQ(Heard() + ToText(watcher.TotalHandlerCount()), "1:50.04:False 2");
  EXPECT_TRUE(Logged("one of two"));
}

TEST_F(Systems, FetchThePartsOfAModel) {
  auto* model = host::GameObject::Create("model");
  model->Layer(4);
  for (size_t materials : {1, 2}) {
    auto* part = host::GameObject::Create("part", model->transform());
    part->AddComponent<host::MeshFilter>()->SharedMesh(Make<host::Mesh>());
    // The mesh has one submesh, so the part with two materials is logged and skipped, and one
    // record comes back.
    part->AddComponent<host::MeshRenderer>()->SharedMaterials({materials, Make<host::Material>()});
  }
  std::vector<RenderMesh> parts;
  ASSERT_EQ(ResUtils::TryFetchRenderMeshData(model, parts, {}, false), 1);
  EXPECT_TRUE(parts[0].mesh && parts[0].material && parts[0].layer == 4 && Logged("go=model;mesh=;subMesh=1;matcount=2"));
}

}  // namespace
