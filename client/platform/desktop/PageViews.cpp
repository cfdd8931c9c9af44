/*
 * Logs the address of a page that is to be shown and passes on what came of it. showWebView builds
 * or takes the address and writes it to BrevonLog; an outcome method later closes WindowSDKWebView
 * first and raises its BrevonSdkCallBack event second. The order matters: a handler that opens the
 * next page from the callback would otherwise have it closed again straight away.
 */
#include "platform/desktop/PageViews.h"

#include "host/base/Log.h"
#include "platform/CallbackParameter.h"
#include "platform/desktop/BrevonLog.h"
#include "platform/desktop/BrevonSdkCallBack.h"
#include "platform/desktop/DesktopSettings.h"
#include "platform/desktop/WindowSDKWebView.h"

namespace {

using Text = const std::string&;

// For the route "login/qrcode" this ends in "index.html#/login/qrcode?pageInit=", left open so
// that the caller can append its encoded config.
std::string Page(Text route) { return DesktopSettings::PCSDK_PAGE_HOST + "/v2/pcsdk/index.html#/" + route + "?pageInit="; }
void Show(Text view, Text url) { BrevonLog::Log(view + " showWebView url= " + url); }
void Close() { WindowSDKWebView::GetInstance()->close(); }

}  // namespace

REGISTER(BrevonSdkWebView);
REGISTER(BrevonSdkWebMidView);
REGISTER(BrevonSdkPayWebView);
REGISTER(BrevonSdkNoticeWebView);

void BrevonLoginView::LoginSuccess(Text data) {
  auto reply = Utils::ParseTable(data);
  auto user = reply ? BrevonSDK::Written(*reply, "userId") : std::nullopt;
  if (!user) {
    host::Console::Write(host::LogType::Error, "BrevonSdkWebView  the login page's reply is no JSON object with a userId");
    // LoginFail closes the page itself, so this path needs no Close() of its own.
    return LoginFail(-1, "登录数据异常");
  }
  // The log gets the masked text, while the callback below gets the reply whole.
  BrevonLog::Log("BrevonSdkWebView  LoginSuccess data = " + BrevonSDK::Masked(data));
  // Stored before the callback, so that an order placed from there already carries the user.
  WindowSDKWebView::GetInstance()->setUserId(*user);
  Close();
  BrevonSdkCallBack::Brevon_LoginSuccess(data);
}

void BrevonLoginView::LoginCancel() {
  Close();
  BrevonSdkCallBack::Brevon_LoginCancel();
}

void BrevonLoginView::LoginFail(int code, Text description) {
  Close();
  BrevonSdkCallBack::Brevon_LoginFail(code, description);
}

void BrevonSdkWebView::showWebView(Text config) { showWebView(Page("login/qrcode"), config); }
// The two are joined with nothing between, so url has to end where the config belongs, as Page()
// does with "?pageInit=".
void BrevonSdkWebView::showWebView(Text url, Text config) { Show("BrevonSdkWebView", url + config); }

void BrevonSdkWebMidView::showWebView(Text url, int width, int height) {
  this->width = width;
  this->height = height;
  Show("BrevonSdkWebView", url);
}

void BrevonSdkWebMidView::LoginQuit() {
  Close();
  host::Console::Write(host::LogType::Error, "退出游戏2");
  BrevonSdkCallBack::Brevon_LoginQuit();
}

// The order is nothing for a log.
void BrevonSdkPayWebView::showWebView(Text) { Show("BrevonSdkPayWebView", Page("pay/qrcode_pay") + "***"); }

void BrevonSdkPayWebView::PaySuccess(Text ssid, Text pbid) {
  BrevonLog::Log("BrevonSdkPayWebView PaySuccess ssid = " + ssid + ", pbid =" + pbid);
  Close();
  BrevonSdkCallBack::PaymentSuccess("101", ssid, pbid);
}

void BrevonSdkPayWebView::PayFail(Text ssid, Text pbid) {
  BrevonLog::Log("BrevonSdkPayWebView PayFail ssid = " + ssid);
  Close();
  BrevonSdkCallBack::PaymentFail("102", ssid, pbid);
}

void BrevonSdkNoticeWebView::showWebView(Text config) { Show("BrevonSdkNoticeWebView", Page("prompt_notice") + config); }
