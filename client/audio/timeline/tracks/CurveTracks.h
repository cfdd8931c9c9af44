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

struct TakenValue {
  host::PropertyId id;
  float before, after;
};

template <class Behaviour>
class CurveMixer : public TrackMixer<Behaviour> {
 protected:
  float ValueInside(int clip) const {
    const TimelineClip& span = this->m_Clips[size_t(clip)];
    return this->BehaviourOf(clip).animationCurve.Evaluate(float(this->Now() - span.start) / float(span.duration));
  }
  bool IsCutShort() const { return this->m_Director && this->m_Director->Time() < this->m_Director->Duration(); }
  // What the clips give their properties in this frame. False where none gives any.
  bool WriteTo(host::PropertyBlock& values, const FrameData& frame) {
    bool written = false;
    this->ForClips([&](int i, Behaviour& clip) {
      const bool inside = this->IsInside(i);
      if (!inside && clip.ignoreTimeOut && !HasJustEnded(i, frame)) return;
      values.SetFloat(clip.Id(), inside ? ValueInside(i) : ValueAfter(clip));
      written = true;
    });
    return written;
  }
  // Cut short, the timeline leaves what its end would. Returns what that took from clips which hadn't begun: played again, the
  // timeline starts from there. `below` has the values that count where `values` has none.
  std::vector<TakenValue> Finish(host::PropertyBlock& values, const host::PropertyBlock* below = nullptr) {
    std::vector<TakenValue> taken;
    this->ForClips([&](int i, Behaviour& clip) {
      const TimelineClip& span = this->m_Clips[size_t(i)];
      if (this->Now() >= span.End()) return;
      const host::PropertyId id = clip.Id();
      const float before = (below && !values.HasProperty(id) ? *below : values).GetFloat(id), after = ValueAfter(clip);
      if (this->Now() <= span.start) taken.push_back({id, before, after});
      values.SetFloat(id, after);
    });
    return taken;
  }

 private:
  static float ValueAfter(const Behaviour& clip) { return clip.animationCurve.Evaluate(clip.ignoreTimeOut); }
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
  void ProcessFrame(const FrameData& frame, host::Object* target) override;
  void OnTargetLost(host::Object&) override { renderer = nullptr; }
  void OnGraphStop() override;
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
  void ProcessFrame(const FrameData& frame, host::Object*) override;
  void OnGraphStop() override;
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
