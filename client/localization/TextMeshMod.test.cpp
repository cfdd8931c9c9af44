/*
 * Runs the module against fake load and release functions that write down the names they are
 * given, and checks that loads and releases pair up for each text.
 */
#include "localization/TextMeshMod.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "facade/Assets.h"
#include "host/canvas/TextMesh.h"
#include "host/draw/Material.h"
#include "host/objects/GameObject.h"

using host::TextMesh;
using SlgGame::Facade::Assets;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(TextMeshMod, LoadsOnceForEachTextAndGivesBack) {
  host::FontAsset font;
  host::ColorGradient gradient;
  std::vector<std::string> loaded, released;
  Assets::GetAssetSync = [&](const std::string& name) -> host::Object* {
    loaded.push_back(name);
    if (name == "Bold.asset") return &font;
    if (name == "Gold.asset") return &gradient;
    throw std::runtime_error("no " + name);
  };
  Assets::ReleaseAsset = Func<void, const std::string&>([&](const std::string& name) { released.push_back(name); });
  SlgGame::TextMeshMod mod;
  mod.Start();

  auto* first = host::GameObject::Create("first")->AddComponent<TextMesh>();
  auto* second = host::GameObject::Create("second")->AddComponent<TextMesh>();
  // The second round must be answered from the entries of the first: ten requests lead to three
  // loads. "Gold" as a font shares the key Gold.asset with the gradient, and the empty name never
  // gets as far as a load.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(TextMesh::FontAssetRequest(first, 0, "Bold"), &font);
    EXPECT_EQ(TextMesh::ColorGradientPresetRequest(first, 0, "Gold"), &gradient);
    EXPECT_FALSE(TextMesh::FontAssetRequest(first, 0, "Gold")) << "a gradient is no font";
    EXPECT_FALSE(TextMesh::MaterialRequest(first, "Glow"));
    EXPECT_FALSE(TextMesh::SpriteAssetRequest(first, 0, ""));
  }
  EXPECT_THAT(loaded, ElementsAre("Bold.asset", "Gold.asset", "Glow.mat"));
  TextMesh::FontAssetRequest(second, 0, "Bold");
  EXPECT_EQ(loaded.size(), 4u);

  TextMesh::ReleaseRequest(first);
  TextMesh::ReleaseRequest(first);
  // Glow.mat is absent because its load threw, so there is nothing to give back.
  EXPECT_THAT(released, UnorderedElementsAre("Bold.asset", "Gold.asset"));
  mod.Dispose();
  // The third is the Bold.asset of the second text, which only Dispose releases.
  EXPECT_EQ(released.size(), 3u);
  EXPECT_FALSE(TextMesh::FontAssetRequest);

  host::DestroyNow(first->gameObject());
  host::DestroyNow(second->gameObject());
  // Both functions refer to locals of this test and mustn't outlive it.
  Assets::GetAssetSync = nullptr;
  Assets::ReleaseAsset = nullptr;
}
