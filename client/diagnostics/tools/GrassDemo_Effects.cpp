// Falling trees, burning and blown grass: all of it through keywords and values of their materials.
#include "diagnostics/tools/GrassDemo.h"
#include "host/base/Clock.h"
#include "host/base/Vectors.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"

using host::Material;
using host::Vec3;

namespace GrassDemoScript {

REGISTER(TestClick);
REGISTER(TestBlowed);

namespace {

constexpr float kWaitTime = 10, kReturnTime = 1, kBlowMargin = 2.5f;

Material* OwnMaterial(host::Renderer* tree) { return tree ? tree->Material() : nullptr; }

void Keyword(host::Renderer* tree, const char* keyword, bool on) {
  if (Material* own = OwnMaterial(tree)) own->Keyword(keyword, on);
}

}  // namespace

struct TestClick::DropDownPlayer : IPlayer {
  explicit DropDownPlayer(float totalTime) : totalTime(totalTime) {}
  bool IsDone() const override { return currentTime >= totalTime; }
  void Work() override {
    for (auto& [distance, tree] : trees)
      if (Material* own = OwnMaterial(tree)) own->SetFloat("_FallPercent", host::Clamp01(currentTime / totalTime));
  }
  void OnEnd() override {}

  float totalTime;
  std::vector<std::pair<float, Ref<host::Renderer>>> trees;
};

struct TestClick::TreeUpPlayer : IPlayer {
  explicit TreeUpPlayer(Ref<host::Renderer> tree) : tree(tree) {
    Keyword(tree, "TREE_RECOVER", true);
    TreeUpPlayer::Work();  // or a tree that rose before would stand for a frame
  }
  bool IsDone() const override { return currentTime > totalTime + waitTime; }
  void Work() override {
    if (Material* own = OwnMaterial(tree)) own->SetFloat("_RecoverPercent", std::max(0.0f, currentTime - waitTime) / totalTime);
  }
  void OnEnd() override {}

  float totalTime = kReturnTime, waitTime = kWaitTime;
  Ref<host::Renderer> tree;
};

struct TestClick::BurnedPlayer : IPlayer {
  BurnedPlayer(Vec3 center, float radius, float totalTime) : center(center), radius(radius), totalTime(totalTime) {}
  bool IsDone() const override { return currentTime > totalTime; }
  void Work() override {
    grass->EachCopy([&](Material& copy) { copy.SetVector("_BurnParams", {center.x, center.z, radius, currentTime / totalTime}); });
  }
  void OnEnd() override {
    grass->EachCopy([](Material& copy) { copy.DisableKeyword("_BURN_EFFECT"); });
  }

  Vec3 center;
  float radius, totalTime;
  std::shared_ptr<GrassCopies> grass = std::make_shared<GrassCopies>("_BURN_EFFECT");
};

struct TestClick::ShowPlayer : IPlayer {
  explicit ShowPlayer(std::shared_ptr<GrassCopies> burned) : grass(std::move(burned)) { ShowPlayer::Work(); }
  bool IsDone() const override { return currentTime > waitTime + animTime; }
  void Work() override {
    grass->EachCopy([&](Material& copy) { copy.SetFloat("_HidePercent", 1 - host::Clamp01((currentTime - waitTime) / animTime)); });
  }
  void OnEnd() override { grass->Restore(); }

  float waitTime = kWaitTime, animTime = kReturnTime;
  std::shared_ptr<GrassCopies> grass;
};

// The scorched patch stays.
struct TestClick::ScalePlayer : IPlayer {
  ScalePlayer(float targetSize, float targetTime, host::GameObject* effect)
      : targetSize(targetSize), targetTime(targetTime), effect(effect) {}
  bool IsDone() const override { return false; }
  void Work() override {}
  void OnEnd() override {}

