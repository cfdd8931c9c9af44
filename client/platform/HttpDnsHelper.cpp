/*
 * Passes name service calls on to a Java class, if the app contains it. HttpDnsHelper adds the
 * keys and the once-only start; AndroidHttpDnsHelper finds the class, keeps its name and makes the
 * calls. Each of those calls first goes through getHttpDnsWrapper, which must succeed before
 * wrapper is dereferenced.
 */
#include "platform/HttpDnsHelper.h"

#include "host/base/Log.h"
#include "host/phone/Java.h"

namespace HttpDns {

using Android::AndroidHttpDnsHelper;
using host::Console;
using host::Java;

std::string HttpDnsHelper::AccountId, HttpDnsHelper::KeyId, HttpDnsHelper::KeySecret;
bool HttpDnsHelper::inited = false;
std::optional<std::string> AndroidHttpDnsHelper::wrapper;

void HttpDnsHelper::init() {
  // The flag is set before the attempt, so a failed start isn't tried again. AccountId, KeyId and
  // KeySecret must be filled in by then.
  if (std::exchange(inited, true)) return;
  try {
    AndroidHttpDnsHelper::init(AccountId, KeyId, KeySecret);
  } catch (const host::JavaException& error) {
    // The system's name service still works.
    Console::Write(host::LogType::Error, std::string("[HttpDnsHelper] init failed: ") + error.what());
  }
}

const std::optional<std::string>& AndroidHttpDnsHelper::getHttpDnsWrapper() {
  constexpr char kWrapper[] = "httpdns.HttpDnsWrapper";
  // Only a found class is remembered; while it is missing, each call looks again and logs again.
  if (!wrapper && Java::HasClass(kWrapper)) wrapper = kWrapper;
  if (!wrapper) Console::Write(host::LogType::Log, "httpdnsWrapper is null");
  return wrapper;
}

void AndroidHttpDnsHelper::init(const std::string& accountId, const std::string& keyId, const std::string& keySecret) {
  if (!getHttpDnsWrapper()) return;
  host::JavaObject activity{Java::Object(Java::kPlayer, "currentActivity")};
  // Without an activity there is no application context to hand over, so the SDK isn't started.
  if (activity.text.empty()) return Console::Write(host::LogType::Log, "joActivity is null");
  Java::Call(*wrapper, "init", {Java::Call(activity, "getApplicationContext"), accountId, keyId, keySecret});
}

void AndroidHttpDnsHelper::preLoadDomains(const std::vector<std::string>& domains) {
  if (getHttpDnsWrapper()) Java::Call(*wrapper, "preLoadDomains", host::JavaArgs(domains.begin(), domains.end()));
}

std::string AndroidHttpDnsHelper::getIPV4ByHost(const std::string& hostName) {
  return getHttpDnsWrapper() ? Java::Call(*wrapper, "getIPV4ByHost", {hostName}) : "";
}

}  // namespace HttpDns
