/*
 * Tests skinned models from file to screen. Mast builds a small binary glTF file in memory, and
 * Load packs it with clips, a controller and a prefab. The tests then run frames and look at
 * points of the picture, at bones and at boxes, or spoil one part of the file and expect the
 * matching message. Several expected numbers rest on a frame lasting a quarter of a second and on
 * the takes lasting one second.
 */
#include "host/animation/SkinnedMeshRenderer.h"

#include <nlohmann/json.hpp>

#include "host/animation/Animator.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/Pack.h"
#include "host/base/LogLines.h"
#include "host/testing/Stage.h"

namespace host {
namespace {

using nlohmann::json;

// A mast of 1 by 3 whose upper corners follow the bone "Top", which stands 1 above "Foot". The take "lean" moves that bone
// by 4 to the file's left, which is our right, and a take "turn" turns it.
struct Mast {
  // Even the indices are floats, so that one function can write all lists.
  std::vector<float> corners{-0.5f, 0, 0, 0.5f, 0, 0, 0.5f, 3, 0, -0.5f, 3, 0}, indices{0, 2, 1, 0, 3, 2};
  // The two upper corners name "Top" in different ways, one in its first of four places and the
  // other in its second, so both are read.
  std::vector<float> joints{0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0},
      weights{1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0};
  // Two matrices, column by column: none for "Foot", and one down by 1 that takes away the height
  // at which "Top" stands.
  std::vector<float> binds{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1};
  // The turn goes from none to a quarter around z.
  std::vector<float> times{0, 1}, places{0, 1, 0, -4, 1, 0}, turns{0, 0, 0, 1, 0, 0, 0.7071068f, 0.7071068f};
  json file = json::parse(R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0, 2]}],
    "nodes": [{"name": "Foot", "children": [1]}, {"name": "Top", "translation": [0, 1, 0]}, {"mesh": 0, "skin": 0}],
    "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "JOINTS_0": 2, "WEIGHTS_0": 3}, "indices": 1}]}],
    "skins": [{"joints": [0, 1], "inverseBindMatrices": 4}],
    "animations": [
      {"name": "lean", "samplers": [{"input": 5, "output": 6}], "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}]},
      {"name": "turn", "samplers": [{"input": 5, "output": 7}], "channels": [{"sampler": 0, "target": {"node": 1, "path": "rotation"}}]}]})");

  // Adds its lists to `file`, so it is meant to be called once for each Mast.
  std::string Binary() {
    std::string data;
    auto add = [&](const std::vector<float>& numbers, const char* type, size_t each) {
      // All lists share one view and differ by their offset, which is the length of the data so
      // far.
      file["accessors"].push_back({{"bufferView", 0},
                                   {"byteOffset", data.size()},
                                   {"componentType", 5126},
                                   {"count", numbers.size() / each},
                                   {"type", type}});
      data.append(reinterpret_cast<const char*>(numbers.data()), numbers.size() * 4);
    };
    // The order matters: the numbers 0 to 7 in the JSON above refer to these calls.
    add(corners, "VEC3", 3);
    add(indices, "SCALAR", 1);
    add(joints, "VEC4", 4);
    add(weights, "VEC4", 4);
    add(binds, "MAT4", 16);
    add(times, "SCALAR", 1);
    add(places, "VEC3", 3);
    add(turns, "VEC4", 4);
    file["buffers"] = {{{"byteLength", data.size()}}};
    file["bufferViews"] = {{{"buffer", 0}, {"byteLength", data.size()}}};
    std::string text = file.dump();
    // Chunks of the format are multiples of 4 bytes long, and JSON is filled up with spaces: 10
    // bytes become 12. The data needs none, being made of floats.
    text.resize((text.size() + 3) / 4 * 4, ' ');
    // Takes the low four bytes, which come first on a little-endian machine.
    auto word = [](size_t value) { return std::string(reinterpret_cast<char*>(&value), 4); };
    // The 28 are 12 bytes of file header and 8 for the header of each of the two chunks.
    return "glTF" + word(2) + word(28 + text.size() + data.size()) + word(text.size()) + "JSON" + text + word(data.size()) +
           word(0x4e4942) + data;
  }
};

