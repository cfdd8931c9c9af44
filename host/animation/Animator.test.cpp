/*
 * Checks how an animator carries out a controller's states, parameters and fades, and how playable
 * graphs mix with it or lie over it. The fixture gives one figure a controller of three states;
 * the tests run frames and compare places, state names or, for script nodes, a record of the
 * hooks. The expected places fit frames of a quarter second, so Run(2) is half a second.
 */
#include "host/animation/Animator.h"

#include "host/animation/AnimationTest.h"
#include "host/animation/PlayableGraph.h"

namespace host {
namespace {

class AnimatorTest : public AnimationTest {
 protected:
  void SetUp() override {
    AnimationTest::SetUp();
    using Kind = AnimatorController::Parameter::Kind;
    controller = Make<AnimatorController>();
    controller->parameters = {{"speed"}, {"hit", Kind::Trigger}, {"tired", Kind::Bool}};
    controller->states = {{.name = "Move",
                           .blendBy = "speed",
                           .blend = {{0, Slide(0, 0, 1, WrapMode::Loop)}, {2, Slide(4, 4, 3, WrapMode::Loop)}},
                           .transitions = {{.to = "Rest", .exitTime = 0.5f, .conditions = {{"tired"}}}}},
                          {.name = "Hit", .clip = Slide(8, 8), .transitions = {{.to = "Move", .exitTime = 1}}},
                          {.name = "Rest", .clip = Slide(0, -8, 2)}};
    controller->anyState = {{.to = "Hit", .duration = 0.5f, .conditions = {{"hit"}}}};
    // Loaded fills in the hashes and indices, and returns an empty string where it finds no
    // problem.
    ASSERT_EQ(controller->Loaded(), "");
    animator = figure->AddComponent<Animator>();
    animator->Controller(controller);
  }
  AnimatorController* controller = nullptr;
  Animator* animator = nullptr;
};

TEST_F(AnimatorTest, ParametersBlendAndLeadFromStateToState) {
  animator->SetFloat("speed", 1);
  // At speed 1 both clips of Move count half: the place is (0 + 4) / 2 = 2, and the length (1 + 3)
  // / 2 = 2 seconds.
  EXPECT_FLOAT_EQ(Run(1), 2);
  EXPECT_FLOAT_EQ(animator->CurrentState().length, 2);

  animator->SetTrigger("hit");
  // The first frame only starts the fade of 0.5 seconds; the second is halfway through it, at (2 +
  // 8) / 2 = 5.
  EXPECT_FLOAT_EQ(Run(2), 5);
  EXPECT_TRUE(animator->CurrentState().IsName("Move"));
  EXPECT_TRUE(animator->NextState().IsName("Hit"));
  EXPECT_FLOAT_EQ(Run(2), 8);
  // 0 stands for no next state, as StringToHash never returns it.
  EXPECT_EQ(animator->NextState().shortNameHash, 0);
  animator->SetFloat("speed", 0);
  EXPECT_FLOAT_EQ(Run(5), 0);  // the trigger is used up
}

TEST_F(AnimatorTest, ALoopIsLeftAtItsExitTimeInTheNextRound) {
  // One second is a whole round of Move at speed 0, and its exit time of 0.5 went by while "tired"
  // was unset. At 1.25 rounds it still waits, at 1.5 it leaves.
  Run(4);
  animator->SetBool("tired", true);
  Run(1);
  EXPECT_TRUE(animator->CurrentState().IsName("Move"));
  Run(1);
  EXPECT_TRUE(animator->CurrentState().IsName("Rest"));
  EXPECT_TRUE(animator->NextState().IsName("Rest"));  // though it took no time
  Run(1);
  EXPECT_EQ(animator->NextState().shortNameHash, 0);
}

TEST_F(AnimatorTest, AStateMayPlayBackwardsAndAnEmptyOneLeadsAllTheWayToRest) {
  figure->transform()->LocalPosition({1, 0, 0});
  controller->states = {{.name = "Close", .clip = Slide(5, 9), .speed = -1, .transitions = {{"Idle", 1, 0.5f}}}, {"Idle"}};
  controller->anyState.clear();
  ASSERT_EQ(controller->Loaded(), "");
  animator->Controller(controller);
  // Backwards from 9, a quarter second covers 1 of the 4 units.
  EXPECT_FLOAT_EQ(Run(1), 8);
  EXPECT_FLOAT_EQ(GameObject::Instantiate(figure)->transform()->LocalPosition().x, 1) << "a copy begins anew";
  animator->Enabled(false);
  EXPECT_FLOAT_EQ(GameObject::Instantiate(figure)->transform()->LocalPosition().x, 8) << "but not one that is off";
  animator->Enabled(true);
  // Close arrives at 5 after its one second and starts to fade to the rest place, 1: halfway that
  // gives (5 + 1) / 2 = 3.
  for (float place : {7, 6, 5, 3, 1}) EXPECT_FLOAT_EQ(Run(1), place);
  // Once the fade to Idle is over, a place set by hand stays.
  figure->transform()->LocalPosition({2, 0, 0});
  EXPECT_FLOAT_EQ(Run(1), 2);
}

TEST_F(AnimatorTest, AFadeTakesAFractionOfTheStateAndMayBeCutShort) {
  animator->CrossFade("Rest", 0.5f);
  // Half of Rest's 2 seconds makes a fade of 1 second. After 0.5 seconds Rest is at -2 with half
  // the weight, and Move adds 0.
  EXPECT_FLOAT_EQ(Run(2), -2 * 0.5f);
  animator->CrossFade("Hit", 0.5f);
  // The fade that was cut short stays at one half, so Rest, now at -3, counts 0.5 * 0.5. Hit's own
  // fade takes 0.5 seconds and is half done.
  EXPECT_FLOAT_EQ(Run(1), -3 * 0.25f + 8 * 0.5f);

  animator->Play("Rest", 1);
  animator->Speed(-2);
  // From Rest's end it goes back 0.25 * 2 = 0.5 seconds, to 1.5 of 2, which is -6.
  EXPECT_FLOAT_EQ(Run(1), -6);
  EXPECT_FALSE(animator->Play("Fly"));
  // Without a time, playing the current state doesn't restart it: it stays at 1.5 / 2.
  EXPECT_TRUE(animator->Play("Rest"));
  EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.75f);

