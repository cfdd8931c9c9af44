#pragma once
// The game's way to the publisher's SDK and to the makers' device bridge. What the SDK answers is read here and raised in
// SDKUtilsFacade. Main thread only.
#include <set>
#include <string>
#include <unordered_map>

#include "host/objects/Component.h"
#include "platform/ISDKUtils.h"
#include "util/codecs/JsonTable.h"

struct CallbackParameter;

namespace ZarnThird {

class SDKUtils : public host::Component {
  DESCRIBE_AS("ZarnThird.SDKUtils", SDKUtils, host::Component)

 public:
  using Text = const std::string&;

  // Made when first asked for; outlives scene loads.
  static SDKUtils& Inst();

  // Starts the publisher's SDK; BrevonSDK::Facade::EventInitSuccess or EventInitFail follow. Once is enough: `force` is
  // for those who need it again. Each success begins the analytics anew, without what TracePropAfterLogin held.
  void InitSDK(bool force = false);
  void RegSDKAction();
  void UnRegSDKAction();
  void SetLogs(int open);
  void InitWebview(const Utils::JsonTable&) {}  // the phone's needs no setting up

  // Both throw for what is no Base64. None for what holds no JSON object.
  static std::string UnBase64String(Text text);
  static std::optional<Utils::JsonTable> DecodeOriginData(Text text) { return Utils::ParseTable(UnBase64String(text)); }

  // What the SDK told. Empty until it did.
  std::string userId, appId, androidId, deviceRam, appsflyerId, appInstanceId;
  bool SDKInit = false;

  static constexpr int SDK_BINDINGTYPE_FACEBOOK = 1, SDK_BINDINGTYPE_GOOGLE = 2, SDK_BINDINGTYPE_TWITTER = 3,
                       SDK_BINDINGTYPE_VK = 4, SDK_BINDINGTYPE_EMAIL = 5, SDK_BINDINGTYPE_APPLE = 6;

  // Requests (SDKUtils_Requests.cpp). What comes of them is raised in SDKUtilsFacade.
  void SDKLogin();
  void SDKLogout();
  void SDKSwitchUser();
  void SDKRecharge(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes, Text gameUrl,
                   Text extendParams);
  void SDKGoCenter();
  void SDKSendUserInfo(int type, const Utils::JsonTable& info);
  void SDKEnterServiceQuestion();
  void SDKOpenHelpShiftService(Text tags);
  void SDKGiftExchange(Text giftCode, Text deleverUrl, Text extendParams);
  void SDKOpenWebView(Text url);
  void SDKOpenPrivacyProtocol();
  void CloseAccountWithUserInfo();
  void SDKShowAppReview();
  void SDKChangeLangue(Text language);
  void NetworkDiagnosis(Text checkTargetArray, Text extParams, Text isDisplay);
  void ExitGame(bool isRestart);
  void SDKSendGameInfoLog(Text logID, Text logKey, Text jsonParams);

  // Those that only some channels have.
  void SDKBindThirdAccount(Text accountType);
  void SDKUnBindThirdAccount(Text accountType);
  void SDKSwitchThirdAccount(Text accountType);
  void SDKSendEmailCode(Text email, Text usage);
  void SDKBindEmailAccount(Text email, Text pwd, Text code);
  void SDKUnBindEmailAccount(Text email, Text code);
  void SDKSwitchEmailAccount(Text email, Text pwd);
  void SDKResetEmailPwd(Text email, Text code);
  void SDKModifyEmailPwd(Text email, Text oldPwd, Text newPwd);
  void SDKSkuDetails(const std::vector<std::string>& ids);
  void SDKGetRechargePriceInfo(const std::vector<std::string>& ids);  // the same, but asks nothing for no ids
  void SDKCheckGooglePreRegistrationCode(Text gift);
  void SDKConsumeGooglePreRegistrationCode(const std::optional<Utils::JsonTable>& info = {});
  void SDKOpenAIHelpFAQ(Text jsonParam);
  void SDKOpenHelpShiftFAQ();