  float targetSize, targetTime;
  Ref<host::GameObject> effect;
};

Ref<TestClick> TestClick::inst;

void TestClick::Fields(host::FieldList& f) {
  GrassDemo::Fields(f);
  f("TreeAnimTime", TreeAnimTime);
  f("TreeDropArea", TreeDropArea);
  f("Grass_SpreadSpeed", Grass_SpreadSpeed);
  f("Grass_Radius", Grass_Radius);
  f("Grass_BurnEdge", Grass_BurnEdge);
}

void TestClick::Click(const Vec3& point) {
  auto& drop = Play<DropDownPlayer>(TreeAnimTime);
  drop.InitCallBack<DropDownPlayer>([this](DropDownPlayer& fallen) { RaiseTrees(fallen); });
  drop.trees = meshTree.Take(point, TreeDropArea);
  for (auto& [distance, tree] : drop.trees) Keyword(tree, "TREE_FALL", true);

  float burnTime = Grass_BurnArea / Grass_SpreadSpeed;
  auto& burn = Play<BurnedPlayer>(point, Grass_BurnArea, burnTime);
  burn.InitCallBack<BurnedPlayer>([this](BurnedPlayer& burned) { ShowGrass(burned); });
  for (auto& [distance, patch] : meshGrass.Take(point, Grass_BurnArea + Grass_Radius)) burn.grass->Add(*patch);
  burn.grass->EachCopy([&](Material& copy) {
    copy.SetFloat("_RongjieBian", Grass_BurnEdge);
    copy.SetVector("_BurnParams", {point.x, point.z, 0, 0});
  });

  Play<ScalePlayer>(Grass_BurnArea, burnTime, PlaceEffect("eff_scene_ranshao_01", point, Grass_BurnArea));
}

void TestClick::RaiseTrees(DropDownPlayer& fallen) {
  for (auto& [distance, tree] : fallen.trees) {
    Keyword(tree, "TREE_FALL", false);
    Play<TreeUpPlayer>(tree).InitCallBack<TreeUpPlayer>([this](TreeUpPlayer& risen) {
      Keyword(risen.tree, "TREE_RECOVER", false);
      meshTree.Add(risen.tree);
    });
  }
}

void TestClick::ShowGrass(BurnedPlayer& burned) {
  Play<ShowPlayer>(burned.grass).InitCallBack<ShowPlayer>([this](ShowPlayer& shown) {
    for (auto& patch : shown.grass->renderers) meshGrass.Add(patch);
  });
}

struct TestBlowed::BlowedPlayer : IPlayer {
  BlowedPlayer(GrassCopies* grass, Vec3 center, float radius, float totalTime)
      : grass(*grass), center(center), radius(radius), totalTime(totalTime) {}
  float Elapsed() const { return float(host::Clock::RealTime() - startTime); }
  bool IsDone() const override { return Elapsed() >= totalTime; }
  void Work() override {
    float progress = IsDone() ? 1 : Elapsed() / totalTime;
    grass.EachCopy([&](Material& copy) { copy.SetVector("_BlowParams", {center.x, center.z, radius, progress}); });
  }
  void OnEnd() override {}

  GrassCopies& grass;
  Vec3 center;
  float radius, totalTime;
  double startTime = host::Clock::RealTime();
};

void TestBlowed::Fields(host::FieldList& f) {
  GrassDemo::Fields(f);
  f("spreadSpeed", spreadSpeed);
}

void TestBlowed::Click(const Vec3& point) {
  GrassCopies& grass = blown_.emplace_back("_BLOW_EFFECT");
  for (auto& [distance, patch] : meshGrass.Take(point, Grass_BurnArea + 1.8f)) grass.Add(*patch);
  Play<BlowedPlayer>(&grass, point, Grass_BurnArea + kBlowMargin, Grass_BurnArea / spreadSpeed).Work();
  if (auto* effect = PlaceEffect("eff_scene_chuicao_01", point, Grass_BurnArea + kBlowMargin)) effect->SetActive(true);
}

}  // namespace GrassDemoScript
