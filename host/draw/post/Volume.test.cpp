/*
 * Checks how volumes blend, which profile counts and how broken files are refused. The profiles
 * are packed into bundles in memory and loaded from there, so that reading them is tested along
 * the way.
 */
#include "host/draw/post/Volume.h"

#include <gtest/gtest.h>

#include "host/assets/AssetBundle.h"
#include "host/assets/Pack.h"
#include "host/base/LogLines.h"
#include "host/draw/Camera.h"
#include "host/draw/post/PostEffects.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

using namespace host;

namespace {

class Volumes : public testing::Test {
 protected:
  // Volumes left enabled would stay in the common list and blend into the next test.
  ~Volumes() override {
    Scene::UnloadAll();
    AssetBundle::UnloadAll();
    RunDestroys();
  }
  static VolumeProfile* Load(const std::string& components) {
    static int count = 0;
    std::string name = "Post" + std::to_string(++count) + ".asset";
    return AssetBundle::OpenMemory(PackBundle({{name, R"({"VolumeProfile": {)" + components + "}}"}}))->Load<VolumeProfile>(name);
  }
  static Volume* Put(const std::string& components) {
    auto* volume = GameObject::Create("volume")->AddComponent<Volume>();
    volume->SharedProfile(Load(components));
    return volume;
  }
  // Intensity and threshold.
  Vec2 Glow() {
    stack.Update(*camera);
    return {stack.Get<Bloom>().intensity.Value(), stack.Get<Bloom>().threshold.Value()};
  }

  Camera* camera = GameObject::Create("camera")->AddComponent<Camera>();
  VolumeStack stack;
};

}  // namespace

TEST_F(Volumes, BlendWhatTheyOverrideByPriorityAndWeight) {
  Volume *high = Put(R"("Bloom": {"intensity": 4})"), *low = Put(R"("Bloom": {"intensity": 2, "threshold": 0.5})");
  high->Priority(1);
  // The low one sets 2 and 0.5 first; the high one then overrides the intensity alone.
  EXPECT_EQ(Glow(), Vec2(4, 0.5f));
  high->Weight(0.25f);
  // A quarter of the way from 2 to 4.
  EXPECT_EQ(Glow(), Vec2(2.5f, 0.5f));
  low->gameObject()->Layer(3);
  // Without the low one, a quarter of the way from the first value 0 to 4.
  EXPECT_EQ(Glow(), Vec2(1, 0.9f));
  // It is not on the camera's object, so it no longer counts.
  high->IsGlobal(false);
  EXPECT_EQ(Glow(), Vec2(0, 0.9f));
  EXPECT_FALSE(stack.Get<Bloom>().active);
}

TEST_F(Volumes, TheWorkingCopyCountsUntilItIsDestroyed) {
  Volume* volume = Put(R"("Bloom": {"intensity": 1000})");
  Ref<VolumeProfile> copy = &volume->Profile();
  EXPECT_EQ(Glow().x, 100) << "held at its limit";
  copy->Get<Bloom>()->active = false;
  EXPECT_EQ(Glow().x, 0);
  DestroyNow(copy);
  // The shared profile, still active, counts again.
  EXPECT_EQ(Glow().x, 100);

  copy = &volume->Profile();
  DestroyNow(volume->gameObject());
  EXPECT_FALSE(copy);
}

TEST_F(Volumes, ABrokenProfileIsRefusedWithOneLine) {
  // An unknown class, two faults in one component, and a number too large for a float.
  for (const char* components :
       {R"("Blom": {})", R"("Bloom": {"intensity": "much", "glare": 1})", R"("Bloom": {"scatter": 1e39})"}) {
    LogLines log;
    EXPECT_EQ(Load(components), nullptr) << components;
    std::string lines = log.Take();
    EXPECT_TRUE(lines.find(".asset") != lines.npos && std::ranges::count(lines, '\n') == 1) << lines;
  }
}
