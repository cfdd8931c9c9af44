/*
 * Forwards usage events to static methods of one Java class, as a method name plus its text
 * arguments. The public methods go through Call, which looks for the SDK's activity first and
 * gives an empty text while there is none, so callers need no check of their own. The activity is
 * the one piece of state kept between calls.
 */
#include "platform/AnalyticsAgent.h"

#include "host/base/Log.h"
#include "host/phone/Java.h"

namespace Assets::BrevonSDK {
namespace {

const std::string kEntry = "brevon.android.pay.Brevon_GameEntry";

std::string Call(const std::string& method, const host::JavaArgs& args = {}) {
  return AnalyticsAgent::Activity().empty() ? "" : host::Java::Call(kEntry, method, args);
}

// Complains about an empty name but hands it back unchanged, so the event still goes to Java. It
// returns the caller's own string, which must outlive the use of the result.
const std::string& Named(const std::string& eventName, std::string_view complaint) {
  if (eventName.empty()) host::Console::Write(host::LogType::Error, complaint);
  return eventName;
}

}  // namespace

std::string AnalyticsAgent::_activity;

const std::string& AnalyticsAgent::Activity() {
  // An empty answer is not kept, so the next call asks Java again; once the text is there, neither
  // the lookup nor the log line is repeated.
  if (_activity.empty()) {
    _activity = host::Java::Object(kEntry, "currentActivity");
    if (!_activity.empty()) host::Console::Write(host::LogType::Log, kEntry + ".currentActivity=" + _activity);
  }
  return _activity;
}

std::string AnalyticsAgent::EventGetDistinctId() { return Call("BrevonEventGetDistinctId"); }
std::string AnalyticsAgent::EventGetDeviceId() { return Call("BrevonEventGetDeviceId"); }
void AnalyticsAgent::EventTrack(Text eventName, Text json) {
  Call("BrevonEventTrack", {Named(eventName, "EventTrack keyValue eventName is null !"), json});
}
void AnalyticsAgent::EventIdentify(Text id) { Call("BrevonEventIdentify", {id}); }
void AnalyticsAgent::EventLogin(Text text) { Call("BrevonEventLogin", {text}); }
void AnalyticsAgent::EventLogout() { Call("BrevonEventLogout"); }
void AnalyticsAgent::EventStart(Text eventName) { Call("BrevonEventStart", {Named(eventName, "EventStart eventName is null!")}); }
void AnalyticsAgent::EventEnd(Text eventName, Text json) {
  Call("BrevonEventEnd", {Named(eventName, "EventEnd eventName is null!"), json});
}

void AnalyticsAgent::EventUserSet(Text json) { Call("BrevonEventUserSet", {json}); }
void AnalyticsAgent::EventUserSetOnce(Text json) { Call("BrevonEventUserSetOnce", {json}); }
void AnalyticsAgent::EventUserAdd(Text json) { Call("BrevonEventUserAdd", {json}); }
void AnalyticsAgent::EventUserDelete() { Call("BrevonEventUserDelete"); }
void AnalyticsAgent::EventUserAppend(Text json) { Call("BrevonEventUserAppend", {json}); }
void AnalyticsAgent::EventUserUniqAppend(Text json) { Call("BrevonEventUserUniqAppend", {json}); }
void AnalyticsAgent::EventUserUnset(Text json) { Call("BrevonEventUserUnset", {json}); }

}  // namespace Assets::BrevonSDK
