/*
 * Passes the game's requests on to the SDK agent. Some have an agent method of their own; the rest
 * go by name through Brevon_Channel_Spreads with a string argument, for which Channel turns a
 * table into JSON. Requests that return nothing have their outcome delivered later, through the
 * handlers that raise the SDKUtilsFacade events. The getters at the end return text at once, from
 * a kept value, a fresh answer or one received earlier.
 */
#include <nlohmann/json.hpp>

#include "host/base/InvokeEach.h"
#include "host/base/Log.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/SDKUtils.h"
#include "platform/SDKUtilsFacade.h"

namespace ZarnThird {
namespace {

using host::Console;
using host::LogType;
using Agent = BrevonSDKAgent;

std::string Channel(const std::string& function, const Utils::JsonTable& argument) {
  return Agent::Brevon_Channel_Spreads(function, Utils::ToJson(argument));
}

// Asks only while id is empty and stores the answer in it. An empty answer isn't held on to: if
// the first call gets "" and the second "c1", the third returns "c1" without asking.
const std::string& Kept(std::string& id, std::string (*ask)()) { return id.empty() ? id = ask() : id; }

// Where the SDK has no answer at once, it has sent one before, or will.
std::string AskedOr(const std::string& function, const std::string& received) {
  // received refers to the member itself, so a value that OnCustomCallbackFunc stores during this
  // call is already the one returned. The direct reply is not stored.
  std::string reply = Agent::Brevon_Channel_Spreads(function, "");
  return reply.empty() ? received : reply;
}

}  // namespace

void SDKUtils::SDKLogin() { Agent::Brevon_Login(); }
void SDKUtils::SDKLogout() { Agent::Brevon_Logout(); }
void SDKUtils::SDKSwitchUser() { Agent::Brevon_SwitchAccount(); }
void SDKUtils::SDKRecharge(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes,
                           Text gameUrl, Text extendParams) {
  Agent::Brevon_Pay(propId, chargeCash, currencyType, propName, propCount, propDes, gameUrl, extendParams);
}
void SDKUtils::SDKGoCenter() { Agent::Brevon_GoCenter(); }
void SDKUtils::SDKSendUserInfo(int type, const Utils::JsonTable& info) { Agent::Brevon_SetGameInfo(type, Utils::ToJson(info)); }
void SDKUtils::SDKEnterServiceQuestion() { Agent::Brevon_EnterServiceQuestion(); }
// The argument is not used; this opens the same service page as SDKEnterServiceQuestion.
void SDKUtils::SDKOpenHelpShiftService(Text) {
  Console::Write(LogType::Log, "SDKOpenHelpShiftService");
  Agent::Brevon_EnterServiceQuestion();
}
void SDKUtils::SDKGiftExchange(Text giftCode, Text deleverUrl, Text extendParams) {
  // The log gets the address but not the gift code.
  Console::Write(LogType::Error, "SDKGiftExchange : ***==" + deleverUrl + "==***");
  Agent::Brevon_GiftExchange(giftCode, deleverUrl, extendParams);
}
void SDKUtils::SDKOpenWebView(Text url) {
  Console::Write(LogType::Log, "SDKOpenWebView打开网页=" + url);
  Agent::OpenWebViewNative(url, 0, 0, "0");
}
void SDKUtils::SDKOpenPrivacyProtocol() {
  Agent::Brevon_ShowPrivacyProtocol();
  // Raised as soon as the request is made, not when the player has answered. The answer comes to
  // OnCustomCallbackFunc as "ShowPrivacyProtocol".
  InvokeEach(SDKUtilsFacade::OnOpenPrivacyProtocol);
}
void SDKUtils::CloseAccountWithUserInfo() { Agent::Brevon_CloseAccountWithUserInfo(""); }
void SDKUtils::SDKShowAppReview() { Agent::ShowAppReview(); }
void SDKUtils::SDKChangeLangue(Text language) { Agent::SetLanguage(language); }
void SDKUtils::NetworkDiagnosis(Text checkTargetArray, Text extParams, Text isDisplay) {
  Agent::Brevon_NetworkDiagnosis(checkTargetArray, extParams, isDisplay);
}
void SDKUtils::ExitGame(bool) { Agent::Brevon_ExitGame(0); }
void SDKUtils::SDKSendGameInfoLog(Text logID, Text logKey, Text jsonParams) {
  Agent::Brevon_SendGameInfoLog(logID, logKey, jsonParams);
}

// The direct reply of the account requests from here to SDKModifyEmailPwd is dropped, so a caller
// learns the result only from the bind, unbind, switch and e-mail events.
void SDKUtils::SDKBindThirdAccount(Text accountType) { Channel("API_bindThirdAccount", {{"accountType", accountType}}); }
void SDKUtils::SDKUnBindThirdAccount(Text accountType) { Channel("API_unBindThirdAccount", {{"accountType", accountType}}); }
void SDKUtils::SDKSwitchThirdAccount(Text accountType) { Channel("API_switchThirdAccount", {{"accountType", accountType}}); }
// The address is called "email" here and "emailName" in the e-mail requests below, so the tables
// can't share one helper without changing what the SDK receives.
void SDKUtils::SDKSendEmailCode(Text email, Text usage) { Channel("API_sendEmailCode", {{"email", email}, {"usage", usage}}); }
void SDKUtils::SDKBindEmailAccount(Text email, Text pwd, Text code) {
  Channel("API_bindEmailAccount", {{"emailName", email}, {"pwd", pwd}, {"code", code}});
}
void SDKUtils::SDKUnBindEmailAccount(Text email, Text code) {
  Channel("API_unBindEmailAccount", {{"emailName", email}, {"code", code}});
}
void SDKUtils::SDKSwitchEmailAccount(Text email, Text pwd) {
  Channel("API_switchEmailAccount", {{"emailName", email}, {"pwd", pwd}});
}
void SDKUtils::SDKResetEmailPwd(Text email, Text code) { Channel("API_resetEmailPwd", {{"emailName", email}, {"code", code}}); }
void SDKUtils::SDKModifyEmailPwd(Text email, Text oldPwd, Text newPwd) {
  Channel("API_modifyEmailPwd", {{"emailName", email}, {"oldPwd", oldPwd}, {"newPwd", newPwd}});
}

void SDKUtils::SDKSkuDetails(const std::vector<std::string>& ids) {
  std::string json;
  try {
    // The ids become a JSON array, such as ["a","b"]. dump throws on text that isn't valid UTF-8;
    // json then stays empty and the request still goes out with it.
    json = nlohmann::json(ids).dump();
  } catch (const nlohmann::json::exception& error) {
    Console::Write(LogType::Log, std::string("SDKGetRechargePriceInfo ") + error.what());
  }
  Agent::Brevon_Channel_Spreads(SDK_FUNC_Channel_SKUDETAILS, json);
}
void SDKUtils::SDKGetRechargePriceInfo(const std::vector<std::string>& ids) {
  // An empty list makes no request, and so no OnGetSkuDetails follows from it.
  if (!ids.empty()) SDKSkuDetails(ids);
}

void SDKUtils::SDKCheckGooglePreRegistrationCode(Text gift) {
  const std::string reply = Channel(SDK_FUNC_Channel_CHECKGOOGLEPREREGISTRATIONCODE, {{"pregift", gift}});
  // With no direct answer no event is raised here. A reply that can't be parsed is logged and
  // counts as false, so listeners hear something whenever there was a reply.
  if (reply.empty()) return;
  auto table = Utils::ParseTable(reply);
  if (!table) Console::Write(LogType::Error, "[SDKUtils] the reply to CheckGooglePreRegistrationCode is no JSON object");
  // table is tested first because it must not be dereferenced when parsing failed. Only a result
  // of 1 gives true.
  InvokeEach(SDKUtilsFacade::OnCheckGooglePreRegistrationCode, table && Utils::Number(*table, "result") == 1);
}
void SDKUtils::SDKConsumeGooglePreRegistrationCode(const std::optional<Utils::JsonTable>& info) {
  // Without info the argument is the JSON word null, not an empty string. OnSDKSpreadsCallback
  // takes the answer.
  Agent::Brevon_Channel_Spreads(SDK_FUNC_Channel_CONSUMEGOOGLEPREREGISTRATIONCODE, info ? Utils::ToJson(*info) : "null");
}
void SDKUtils::SDKOpenAIHelpFAQ(Text jsonParam) { Agent::Brevon_Channel_Spreads("aihelp_openFAQs", jsonParam); }
void SDKUtils::SDKOpenHelpShiftFAQ() { Agent::Brevon_Channel_Spreads(SDK_FUNC_OPEN_FAQ, ""); }

std::string SDKUtils::SDKGetServiceId() { return Kept(_serviceId, Agent::Brevon_GetServiceId); }
std::string SDKUtils::SDKGetOPId() { return Kept(_opid, Agent::Brevon_GetOpId); }
std::string SDKUtils::SDKChannelId() { return Kept(_channelid, Agent::Brevon_GetChannelId); }
std::string SDKUtils::SDKGetAdjustAdid() {
  if (_adjustAdid.empty()) _adjustAdid = Channel("getAdjustAdid", {});
  // "VOID" is the answer for no id yet. Clearing it makes the caller see "" and the next call ask
  // again, where otherwise the word would be kept as the id.
  if (_adjustAdid == "VOID") _adjustAdid.clear();
  return _adjustAdid;
}
// Asked anew on each call, unlike the ids above, so a changed locale shows at once.
std::string SDKUtils::SDKGetLocaleId() { return Agent::Brevon_GetLocaleId(); }
std::string SDKUtils::GetAppsflyerIdId() { return AskedOr("getAppsFlyerID", appsflyerId); }
std::string SDKUtils::GetAppInstanceId() { return AskedOr("getAppInstanceId", appInstanceId); }
// Only the exact answer "1" means bound; an empty reply counts as not bound.
bool SDKUtils::getAccountIsBind() { return Channel("us_checkBindAccount", {}) == "1"; }
bool SDKUtils::getAccountIsBindEmail() { return Channel("us_checkBindEmailAccount", {}) == "1"; }

}  // namespace ZarnThird
