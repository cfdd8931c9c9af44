/*
 * Acts on the edges of battle clips: a blur for preview, and equipment that moves between bind
 * points. Event clips switch the blur as they begin and end. Equipment clips act on entry, and
 * when the graph stops, OnGraphStop makes up for the reverts that weren't reached.
 */
#include "audio/timeline/tracks/BattleTracks.h"

#include <set>

#include "render/passes/CurstomPostFeature.h"
#include "render/passes/ScriptableRendererDataExternal.h"

using Velkin::Entities::EquipAttachComponent;

namespace TimelineExt {

REGISTER(BattleEventClip);
REGISTER(BattleEventTrack);
REGISTER(EquipEventClip);
REGISTER(EquipEventTrack);

namespace {

void Blur(bool on) {
  using Renderers = ScriptableRendererDataExternal;
  for (auto* feature :
       Renderers::GetScriptableRendererFeatures<RadialBurPost::CurstomPostFeature>(*Renderers::ScriptableRendererData()))
    feature->radiaBur.IsActive = on;
}

}  // namespace

void BattleEventMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  ForClips([&](int i, BattleEventBehaviour& clip) {
    bool changes = clip.Enters(IsActive(i)) || clip.Leaves(IsActive(i));
    // On an edge IsActive(i) is already the new state, so it serves as on or off.
    if (changes && clip.EventKey == EBattleEvent::ScreenEffect_Blur && m_Director->preview) Blur(IsActive(i));
  });
}

void BattleEventTrack::Prepare(TimelineClip& clip, BattleEventClip& asset, BattleEventMixerBehaviour&) {
  clip.displayName = asset.Template.EventKey == EBattleEvent::ScreenEffect_Blur ? "ScreenEffect_Blur" : "None";
}

void EquipEventMixerBehaviour::ProcessFrame(const FrameData&, host::Object*) {
  for (int i = 0; Alive() && i < InputCount(); ++i) {
    EquipEventBehaviour& clip = BehaviourOf(i);
    if (!clip.Enters(IsActive(i))) continue;
    if (!clip.Owner) return;
    // Visable and Invisable do nothing here.
    if (clip.OperType != EEquipEventType::ChangeBind && clip.OperType != EEquipEventType::RevertToDefault) continue;
    auto* equipment = clip.Owner->GetComponent<EquipAttachComponent>();
    if (!equipment) return;
    if (clip.OperType == EEquipEventType::ChangeBind) equipment->SetBinding(clip.EquipSolt, clip.Param);
    else equipment->PlayStandyAnimation(clip.EquipSolt);
  }
}

void EquipEventMixerBehaviour::OnGraphStop() {
  // Gathered in a pass of its own, since a revert may stand before its change in the track. Bound
  // at 1 with a revert at 5, a play stopped at 3 reverts now; stopped at 6 it has nothing left to
  // do.
  std::set<EquipAttachComponent::EquipSolt> moved;
  ForClips([&](int, EquipEventBehaviour& clip) {
    if (clip.isExecuted && clip.OperType == EEquipEventType::ChangeBind) moved.insert(clip.EquipSolt);
  });
  ForClips([&](int, EquipEventBehaviour& clip) {
    auto* equipment = Velkin::Entities::ComponentOf<EquipAttachComponent>(clip.Owner);
    if (equipment && !clip.isExecuted && clip.OperType == EEquipEventType::RevertToDefault && moved.contains(clip.EquipSolt))
      equipment->PlayStandyAnimation(clip.EquipSolt);
  });
}

}  // namespace TimelineExt
