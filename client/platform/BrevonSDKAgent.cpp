/*
 * Gives the game one static method for each request to the publisher's SDK and passes it to a Java
 * class by method name. Brevon_Prepare comes first, since it creates the listener and tells Java
 * where to send answers; Brevon_Init follows and runs once unless forced. Results such as a login
 * or a payment do not come back from these calls but later through BrevonSDKListener. While the
 * SDK has no activity, Call does nothing and returns an empty text. Log lines leave out or mask
 * what is private, though Java gets the full values.
 */
#include "platform/BrevonSDKAgent.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/phone/Java.h"
#include "platform/BrevonSDKListener.h"
#include "platform/Facade.h"

using BrevonSDK::BvsdkLogType;
using BrevonSDK::Masked;
using Utils::JsonTable;
using Utils::ToJson;

namespace {

const std::string kEntry = "brevon.android.pay.Brevon_GameEntry";

void Log(std::string_view text) { host::Console::Write(host::LogType::Log, text); }

std::string Call(const std::string& method, const host::JavaArgs& args = {}) {
  return BrevonSDKAgent::Activity().empty() ? "" : host::Java::Call(kEntry, method, args);
}

void LogAndCall(const std::string& method) {
  Log(method);
  Call(method);
}

// Logs the answer as well as returning it: with what set to "code" and an answer of 7, the line
// ends in "return code=7". Use it just for values that may stand in a log.
std::string Ask(const std::string& method, std::string_view what = "id") {
  std::string value = Call(method);
  Log(Format("{0}, return {1}={2}", method, what, value));
  return value;
}

}  // namespace

namespace BrevonSDK {

std::string AndroidAgent::_activity;

const std::string& AndroidAgent::Activity() {
  // Asked again on later calls as long as the answer is empty, so an activity that appears late is
  // still found.
  if (_activity.empty()) {
    _activity = host::Java::Object(kEntry, "currentActivity");
    if (!_activity.empty()) Log(_activity);
  }
  return _activity;
}

}  // namespace BrevonSDK

int BrevonSDKAgent::isOpenLogs = 0;
bool BrevonSDKAgent::bInitialized = false;
Ref<BrevonSDKListener> BrevonSDKAgent::listener;

void BrevonSDKAgent::Brevon_SetLogs(int open) {
  Log(Format("Brevon_SetLogs(open={0})", open));
  // Kept here too, because Brevon_Prepare passes it on; a choice made before the activity exists
  // is therefore not lost.
  isOpenLogs = open;
  Call("Brevon_SetLogs", {open});
}

// Writes isOpenLogs into the caller's table, replacing a value already there, and does so even if
// a later step fails. Failures do not reach the caller: they are caught and reported through the
// listener as errors.
void BrevonSDKAgent::Brevon_Prepare(JsonTable& initParams) {
  try {
    // The listener has to exist before its callback object is handed to Java, and that has to
    // happen before Brevon_Prepare so that its answers find a receiver.
    listener = BrevonSDKListener::GetInstance();
    initParams["isOpenLogs"] = isOpenLogs;
    // Call would quietly do nothing without an activity, so the throw is what turns this case into
    // a reported error.
    if (Activity().empty()) throw std::runtime_error("the publisher's SDK has no activity");
    Call("SetGameEngineMessageListener", {BrevonSDKListener::GetAndroidPluginCallbackObject()});
    BrevonSDKListener::LogMessageFromSDK(BvsdkLogType::sInfo, "SetGameEngineMessageListener success");
    Call("Brevon_Prepare", {ToJson(initParams)});
    Log("准备初始化 BrevonSDK");
  } catch (...) {
    BrevonSDKListener::LogMessageFromSDK(BvsdkLogType::sError, host::ExceptionText());
  }
}

void BrevonSDKAgent::Brevon_Init(const JsonTable& initParams) {
  Log("Init");
  // A missing force counts like "0": the first call passes either way, later ones need "1".
  if (bInitialized && Utils::Text(initParams, "force") != "1") return;
  // Set before the call, so after a failure too only a forced call gets past the check above.
  bInitialized = true;
  try {
    Call("Brevon_Init", {ToJson(initParams)});
    Log("初始化 BrevonSDK");
  } catch (...) {
    BrevonSDKListener::LogMessageFromSDK(BvsdkLogType::sError, host::ExceptionText());
  }
}

void BrevonSDKAgent::OnApplicationQuit() { Log("OnApplicationQuit"); }

