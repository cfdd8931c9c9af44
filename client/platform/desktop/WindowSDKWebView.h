#pragma once
// Opens and closes the publisher's login, pay and notice pages on a desktop. The hot-update half fills in the ids and
// addresses and puts it into BrevonSDK::Facade; its scene object owns it, so that pointer must not delete. Main thread only.
#include "platform/Facade.h"
#include "platform/desktop/BrevonLoading.h"
#include "platform/desktop/PageViews.h"

class WindowSDKWebView : public host::Component, public BrevonSDK::IPCWebview {
  DESCRIBE(WindowSDKWebView, host::Component)

 public:
  using Text = const std::string&;

  struct NoticeResultData {
    struct CheckData {
      std::string noticeSwitch;
    };
    std::string status, errorDesc, errorCode;
    std::optional<CheckData> data;
  };

  // Made when first asked for; outlives scene loads.
  static WindowSDKWebView* GetInstance();
  static Ref<host::GameObject> channel;

  Ref<BrevonSdkWebView> mWebView;
  Ref<BrevonSdkWebMidView> mWebMidView;
  Ref<BrevonSdkPayWebView> mPayWebView;
  Ref<BrevonSdkNoticeWebView> mNoticeWebView;
  Ref<BrevonLoading> mBrevonLoading;
  bool isLogin = false, isPay = false, isNotice = false;
  std::string initUrl, serviceId, channelId, opid, deviceGroupId, localeId, initUserUrl, initPayUrl, pageInitJson;
  std::string pagePayJson, userId;

  void BrevonLogin(Text url, Text config) override;
  void BrevonLogin();
  // A side of 0 or less is the screen's.
  void BrevonOpenUrl(Text url, int w, int h, Text bclose = "0") override;
  void BrevonPCPay(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes, Text Gameurl,
                   Text ExtendParams, Text serverId, Text roleId, Text roleName, Text rolelv, Text roleviplv);
  void BrevonPcNotice(Text gameVersion);
  // Brevon_CheckNotice follows, unless the user centre can't be reached.
  void checkBrevonPcNotice(Text gameVersion);
  void close() override;

  void setUserId(Text userid);
  void startloading();
  void hideloading();

  // What the pages are told in their address; the last one is plain JSON, for the user centre.
  std::string sdkInitConfigDataCombination(Text gameVersion) const;
  std::string sdkConfigDataCombination() const;
  std::string sdkPayConfigDataCombination(std::array<std::string, 13> order) const;  // as BrevonPCPay takes it
  std::string sdkCheckNoticeDataCombination(Text gameVersion) const;

 protected:
  void Awake() override;
  void Start() override;
  void OnDestroy() override;

 private:
  void OpenLogin();

  static Ref<WindowSDKWebView> _instance;
};
