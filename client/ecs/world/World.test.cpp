/*
 * Steps the default world frame by frame and checks what its systems leave behind, then tests the
 * reference pool and the math helpers without that world. The world tests create entities, call
 * Run to move the clock and the systems on, and read the components afterwards. Run() takes steps
 * of 0.125 s unless told otherwise, and some expected numbers rest on that. Some results need a
 * second frame to show, so the number of frames between two expectations is part of what is
 * tested.
 */
#include "ecs/EcsTest.h"
#include "ecs/animation/CAnimation.h"
#include "ecs/animation/Requests.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/world/EntitySettings.h"
#include "ecs/world/ReferencePool.h"
#include "ecs/world/SFrameRateDetection.h"

namespace ECS {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using DefaultWorld = EcsTest;

TEST_F(DefaultWorld, ClockClampsScalesAndAnnouncesTheBattleSpeed) {
  SWorldTime& time = *SWorldTime::Inst();
  Entity follows = entities.CreateWith(CPlaySpeed::Create(5)), keeps = entities.CreateWith(CPlaySpeed{5, false});
  time.TimeScale = 2;
  Run(1, 5);
  EXPECT_FLOAT_EQ(time.DeltaTime(), 0.6f);
  EXPECT_FLOAT_EQ(time.RealDeltaTime(), 10);
  // Nobody has set a battle speed here: the 1 comes from the clock's own creation, which left it
  // dirty for the first update.
  EXPECT_EQ(entities.Read<CPlaySpeed>(follows).Value, 1);

  entities.Write<CPlaySpeed>(follows).Value = 7;
  // Setting the speed it already has doesn't mark the clock dirty, so the 7 written by hand
  // survives the next frame. Only the change to 3 overwrites it.
  time.BattleTimeScale(1);
  Run(1, 0);
  EXPECT_FLOAT_EQ(time.DeltaTime(), 0.002f);
  EXPECT_EQ(entities.Read<CPlaySpeed>(follows).Value, 7);
  time.BattleTimeScale(3);
  Run();
  EXPECT_EQ(entities.Read<CPlaySpeed>(follows).Value, 3);
  EXPECT_EQ(entities.Read<CPlaySpeed>(keeps).Value, 5);
}

TEST_F(DefaultWorld, WhoSetsTheDevicesClockHurriesNobody) {
  for (int hours : {1, -1}) {
    const double real = host::Clock::RealTime();
    host::Clock::DriveByHand(host::Clock::UtcMilliseconds() + hours * 3'600'000);
    // Real time is brought back to where it stood, so that only the UTC time is an hour off.
    // Deltas taken from UTC would come out at the limits, 100 or 0.001, and not at the 0.125 of
    // one step.
    host::Clock::Advance(real);
    Run();
    EXPECT_FLOAT_EQ(SWorldTime::Inst()->RealDeltaTime(), 0.125f);
  }
}

TEST_F(DefaultWorld, TellsOnceOfALowFrameRateAndOfItsEnd) {
  // Gives the frames, counted from 1, whose update reported a change. The flag holds for one
  // update only, so it must be read after each single frame.
  auto changes = [&](int frames, float seconds) {
    std::vector<int> at;
    for (int frame = 1; frame <= frames; ++frame)
      if (Run(1, seconds); SFrameRateDetection::Inst()->InLowFPSChanged()) at.push_back(frame);
    return at;
  };
  // One entry in 80 frames: whenever the wait runs out again later, the state is already low and
  // no change is reported.
  EXPECT_THAT(changes(80, 0.125f), ElementsAre(25));
  EXPECT_TRUE(SFrameRateDetection::Inst()->InLowFPS());
  // 96 frames of 1/32 s make 3 s, so 97 is the earliest frame that can pass that wait. The range
  // leaves room above it because the good side starts counting only when a finished sample lifts
  // the average over the limit.
  EXPECT_THAT(changes(320, 1 / 32.0f), ElementsAre(testing::AllOf(testing::Gt(96), testing::Lt(165))));
  EXPECT_FALSE(SFrameRateDetection::Inst()->InLowFPS());
}

TEST_F(DefaultWorld, TreesFallAGenerationAFrameAndForgetTheirDead) {
  Entity root = Body({}), a = Body({}), b = Body({}), c = Body({}), grandchild = Body({});
  for (Entity child : {a, b, c}) EntityHelper::AddChildEntity(root, child);
  EntityHelper::AddChildEntity(c, grandchild);
  entities.DestroyEntity(a);
  Run();
  EXPECT_FALSE(entities.Exists(a));
  auto children = entities.FindBuffer<ChildEntity>(root);
  // The dead child has left its parent's buffer, and the others have kept their order.
  EXPECT_THAT(std::vector(children.begin(), children.end()), ElementsAre(testing::FieldsAre(b), testing::FieldsAre(c)));

  entities.DestroyEntity(root);
  Run();
  // Exists still holds for a destroyed entity that awaits its clean-up, while IsAlive doesn't.
  // After one frame the children are dead and the grandchild is untouched; it takes the further
  // frames below to remove it.
  EXPECT_FALSE(entities.Exists(root) || entities.IsAlive(c));
  EXPECT_TRUE(entities.IsAlive(grandchild));
  Run(2);
  EXPECT_FALSE(entities.Exists(b) || entities.Exists(c) || entities.Exists(grandchild));
}

TEST_F(DefaultWorld, DescendantsTakeTheirRootsMatrix) {
  auto place = [&](Entity entity) { return entities.Read<LocalToWorld>(entity).Position(); };
  Entity root = Body({1, 0, 0}, CTransfromHierarchyRoot{}), child = Body({0, 5, 0}), animated = Body({0, 0, 7}, CAnimation{}),
         below = Body({});
  EntityHelper::AddChildEntity(root, child);
  EntityHelper::AddChildEntity(root, animated);
  EntityHelper::AddChildEntity(animated, below);
  Run(2);
  // The child's own {0, 5, 0} doesn't count, as it takes the root's matrix whole. The animated one
  // keeps its own place and hands that on to what hangs below it.
  EXPECT_THAT((std::array{place(child), place(animated), place(below)}), ElementsAre(At(1, 0, 0), At(0, 0, 7), At(0, 0, 7)));

  Entity trail = entities.CreateWith(Translation{}, LocalToWorld{}, Parent{});
  EntityHelper::AddChildEntity(child, trail);
  // Moving a child changes nothing either: it and the trail beneath it stay at the root's place.
  EntityHelper::SetEntityPosition(child, {0, 6, 0});
  Run();
  EXPECT_THAT((std::array{place(child), place(trail)}), testing::Each(At(1, 0, 0)));
}

TEST_F(DefaultWorld, DestroysAfterADelayOrOnceTheParticlesAreGone) {
  Entity timed = entities.CreateWith(CDelayDestroy::Create(1)), effect = Body({}, CDestroyEffect{});
  Entity part = Body({}), sparks = Body({}, CParticleSystem{});
  EntityHelper::AddChildEntity(effect, part);
  EntityHelper::AddChildEntity(part, sparks);
  // Nine steps come to 1.125 s, yet the entity with a delay of 1 s still exists; the tenth step
  // removes it. The effect lives on as long as the particle system two levels below it does.
  Run(9);
  EXPECT_TRUE(entities.Exists(timed) && entities.IsAlive(effect));
  entities.DestroyEntity(sparks);
  Run();
  EXPECT_FALSE(entities.Exists(timed));
  Run();
  EXPECT_FALSE(entities.IsAlive(effect));
}

TEST_F(DefaultWorld, SceneObjectsStandWhereTheirEntitiesDo) {
  host::Transform* parent = host::GameObject::Create("parent")->transform();
  parent->LocalPosition({10, 0, 0});
  Translation at{{1, 2, 3}};
  // CCopyTransform writes the local position, so x becomes 10 + 1 = 11 under the parent, while
  // CCopyWorldTransform gives 1 whatever the parent is. With a NonUniformScale the object isn't
  // moved at all and stays at the parent's place.
  const struct {
    Entity entity;
    Vec3 position;
    float scale;
  } cases[] = {
      {entities.CreateWith(CCopyTransform{}, at, Rotation{}), {11, 2, 3}, 1},
      {entities.CreateWith(CCopyTransform{}, at, Rotation{}, Scale{2}), {11, 2, 3}, 2},
      {entities.CreateWith(CCopyWorldTransform{}, at, Rotation{}, Scale{3}), {1, 2, 3}, 3},
      {entities.CreateWith(CCopyTransform{}, at, Rotation{}, NonUniformScale{}), {10, 0, 0}, 1},
  };
  for (const auto& one : cases) entities.AddComponentObject(one.entity, host::GameObject::Create("shown", parent)->transform());
  Run();
  for (const auto& one : cases) {
    EXPECT_THAT(entities.GetComponentObject<host::Transform>(one.entity)->Position(), Near(one.position));
    EXPECT_EQ(entities.GetComponentObject<host::Transform>(one.entity)->LocalScale().y, one.scale);
  }
  // The entities outlive the scene objects here, and the next frame has to get through with them.
  host::DestroyNow(parent->gameObject());
  Run();
}

TEST_F(DefaultWorld, SettingsGiveLevelsByCountAndRadius) {
  // The distances are kept squared: 400 and 2500 stand for 20 and 50, and 8100 below for 90.
  EXPECT_THAT(EntitySettings::CreatLodGroup(3, 0.6f).SqrMinDistance, Near(Vec4(400, 2500, 0, 0)));
  EXPECT_EQ(EntitySettings::CreatLodGroup(2, 6).SqrMinDistance.x, 8100);
  EXPECT_EQ(EntitySettings::GetViewDistance(3, 1), 50);
  EXPECT_EQ(EntitySettings::GetViewDistance(5, 4), 15);
  // An unsupported count, or a level beyond the count, gives 0 and a line in the log. Both lines
  // are taken together at the end.
  EXPECT_EQ(EntitySettings::CreatLodGroup(6, 1).LevelCount, 0);
  EXPECT_EQ(EntitySettings::GetViewDistance(2, 2), 0);
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("Unsupport lodLevelCount: 6"), HasSubstr("Unsupport lodLevelCount: 2, lod: 2")));
}

