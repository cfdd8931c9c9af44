/*
 * Routes named timeline callbacks, typed timeline events, battle events and wait conditions
 * through static state, so callers need no instance. The keyed event calls forward to one shared
 * registry, while InovkeTimelineEvent goes straight to the delegate in Facade. Conditions live in
 * a separate map that TimelineConditionMgr keeps private.
 */
#pragma once
// How timelines and the game's code hear of each other.
#include "facade/CardBattle.h"
#include "ui/widgets/timeline/TimelineEventTriggerListener.h"

namespace TimelineExt {

enum class ETimelineEventType : int32_t {
  Interaction,
  TransitionsEffect,
  BuildingLight_Close,
  BuildingLight_Open,
  TimeLinePlayEnd,
  UISignal
};
enum class TimelineCondition : int32_t { Always, Never, CurrentEventEnd };

struct Facade {
  static Action<ETimelineEventType, const std::string&> TimelineEvent;
};

// For the hot-update half alone.
class TimeLineFacade {
 public:
  class BattleEventParam {
   public:
    // These flags, not the values, say what a parameter carries, since 0 and an empty string can
    // both be real contents.
    bool haveIntParam = false, haveStringParam = false;

    int32_t IntParam() const { return intParam_; }
    void IntParam(int32_t value) {
      intParam_ = value;
      haveIntParam = true;
    }
    const std::string& StringParam() const { return stringParam_; }
    void StringParam(std::string value) {
      stringParam_ = std::move(value);
      haveStringParam = true;
    }
    // Only the flags drop; the getters go on returning the old values, so read a flag before its
    // value. After IntParam(5) and Clear(), IntParam() still gives 5 while haveIntParam is false.
    void Clear() { haveIntParam = haveStringParam = false; }
    // It then has only this one.
    void RevertSet(int32_t value) {
      Clear();
      IntParam(value);
    }
    void RevertSet(std::string value) {
      Clear();
      StringParam(std::move(value));
    }

   private:
    int32_t intParam_ = 0;
    std::string stringParam_;
  };

  static BattleEventParam& Param();
  static Action<EBattleEvent, BattleEventParam&> OnTriggerBattleEvent;
};

// The events of all timelines. They outlast scenes.
class TimelineEventMgr {
 public:
  static void AddEvent(std::string_view key, Action<> action) { Events().AddEvent(key, std::move(action)); }
  static Action<> GetEvent(std::string_view key) { return Events().GetEvent(key); }
  static bool RemoveEvent(std::string_view key) { return Events().RemoveEvent(key); }
  static bool InovkeEvent(std::string_view key, bool isRemove) { return Events().InovkeEvent(key, isRemove); }
  static void InovkeTimelineEvent(ETimelineEventType type, const std::string& key) { Facade::TimelineEvent(type, key); }
  static void Clear() { Events().Clear(); }

 private:
  static EventRegistry& Events();
};

// What time-machine clips wait for. One that was never set isn't met.
class TimelineConditionMgr {
 public:
  static void SetCondition(TimelineCondition condition, bool isMet) { Conditions()[condition] = isMet; }
  // operator[] adds a missing condition as false, so even a query can change the map.
  static bool IsMetCondition(TimelineCondition condition, int32_t /*conditionParam*/) { return Conditions()[condition]; }
  static void ClearCondition() { Conditions().clear(); }

 private:
  static std::map<TimelineCondition, bool>& Conditions();
};

}  // namespace TimelineExt
