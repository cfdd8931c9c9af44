/*
 * Takes one UIEffect through its life: loading by prefab name or from a template, a delayed start,
 * sorting against its canvas, pause, end, hiding and destruction. The fixture leaves the node
 * inactive, so a test sets the effect's fields first and lets SetActive(true) start it. Time
 * passes only inside After, which hands back the callbacks heard since the last call; an expected
 * "loaded " or "end " therefore tells both what happened and in which stretch of time.
 */
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "host/canvas/Canvas.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "host/particles/SpriteMask.h"
#include "scene/SceneTest.h"
#include "scene/screens/GameEffect.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/widgets/effects/UIEffectMask.h"

using namespace host;
using namespace VlkGame;

namespace {

// A canvas of order 10, and sparks that last a second and a half.
class UIEffects : public Velkin::Scenes::SceneTest {
 protected:
  UIEffects() {
    // The start delay of 0.25 and the longest lifetime of 1.25 make up the 1.5 seconds. The waits
    // below are chosen to fall clearly before or after that moment.
    std::string sparks = R"({"components": {"ParticleSystemRenderer": {"sortingOrder": 1},
      "ParticleSystem": {"main": {"duration": 0.5, "startDelay": 0.25, "startLifetime": [1, 1.25]}}}})";
    // Sparks and Other have the same content, so tests that switch between them can tell them
    // apart only by name.
    Have({{"Sparks.prefab", sparks}, {"Other.prefab", sparks}, {"Arena.prefab", "{}"}});
    TimerMod::Inst().Start();
    canvas = GameObject::CreateWith<RectTransform>("canvas");
    canvas->AddComponent<Canvas>()->SortingOrder(10);
    node = GameObject::CreateWith<RectTransform>("node", canvas->transform());
    // Switched off before the component is added, so that nothing starts until a test has set its
    // fields.
    node->SetActive(false);
    effect = node->AddComponent<UIEffect>();
    effect->PrefabName = "Sparks.prefab";
    effect->OnLoadFinish = [this](GameObject*) { heard += "loaded "; };
    effect->OnPlayEnd = [this](bool) { heard += "end "; };
  }
  // The canvas takes the node and its effect along. The timers belong to a single shared instance
  // and would otherwise still be there for the next test.
  ~UIEffects() override {
    DestroyNow(canvas);
    TimerMod::ClearAllAction();
  }
  std::string After(float seconds) {
    // Settle runs once even for zero seconds, so After(0) lets pending loads arrive without any
    // frame passing.
    for (Settle(); seconds > 0; seconds -= kFrame) {
      // The callback is taken out before it runs, so one that it sets for the following frame
      // stays in the slot instead of being wiped.
      std::exchange(Facade::Common::External::NextFrameExecute, nullptr)();
      TimerMod::Inst().Update();
      Loop::Run(1, kFrame);
      Settle();
    }
    // Reading also empties the record, so each call reports only what is new.
    return std::exchange(heard, "");
  }

  GameObject *canvas, *node;
  UIEffect* effect;
  std::string heard;
};

