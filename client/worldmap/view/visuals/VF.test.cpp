/*
 * Drives visuals by their handles, from creation through loading, attaching and caching to their
 * end, and then the resource handle and the pool of roots on their own. A load may be answered
 * some frames later, so a test asks first, lets frames pass, and then looks at the scene. Note
 * leaves a word when its callback runs and Heard reads these words, which shows who was called and
 * in which order.
 */
#include "worldmap/view/visuals/VF.h"

#include "facade/MapObjects.h"
#include "host/draw/MeshRenderer.h"
#include "render/quality/CSWorldObjClickInfo.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/scene/Const.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"
#include "worldmap/view/testing/VisualTest.h"
#include "worldmap/view/visuals/GameObjectPool.h"
#include "worldmap/view/visuals/GameObjectUtils.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/IGameObjMgr.h"
#include "worldmap/view/visuals/IGameObjectComponent.h"
#include "worldmap/view/visuals/ResourceCopy.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace Velkin::BigSceneFx::View {
namespace {

using host::GameObject;
using Visuals = VisualTest;

// Freed numbers come back last first: a is freed before b, so the next creation gets b's number
// and the one after it a's.
TEST_F(Visuals, HandlesAreReusedAndBadOnesAnswerNeutrally) {
  int a = Create(kRender), b = Create(kRender), first = a, second = b;
  VF::DestroyGameObject(a, false, false);
  VF::DestroyGameObject(b, false, false);
  EXPECT_EQ(a + b, 0);
  for (int bad : {0, 1, -5, first, 1 << 20}) {
    EXPECT_EQ(VF::GetPosition(bad), Const::InvalidPos);
    EXPECT_EQ(VF::GetVersion(bad), -1);
    VF::Load(bad, Note<int>("loaded"));
    VF::DestroyGameObject(bad, true, true);
    EXPECT_EQ(bad, 0);
  }
  EXPECT_EQ(Heard(), "");
  EXPECT_EQ(Create(kRender), second);
  EXPECT_EQ(Create(kRender), first);

  EXPECT_EQ(VF::CreateGameObject(0, 1), 0);
  EXPECT_EQ(VF::CreateGameObject(512, 1), 0);
  EXPECT_EQ(log.Take(), "AtUTils.GetArchetype  typelist is emtpy!\n");
  EXPECT_THROW(VF::CreateCommonlyGameObject(CommonlyGameObjType(-1), 1), std::invalid_argument);
  VF::FadeIn(first, 1);
  EXPECT_EQ(log.Take(), "[IGameObj_Facade.FadeIn] not found component: TweenAlpha\n");
  IGameObj* stale = VF::GetSafeObj(first);
  // A different number on the visual makes the lookup fail; the right one is put back below so
  // that it can be found again.
  stale->Handle = 99;
  EXPECT_FALSE(VF::IsVisible(first));
  EXPECT_TRUE(Logged("GetSafeObj CheckHandle Error: 99 != "));
  stale->Handle = first;
}

TEST_F(Visuals, KeysAreMadeOfTheirPartsAndMayCollide) {
  // The second id is 4398046511105, one above the limit, and loses six digits to become 4398046.
  // In the last pair index 500 (0x1F4) needs a ninth bit, which falls on the lowest bit of the id,
  // so ids 4 and 5 give one key.
  const std::pair<int64_t, int64_t> cases[] = {
      {VF::GetKeyForMapObj(1, 5, 2), 0x4004000000000502},
      {VF::GetKeyForMapObj(0, VF::IDCheckLimit + 1, 0), 0x4000000000000000 | int64_t(4398046) << 8},
      {VF::GetKeyForLayerEntity(1, 2, 3), 0x2000400000008003},
      {VF::GetKeyForCollapsibleModel(1, 2), 0x3000000010000002},
      {VF::GetKeyForMapObj(201, 4, 500), VF::GetKeyForMapObj(201, 5, 500)}};
  for (auto [key, expected] : cases) EXPECT_EQ(key, expected);

  // Two visuals ask for key 7. The newer one gets a key of its own below -1, so ending it can't
  // touch the entry that belongs to the older.
  int older = Show(kRender, "Castle.prefab", 7), newer = Show(kRender, "Castle.prefab", 7);
  EXPECT_LT(VF::GetSafeObj(newer)->Key, -1);
  VF::DestroyGameObject(newer, true, false);
  EXPECT_TRUE(VF::IsLoaded(older));
  EXPECT_EQ(IGameObjMgr::Inst().Get(7), VF::GetSafeObj(older));
}

TEST_F(Visuals, WhatIsAskedBeforeTheLoadIsDoneWhenItComes) {
  GameObject* root = GameObject::Create("root");
  root->transform()->Position({100, 0, 0});
  int handle = VF::CreateCommonlyGameObject(CommonlyGameObjType::NormalGameObjectWithClick, -1);
  SimpleGameObjParam* param = SimpleGameObjParam::Get();
  param->ResName("Castle.prefab");
  param->LocalPosition({1, 2, 3});
  param->SetLocalRotationAndScale(90, 2);
  param->Layer(8);
  VF::SetParam(handle, *param);
  param->Release();
  EXPECT_FALSE(param->HasResName() || param->HasLayer() || param->HasScale());
  VF::AttachTo(handle, root);
  VF::SetChildVisible(handle, "Roof", false);
  VF::SetRenderVisible(handle, false);
  VF::SetClickInfo(handle, 3, 4, 5);
  // The second callback comes while the first is waiting and isn't heard; the third runs at once,
  // since nothing is left to load.
  VF::Load(handle, Note<int>("first"));
  VF::Load(handle, Note<int>("second"));
  ASSERT_TRUE(Until([&] { return VF::GetProgress(handle) == 1; }));
  VF::Load(handle, Note<int>("third"));
  EXPECT_EQ(Heard(), "first third ");

  GameObject* castle = VF::TryGetGameObject(handle);
  // The root's x of 100 plus the local 1 gives 101. A turn of 90 degrees about y takes z to x and
  // the scale doubles it, so one step along z ends at 103.
  EXPECT_EQ(VF::GetPosition(handle), Vec3(101, 2, 3));
  EXPECT_TRUE(Near(castle->transform()->TransformPoint({0, 0, 1}), {103, 2, 3}));
  EXPECT_EQ(Child(handle, "Roof")->Layer(), 8);
  EXPECT_FALSE(Child(handle, "Roof")->ActiveSelf());
  EXPECT_FALSE(castle->GetComponent<host::Renderer>()->Enabled());
  EXPECT_TRUE(castle->GetComponent<CSTimeOfDayPrefab>()->ForceHide()) << "its lamps would shine alone";
  EXPECT_TRUE(Child(handle, "Smoke")->GetComponent<host::Renderer>()->Enabled());
  EXPECT_EQ(castle->GetComponent<SlgGame::World::CSWorldObjClickInfo>()->dataId2, 5);
  VF::SetPosition(handle, {7, 0, 7}, true, 2);
  EXPECT_EQ(VF::GetPosition(handle), Vec3(7, 107, 7));

  VF::SetResName(handle, "Marker.prefab");
  Load(handle);
  EXPECT_NE(VF::TryGetGameObject(handle), castle);
  EXPECT_EQ(VF::GetPosition(handle), Vec3(7, 107, 7)) << "a reload keeps what was asked";
  // A local position replaces the world position asked before it, so the visual sits relative to
  // its root again: 100 + 1 = 101.
  VF::SetLocalPosition(handle, {1, 2, 3}, false, 0);
  VF::SetResName(handle, "Castle.prefab");
  Load(handle);
  EXPECT_EQ(VF::GetPosition(handle), Vec3(101, 2, 3)) << "the last that was asked";
  VF::SetResName(handle, "Marker.prefab");
  Load(handle);
  EXPECT_TRUE(castle->GetComponent<host::Renderer>()->Enabled() && castle->transform()->Find("Roof")->gameObject()->ActiveSelf())
      << "given back as it came";
  EXPECT_FALSE(castle->GetComponent<CSTimeOfDayPrefab>()->ForceHide());
  EXPECT_FALSE(castle->GetComponent<SlgGame::World::CSWorldObjClickInfo>()) << "its next use isn't this object to a touch";

  IGameObj* spent = VF::GetSafeObj(handle);
  VF::DestroyGameObject(handle, true, false);
  // The mask equals that of the kind created at the start, so the spent visual itself is handed
  // out again and must show no trace of its former use.
  handle = Show(kRender | ATUtils::COM_ClickInfo, "Marker.prefab");
  EXPECT_EQ(VF::GetSafeObj(handle), spent);
  EXPECT_EQ(root->transform()->ChildCount(), 0) << "its next use isn't attached";
  EXPECT_TRUE(VF::IsVisible(handle) && VF::IsRenderVisible(handle));
}

// A visual comes back for a positive key, a version other than -1 and a delay that hasn't run out.
// Only the first row has all three, with 8 seconds away of 10 allowed. The others fail by 16
// seconds, a delay of 0, version -1 and key 0.
TEST_F(Visuals, ACachedOneComesBackWithoutLoading) {
  const struct {
    int64_t key;
    float delay;
    int version, away;
    bool kept;
  } cases[] = {{5, 10, 3, 8, true}, {6, 10, 3, 16, false}, {7, 0, 3, 1, false}, {8, 10, -1, 1, false}, {0, 10, 3, 1, false}};
  for (auto [key, delay, version, away, kept] : cases) {
    int handle = Show(kRender, "Castle.prefab", key);
    GameObject* castle = VF::TryGetGameObject(handle);
    VF::SetDelayDestroyTime(handle, delay);
    VF::SetVersion(handle, version);
    VF::DestroyGameObject(handle, true, true);
    EXPECT_FALSE(castle->ActiveInHierarchy());
    // Four frames of a quarter second make one second, so away counts seconds.
    Frames(away * 4, 0.25f);
    handle = Create(kRender, key);
    EXPECT_EQ(VF::IsLoaded(handle) && castle->ActiveInHierarchy(), kept) << key;
    EXPECT_EQ(VF::GetVersion(handle), kept ? version : -1) << key;
    VF::DestroyGameObject(handle, false, false);
  }
}

TEST_F(Visuals, OneThatIsLoadingEndsNowOrFromItsCallback) {
  int kept = Create(kRender), dropped = Create(kRender);
  for (int handle : {kept, dropped}) VF::SetResName(handle, "Castle.prefab");
  VF::Load(dropped, Note<int>("dropped"));
  VF::Load(kept, [&](int) { VF::DestroyGameObject(kept, true, false); });
  // Asked to wait, this one stays valid until its callback ends it. The other goes at once and
  // takes its callback along, so nothing is heard.
  VF::DestroyGameObject(kept, true, true);
  VF::DestroyGameObject(dropped, true, false);
  EXPECT_TRUE(VF::IsValid(kept));
  ASSERT_TRUE(Until([&] { return kept == 0; }));
  EXPECT_EQ(Heard(), "");
  EXPECT_FALSE(GameObject::Find("Castle(Clone)") || GameObject::Find("Castle"));

  int nameless = Create(kRender);
  VF::Load(nameless, nullptr);
  VF::DestroyGameObject(nameless, true, true);
  EXPECT_EQ(nameless, 0) << "nothing would ever call back";

  int missing = Show(kRender, "Nothing.prefab");
  EXPECT_EQ(log.Take(), "[Copy.ObjectResources.Load] no such asset: Nothing.prefab\n");
  EXPECT_FALSE(VF::IsLoaded(missing) || VF::GetSafeObj(missing)->IsLoading());
}

TEST_F(Visuals, WhoeverComesWhileItLoadsHearsOfIt) {
  int handle = Create(kRender, 5);
  VF::SetResName(handle, "Castle.prefab");
  VF::SetVersion(handle, 1);
  VF::SetDelayDestroyTime(handle, 10);
  VF::Load(handle, Note<int>("before"));
  // Key, version and delay let the visual into the cache while its load is running, and key 5 asks
  // for it again. The earlier callback went with the old handle, and the null one leaves room for
  // the next.
  VF::DestroyGameObject(handle, true, false);
  handle = Create(kRender, 5);
  VF::Load(handle, nullptr);
  VF::Load(handle, Note<int>("loaded"));
  ASSERT_TRUE(Until([&] { return VF::IsLoaded(handle); }));
  EXPECT_EQ(Heard(), "loaded ") << "and not who had let it go";
}

TEST_F(Visuals, AHandleFromBeforeARestartEndsNobodyElse) {
  int old = Show(kRender, "Castle.prefab", 7), loading = Create(kRender);
  VF::SetResName(loading, "Castle.prefab");
  VF::Load(loading, [&](int) { VF::DestroyGameObject(loading, true, false); });
  VF::DestroyGameObject(loading, true, true);
  EXPECT_TRUE(VF::IsValid(loading));
  // Dispose runs the waiting callback, which is what sets loading to 0. The variable old isn't
  // touched and keeps its number.
  IGameObjMgr::Inst().Dispose();
  EXPECT_FALSE(VF::IsLoaded(old) || VF::IsValid(loading));
  EXPECT_EQ(Create(kRender), 0);
  IGameObjMgr::Inst().Start();
  int fresh = Show(kRender, "Castle.prefab", 7);
  VF::DestroyGameObject(old, false, false);
  EXPECT_TRUE(VF::IsLoaded(fresh));
}

TEST_F(Visuals, OneRidesOnAnother) {
  int castle = Show(kRender | ATUtils::COM_TweenAlpha, "Castle.prefab"), child = Show(kRender, "Marker.prefab"),
      follower = Create(kRender);
  VF::SetLocalPosition(child, {0, 1, 0}, false, 0);
  VF::AttachTo(child, castle);
  IBindingPoint* roof = VF::GetSafeObj(castle)->GetBindingPoint("Roof");
  roof->OnAttachEntity(VF::GetSafeObj(follower));
  // Local height 1 on a castle at x 5 gives (5, 1, 0). The follower has nothing loaded, yet its
  // position follows the roof's point.
  VF::SetPosition(castle, {5, 0, 0}, false, 0);
  Frames();
  EXPECT_EQ(VF::GetPosition(child), Vec3(5, 1, 0));
  EXPECT_EQ(VF::GetPosition(follower), Vec3(5, 0, 0));
  EXPECT_EQ(GameObjectUtils::GetGameObjectFormParentByName(Child(castle, "Roof"), VF::TryGetGameObject(castle)->Name()),
            VF::TryGetGameObject(castle));

  VF::SetResName(castle, "Line.prefab");
  // Another model replaces the old one, so riders must get off and keep their place. Otherwise the
  // next castle could come with more than its own two children.
  Load(castle);
  EXPECT_EQ(VF::GetPosition(child), Vec3(5, 1, 0)) << "it got off";
  int next = Show(kRender, "Castle.prefab");
  EXPECT_EQ(VF::TryGetGameObject(next)->transform()->ChildCount(), 2) << "nobody rides on what the castle was";

  VF::AttachTo(child, next);
  VF::DestroyGameObject(next, false, false);
  // The point went with its visual, so Detach has to cope with one that is already gone.
  VF::Detach(child);
  EXPECT_TRUE(VF::TryGetGameObject(child)->ActiveInHierarchy()) << "also after the point is gone";
}

TEST_F(Visuals, AResourceHandleTakesOnlyTheAnswerThatItWaitsFor) {
  using enum Resources::ResStatus;
  Resources::Copy::GameObjectResource handle;
  handle.OnResLoaded = Note("loaded");
  auto settle = [&] { Until([&] { return resources->LoaderBusyInfo() == std::array<int, 3>{}; }); };
  handle.Name("Castle.prefab");
  handle.Load();
  // The castle's answer is still due when the name changes, so it goes back unheard; the marker
  // has no children, which tells the two apart.
  handle.Name("Marker.prefab");
  handle.Load();
  handle.Load();
  settle();
  EXPECT_EQ(Heard(), "loaded ");
  EXPECT_EQ(handle.Transform()->ChildCount(), 0);

  handle.Name("Line.prefab");
  handle.Load();
  handle.Destroy();
  settle();
  EXPECT_EQ(handle.ResStatus(), NONE);
  handle.Name("Wall.mat");
  handle.Load();
  handle.Destroy();
  // Destroy cleared the awaited name, so this load asks again and two answers of the same name are
  // due. The first is taken and ends in ERROR, the second goes back.
  handle.Load();
  settle();
  log.Take();
  EXPECT_EQ(Heard(), "loaded ");
  EXPECT_EQ(handle.ResStatus(), ERROR) << "no scene object";
  handle.ResStatus(DESTROYED);
  EXPECT_THROW(handle.Reload(), std::logic_error);
}

TEST_F(Visuals, RootsWaitForTheirEntityBeforeTheyServeAgain) {
  using enum GameObjectPool::EType;
  int before = GameObjectPool::AllocatedCount;
  Ref<GameObject> a = GameObjectPool::Get({1, 2, 3}, Empty), b = GameObjectPool::Get(Empty), parked = GameObjectPool::Get(Empty);
  GameObjectPool::Release(a, Empty, 0);
  GameObjectPool::Release(b, Empty, 0);
  // A root released with an entity's number waits until that entity is destroyed; those released
  // with 0 are free at once.
  GameObjectPool::Release(parked, Empty, 42);
  EXPECT_EQ(GameObjectPool::AllocatedCount, before);
  host::DestroyNow(b);
  // The destroyed b is passed over and a is handed out, moved back from (1, 2, 3) to the origin.
  EXPECT_EQ(GameObjectPool::Get(Empty), a.get());
  EXPECT_TRUE(a->ActiveSelf() && a->transform()->Position() == Vec3(0));
  EXPECT_NE(GameObjectPool::Get(Empty), parked.get());
  SlgGame::Facade::ECS::DestroyEntity(42);
  EXPECT_EQ(GameObjectPool::Get(Empty), parked.get());

  GameObjectPool::Release(a, WithClickInfo, 0);
  GameObjectPool::Release(parked, Empty, 43);
  // Ends the free root as well as the one still waiting for entity 43.
  GameObjectPool::Dispose();
  Frames();
  EXPECT_FALSE(a || parked);
}

}  // namespace
}  // namespace Velkin::BigSceneFx::View