void BrevonSDKAgent::Brevon_Login() { LogAndCall("Brevon_Login"); }
void BrevonSDKAgent::Brevon_Logout() { LogAndCall("Brevon_Logout"); }
void BrevonSDKAgent::Brevon_SwitchAccount() { LogAndCall("Brevon_SwitchAccount"); }
void BrevonSDKAgent::Brevon_GoCenter() {
  Log("GoCenter");
  Call("Brevon_GoCenter");
}
void BrevonSDKAgent::Brevon_CloseAccountWithUserInfo(Text accountjson) {
  // Masks the copy for the log; the next call needs the account data as it is. The test
  // SecretsStayOutOfLogsAndMessages holds this rule.
  Log("Brevon_CloseAccountWithUserInfo : " + Masked(accountjson));
  Call("Brevon_CloseAccountWithUserInfo", {accountjson});
}
void BrevonSDKAgent::Brevon_CodeScanner(Text json) {
  Log("Brevon_CodeScanner, json=" + Masked(json));
  // Java gets an empty object instead of an empty text, so what it receives can still be parsed as
  // JSON.
  Call("Brevon_CodeScanner", {json.empty() ? "{}" : json});
}

void BrevonSDKAgent::Brevon_Pay(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes,
                                Text Gameurl, Text jsonExtendParams) {
  Log("Brevon_Pay(propId=" + propId + ")");  // the rest is between the player and the shop
  // The arguments are matched by position and nearly all are plain texts, so a swapped pair would
  // compile without complaint; keep the order of the signature.
  Call("Brevon_Pay", {propId, chargeCash, currencyType, propName, propCount, propDes, Gameurl, jsonExtendParams});
}
void BrevonSDKAgent::Brevon_RestorePayments(Text propId) {
  Log("Brevon_RestorePayments(propId=" + propId + ")");
  Call("Brevon_RestorePayments", {propId});
}
void BrevonSDKAgent::Brevon_GiftExchange(Text giftCode, Text deleverUrl, Text extendParams) {
  // Names the method alone, because the gift code must not appear in the log.
  Log("Brevon_GiftExchange");
  Call("Brevon_GiftExchange", {giftCode, deleverUrl, extendParams});
}
void BrevonSDKAgent::Brevon_GetPromotionCode(Text gameUrl) { Log("Brevon_GetPromotionCode(gameUrl=" + gameUrl + ")"); }

void BrevonSDKAgent::Brevon_SetGameInfo(int type, Text jsonParams) {
  Log(Format("Brevon_SetGameInfo(type={0},jsonParams={1}", type, Masked(jsonParams)));
  Call("Brevon_SetGameInfo", {type, jsonParams});
}
void BrevonSDKAgent::Brevon_SendGameInfoLog(Text logID, Text logKey, Text jsonParams) {
  Call("Brevon_SendGameInfoLog", {logID, logKey, jsonParams});
}
void BrevonSDKAgent::Brevon_SendAnalyticsInfoLog(Text logKey, Text jsonParams) {
  Call("Brevon_SendAnalyticsInfoLog", {logKey, jsonParams});
}

std::string BrevonSDKAgent::Brevon_Channel_Spreads(Text id, Text jsonExtendParams) {
  // The answer goes back to the caller without being logged, unlike those fetched through Ask.
  return Call("Brevon_Channel_Spreads", {id, jsonExtendParams});
}

std::string BrevonSDKAgent::Brevon_GetServiceId() { return Ask("Brevon_GetServiceId"); }
std::string BrevonSDKAgent::Brevon_GetChannelId() { return Ask("Brevon_GetChannelId"); }
std::string BrevonSDKAgent::Brevon_GetChannelName() { return Ask("Brevon_GetChannelName"); }
std::string BrevonSDKAgent::Brevon_GetDeviceGroupId() { return Ask("Brevon_GetDeviceGroupId"); }
std::string BrevonSDKAgent::Brevon_GetLocaleId() { return Ask("Brevon_GetLocaleId"); }
std::string BrevonSDKAgent::Brevon_GetOpId() { return Ask("Brevon_GetOpId"); }
std::string BrevonSDKAgent::Brevon_GetServiceCode() { return Ask("Brevon_GetServiceCode", "code"); }
std::string BrevonSDKAgent::Brevon_GetSDKVersion() { return Call("Brevon_GetSDKVersion"); }
std::string BrevonSDKAgent::Brevon_GetEnableInterface() { return Call("Brevon_GetEnableInterface"); }

