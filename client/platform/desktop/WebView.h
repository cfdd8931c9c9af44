#pragma once
// The game's own holder of a web page on a phone, for BrevonSDK::Facade::webviewMobile. Its scene object owns it, so that
// pointer must not delete.
#include "host/phone/WebPage.h"
#include "platform/Facade.h"
#include "platform/desktop/BrevonLoading.h"

class WebView : public host::Component, public BrevonSDK::IMobileWebview {
  DESCRIBE(WebView, host::Component)

 public:
  // Made of the built-in template "WebView" when first asked for; none without that.
  static WebView* GetInstance();
  static Ref<host::GameObject> channel;

  Ref<host::WebPage> mobileWebview;
  Ref<BrevonLoading> mBrevonLoading;

  void OpenURL(const std::string& url, host::Camera* camera, int baseW, int baseH) override;
  void CloseURL() override;
  void startloading();
  void hideloading();

  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override { hideloading(); }
  void OnDestroy() override;

 private:
  void Show(bool show);

  static Ref<WebView> _instance;
};
