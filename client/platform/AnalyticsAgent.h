#pragma once
// The publisher's own analytics, for the hot-update half. Main thread only; without the SDK's activity nothing happens, and
// what is asked for is empty.
#include <string>

#include "util/codecs/JsonTable.h"

namespace Assets::BrevonSDK {

class AnalyticsAgent {
 public:
  using Text = const std::string&;

  // The SDK's activity as text; kept once it is there.
  static const std::string& Activity();
  static std::string _activity;

  static std::string EventGetDistinctId();
  static std::string EventGetDeviceId();
  static void EventTrack(Text eventName, Text json);
  static void EventTrack(Text eventName, const Utils::JsonTable& values) { EventTrack(eventName, Utils::ToJson(values)); }
  static void EventIdentify(Text id);
  static void EventLogin(Text text);
  static void EventLogout();
  static void EventStart(Text eventName);
  static void EventEnd(Text eventName, Text json);
  static void EventEnd(Text eventName, const Utils::JsonTable& values) { EventEnd(eventName, Utils::ToJson(values)); }

  static void EventUserSet(Text json);
  static void EventUserSetOnce(Text json);
  static void EventUserAdd(Text json);
  static void EventUserDelete();
  static void EventUserAppend(Text json);
  static void EventUserUniqAppend(Text json);
  static void EventUserUnset(Text json);
};

}  // namespace Assets::BrevonSDK
