#pragma once
// The events of a skill's timeline.
#include "audio/timeline/TimelineEventMgr.h"
#include "audio/timeline/tracks/CustomTrack.h"
#include "scene/battle/EquipAttachComponent.h"

namespace TimelineExt {

class BattleEventBehaviour : public EdgeBehaviour {
 public:
  EBattleEvent EventKey = EBattleEvent::None;
  int32_t IntParam = 0;
  std::string StringParam;

  void Fields(FieldList& f) {
    f("EventKey", EventKey);
    f("IntParam", IntParam);
    f("StringParam", StringParam);
    EdgeBehaviour::Fields(f);
  }
};

class BattleEventClip : public CustomClip<BattleEventBehaviour, host::kAllCaps> {
  DESCRIBE(BattleEventClip, host::PlayableAsset)
};

// Shows an author the blur. In the game it does nothing.
class BattleEventMixerBehaviour : public TrackMixer<BattleEventBehaviour> {
  void ProcessFrame(const FrameData&, host::Object*) override;
};

class BattleEventTrack : public CustomTrack<BattleEventClip, BattleEventMixerBehaviour> {
  DESCRIBE(BattleEventTrack, host::TrackAsset)
  void Prepare(TimelineClip& clip, BattleEventClip& asset, BattleEventMixerBehaviour&) override;
};

enum class EEquipEventType : int32_t { ChangeBind, RevertToDefault, Visable, Invisable };

class EquipEventBehaviour : public EdgeBehaviour {
 public:
  Velkin::Entities::EquipAttachComponent::EquipSolt EquipSolt{};
  EEquipEventType OperType = EEquipEventType::ChangeBind;
  Ref<Velkin::Scenes::IEntity> Owner;  // a BattleTimeline sets it
  std::string Param;                   // the bind point

  void Fields(FieldList& f) {
    f("EquipSolt", EquipSolt);
    f("OperType", OperType);
    f("Param", Param);
    EdgeBehaviour::Fields(f);
  }
};

class EquipEventClip : public CustomClip<EquipEventBehaviour, host::kAllCaps> {
  DESCRIBE(EquipEventClip, host::PlayableAsset)

 public:
  using EEquipEventType = TimelineExt::EEquipEventType;
};

// Moves a unit's equipment between its bind points. Each clip acts once a play. Where that is cut short, what later clips would have
// put back goes back then.
class EquipEventMixerBehaviour : public TrackMixer<EquipEventBehaviour> {
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnGraphStop() override;
};

class EquipEventTrack : public CustomTrack<EquipEventClip, EquipEventMixerBehaviour> {
  DESCRIBE(EquipEventTrack, host::TrackAsset)
  std::optional<double> FirstSightDuration(PlayableDirector&) override { return 1; }
  void Prepare(TimelineClip& clip, EquipEventClip&, EquipEventMixerBehaviour&) override { clip.displayName = "EquipEventClip"; }
};

}  // namespace TimelineExt
