/*
 * Plays baked bone clips and transform clips in a world stepped by hand, and reads back where
 * things ended up. The fixture bakes clips whose positions give away the frame, so the expected
 * numbers can be worked out on paper. Requests go in as components or through EntityHelper, and
 * only a run of the loop makes them take effect, so each check follows a Run.
 */
#include "ecs/EcsTest.h"
#include "ecs/animation/AnimationData.h"
#include "ecs/animation/Requests.h"
#include "ecs/animation/SkeletonAnimationData.h"

namespace ECS {
namespace {

// Clips of 5 frames at 8 a second: one frame a step. The hand's x is the frame's number.
class Animation : public EcsTest {
 protected:
  // The clips lie end to end, from frames 0, 5, 10 and 15. The last one shares the frames of "die"
  // but has a rate of 0.
  Animation() {
    data->Clips = {{"idle", 0, 5, 8, 0, EWrapMode::Loop},
                   {"run", 5, 5, 8, 0, EWrapMode::Once},
                   {"wave", 10, 5, 8, 0, EWrapMode::PingPong},
                   {"die", 15, 5, 8, 0, EWrapMode::ClampForever},
                   {"still", 15, 5, 0}};
    data->ExtraBone.BoneNames = {"hand"};
    // Exactly the 20 frames that the clips reach; one less and "die" would run past the end.
    for (int frame = 0; frame < 20; ++frame) data->ExtraBone.Frames.emplace_back().Position.x = float(frame);
    data->OnCreate();
  }
  Entity Figure(Entity entity) {
    data->AddComponentData(entities, entity, {});
    return entity;
  }
  const CAnimationState& State(Entity entity) { return entities.Read<CAnimationState>(entity); }
  Vec3 Hand(Entity entity) { return entities.FindBuffer<BoneTransformElement>(entity)[0].Value.Position; }

