/*
 * Benchmarks of the entity store and its systems: making entities, stepping components, running
 * jobs on one or eight threads, and spawning through command buffers. The store alone is measured
 * with a plain EntityManager, while anything that needs systems runs in an EntityWorld, which
 * drives the clock by hand. Where both sides share one world, each sets the state it needs at its
 * start, such as the number of threads or which entities are disabled.
 */
#include "benchmarks/Bench.h"
#include "benchmarks/EntityWorld.h"
#include "ecs/assets/AssetRequest.h"
#include "host/base/Format.h"

using namespace ECS;
using bench::EntityWorld;
using host::entities::Jobs;

namespace {

struct Velocity {
  Vec3 value{0};
};
constexpr int kMillion = 1'000'000;

// Runs the same step over entities and over two plain arrays of equal length, so the ratio shows
// what the query and the storage add.
void Positions(bench::Ratio& bench, int count) {
  EntityManager entities;
  std::vector<Entity> made(count);
  entities.CreateEntities(entities.CreateArchetype<Translation, Velocity>(), made);
  Query query = entities.CreateEntityQuery(QueryDesc().All<Translation, Velocity>());
  std::vector<Vec3> positions(count), velocities(count);
  bench.Ours([&] { query.ForEach([](Translation& at, const Velocity& velocity) { at.Value += velocity.value * 0.1f; }); });
  bench.Theirs([&] {
    for (int i = 0; i < count; ++i) positions[i] += velocities[i] * 0.1f;
    bench::Keep(positions);
  });
}

// The target is a million units off along z with x kept, so the movers run side by side. Ten
// frames pass here so that setting up stays out of what is measured later.
void AddMovers(EntityWorld& world, int count) {
  for (int i = 0; i < count; ++i) EntityHelper::MoveEntity(world.Body({i, 0, 0}), {i, 0, 1e6f}, 1);
  world.Frames(10);
}

// Updates just the system that moves and the one that plays back commands, without the rest of the
// world and without advancing the clock. Both sides set the thread count themselves because they
// share the world, whose destructor puts the old count back.
void Movers(bench::Ratio& bench, int count) {
  EntityWorld world;
  AddMovers(world, count);
  System& movers = world.Named("SMoveTo");
  System& playback = world.Named("BeginSimulationCommands");
  bench.Ours([&] {
    Jobs::ThreadCount(8);
    movers.Update();
    playback.Update();
  });
  bench.Theirs([&] {
    Jobs::ThreadCount(1);
    movers.Update();
    playback.Update();
  });
}

}  // namespace

RATIO("entities: create 1,000,000 / fill plain arrays", 3) {
  std::vector<Entity> made(kMillion);
  bench.Ours([&] {
    // The manager lives inside the pass, so setting up and freeing its storage count too, as they
    // do for the arrays below.
    EntityManager entities;
    entities.CreateEntities(entities.CreateArchetype<Translation, Rotation, Velocity>(), made);
  });
  bench.Theirs([] {
    std::vector<Translation> positions(kMillion);
    std::vector<Rotation> rotations(kMillion);
    std::vector<Velocity> velocities(kMillion);
    bench::Keep(positions);
    bench::Keep(rotations);
    bench::Keep(velocities);
  });
}

FACT("entities: bytes of one beyond its components (aim 24)") {
  EntityManager entities;
  std::vector<Entity> made(kMillion);
  entities.CreateEntities(entities.CreateArchetype<Translation, Rotation, Velocity>(), made);
  // Takes the size of the three components from the bytes per entity: 68 bytes with 44 of
  // components would read "24.0".
  return Format("{0:F1}", double(entities.Bytes()) / kMillion - sizeof(Translation) - sizeof(Rotation) - sizeof(Velocity));
}

RATIO("entities: move 16,000 positions / plain arrays", 1.1) { Positions(bench, 16'000); }
RATIO("entities: move 1,000,000 positions / plain arrays", 1.5) { Positions(bench, kMillion); }
RATIO("entities: 100,000 movers on 8 threads / on one", 0.25) { Movers(bench, 100'000); }
RATIO("entities: 500 movers on 8 threads / on one", 1.1) { Movers(bench, 500); }

RATIO("entities: simulation with 100,000 at rest / with 10,000", 2) {
  EntityWorld world;
  AddMovers(world, 500);
  for (int i = 0; i < 10'000; ++i) world.Body({});
  // Disabled ones are in no query.
  std::vector<Entity> more;
  // With the 500 movers and 10,000 resting bodies this makes 100,500 entities, or 10,500 while
  // these are disabled.
  for (int i = 0; i < 90'000; ++i) more.push_back(world.Body({}));
  System& simulation = world.Named("SimulationSystemGroup");
  auto pass = [&](bool many) {
    // The first entity stands for the whole list, since all are switched together. Nothing happens
    // when the list is already in the state asked for.
    if (world.entities.HasComponent<Disabled>(more[0]) == many) {
      many ? world.entities.RemoveComponent<Disabled>(more) : world.entities.AddComponent<Disabled>(more);
      simulation.Update();
    }
    // So many updates that the switch above hardly counts.
    for (int i = 0; i < 3000; ++i) simulation.Update();
  };
  bench.Ours([&] { pass(true); });
  bench.Theirs([&] { pass(false); });
}

FACT("entities: a frame of 20,000 movers, heap allocations") {
  EntityWorld world;
  AddMovers(world, 20'000);
  return ToText(bench::AllocationsOf([&] { world.Frames(1); }));
}

RATIO("entities: spawn and destroy 10,000 effects by command buffer / directly", 2) {
  EntityWorld world;
  const WorldSystem& system = *WorldSystem::Inst();
  const EntityHelper::PlayEffectParams effect{.ResName = {EAssetType::Effect, "Spark.prefab"}, .Duration = 1};
  Query effects = system.CreateEntityQuery(QueryDesc().All<CEffect>());
  std::vector<Entity> made;
  CommandBuffer commands;
  bench.Ours([&] {
    for (int i = 0; i < 10'000; ++i) EntityHelper::PlayEffect(system.EffectArchetype(), nullptr, commands, 0, effect, true);
    // The effects exist only once the commands are played back, so this has to come before the
    // query looks for them.
    commands.Playback(world.entities);
    // Records the destruction instead of doing it, as the entities must not change while the query
    // walks over them. The second playback empties the world for the next pass.
    effects.ForEach([&](Entity entity, SortKey key) { commands.Writer(key).DestroyEntity(entity); });
    commands.Playback(world.entities);
  });
  bench.Theirs([&] {
    for (int i = 0; i < 10'000; ++i) EntityHelper::PlayEffect(effect);
    // Fills the same vector each pass, so its storage can be used again.
    effects.ToEntityArray(made);
    system.DestroyEntity(made);
  });
}
