#pragma once
#include "audio/timeline/tracks/DialogueTrack.h"

namespace TimelineExt {

// Between dialogue clips and the story's screens (Facade::Story). It knows one clip at a time: the player's answer is for that.
class TimelineDialogueMgr {
 public:
  static TimelineDialogueMgr& Instance();
  // The slot that shows and hides; none for types that aren't switches.
  static const Action<bool>* SwitchOf(eDialogueShowType showType);

  void RecordTimeline(PlayableDirector* director, DialogueBehaviour* behaviour);
  // Another clip of this timeline holds it until the player has answered.
  bool Holds(const PlayableDirector* director) const {
    return _activeDialogueBehaviour && _activeDirector.get() == director && Root() && Root()->Speed() == 0;
  }
  bool IsAsked(const DialogueBehaviour& behaviour) const { return _activeDialogueBehaviour.get() == &behaviour; }
  void ShowDialogue(int32_t id, bool showBlack);
  void ShowBlackScreenDialogue(int32_t id);
  void ShowQTE(bool speedUp, float checkTime, host::Transform* targetTransform);
  void ShowHideUIControl(eDialogueShowType showType, bool show);
  void ShowDragonEgg();
  void ShowMarchGuide(PlayableDirector* /*director*/, int32_t /*targetEntityEditorId*/, int32_t /*heroId*/) {}
  void ShowReceiveReward();
  void PauseTimeline(PlayableDirector* director);  // the recorded one, whichever is named
  void HideDialogue(bool speedUpQTE);

  // Without taps the timeline falls back, as far as the clip's start.
  void CheckQTESpeedUp(double localTime, float playBackInterval, double playBackSpeed);
  void SpeedUp();

  // The player's answers.
  void OnDialogueEnd();
  void OnQTEBtnClick();
  void OnResumeTimeline();

 private:
  TimelineDialogueMgr();
  host::Playable* Root() const { return _activeDirector ? _activeDirector->Root() : nullptr; }
  DialogueBehaviour* Answered(const char* asker) const;
  void Resume(const DialogueBehaviour& clip);
  void Jump(const DialogueBehaviour& clip);
  void ClearRecords() { RecordTimeline(nullptr, nullptr); }

  Ref<PlayableDirector> _activeDirector;
  Ref<DialogueBehaviour> _activeDialogueBehaviour;
  std::optional<eDialogueShowType> shown_;  // its type, which is still asked for when its graph has gone
  double _qteClickTime = 0;
};

}  // namespace TimelineExt
