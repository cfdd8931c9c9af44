#pragma once
#include <cstdint>
#include <string>

#include "host/base/Action.h"

namespace host {
class PlayableDirector;
class Transform;
}  // namespace host

namespace SlgGame::Facade {

// What timelines show of the story, and what its screens answer.
struct Story {
  static Action<int32_t, bool> ShowDialogue;  // whether behind black
  static Action<int32_t> ShowBlackScreenDialogue;
  static Action<host::Transform*> ShowQTE;  // something to tap quickly
  static Action<> HideDialogue, OnDialogueEnd, OnQTEBtnClick, OnResumeTimeline;

  // Shown or not.
  static Action<bool> HeadUIControl, CitySwitchControl, VictorControl, BlackMaskControl;
  static Action<> ShowDragonEgg, ShowReceiveReward;
  static Action<const std::string&> ShowTips;
  static Action<> HideTips;
  static Action<host::Transform*> ShowGuideHand;
  static Action<> HideGuideHand;
  static Action<host::PlayableDirector*, int32_t, int32_t> ShowMarchGuide;  // entity, hero
  static Action<bool> OnHomeWallBuildingVisible, OnHomeDragonGrassBurn;

  // For those who watch how far players get.
  static Action<host::PlayableDirector*, bool> OnTutorialVideoRecordDot;  // it goes on, or pauses
  static Action<> OnTutorialTroopsOpsRecordDot, OnTutorialTroopsClickRecordDot;

  static Func<int32_t> GetPlayerRace;  // from 1 on
  static Func<std::string, int32_t> GetHeroHeadFrameIcon;
};

}  // namespace SlgGame::Facade
