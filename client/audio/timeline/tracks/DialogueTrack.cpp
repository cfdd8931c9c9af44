/*
 * Shows a story screen when the playhead is inside a clip and, when the clip is left, either holds
 * the timeline with the screen still up or hides it. OnPlayableCreate settles the director and the
 * id that later calls read. ProcessFrame shows through Show and marks the entry with ClipPlayed,
 * so that following frames do not show again. It also leaves a request in pauseScheduled, which
 * OnBehaviourPause uses up when the clip ends. The manager shared by all clips records which
 * timeline waits for an answer.
 */
#include "audio/timeline/tracks/DialogueTrack.h"

#include "audio/timeline/TimelineDialogueMgr.h"
#include "engine/core/D.h"
#include "facade/Story.h"
#include "host/objects/GameObject.h"

using SlgGame::Facade::Story;

namespace TimelineExt {

REGISTER(DialogueClip);
REGISTER(DialogueTrack);

namespace {

using enum eDialogueShowType;

bool IsSpoken(eDialogueShowType type) { return type == Dialogue || type == BlackScreenDialogue; }
bool IsSwitch(eDialogueShowType type) { return TimelineDialogueMgr::SwitchOf(type) != nullptr; }

}  // namespace

void DialogueBehaviour::Fields(FieldList& f) {
  f("DialogueShowType", DialogueShowType);
  f("DialogueId", DialogueId);
  f("RaceDialogue", RaceDialogue);
  f("RaceDialogueIdList", RaceDialogueIdList);
  f("LangClickBtn", LangClickBtn);
  f("DialogueEndAction", DialogueEndAction);
  f("TargetTime", TargetTime);
  f("AddSpeedValue", AddSpeedValue);
  f("PlayBackInterval", PlayBackInterval);
  f("PlayBackSpeed", PlayBackSpeed);
  f("HasToPause", HasToPause);
  f("IntValue1", IntValue1);
  f("IntValue2", IntValue2);
  f("BoolValue1", BoolValue1);
}

// Races count from 1, so with the list {11, 12} race 2 gives 12, while race 3 logs an error and
// gives nothing. Race 0, which also stands for no handler, fails in the same way.
std::optional<int32_t> DialogueBehaviour::IdForRace(const char* asker) const {
  int32_t race = Story::GetPlayerRace ? Story::GetPlayerRace() : 0;
  if (race >= 1 && size_t(race) <= RaceDialogueIdList.size()) return RaceDialogueIdList[size_t(race) - 1];
  VlkGame::D::Error("[DialogueBehaviour.{0}] race:{1} RaceDialogueIdList data invalid !", asker, race);
  return {};
}

void DialogueBehaviour::OnPlayableCreate() {
  director = dynamic_cast<PlayableDirector*>(Graph()->resolver.get());
  // Needs the director from the line before, as InPlayMode reads it below.
  _speedUpQTE = DialogueShowType == QTE && DialogueEndAction == eDialogueEndAction::SpeedUp;
  if (IsSpoken(DialogueShowType))
    _dialogueId = RaceDialogue && InPlayMode() ? IdForRace("OnPlayableCreate").value_or(_dialogueId) : DialogueId;
}

void DialogueBehaviour::ProcessFrame(const FrameData& frame, host::Object*) {
  if (frame.weight <= 0) return;
  if (ClipPlayed) {
    if (_speedUpQTE) TimelineDialogueMgr::Instance().CheckQTESpeedUp(Time() - frame.deltaTime, PlayBackInterval, PlayBackSpeed);
    return;
  }
  if (InPlayMode()) {
    // Held back here, the clip keeps ClipPlayed false and asks again in the next frame. Holds
    // comes before Show, because Show already changes what counts as shown last.
    if ((!IsSwitch(DialogueShowType) && TimelineDialogueMgr::Instance().Holds(director)) || !Show()) return;
    // Read only after Show, which may have cleared it.
    if (HasToPause) pauseScheduled = true;
  }
  ClipPlayed = true;
}

// False where it is to be tried again in the next frame.
bool DialogueBehaviour::Show() {
  auto& manager = TimelineDialogueMgr::Instance();
  // With id 7, the first entry stores 7 and shows it. The second finds 7, stores -1 and shows
  // nothing, so the third shows it again. Other types set _processed once and keep it.
  bool shownBefore = IsSpoken(DialogueShowType) ? templeDialogueid == _dialogueId : std::exchange(_processed, true);
  if (IsSpoken(DialogueShowType)) templeDialogueid = shownBefore ? -1 : _dialogueId;
  // Where nothing is shown, or only a switch is thrown, no answer would come to end a pause.
  if (shownBefore || IsSwitch(DialogueShowType)) HasToPause = false;
  if (shownBefore) return true;
  if (!IsSwitch(DialogueShowType)) manager.RecordTimeline(director, this);
  switch (DialogueShowType) {
    case Dialogue: manager.ShowDialogue(_dialogueId, BoolValue1); break;
    case BlackScreenDialogue: manager.ShowBlackScreenDialogue(_dialogueId); break;
    case QTE: manager.ShowQTE(_speedUpQTE, 0, QTETargetTransform); break;
    case DragonEgg: manager.ShowDragonEgg(); break;
    case MarchGuide: return !RaceDialogue || IdForRace("MarchGuide");
    case ReceiveReward: manager.ShowReceiveReward(); break;
    default: manager.ShowHideUIControl(DialogueShowType, true);
  }
  return true;
}

void DialogueBehaviour::OnBehaviourPause(const FrameData& frame) {
  if (!InPlayMode() || !frame.playback) return;
  if (ClipPlayed && _speedUpQTE) {
    host::Playable* root = director ? director->Root() : nullptr;
    if (!root) return;
    // Returns before ClipPlayed is cleared, so the event counts as still running: it is neither
    // hidden nor shown anew.
    if (Time() > 0 && root->Time() < ClipStart) return root->Time(ClipStart);  // it has fallen back out of its start
  }
  auto& manager = TimelineDialogueMgr::Instance();
  const bool played = std::exchange(ClipPlayed, false);
  if (played && IsSwitch(DialogueShowType)) return manager.ShowHideUIControl(DialogueShowType, false);
  const bool pauses = std::exchange(pauseScheduled, false);
  // A held timeline keeps its screen up for the player to answer.
  if (pauses) manager.PauseTimeline(director);
  else manager.HideDialogue(false);
}

// Nobody is left who would hide what it has shown.
void DialogueBehaviour::OnGraphStop() {
  auto& manager = TimelineDialogueMgr::Instance();
  if (manager.IsAsked(*this)) Story::HideDialogue();
}

host::Playable* DialogueClip::CreatePlayable(host::PlayableGraph& graph, PlayableDirector& director) {
  auto* behaviour = graph.Create<DialogueBehaviour>(Template);
  if (host::GameObject* target = director.GetReferenceValue(QTETargetTransform))
    behaviour->QTETargetTransform = target->transform();
  return behaviour;
}

}  // namespace TimelineExt
