#pragma once
// Events for those who watch how the game is used: each gets the time, the device and the language, and goes to the
// publisher's SDK. Most callers use the slots of SlgGame::Facade::Game, which Init fills. Main thread only.
#include "host/base/Action.h"
#include "platform/LogEventKey.h"
#include "util/codecs/JsonTable.h"

namespace Analytics {

// A dialog that the player got to see.
struct TracePopUpData {
  std::string popUpWindowUITemplate, popUpWindowTitle, popUpWindowContent;
  int popUpWindowErrorCode = 0;  // 0 for none
};

enum class AlchemyLogLevel { Normal = 1, Serious, Disaster };

class AnalyticsUtils {
 public:
  static void Init();
  static void Dispose();

  // `properties` win over what every event gets.
  static void DoTraceRecordWithString(const std::string& key, const Utils::JsonTable& properties = {});
  // A step of the launch. The first one gives the launch its identity.
  static void DoLoginTraceRecord(LogEventKey key);
  static void DoTracePopUpEventLog(const TracePopUpData& data);
  // Throws where `properties` already hold one of the dialog's.
  static void DoTracePopUpEventLogWithDic(const TracePopUpData& data, const std::optional<Utils::JsonTable>& properties = {});
  // Log lines are no events: they go nowhere.
  static void WriteLog(std::string_view info, AlchemyLogLevel level = AlchemyLogLevel::Serious,
                       std::string_view eventName = "logError", std::string_view id = "") {}

  static void Login(const std::string& serverId_RoleId);
  static void Logout();
  static void TimeEventStart(const std::string& eventName);
  static void TimeEventEnd(const std::string& eventId, const Utils::JsonTable& logs);

  static int64_t GetNowTime(bool milliseconds = false);  // the server's, once it is known
  static int64_t GetUTCTime(bool milliseconds = false);  // the device's
  static std::string GetEventId(std::string_view key, int64_t time);
  static std::string GetTranslateToStr();
  static std::string GetPackageId();
  static std::string GetIp();  // empty without a network
  static std::string PartTimeFormat(int number);
  // What an event at that time carries; valid until the next one.
  static const Utils::JsonTable& PrepareBaseproperties(int64_t time, const Utils::JsonTable& properties = {});

  // What the hot-update half knows after the login: for every event, and for dialogs that come without properties.
  static Utils::JsonTable TracePropAfterLogin;
  static Func<Utils::JsonTable> GetTracePropObjectsAfterLogin;

  static std::string GameLaunchIdentity;
  static int64_t LaunchTime;  // when it got it, in ms

  // Names of properties.
  static constexpr const char* UNI_adjustId = "uni_adjustId";
  static constexpr const char* UNI_deviceId = "uni_deviceId";
  static constexpr const char* UNI_IDFA = "uni_IDFA";
  static constexpr const char* UNI_GAID = "uni_GAID";
  static constexpr const char* UNI_eventType = "uni_eventType";
  static constexpr const char* UNI_taEventType = "uni_taEventType";
  static constexpr const char* UNI_packageId = "uni_packageId";
  static constexpr const char* UNI_clientLanguage = "uni_clientLanguage";
  static constexpr const char* UNI_clientVersion = "uni_clientVersion";
  static constexpr const char* UNI_clientConfigVersion = "uni_clientConfigVersion";
  static constexpr const char* UNI_timeOfEvent = "uni_timeOfEvent";
  static constexpr const char* UNI_timeOfDevice = "uni_timeOfDevice";
  static constexpr const char* UNI_deviceModelId = "uni_deviceModelId";
  static constexpr const char* UNI_deviceOsVersion = "uni_deviceOsVersion";
  static constexpr const char* UNI_IP = "uni_IP";
  static constexpr const char* UNI_trackUpdateEventId = "uni_trackUpdateEventId";
  static constexpr const char* UNI_gameLaunchIdentity = "uni_gameLaunchIdentity";
  static constexpr const char* UNI_session_id = "session_id";
  static constexpr const char* UNI_eventSource = "uni_eventSource";
  static constexpr const char* UNI_isUpdated = "uni_isUpdated";
  static constexpr const char* UNI_ecosphere = "uni_ecosphere";
  static constexpr const char* UNI_accountSystem = "uni_accountSystem";
  static constexpr const char* UNI_bundleId = "uni_bundleId";
  static constexpr const char* UNI_isSupportGPUInstancing = "uni_isSupportGPUInstancing";
  static constexpr const char* UNI_ramMaxCapacity = "uni_ramMaxCapacity";
  static constexpr const char* UNI_isEmulator = "uni_isEmulator";
  static constexpr const char* UNI_graphicsDeviceName = "gpuModelId";
  static constexpr const char* UNI_graphicsDeviceVendor = "gpuVendor";
  static constexpr const char* UNI_graphicsDeviceVersion = "graphicsAPIVersion";
  static constexpr const char* UNI_internetReachability = "internetReachability";
  static constexpr const char* UNI_gpuRamMaxCapacity = "gpuRamMaxCapacity";
  static constexpr const char* UNI_freeMem = "freeMem";
  static constexpr const char* UNI_pushInstallationId = "uni_pushInstallationId";
};

}  // namespace Analytics
