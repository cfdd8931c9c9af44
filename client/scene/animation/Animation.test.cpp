/*
 * Plays figures from a few prefabs frame by frame and judges them by the x of the bone named Bone:
 * the clips put it at different places, so kRun or kAttack tells which one shows, and a value in
 * between tells of a fade. The fixture's Make loads a hero with the components under test, and Run
 * advances the frames and reads the bone. The back ends come first, then the graph animator by
 * itself, then the battle unit with its states, its weapons and what is attached to it. Many tests
 * end by taking the log, to show that nothing was complained about.
 */
#include "scene/FigureFiles.h"
#include "scene/SceneTest.h"
#include "scene/animation/CalvaneAnimationController.h"
#include "scene/animation/VlkAnimator.h"
#include "scene/animation/VlkAnimatorComponent.h"
#include "scene/animation/VlkLegacyAnimationComponent.h"
#include "scene/entities/VlkEntityGameObject.h"

using namespace Velkin::Entities;
using namespace Velkin::Entities::Animation;
using namespace Velkin::Entities::Animation::Mechanim;
using namespace Velkin::Scenes;
using testing::HasSubstr;

namespace {

// Counts the weapon flushes and stands when no state is raised. Stand is started only if the frame
// before wasn't a default one, so an action is seen to give way to it.
struct Unit : CalvaneAnimationController {
  DESCRIBE_AS("Animation.Unit", Unit, CalvaneAnimationController)

 public:
  int weapons = 0;
  void FlushWeaponType() override { ++weapons; }
  void UpdateDefaultState(bool was) override {
    if (!was) CrossFade("Stand", 1);
  }
};

class Animations : public SceneTest {
 protected:
  Animations() { Have(FigureFiles()); }

  // Fetches anim and graph anew with each hero. A test that sets hero itself has to fetch them
  // itself, and one that sets it to null leaves the older figure in the scene.
  template <class... Components>
  void Make(const std::string& name) {
    if (hero) Remove(hero);
    hero = Loaded(name, Of<Components...>(Archetypes::StandardEntity()));
    anim = hero->GetComponent<IAnimationInterface>();
    graph = VlkEntityGameObject::Of(hero.get())->GetComponent<VlkAnimator>();
  }
  float Run(int frames) {
    Frames(frames);
    return hero->RendererProvider()->GetBindingPoint("Bone")->Position().x;
  }