  SkeletonAnimationData* data = Make<SkeletonAnimationData>();
};

// A looped clip of 5 frames repeats after 4 steps, its last frame standing for its first: 1, 2, 3,
// 4, 1. The loop type overrides the clip's own mode, so "idle" can clamp and stay at 4. "run"
// holds 9 for one step and then goes over to "wave", while "die" clamps forever and never reaches
// its next clip. "moveattack" has no clip here and plays the frames of "run"; an unknown name
// plays the first clip.
TEST_F(Animation, ClipsStepByTheirWrapMode) {
  const struct {
    const char *clip, *next;
    ELoopType loop;
    std::vector<float> frames;
  } cases[] = {
      {"idle", "", ELoopType::None, {1, 2, 3, 4, 1, 2, 3}},        {"idle", "", ELoopType::Clamp, {1, 2, 3, 4, 4, 4, 4}},
      {"run", "wave", ELoopType::None, {6, 7, 8, 9, 9, 11, 12}},   {"moveattack", "", ELoopType::Loop, {6, 7, 8, 9, 6, 7, 8}},
      {"wave", "", ELoopType::None, {11, 12, 13, 14, 13, 12, 11}}, {"die", "idle", ELoopType::None, {16, 17, 18, 19, 19, 19, 19}},
      {"unknown", "", ELoopType::None, {1, 2, 3, 4, 1, 2, 3}},     {"still", "", ELoopType::None, {15, 15, 15, 15, 15, 15, 15}},
  };
  for (const auto& one : cases) {
    Entity figure = Figure(Body({}));
    EntityHelper::PlayEntityAnimation(figure, one.clip, true, one.loop, one.next);
    std::vector<float> frames;
    while (frames.size() < one.frames.size()) {
      Run();
      frames.push_back(Hand(figure).x);
    }
    EXPECT_EQ(frames, one.frames) << one.clip;
  }
}

TEST_F(Animation, BonesCrossFadeInTheWorld) {
  // Requested before the figure has animation data, so the request has to wait for it.
  Entity figure = Body({0, 7, 0}, CPlayAnimation::Create("wave", false, ELoopType::None, 0.6f, "", 0.4f, 0.5f));
  EntityHelper::SetEntityScale(figure, 2);
  Run();
  Figure(figure);
  EXPECT_THAT(Hand(figure), At(0, 7, 0)) << "until it is posed";
  Run();
  // The fade takes 0.4 of the clip's 0.625 seconds, which is 0.25, so one step of 0.125 is half of
  // it.
  EXPECT_FLOAT_EQ(State(figure).TransitionProgress, 0.5f);
  // At half speed "idle" has reached frame 0.5 and "wave" 12.5. Their mean is 6.5, and the scale
  // of 2 makes it 13.
  EXPECT_THAT(Hand(figure), At(2 * (0.5f + 12.5f) / 2, 7, 0));
  // Asking for the clip that already plays doesn't start it over: it goes on from 12.5 to 13,
  // which the scale makes 26.
  entities.AddComponentData(figure, CPlayAnimation::Create("wave", false, ELoopType::None, 0, ""));
  Run();
  EXPECT_EQ(State(figure).InTransition, 0);
  EXPECT_THAT(Hand(figure), At(26, 7, 0));
  // 5 frames at 8 a second. A rate of 0 and an empty name both give a length of 0.
  EXPECT_EQ(EntityHelper::GetAnimationLength(figure, "run"), 0.625f);
  EXPECT_EQ(EntityHelper::GetAnimationLength(figure, "still") + EntityHelper::GetAnimationLength(figure, ""), 0);
}

// The mount is tied to the rider by the skin reference alone. Every request and speed goes to the
// rider, and the mount has to follow in clip, speed, fade and pose.
TEST_F(Animation, AMountKeepsStep) {
  Entity mount = Figure(Body({}, CVisible{false})), rider = Body({});
  entities.AddBuffer<CSkinEntityReference>(rider).Add({mount});
  Figure(rider);
  entities.AddComponentData(rider, CPlayAnimation::Create("wave", false, ELoopType::None, 0, "", 0.8f));
  Run();
  EXPECT_TRUE(entities.Read<CVisible>(mount).Value);
  // Far too fast on purpose: the mount must end up at 1.5.
  entities.Write<CAnimationState>(rider).SetPlaySpeed(9);
  Run(2);
  EXPECT_EQ(State(mount).PlaySpeed, 1.5f);
  // The fade takes 0.8 of 0.625 seconds, which is 0.5. Three steps make 0.375, or 0.75 of it,
  // whatever the playing speed.
  EXPECT_EQ(State(mount).TransitionProgress, 0.75f);
  EXPECT_EQ(Hand(mount), Hand(rider));
  // 56 settings, each 0.009 lower, end at about 1.005. Changes this small must add up and not get
  // lost on the way to either figure.
  for (float speed = 1.5f; speed > 1; speed -= 0.009f) {
    entities.Write<CAnimationState>(rider).SetPlaySpeed(speed);
    Run();
  }
  EXPECT_NEAR(State(rider).PlaySpeed, 1, 0.02f);
  EXPECT_EQ(State(mount).PlaySpeed, State(rider).PlaySpeed);

  // Goes on in eighths of a step until the rider has just changed to "idle", clip 0, by itself.
  // One eighth later the mount must be in the same fade.
  entities.AddComponentData(rider, CPlayAnimation::Create("run", false, ELoopType::None, 0, "idle", 0));
  while (State(rider).AnimationIndex != 0) Run(1, kFrame / 8);
  Run(1, kFrame / 8);
  EXPECT_EQ(State(mount).InTransition, 1);
  EXPECT_EQ(Hand(mount), Hand(rider));

  // The baked data is shared and constant, so the mount gets a changed copy and the rider keeps
  // its own.
  auto shorter = std::make_shared<BlobSkeletonAnimation>(*State(mount).AimationClips);
  for (auto& clip : shorter->Clips) clip.TotalFrame = 2;
  entities.Write<CAnimationState>(mount).AimationClips = shorter;
  entities.AddComponentData(rider, CPlayAnimation::Create("die", false, ELoopType::None, 0.75f, "", 0));
  Run();
  // Three quarters into "die" lies beyond a clip of 2 frames, so the mount stops at its last one,
  // 15 + 1.
  EXPECT_EQ(State(mount).CurrentAnimation.GlobalFrame(), 16);

  // This mount gets its animation data two frames after the rider began to play. It must still be
  // shown and catch up with the clip and the pose.
  Entity late = Body({}, CVisible{false});
  entities.AddBuffer<CSkinEntityReference>(rider).Clear();
  entities.AddBuffer<CSkinEntityReference>(rider).Add({late});
  entities.AddComponentData(rider, CPlayAnimation::Create("run", false, ELoopType::None, 0, "", 0));
  Run(2);
  Figure(late);
  Run(2);
  EXPECT_TRUE(entities.Read<CVisible>(late).Value && State(late).AnimationIndex == State(rider).AnimationIndex);
  EXPECT_EQ(Hand(late), Hand(rider));
}

TEST_F(Animation, RefusesClipsBeyondTheBakedFrames) {
  EXPECT_EQ(data->Loaded(), "");
  // 15 + 6 is 21, one more than the 20 baked frames.
  data->Clips[3].TotalFrame = 6;
  EXPECT_THAT(data->Loaded(), testing::HasSubstr("clip die"));
}

// After 3 steps at speed 2 the clip is at 6: looped over 4 steps that is 2, and without the loop
// it stops at 4. A speed of 0.5 still gives 3, the same as 1 would. A single frame stays at 0.
TEST_F(Animation, TransformClipsMoveInTheirParentsFrame) {
  const struct {
    int frames;
    bool loop;
    float speed, x;
  } cases[] = {{5, true, 0.5f, 3}, {5, true, 2, 2}, {5, false, 2, 4}, {1, true, 1, 0}};
  for (const auto& one : cases) {
    auto* clip = Make<AnimationClipData>();
    clip->FPS = 8;
    clip->Loop = one.loop;
    for (int i = 0; i < one.frames; ++i) clip->Frames.push_back({{i, 0, 0}});
    AnimationData part;
    part.Clips = {clip};
    part.OnCreate();
    // The clip's position replaces this one, and the parent adds its 5 in y, so no 9 may be left
    // in the result.
    Entity entity = Body({9, 9, 9}, CPlaySpeed{one.speed});
    EntityHelper::AddChildEntity(Body({0, 5, 0}), entity);
    part.AddComponentData(entities, entity, {});
    // Freed before the first step: the entity has to keep the baked clip alive by itself.
    part.OnFree();
    Run(3);
    EXPECT_THAT(entities.Read<LocalToWorld>(entity).Position(), At(one.x, 5, 0)) << &one - cases;
  }
}

}  // namespace
}  // namespace ECS