  // Queries. The first four are kept once the SDK knows them.
  std::string SDKGetServiceId();
  std::string SDKGetOPId();
  std::string SDKChannelId();
  std::string SDKGetAdjustAdid();
  std::string SDKGetLocaleId();
  std::string GetAppsflyerIdId();
  std::string GetAppInstanceId();
  bool getAccountIsBind();
  bool getAccountIsBindEmail();
  Text GetUserId() const { return userId; }
  Text GetAndroidId() const { return androidId; }
  Text GetAppId() const { return appId; }
  Text GetGAId() const { return _gaid; }
  Text GetDeviceRam() const { return deviceRam; }

  // Events for the publisher's marketing (SDKUtils_Events.cpp). Each key goes out once, but for those in
  // ReportSDKSendEventKey.
  static constexpr const char *AD_POINT_OPEN = "open", *AD_POINT_REGISTRATION = "registration", *AD_POINT_LOGIN = "login",
                              *AD_POINT_CHECKVERSION = "custom_check_version", *AD_POINT_STARLOAD = "custom_update_begin",
                              *AD_POINT_CITYLEVEL = "custom_city_level_", *AD_POINT_PURCHASE = "purchase",
                              *AD_POINT_RECHARGE_FIRST = "custom_first_purchase", *AD_POINT_RECHARGE_START = "custom20",
                              *AD_POINT_RECHARGE_COUNT = "custom9", *AD_POINT_TUTORIALCOMPLETE = "custom_tutorial_complete",
                              *AD_POINT_JOINALLIANCE = "custom_join_alliance", *AD_POINT_D2LOGIN = "custom_d2_login";
  static std::set<std::string> ReportSDKSendEventKey;
  void SDKSendEventLog(Text key, Utils::JsonTable& info);  // adds who the player is to it
  void SDKSendEventLog(Text key, Utils::JsonTable&& info = {}) { SDKSendEventLog(key, info); }
  void SDKSendCityLevelLog(int level);  // of the levels below 21, and of 25
  void ClearSDKEventLogSign() { _adPointSign.clear(); }

  void AnalyticsIdentify(Text firstId);
  void AnalyticsTrack(Text eventName, Text strLogs, const Utils::JsonTable& gameLogs = {});
  void AnalyticsLogin(Text serverId_RoleId);
  void AnalyticsLogout();
  void AnalyticsTimeEventStart(Text eventName);
  void AnalyticsTimeEventEnd(Text eventName, const Utils::JsonTable& logs);
  static std::string EventDicToString(const Utils::JsonTable& logs);  // "a=1,b=2"

  // Testers can see every event in the log.
  bool IsShowTraceLog();
  void IsShowTraceLog(bool show);
  static void WriteEventLog(Text key, Text eventName, Text info = "");
  static void CloseEventLog() {}  // the lines have no file of their own

  // The device (SDKUtils_Device.cpp). Only functions that the bridge lists are called; the others read as empty.
  static constexpr const char *SDK_FUNC_OPENNOTIFICATION = "openNotification", *SDK_FUNC_JUMPAPP = "jumpApp",
                              *SDK_FUNC_GETMETHODS = "getSupportedMethods", *SDK_FUNC_GETGAID = "getGAID",
                              *SDK_FUNC_GETMAC = "getNewMac", *SDK_FUNC_GETIMEI = "getIMEI",
                              *SDK_FUNC_ISNOTIFICATIONENABLED = "isNotificationEnabled",
                              *SDK_FUNC_GETNETWORKOPERATORNAME = "getNetworkOperatorName", *SDK_FUNC_GETCOUNTRY = "getCountry",
                              *SDK_FUNC_ISSIMULATOR = "isSimulator", *SDK_FUNC_GETFREEMEM = "getFreeMem",
                              *SDK_FUNC_CHECKGOOGLEPREREGISTRATIONCODE = "checkGooglePreRegistrationCode",
                              *SDK_FUNC_CONSUMEGOOGLEPREREGISTRATIONCODE = "consumeGooglePreRegistrationCode",
                              *SDK_FUNC_OPEN_SERVICE_DIALOG = "helpShift_openServiceDialog";
  static constexpr const char *SDK_FUNC_EVENT_IDENTIFY = "AnalyticsIdentify", *SDK_FUNC_EVENT_TRACK = "AnalyticsTrack",
                              *SDK_FUNC_EVENT_LOGIN = "AnalyticsLogin", *SDK_FUNC_EVENT_LOGOUT = "AnalyticsLogout",
                              *SDK_FUNC_EVENT_START = "AnalyticsTimeEventStart", *SDK_FUNC_EVENT_END = "AnalyticsTimeEventEnd";
  // These are functions of the publisher's channel.
  static constexpr const char *SDK_FUNC_OPEN_FAQ = "helpShift_openFAQs", *SDK_FUNC_Channel_SKUDETAILS = "SkuDetails",
                              *SDK_FUNC_Channel_CHECKGOOGLEPREREGISTRATIONCODE = "CheckGooglePreRegistrationCode",
                              *SDK_FUNC_Channel_CONSUMEGOOGLEPREREGISTRATIONCODE = "ConsumeGooglePreRegistrationCode";
  std::unique_ptr<ISDKUtils> utils = std::make_unique<SDKUtils_android>();
  void RefreshFuncList();
  bool CheckHaveFunc(Text funcName);
  // False where the bridge has no such function.
  bool BaseCall(Text funcName, const std::optional<host::JavaArg>& obj = {});
  bool BaseCall(Text funcName, const host::JavaArg& obj1, const host::JavaArg& obj2);
  std::string SDKGetGAID();
  std::string SDKMAC();
  std::string SDKIMEI();
  std::string SDKIsNotificationEnabled();  // "-1" for unknown
  void SDKOpenNotification(bool showTips);
  std::string SDKGetNetworkOperatorName();
  std::string SDKGetCountry();
  bool SDKIsSimulator();
  float SDKGetFreeMem();  // MB; -1 for unknown
  bool SDKJumpApp(Text pkgName, Text uri);

