/*
 * Turns the SDK's replies into state on SDKUtils and events on SDKUtilsFacade. The reply handlers
 * get a string, parse it where they need fields, store ids such as userId or _gaid, and then raise
 * the matching event with InvokeEach, so listeners already find the new values. Channel answers
 * come in through OnSDKSpreadsCallback and OnCustomCallbackFunc, which choose by the id inside the
 * reply. Missing fields leave stored ids as they were.
 */
#include "engine/core/D.h"
#include "game/GameQuit.h"
#include "host/base/InvokeEach.h"
#include "host/objects/Loop.h"
#include "platform/AnalyticsUtils.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/CallbackParameter.h"
#include "platform/SDKUtils.h"
#include "platform/SDKUtilsFacade.h"

namespace ZarnThird {

using BrevonSDK::Masked;
using host::InvokeEach;
using Utils::JsonTable;
using To = SDKUtilsFacade;

namespace {

void Log(const std::string& text) { host::Console::Write(host::LogType::Log, text); }

// Gives 0 for a platform it doesn't know, which OnSDKLoginSuccess takes as nothing to mark.
int BindingOfPlatform(std::string_view platformId) {
  return platformId == "0330" ? SDKUtils::SDK_BINDINGTYPE_GOOGLE : platformId == "0158" ? SDKUtils::SDK_BINDINGTYPE_APPLE : 0;
}

// The comparison is exact, so "google" gives the Google type but "Google" falls through to the
// e-mail type, as an unknown name does.
int BindingByName(std::string_view name) {
  constexpr std::pair<std::string_view, int> names[] = {{"facebook", SDKUtils::SDK_BINDINGTYPE_FACEBOOK},
                                                        {"google", SDKUtils::SDK_BINDINGTYPE_GOOGLE},
                                                        {"twitter", SDKUtils::SDK_BINDINGTYPE_TWITTER},
                                                        {"vk", SDKUtils::SDK_BINDINGTYPE_VK},
                                                        {"apple", SDKUtils::SDK_BINDINGTYPE_APPLE}};
  for (auto& [known, type] : names)
    if (name == known) return type;
  return SDKUtils::SDK_BINDINGTYPE_EMAIL;
}

}  // namespace

void SDKUtils::SDKInitSuccess(Text reply) {
  SDKInit = true;
  Log("Init callback: " + Masked(reply));
  // An answer given at once is stored here; one that comes later reaches the same Update methods
  // through OnCustomCallbackFunc. An empty answer here parses to no table and changes nothing, so
  // both ways can be used together.
  UpdateBaseDeviceInfo(BrevonSDKAgent::Brevon_Channel_Spreads("getBaseDeviceInfo", ""));
  UpdateBaseAppInfo(BrevonSDKAgent::Brevon_Channel_Spreads("getBaseAppInfo", ""));
  BrevonSDKAgent::Brevon_Channel_Spreads("getAppsFlyerID", "");  // answers in OnCustomCallbackFunc
}
void SDKUtils::SDKInitFail(Text reply) { Log("Init failed with : " + Masked(reply)); }

void SDKUtils::UpdateBaseDeviceInfo(Text json) {
  JsonTable info = Utils::ParseTable(json).value_or(JsonTable());
  // The current value serves as the fallback, so a reply that holds only androidId leaves
  // deviceRam and _gaid alone.
  deviceRam = Utils::Text(info, "cpuInfo", deviceRam);
  androidId = Utils::Text(info, "androidId", androidId);
  _gaid = Utils::Text(info, "advertisingId", _gaid);
}
void SDKUtils::UpdateBaseAppInfo(Text json) { appId = Utils::Text(Utils::ParseTable(json).value_or(JsonTable()), "app_id", appId); }

void SDKUtils::OnSDKLoginSuccess(Text reply) {
  Log("OnSDKLoginSuccess---" + Masked(reply));
  // The bind state is cleared before the reply is parsed, so bindings of an earlier account don't
  // survive even a reply that can't be read.
  InvokeEach(To::ResetAccountBindState);
  auto login = Utils::ParseTable(reply);
  if (!login) return InvokeEach(To::OnSDKLoginFail, std::string("origin_data decode fail : "));
  // Written also gives a number as text, as the pay dialog's test shows with a propCount of 5.
  // Without a userId in the reply the former one stays.
  userId = BrevonSDK::Written(*login, "userId").value_or(userId);

  // The bindings lie at returnJson.data.bindInfo. If a level is missing, bound stays empty and the
  // login goes on without bindings.
  JsonTable bound;
  if (auto answer = Utils::Table(*login, "returnJson"))
    if (auto data = Utils::Table(*answer, "data")) bound = Utils::Table(*data, "bindInfo").value_or(JsonTable());
  if (std::string address = Utils::Text(bound, "emailAccount"); !address.empty())
    InvokeEach(To::OnLoginBindAccountName, SDK_BINDINGTYPE_EMAIL, address);
  for (const JsonTable& account : Utils::Tables(bound, "thirdAccount").value_or(std::vector<JsonTable>()))
    if (int type = BindingOfPlatform(Utils::Text(account, "platformId"))) InvokeEach(To::SetBindAccountState, type, true);

  // Raised last, so that listeners to the login find the bind states and names already set.
  InvokeEach(To::OnSDKLoginSuccess, Utils::Text(*login, "token"), userId);
}
void SDKUtils::OnSDKLoginFail(Text reply) { InvokeEach(To::OnSDKLoginFail, reply); }
void SDKUtils::OnSDKLoginCancel(Text) { InvokeEach(To::OnSDKLoginCancel); }
void SDKUtils::OnSDKLogoutSuccess(Text) { InvokeEach(To::OnSDKLogoutSuccess); }
void SDKUtils::OnSDKLogoutFail(Text reply) { InvokeEach(To::OnSDKLogoutFail, reply); }
void SDKUtils::OnSDKLogoutCancel(Text) { InvokeEach(To::OnSDKLogoutCancel); }

// Unlike a login, this leaves the bind states as they are, and a reply that can't be parsed is
// reported through OnSDKJsonParseFail, not as a failed switch.
void SDKUtils::OnSDKSwitchUserSuccess(Text reply) {
  auto login = Utils::ParseTable(reply);
  if (!login) return OnSDKJsonParseFail("origin_data decode fail");
  userId = BrevonSDK::Written(*login, "userId").value_or(userId);
  InvokeEach(To::OnSDKSwitchUserSuccess, Utils::Text(*login, "token"), userId);
}
void SDKUtils::OnSDKSwitchUserFail(Text reply) { InvokeEach(To::OnSDKSwitchUserFail, reply); }

// Success, failure and cancel all raise the same event with nothing but the reply, so a listener
// has to tell them apart by its text.
void SDKUtils::OnSDKRechargeSuccess(Text reply) { InvokeEach(To::OnSDKRechargeResult, reply); }
void SDKUtils::OnSDKRechargeFail(Text reply) { InvokeEach(To::OnSDKRechargeResult, reply); }
void SDKUtils::OnSDKRechargeCancel(Text reply) { InvokeEach(To::OnSDKRechargeResult, reply); }
void SDKUtils::OnSDKGiftCodeSuccess(Text reply) { InvokeEach(To::OnSDKGiftCodeSuccessResult, reply); }
void SDKUtils::OnSDKGiftCodeFail(Text reply) { InvokeEach(To::OnSDKGiftCodeFailResult, reply); }

// Type 0 stands for a binding whose kind this reply doesn't tell.
void SDKUtils::OnEventAccountBindSucc(Text) { InvokeEach(To::OnBindAccountSuccess, 0, true); }
void SDKUtils::OnSDKEmailBindSuccess(Text reply) {
  // Recorded before parsing, so that a reply that can't be read is traced too.
  InvokeEach(To::OnBindAccountTraceRecord, reply);
  auto binding = Utils::ParseTable(reply);
  auto account = binding ? Utils::Table(*binding, "bindPlatformJson") : std::nullopt;
  // The name is only set when the reply has one; otherwise the name shown so far stays.
  if (account && account->contains("name"))
    InvokeEach(To::SetBindAccountName, SDK_BINDINGTYPE_EMAIL, Utils::Text(*account, "name"));
}
void SDKUtils::OnSDKEmailBindFail(Text reply) { InvokeEach(To::OnBindAccountTraceRecord, reply); }
void SDKUtils::OnSDKResetEmailPwdSuccess(Text) { InvokeEach(To::OnSDKResetEmailPwdSuccess); }

void SDKUtils::OnSDKBindThirdAccountSuccess(Text reply) {
  InvokeEach(To::OnBindAccountTraceRecord, reply);
  JsonTable binding = Utils::ParseTable(reply).value_or(JsonTable());
  std::string name = Utils::Text(Utils::Table(binding, "bindPlatformJson").value_or(JsonTable()), "name");
  std::string platform = Utils::Text(binding, "bindType");
  // Other platforms end here after the trace. Without this check an unknown bindType would be
  // marked as an e-mail binding by BindingByName.
  if (platform != "google" && platform != "apple") return;
  InvokeEach(To::SetBindAccountName, BindingByName(platform), name);
  InvokeEach(To::SetBindAccountState, BindingByName(platform), true);
}
void SDKUtils::OnSDKBindThirdAccountFail(Text reply) { InvokeEach(To::OnBindAccountTraceRecord, reply); }
// From here on success and failure share one event each, and the flag at the end tells which it
// was.
void SDKUtils::OnSDKUnBindThirdAccountSuccess(Text reply) { InvokeEach(To::OnUnBindThirdAccount, reply, true); }
void SDKUtils::OnSDKUnBindThirdAccountFail(Text reply) { InvokeEach(To::OnUnBindThirdAccount, reply, false); }
void SDKUtils::OnSDKUnBindEmailAccountSuccess(Text reply) { InvokeEach(To::OnUnBindEmailAccount, reply, true); }
void SDKUtils::OnSDKUnBindEmailAccountFail(Text reply) { InvokeEach(To::OnUnBindEmailAccount, reply, false); }
void SDKUtils::OnSDKModifyEmailPwdSuccess(Text reply) { InvokeEach(To::OnSDKModifyEmailPwd, reply, true); }
void SDKUtils::OnSDKModifyEmailPwdFail(Text reply) { InvokeEach(To::OnSDKModifyEmailPwd, reply, false); }
void SDKUtils::OnSDKSendEmailCodeSuccess(Text reply) { InvokeEach(To::OnSDKSendEmailCode, reply, true); }
void SDKUtils::OnSDKSendEmailCodeFail(Text reply) { InvokeEach(To::OnSDKSendEmailCode, reply, false); }

// The first group of ids is compared as written, the ucenter ones after lowering. A reply that is
// no JSON object gives an empty id and no arguments, and raises nothing.
void SDKUtils::OnSDKSpreadsCallback(Text reply) {
  JsonTable answer = Utils::ParseTable(reply).value_or(JsonTable());
  std::vector<std::string> args = Utils::Texts(answer, "args");
  std::string id = Utils::Text(answer, "id");
  if (id == "getAdjustAdid") {
    // Called for its side effect: it asks for the id and keeps it, so that listeners, who get no
    // argument, can read it from SDKUtils.
    SDKGetAdjustAdid();
    InvokeEach(To::OnGetAdjustId);
  } else if (id == "getGAID") {
    _gaid = Utils::Text(answer, "value", _gaid);
    InvokeEach(To::OnGetGAID);
  } else if (id == "ConsumeGooglePreRegistrationCode") {
    InvokeEach(To::OnConsumeGooglePreRegistrationCode, !args.empty() && args[0] == "1");
  }
  // Only A to Z are changed, whatever the locale: 'U' is 85 and becomes 117, 'u'. It has to come
  // after the comparisons above, whose ids contain capitals. The arguments keep their case.
  for (char& letter : id) letter = letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter;
  // Without an argument the type is 0; with one it goes through BindingByName, so a name not in
  // its list counts as e-mail.
  if (id == "ucenter_bindaccount_success") InvokeEach(To::OnBindAccountSuccess, args.empty() ? 0 : BindingByName(args[0]), true);
  if (id == "ucenter_bindaccount_fail") InvokeEach(To::OnBindAccountSuccess, 0, false);
}

// Returns true only for answers that are simply stored. ShowPrivacyProtocol and SkuDetails are
// acted on here and still return false, as ids unknown here do.
bool SDKUtils::OnCustomCallbackFunc(const CallbackParameter& parameter) {
  if (parameter.MethodName != "Callback_Brevon_Channel_Spreads") return false;
  const std::string id = parameter.GetValue("id"), result = parameter.GetValue("result");
  if (id == "getBaseDeviceInfo") UpdateBaseDeviceInfo(result);
  else if (id == "getBaseAppInfo") UpdateBaseAppInfo(result);
  else if (id == "getAppsFlyerID" || id == "appsFlyerUID") appsflyerId = result;
  else if (id == "getAppInstanceId") appInstanceId = result;
  else {
    if (id == "ShowPrivacyProtocol") {
      // Traced before the choice is carried out, since "2" ends the game.
      Analytics::AnalyticsUtils::DoTraceRecordWithString("back_protocolresult", {{"result", result}});
      if (result == "2") SlgGame::GameQuit();
      else InvokeEach(To::AcceptPrivacyProtocol);
    } else if (id == "SkuDetails" && !result.empty()) {
      std::vector<SkuDetails> items;
      // The list is read from InnerData, while the result text serves for the check above and the
      // message below. Without a list the event still goes out, with no items, so whoever waits
      // for prices gets an answer.
      auto list = Utils::Tables(*parameter.InnerData, "result");
      if (!list) VlkGame::D::Error("[SDKUtils] no list of items: " + result);
      // The braces fill SkuDetails by position, so their order has to follow the order of its
      // fields.
      for (const JsonTable& item : list.value_or(std::vector<JsonTable>()))
        items.push_back({Utils::Text(item, "description"), Utils::Text(item, "price"), Utils::Text(item, "priceCurrencyCode"),
                         Utils::Text(item, "productId"), Utils::Text(item, "title")});
      InvokeEach(To::OnGetSkuDetails, items);
    }
    return false;
  }
  return true;
}

void SDKUtils::OnSDKNotificationDialogOver(Text result) { InvokeEach(To::OnSDKNotificationDialogOver, result); }
void SDKUtils::OnSDKExitGame(Text tips) {
  // "1" leaves the exit to the SDK; other texts quit the application directly.
  if (tips == "1") BrevonSDKAgent::Brevon_ExitGame(0);
  else host::Application::Quit();
}
void SDKUtils::OnSDKJsonParseFail(Text error) { InvokeEach(To::OnSDKJsonParseFail, error); }

}  // namespace ZarnThird