TEST_F(UIEffects, ItComesAfterItsDelayInFrontOfItsCanvas) {
  canvas->AddComponent<UIEffectMask>();
  effect->EffectDelay = 0.5f;
  // The order expected below is a sum: 10 of the canvas, 2 from here and 1 of the prefab's own
  // renderer make 13.
  effect->CustomOrder = 2;
  effect->PlayFinishHide = true;
  node->SetActive(true);
  EXPECT_EQ(After(0.25f), "");
  // Still within the delay of 0.5, so there is nothing to pause and the call says so.
  EXPECT_FALSE(effect->Pause());
  ASSERT_EQ(After(0.5f), "loaded ");
  Ref renderer = effect->ActorGameObject()->GetComponent<ParticleSystemRenderer>();
  EXPECT_TRUE(effect->EffectVisible() && renderer->SortingOrder() == 13 && renderer->VisibleInsideMask());
  EXPECT_EQ(canvas->GetComponentInChildren<SpriteMask>()->transform()->LocalScale(),
            Vec3(canvas->transform()->rectTransform()->Size() * 100.0f, 0));
  // Play began at 0.5. Here 1.75 seconds have passed, 1.25 of them playing, so the end at 1.5 is
  // still to come; the next wait reaches 2.0 and passes it.
  EXPECT_EQ(After(1), "");
  EXPECT_EQ(After(0.75f), "end ");
  EXPECT_FALSE(effect->EffectVisible());

  effect->RePlay();
  // Empty means that no second load is reported: the hidden copy is used again.
  EXPECT_TRUE(After(0.75f).empty() && effect->EffectVisible());
  EXPECT_TRUE(effect->Pause() && renderer->GetComponent<ParticleSystem>()->IsPaused());
  node->SetActive(false);
  // A paused effect whose node is then hidden must not report an end, however long one waits.
  EXPECT_EQ(After(2), "");
  DestroyNow(node);
  ASSERT_TRUE(renderer) << "it is kept as a spare one";
  // The spare one has to be back at the prefab's own order and mask setting, or its next user
  // would inherit those of this canvas.
  EXPECT_TRUE(All().empty() && renderer->SortingOrder() == 1 && !renderer->VisibleInsideMask());
}

TEST_F(UIEffects, APlayRequestWaitsForTheLoadThatIsUnderWay) {
  effect->IsAutoPlaying = false;
  node->SetActive(true);
  auto first = effect->EffectEntity;
  effect->PlayEffect();
  // The name without its ending means the prefab already on its way, so the load under way is
  // kept; only the different name after it replaces the entity.
  effect->PlayNewEffect("Sparks");
  EXPECT_EQ(effect->EffectEntity, first);
  effect->PlayNewEffect("Other.prefab");
  // One "loaded ", because the replaced load reports nothing, and an "end ", because the play
  // asked for during the first load carries over to the second.
  EXPECT_EQ(After(2), "loaded end ");
  EXPECT_TRUE(All().size() == 1 && All()[0]->Name() == "Other.prefab" && effect->EffectVisible());

  auto control = GameUIComponent::Make<GameEffect>(node, nullptr, nullptr);
  control->PrefabName("Other");  // the same
  // The prefab is the one already there, yet the control's request reports a load once more.
  EXPECT_EQ(After(0), "loaded ");
  node->SetActive(false);
  // While the node is inactive the new name is not taken, as the next line shows.
  control->PrefabName("Sparks.prefab");
  EXPECT_EQ(control->PrefabName(), "Other.prefab");
  node->SetActive(true);
  control->PlayNewEffectForce("Missing");
  // A failed load leaves IsLoadFinish false and calls neither callback; only the log names the
  // prefab, with the ending added.
  EXPECT_TRUE(After(1).empty() && !control->IsLoadFinish());
  EXPECT_THAT(log.Take(), testing::HasSubstr("Missing.prefab"));
}

TEST_F(UIEffects, APlayByHandEndsWithItsScreenAlsoBeforeItHasLoaded) {
  effect->IsAutoPlaying = false;
  node->SetActive(true);
  effect->PlayEffect();
  node->SetActive(false);
  // The load still completes and is reported, but hiding the node has dropped the play request: no
  // end follows, and showing the node again does not bring the effect up.
  EXPECT_EQ(After(2), "loaded ");
  node->SetActive(true);
  EXPECT_FALSE(effect->EffectVisible());
}

TEST_F(UIEffects, OneThatLoadsAfterItsScreenClosedTellsNoEnd) {
  node->SetActive(true);
  // Here auto play is on as well, so there are two reasons to play, and hiding the node must
  // cancel both before the load arrives.
  effect->PlayEffect();
  node->SetActive(false);
  EXPECT_EQ(After(2), "loaded ");
}

