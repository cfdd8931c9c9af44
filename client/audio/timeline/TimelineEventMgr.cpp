/*
 * Holds the storage behind the timeline hooks: two static delegates, one shared battle parameter,
 * and the event and condition tables, built on first use.
 */
#include "audio/timeline/TimelineEventMgr.h"

#include "engine/core/AtRestart.h"

namespace TimelineExt {

Action<ETimelineEventType, const std::string&> Facade::TimelineEvent;
Action<EBattleEvent, TimeLineFacade::BattleEventParam&> TimeLineFacade::OnTriggerBattleEvent;

TimeLineFacade::BattleEventParam& TimeLineFacade::Param() {
  static BattleEventParam param;
  return param;
}

EventRegistry& TimelineEventMgr::Events() {
  // Allocated once and not deleted here, so it stays usable during static destruction.
  static auto* events = new EventRegistry;
  return *events;
}

std::map<TimelineCondition, bool>& TimelineConditionMgr::Conditions() {
  static std::map<TimelineCondition, bool> conditions;
  return conditions;
}
static const VlkGame::AtRestart renew(&TimelineConditionMgr::ClearCondition);

}  // namespace TimelineExt
