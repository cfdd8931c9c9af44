#pragma once
// Tracks that take one number along a curve over each clip. Where clips meet, the later in the track decides.
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/draw/Renderer.h"

namespace TimelineExt {

class CurveBehaviour : public host::Playable {
 public:
  host::AnimationCurve animationCurve = host::AnimationCurve::Line();  // from 0 to 1 over the clip
  bool ignoreTimeOut = false;                                          // after the clip it keeps its last, instead of the first

  void Fields(FieldList& f) {
    f("animationCurve", animationCurve);
    f("ignoreTimeOut", ignoreTimeOut);
  }
};

class PropertyCurveBehaviour : public CurveBehaviour {
 public:
  std::string Property;

  host::PropertyId Id() const { return id_; }
  void Fields(FieldList& f) {
    CurveBehaviour::Fields(f);
    f("Property", Property);
  }

 private:
  void OnPlayableCreate() override { id_ = Property; }
  host::PropertyId id_ = 0;
};

template <class Behaviour>
class CurveMixer : public TrackMixer<Behaviour> {
 protected:
  float ValueInside(int clip) const {
    const TimelineClip& span = this->m_Clips[size_t(clip)];
    return this->BehaviourOf(clip).animationCurve.Evaluate(float(this->Now() - span.start) / float(span.duration));
  }
  bool IsCutShort() const { return this->m_Director && this->m_Director->Time() < this->m_Director->Duration(); }
  // False where no clip had a value. Without a frame it is over, and all clips are behind it: so a skip leaves what the end would.
  bool WriteTo(host::PropertyBlock& values, const FrameData* frame) {
    bool written = false;
    this->ForClips([&](int i, Behaviour& clip) {
      const bool inside = frame && this->IsInside(i);
      if (!inside && clip.ignoreTimeOut && frame && !HasJustEnded(i, *frame)) return;
      values.SetFloat(clip.Id(), inside ? ValueInside(i) : clip.animationCurve.Evaluate(clip.ignoreTimeOut));
      written = true;
    });
    return written;
  }

 private:
  // Its end may lie between two frames.
  bool HasJustEnded(int clip, const FrameData& frame) const {
    const double since = this->Now() - this->m_Clips[size_t(clip)].End();
    return since >= 0 && since < double(frame.deltaTime) * frame.effectiveSpeed;
  }
};

class MaterialControlBehaviour : public PropertyCurveBehaviour {};
class MaterialControlClip : public CustomClip<MaterialControlBehaviour, host::kBlending> {
  DESCRIBE(MaterialControlClip, host::PlayableAsset)
};

// For the bound renderer alone, which keeps the last value.
class MaterialControlMixerBehaviour : public CurveMixer<MaterialControlBehaviour> {
  void ProcessFrame(const FrameData& frame, host::Object* target) override { Paint(dynamic_cast<host::Renderer*>(target), &frame); }
  void OnTargetLost(host::Object&) override { renderer = nullptr; }
  void OnGraphStop() override {
    if (IsCutShort()) Paint(renderer, nullptr);
  }
  void Paint(host::Renderer* target, const FrameData* frame);
  Ref<host::Renderer> renderer;
  host::PropertyBlock materialPropertyBlock;
};

class MaterialControlTrack : public CustomTrack<MaterialControlClip, MaterialControlMixerBehaviour> {
  DESCRIBE(MaterialControlTrack, host::TrackAsset)

 public:
  const Type* BindingType() const override { return &TypeOf<host::Renderer>(); }
};

class SkyBoxMaterialControlBehaviour : public PropertyCurveBehaviour {};
class SkyBoxMaterialControlClip : public CustomClip<SkyBoxMaterialControlBehaviour, host::kBlending> {
  DESCRIBE(SkyBoxMaterialControlClip, host::PlayableAsset)
};

// Changes the sky's own material, for good.
class SkyBoxMateriaControlMixerBehaviour : public CurveMixer<SkyBoxMaterialControlBehaviour> {
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override {
    if (m_Material && IsCutShort()) WriteTo(*m_Material, nullptr);
  }
  Ref<host::Material> m_Material;
};

class SkyBoxMateriaControlTrack : public CustomTrack<SkyBoxMaterialControlClip, SkyBoxMateriaControlMixerBehaviour> {
  DESCRIBE(SkyBoxMateriaControlTrack, host::TrackAsset)
};

class PostEffectControlBehaviour : public CurveBehaviour {};

// By itself it does nothing.
class PostEffectControlClip : public CustomClip<PostEffectControlBehaviour, host::kBlending> {
  DESCRIBE(PostEffectControlClip, host::PlayableAsset)

 public:
  virtual void ChangeValue(float /*value*/) {}
};

// Black closes in on the picture.
class PostEffectControl_BlankScreenClip : public PostEffectControlClip {
  DESCRIBE(PostEffectControl_BlankScreenClip, PostEffectControlClip)
};

// Where several timelines play, the picture is clear only while none of them closes it.
class PostEffectControlMixerBehaviour : public CurveMixer<PostEffectControlBehaviour> {
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override { Show(std::nullopt); }
  void Show(std::optional<float> value);

  static inline int closing_ = 0;
  bool closes_ = false;
};

class PostEffectControlTrack : public CustomTrack<PostEffectControlClip, PostEffectControlMixerBehaviour> {
  DESCRIBE(PostEffectControlTrack, host::TrackAsset)
};

}  // namespace TimelineExt
