/*
 * Checks the material animations on a skinned renderer, with a clock that is moved by hand. One
 * test follows a value through delay, move, stop and loop; the other tints a whole tree and looks
 * at what the animation then writes. Both set the components up while the figure is inactive and
 * activate it afterwards.
 */
#include "render/effects/MaterialAnim.h"

#include "host/animation/SkinnedMeshRenderer.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystem.h"
#include "util/CommonUtil.h"

using host::Color;
using host::GameObject;

namespace {

// A figure that is not active yet, below a root.
struct MaterialAnims : testing::Test {
  MaterialAnims() {
    host::Clock::DriveByHand();
    shared->Name("skin");
    shared->SetColor("_Diffuse_Color", white);
    // Inactive first, so that Awake looks for the material only after a test has filled in the
    // names.
    figure->SetActive(false);
    renderer = figure->AddComponent<host::SkinnedMeshRenderer>();
    renderer->SharedMaterial(shared);
  }
  ~MaterialAnims() override {
    // The objects go before the material they use. It was made with new here, so it is destroyed
    // by hand.
    host::Scene::UnloadAll();
    host::DestroyNow(shared);
    host::Clock::DriveByItself();
  }
  const Color white{1, 1, 1, 1}, red{1, 0, 0, 1};
  host::Material* shared = new host::Material("lit");
  GameObject *root = GameObject::Create("root"), *figure = GameObject::Create("figure", root->transform());
  host::SkinnedMeshRenderer* renderer;
};

TEST_F(MaterialAnims, WaitThenMoveAndStopOrBeginAgain) {
  auto *value = figure->AddComponent<MaterialAnimValue>(), *lost = figure->AddComponent<MaterialAnimValue>();
  value->materialName = "skin";
  value->propertyName = "_Glow";
  value->endValue = 3;
  value->delay = 0.25f;
  value->time = 0.5f;
  lost->materialName = "other";
  host::LogLines log;
  figure->SetActive(true);
  EXPECT_THAT(log.Take(), testing::HasSubstr("Material -other- not found!"));
  auto play = [&] {
    std::vector<float> seen;
    for (int i = 0; i < 4; ++i) {
      host::Loop::Run(1, 0.25f);
      seen.push_back(renderer->Material()->GetFloat("_Glow"));
    }
    return seen;
  };
  // After 0.25 s the delay is just over, so the value is 1. Then the move is half done, 1 + 2 *
  // 0.5 = 2, then complete at 3, where it stays.
  EXPECT_THAT(play(), testing::ElementsAre(1, 2, 3, 3));
  value->loop = true;
  figure->SetActive(false);
  figure->SetActive(true);
  // No frame has run yet: OnEnable itself has to put the start value back.
  EXPECT_EQ(renderer->Material()->GetFloat("_Glow"), 1);
  EXPECT_THAT(play(), testing::ElementsAre(1, 2, 3, 1));
}

TEST_F(MaterialAnims, ATintReachesAllBelowAndNoSharedMaterial) {
  auto* anim = figure->AddComponent<MaterialAnimColor>();
  anim->materialName = "skin";
  anim->propertyName = "_Rim";
  auto* sparks = figure->AddComponent<host::ParticleSystem>();
  SlgGame::CommonUtil::SetGameObjectColor(root, red);
  SlgGame::CommonUtil::SetParticleSystemColors(root, red);
  figure->SetActive(true);
  // This makes 1.5 s. With the default delay and time of 1 s each, the color is halfway between
  // start and end, so it is pure red only if both were tinted.
  host::Loop::Run(6, 0.25f);
  EXPECT_EQ(renderer->Material()->GetColor("_Diffuse_Color"), red);
  EXPECT_EQ(renderer->Material()->GetColor("_Rim"), red);
  EXPECT_EQ(shared->GetColor("_Diffuse_Color"), white);
  EXPECT_EQ(sparks->Main().startColor, red);
}

}  // namespace