class Skinning : public Stage {
 protected:
  // Objects in the scene go before the bundles from which they were made.
  ~Skinning() override {
    Scene::UnloadAll();
    AssetBundle::UnloadAll();
  }
  static GameObject* Load(Mast mast) {
    return AssetBundle::OpenMemory(
               PackBundle({
                   {"mast.glb", mast.Binary()},
                   {"white.mat", R"({"shader": "unlit"})"},
                   {"Lean.asset", R"({"AnimationClip": {"model": "mast.glb", "take": "lean"}})"},
                   {"Turn.asset", R"({"AnimationClip": {"model": "mast.glb", "take": "turn"}})"},
                   {"Moves.asset",
                    R"({"AnimatorController": {"states": [{"name": "Lean", "clip": "Lean.asset"}, {"name": "Turn", "clip": "Turn.asset"}]}})"},
                   {"Mast.prefab", R"({"template": "mast.glb", "components": {"Animator": {"controller": "Moves.asset"},
                            "SkinnedMeshRenderer": {"materials": ["white.mat"], "updateWhenOffscreen": true}}})"},
               }))
        ->Load<GameObject>("Mast.prefab");
  }
};

TEST_F(Skinning, AModelsSkinFollowsItsBonesThroughItsTakes) {
  GameObject* mast = GameObject::Instantiate(Load({}), {-2, -2, 0}, Quat(1, 0, 0, 0));
  ASSERT_TRUE(mast);
  Frame(4);
  // After four frames "Top" is 4 to the right. The foot still stands around x = -2, the upper edge
  // is around 2, and halfway up, at y = -0.5, the middle is at 0. Where the upper part stood at
  // first there is nothing.
  EXPECT_TRUE(Shows(-1.8f, -1.9f) && Shows(0, -0.5f) && Shows(1.8f, 0.8f));
  EXPECT_FALSE(Shows(-2, 0.8f));
  mast->GetComponent<Animator>()->Play("Turn", 1);
  Frame();
  Transform* top = mast->transform()->Find("Foot/Top");
  // "Top" is at (-2, -1). A point 2 above it comes to lie 2 to its right, as the file's turn to
  // the left is mirrored.
  EXPECT_LT(glm::distance(top->TransformPoint({0, 2, 0}), Vec3(0, -1, 0)), 1e-4f);

  auto* renderer = mast->GetComponent<SkinnedMeshRenderer>();
  Transform* hook = GameObject::Create("")->transform();
  hook->Position({-6, -1, 0});
  // The upper corners now hang on the hook, 2 above it, at (-6, 1), while the lower ones stay at
  // (-2, -2). Halfway between is (-4, -0.5).
  renderer->Bones({renderer->RootBone(), hook});
  Frame();
  EXPECT_TRUE(Shows(-4, -0.5f));
  // The prefab has the box follow the bones, so it must reach the hook, far outside the mesh's own
  // box.
  EXPECT_TRUE(renderer->Bounds().Contains(hook->Position()));
}

TEST_F(Skinning, AFigureThatIsMovedForSkinningIsDrawnWhereItBelongs) {
  Transform* mast = GameObject::Instantiate(Load({}), {3, 0, 0}, Quat(1, 0, 0, 0))->transform();
  int calls = 0;
  // Kept in variables so that the same handlers can be taken off again. They refer to locals of
  // this test and must not outlive it.
  Func<void> before =
                 [&] {
                   ++calls;
                   mast->Position(Vec3(0));
                 },
             after = [&] { mast->Position({3, 0, 0}); };
  SkinnedMeshRenderer::BeforeSkinning() += before;
  SkinnedMeshRenderer::AfterSkinning() += after;
  Frame(4);
  SkinnedMeshRenderer::BeforeSkinning() -= before;
  SkinnedMeshRenderer::AfterSkinning() -= after;
  EXPECT_EQ(calls, 4);
  // The foot is back at 3 and the top leans by 4, so at half the height the middle is at 5. Had
  // the figure been drawn where it was skinned, it would be at 2.
  EXPECT_TRUE(Shows(5, 1.5f));
  EXPECT_FALSE(Shows(2, 1.5f));
}

