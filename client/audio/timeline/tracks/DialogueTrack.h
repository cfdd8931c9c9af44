#pragma once
// Shows the story's screens at their moments, and can hold the timeline until the player has answered.
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/objects/Transform.h"

namespace TimelineExt {

enum class eDialogueShowType : int32_t {
  Dialogue,
  QTE,
  HeadUIControl,
  CitySwitchControl,
  VictorControl,
  BlackMaskControl,
  BlackScreenDialogue,
  DragonEgg,
  MarchGuide,
  ReceiveReward
};

// What the player's answer does. Flags.
enum class eDialogueEndAction : int32_t { Resume = 1, JumpToTime = 2, SpeedUp = 4 };

// Acts by itself, without a mixer. Entered again, a dialogue shows every other time and everything else never.
class DialogueBehaviour : public host::Playable {
 public:
  double ClipStart = 0;
  eDialogueShowType DialogueShowType = eDialogueShowType::Dialogue;
  int32_t DialogueId = 0;
  bool RaceDialogue = false;
  std::vector<int32_t> RaceDialogueIdList;  // from race 1 on
  std::string LangClickBtn;
  eDialogueEndAction DialogueEndAction{};
  float TargetTime = 0;
  // Each tap adds to the timeline's speed; so many seconds after the last it falls back.
  float AddSpeedValue = 0, PlayBackInterval = 0;
  double PlayBackSpeed = 0;
  bool HasToPause = false;  // at the clip's end
  Ref<host::Transform> QTETargetTransform;
  int32_t IntValue1 = 0, IntValue2 = 0;
  bool BoolValue1 = false;  // a dialogue is shown before black
  bool ClipPlayed = false;  // since it was last left

  bool EndsWith(eDialogueEndAction action) const { return (int32_t(DialogueEndAction) & int32_t(action)) != 0; }
  void Fields(FieldList& f);

 private:
  void OnPlayableCreate() override;
  void ProcessFrame(const FrameData& frame, host::Object*) override;
  void OnBehaviourPause(const FrameData& frame) override;
  void OnGraphStop() override;
  bool InPlayMode() const { return !director || !director->preview; }
  std::optional<int32_t> IdForRace(const char* asker) const;
  bool Show();

  Ref<PlayableDirector> director;
  int32_t _dialogueId = 0, templeDialogueid = -1;  // to show; shown last
  bool pauseScheduled = false, _speedUpQTE = false, _processed = false;
};

class DialogueClip : public CustomClip<DialogueBehaviour, host::kNoCaps> {
  DESCRIBE(DialogueClip, host::PlayableAsset)

 public:
  std::string QTETargetTransform;  // one of the director's references

  host::Playable* CreatePlayable(host::PlayableGraph& graph, PlayableDirector& director) override;
  bool Acts() const override { return true; }
  void Fields(FieldList& f) override {
    CustomClip::Fields(f);
    f("QTETargetTransform", QTETargetTransform);
  }
};

class DialogueTrack : public CustomTrack<DialogueClip, TrackMixer<DialogueBehaviour>> {
  DESCRIBE(DialogueTrack, host::TrackAsset)
  void Prepare(TimelineClip& clip, DialogueClip& asset, TrackMixer<DialogueBehaviour>&) override {
    asset.Template.ClipStart = clip.start;
  }
};

}  // namespace TimelineExt
