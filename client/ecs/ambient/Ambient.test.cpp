/*
 * Runs fish schools and sounds in a whole world and checks them from outside, through components,
 * the log and the entity count. The fish tests convert one school asset, let the systems stock and
 * move it, and then destroy both school and asset. Several tests compare the count with its start,
 * so an entity left behind by either makes them fail.
 */
#include "ecs/EcsTest.h"
#include "ecs/ambient/Fish.h"
#include "ecs/ambient/FishSchoolData.h"
#include "ecs/ambient/SSound.h"

namespace ECS {
namespace {

// Adds no components, so a template can be made of it without any asset.
struct Nothing : EntityData {
  void CollectComponents(std::vector<IConvertToComponent*>&) override {}
};

class Ambient : public EcsTest {
 protected:
  // Each list has one usable entry and one without data, so the tests also pass through the
  // skipping of empty ones. Only the follow weight is set: nothing but the target steers these
  // fish.
  Ambient() {
    data->FollowTargets = {nullptr, Make<Nothing>()};
    data->Fishes = {{Make<Nothing>(), 10}, {nullptr, 5}};
    data->InitialSize = {4, 2, 4};
    data->FollowWeight = {1, 2};
    data->MoveSpeed = {2, 2};
    data->Init();
  }
  std::vector<Entity> Fishes(Entity school) {
    std::vector<Entity> fishes;
    for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(school))
      if (entities.HasComponent<CFish>(child.Value)) fishes.push_back(child.Value);
    return fishes;
  }

  FishSchoolData* data = Make<FishSchoolData>();
};

TEST_F(Ambient, ASchoolKeepsItsShareOfFishAndTakesThemAlong) {
  int before = entities.Count();
  Entity school = Body({10, 0, 5}, CCreateSchoolInstance::Create(0.55f));
  data->Convert(entities, school, {});
  // With time stopped the fish stay where they were put, so the box and the direction can be
  // checked exactly.
  SWorldTime::Inst()->TimeScale = 0;
  Run();
  // 0.55 of 10 is 5.5, cut to 5. The kind without data adds none.
  std::vector<Entity> five = Fishes(school);
  ASSERT_EQ(five.size(), 5u);
  for (Entity fish : five) {
    const LocalToWorld& matrix = entities.Read<LocalToWorld>(fish);
    EXPECT_TRUE((host::Bounds{{10, 0, 5}, {2, 1, 2}}).Contains(matrix.Position()));
    EXPECT_THAT(matrix.Forward(), Near(glm::normalize(Vec3(10, 0, 5) - matrix.Position())));
  }
  entities.AddComponentData(school, CCreateSchoolInstance::Create(0.2f));
  Run();
  // 0.2 of 10 leaves 2, and the surplus is taken from the front of the list, so the last two stay.
  EXPECT_THAT(Fishes(school), testing::ElementsAre(five[3], five[4]));
  entities.AddComponentData(school, CCreateSchoolInstance::Create(1));
  Run();
  EXPECT_EQ(Fishes(school).size(), 10u);

  entities.DestroyEntity(school);
  data->Destroy();
  Run();
  EXPECT_EQ(entities.Count(), before);
}

TEST_F(Ambient, AKindThatCannotBeConvertedIsNamedAndLeftOut) {
  struct Laden : EntityData {
    void CollectComponents(std::vector<IConvertToComponent*>& list) override { list.push_back(&load); }
    EntityAttachmentData load;
  };
  auto* laden = Make<Laden>();
  laden->Name("pike");
  laden->load.Attachments = {{{EAssetType::Mesh, "fin"}}};
  // Put first, so that a count paired with the wrong template would show: the school must still
  // get 10 fish, not 3.
  data->Fishes.insert(data->Fishes.begin(), {laden, 3});
  int before = entities.Count();
  Entity school = Body({});
  data->Convert(entities, school, {});
  Run();
  EXPECT_THAT(log.Take(), testing::MatchesRegex("[^\n]*pike[^\n]*\n"));
  EXPECT_EQ(Fishes(school).size(), 10u);

  entities.DestroyEntity(school);
  data->Destroy();
  Run();
  EXPECT_EQ(entities.Count(), before);
}

TEST_F(Ambient, FishSwimToTheNearestTarget) {
  data->FollowTargets[0] = data->FollowTargets[1];
  Entity school = Body({});
  data->Convert(entities, school, {});
  // Both targets start with the school at the origin. One is moved 90 away and the other 20, so
  // the second is the nearest.
  entities.AddComponentData(entities.FindBuffer<FishFollowTarget>(school)[0].Value, Translation{{-90, 0, 0}});
  entities.AddComponentData(entities.FindBuffer<FishFollowTarget>(school)[1].Value, Translation{{20, 0, 0}});
  // 80 frames of an eighth of a second are 10 seconds, and at speed 2 a fish swims 20 units in
  // them.
  Run(80);
  for (Entity fish : Fishes(school)) EXPECT_LT(glm::distance(entities.Read<LocalToWorld>(fish).Position(), Vec3(20, 0, 0)), 8);
}

TEST_F(Ambient, AnUnknownSoundIsLoggedOnceAndGoesWithItsFigure) {
  WorldSystem& system = *WorldSystem::Inst();
  Entity figure = Body({});
  int before = entities.Count();
  Entity dying = Body({});
  for (auto [from, sound] : {std::pair(figure, 77), {dying, 78}})  // the second is never asked for
    EntityHelper::PlaySound(system.CreateCommandBuffer(), 0, from, {}, system.SoundArchetype(), sound, true);
  entities.DestroyEntity(dying);
  Run(3);
  EXPECT_THAT(log.Take(), testing::MatchesRegex("[^\n]*PlayAudioInPosition 77 failed[^\n]*\n"));
  // Keys start at 1, and a sound that failed still gets one.
  EXPECT_TRUE(world->GetExistingSystem<SSound>()->FindSound(1));
  entities.DestroyEntity(figure);
  Run(2);
  EXPECT_FALSE(world->GetExistingSystem<SSound>()->FindSound(1));
  // The figure itself was in the count, so one less means that both requests and the other figure
  // are gone too.
  EXPECT_EQ(entities.Count(), before - 1);
}

}  // namespace
}  // namespace ECS
