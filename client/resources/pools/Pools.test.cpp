/*
 * Checks the pools, their managers and groups, and DynamicResMod on real scene objects.
 * ExpectReuse runs one script of gets and puts over four kinds of pool; the other tests each take
 * up a rule of their own, such as scale, nested puts or restarts. The managers are shared by the
 * whole process, so the PoolsTest fixture empties them after each test, and it fails a test that
 * leaves a log line unread. Several tests watch objects through a Ref, which turns empty on
 * destruction, after running the pending destroys.
 */
#include "engine/core/AtRestart.h"
#include "host/base/LogLines.h"
#include "host/objects/Behaviours.h"
#include "host/objects/Scene.h"
#include "resources/pools/DorrelObjectPoolManager.h"
#include "resources/pools/DynamicResMod.h"
#include "resources/pools/GameObjectPoolProfiler.h"
#include "resources/pools/PoolGroups.h"

using namespace Dorrel;
using host::GameObject, host::Vec3;
using SlgGame::DynamicResMod;

namespace {

struct Marker : host::Component {
  DESCRIBE(Marker, host::Component)
 public:
  // Runs within the switch to inactive, which lets a test act in the middle of a pool's Put.
  void OnDisable() override {
    if (hidden) hidden();
  }
  std::function<void()> hidden;
};
struct Other : host::Component {
  DESCRIBE(Other, host::Component)
};
REGISTER(Marker);
REGISTER(Other);

struct PoolsTest : testing::Test {
  // The pools go before the template they were made from, which a test may have set to null
  // already.
  ~PoolsTest() override {
    ComponentPoolManager::Instance().ReleasePools(true);
    GameObjectPoolManager::Instance().ReleasePools(true);
    GameObjectPoolByLocalScaleManager::Instance().ReleasePools(true);
    GameObjectPoolPrefabMap::Instance().Cleanup();
    host::DestroyNow(prefab);
    host::Scene::UnloadAll();
    EXPECT_EQ(log.Take(), "");
  }
  host::LogLines log;
  GameObject* prefab = GameObject::CreateTemplate("Tree");
};
constexpr char kTwice[] = "Internal error. Trying to destroy object that is already released to pool.\n";

// All kinds of pools do this alike.
template <class Pool, class Get, class Put>
void ExpectReuse(Pool& pool, host::LogLines& log, Get get, Put put) {
  // CountCreate is a method in the pools of whole scene objects and a field in those built on
  // ObjectPoolBase.
  auto count = [&] {
    if constexpr (requires { pool.CountCreate(); }) return pool.CountCreate();
    else return pool.CountCreate;
  };
  auto a = get(), b = get(), c = get();
  EXPECT_EQ(count(), 3);
  put(a);
  put(b);
  EXPECT_TRUE(pool.CountInactive() == 2 && pool.CountActive() == 1 && !pool.IsPoolNotUsed());
  // Last in, first out: b came back after a.
  EXPECT_EQ(get(), b);
  put(b);
  EXPECT_EQ(log.Take(), "");
  put(b);
  EXPECT_EQ(log.Take(), kTwice);
  // Here a and b are free and c is out, so the count drops from 3 to 1.
  pool.ReleasePool();
  EXPECT_TRUE(count() == 1 && pool.CountInactive() == 0);
  put(c);
  EXPECT_TRUE(pool.IsPoolNotUsed());
  // A released pool still takes c back and hands it out; the get after that finds nothing free and
  // has to make one.
  EXPECT_EQ(get(), c);
  EXPECT_TRUE(get());
}

TEST_F(PoolsTest, WhatComesBackIsUsedAgain) {
  ObjectPool<std::string> plain;
  ExpectReuse(plain, log, [&] { return plain.Get(); }, [&](auto& text) { plain.Put(text); });
  ComponentPool<Marker> components(prefab);
  ExpectReuse(components, log, [&] { return components.Get(); }, [&](Marker* marker) { components.Release(marker); });
  GameObjectPool objects(prefab);
  ExpectReuse(objects, log, [&] { return objects.Get(); }, [&](GameObject* object) { objects.Put(object); });
  // The peak was a, b and c together; afterwards at most two were out.
  EXPECT_EQ(objects.MaxActive(), 3);
  GameObjectPoolByLocalScale small(prefab);
  ExpectReuse(small, log, [&] { return small.Get(); }, [&](GameObject* object) { small.Put(object); });
}

TEST_F(PoolsTest, EverybodyHearsOfHisObjects) {
  std::string heard;
  auto& manager = DorrelObjectPoolManager::Instance();
  auto hear = [&](const char* what) { return [&heard, what](auto*) { heard += what; }; };
  manager.OnCreate = Func<void, void*>(hear("Create "));
  manager.OnGet = Func<void, void*>(hear("Get "));
  manager.OnPut = Func<void, void*>(hear("Put "));
  // The get callback throws, which must neither keep the object from being handed out nor stop the
  // callbacks that follow.
  auto pool = manager.InitPool<int>(hear("new "), [&](int*) { throw std::runtime_error("bad"); }, hear("release "));
  manager.Put(manager.Get<int>());
  // The pool's own callback is heard before the manager's, and the one that throws adds no word.
  EXPECT_EQ(heard, "new Create Get release Put ");
  EXPECT_EQ(log.Take(), "std::runtime_error: bad\n");
  EXPECT_EQ(manager.InitPool<int>(), pool);
  EXPECT_EQ(log.Take(), "pool of [int] is already created\n");

  auto out = manager.Get<int>();
  manager.ReleasePools();
  EXPECT_EQ(manager.PoolCount(), 1);
  manager.ReleasePools(true);
  EXPECT_EQ(manager.PoolCount(), 0);
  manager.ReleasePool<int>();
  // The first line comes from the Get of out, whose callback threw again.
  EXPECT_EQ(log.Take(), "std::runtime_error: bad\nInvalid type [int]! no such pool\n");

  // By a class that is known only at run time.
  heard.clear();
  // The pool used from here on has none of the callbacks given to InitPool, so only the manager's
  // three are heard.
  AnyObject any = manager.Get(typeid(int));
  manager.Put(any);
  EXPECT_EQ(manager.Get<int>(), any.As<int>());
  EXPECT_EQ(heard, "Create Get Put Get ");
  EXPECT_THROW(manager.GetPool(typeid(int))->PutPoolOject(std::make_shared<char>()), std::bad_cast);
  EXPECT_THROW(manager.Get(typeid(char)), std::invalid_argument);
  manager.ReleasePools(true);
  // The hooks write to the local heard, and the manager outlives it.
  manager.OnCreate = manager.OnGet = manager.OnPut = nullptr;
}

TEST_F(PoolsTest, ManagersKeepAPoolForEachTemplate) {
  auto& manager = GameObjectPoolManager::Instance();
  auto& names = GameObjectPoolPrefabMap::Instance();
  names.RegistPrefab("tree", prefab);
  EXPECT_THROW(names.RegistPrefab("tree", prefab), std::invalid_argument);
  EXPECT_THROW(names.GetPrefab("bush"), std::out_of_range);
  GameObject* old = GameObject::Create("old");
  names.RegistPrefab("old", old);
  // With its template destroyed, the name can be registered again.
  host::DestroyNow(old);
  names.RegistPrefab("old", prefab);
  EXPECT_EQ(names.GetPrefab("old"), prefab);
  EXPECT_THROW(manager.Get(nullptr), std::invalid_argument);

  GameObject* parent = GameObject::Create("parent");
  parent->transform()->LocalPosition({5, 0, 0});
  // The position is meant in the world: under a parent at x = 5 the tree still stands at x = 1,
  // which is -4 in the parent's space.
  GameObject* tree = manager.GetByName("tree", Vec3(1, 2, 3), {1, 0, 0, 0}, parent->transform());
  EXPECT_TRUE(tree->transform()->Position() == Vec3(1, 2, 3) && tree->transform()->Parent() == parent->transform());
  manager.Put(prefab, tree);
  EXPECT_FALSE(tree->ActiveSelf());
  // The pool's own root, named after the template, lies under the manager's.
  EXPECT_EQ(tree->transform()->Parent()->gameObject()->Name(), "TreePool");
  EXPECT_EQ(tree->transform()->Root()->gameObject()->Name(), "GameObjectPool");

  // One that is out keeps its pool, and the pool goes on.
  EXPECT_EQ(manager.Get(prefab), tree);
  EXPECT_TRUE(tree->ActiveSelf() && !tree->transform()->Parent());
  manager.ReleasePools();
  EXPECT_EQ(manager.PoolCount(), 1);
  manager.Put(prefab, tree);
  // A parked object that is destroyed must leave the count, so the one made in its place brings it
  // to 1 again and not to 2.
  host::DestroyNow(tree);
  EXPECT_TRUE(manager.Get(prefab));
  EXPECT_EQ(manager.GetPool(prefab)->CountCreate(), 1);
  EXPECT_EQ(GameObjectPoolProfiler::Instance().Report(), "GameObjectPool:1used:1\nTree   1/1   MaxActive1");
  manager.ReleasePool(prefab, true);
  manager.ReleasePool(prefab);
  EXPECT_EQ(log.Take(), "Prefab [Tree] is never pooled\n");
}

TEST_F(PoolsTest, WhatIsParkedByScaleStaysActive) {
  prefab->transform()->LocalScale(Vec3(2));
  auto& manager = GameObjectPoolByLocalScaleManager::Instance();
  GameObject* tree = manager.Get(prefab);
  tree->transform()->Position({1, 1, 1});
  manager.Put(prefab, tree);
  EXPECT_TRUE(tree->ActiveInHierarchy() && tree->transform()->LossyScale() == Vec3(0) && tree->transform()->Position() == Vec3(0));
  auto pool = manager.GetPool(prefab);
  // The member becomes null so that the fixture doesn't destroy the same template again.
  host::DestroyNow(std::exchange(prefab, nullptr));  // what is free does without
  EXPECT_EQ(pool->Get(), tree);
  EXPECT_EQ(tree->transform()->LocalScale(), Vec3(2));
  // Nothing is free any more, and a new one would need the template.
  EXPECT_THROW(pool->Get(), std::logic_error);
}

TEST_F(PoolsTest, NothingShrinksOrGrowsWithItsParents) {
  host::Transform* giant = GameObject::Create("giant")->transform();
  giant->LocalScale(Vec3(2));
  // This runs once for each new object, so the pool has to remember the size after its callback,
  // not the template's.
  auto big = [](auto* made) { made->transform()->LocalScale(Vec3(3)); };
  GameObjectPool objects(prefab, big);
  ComponentPool<Marker> markers(prefab, big);
  // Several rounds, because an error would add up: if each stay under the giant halved the size, 3
  // would become 1.5 and then 0.75.
  for (int use = 0; use < 3; ++use) {
    GameObject* tree = objects.Get(Vec3(0), {1, 0, 0, 0}, giant);
    // Under a parent of scale 2 this takes a local scale of 1.5.
    EXPECT_EQ(tree->transform()->LossyScale(), Vec3(3));
    objects.Put(tree);
    Marker* marker = markers.Get();
    marker->transform()->Parent(giant, false);
    EXPECT_EQ(marker->transform()->LocalScale(), Vec3(3));
    markers.Release(marker);
  }
}

TEST_F(PoolsTest, WhatItsCallbackDestroysIsNotKept) {
  GameObjectPool objects(prefab, {}, {}, [](GameObject* object) { host::DestroyNow(object); });
  ComponentPool<Marker> markers(prefab, {}, {}, [](Marker* marker) { host::DestroyNow(marker->gameObject()); });
  objects.Put(objects.Get());
  markers.Release(markers.Get());
  // Destroyed by their release callbacks, the objects count neither as free nor as out.
  EXPECT_TRUE(objects.CountCreate() == 0 && objects.IsPoolNotUsed() && markers.CountCreate == 0 && markers.IsPoolNotUsed());
}

TEST_F(PoolsTest, WhatIsGivenBackAgainAsItHidesIsFreeOnce) {
  prefab->AddComponent<Marker>();
  GameObjectPool objects(prefab);
  ComponentPool<Marker> components(prefab);
  GameObject* object = objects.Get();
  Marker* component = components.Get();
  object->GetComponent<Marker>()->hidden = [&] { objects.Put(object); };
  component->hidden = [&] { components.Release(component); };
  // Hiding calls Put for the same object while this Put is still under way; the inner call has to
  // be refused with a log line, or the object would be free twice.
  objects.Put(object);
  components.Release(component);
  EXPECT_EQ(log.Take(), std::string(kTwice) + kTwice);
  EXPECT_EQ(objects.CountInactive(), 1);
  EXPECT_EQ(components.CountInactive(), 1);
}

TEST_F(PoolsTest, WhatIsOutStaysWhenItsPoolIsReleased) {
  ComponentPool<Marker> components(prefab);
  components.Release(components.Get());
  host::Ref<Marker> out = components.Get();  // where it lay
  components.ReleasePool();
  // Carries out the pending destroys; without it the check could pass although the object was
  // about to go with the pool's root.
  host::RunDestroys();
  EXPECT_TRUE(out);
}

TEST_F(PoolsTest, GroupsNameTheirObjects) {
  std::string heard;
  ComponentPoolManager::Instance().OnCreate =
      Func<void, host::Component*>([&](host::Component* one) { heard += "made " + one->Name() + " "; });
  ComponentPoolGroup group([&](const std::string&) { return prefab; });
  group.onPooledGOInitiated = [&](const std::string& name, host::Component* one) { heard += name + "=" + one->Name() + " "; };
  Marker* oak = group.Get<Marker>("oak");
  // The manager's hook hears the object under its clone name, as the group renames it only
  // afterwards.
  EXPECT_EQ(heard, "made Tree(Clone) oak=oak ");
  // The name already has its pool of Marker, and a request for another class is led to that same
  // pool.
  EXPECT_THROW(group.Get<Other>("oak"), std::bad_cast);
  group.Put(oak, "oak");
  EXPECT_EQ(oak->transform()->Root()->gameObject()->Name(), "ComponentPool");
  group.ReleasePools();
  EXPECT_EQ(ComponentPoolManager::Instance().PoolCount(), 0);
  EXPECT_THROW(ComponentPoolGroup(nullptr).Get<Marker>("oak"), std::logic_error);
  ComponentPoolManager::Instance().OnCreate = nullptr;
}

TEST_F(PoolsTest, AGroupDropsWhatItGaveBackAfterAnotherHadReleasedTheirPool) {
  auto load = [&](const std::string&) { return prefab; };
  ComponentPoolGroup first(load), second(load);
  Ref<Marker> oak = first.Get<Marker>("oak");
  second.EnsureGetPool<Marker>("oak");
  // Both groups hold one pool. This drops it from the manager, while oak is out and survives, so
  // first is now the last to hold the pool and must destroy what is free in it by itself.
  second.ReleasePools();
  first.Put(oak, "oak");
  first.ReleasePools();
  host::RunDestroys();
  EXPECT_FALSE(oak);
}

TEST_F(PoolsTest, ARestartLeavesNothingOfTheOldContent) {
  auto load = [&](const std::string&) { return prefab; };
  GameObjectPoolGroup trees(load);
  ComponentPoolGroup markers(load);
  Ref<GameObject> tree = trees.Get("oak");
  Ref<Marker> marker = markers.Get<Marker>("oak");
  trees.Put(tree, "oak");
  markers.Put(marker, "oak");
  // Forces the managers to let go of their pools and destroys what is free, while both groups
  // still hold the old pools.
  VlkGame::AtRestart::RenewAll();
  // The load callback reads prefab at each call, so the groups, finding their old template gone,
  // load the new one in the last check.
  host::DestroyNow(std::exchange(prefab, GameObject::CreateTemplate("Tree")));
  host::RunDestroys();
  EXPECT_FALSE(tree || marker);
  EXPECT_TRUE(trees.Get("oak") && markers.Get<Marker>("oak"));
}

TEST_F(PoolsTest, SharedThingsBelongToTheModule) {
  auto& mod = DynamicResMod::Inst();
  mod.Start();
  GameObject *first = GameObject::Create("first"), *second = GameObject::Create("second");
  mod.AddRes("thing", first);
  mod.AddRes("thing", second);
  EXPECT_EQ(log.Take(), "[DynamicResMod.AddRes] res key exist: thing\n");
  EXPECT_EQ(mod.GetRes("thing"), first);

  GameObject* model = GameObject::Create("FlagArea");
  mod.InitGameObject("FlagArea", model, 2);
  mod.InitGameObject("FlagArea", model, 2);
  EXPECT_EQ(log.Take(), "[DynamicResMod.AddGameObject] name exist = FlagArea\n");
  // References rather than pointers, to see which of the four get destroyed.
  std::vector<Ref<GameObject>> out;
  for (int i = 0; i < 4; ++i) out.emplace_back(mod.GetGameObject("FlagArea"));
  // The model was set up with 2, so two of the three that come back are kept and the third is
  // destroyed.
  for (int i = 0; i < 3; ++i) mod.ReleaseGameObject("FlagArea", out[size_t(i)]);
  host::RunDestroys();
  EXPECT_TRUE(out[0] && out[1] && !out[2]);
  EXPECT_EQ(mod.GetGameObject("FlagArea"), out[1].get());
  // Unlike a GameObjectPool, the module hands it out switched off.
  EXPECT_FALSE(out[1]->ActiveSelf());

  mod.Clear(1);
  EXPECT_TRUE(mod.GetRes("thing"));
  mod.Clear(2);
  host::RunDestroys();
  // Of the four, out[0] lay free and goes with the module's things; out[1] and out[3] are with
  // their users and stay.
  EXPECT_TRUE(!mod.GetRes("thing") && !mod.GetGameObject("FlagArea") && !out[0] && out[1] && out[3]);
  // Nothing is pooled under that name any more, so what comes back now is destroyed.
  mod.ReleaseGameObject("FlagArea", out[3]);
  host::RunDestroys();
  EXPECT_FALSE(out[3]);
}

}  // namespace
