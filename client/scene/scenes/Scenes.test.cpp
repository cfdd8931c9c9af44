/*
 * Tests the loading, entering and leaving of scenes, the ground check and the display of a grid.
 * Components and listeners append short words to one string, so a single comparison checks which
 * hooks ran, how often and in what order. The tests drive the fixture's manager or build one of
 * their own. Settle and Run let pending loads finish, while a spare instance arrives within the
 * call that asks for it.
 */
#include "engine/core/AtRestart.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/draw/Camera.h"
#include "host/physics/Collider.h"
#include "scene/SceneTest.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityDummyRenderer.h"
#include "scene/scenes/Detour.h"
#include "scene/scenes/SceneManager.h"

using namespace Velkin::Entities;
using namespace Velkin::Scenes;
using host::GameObject;
using testing::HasSubstr;

namespace {

std::string told;

// Writes its entity's name at each update, and the name after a ~ when destroyed.
struct Teller : VlkEntityComponent {
  DESCRIBE_AS("Scenes.Teller", Teller, VlkEntityComponent)

 public:
  // Runs in the next update or at the destruction, whichever comes first. It is taken out before
  // the call, so it may throw without running again.
  Func<void> once;
  void Start() override { Enable(true); }
  void Update() override {
    told += Entity()->Name();
    if (auto now = std::exchange(once, nullptr)) now();
  }
  void OnDestroy() override {
    told += "~" + Entity()->Name();
    if (auto now = std::exchange(once, nullptr)) now();
  }
};

struct Witness : SceneComponent {
  DESCRIBE_AS("Scenes.Witness", Witness, SceneComponent)

