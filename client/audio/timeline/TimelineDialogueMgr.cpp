/*
 * Passes what a dialogue clip wants shown on to the Story events and applies the player's answer
 * to the timeline. RecordTimeline has to come first, since the answers, the pause and the speed
 * changes all work on the recorded director and clip. Answers arrive through the three Story
 * events hooked up in the constructor; they resume, jump or speed up as the clip says and then
 * forget the record, except for a tap that speeds up.
 */
#include "audio/timeline/TimelineDialogueMgr.h"

#include <algorithm>

#include "audio/timeline/TimelineEntityControlMgr.h"
#include "engine/core/D.h"
#include "facade/Story.h"
#include "host/base/Clock.h"

using host::Clock;
using SlgGame::Facade::Story;

namespace TimelineExt {

using enum eDialogueShowType;
using EndAction = eDialogueEndAction;

TimelineDialogueMgr& TimelineDialogueMgr::Instance() {
  static auto* instance = new TimelineDialogueMgr;
  return *instance;
}

TimelineDialogueMgr::TimelineDialogueMgr() {
  Story::OnDialogueEnd += {this, &TimelineDialogueMgr::OnDialogueEnd};
  Story::OnQTEBtnClick += {this, &TimelineDialogueMgr::OnQTEBtnClick};
  Story::OnResumeTimeline += {this, &TimelineDialogueMgr::OnResumeTimeline};
}

const Action<bool>* TimelineDialogueMgr::SwitchOf(eDialogueShowType showType) {
  switch (showType) {
    case HeadUIControl: return &Story::HeadUIControl;
    case CitySwitchControl: return &Story::CitySwitchControl;
    case VictorControl: return &Story::VictorControl;
    case BlackMaskControl: return &Story::BlackMaskControl;
    default: return nullptr;
  }
}

void TimelineDialogueMgr::RecordTimeline(PlayableDirector* director, DialogueBehaviour* behaviour) {
  _activeDirector = director;
  _activeDialogueBehaviour = behaviour;
  // Copied, so that the type is still known when the clip itself has gone.
  shown_ = behaviour ? std::optional(behaviour->DialogueShowType) : std::nullopt;
}

void TimelineDialogueMgr::ShowDialogue(int32_t id, bool showBlack) { Story::ShowDialogue(id, showBlack); }
void TimelineDialogueMgr::ShowBlackScreenDialogue(int32_t id) { Story::ShowBlackScreenDialogue(id); }
void TimelineDialogueMgr::ShowDragonEgg() { Story::ShowDragonEgg(); }
void TimelineDialogueMgr::ShowReceiveReward() { Story::ShowReceiveReward(); }

void TimelineDialogueMgr::ShowQTE(bool speedUp, float, host::Transform* targetTransform) {
  Story::ShowQTE(targetTransform);
  if (!speedUp) return;
  // Counts as a first tap: CheckQTESpeedUp leaves the speed alone until the clip's interval has
  // passed from here.
  _qteClickTime = Clock::RealTime();
  PauseTimeline(_activeDirector);
}

void TimelineDialogueMgr::ShowHideUIControl(eDialogueShowType showType, bool show) {
  if (const Action<bool>* slot = SwitchOf(showType)) (*slot)(show);
}

void TimelineDialogueMgr::PauseTimeline(PlayableDirector*) { TimelineEntityControlMgr::Inst().PauseTimeline(_activeDirector); }

void TimelineDialogueMgr::HideDialogue(bool speedUpQTE) {
  Story::HideDialogue();
  // Has to come before ClearRecords, after which Root() finds no director.
  if (speedUpQTE && Root()) Root()->Speed(1);
  ClearRecords();
}

void TimelineDialogueMgr::CheckQTESpeedUp(double localTime, float playBackInterval, double) {
  const DialogueBehaviour* clip = _activeDialogueBehaviour;
  if (!clip || !clip->ClipPlayed || !Root() || Clock::RealTime() - _qteClickTime <= playBackInterval) return;
  // At the clip's start the speed becomes 0, which keeps the timeline from leaving the clip
  // backwards.
  Root()->Speed(localTime <= 0 ? 0 : clip->PlayBackSpeed);
}

// Each tap adds to the speed within 0 and 1. With an added 0.3, a speed of 0.9 becomes 1 and one
// of -0.5 becomes 0.
void TimelineDialogueMgr::SpeedUp() {
  if (Root() && _activeDialogueBehaviour)
    Root()->Speed(std::clamp(Root()->Speed() + _activeDialogueBehaviour->AddSpeedValue, 0.0, 1.0));
}

// None where the answer has nothing to act on; an error where that is because the timeline has stopped meanwhile.
DialogueBehaviour* TimelineDialogueMgr::Answered(const char* asker) const {
  if (!_activeDirector || !shown_) return nullptr;
  if (Root()) return _activeDialogueBehaviour;
  VlkGame::D::Error("{0} director:{1} playableGraph is invalid !", asker, _activeDirector->Name());
  return nullptr;
}

void TimelineDialogueMgr::Resume(const DialogueBehaviour& clip) {
  if (clip.EndsWith(EndAction::Resume)) TimelineEntityControlMgr::Inst().ResumeTimeline(_activeDirector);
}

void TimelineDialogueMgr::Jump(const DialogueBehaviour& clip) {
  if (clip.EndsWith(EndAction::JumpToTime) && Root()) Root()->Time(clip.TargetTime);
}

void TimelineDialogueMgr::OnDialogueEnd() {
  const DialogueBehaviour* clip = Answered("[TimelineDialogueMgr.OnDialogueEnd]");
  if (clip && (shown_ == Dialogue || shown_ == BlackScreenDialogue || shown_ == DragonEgg)) {
    Resume(*clip);
    Jump(*clip);
  }
  // Also after an answer that didn't fit the shown type, so a late one can't act on this clip
  // again.
  ClearRecords();
}

void TimelineDialogueMgr::OnQTEBtnClick() {
  const DialogueBehaviour* clip = Answered("[TimelineDialogueMgr.OnQTEBtnClick]");
  if (clip && shown_ == QTE) {
    if (clip->EndsWith(EndAction::Resume)) {
      Resume(*clip);
      // The event is raised directly, because this class's own HideDialogue would clear the
      // records that the steps below still read.
      Story::HideDialogue();
    }
    if (clip->EndsWith(EndAction::JumpToTime)) {
      Jump(*clip);
      Story::HideDialogue();
    }
    if (clip->EndsWith(EndAction::SpeedUp)) {
      _qteClickTime = Clock::RealTime();
      // Keeps the records, as the next tap is meant for the same clip.
      return SpeedUp();
    }
  }
  ClearRecords();
}

void TimelineDialogueMgr::OnResumeTimeline() {
  // An egg's clip decides by its own end actions. Anything else, also an egg without such an
  // action or whose graph has gone, gets a plain resume, which does nothing without a graph.
  const DialogueBehaviour* egg = shown_ == DragonEgg ? Answered("[TimelineDialogueMgr.OnDialogueEnd] OnResumeTimeline") : nullptr;
  if (egg && (egg->EndsWith(EndAction::Resume) || egg->EndsWith(EndAction::JumpToTime))) {
    Resume(*egg);
    Jump(*egg);
  } else {
    TimelineEntityControlMgr::Inst().ResumeTimeline(_activeDirector);
  }
  ClearRecords();
}

}  // namespace TimelineExt
