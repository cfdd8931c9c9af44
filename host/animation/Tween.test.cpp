/*
 * Checks where tweens are on their way, how sequences pass on time, and which endings call
 * OnComplete. The expected numbers rest on frames of a quarter second, so two frames are half of a
 * one-second tween.
 */
#include "host/animation/Tween.h"

#include "host/animation/AnimationTest.h"
#include "host/animation/TweenComponent.h"

namespace host {
namespace {

using TweenTest = AnimationTest;

TEST_F(TweenTest, EachKindTakesItsWay) {
  Transform* place = figure->transform();
  place->Parent(GameObject::Create("Cart")->transform());
  // Sets the world apart from the local space: x = 104 in the world is 4 here.
  place->Parent()->Position({100, 0, 0});
  auto position = [=] { return place->LocalPosition(); };
  // Halfway in time, easeOutQuad has covered 0.75: a move from 0 to 4 is at 3 and a scale from 1
  // to 5 at 4. The turn to 320 goes 40 degrees backwards, so it has reached -30, which reads as
  // 330.
  const struct {
    std::function<Tween()> start;
    std::function<Vec3()> read;
    Vec3 half, end;
  } cases[] = {
      {[=] { return Tween::LocalMove(place, {4, 0, 0}, 1); }, position, {3, 0, 0}, {4, 0, 0}},
      {[=] { return Tween::Move(place, {104, 0, 0}, 1).Ease(EaseType::linear); }, position, {2, 0, 0}, {4, 0, 0}},
      {[=] { return Tween::Jump(place, {104, 0, 0}, 5, 3, 1); }, position, {2, 5, 0}, {4, 0, 0}},
      {[=] { return Tween::LocalBezier(place, {0, 8}, {4, 8}, {4, 0, 2}, 1).Ease(EaseType::linear); },
       position,
       {2, 6, 1},
       {4, 0, 2}},
      {[=] { return Tween::Scale(place, Vec3(5), 1); }, [=] { return place->LocalScale(); }, Vec3(4), Vec3(5)},
      {[=] { return Tween::Rotate(place, {0, 320, 0}, 1); }, [=] { return place->EulerAngles(); }, {0, 330, 0}, {0, 320, 0}},
  };
  for (auto& [start, read, half, end] : cases) {
    place->LocalPosition(Vec3(0));
    int completed = 0;
    start().OnComplete([&] { ++completed; });
    Run(2);
    EXPECT_LT(glm::distance(read(), half), 1e-3f) << &half - &cases[0].half;
    EXPECT_EQ(completed, 0);
    Run(3);
    EXPECT_LT(glm::distance(read(), end), 1e-3f);
    EXPECT_EQ(completed, 1);
  }
}

TEST_F(TweenTest, ASequenceHandsOnItsPlaceAndTheTimeLeft) {
  Transform* place = figure->transform();
  std::string told;
  Tween all = Tween::Sequence()
                  .Append(Tween::LocalMove(place, {8, 0, 0}, 0.125f).OnComplete([&] { told += "first "; }))
                  .Append(Tween::LocalMove(place, {0, 0, 0}, 0.5f).Ease(EaseType::linear))
                  .OnComplete([&] { told += "all"; });
  // The first part uses half of the frame. The other 0.125 seconds are a quarter of the second
  // part, which takes it from 8 to 6.
  EXPECT_FLOAT_EQ(Run(1), 6);
  EXPECT_FLOAT_EQ(Run(2), 0);
  EXPECT_EQ(told, "first all");
  EXPECT_FALSE(all.IsActive());
}

TEST_F(TweenTest, OneThatIsEndedEarlyCompletesOnlyWhenAskedTo) {
  int completed = 0;
  auto* flight = figure->AddComponent<TweenComponent>();
  flight->id = "fly";
  flight->endValue = {4, 0, 0};
  auto start = [&] { return TweenComponent::Find(*figure, "fly")->Create().OnComplete([&] { ++completed; }); };
  start();
  // Create stops the first tween without completing it, and KillAll then ends the second before
  // its first step.
  start();
  Tween::KillAll(figure->transform());
  EXPECT_FLOAT_EQ(Run(1), 0);
  start();
  Tween::KillAll("fly", true);
  EXPECT_FLOAT_EQ(Run(1), 4);
  EXPECT_EQ(completed, 1);
  Tween::Sequence().Append(Tween::Scale(figure->transform(), Vec3(2), 1)).OnComplete([&] { ++completed; });
  // The sequence has no target itself, but ends without completing because its part has lost one.
  DestroyNow(figure);
  Run(5);
  EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace host