TEST(References, GoBackToTheirOwnClassAndComeOutClean) {
  struct Base : IReference {
    void Clear() override { ++cleared; }
    int cleared = 0;
  };
  struct Derived : Base {};
  Base *first = ReferencePool::Acquire<Derived>(), *second = ReferencePool::Acquire<Derived>();
  ReferencePool::Release(first);
  ReferencePool::Release(second);
  ReferencePool::Release(nullptr);
  // The pointers are of type Base, but a release goes by the object's real class, so Base's
  // collection stays empty.
  EXPECT_EQ(ReferencePool::GetCollection(ReferenceType::Of<Base>()).ReleasedReferenceCount(), 0);
  // The one given back last comes out first. It was cleared once when made and once when released,
  // which makes the 2 below.
  EXPECT_EQ(ReferencePool::Acquire(ReferenceType::Of<Derived>()), second);
  EXPECT_EQ(second->cleared, 2);
  ReferencePool::Release(second);
}

TEST(EcsMath, CurvesAndTurns) {
  std::array<int32_t, 5> coefs;
  Math::CalcBezierCoefs(coefs, 5);
  EXPECT_THAT(coefs, ElementsAre(1, 4, 6, 4, 1));
  // Fills the first four places only, hence the span of four below. With two control points the
  // general curve must agree with the cubic one.
  Math::CalcBezierCoefs(coefs, 4);
  const BezierControlPoint points[] = {Vec3(0, 4, 0), Vec3(2, 4, 1)};
  EXPECT_THAT(Math::BezierLerp({}, {3, 0, 0}, points, std::span(coefs).first(4), 0.3f),
              Near(Math::BezierLerp({}, points[0].Value, points[1].Value, {3, 0, 0}, 0.3f)));
  // The middle {0, 0, 2} plus 2 * {1, 1, 0} gives {2, 2, 2}. Where the ends differ in height
  // alone, the start comes back unchanged.
  EXPECT_THAT(Math::GetBezierCenterPoint({0, 0, 4}, {}, 2, {1, 1, 0}), At(2, 2, 2));
  EXPECT_THAT(Math::GetBezierCenterPoint({0, 9, 0}, {}, 2, {1, 1, 0}), At(0, 9, 0));

  Quat east = host::FromEuler({0, 90, 0}), found;
  // Without a direction the given rotation is returned; straight up gives no rotation. The XZ form
  // drops the height, so {2, 5, 0} looks along x.
  EXPECT_EQ(Math::CalcRotation({}, east), east);
  EXPECT_EQ(Math::CalcRotation({0, 3, 0}, east), kNoRotation);
  EXPECT_THAT(Math::CalcRotationXZ({2, 5, 0}, kNoRotation) * Math::Forward(), At(1, 0, 0));
  // A negated quaternion is the same turn, so halfway must still be 45 degrees, by the short way
  // round.
  EXPECT_THAT(Math::Slerp(kNoRotation, -east, 0.5f) * Math::Forward(), At(0.7071f, 0, 0.7071f));
  float scale;
  Math::CalcMatrixRS(host::Compose({}, east, Vec3(3)), found, scale);
  EXPECT_THAT(found * Math::Forward() * scale, At(3, 0, 0));
  EXPECT_THAT(Math::convertToLinear(Vec4(0.5f)), Near(Vec4(0.225f, 0.225f, 0.225f, 0.5f)));
}

