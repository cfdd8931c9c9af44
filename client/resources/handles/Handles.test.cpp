/*
 * Drives the handles against a small made-up bundle, "town", and checks what they do to real
 * instances, materials and clips. A test sets wishes on a handle, loads it, lets the resource
 * manager run until the answer has come, and then looks at the instance itself. Much of it is
 * about giving back: pool counts, reference counts and the number of cached bundles show whether a
 * load was returned exactly once. The tests share the manager, the scenes, the clock and the
 * static hook of Door, so what they set there has to be put back.
 */
#include "host/animation/Animation.h"
#include "host/base/Clock.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/Picture.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "resources/handles/AnimObjectRes.h"
#include "resources/handles/AnimationClipEx.h"
#include "resources/handles/MaterialEffectComponent.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/pools/DynamicResMod.h"
#include "resources/testing/ResourcesTest.h"

using namespace SlgGame;
using host::GameObject, host::Material, host::Renderer, host::Vec3;
using Velkin::Resources::ResourcesTest;

namespace {

// A renderer with two materials, an Animation, and a tag on the object. The effects test relies on
// this: recolouring is expected on the first material and not on the second, and an effect for
// another tag must miss this object.
constexpr char kHouse[] =
    R"({"components": {"MeshRenderer": {"materials": ["Wall.mat", "nochangecolor.mat"]}, "Animation": {}}, "tag": "ChangeColor"})";

// Lets a test run its own code in the middle of a handle's work, at the moment when the instance
// is switched off.
struct Door : host::Component {
  DESCRIBE(Door, host::Component)
 public:
  void OnDisable() override {
    // Calling an empty std::function throws, and the hook is empty outside the one test that sets
    // it.
    if (hidden) hidden();
  }
  // Static because the component is made from the prefab during the load, when the test has no
  // pointer to it yet.
  static inline std::function<void()> hidden;
};
REGISTER(Door);

struct HandlesTest : testing::Test {
  // The body of a destructor runs before the members go, so the pools and scenes are emptied while
  // the resource manager still exists.
  ~HandlesTest() override {
    DynamicResMod::Inst().Dispose();
    host::Scene::UnloadAll();
  }
  // Ends on failure as well as on success, so callers check IsLoaded themselves. A failed ASSERT
  // leaves only this function and not the test that called it.
  void Wait(ObjectRes& handle) {
    ASSERT_TRUE(resources.Run([&] { return !handle.IsLoading(); }));
  }
  // Must stand before resources, whose initializer copies these bytes into wall.png; members are
  // built in the order of their declaration.
  std::vector<uint8_t> png = host::Picture(1, 1).Png();
  host::Shader* lit = host::Shader::Add("Castle/Lit", "_BaseColor 1 1 1 1\n#vertex\nvoid main() {}\n#fragment\nvoid main() {}\n");
  ResourcesTest resources{
      {{"town/House.prefab", kHouse},
       {"town/Wall.mat", R"({"shader": "Castle/Lit", "values": {"_BaseColor": [1, 0, 0, 1], "_MainTex": "wall.png"}})"},
       {"town/wall.png", {png.begin(), png.end()}},
       {"town/nochangecolor.mat", R"({"shader": "unlit"})"},
       {"town/Tree.prefab", "{}"},
       {"town/Gate.prefab", R"({"components": {"Door": {}}})"},
       {"town/note.txt", "text"}}};
};

// What is set on a handle without an instance is kept, done to the instance when it comes, and
// done again to the one after a Reload.
TEST_F(HandlesTest, WishesWaitForTheInstanceAndForTheNext) {
  GameObject* town = GameObject::Create("town");
  // Away from the origin, so that world and local positions differ: the world position (10, 0, 4)
  // is (-90, 0, 4) seen from the town. A mix-up of the two would show.
  town->transform()->LocalPosition({100, 0, 0});
  GameObjectRes house("House.prefab");
  house.parent(town->transform());
  house.position({10, 0, 4});
  house.localScale(Vec3(2));
  house.layer(7);
  house.Active(false);
  house.SortingOrder = 5;
  house.SetAllRenderEnable(false, true);
  // Nothing is loaded yet, so this is the wish read back.
  EXPECT_EQ(house.position(), Vec3(10, 0, 4));
  auto expect = [&] {
    Wait(house);
    ASSERT_TRUE(house.IsLoaded());
    EXPECT_TRUE(house.Transform()->Parent() == town->transform() && house.Transform()->Position() == Vec3(10, 0, 4));
    EXPECT_TRUE(house.Transform()->LocalScale() == Vec3(2) && house.GameObject()->Layer() == 7 &&
                !house.GameObject()->ActiveSelf());
    EXPECT_EQ(house.GetComponent<Renderer>()->SortingOrder(), 5);
  };
  house.Load();
  expect();
  EXPECT_FALSE(house.GetComponent<Renderer>()->Enabled());
  house.Reload();
  expect();

  // Takes the place of the earlier world position. If both were kept, the order in which they are
  // applied would decide.
  house.localPosition({1, 0, 0});
  house.Reload();
  Wait(house);
  EXPECT_EQ(house.Transform()->LocalPosition(), Vec3(1, 0, 0)) << "the last wish counts";

  // From here on the position belongs to the present instance only, and the next one must not get
  // it.
  house.KeepTransformValue = false;
  house.position(Vec3(1));
  house.Destroy();
  resources->ForceGC();
  house.Load();
  Wait(house);
  EXPECT_NE(house.Transform()->Position(), Vec3(1));
}

// Counts answers against returns: a repeated Load, a Destroy while waiting and a change of name
// must neither lose a reference nor return one twice.
TEST_F(HandlesTest, EveryLoadIsGivenBackOnce) {
  int loaded = 0;
  ObjectRes note;
  note.OnResLoaded += [&] { ++loaded; };
  note.Name("note.txt");
  note.Load();
  // Asks for nothing, as the same name is already on its way.
  note.Load();
  // Forgets the awaited name but leaves the status at waiting. The next Load therefore sends a
  // second request, and the handle has two answers coming.
  note.Destroy();
  note.Load();  // both are on their way: the first serves
  Wait(note);
  // Gives the second answer time to arrive. It finds the handle loaded, so it is given back and
  // OnResLoaded stays at one call.
  resources->Update();
  EXPECT_TRUE(note.IsLoaded() && loaded == 1);
  note.Name("House.prefab");
  note.Load();
  // Changing the name sets the status to NONE, so the house that arrives later is given back
  // without touching this handle.
  note.Name("note.txt");
  ObjectRes house;
  house.Name("House.prefab");
  house.Load();
  Wait(house);  // and with it the load that nobody wants any more
  house.Destroy();
  EXPECT_FALSE(note.IsLoading() || note.IsLoadComplete());
  resources->ForceGC();
  // A reference that was not given back would still hold its bundle here.
  EXPECT_EQ(resources->CachedBundleCount(), 0);

  // One name that does not exist, and one that exists but is no GameObject. Both must end as
  // complete without an object, and leave nothing behind in the cache.
  for (const char* name : {"nowhere.txt", "note.txt"}) {
    GameObjectRes wrong(name);
    wrong.Load();
    Wait(wrong);
    EXPECT_TRUE(wrong.IsLoadComplete() && !wrong.IsLoaded()) << name;
  }
  resources->ForceGC();
  EXPECT_EQ(resources->CachedBundleCount(), 0);
}

TEST_F(HandlesTest, AWrongTypeIsAFailedLoad) {
  ObjectRes first, second;
  first.Name("note.txt");
  second.Name("note.txt");
  first.Load();
  Wait(first);
  // The first handle already holds the text, so the answer comes within Load and there is no Wait.
  // The type does not fit, which gives status ERROR.
  second.Load<Material>();
  EXPECT_TRUE(second.IsLoadComplete() && !second.IsLoaded());
}

TEST_F(HandlesTest, AnInstanceHasOneUserAtATime) {
  GameObjectRes tree("Tree.prefab"), other("Tree.prefab");
  tree.Load();
  Wait(tree);
  GameObject* instance = tree.GameObject();
  // Handing a handle the instance it already has must not release it, or the other handle could
  // get the same one.
  tree.GameObject(instance);
  other.Load();
  Wait(other);
  EXPECT_TRUE(tree.GameObject() == instance && other.GameObject() != instance);

  // Nor does its last user's tween reach the next.
  tree.RunTweenScale(3, 1);
  // One step of 0.1, so that the tween towards scale 3 is under way when the handle lets go.
  host::Loop::Run(1, 0.1f);
  tree.Destroy();
  // The same instance is returned a second time and must count once. The pool then holds 1, the
  // Reload of the other handle adds one and takes one, and the Load of tree takes the last: 0
  // pooled, 2 in use. Counted twice, one would be left over.
  resources->ReleaseInstance("Tree.prefab", instance);
  other.Reload();
  tree.Load();
  EXPECT_EQ(resources->FindAsset("Tree.prefab")->PoolCount(), 0);
  EXPECT_EQ(resources->FindAsset("Tree.prefab")->Reference(), 2);
  host::Loop::Run(2, 0.1f);
  EXPECT_EQ(instance->transform()->LocalScale(), Vec3(1));
}

// Changes nearly everything a handle can change, gives the instance back, and compares what the
// next user gets with what was noted at the start.
TEST_F(HandlesTest, AnInstanceGoesBackAsItCame) {
  AnimObjectRes house("House.prefab"), next("House.prefab");
  house.Load();
  Wait(house);
  GameObject* instance = house.GameObject();
  auto* animation = house.GetComponent<host::Animation>();
  // Set to a known value, so that the last check can tell whether PlayAutoAnimation left a trace.
  animation->PlayAutomatically(false);
  auto* renderer = house.GetComponent<Renderer>();
  // A copy of the list and not a reference, since the list of the renderer is about to change.
  auto materials = renderer->SharedMaterials();
  const int order = renderer->SortingOrder(), layer = instance->Layer();
  std::unique_ptr<host::AnimationClip> walk(new host::AnimationClip);
  animation->AddClip(walk.get(), "House@walk");

  house.SetTransparent(0.5f);
  house.ChangeColor({0, 1, 0, 1});
  house.SetAllRenderOrder(9, true);
  house.SetAllRenderLayer(6, true);
  house.SetAllRenderEnable(false, true);
  house.Active(false);
  house.PlayAutoAnimation("walk");
  EXPECT_TRUE(animation->Clip() == walk.get() && animation->IsPlaying());
  house.Destroy();
  next.Load();
  // The rest of the test looks at this instance through old pointers, so it makes sense only if
  // the pool hands out the same one.
  ASSERT_EQ(next.GameObject(), instance);
  EXPECT_TRUE(std::ranges::equal(renderer->SharedMaterials(), materials, host::RefSame()));
  EXPECT_TRUE(renderer->Enabled() && renderer->SortingOrder() == order && instance->Layer() == layer);
  EXPECT_FALSE(animation->PlayAutomatically() || animation->Clip() || animation->IsPlaying());

  // Also one whose parts were hidden when it was first changed.
  next.Active(false);
  next.GetAllRenderers(false);
  next.ChangeColor({0, 1, 0, 1});
  next.Active(true);
  next.SetTransparent(0.5f);
  next.Destroy();
  EXPECT_TRUE(std::ranges::equal(renderer->SharedMaterials(), materials, host::RefSame()));
}

// A handle may be destroyed or deleted by code that it calls itself, and must then stop without
// touching its members.
TEST_F(HandlesTest, ACallbackMayBeTheEndOfItsHandle) {
  auto tree = std::make_unique<AnimObjectRes>("Tree.prefab");
  tree->SetLoadedCallBack([&] { tree.reset(); });
  tree->Load();
  ASSERT_TRUE(resources.Run([&] { return !tree; }));
  // The deleted handle has still given its instance back.
  EXPECT_EQ(resources->FindAsset("Tree.prefab")->Reference(), 0);

  GameObject* closed = GameObject::Create("closed");
  closed->SetActive(false);
  // The instance can be hidden by its own wish or by a closed parent. Either way Door is disabled
  // while the handle is still at work on the new instance, and the hook destroys the handle's hold
  // on it.
  for (bool byParent : {false, true}) {
    AnimObjectRes gate("Gate.prefab");
    if (byParent) gate.parent(closed->transform());
    else gate.Active(false);
    // More wishes, so that there is work left that the handle could wrongly try on an instance it
    // no longer has.
    gate.SortingOrder = 5;
    gate.PlayAnimation("open");
    bool told = false;
    Door::hidden = [&] {
      told = true;
      gate.Destroy();
    };
    gate.Load();
    ASSERT_TRUE(resources.Run([&] { return !gate.IsLoading(); }));
    // The hook refers to told and gate, which end with this round of the loop.
    Door::hidden = {};
    EXPECT_TRUE(told) << byParent;
  }
  EXPECT_EQ(resources->FindAsset("Gate.prefab")->Reference(), 0);
}

TEST_F(HandlesTest, SurfacesTurnTransparentAndBack) {
  GameObjectRes house("House.prefab"), twin("House.prefab");
  house.Active(false);  // it comes hidden
  // Two wishes for the same thing before the load: the later one, transparent at 0.5, has to win.
  house.SetOpaque();
  house.SetTransparent(0.5f);
  house.Load();
  twin.Load();
  Wait(house);
  Wait(twin);
  house.Active(true);
  auto material = [](GameObjectRes& handle) { return handle.GetComponent<Renderer>()->SharedMaterial(); };
  Material* clear = material(house);
  EXPECT_TRUE(clear->GetColor("_BaseColor").a == 0.5f && clear->RenderQueue() == 3000 &&
              clear->GetTag("RenderType") == "Transparent");
  // The twin came from the same prefab and has to stay opaque, so the alpha was not written into
  // the material they shared.
  EXPECT_EQ(material(twin)->GetColor("_BaseColor").a, 1);
  twin.SetTransparent(0.25f);
  // Transparent houses share one material as well. Setting 0.25 through the twin therefore changes
  // it for both, and the house drops from 0.5 to 0.25.
  EXPECT_TRUE(material(twin) == clear && clear->GetColor("_BaseColor").a == 0.25f);
  house.SetOpaque();
  // Alpha 1 and red 1 are the values of Wall.mat.
  EXPECT_TRUE(material(house)->GetColor("_BaseColor").a == 1 && material(house)->GetColor("_BaseColor").r == 1);

  // Nor do they turn white when the bundle with their textures was closed in between.
  house.Destroy();
  // Both handles have to let go, or the bundle would stay open and the case would not arise.
  twin.Destroy();
  resources->ForceGC();
  house.Load();
  Wait(house);
  house.SetTransparent(0.5f);
  EXPECT_TRUE(material(house)->GetTexture("_MainTex"));
  house.SetOpaque();
  EXPECT_TRUE(material(house)->GetTexture("_MainTex"));
}

// Transparent houses share a material, but the offset of a dragged one must not reach the others.
// The house therefore needs a look of its own until the dragging ends.
TEST_F(HandlesTest, AHouseThatTurnsTransparentWhileItIsDraggedLeavesTheOthersInTheirPlace) {
  GameObjectRes house("House.prefab"), twin("House.prefab");
  house.Load();
  twin.Load();
  Wait(house);
  Wait(twin);
  auto look = [](GameObjectRes& handle) {
    Material* material = handle.GetComponent<Renderer>()->SharedMaterial();
    return std::pair(material->GetColor("_BaseColor").a, material->GetFloat("_OffsetUnits"));
  };
  house.DragableState(true);
  house.SetTransparent(0.5f);
  twin.SetTransparent(0.5f);
  EXPECT_EQ(look(house), std::pair(0.5f, -500000.0f));
  EXPECT_EQ(look(twin), std::pair(0.5f, 0.0f));
  house.DragableState(false);
  // Only the offset goes; the transparency set during the drag stays.
  EXPECT_EQ(look(house), std::pair(0.5f, 0.0f));
  house.SetOpaque();
  twin.SetOpaque();
  EXPECT_EQ(look(house), std::pair(1.0f, 0.0f));
  EXPECT_EQ(look(twin), std::pair(1.0f, 0.0f));
}

TEST_F(HandlesTest, EffectsChangeCopiesOfTheMaterials) {
  GameObjectRes house("House.prefab");
  house.ChangeColor({0, 1, 0, 1});
  // Replaces the first colour, as both effects have the same type and name. The material is
  // checked for blue.
  house.ChangeColor({0, 0, 1, 1});
  house.Load();
  Wait(house);
  // A reference, so the later checks see what the renderer has at that time.
  auto& materials = house.GetComponent<Renderer>()->SharedMaterials();
  // Takes a reference of its own, which the ReleaseAsset at the end gives back.
  Material* own = resources->GetAssetSync<Material>("Wall.mat");
  EXPECT_NE(materials[0].get(), own);
  EXPECT_TRUE(materials[0]->IsKeywordEnabled("_CHANGECOLOR") && materials[0]->GetColor("_ChangeColor").b == 1);
  EXPECT_FALSE(materials[1]->IsKeywordEnabled("_CHANGECOLOR") || own->IsKeywordEnabled("_CHANGECOLOR"));
  house.DragableState(true);
  EXPECT_EQ(materials[1]->GetFloat("_OffsetUnits"), -500000);

  // The house has the tag "ChangeColor", so an effect for "Lamp" finds no renderer here.
  MaterialEffectParameterInfo elsewhere{
      .ParameterType = MaterialEffectParameterTypes::Float, .Name = "_Glow", .Tag = "Lamp", .FloatValue = 1};
  house.AddMaterialEffect(elsewhere);
  EXPECT_GT(elsewhere.ShaderPropertyID, 0);
  EXPECT_FALSE(materials[0]->HasProperty("_Glow"));
  house.ClearMaterialEffect();
  EXPECT_EQ(materials[0].get(), own);
  house.AddMaterialEffect(elsewhere);
  // Copies were made again for the new effect, but it changed none of them, so the renderer keeps
  // the material of the bundle.
  EXPECT_EQ(materials[0].get(), own);
  resources->ReleaseAsset("Wall.mat");
}

TEST_F(HandlesTest, ClipsPlayByTheirShortNames) {
  // A clip that moves its object from 0 to end in end seconds, so the position tells the time
  // played.
  auto clip = [](float end, const char* path) {
    auto* made = new host::AnimationClip;
    made->AddTrack({path, host::AnimationClip::Track::Kind::Position, {{0, Vec3(0)}, {end, Vec3(end)}}});
    return made;
  };
  std::unique_ptr<host::AnimationClip> walk(clip(2, "")), idle(clip(4, "")), wave(clip(1, ""));
  walk->wrap = host::WrapMode::Loop;
  GameObject* knight = GameObject::Create("Knight.prefab");
  auto* animation = knight->AddComponent<host::Animation>();
  animation->AddClip(walk.get(), "Tree@walk");
  animation->AddClip(idle.get(), "Model@idle");
  auto* more = knight->AddComponent<AnimationClipEx>();
  more->ani1 = wave.get();
  more->ani1Name = "Tree@wave";

  AnimObjectRes handle("Tree.prefab");
  int loaded = 0;
  handle.SetLoadedCallBack([&] { ++loaded; });
  handle.PlayAnimation("walk");
  handle.CrossFadeQueued("walk", 1);
  // Without an instance there are no clips to ask, and the length is -1.
  EXPECT_EQ(handle.GetAnimLength("walk"), -1);
  handle.GameObject(knight);
  EXPECT_EQ(loaded, 1);
  EXPECT_TRUE(animation->IsPlaying("Tree@walk"));
  EXPECT_EQ(handle.GetAnimLength("walk"), 2);
  EXPECT_EQ(handle.GetAnimClip("idle"), idle.get());
  // With the clock driven by hand, the steps below add up to exact positions.
  host::Clock::DriveByHand();
  host::Loop::Run(6, 0.25f);
  // 6 steps of 0.25 make 1.5 seconds, and so position 1.5. Three more make 2.25, which in a
  // looping clip of 2 seconds is 0.25.
  EXPECT_EQ(knight->transform()->LocalPosition(), Vec3(1.5f));
  host::Loop::Run(3, 0.25f);
  EXPECT_EQ(knight->transform()->LocalPosition(), Vec3(0.25f));

  handle.PlayAnimation("wave");
  EXPECT_FALSE(animation->IsPlaying("Tree@wave"));
  handle.PlayAnimation("wave", false);
  EXPECT_TRUE(animation->IsPlaying("Tree@wave"));
  // Waits for wave to end. That clip lasts 1 second and the loop runs for 1.5, so walk has begun
  // by then.
  handle.CrossFadeQueued("walk", 0);
  host::Loop::Run(6, 0.25f);
  EXPECT_TRUE(animation->IsPlaying("Tree@walk"));
  handle.StopAnim();
  EXPECT_FALSE(animation->IsPlaying());
  AnimObjectRes fullyNamed("Tree.prefab");
  // A name that has its prefix already is taken as it is; with the prefix of this handle it would
  // not be found.
  fullyNamed.PlayAnimation("Model@idle", true, true);
  knight->SetActive(false);
  fullyNamed.GameObject(knight);
  knight->SetActive(true);
  EXPECT_TRUE(animation->IsPlaying("Model@idle")) << "also one that came while it was hidden";
  // The clock is shared, so a test that runs later would otherwise find it standing still.
  host::Clock::DriveByItself();
  handle.Destroy();
  // The test made this knight and handed it over, so Destroy lets go of it without destroying it.
  EXPECT_TRUE(Ref<GameObject>(knight));
}

}  // namespace