TEST_F(UIEffects, APlayByHandEndsThoughItBeganBeforeItsScreenShowed) {
  effect->IsAutoPlaying = false;
  effect->PlayFinishHide = true;
  // The first round loads the prefab while the node is still inactive; the second finds it loaded
  // and hears nothing. In both the play has to wait for the node and then run to its end.
  for (const char* first : {"loaded ", ""}) {
    effect->PlayEffect();
    EXPECT_EQ(After(0), first);
    node->SetActive(true);
    EXPECT_TRUE(effect->ActorGameObject());
    EXPECT_EQ(After(2), "end ");
    EXPECT_FALSE(effect->EffectVisible());
    node->SetActive(false);
  }
}

TEST_F(UIEffects, ANodeThatNeverShowedTakesItAlong) {
  effect->PlayEffect();
  // The node goes with its load still under way and without having been active once; what arrives
  // later must not stay behind in the scene.
  DestroyNow(node);
  After(1);
  EXPECT_TRUE(All().empty());
}

TEST_F(UIEffects, ANewEffectComesAlsoWhileTheLastOneWaitsToPlayAgain) {
  effect->EffectDelay = 0.5f;
  node->SetActive(true);
  EXPECT_EQ(After(1), "loaded ");
  // Hiding and showing starts the delay of 0.5 anew. The request for the other prefab falls into
  // that wait, and the old effect must not come up when the wait is over.
  node->SetActive(false);
  node->SetActive(true);
  effect->PlayNewEffect("Other");
  EXPECT_EQ(After(1), "loaded ");
  EXPECT_TRUE(effect->EffectVisible() && effect->EffectEntity->Name() == "Other.prefab");
}

TEST_F(UIEffects, APlayByHandEndsAfterADelayToo) {
  effect->IsAutoPlaying = false;
  effect->PlayFinishHide = true;
  effect->EffectDelay = 0.5f;
  node->SetActive(true);
  effect->PlayEffect();
  EXPECT_EQ(After(0.75f), "loaded ");
  EXPECT_TRUE(effect->EffectVisible());
  // The delay of 0.5 and the 1.5 of the sparks put the end at 2.0, between the checks at 0.75 and
  // 2.75.
  EXPECT_EQ(After(2), "end ");
  EXPECT_FALSE(effect->EffectVisible());
}

TEST_F(UIEffects, ItOutlivesTheSceneThatItCameInto) {
  manager.LoadScene("Arena.prefab");
  After(0);
  node->SetActive(true);
  EXPECT_EQ(After(0.5f), "loaded ");
  manager.UnloadScene();
  // The second "loaded " shows that the effect was loaded anew after its actor had gone with the
  // scene.
  EXPECT_EQ(After(0.5f), "loaded ");
  GameObject* actor = effect->ActorGameObject();
  EXPECT_TRUE(effect->EffectVisible() && actor->transform()->Parent() == node->transform());
  EXPECT_EQ(actor->GetComponent<ParticleSystemRenderer>()->SortingOrder(), 11);

  // With both off nothing loads by itself, so the only load is the one asked for just before the
  // scene goes.
  effect->IsAutoPlaying = effect->Preload = false;
  manager.LoadScene("Arena.prefab");
  After(0);
  effect->PlayNewEffect("Other");
  manager.UnloadScene();
  EXPECT_EQ(After(0.5f), "loaded ");
  EXPECT_TRUE(effect->EffectVisible()) << "one that was still to come, too";
}

TEST_F(UIEffects, ATemplateServesWithoutTheScene) {
  effect->Prefab = GameObject::Create("Glow");
  node->SetActive(true);
  // The copy of a template hangs directly under the node and leaves no entity in the scene, which
  // is why All() is empty.
  EXPECT_TRUE(After(0) == "loaded " && All().empty() && effect->ActorGameObject()->transform()->Parent() == node->transform());
  effect->LoadEffect(true, false);
  EXPECT_EQ(node->transform()->ChildCount(), 1) << "the next copy takes the place of the last one";
  GameObject* other = GameObject::CreateWith<RectTransform>("other", canvas->transform());
  other->SetActive(false);
  auto* asked = other->AddComponent<UIEffect>();
  asked->Prefab = effect->Prefab;
  EXPECT_FALSE(asked->EffectVisible());
  other->SetActive(true);
  After(0);
  EXPECT_TRUE(asked->EffectVisible()) << "though somebody asked before it had a canvas";
  // Swaps the reference to the template for its name with the ending added, and removes the copy
  // that was made from it.
  effect->PostProcess();
  EXPECT_TRUE(effect->PrefabName == "Glow.prefab" && !effect->Prefab && node->transform()->ChildCount() == 0);
}