 public:
  void OnEnter() override { told += "enter "; }
  void OnLeave() override { told += "leave "; }
  void OnDestroy() override { told += "destroy "; }
};

constexpr char kStage[] = R"({"children": [{"name": "Eye", "components": {"Camera": {"cullingMask": 5}}}]})";

class Scenes : public SceneTest {
 protected:
  Scenes() { told.clear(); }
  ~Scenes() override {
    // Some listeners use this object, so they go before its base is taken down.
    manager.OnEnterScene() = nullptr;
    manager.OnLeaveScene() = nullptr;
  }
  EntityPtr Tell(const std::string& name) { return Add(name, Of<VlkEntityDummyRenderer, VlkEntityAttachment, Teller>()); }
  std::string Names() {
    std::string names;
    for (const EntityPtr& entity : All()) names += entity->Name();
    return names;
  }
};

// What b removes and adds has to wait: d and e are still updated, x and y not yet. At the end d, a
// and x are destroyed in the order asked for, d once although it was removed twice.
TEST_F(Scenes, WhatIsAddedAndRemovedInAPassCountsFromItsEnd) {
  EntityPtr a = Tell("a"), b = Tell("b"), c = Tell("c"), d = Tell("d");
  EXPECT_EQ(b->ID(), a->ID() + 1);
  // Pauses all but d; e, added afterwards, starts paused too. Teller doesn't look at the pause, so
  // all of them still tell their names.
  VlkSceneEntityExtensions::Pause(&manager, {d});
  EXPECT_TRUE(a->Paused() && !d->Paused() && Tell("e")->Paused());
  b->GetComponent<Teller>()->once = [&] {
    Remove(d);
    Remove(a);
    Remove(d);
    Remove(Tell("x"));
    Tell("y");
  };
  Frames();
  EXPECT_EQ(told, "abcde~d~a~x");
  EXPECT_EQ(Names(), "bcey");
  EXPECT_FALSE(All().back()->Paused());
  VlkSceneEntityExtensions::Resume(&manager);
  EXPECT_FALSE(b->Paused());
}

// The throw keeps b from its update and leaves the removal of a pending. So the second pass tells
// a and b, and only then destroys a.
TEST_F(Scenes, AFaultEndsThePassAndTheNextOneCatchesUp) {
  EntityPtr a = Tell("a"), b = Tell("b");
  a->GetComponent<Teller>()->once = [&] {
    Remove(a);
    throw std::runtime_error("oops");
  };
  EXPECT_THROW(manager.Update(), std::runtime_error);
  EXPECT_EQ(told, "a");
  manager.Update();
  EXPECT_EQ(told, "aab~a");
}

TEST_F(Scenes, LeavingDestroysEveryEntityOnceAndEnteringAgainWorks) {
  Have({{"Stage.prefab", kStage}});
  manager.OnEnterScene() += [] { told += "in "; };
  manager.OnLeaveScene() += [] { told += " out"; };
  for (int visit = 0; visit < 2; ++visit) {
    told.clear();
    manager.LoadScene("Stage.prefab");
    Settle();
    EXPECT_TRUE(manager.RootGO()->ActiveSelf());
    auto* camera = manager.Camera();
    EXPECT_TRUE(camera->CameraCullingMask() == 5 && camera->IsActive() && Near(camera->Position(), Vec3(0)));
    // These changes must not show on the second visit, where the camera is expected as the prefab
    // has it.
    camera->CameraCullingMask(0);
    camera->IsActive(false);
    camera->Position({7, 7, 7});
    auto attach = [&](const EntityPtr& parent, const char* name) {
      VlkEntityAttachmentExtensions::AddAttach(parent.get(), name, "self", Of<Teller>(Archetypes::StandardEntity()));
    };
    EntityPtr a = Tell("a");
    attach(a, "1");
    attach(a, "2");
    std::weak_ptr<IEntity> b = Tell("b");
    EXPECT_FALSE(a->Paused()) << "as the last scene was when it was left";
    VlkSceneEntityExtensions::Pause(&manager, {});
    manager.UnloadScene();
    // Attached entities go with their parent, so 1 and 2 come before b, and the listener of
    // leaving is told last.
    EXPECT_EQ(told, "in ~a~1~2~b out");
    // a is still held here, yet its component is gone; b, which nobody holds, has expired.
    EXPECT_TRUE(All().empty() && b.expired());
    EXPECT_FALSE(a->GetComponent<Teller>());
  }
  EXPECT_FALSE(IsHeld("Stage.prefab"));
  manager.LoadScene("Stage.prefab");
  Settle();
  VlkGame::AtRestart::RenewAll();
  EXPECT_FALSE(manager.RootGO()) << "after a restart";
  // The main scene object outlives the restart, so a second SetArchetypes still throws.
  EXPECT_THROW(manager.SetArchetypes(nullptr, nullptr), std::logic_error);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Scenes, TheNextSceneMayBeAskedForWhileTheLastOneIsLeft) {
  Have({{"A.prefab", kStage}, {"B.prefab", kStage}});
  for (const char* name : {"B.prefab", "A.prefab"}) {  // so that there is a spare B, which comes at once
    manager.LoadScene(name);
    Settle();
  }
  GameObject* last = manager.RootGO();
  // Called as a is destroyed, in the midst of leaving A. The spare B comes within this call but
  // waits until the leaving is over; entered at once, its entity b would land among those being
  // destroyed.
  Tell("a")->GetComponent<Teller>()->once = [&] { manager.LoadScene("B.prefab"); };
  manager.OnEnterScene() += [&] { Tell("b"); };
  manager.UnloadScene();
  EXPECT_FALSE(last->ActiveSelf());
  ASSERT_TRUE(manager.RootGO());
  EXPECT_EQ(manager.RootGO()->Name(), "B(Clone)");
  EXPECT_EQ(Names(), "b");
}

TEST_F(Scenes, ASceneThatIsLeftAsItsCameraComesIsNotEntered) {
  Have({{"A.prefab", kStage}, {"B.prefab", kStage}});
  manager.OnEnterScene() += [&] { told += manager.RootGO() ? manager.RootGO()->Name() : "none "; };
  // This fires while A is being entered. Asking for B puts A out of date, so only B tells its
  // name. The hook clears itself first, or B's camera would ask again.
  manager.Camera()->OnMainCameraReseted() = [&](auto*) {
    manager.Camera()->OnMainCameraReseted() = nullptr;
    manager.LoadScene("B.prefab");
  };
  manager.LoadScene("A.prefab");
  Settle();
  EXPECT_EQ(told, "B(Clone)");
}

TEST_F(Scenes, ALoadThatIsOvertakenOrFailsNeverEnters) {
  Have({{"A.prefab", kStage}, {"B.prefab", kStage}, {"Bare.prefab", "{}"}, {"Broken.mat", "{}"}});
  auto scene = manager.AddSubScene(Of<Witness>(), nullptr);
  scene->OnEnterScene += [&] { told += scene->SceneRoot()->Name() + " "; };
  // The second load takes over: both tasks complete, but only B enters.
  STTask<> first = scene->Load("A.prefab"), second = scene->Load("B.prefab");
  Settle();
  EXPECT_TRUE(first.IsCompleted() && second.IsCompleted());
  STTask<> dropped = scene->Load("A.prefab");
  EXPECT_EQ(told, "B(Clone) leave destroy A(Clone) ") << "the spare one is there at once";
  scene->Load("Bare.prefab");
  scene->Unload();
  // No root comes of a material, so the scene isn't entered and the task stays open.
  STTask<> broken = scene->Load("Broken.mat");
  Settle();
  EXPECT_FALSE(scene->IsLoad() || broken.IsCompleted());
  EXPECT_THAT(log.Take(), HasSubstr("Broken.mat"));
  for (const char* name : {"A.prefab", "B.prefab", "Bare.prefab"}) EXPECT_FALSE(IsHeld(name)) << name;

  scene->Load("Bare.prefab");
  Settle();
  EXPECT_EQ(log.Take(), "Not find Main Camera...\n");
  auto other = manager.AddSubScene(nullptr, nullptr);
  // When the active scene is removed the remaining one becomes active, and after that none.
  manager.SetActiveScene(scene);
  manager.RemoveSubScene(scene);
  EXPECT_FALSE(scene->IsLoad());
  EXPECT_EQ(manager.GetActiveScene(), other);
  manager.RemoveSubScene(other);
  EXPECT_FALSE(manager.GetActiveScene());
}

TEST_F(Scenes, TheSingleSceneManagerLeavesLoadsAndEnters) {
  Have({{"Field.scene", R"([{"name": "Eye", "tag": "MainCamera", "components": {"Camera": {}}}])"}, {"Extra.scene", "[]"}});
  VelkinImpl::Scenes::SceneManager single;
  for (int i = 0; i < 101; ++i) single.Update();
  EXPECT_THAT(log.Take(), HasSubstr("SceneManager初始化时间过长"));
  single.SetArchetypes(Of<Witness>(), Archetypes::BasicEntity());
  EXPECT_EQ(single.Camera()->Camera()->Name(), "default_camera");
  single.LoadScene("Field.scene");
  // Even the first load tells of leaving, although no scene was entered before.
  ASSERT_TRUE(resources->Run([] { return told == "leave enter "; })) << told << log.Take();
  EXPECT_EQ(single.Camera()->Camera()->Name(), "Eye");
  EXPECT_FALSE(GameObject::Find("default_camera"));
  single.LoadScene("Extra.scene", "", "", true);
  ASSERT_TRUE(resources->Run([] { return host::Scene::Find("Extra") || host::Scene::Find("Extra.scene"); }));
  // The additive load has made this the current name, so the scene is entered again without being
  // left or loaded.
  single.LoadScene("Extra.scene");
  EXPECT_EQ(told, "leave enter enter ");
  EXPECT_THAT(log.Take(), HasSubstr("EnterScene name == lastSceneName"));
  // A failed load must forget its name; else the second attempt would be taken for the current
  // scene and log the lastSceneName warning.
  for (const char* attempt : {"first", "second"}) {
    std::string said;
    single.LoadScene("None.scene");
    EXPECT_TRUE(resources->Run([&] { return !(said += log.Take()).empty(); }));
    EXPECT_THAT(said, testing::Not(HasSubstr("lastSceneName"))) << attempt;
  }
}

TEST_F(Scenes, PositionsAreLiftedOntoTheGroundOfTheChosenLayers) {
  GameObject* ground = GameObject::Create("Ground");
  ground->Layer(3);
  ground->transform()->Position({0, 4, 0});
  // The box is 2 high around y 4, so its top is at 5, and the position is lifted there from -20.
  ground->AddComponent<host::BoxCollider>()->Size({10, 2, 10});
  SubSceneManager walked;
  walked.SetArchetypes(Of<Detour::VlkSceneRecastDetour>(), nullptr);
  Vec3 position(1, -20, 1);
  DetourExtensions::WalkSurfaceLayer = -1;
  EXPECT_FALSE(DetourExtensions::CheckValidPositon(&walked, position));
  EXPECT_EQ(log.Take(), "还未给CheckWalkSurfaceLayer 赋值！\n");
  DetourExtensions::WalkSurfaceLayer = 3;
  DetourExtensions::ColliderLayaer = 1 << 3;
  // Fails although the layer is right: this manager's scene has no component that looks for the
  // ground.
  EXPECT_FALSE(DetourExtensions::CheckValidPositon(&manager, position));
  EXPECT_TRUE(DetourExtensions::CheckValidPositon(&walked, position));
  EXPECT_TRUE(Near(position, {1, 5, 1}));
  DetourExtensions::ColliderLayaer = 0;
}

TEST_F(Scenes, AGridIsShownUntilTheSceneIsLeft) {
  DetourExtensions::WalkSurfaceLayer = 0;
  auto* bundle = host::AssetBundle::OpenMemory(host::PackBundle({{"AStarDebug/walkable.prefab", "{}"},
                                                                 {"AStarDebug/unWalkable.prefab", "{}"},
                                                                 {"AStarDebug/obs_skill.prefab", R"({"layer": 4})"}}));
  host::BuiltIn::Use(bundle);
  Detour::VlkSceneAStarDetour detour;
  detour.OpenDebugMode = true;
  // Column after column, (0, 0) and (1, 1) are 0, (0, 1) is 1 and (1, 0) is 3: two walkable cells,
  // one without a marker and one blocked by a skill, so three markers.
  detour.SetGrid({2, 2, {0, 1, 3, 0}}, 10, 20);
  detour.OnEnter();
  EXPECT_EQ(GameObject::Find("AstarDebugRoot")->transform()->ChildCount(), 3);
  EXPECT_EQ(GameObject::Find("1|0")->Layer(), 4);
  EXPECT_TRUE(Near(GameObject::Find("1|1")->transform()->Position(), {11.5f, 0.2f, 21.5f}));
  EXPECT_THROW(Detour::AStarDebugMgr::AddGridGameobject({1, 1}), std::invalid_argument);
  // Leaving drops the grid as well as the markers, so entering again has nothing to draw.
  detour.OnLeave();
  detour.OnEnter();
  EXPECT_EQ(GameObject::Find("AstarDebugRoot")->transform()->ChildCount(), 0);
  host::BuiltIn::Use(nullptr);
  bundle->Unload(true);
}

}  // namespace