// The flags are both input and output: the caller sets defaults, and just those named in the JSON
// are overwritten. With {"Logout":"Enabled","SwitchAccount":"2"} logout becomes true, switch
// account false, and user center stays as it was. Empty text leaves all three alone, and so does
// text that is no JSON object, which is also logged as an error.
void BrevonSDKAgent::CheckEnableInterface(Text json, bool& hasLogout, bool& hasSwitchAccount, bool& hasUserCenter) {
  if (json.empty()) return;
  auto table = Utils::ParseTable(json);
  if (!table) return host::Console::Write(host::LogType::Error, "[BrevonSDKAgent.CheckEnableInterface] no JSON object: " + json);
  // Returns whether the name was present, not the value of the flag; the fallback for the user
  // center depends on that difference.
  auto read = [&](const char* name, bool& flag) {
    if (!table->contains(name)) return false;
    flag = Utils::Text(*table, name) == "Enabled" || Utils::Number(*table, name) == 1;
    return true;
  };
  read("Logout", hasLogout);
  read("SwitchAccount", hasSwitchAccount);
  // EnterPlatform counts only where UserCenter is missing, so an explicit "UserCenter":"0" is not
  // overruled by it.
  if (!read("UserCenter", hasUserCenter)) read("EnterPlatform", hasUserCenter);
}

void BrevonSDKAgent::Brevon_EnterServiceQuestion() { LogAndCall("Brevon_EnterServiceQuestion"); }
void BrevonSDKAgent::Brevon_CheckHasNotice() { Call("Brevon_CheckHasNotice"); }
void BrevonSDKAgent::Brevon_ShowNotice() { Call("Brevon_ShowNotice"); }
// The Java method is called with one JSON argument, and an empty object stands for no options.
void BrevonSDKAgent::Brevon_ShowUserProtocol() { Call("Brevon_ShowUserProtocol", {"{}"}); }
void BrevonSDKAgent::Brevon_ShowPrivacyProtocol() { Call("Brevon_ShowPrivacyProtocol", {"{}"}); }
void BrevonSDKAgent::Brevon_ShowBBS(Text jsonStr) { Call("Brevon_ShowBBS", {jsonStr}); }
void BrevonSDKAgent::Brevon_Share(Text jsonParams) {
  Log("Brevon_Share, jsonParams=" + jsonParams);
  Call("Brevon_Share", {jsonParams});
}
void BrevonSDKAgent::Brevon_ShareImage(Text shareType, Text image, Text content, Text imageUrl, Text title) {
  Log("Brevon_Share, shareType=" + shareType + " image=" + image);
  // Goes through Brevon_Share, so one shared image leaves two log lines, the short one above and
  // the full JSON. Brevon_ShareLink works the same way but sends a link in place of image.
  Brevon_Share(
      ToJson({{"title", title}, {"content", content}, {"image", image}, {"imageUrl", imageUrl}, {"shareType", shareType}}));
}
void BrevonSDKAgent::Brevon_ShareLink(Text shareType, Text link, Text content, Text imageUrl, Text title) {
  Log("Brevon_Share, shareType=" + shareType + " content=" + content);
  Brevon_Share(ToJson({{"title", title}, {"content", content}, {"link", link}, {"imageUrl", imageUrl}, {"shareType", shareType}}));
}
void BrevonSDKAgent::SetLanguage(Text locale) { Call("SetLanguage", {locale}); }
void BrevonSDKAgent::Brevon_NetworkDiagnosis(Text checkTargetArray, Text extParams, Text isDisplay) {
  Call("Brevon_NetworkDiagnosis", {checkTargetArray, extParams, isDisplay});
}
void BrevonSDKAgent::Brevon_ExitGame(int tips) { Call("Brevon_ExitGame", {tips}); }

// A width or height of 0 stands for that side of the screen, so (url, 0, 400) is as wide as the
// screen and 400 high. The game's own view is preferred if one is set. The last parameter is
// ignored, and the native page gets "1" for bclose.
void BrevonSDKAgent::OpenWebView(Text url, int w, int h, Text) {
  if (w == 0) w = host::Screen::Width();
  if (h == 0) h = host::Screen::Height();
  if (auto view = BrevonSDK::Facade::webviewMobile) view->OpenURL(url, nullptr, w, h);
  else OpenWebViewNative(url, w, h, "1");
}
// Passes sizes on as they are: a 0 is replaced by the screen's size in OpenWebView, not here.
void BrevonSDKAgent::OpenWebViewNative(Text url, int w, int h, Text bclose) {
  Call("Brevon_OpenWebView", {ToJson({{"webUrl", url}, {"WithNavbar", 1}, {"width", w}, {"height", h}, {"bclose", bclose}})});
}
void BrevonSDKAgent::CloseWebView() {
  // Reaches the game's own view; without one nothing happens.
  if (auto view = BrevonSDK::Facade::webviewMobile) view->CloseURL();
}
void BrevonSDKAgent::OpenSystemBrowser(Text url) { host::Device::OpenUrl(url); }
