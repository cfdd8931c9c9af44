#pragma once
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/draw/Light.h"
#include "host/timeline/Loan.h"

namespace TimelineExt {

struct LightValues {
  host::Color color{1, 1, 1, 1};
  float intensity = 1, bounceIntensity = 1, range = 10;
};

class LightControlBehaviour : public host::Playable, public LightValues {
 public:
  void Fields(FieldList& f) {
    f("color", color);
    f("intensity", intensity);
    f("bounceIntensity", bounceIntensity);
    f("range", range);
  }
};

class LightControlClip : public CustomClip<LightControlBehaviour, host::kBlending> {
  DESCRIBE(LightControlClip, host::PlayableAsset)
};

// Blends the light from its own values to those of the clips. The last timeline that has the light gives it its own back.
class LightControlMixerBehaviour : public TrackMixer<LightControlBehaviour> {
  void ProcessFrame(const FrameData&, host::Object* target) override;
  void OnTargetLost(host::Object&) override { GiveBack(); }
  void OnGraphStop() override { GiveBack(); }
  void OnCopied(const host::Copies& copies) override;
  void GiveBack();
  void Bend(bool bends);

  struct Own : LightValues {
    LightValues bent;  // as the timelines gave it last
    int benders = 0;
  };
  static void FollowOthers(Own& own, const host::Light& light);
  std::shared_ptr<host::Loan<host::Light, Own>> loan_;
  bool bends_ = false;
};

class LightControlTrack : public CustomTrack<LightControlClip, LightControlMixerBehaviour> {
  DESCRIBE(LightControlTrack, host::TrackAsset)

 public:
  const Type* BindingType() const override { return &TypeOf<host::Light>(); }
};

}  // namespace TimelineExt
