#pragma once
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/rig/Impulse.h"

namespace TimelineExt {

class CameraControlBehaviour : public FirstSightBehaviour {
 public:
  host::ImpulseDefinition define;
  void Fields(FieldList& f) {
    f("define", define);
    f("isInit", isInit);
  }
};

class CameraControlClip : public CustomClip<CameraControlBehaviour, host::kAllCaps> {
  DESCRIBE(CameraControlClip, host::PlayableAsset)
};

// Shakes the camera: one impulse from the director's object in each frame of a clip.
class CameraControlMixerBehaviour : public TrackMixer<CameraControlBehaviour> {
  void OnGraphStart() override;
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override;

  Ref<host::ImpulseSource> _impusleSrc;
  host::ImpulseDefinition _define;  // the source's own
  double shownTime_ = -1;
};

class CameraControlTrack : public CustomTrack<CameraControlClip, CameraControlMixerBehaviour> {
  DESCRIBE(CameraControlTrack, host::TrackAsset)
};

// While it is on, free-look rigs turn only as long as the player drags.
class CameraRigFreeLookWithMouseDown : public host::Component {
  DESCRIBE(CameraRigFreeLookWithMouseDown, host::Component)

 public:
  float GetInputAxis(std::string_view axisName) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace TimelineExt