TEST(EcsMath, PolygonsAndSpheres) {
  const Vec2 square[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
  const struct {
    Vec2 from, to;
    // In order: entering from outside, starting inside (the start is the hit), passing above,
    // ending short, and passing a corner at {-1, 2}. A miss leaves the hit at zero.
    std::optional<Vec2> hit;
  } cases[] = {
      {{-3, 0}, {3, 0}, Vec2(-1, 0)}, {{0, 0.5f}, {3, 0}, Vec2(0, 0.5f)}, {{-3, 2}, {3, 2}}, {{-3, 0}, {-2, 0}}, {{-3, 0}, {0, 3}}};
  for (const auto& one : cases) {
    Vec2 hit;
    EXPECT_EQ(Math::IntersectPolygon(one.from, one.to, square, hit), one.hit.has_value());
    EXPECT_THAT(hit, Near(one.hit.value_or(Vec2(0))));
  }
  EXPECT_TRUE(Math::IsInPolygon({0.9f, 0}, {}, 2, square));
  EXPECT_FALSE(Math::IsInPolygon({1.1f, 0}, {}, 2, square));
  // Inside the square, but farther from the centre than the 0.5 given as reach.
  EXPECT_FALSE(Math::IsInPolygon({0.9f, 0}, {}, 0.5f, square));

  float square0;
  EXPECT_TRUE(Math::RaycastSphere({}, Math::Forward(), {0.5f, 0, 9}, 1, square0));
  // The same sphere behind the start: the ray doesn't run backwards.
  EXPECT_FALSE(Math::RaycastSphere({}, Math::Forward(), {0.5f, 0, -9}, 1, square0));
}

}  // namespace
}  // namespace ECS