  // The SDK's answers (SDKUtils_Replies.cpp), also for those who get them another way.
  void SDKInitSuccess(Text reply);
  void SDKInitFail(Text reply);
  void OnSDKLoginSuccess(Text reply);
  void OnSDKLoginFail(Text reply);
  void OnSDKLoginCancel(Text reply);
  void OnSDKLogoutSuccess(Text reply);
  void OnSDKLogoutFail(Text reply);
  void OnSDKLogoutCancel(Text reply);
  void OnSDKRechargeSuccess(Text reply);
  void OnSDKRechargeFail(Text reply);
  void OnSDKRechargeCancel(Text reply);
  void OnSDKSwitchUserSuccess(Text reply);
  void OnSDKSwitchUserFail(Text reply);
  void OnSDKGiftCodeSuccess(Text reply);
  void OnSDKGiftCodeFail(Text reply);
  void OnEventAccountBindSucc(Text reply);
  void OnSDKEmailBindSuccess(Text reply);
  void OnSDKEmailBindFail(Text reply);
  void OnSDKResetEmailPwdSuccess(Text reply);
  void OnSDKResetEmailPwdFail(Text) {}
  void OnSDKBindThirdAccountSuccess(Text reply);
  void OnSDKBindThirdAccountFail(Text reply);
  void OnSDKUnBindThirdAccountSuccess(Text reply);
  void OnSDKUnBindThirdAccountFail(Text reply);
  void OnSDKUnBindEmailAccountSuccess(Text reply);
  void OnSDKUnBindEmailAccountFail(Text reply);
  void OnSDKModifyEmailPwdSuccess(Text reply);
  void OnSDKModifyEmailPwdFail(Text reply);
  void OnSDKSendEmailCodeSuccess(Text reply);
  void OnSDKSendEmailCodeFail(Text reply);
  void OnSDKSpreadsCallback(Text reply);
  void OnSDKNotificationDialogOver(Text result);
  void OnSDKExitGame(Text tips);  // "1" asks the SDK to end the game, everything else ends it at once
  void OnSDKConfigurationChanged(Text) {}
  void OnSDKJsonParseFail(Text error);
  bool OnCustomCallbackFunc(const CallbackParameter& parameter);
  void UpdateBaseDeviceInfo(Text json);
  void UpdateBaseAppInfo(Text json);

 private:
  std::string AskOnce(std::string& answer, Text funcName);

  std::unordered_map<std::string, int> _funcList;
  std::set<std::string> _adPointSign;  // keys that went out
  std::string _gaid, _adjustAdid, _serviceId, _opid, _channelid, _imei, _mac, _isEmulator = "-1";
  int _isShowTraceLog = -1;
};

}  // namespace ZarnThird
