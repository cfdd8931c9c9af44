/*
 * Tests that copies are reused per template, come back placed and scaled like new, and are never
 * handed to two users. The pool is one for the whole process, so the fixture empties it after each
 * test, then unloads the scenes and destroys the template.
 */
#include "util/pools/PrefabPool.h"

#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using namespace host;
using Utils::PrefabPool;

namespace {

class Tower : public Component {
  DESCRIBE(Tower, Component)
 public:
  // Keeps the place at the moment of waking, which shows whether the copy was placed before that.
  void Awake() override { wokeAt = transform()->Position(); }
  Vec3 wokeAt{0};
};

class Brief : public Component {
  DESCRIBE(Brief, Component)
 public:
  // Shortens the component list during waking, so an index looked up afterwards would be off by
  // one.
  void Awake() override { DestroyNow(this); }
};

struct Prefabs : testing::Test {
  Prefabs() : prefab(GameObject::CreateTemplate("tower")->AddComponent<Tower>()) {}
  ~Prefabs() override {
    PrefabPool::Inst().Clear();
    Scene::UnloadAll();
    DestroyNow(prefab->gameObject());
  }
  PrefabPool& pool = PrefabPool::Inst();
  Tower* prefab;
};

TEST_F(Prefabs, WaitForTheirNextUse) {
  Tower* tower = pool.Spawn(prefab, {1, 2, 3});
  EXPECT_EQ(tower->wokeAt, Vec3(1, 2, 3));
  auto* camp = GameObject::Create("camp")->transform();
  camp->LocalScale(Vec3(2));
  // Under a parent of scale 2 the copy's own scale can change when it is taken out again; Spawn
  // must bring it back to 1.
  tower->transform()->Parent(camp, false);
  pool.Recycle(tower);
  EXPECT_FALSE(tower->gameObject()->ActiveSelf());
  EXPECT_EQ(pool.Count(prefab), 1);
  auto* other = GameObject::CreateTemplate("other");
  // Another template has its own waiting list, so the tower isn't offered here.
  EXPECT_NE(pool.Spawn(other->AddComponent<Tower>()), tower);
  DestroyNow(other);
  EXPECT_EQ(pool.Spawn(prefab, {4, 5, 6}), tower);
  EXPECT_TRUE(tower->gameObject()->ActiveSelf() && !tower->transform()->Parent());
  EXPECT_EQ(tower->transform()->Position(), Vec3(4, 5, 6));
  EXPECT_EQ(tower->transform()->LocalScale(), Vec3(1));
  EXPECT_EQ(pool.Count(prefab), 0);
}

TEST_F(Prefabs, AnotherComponentMayRemoveItselfAsTheCopyWakes) {
  auto* camp = GameObject::CreateTemplate("camp");
  camp->AddComponent<Brief>();
  auto* first = camp->AddComponent<Tower>();
  camp->AddComponent<Tower>();
  Tower* copy = pool.Spawn(first);
  // GetComponent finds the first Tower, and the copy must be that one, not the second.
  EXPECT_EQ(copy, copy->gameObject()->GetComponent<Tower>());
  DestroyNow(camp);
}

TEST_F(Prefabs, ARecycledOneIsNeitherDestroyedNorSharedByTwo) {
  LogLines log;
  Ref<Tower> tower = pool.Spawn(prefab);
  pool.Recycle(tower);
  pool.Recycle(tower);
  EXPECT_THAT(log.Take(), testing::HasSubstr("recycled twice"));
  // Lets a frame pass, in which a pending destruction would take effect.
  Loop::Run(1);
  EXPECT_EQ(pool.Spawn(prefab), tower);
  EXPECT_NE(pool.Spawn(prefab), tower);

  pool.Recycle(tower);
  // The waiting list still holds the dead copy; Spawn must skip it and make a new one.
  DestroyNow(tower->gameObject());  // with its scene
  EXPECT_NE(pool.Spawn(prefab), nullptr);

  tower = pool.Spawn(prefab);
  pool.Clear();
  pool.Recycle(tower);  // not known any more
  Loop::Run(1);
  // After Clear the copy is foreign, so Recycle destroyed it and the Ref reads as empty.
  EXPECT_FALSE(tower);
}

}  // namespace