  animator->Enabled(false);
  animator->Enabled(true);
  EXPECT_TRUE(animator->CurrentState().IsName("Rest"));
  // Unlike the component, a figure switched off and on begins again in the first state.
  figure->SetActive(false);
  figure->SetActive(true);
  EXPECT_TRUE(animator->CurrentState().IsName("Move"));
}

TEST_F(AnimatorTest, AMixerKeepsItsWeightsAndLeavesTheRestToTheController) {
  auto* graph = Make<PlayableGraph>();
  auto* mixer = graph->Create<Playable>();
  Playable* clip = graph->Create<AnimationClipPlayable>(Slide(0, 8));
  clip->Duration(0.5);
  mixer->AddInput(clip, 2);
  mixer->AddInput(graph->Create<AnimatorControllerPlayable>(controller));
  graph->AddOutput(mixer, animator);
  graph->Play();
  EXPECT_FLOAT_EQ(Run(1), 2 * 2);
  EXPECT_FALSE(clip->IsDone());

  animator->SetFloat("speed", 2);
  mixer->InputWeight(0, 0.25f);
  mixer->InputWeight(1, 0.75f);
  mixer->Speed(2);
  // The mixer's speed moves the clip on by 0.5 to 0.75 seconds, place 6. That is past its
  // duration, so it is done, yet it still counts.
  EXPECT_FLOAT_EQ(Run(1), 6 * 0.25f + 4 * 0.75f);
  EXPECT_TRUE(clip->IsDone());
  clip->Pause();
  EXPECT_FLOAT_EQ(Run(1), 6 * 0.25f + 4 * 0.75f);

  graph->Stop();
  EXPECT_FLOAT_EQ(Run(1), 4);
  clip->Time(0.5);
  // A stopped graph can be evaluated too. No time passes, so the clip gives its place at 0.5
  // seconds, 4.
  graph->Evaluate();
  EXPECT_FLOAT_EQ(figure->transform()->LocalPosition().x, 4 * 0.25f + 4 * 0.75f);
  // The mixer lies above the clip already, so this would close a circle.
  EXPECT_THROW(clip->AddInput(mixer), std::logic_error);
}

TEST_F(AnimatorTest, ATimelineLiesOverTheFiguresOwnAnimation) {
  auto play = [&](AnimationClip* clip, float weight, Object* resolver) {
    auto* graph = Make<PlayableGraph>();
    auto* mixer = graph->Create<Playable>();
    mixer->AddInput(graph->Create<AnimationClipPlayable>(clip), weight);
    graph->resolver = resolver;
    graph->AddOutput(mixer, animator);
    graph->Play();
    return mixer;
  };
  // Made first, the timeline still lies on top, because StepAll runs graphs with a resolver last.
  Playable* timeline = play(Slide(8, 8), 1, figure);
  play(Slide(2, 2), 1, nullptr);
  EXPECT_FLOAT_EQ(Run(1), 8);
  timeline->InputWeight(0, 0.25f);
  EXPECT_FLOAT_EQ(Run(1), 8 * 0.25f + 2 * 0.75f);
}

// Appends its name and the hook to a string shared between nodes, which shows the order of calls
// across them. The callback lets a test act in the middle of an evaluation.
struct Teller : Playable {
  Teller(std::string& told, const char* name) : told(told), name(name) {}
  void Tell(const char* what) { told += name + what + " "; }
  void OnGraphStart() override { Tell("start"); }
  void OnBehaviourPlay(const FrameData&) override { Tell("play"); }
  void PrepareFrame(const FrameData&) override {
    Tell("prepare");
    if (prepare) prepare();
  }
  void ProcessFrame(const FrameData&, Object* target) override { Tell(target->Name().c_str()); }
  void OnBehaviourPause(const FrameData&) override { Tell("pause"); }
  void OnGraphStop() override { Tell("stop"); }
  void OnPlayableDestroy() override { Tell("end"); }
  std::string &told, name;
  std::function<void()> prepare;
};

TEST_F(AnimatorTest, ScriptsHearOfEachStepAndMayDestroyTheirGraph) {
  std::string told;
  auto* graph = Make<PlayableGraph>();
  Ref<Teller> top = graph->Create<Teller>(told, "A"), below = graph->Create<Teller>(told, "b");
  top->AddInput(below);
  top->Done(true);
  // Set during the evaluation, this time isn't moved on at b's turn, so it is still 7 afterwards.
  top->prepare = [&] { below->Time(7); };
  graph->AddOutput(top, figure);
  graph->Play();
  Run(1);
  // The input's weight is 0, yet b is processed, because it has begun to play.
  EXPECT_EQ(std::exchange(told, ""), "Astart bstart Aplay Aprepare bplay bprepare bFigure AFigure ");
  EXPECT_EQ(below->Time(), 7);

  below->Pause();
  Run(1);
  EXPECT_EQ(std::exchange(told, ""), "Aprepare bpause AFigure ");
  // The graph ends inside A's own hook. Only A was still playing, so b hears no pause, and the
  // second frame adds nothing.
  top->prepare = [&] { DestroyNow(graph); };
  Run(2);
  EXPECT_EQ(told, "Aprepare Apause Astop bstop Aend bend ");
  EXPECT_FALSE(top);
}

}  // namespace
}  // namespace host
