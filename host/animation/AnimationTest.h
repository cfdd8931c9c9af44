#pragma once
// What the tests of the players share.
#include <gtest/gtest.h>

#include "host/animation/AnimationClip.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

namespace host {

// Notes the events that it hears, and where its object stands in LateUpdate.
class Watcher : public Component, public IAnimationEventReceiver {
  DESCRIBE_AS("Animation.Watcher", Watcher, Component)

 public:
  std::string heard;
  float late = 0;
  void OnAnimationEvent(const AnimationEvent& event) override { heard += event.function; }

 protected:
  unsigned Passes() const override { return kLateUpdate; }
  void LateUpdate() override { late = transform()->LocalPosition().x; }
};

class AnimationTest : public testing::Test {
 protected:
  void SetUp() override {
    Clock::DriveByHand();
    figure = GameObject::Create("Figure");
    watcher = figure->AddComponent<Watcher>();
  }
  void TearDown() override {
    Scene::UnloadAll();
    for (auto& thing : made) DestroyNow(thing);
    Run(1);
  }
  template <class T>
  T* Make() {
    return static_cast<T*>(made.emplace_back(new T).get());
  }
  // Moves the figure along x.
  AnimationClip* Slide(float from, float to, float seconds = 1, WrapMode wrap = WrapMode::Once) {
    auto* clip = Make<AnimationClip>();
    clip->wrap = wrap;
    clip->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(from, 0, 0)}, {seconds, Vec3(to, 0, 0)}}});
    return clip;
  }
  // Frames of a quarter second; where the figure then stands.
  float Run(int frames) {
    Loop::Run(frames, 0.25f);
    return watcher ? watcher->late : 0;
  }

  GameObject* figure = nullptr;
  Ref<Watcher> watcher;
  std::vector<Ref<Object>> made;
};

}  // namespace host
