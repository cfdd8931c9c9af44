// Pooled effects.
#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/draw/Renderer.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "render/effects/EffectMgr.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"

using namespace host;
using Zarn::Effect::EffectMgr;

namespace {

const char kEmitter[] = R"({"components": {"ParticleSystem": {"main": {"loop": false}}, "ParticleSystemRenderer": {}}})";

// Of three emitters and a trail.
struct Effects {
  Effects() { Clock::DriveByHand(); }
  // The effects go first, while the objects of the scene still exist, and the clock is handed back
  // last.
  ~Effects() {
    effects.Dispose();
    Scene::UnloadAll();
    Clock::DriveByItself();
  }

  EffectMgr::Handle Play() { return effects.PlayEffectEx(name, nullptr, {}, 0, {1, 2, 3}, {1, 0, 0, 0}, 2, -1); }
  // Plays all of them before it stops the first, so that count instances are in use at once.
  // Stopping each right after its start would let one instance serve them all. The stops wait
  // until every effect has loaded.
  void Fill(int count) {
    std::vector<EffectMgr::Handle> all;
    for (int i = 0; i < count; ++i) all.push_back(Play());
    resources.Run([&] {
      return std::ranges::all_of(all, [](auto& one) { return one->template Object<Zarn::Effect::EffectObject>()->IsLoaded(); });
    });
    for (auto& one : all) effects.StopEffect(one);
  }

  // Declared before resources, whose initializer builds the prefab's text from both.
  const std::string name = "burst.prefab", emitter = kEmitter;
  Velkin::Resources::ResourcesTest resources{{{"fx/" + name, R"({"children": [)" + emitter + "," + emitter + "," + emitter +
                                                                 R"(, {"components": {"TrailRenderer": {}}}]})"}}};
  EffectMgr& effects = EffectMgr::Inst();
};

}  // namespace

RATIO("play and stop a pooled effect / clone and destroy its template", 0.1) {
  Effects pool;
  // Loads the prefab and leaves one stopped effect behind, so the first timed play does not pay
  // for loading.
  pool.Fill(1);
  auto* source = pool.resources->GetAssetSync<GameObject>(pool.name);
  // The frame tidies the lists of what was switched on and off.
  auto inOneFrame = [](auto once) {
    // A hundred rounds share one frame, so the cost of that frame weighs little in either side.
    for (int i = 0; i < 100; ++i) once();
    Loop::Run(1);
    bench::Keep(Renderer::All());
  };
  bench.Ours([&] { inOneFrame([&] { pool.effects.StopEffect(pool.Play()); }); });
  bench.Theirs([&] { inOneFrame([&] { DestroyNow(GameObject::Instantiate(source)); }); });
}

RATIO("1,000 effects play for 30 frames / 100", 11) {
  Effects pool;
  // As many as the larger side plays at once, so neither side has to load while it is timed.
  pool.Fill(1000);
  std::vector<EffectMgr::Handle> playing;
  auto play = [&](int count) {
    for (int i = 0; i < count; ++i) playing.push_back(pool.Play());
    for (int frame = 0; frame < 30; ++frame) {
      Loop::Run(1);
      pool.effects.Update();
      bench::Keep(Renderer::All());
    }
    // Stopping them is part of each pass, and the next one starts with an empty list again.
    for (auto& one : playing) pool.effects.StopEffect(one);
    playing.clear();
  };
  bench.Ours([&] { play(1000); });
  bench.Theirs([&] { play(100); });
}
