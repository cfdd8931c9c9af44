#pragma once
// For tests: a director with an empty timeline, and frames of a quarter second.
#include <gtest/gtest.h>

#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/timeline/BuiltInTracks.h"
#include "host/timeline/PlayableDirector.h"

namespace host {

class TimelineTest : public testing::Test {
 protected:
  void SetUp() override {
    Clock::DriveByHand();
    timeline = new TimelineAsset;
    stage = GameObject::Create("Stage");
    director = stage->AddComponent<PlayableDirector>();
    director->Asset(timeline);
  }
  void TearDown() override {
    Scene::UnloadAll();
    DestroyNow(timeline);
    Run(1);
  }
  // Makes the timeline last so long.
  void EndAt(double seconds) { timeline->AddTrack<GroupTrack>("End").markers.push_back({"", seconds}); }
  // Says the director's time afterwards.
  double Run(int frames) {
    Loop::Run(frames, 0.25f);
    return director ? director->Time() : -1;
  }
  void Show(double time) {
    director->Time(time);
    director->Evaluate();
  }

  Ref<TimelineAsset> timeline;
  Ref<GameObject> stage;
  Ref<PlayableDirector> director;
};

}  // namespace host
