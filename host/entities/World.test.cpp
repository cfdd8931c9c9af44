/*
 * Checks the order in which a world runs its systems, and when the transform system recomputes a
 * matrix. In the first test each system appends its name to one shared string, which is emptied
 * before each frame and compared after it. The second drives a default world by hand and compares
 * matrices with ones composed directly.
 */
#include "host/entities/World.h"

#include <gmock/gmock.h>

#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/entities/Transforms.h"
#include "host/objects/Loop.h"

namespace host::entities {
namespace {

std::string ran;

struct Speaker : System {
  void OnUpdate() override { ran += Name() + " "; }
};
struct Awake {};
struct Crew : SystemGroup {};
struct Start : Speaker {};
struct Show : Speaker {};
struct A : Speaker {};
// Notes its name before it throws, so the test sees both that it ran and that those after it still
// do.
struct B : Speaker {
  void OnUpdate() override {
    Speaker::OnUpdate();
    throw std::runtime_error("broken");
  }
};
struct C : Speaker {};
struct Guest : Speaker {};
struct Last : Speaker {};
struct Sleeper : Speaker {
  void OnCreate() override { WakeFor(QueryDesc().All<Awake>()); }
};
REGISTER_SYSTEM(Start, .world = "Test", .group = "InitializationSystemGroup");
REGISTER_SYSTEM(Show, .world = "Test", .group = "PresentationSystemGroup");
REGISTER_SYSTEM(Crew, .world = "Test");
// Show is in another group and Guest is not made at first; neither may upset the order.
REGISTER_SYSTEM(A, .world = "Test", .group = "Crew", .after = {"B", "Show", "Guest"});
REGISTER_SYSTEM(B, .world = "Test", .group = "Crew");
REGISTER_SYSTEM(C, .world = "Test", .group = "Crew", .before = {"B"});
REGISTER_SYSTEM(Guest, .group = "Crew", .after = {"B"}, .automatic = false);
// The two marks contradict each other, and the test expects .last to win: Last runs after Crew's
// members.
REGISTER_SYSTEM(Last, .world = "Test", .last = true, .before = {"Crew"});
REGISTER_SYSTEM(Sleeper, .world = "Test");

TEST(Worlds, RunTheirSystemsByTheirMarks) {
  LogLines log;
  Clock::DriveByHand();
  World world("Test");
  world.JoinLoop(World::Presents::BeforeLateUpdate);
  ran = "";
  Loop::Run(1);
  // C goes before B and A after it. Sleeper is silent, as no entity has Awake yet.
  EXPECT_EQ(ran, "Start C B A Last Show ");
  EXPECT_THAT(log.Take(), testing::HasSubstr("[B] std::runtime_error: broken"));

  EXPECT_EQ(world.GetExistingSystem<Guest>(), nullptr);
  world.GetOrCreateSystem<Guest>();
  world.GetExistingSystem<C>()->Enabled(false);
  // The entity is only recorded here. It comes into being when the commands are played in the next
  // frame, early enough for Sleeper to run in it.
  CommandWriter write = world.GetExistingSystem<BeginSimulationCommands>()->CreateCommandBuffer().Writer();
  write.AddComponent<Awake>(write.CreateEntity());
  ran = "";
  Loop::Run(1, 0.25f);
  EXPECT_EQ(ran, "Start B Guest A Sleeper Last Show ");
  // The first frame counted as time 0 and the second added 0.25 seconds, hence 250 milliseconds.
  EXPECT_EQ(world.RandomSeed(), 250u);
}

TEST(Worlds, ComputeMatricesWhereSomethingChanged) {
  // Its WritesTo names LocalToWorld, so SoleWriterOf leaves its chunk out and the matrix stays
  // zero.
  struct OwnMotion {
    using WritesTo [[maybe_unused]] = LocalToWorld;
  };
  World world(kDefaultWorld);
  EntityManager& entities = world.Entities();
  Translation at{{1, 2, 3}};
  Rotation turn{FromEuler({0, 90, 0})};
  const std::pair<Entity, Mat4> cases[] = {
      {entities.CreateWith(LocalToWorld{}, at, turn, Scale{2}), Compose(at.Value, turn.Value, Vec3(2))},
      {entities.CreateWith(LocalToWorld{}, NonUniformScale{Vec3(3)}), Compose({}, {1, 0, 0, 0}, Vec3(3))},
      {entities.CreateWith(LocalToWorld{}, Scale{2}, NonUniformScale{Vec3(3)}), Compose({}, {1, 0, 0, 0}, Vec3(2))},
      {entities.CreateWith(LocalToWorld{}, Scale{2}, NonUniformScale{{3, 1, 1}}), Compose({}, {1, 0, 0, 0}, {6, 2, 2})},
      {entities.CreateWith(LocalToWorld{}, at, Parent{}), Mat4(0)},
      {entities.CreateWith(LocalToWorld{}, at, OwnMotion{}), Mat4(0)},
  };
  world.Update();
  for (const auto& [entity, matrix] : cases) EXPECT_EQ(entities.Read<LocalToWorld>(entity).Value, matrix);

  Entity first = cases[0].first;
  // The matrix is no input of the system, so the value set by hand must outlive the next update.
  entities.SetComponentData(first, LocalToWorld{Mat4(5)});
  world.Update();
  EXPECT_EQ(entities.Read<LocalToWorld>(first).Value, Mat4(5));
  entities.Write<Translation>(first).Value.x = 9;
  world.Update();
  EXPECT_EQ(entities.Read<LocalToWorld>(first).Position(), Vec3(9, 2, 3));
}

}  // namespace
}  // namespace host::entities
