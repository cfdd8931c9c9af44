/*
 * Sets two host facilities beside hand-written loops: an Action with bound member handlers, and
 * world matrices read through a tree of Transforms. Both bodies only hand over closures; the
 * measuring happens inside the call to Theirs, so the locals they capture are still alive.
 */
#include "benchmarks/Bench.h"
#include "host/base/Action.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using namespace host;

namespace {
struct Counter : Tracked {
  int count = 0;
  void Add(int by) { count += by; }
};
}  // namespace

RATIO("invoke an Action of 8 Ref handlers / loop over std::function", 1.3) {
  Counter counters[8];
  Action<int> action;
  std::vector<std::function<void(int)>> functions;
  for (Counter& counter : counters) {
    action += {&counter, &Counter::Add};
    functions.push_back([&counter](int by) { counter.Add(by); });
  }
  bench.Ours([&] { action(1); });
  bench.Theirs([&] {
    for (auto& function : functions) function(1);
  });
}

RATIO("world matrices of 10,000 moving objects, depth 3 / bare loop", 1.5) {
  std::vector<Transform*> all;
  std::vector<int> parents;
  for (int i = 0; i < 100; ++i) {
    all.push_back(GameObject::Create("a")->transform());
    parents.push_back(-1);
    // An index, because parents refers to places in the same order that bare and positions use.
    // The tree holds 100 + 900 + 9,000 = 10,000 objects.
    int a = int(all.size()) - 1;
    for (int j = 0; j < 9; ++j) {
      all.push_back(GameObject::Create("b", all[size_t(a)])->transform());
      parents.push_back(a);
      int b = int(all.size()) - 1;
      for (int k = 0; k < 10; ++k) {
        all.push_back(GameObject::Create("c", all[size_t(b)])->transform());
        parents.push_back(b);
      }
    }
  }
  std::vector<Mat4> bare(all.size());
  std::vector<Vec3> positions(all.size());
  Quat turn = FromEuler({10, 20, 30});
  float x = 0;
  bench.Ours([&] {
    x += 0.01f;
    for (Transform* one : all) one->LocalPosition({x, 1, 2});
    for (Transform* one : all) bench::Keep(one->World());
  });
  bench.Theirs([&] {
    x += 0.01f;
    for (Vec3& position : positions) position = {x, 1, 2};
    for (size_t i = 0; i < bare.size(); ++i) {
      Mat4 local = Compose(positions[i], turn, Vec3(1));
      // A parent is appended before its children, so its matrix for this run is already in bare
      // when a child needs it.
      bare[i] = parents[i] < 0 ? local : bare[size_t(parents[i])] * local;
      bench::Keep(bare[i]);
    }
  });
  Scene::UnloadAll();
}
