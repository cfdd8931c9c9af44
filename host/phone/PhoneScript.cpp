// What the phone answers while nobody changes it: the publisher's SDK succeeds in everything, and the device bridge
// tells of this machine.
#include <sys/sysinfo.h>

#include "host/device/Device.h"
#include "host/phone/ObjectMessages.h"
#include "host/phone/Phone.h"

namespace host {

void Phone::AddPublisher() {
  const std::string entry = "brevon.android.pay.Brevon_GameEntry";
  for (const char* method :
       {"Brevon_SetLogs", "Brevon_Prepare", "Brevon_GoCenter", "Brevon_CodeScanner", "Brevon_RestorePayments", "Brevon_SetGameInfo",
        "Brevon_SendGameInfoLog", "Brevon_SendAnalyticsInfoLog", "Brevon_CheckHasNotice", "Brevon_ShowNotice",
        "Brevon_ShowUserProtocol", "Brevon_ShowBBS", "Brevon_NetworkDiagnosis", "Brevon_OpenWebView", "SetLanguage",
        "Brevon_GetServiceCode", "Brevon_GetOpId", "Brevon_GetDeviceGroupId"})
    Add(entry, method);
  for (const char* event : {"Track", "Identify", "Login", "Logout", "Start", "End", "UserSet", "UserSetOnce", "UserAdd",
                            "UserDelete", "UserAppend", "UserUniqAppend", "UserUnset"})
    Add(entry, std::string("BrevonEvent") + event);
  for (const char* method : {"BrevonEventGetDistinctId", "BrevonEventGetDeviceId"})
    Add(entry, method, [](const JavaArgs&) { return Device::Current().uniqueId; });

  struct Reply {
    const char *method, *callback, *json;
  };
  const char* protocolAccepted = R"({"id":"ShowPrivacyProtocol","result":"1"})";
  for (const Reply& reply : std::initializer_list<Reply>{
           {"Brevon_Login", "Callback_Brevon_Login", R"({"success":"1","userId":"1","token":"sample"})"},
           {"Brevon_Logout", "Callback_Brevon_Logout", R"({"success":"1"})"},
           {"Brevon_SwitchAccount", "Callback_SwitchingAccount", R"({"success":"1","userId":"2","token":"sample"})"},
           {"Brevon_CloseAccountWithUserInfo", "Callback_CloseAccountWithUserInfo", R"({"success":"1"})"},
           {"Brevon_Pay", "Callback_Brevon_Pay", R"({"success":"1"})"},
           {"Brevon_GiftExchange", "Callback_GiftExchange", R"({"success":"1"})"},
           {"Brevon_EnterServiceQuestion", "Callback_GetServiceQuestion", R"({"success":"1"})"},
           {"Brevon_ShowPrivacyProtocol", "Callback_Brevon_Channel_Spreads", protocolAccepted},
           {"Brevon_Share", "Callback_Brevon_Share", R"({"success":"1"})"},
           {"Brevon_ExitGame", "Callback_ExitGame", R"({"success":"1"})"}}) {
    Add(entry, reply.method, [this, reply](const JavaArgs&) {
      Send(reply.callback, reply.json);
      return "";
    });
  }
  // The SDK shows the player its privacy text by itself.
  Add(entry, "Brevon_Init", [=, this](const JavaArgs&) {
    Send("Callback_Brevon_Init", R"({"success":"1"})");
    Send("Callback_Brevon_Channel_Spreads", protocolAccepted);
    return "";
  });
  Add(entry, "SetGameEngineMessageListener", [this](const JavaArgs& args) {
    Listen(args);
    return "";
  });

  for (auto [method, answer] : std::initializer_list<std::pair<const char*, const char*>>{
           {"Brevon_GetServiceId", "000000000"},
           {"Brevon_GetChannelId", "0"},
           {"Brevon_GetChannelName", "sample"},
           {"Brevon_GetLocaleId", "en_XX"},
           {"Brevon_GetSDKVersion", "1.0"},
           {"Brevon_GetEnableInterface", R"({"Logout":"1","SwitchAccount":"1","UserCenter":"1"})"}})
    Add(entry, method, [answer](const JavaArgs&) { return answer; });
  Add(entry, "Brevon_Channel_Spreads", [this](const JavaArgs& args) {
    const auto& function = std::get<std::string>(args.at(0));
    if (function.starts_with("API_")) Send("Callback_" + function.substr(4), R"({"success":"1"})");
    if (function == "getBaseDeviceInfo") return R"({"cpuInfo":")" + std::to_string(Device::Current().systemMemory) + R"("})";
    return std::string(function == "getBaseAppInfo" ? R"({"app_id":"sample"})" : "");
  });
}

void Phone::AddBridge() {
  const std::string bridge = "zarnlibs.tessaly.bridge.SDKUtils";
  for (const char* method :
       {"getGAID", "getNewMac", "getIMEI", "openNotification", "getNetworkOperatorName", "getCountry", "jumpApp",
        "AnalyticsIdentify", "AnalyticsLogin", "AnalyticsLogout", "AnalyticsTimeEventStart", "AnalyticsTimeEventEnd"})
    Add(bridge, method);
  Add(bridge, "isNotificationEnabled", [](const JavaArgs&) { return "1"; });
  Add(bridge, "isSimulator", [](const JavaArgs&) { return "0"; });
  Add(bridge, "getFreeMem", [](const JavaArgs&) {
    struct sysinfo memory{};
    sysinfo(&memory);
    return std::to_string(uint64_t(memory.freeram) * memory.mem_unit);
  });
  std::string supported = "{";
  for (auto& [method, entry] : methods_)
    if (entry.className == bridge) supported += (supported.size() > 1 ? ",\"" : "\"") + method + "\":1";
  Add(bridge, "getSupportedMethods", [supported = supported + "}"](const JavaArgs&) { return supported; });

  Add("zarnlibs.tessaly.bridge.UniversalID", "getUniversalID", [](const JavaArgs&) { return Device::Current().uniqueId; });
  Add("android.app.Activity", "requestPermissions", [this](const JavaArgs& args) {
    Permit(std::get<std::string>(args.at(0)), true);
    return "";
  });
}

// The name service knows no host, and the player backs out of picker and camera.
void Phone::AddPlugIns() {
  Add("android.app.Activity", "getApplicationContext", [](const JavaArgs&) { return "GameApplication"; });
  const std::string names = "httpdns.HttpDnsWrapper";
  Add(names, "init");
  Add(names, "preLoadDomains");
  Add(names, "getIPV4ByHost", [](const JavaArgs&) { return "0"; });

  Add("zarnlibs.tessaly.bridge.Picker", "show", [](const JavaArgs&) {
    PostToObject("ImagePicker", "OnFailure", "No picture was picked");
    return "";
  });
  Add("host.NativeCamera", "TakePicture", [](const JavaArgs& args) {
    std::get<std::shared_ptr<JavaProxy>>(args.at(0))->Call("OnMediaReceived", {""});
    return "";
  });
}

}  // namespace host