TEST_F(UIEffects, ATemplateThatHoldsTheEffectItselfIsRefused) {
  D::InitLogCallback(false, true, true, true);
  // The canvas contains the node with this very effect. A copy of it would hold another such
  // effect, which would copy the canvas again, and so on.
  effect->Prefab = canvas;
  node->SetActive(true);
  EXPECT_EQ(After(0), "");
  EXPECT_EQ(node->transform()->ChildCount(), 0);
  EXPECT_THAT(log.Take(), testing::HasSubstr("[UIEffect]"));
}

TEST_F(UIEffects, ARowHasItsEffectOnceInFrontOfItsOwnCanvasThoughItsTemplateHasLoadedOne) {
  GameObject* above = GameObject::CreateWith<RectTransform>("above");
  above->AddComponent<Canvas>()->SortingOrder(20);
  for (bool byName : {true, false}) {
    if (!byName) {
      effect->Prefab = GameObject::Create("Glow");
      effect->Prefab->AddComponent<ParticleSystem>();
      // The same order as in the prefab, so that both rounds can expect 20 + 1 = 21.
      effect->Prefab->AddComponent<ParticleSystemRenderer>()->SortingOrder(1);
    }
    node->SetActive(true);
    node->SetActive(false);  // a list hides its template
    After(0.5f);
    for (bool hidden : {false, true}) {
      // In the hidden round the row is made under an inactive canvas and asked for another effect
      // before it can show.
      above->SetActive(!hidden);
      // The copy of the node brings along the effect that the template had loaded. The row has to
      // end up with one, sorted by the canvas at 20 and not by the template's at 10.
      GameObject* row = GameObject::Instantiate(node, above->transform());
      row->SetActive(true);
      if (hidden) row->GetComponent<UIEffect>()->PlayNewEffect("Other");
      After(0.5f);
      above->SetActive(true);
      After(0.5f);
      // The argument includes inactive objects, so a leftover copy that is merely switched off
      // would be counted too.
      const auto sparks = row->GetComponentsInChildren<ParticleSystemRenderer>(true);
      ASSERT_EQ(sparks.size(), 1u) << byName << hidden;
      EXPECT_EQ(sparks[0]->SortingOrder(), 21) << byName << hidden;
    }
  }
  DestroyNow(above);
}

TEST_F(UIEffects, TheControlStopsAndRestartsItsParticles) {
  auto control =
      GameUIComponent::Make<GameUIEffect>(GameObject::CreateWith<RectTransform>("other", canvas->transform()), nullptr, nullptr);
  control->PrefabName("Sparks.prefab");
  After(1);
  GameObject* row = GameObject::Instantiate(control->gameObject, canvas->transform());
  EXPECT_EQ(row->GetComponentsInChildren<ParticleSystem>().size(), 1u);
  GameUIComponent::Make<GameUIEffect>(row, nullptr, nullptr);
  EXPECT_TRUE(row->GetComponentsInChildren<ParticleSystem>().empty()) << "its control has chosen none yet";
  auto* system = control->ActorGameObject()->GetComponent<ParticleSystem>();
  control->StopParticleSystem();
  // Stopping ends the emission only; particles already out live on. Refresh clears them and begins
  // again, hence the count of zero below.
  EXPECT_TRUE(!system->IsEmitting() && system->ParticleCount() > 0);
  control->Refresh();
  EXPECT_TRUE(system->IsEmitting() && system->ParticleCount() == 0);
}

}  // namespace
