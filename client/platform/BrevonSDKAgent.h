#pragma once
// The calls to the publisher's SDK. What it answers later comes through BrevonSDK::Facade. Main thread only; without the
// SDK's activity nothing happens, and what is asked for is empty.
#include <string>

#include "host/base/Ref.h"
#include "util/codecs/JsonTable.h"

class BrevonSDKListener;

namespace BrevonSDK {

struct AndroidAgent {
  static constexpr std::string_view DeviceGroupId_Android = "0000";
  // The SDK's activity as text; kept once it is there.
  static const std::string& Activity();
  static std::string _activity;
};

// What the SDK's texts and numbers stand for.
struct BvsdkLogType {
  static constexpr int sError = 0, sWarning = 1, sInfo = 2;
};
struct GameInfo {
  static constexpr std::string_view GameType_Online = "1", GameType_Console = "2";
};
struct CurrencyType {
  static constexpr std::string_view RMB = "1", USD = "2";
};
struct Locale {
  static constexpr std::string_view ru_RU = "ru_RU", fr_FR = "fr_FR", de_DE = "de_DE", es_ES = "es_ES", pt_BR = "pt_BR",
                                    en_GB = "en_GB", it_IT = "it_IT", zh_HK = "zh_HK", th_TH = "th_TH", in_ID = "in_ID",
                                    ko_KR = "ko_KR", ja_JP = "ja_JP", tr_TR = "tr_TR", zh_CN = "zh_CN", en_PH = "en_PH",
                                    en_SG = "en_SG", zh_MY = "zh_MY", en_XX = "en_XX", vi_VN = "vi_VN";
};

}  // namespace BrevonSDK

class BrevonSDKAgent : public BrevonSDK::AndroidAgent {
 public:
  using Text = const std::string&;

  static int isOpenLogs;
  static bool bInitialized;
  static Ref<BrevonSDKListener> listener;  // from Brevon_Prepare on

  // In this order. The same table goes to both: Prepare adds to it. A second Init needs "force" = "1".
  static void Brevon_SetLogs(int open);
  static void Brevon_Prepare(Utils::JsonTable& initParams);
  static void Brevon_Init(const Utils::JsonTable& initParams);
  static void OnApplicationQuit();

  static void Brevon_Login();
  static void Brevon_Logout();
  static void Brevon_SwitchAccount();
  static void Brevon_GoCenter();
  static void Brevon_CloseAccountWithUserInfo(Text accountjson);
  static void Brevon_CodeScanner(Text json);

  static void Brevon_Pay(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes, Text Gameurl,
                         Text jsonExtendParams);
  static void Brevon_RestorePayments(Text propId);
  static void Brevon_GiftExchange(Text giftCode, Text deleverUrl, Text extendParams);
  static void Brevon_GetPromotionCode(Text gameUrl);  // only logs: the phone's SDK has no such codes

  static void Brevon_SetGameInfo(int type, Text jsonParams);
  static void Brevon_SendGameInfoLog(Text logID, Text logKey, Text jsonParams);
  static void Brevon_SendAnalyticsInfoLog(Text logKey, Text jsonParams);

  // A function that only some channels have.
  static std::string Brevon_Channel_Spreads(Text id, Text jsonExtendParams);
  static void Brevon_ShowAdvertisement() { Brevon_Channel_Spreads("ShowRewardedAd", "{}"); }
  static void ShowToolBar(Text jsonExtendParams) { Brevon_Channel_Spreads("ShowToolBar", jsonExtendParams); }
  static void HideToolBar() { Brevon_Channel_Spreads("HideToolBar", "{}"); }
  static bool ShowAppReview() {
    Brevon_Channel_Spreads("showAppReview", "{}");
    return true;
  }

  static std::string Brevon_GetServiceId();
  static std::string Brevon_GetChannelId();
  static std::string Brevon_GetChannelName();
  static std::string Brevon_GetDeviceGroupId();
  static std::string Brevon_GetLocaleId();
  static std::string Brevon_GetOpId();
  static std::string Brevon_GetServiceCode();
  static std::string Brevon_GetSDKVersion();
  static std::string Brevon_GetEnableInterface();
  // What the reply of the last one says; flags that it doesn't name stay.
  static void CheckEnableInterface(Text json, bool& hasLogout, bool& hasSwitchAccount, bool& hasUserCenter);

  static void Brevon_EnterServiceQuestion();
  static void Brevon_CheckHasNotice();
  static void Brevon_ShowNotice();
  static void Brevon_ShowUserProtocol();
  static void Brevon_ShowPrivacyProtocol();
  static void Brevon_ShowBBS(Text jsonStr);
  static void Brevon_Share(Text jsonParams);
  static void Brevon_ShareImage(Text shareType, Text image, Text content = "", Text imageUrl = "", Text title = "");
  static void Brevon_ShareLink(Text shareType, Text link, Text content = "", Text imageUrl = "", Text title = "");
  static void SetLanguage(Text locale);
  static void Brevon_NetworkDiagnosis(Text checkTargetArray, Text extParams, Text isDisplay);
  static void Brevon_ExitGame(int tips);

  // In the game's own web view where there is one. A size of 0 is the screen's. Both can always be closed.
  static void OpenWebView(Text url, int w = 0, int h = 0, Text bclose = "0");
  static void OpenWebViewLogin(Text url, Text /*config*/) { OpenWebView(url); }
  static void OpenWebViewNative(Text url, int w = 0, int h = 0, Text bclose = "0");
  static void CloseWebView();
  static void OpenSystemBrowser(Text url);

  // The phone's SDK needs none of these.
  static void OpenAntiAddiction() {}
  static void Agreement(int /*type*/) {}
  static void GetOpenId() {}
};
