#pragma once
// The publisher's pages on a desktop. Showing one writes its address to BrevonLog; whoever draws it reports here what came
// of it, which closes WindowSDKWebView and is raised in BrevonSdkCallBack.
#include "host/objects/Component.h"

class BrevonLoginView : public host::Component {
  DESCRIBE(BrevonLoginView, host::Component)

 public:
  void LoginSuccess(const std::string& data);  // a failure where that names no user
  void LoginCancel();
  void LoginFail(int code, const std::string& description);
};

class BrevonSdkWebView : public BrevonLoginView {
  DESCRIBE(BrevonSdkWebView, BrevonLoginView)

 public:
  void showWebView(const std::string& config);
  void showWebView(const std::string& url, const std::string& config);
};

class BrevonSdkWebMidView : public BrevonLoginView {
  DESCRIBE(BrevonSdkWebMidView, BrevonLoginView)

 public:
  int width = 0, height = 0;  // for whoever draws it

  void showWebView(const std::string& url, int width, int height);
  void LoginQuit();
  void SetCloseBtn(const std::string& /*bclose*/) {}  // the page has its own
};

class BrevonSdkPayWebView : public host::Component {
  DESCRIBE(BrevonSdkPayWebView, host::Component)

 public:
  void showWebView(const std::string& config);
  void PaySuccess(const std::string& ssid, const std::string& pbid);
  void PayFail(const std::string& ssid, const std::string& pbid);
};

class BrevonSdkNoticeWebView : public host::Component {
  DESCRIBE(BrevonSdkNoticeWebView, host::Component)

 public:
  void showWebView(const std::string& config);
};
