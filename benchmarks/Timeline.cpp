/*
 * Measures a looping timeline that drives a material property on 20 renderers, against a plain
 * loop that evaluates the same clips and curves and sets the same property. The show builds the
 * timeline, binds each track to a renderer of its own and steps the director's graph by hand, a
 * thirtieth of a second a frame.
 */
#include "audio/timeline/tracks/CurveTracks.h"
#include "benchmarks/Bench.h"
#include "host/base/Format.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"

using namespace host;
using namespace TimelineExt;

namespace {

// 20 tracks of 10 curves each, that loop.
struct Show {
  Show() {
    for (int i = 0; i < 20; ++i) {
      auto& track = timeline->AddTrack<MaterialControlTrack>("Glow");
      // Clips of 0.9 start a second apart, which leaves gaps of 0.1, and each track lags 0.05
      // behind the one before, so they don't all change at once.
      for (int k = 0; k < 10; ++k) track.AddClip<MaterialControlClip>(k + i * 0.05, 0.9).Template.Property = "_Glow";
      director->SetGenericBinding(&track, renderers.emplace_back(stage->AddComponent<MeshRenderer>()));
    }
    director->wrap = DirectorWrapMode::Loop;
    director->Asset(timeline);
    director->Play();
  }
  ~Show() {
    // The director sits on the stage, so it goes before the timeline it plays.
    DestroyNow(stage);
    DestroyNow(timeline);
  }
  void Frame() { director->Graph()->Evaluate(1.0f / 30); }

  TimelineAsset* timeline = new TimelineAsset;
  GameObject* stage = GameObject::Create("Stage");
  PlayableDirector* director = stage->AddComponent<PlayableDirector>();
  std::vector<Renderer*> renderers;
};

}  // namespace

RATIO("timeline of 20 tracks, 200 clips / plain loop over its clips and curves", 2) {
  Show show;
  std::vector<PropertyBlock> blocks(show.renderers.size());
  PropertyId glow = "_Glow";
  double time = 0;
  bench.Ours([&] { show.Frame(); });
  bench.Theirs([&] {
    // The last clip starts at 9 + 19 * 0.05 = 9.95 and ends at 10.85, so 11 covers them all.
    time = std::fmod(time + 1.0 / 30, 11);
    for (size_t i = 0; i < blocks.size(); ++i) {
      for (const TimelineClip& clip : show.timeline->RootTracks()[i]->clips) {
        // The share of the clip that has passed: 0.45 into a clip of 0.9 gives 0.5. Outside the
        // clip it is 0, and the curve is evaluated all the same.
        float part = time > clip.start && time < clip.End() ? float(time - clip.start) / float(clip.duration) : 0;
        blocks[i].SetFloat(glow, static_cast<MaterialControlClip&>(*clip.asset).Template.animationCurve.Evaluate(part));
      }
      show.renderers[i]->SetPropertyBlock(&blocks[i]);
    }
  });
}

FACT("timeline of 20 tracks, heap allocations in 400 frames") {
  Show show;
  show.Frame();
  return ToText(bench::AllocationsOf([&] {
    // 400 frames are about 13.3 seconds, longer than the timeline, so its return to the beginning
    // is counted too.
    for (int i = 0; i < 400; ++i) show.Frame();
  }));
}