TEST_F(Skinning, WhatNobodySeesIsLeftUndoneAsFarAsAsked) {
  using enum AnimatorCullingMode;
  GameObject* source = Load({});
  // At x = 99 no camera sees the figure. Three frames bring the take to 0.75 and the bone to 3.
  // The first frame is always posed, which accounts for the 1; after it one mode lets only time go
  // on, and the other stops that too.
  for (auto [mode, x, time, moved] : {std::tuple(AlwaysAnimate, 99, 0.75f, 3),
                                      {CullUpdateTransforms, 99, 0.75f, 1},
                                      {CullCompletely, 99, 0.25f, 1},
                                      {CullCompletely, 0, 0.75f, 3}}) {
    auto* animator = GameObject::Instantiate(source, {x, 0, 0}, Quat(1, 0, 0, 0))->GetComponent<Animator>();
    animator->CullingMode(mode);
    Frame(3);
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, time);
    EXPECT_FLOAT_EQ(animator->transform()->Find("Foot/Top")->LocalPosition().x, moved);
  }
}

TEST_F(Skinning, AModelWithoutASceneKeepsItsTree) {
  Mast mast;
  // Without the list of roots, the tree can only come from the nodes' own children.
  mast.file.erase("scenes");
  auto* model = AssetBundle::OpenMemory(PackBundle({{"mast.glb", mast.Binary()}}))->Load<GameObject>("mast.glb");
  ASSERT_TRUE(model);
  EXPECT_TRUE(model->transform()->Find("Foot/Top"));
}

TEST_F(Skinning, ABrokenModelIsRefusedByName) {
  // Each case spoils one thing. With 16 numbers left, for instance, there is one bind pose for two
  // joints, and with 3 places one key value for two times.
  const std::pair<void (*)(Mast&), const char*> cases[] = {
      {[](Mast& m) { m.joints[0] = 2; }, "a vertex has a joint that isn't there"},
      {[](Mast& m) { m.file["meshes"][0]["primitives"][0]["attributes"].erase("WEIGHTS_0"); },
       "a part with a skin has no joints or weights"},
      {[](Mast& m) { m.file["skins"][0]["joints"][1] = 7; }, "there is no such joint"},
      {[](Mast& m) { m.file["nodes"][1]["children"] = {0}; }, "its nodes run in a circle"},
      {[](Mast& m) { m.indices[0] = -1; }, "a triangle has a corner that isn't there"},
      {[](Mast& m) { m.binds.resize(16); }, "a joint has no bind pose"},
      {[](Mast& m) { m.times = {1, 0}; }, "its keys are out of order"},
      {[](Mast& m) { m.places.resize(3); }, "its lists differ in length"},
      {[](Mast& m) { m.file["extras"] = json::parse(std::string(1000, '[') + std::string(1000, ']')); }, "it is nested too deeply"},
      {[](Mast& m) { m.weights[0] = NAN; }, "it holds something that is no number"},
  };
  for (auto [spoil, problem] : cases) {
    // A new mast each time, so that no case inherits the damage of the one before.
    Mast mast;
    spoil(mast);
    LogLines log;
    EXPECT_FALSE(AssetBundle::OpenMemory(PackBundle({{"mast.glb", mast.Binary()}}))->Load<GameObject>("mast.glb"));
    // The whole log is compared, so a second message would fail as well.
    EXPECT_EQ(log.Take(), std::string("Cannot load mast.glb: ") + problem + "\n");
    // The next case opens a bundle with a file of the same name.
    AssetBundle::UnloadAll();
  }
}

}  // namespace
}  // namespace host
