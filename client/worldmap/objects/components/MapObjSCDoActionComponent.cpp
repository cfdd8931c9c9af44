/*
 * Turns an action message from the server into a value and a bit in _dirty. The action's type
 * picks the field: a talk goes through ActionTalkingData, while the other handled types store
 * their first parameter as an id.
 */
#include "worldmap/objects/components/MapObjSCDoActionComponent.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "messages/game/map_sync.h"

using VlkGame::D;

namespace SlgGame {

bool ActionTalkingData::LoadData(std::span<const std::string_view> paramList) {
  auto refuse = [](const char* why, std::string_view value = "") {
    D::Error(std::string("MapObjSCDoActionComponent::LoadData ") + why, value);
    return false;
  };
  if (!paramList.data()) return refuse("OnTalking paramList == null");
  if (paramList.size() < 2) return refuse("OnTalking paramList.Count error");
  if (paramList[0].empty()) return refuse("{0} 为空");
  auto seconds = host::ParseNumber<float>(paramList[1]);
  if (!seconds) return refuse("{0} 无法转为float", paramList[1]);
  // Written after all checks have passed, so a refused list leaves the former text and end time.
  // Three seconds received at real time 100 end at about 103.
  LangKey = paramList[0];
  EndTime = host::Clock::Coarse(host::Clock::RealTime() + *seconds);
  return true;
}

void MapObjSCDoActionComponent::LoadData(const Message::SCDoAction& action) {
  auto params = action.ParamsList();
  auto take = [&](std::string& id, const char* name, uint64_t bit) {
    // No parameters leave the id and its bit alone; an empty first one overwrites the id but
    // raises no bit.
    if (params.empty()) return;
    id = params[0];
    if (id.empty()) D::Error("{0} IsNullOrEmpty", name);
    else _dirty |= bit;
  };
  using enum Message::ActionLogicType;
  switch (action.Type()) {
    case ALT_TALK:
      // Lowered first, so that a refused talk doesn't leave an earlier one's bit pending.
      _dirty &= ~SCDoActionBitFlag::Talk;
      if (TalkingData.LoadData({params.begin(), params.size()})) _dirty |= SCDoActionBitFlag::Talk;
      return;
    case ALT_SKILL: return take(SkillId, "SkillId", SCDoActionBitFlag::Skill);
    case ALT_BUBBLE: return take(EmojiId, "EmojiId", SCDoActionBitFlag::Emoji);
    case ALT_TIMELINE: return take(StoryId, "StoryId", SCDoActionBitFlag::Story);
  }
  D::Error("MapObjSCDoActionComponent::LoadData 未处理的行为类型：{0}", int32_t(action.Type()));
}

}  // namespace SlgGame
