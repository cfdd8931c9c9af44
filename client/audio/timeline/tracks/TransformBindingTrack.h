#pragma once
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/objects/Transform.h"
#include "host/particles/ParticleSystem.h"
#include "scene/entities/IEntity.h"

namespace TimelineExt {

class TransformBehaviour : public FirstSightBehaviour {
 public:
  // Whose the bind point is: an object that the director's TimelineBindInfo names, or a model that is being cultivated.
  enum class ETransformBindType : int32_t { Default, MechaCultivate, GiantWeaponCultivate };

  ETransformBindType BindType = ETransformBindType::Default;
  std::string BindTransformPath, InTimeLineObjectName;
  Ref<Velkin::Scenes::IEntity> Owner;  // a BattleTimeline sets it

  void Fields(FieldList& f);
};

class TransformBindingClip : public CustomClip<TransformBehaviour, host::kAllCaps> {
  DESCRIBE(TransformBindingClip, host::PlayableAsset)
};

// Shows the bound effect while any clip is active, on a bind point. Its particles go by the timeline's time, also backwards.
class TransformBindingMixerBehaviour : public TrackMixer<TransformBehaviour> {
 public:
  std::vector<Ref<host::ParticleSystem>> particleSystems;

  // Also stops and clears it. A system that has a seed of its own keeps that.
  static void SetRandomSeed(host::ParticleSystem* particleSystem, uint32_t seed);
  void ExecuteBindRuntime(const TransformBehaviour& behaviour, int index);

 private:
  void ProcessFrame(const FrameData&, host::Object* target) override;
  void OnTargetLost(host::Object&) override {
    OnGraphStop();
    BindTransform = nullptr;
  }
  void OnGraphStop() override;
  void OnCopied(const host::Copies& copies) override;
  void Bind(host::Transform* transform);
  bool Follow(const TransformBehaviour& behaviour, int index, host::GameObject* owner);
  bool Follow(const TransformBehaviour& behaviour, int index, host::Transform* source);

  Ref<host::Transform> BindTransform, SourceTransform;
  int Index = -1;  // of the clip that found the source
  bool isPlayParticle = false;
};

class TransformBindingTrack : public CustomTrack<TransformBindingClip, TransformBindingMixerBehaviour> {
  DESCRIBE(TransformBindingTrack, host::TrackAsset)

 public:
  const Type* BindingType() const override { return &TypeOf<host::Transform>(); }

 private:
  std::optional<double> FirstSightDuration(PlayableDirector& director) override;
  void Prepare(TimelineClip& clip, TransformBindingClip&, TransformBindingMixerBehaviour& mixer) override;
  host::GameObject* BoundObject(const PlayableDirector& director) const;
};

}  // namespace TimelineExt