  EntityPtr hero;
  IAnimationInterface* anim = nullptr;
  VlkAnimator* graph = nullptr;
};

TEST_F(Animations, EveryBackEndStandsRunsAttacksAndPauses) {
  auto play = [&] {
    SCOPED_TRACE(hero->Name());
    EXPECT_EQ(Run(4), kStand);
    VlkAnimationExtensions::GetAnimationController(hero.get())->MoveSpeed(2);
    float fading = Run(1);
    EXPECT_TRUE(fading > kStand && fading < kRun) << fading;
    VlkAnimationExtensions::GetAnimationController(hero.get())->MoveSpeed(3);
    EXPECT_EQ(Run(2), kRun);
    VlkAnimationExtensions::CrossFade(hero.get(), "attack", 0, true);
    EXPECT_EQ(Run(1), kAttack);
    EXPECT_EQ(Run(10), kRun) << "he is still on his way";
    VlkAnimationExtensions::GetAnimationController(hero.get())->MoveSpeed(0);

    VlkAnimationExtensions::PlayAnimation(hero.get(), "attack");
    // At double speed two frames bring the attack to 0.5, which is 0.25 a frame, so the clip lasts
    // 8 frames at normal speed. The 9 paused frames must add nothing to that.
    anim->PlaySpeed(2);
    EXPECT_EQ(Run(2), kAttack);
    hero->Pause();
    Run(9);
    EXPECT_TRUE(anim->IsPaused() && anim->IsPlayingAnimation("attack"));
    EXPECT_FLOAT_EQ(anim->GetAnimationNormalizedTime("attack"), 0.5f);
    hero->Resume();
    EXPECT_EQ(Run(4), kStand);
    anim->CullingMode(AnimationCullingMode::AlwaysAnimate);
    // A mode outside the enum must leave the one set before.
    anim->CullingMode(AnimationCullingMode(7));
    EXPECT_EQ(VlkAnimationExtensions::GetAnimationCullingMode(hero.get()), AnimationCullingMode::AlwaysAnimate);
    hero->Pause();
  };
  // The second time it is the object that the first left paused and fast.
  for (int time = 0; time < 2; ++time) {
    Make<Legacy::VlkLegacyAnimationComponent, SimpleAnimationController>("Legacy.prefab");
    play();
    Make<VlkAnimatorComponent, SimpleAnimationController>("Graph.prefab");
    play();
    Make<VlkEngineAnimatorComponent, SimpleAnimationController>("Engine.prefab");
    play();
  }
  for (const char* name : {"Graph.prefab", "Engine.prefab"}) {
    hero = Loaded(name, Archetypes::StandardEntity());
    EXPECT_EQ(VlkEntityGameObject::Of(hero.get())->GetComponent<host::Animator>()->Speed(), 1) << "where nobody animates it";
  }
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Animations, AFigureThatWasHiddenGoesOnUnlessItIsDead) {
  for (bool graph : {false, true}) {
    SCOPED_TRACE(graph);
    graph ? Make<VlkAnimatorComponent, SimpleAnimationController>("Graph.prefab")
          : Make<Legacy::VlkLegacyAnimationComponent, SimpleAnimationController>("Legacy.prefab");
    auto hide = [&] {
      hero->Visible(false);
      Run(2);
      hero->Visible(true);
      Run(2);
    };
    VlkAnimationExtensions::GetAnimationController(hero.get())->MoveSpeed(1);
    hide();
    EXPECT_TRUE(anim->IsPlayingAnimation("Run"));
    VlkAnimationExtensions::CrossFade(hero.get(), "die", 0, false);
    Run(9);
    hide();
    EXPECT_EQ(Run(1), kDie);
  }
}

TEST_F(Animations, WhoComesAsAllStandsStillIsntSeenAsHeWasModelled) {
  for (bool pauses : {true, false}) {
    auto check = [&] {
      if (pauses) hero->Pause();
      EXPECT_EQ(Run(1), kStand) << hero->Name() << pauses;
      hero = nullptr;  // he stays, so that the next one isn't posed yet
    };
    // The bool becomes the time scale. With true the clock runs at 1 and the figure is paused,
    // with false the figure is left alone and the clock stands at 0. Either way no animation time
    // passes, yet one frame must be enough for the standing pose.
    host::Clock::TimeScale(pauses);
    Make<Legacy::VlkLegacyAnimationComponent, SimpleAnimationController>("Legacy.prefab");
    check();
    Make<VlkAnimatorComponent, SimpleAnimationController>("Graph.prefab");
    check();
    Make<VlkEngineAnimatorComponent, SimpleAnimationController>("Engine.prefab");
    check();
  }
}

TEST_F(Animations, AReloadEndsThePauseAndPrefixesByTheNewName) {
  Make<Legacy::VlkLegacyAnimationComponent, SimpleAnimationController>("Legacy.prefab");
  hero->Pause();
  hero->Load(true);
  Settle();
  EXPECT_FALSE(anim->IsPaused());
  // The prefix is the name up to the dot, Engine.prefab giving Engine, until one is set by hand:
  // Rider outlives the next change of name.
  hero->Name("Engine.prefab");
  hero->Load(true);
  Settle();
  EXPECT_EQ(anim->AnimationPrefix(), "Engine");
  anim->AnimationPrefix("Rider");
  hero->Name("Legacy.prefab");
  hero->Load(true);
  Settle();
  EXPECT_EQ(anim->AnimationPrefix(), "Rider");
  log.Take();
}

TEST_F(Animations, TheQueueControllerPlaysOneAfterTheOther) {
  // Add doesn't load, so the cross fade below is asked for before there is an object to play it
  // and has to be kept until then.
  hero = Add("Legacy.prefab", Of<GameAnimatorController>(Archetypes::StandardActorEntityLegacy()));
  auto* controller = hero->GetComponent<GameAnimatorController>();
  controller->CrossFade("attack", 0, false);
  hero->Load(false);
  Settle();
  controller->CrossFadeQueued("hit", 0, true);
  // This must not break into the queue: counted from here, attack shows at frame 6, hit at 12 and
  // Stand at 20.
  VlkAnimationExtensions::PlayAnimation(hero.get(), "die");
  EXPECT_EQ(Run(6), kAttack);
  EXPECT_EQ(Run(6), kHit);
  EXPECT_EQ(Run(8), kStand);
  VlkAnimationExtensions::SetAnimationPrefix(hero.get(), "Rider");
  EXPECT_FALSE(hero->GetComponent<IAnimationInterface>()->IsPlayingAnimation("Stand")) << "this is now Rider_Stand";
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Animations, WeightsAreNormalisedAndFadesNeverSlowDown) {
  Make<VlkAnimatorComponent>("Graph.prefab");
  graph->Play("Stand");
  // Stand keeps weight 1 and attack gets 3, so the pose is a quarter of the one and three quarters
  // of the other.
  graph->Blend("attack", 3, 0);
  EXPECT_FLOAT_EQ(Run(1), (kStand + 3 * kAttack) / 4);
  graph->Play("Stand");
  graph->CrossFade("hit", 1);
  graph->CrossFade("Run", 2 * kFrame);
  // Run is already due in two frames, and the longer fade must not put that off.
  graph->CrossFade("Run", 9);
  EXPECT_EQ(Run(2), kRun);
  EXPECT_FALSE(graph->GetState("Stand")->enabled() || graph->GetState("hit")->enabled());
  graph->CrossFade("Run", 1);
  EXPECT_EQ(graph->GetState("Run")->time(), 0);

  graph->Play("attack");
  // Nine frames outlast the attack. The animator still counts as playing while it holds the pose,
  // though the clip by its name doesn't; after the clip named once, neither is left.
  Run(9);
  EXPECT_TRUE(graph->isPlaying() && !graph->IsPlaying("attack")) << "it holds its last pose";
  graph->Play("attack");
  EXPECT_TRUE(graph->IsPlaying("attack"));
  graph->Play("once");
  Run(10);
  EXPECT_FALSE(graph->isPlaying());
  graph->CrossFade("Run", 0);
  EXPECT_EQ(Run(1), kRun) << "it plays on after all had ended";
}

TEST_F(Animations, QueuedClipsStartAsTheOthersEnd) {
  Make<VlkAnimatorComponent>("Graph.prefab");
  int clips = graph->GetClipCount();
  graph->Play("attack");
  // The attack lasts 8 frames and this fade 2, so hit starts to blend in after the sixth and the
  // seventh already shows a mix.
  graph->CrossFadeQueued("hit", 2 * kFrame, QueueMode::CompleteOthers);
  graph->PlayQueued("Run", QueueMode::CompleteOthers);
  graph->PlayQueued("die", QueueMode::CompleteOthers);
  EXPECT_EQ(Run(6), kAttack);
  EXPECT_GT(Run(1), kAttack);
  EXPECT_TRUE(graph->IsPlaying("hit") && !graph->IsPlaying("Run"));
  EXPECT_EQ(Run(30), kRun) << "a loop never ends";
  // die still waits behind Run, whose loop has no end, and leaves the queue here. The one state
  // above the first count is the queued copy of Run; that of hit went when it ended.
  graph->Stop("die");
  EXPECT_EQ(graph->GetClipCount(), clips + 1);
  graph->Play("BaseState");
  graph->PlayQueued("hit", QueueMode::CompleteOthers);
  EXPECT_EQ(Run(12), kStand);
  graph->Speed(2);
  graph->PlayQueued("die", QueueMode::PlayNow);
  EXPECT_EQ(Run(1), kDie);
  EXPECT_EQ(graph->GetState("dieQueued Clone")->speed(), 2);
}

TEST_F(Animations, StatesComeAndGoAndWrongUseIsTold) {
  Make<VlkAnimatorComponent>("Graph.prefab");
  auto run = *graph->GetState("Run"), hit = *graph->GetState("hit");
  auto walk = graph->GetStates();
  host::AnimationClip* clip = run.clip();
  graph->Speed(2);
  graph->RemoveState("Run");
  graph->AddClip(clip, "Dash");
  graph->AddClip(clip, "Dash");
  EXPECT_EQ(graph->GetState("Dash")->speed(), 2);
  EXPECT_THAT(log.Take(), HasSubstr("Cannot add state with name Dash"));
  // The handle and the enumerator are both older than the removal. They have to throw, although
  // Dash now sits in the slot that Run had.
  EXPECT_THROW(run.time(), std::logic_error);
  EXPECT_THROW(walk.MoveNext(), std::logic_error);
  EXPECT_THROW(hit.weight(-0.1f), std::invalid_argument);
  EXPECT_EQ(graph->EditorStates()[2].name, "Dash") << "in the slot that was freed";
  graph->Play("Dash");
  graph->CrossFade("Run2", 0.1f);
  graph->Stop("Run");
  EXPECT_EQ(log.Take(), "Graph(Clone) 没有动作：Run2\nCannot stop state with name Run because there is no state with that name\n");
  EXPECT_EQ(Run(1), kRun);
  // The flag is looked at when the clip is played too, so setting it after the clip was added
  // still makes Play throw.
  clip->legacy = true;
  EXPECT_THROW(graph->Play("Dash"), std::invalid_argument);
  graph->RemoveClip(clip);
  EXPECT_FALSE(graph->GetState("Dash"));
}

TEST_F(Animations, TheControllerOfTheObjectIsOneOfTheStates) {
  Make<VlkAnimatorComponent, VlkAnimatorController>("Graph.prefab");
  hero->GetComponent<VlkAnimatorController>()->MoveSpeed(4);
  anim->PlayAnimation("own");
  EXPECT_EQ(Run(4), kHitFly);
  EXPECT_EQ(graph->CurStateName, "BaseState");
  EXPECT_EQ(graph->animator()->GetFloat("moveSpeed"), 4);
}

TEST_F(Animations, TheHighestStateOfAUnitPlays) {
  using enum AnimationStates;
  Make<VlkAnimatorComponent, Unit>("Graph.prefab");
  auto* unit = hero->GetComponent<Unit>();
  auto raised = [&] {
    std::string letters;
    // The index is the enum's value: 1 is D for Death, 2 is H, 3 is A, 4 is C and 5 is F, so Death
    // with Channel reads DC.
    for (int i = 1; i < 6; ++i)
      if (unit->HasState(AnimationStates(i))) letters += "-DHACF"[i];
    return letters;
  };
  struct Case {
    AnimationStates state;
    const char *clip, *left;
    float shown;
  };
  // One unit goes through all cases, each starting from what the last one left. Float lowers Hit,
  // Attack lowers Float and Channel lowers Attack. The second Hit is refused because of Channel,
  // Death leaves Channel raised, and the last Attack is raised but lowered again by the next
  // update.
  for (Case one : {Case{Hit, "", "H", kHit}, Case{Float, "", "F", kHitFly}, Case{Attack, "attack", "A", kAttack},
                   Case{Channel, "Run", "C", kRun}, Case{Hit, "", "C", kRun}, Case{Death, "", "DC", kDie},
                   Case{Attack, "attack", "DC", kDie}}) {
    unit->SetState(one.state, 1, one.clip);
    EXPECT_EQ(Run(2), one.shown) << one.left;
    EXPECT_EQ(raised(), one.left);
  }
  unit->ClearAllStates();
  unit->SetState(Hit);
  EXPECT_EQ(Run(12), kStand) << "a hit ends by itself";
  // 2.5 over the usual run speed of 5 gives 0.5. A speed above zero makes the unit drop the hit,
  // and its default clip is Stand even while it runs.
  unit->MoveSpeed(2.5f);
  unit->SetState(Hit);
  EXPECT_EQ(Run(2), kStand) << "and doesn't stop a runner";
  Run(4);
  EXPECT_NEAR(graph->animator()->GetFloat("MoveSpeed"), 0.5f, 0.02f);
  // Attack has no default clip, and the throw comes before the flag is set, as the empty string
  // below shows.
  EXPECT_THROW(unit->SetState(Attack), std::invalid_argument);
  EXPECT_EQ(raised(), "");
  hero->Visible(false);
  Run(1);
  hero->Visible(true);
  Run(2);
  EXPECT_NEAR(graph->animator()->GetFloat("MoveSpeed"), 0.5f, 0.02f) << "it runs on where it was hidden";
  unit->SetState(Death);
  Run(2);
  hero->Load(true);
  Settle();
  EXPECT_EQ(Run(2), kDie) << "with its new object too";
  EXPECT_NEAR(graph->animator()->GetFloat("MoveSpeed"), 0.5f, 0.02f);
}

TEST_F(Animations, AnAttackStartsAnewAndHoldsTheNextWeaponBack) {
  using enum AnimationStates;
  Make<VlkAnimatorComponent, Unit, CalvaneAttachAnimationController>("Graph.prefab");
  auto* unit = hero->GetComponent<Unit>();
  std::string heard;
  unit->OnAnimationStateChanged = [&](const Unit::States& states) { heard += states[size_t(Attack)] ? "1" : "0"; };
  const std::string perWeapon[] = {"hit", "attack"};
  unit->WeaponType(AnimationWeaponType::Single);
  unit->DelaySetWeapon(true);
  unit->SetState(Attack, 2, "", perWeapon);
  EXPECT_EQ(Run(2), kAttack);
  // With keepSameAnim the running attack goes on and no listener is called. The call after it
  // starts the attack anew and reports 0, then 1, so with the first raise heard reads 101.
  unit->SetState(Attack, 2, "attack", {}, true);
  unit->SetState(Attack, 2, "attack");
  // Both has to wait for the end of the attack. Taking the delay back doesn't let it through
  // early, so a frame later the weapon is still Single.
  unit->WeaponType(AnimationWeaponType::Both);
  unit->DelaySetWeapon(false);
  Run(1);
  EXPECT_EQ(heard, "101");
  EXPECT_FLOAT_EQ(anim->GetAnimationNormalizedTime("attack"), 0.25f);
  EXPECT_EQ(unit->WeaponType(), AnimationWeaponType::Single);
  Run(6);
  EXPECT_EQ(unit->WeaponType(), AnimationWeaponType::Both);
  // One flush comes from the load, one from Single and one from Both.
  EXPECT_EQ(unit->weapons, 3);
  EXPECT_FALSE(unit->DelaySetWeapon());

  EntityPtr horse = Loaded("Legacy.prefab", Archetypes::StandardActorEntity());
  auto* legs = horse->GetComponent<SimpleAnimationController>();
  unit->MoveSpeed(2);
  CalvaneAttachAnimationControllerExtensions::AddAttachAnimation(hero.get(), horse.get(), EAttachAniType::Mount);
  EXPECT_EQ(legs->MoveSpeed(), 2) << "it comes late";
  unit->MoveSpeed(3);
  CalvaneAttachAnimationControllerExtensions::RemoveAttachAnimation(hero.get(), horse.get());
  unit->MoveSpeed(4);
  EXPECT_EQ(legs->MoveSpeed(), 3);
  Remove(horse);
  EXPECT_EQ(log.Take(), "") << "a runner is removed without complaint";
}

TEST_F(Animations, TwoThatAreAttachedToEachOtherAreFreed) {
  using Attached = CalvaneAttachAnimationController;
  std::array<EntityPtr, 2> pair;
  for (EntityPtr& one : pair) one = Loaded("Legacy.prefab", Of<Attached>(Archetypes::StandardActorEntity()));
  // Each now holds a shared pointer to the other, a ring that is broken when OnDestroy clears the
  // lists.
  for (int i : {0, 1}) pair[i]->GetComponent<Attached>()->AddAttach(pair[1 - i].get(), EAttachAniType::Soul);
  std::weak_ptr<IEntity> left = pair[0];
  for (EntityPtr& one : pair) Remove(std::exchange(one, nullptr));
  EXPECT_TRUE(left.expired());
}

}  // namespace
