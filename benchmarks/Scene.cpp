/*
 * Compares adding 5,000 scene entities, which ask for their own removal when updated, with doing
 * so for 500; a cost that grows in step with the number gives a ratio near 10.
 */
#include "benchmarks/Bench.h"
#include "scene/entities/VlkEntityDummyRenderer.h"
#include "scene/scenes/SubSceneManager.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Entities;
using namespace Velkin::Scenes;

namespace {

SubSceneManager* scenes = nullptr;

struct Mayfly : VlkEntityComponent {
  DESCRIBE(Mayfly, VlkEntityComponent)

 public:
  void Start() override { Enable(true); }
  void Update() override { VlkSceneEntityExtensions::RemoveEntity(scenes, Entity()); }
};

void LiveOneFrame(int count) {
  // Static, so the archetype is made on the first call and later runs measure entities alone.
  static const Archetype* mayfly = Archetype::Create({&TypeOf<VlkEntityDummyRenderer>(), &TypeOf<Mayfly>()});
  for (int i = 0; i < count; ++i) VlkSceneEntityExtensions::AddEntity(scenes, "", mayfly);
  scenes->Update();
}

}  // namespace

RATIO("5,000 scene entities added, updated and removed in one frame / 500", 12) {
  SubSceneManager manager;
  manager.SetArchetypes(Archetype::Create({&TypeOf<Entities::VlkSceneEntityContainer>()}), nullptr);
  // Both lambdas reach the manager through this pointer, so it is set before they run.
  scenes = &manager;
  bench.Ours([] { LiveOneFrame(5000); });
  bench.Theirs([] { LiveOneFrame(500); });
}
