#pragma once
// For tests: a timeline whose clips keep the durations that they are given.
#include "audio/timeline/TimelineEventMgr.h"
#include "engine/core/D.h"
#include "host/base/LogLines.h"
#include "host/testing/TimelineTest.h"

namespace TimelineExt {

class TracksTest : public host::TimelineTest {
 protected:
  void SetUp() override {
    TimelineTest::SetUp();
    VlkGame::D::InitLogCallback(false, true, true, true);
  }
  void TearDown() override {
    TimelineTest::TearDown();
    TimelineEventMgr::Clear();
    TimelineConditionMgr::ClearCondition();
    EXPECT_EQ(log.Take(), "");
  }

  // Stops, and begins with an empty timeline.
  void Anew() {
    host::DestroyNow(std::exchange(timeline, new host::TimelineAsset));
    director->Asset(timeline);
  }
  template <class Track>
  Track& Add(host::Object* bound = nullptr) {
    auto& track = timeline->AddTrack<Track>("Track");
    director->SetGenericBinding(&track, bound);
    return track;
  }
  template <class Clip>
  static auto& Put(host::TrackAsset& track, double start, double duration) {
    auto& settings = track.AddClip<Clip>(start, duration).Template;
    if constexpr (requires { settings.isInit; }) settings.isInit = true;
    return settings;
  }
  double Speed() const { return director->Root()->Speed(); }
  // The director's time after each frame.
  std::string Times(int frames) {
    std::string times;
    while (frames-- > 0) times += Format(frames ? "{0} " : "{0}", Run(1));
    return times;
  }

  host::LogLines log;
};

}  // namespace TimelineExt
