/*
 * Defines the slots between timelines and story screens. Requests to show or hide something go one
 * way, news of taps and ended dialogues comes back, and two Funcs fetch facts about the player and
 * his heroes.
 */
#include "facade/Story.h"

namespace SlgGame::Facade {

Action<int32_t, bool> Story::ShowDialogue;
Action<int32_t> Story::ShowBlackScreenDialogue;
Action<host::Transform*> Story::ShowQTE;
Action<> Story::HideDialogue, Story::OnDialogueEnd, Story::OnQTEBtnClick, Story::OnResumeTimeline;
Action<bool> Story::HeadUIControl, Story::CitySwitchControl, Story::VictorControl, Story::BlackMaskControl;
Action<> Story::ShowDragonEgg, Story::ShowReceiveReward;
Action<const std::string&> Story::ShowTips;
Action<> Story::HideTips;
Action<host::Transform*> Story::ShowGuideHand;
Action<> Story::HideGuideHand;
Action<host::PlayableDirector*, int32_t, int32_t> Story::ShowMarchGuide;
Action<bool> Story::OnHomeWallBuildingVisible, Story::OnHomeDragonGrassBurn;
Action<host::PlayableDirector*, bool> Story::OnTutorialVideoRecordDot;
Action<> Story::OnTutorialTroopsOpsRecordDot, Story::OnTutorialTroopsClickRecordDot;
Func<int32_t> Story::GetPlayerRace;
// Returns the string by value, so the caller holds its own copy.
Func<std::string, int32_t> Story::GetHeroHeadFrameIcon;

}  // namespace SlgGame::Facade
