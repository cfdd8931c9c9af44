#pragma once
#include "audio/timeline/StorySignals.h"
#include "host/objects/Transform.h"
#include "host/timeline/PlayableDirector.h"

namespace TimelineExt {

// Holds a story's timeline and lets it go on; takes the listener and the reach of the shadows along with its camera.
class TimelineEntityControlMgr {
 public:
  static constexpr float CameraPosUpdateInterval = 5;  // seconds between two moves of the listener
  static TimelineEntityControlMgr& Inst();

  // By the speed, so that everything stays as the timeline shows it. Nothing where it has no graph.
  void PauseTimeline(host::PlayableDirector* director) { Run(director, false); }
  void ResumeTimeline(host::PlayableDirector* director) { Run(director, true); }

  void SetStoryData(host::PlayableDirector* director, host::Transform* cameraTransform, const host::Vec3& centerPos, float radius);
  void Update();
  void UpdateAudioListenerPos();
  void UpdateShadowDistance();

 private:
  static void Run(host::PlayableDirector* director, bool run);
  void GiveShadowsBack();

  Ref<host::Transform> _cameraTransform;
  Ref<host::PlayableDirector> _storyPlayableDirector;
  host::Vec3 _cameraTransformPos{0};
  std::optional<host::Vec3> _cameraShadowDistancePos;  // none yet in this story
  double _cameraPosUpdateTime = 0;
  std::optional<float> storyShadows_;  // how far they reach by the story's will
  float ownShadows_ = 0;               // and by that of others
};

// Authored director objects may carry it.
class PlayableDirectorAssetBindings : public host::Component {
  DESCRIBE(PlayableDirectorAssetBindings, host::Component)
};

}  // namespace TimelineExt
