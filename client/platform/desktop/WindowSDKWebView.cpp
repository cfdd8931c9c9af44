/*
 * Opens the publisher's login, pay and notice pages from one object that outlives scene changes,
 * and asks the user centre whether notices are switched on. An opening method adds or reuses a
 * view component, activates the object and hands the view its config, which is JSON wrapped in
 * Base64 and then URL-escaped. The view reports its outcome by way of close(), which resets the
 * flags and views for the next opening. The user id stored at login goes into later orders, so
 * login has to come before payment.
 */
#include "platform/desktop/WindowSDKWebView.h"

#include "host/base/Base64.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/device/Screen.h"
#include "host/objects/Scene.h"
#include "host/web/UrlEscape.h"
#include "host/web/WebRequest.h"
#include "platform/desktop/BrevonLog.h"
#include "platform/desktop/BrevonSdkCallBack.h"
#include "platform/desktop/DesktopSettings.h"

namespace {

using Utils::JsonTable;
using Notice = WindowSDKWebView::NoticeResultData;

// Counts from zero through the list that BrevonPCPay builds: propId is 0, roleId 9, roleName 10.
// Reordering that list means changing this as well.
constexpr size_t kRoleName = 10;  // of an order's texts

void Log(const std::string& message) { BrevonLog::Log(message); }
void FailLogin() { BrevonSdkCallBack::Brevon_LoginFail(-1, "配置参数异常"); }
// Base64 may hold "+", "/" and "=", which have meanings of their own in an address, hence the
// escaping. "{}" becomes "e30=" first, and then its "=" is escaped.
std::string Encoded(const std::string& json) { return host::UrlEscape(host::ToBase64(json)); }

// Hands the JSON back so that builders can log and encode in one expression. The text is logged in
// full, so private values have to be masked before they come here.
std::string Logged(const std::string& builder, const JsonTable& config) {
  std::string json = Utils::ToJson(config);
  Log(" " + builder + "  " + json);
  return json;
}

// Empty for a reply that is no JSON object. A reply without a "data" table still gives a notice,
// with its data unset.
std::optional<Notice> ReadNotice(const std::string& reply) {
  auto table = Utils::ParseTable(reply);
  if (!table) return {};
  Notice notice{Utils::Text(*table, "status"), Utils::Text(*table, "errorDesc"), Utils::Text(*table, "errorCode")};
  if (auto data = Utils::Table(*table, "data")) notice.data = {Utils::Text(*data, "noticeSwitch")};
  return notice;
}

void OnNoticeSwitch(host::WebRequest& request) {
  // A failed request ends in the log, without raising Brevon_CheckNotice.
  if (request.Result() != host::WebResult::Success) return Log(" getNoticeSwitch  error=" + request.Error());
  Log(" getNoticeSwitch  checkData =" + request.Text());
  auto notice = ReadNotice(request.Text());
  const bool answered = notice && notice->status == "1";
  if (answered && notice->data) {
    Log(" analysisNoticeCheckData  noticeSwitchData =" + notice->data->noticeSwitch);
    return BrevonSdkCallBack::Brevon_CheckNotice(notice->data->noticeSwitch);
  }
  // Status "1" without data is logged as an error, as is an unreadable reply. Any other status is
  // an ordinary refusal and goes unlogged here; all three cases report "0".
  if (!notice || answered) host::Console::Write(host::LogType::Error, " getNoticeSwitch  the reply is no JSON object with data");
  BrevonSdkCallBack::Brevon_CheckNotice("0");
}

}  // namespace

REGISTER(WindowSDKWebView);

Ref<WindowSDKWebView> WindowSDKWebView::_instance;
Ref<host::GameObject> WindowSDKWebView::channel;

WindowSDKWebView* WindowSDKWebView::GetInstance() {
  if (!_instance) {
    Log(" WindowSDKWebView GetInstance _instance ");
    channel = host::GameObject::Create("WindowSDKWebView");
    host::Scene::DontDestroyOnLoad(channel);
    _instance = channel->AddComponent<WindowSDKWebView>();
  }
  return _instance;
}

void WindowSDKWebView::Awake() {
  // Added before hideloading(), which does nothing while the pointer is null.
  mBrevonLoading = gameObject()->AddComponent<BrevonLoading>();
  hideloading();
}

void WindowSDKWebView::Start() { Log(" WindowSDKWebView start"); }

void WindowSDKWebView::OnDestroy() {
  // Cleared if the facade still points here, so that it isn't left with a destroyed object; a
  // successor is not touched.
  if (BrevonSDK::Facade::mBrevonSDK.get() == this) BrevonSDK::Facade::mBrevonSDK = nullptr;
}

void WindowSDKWebView::OpenLogin() {
  Log(" 打开Login webview ");
  // The new view is added first, then exchange stores it and gives the old one to Destroy. On a
  // first opening the old one is null.
  host::Destroy(std::exchange(mWebView, gameObject()->AddComponent<BrevonSdkWebView>()));
  // close() leaves the object inactive, so an opening has to switch it on again.
  gameObject()->SetActive(true);
  isLogin = true;
}

// Unlike the overload without arguments, this one doesn't look at isLogin: a login page that is
// already open is replaced.
void WindowSDKWebView::BrevonLogin(Text url, Text config) {
  Log(" WindowSDKWebView show  url = " + url + " ,config = " + config);
  if (url.empty()) return FailLogin();
  OpenLogin();
  mWebView->showWebView(url, config);
}

void WindowSDKWebView::BrevonLogin() {
  Log(Format(" WindowSDKWebView show  isLogin = {0}", isLogin));
  // A repeated call while the login page is open is dropped without a callback; close() makes the
  // next one count again.
  if (isLogin) return;
  if (initUserUrl.empty() || pageInitJson.empty()) return FailLogin();
  OpenLogin();
  mWebView->showWebView(pageInitJson);
}

void WindowSDKWebView::BrevonOpenUrl(Text url, int w, int h, Text) {
  Log(" BrevonOpenUrl show  url = " + url);
  if (url.empty()) return FailLogin();
  Log(" 打开Login BrevonOpenUrl ");
  host::Destroy(std::exchange(mWebMidView, gameObject()->AddComponent<BrevonSdkWebMidView>()));
  gameObject()->SetActive(true);
  // A size of zero or less means the screen's: 800 by 0 on a 1920 by 1080 screen gives 800 by
  // 1080.
  mWebMidView->showWebView(url, w > 0 ? w : host::Screen::Width(), h > 0 ? h : host::Screen::Height());
}

void WindowSDKWebView::BrevonPCPay(Text propId, Text chargeCash, Text currencyType, Text propName, Text propCount, Text propDes,
                                   Text Gameurl, Text ExtendParams, Text serverId, Text roleId, Text roleName, Text rolelv,
                                   Text roleviplv) {
  Log(Format(" BrevonPCPay show  isPay = {0}", isPay));
  // Set again only once the page really opens, so a refused order leaves it false. The line above
  // logs the state from before this order.
  isPay = false;
  pagePayJson = sdkPayConfigDataCombination({propId, chargeCash, currencyType, propName, propCount, propDes, Gameurl, ExtendParams,
                                             serverId, roleId, roleName, rolelv, roleviplv});
  if (initPayUrl.empty()) return BrevonSdkCallBack::PaymentFail("100", "", "");
  Log(" 打开Pay webview ");
  // A pay view that is still there is reused and shown the new order, where the login view would
  // be replaced.
  if (!mPayWebView) mPayWebView = gameObject()->AddComponent<BrevonSdkPayWebView>();
  gameObject()->SetActive(true);
  isPay = true;
  mPayWebView->showWebView(pagePayJson);
}

void WindowSDKWebView::BrevonPcNotice(Text gameVersion) {
  const std::string config = sdkInitConfigDataCombination(gameVersion);
  // The config has been built and logged by now even if the page is already open and this call
  // goes no further.
  if (isNotice) return;
  Log(" 打开notice webview ");
  // Nothing needs destroying here: close() drops the old view together with isNotice.
  mNoticeWebView = gameObject()->AddComponent<BrevonSdkNoticeWebView>();
  gameObject()->SetActive(true);
  isNotice = true;
  mNoticeWebView->showWebView(config);
}

void WindowSDKWebView::checkBrevonPcNotice(Text gameVersion) {
  const std::string json = sdkCheckNoticeDataCombination(gameVersion);
  Log(" getNoticeSwitch  postString=" + json);
  // The body is the JSON with URL escaping alone; the Base64 step belongs to the configs that go
  // into page addresses.
  auto request =
      host::WebRequest::Post(DesktopSettings::PCSDK_UCENTER_URL + "/ucenter2.0/entry/pageCommon.htm", host::UrlEscape(json));
  request->Timeout(10);
  request->Send({&OnNoticeSwitch});
}

// Views call this about themselves before raising their callback. userId is kept, as orders placed
// after the login page has gone still need it. A second call finds the views already null.
void WindowSDKWebView::close() {
  isLogin = isPay = isNotice = false;
  Log(" close  brevon sdk");
  hideloading();
  gameObject()->SetActive(false);
  // Forgotten at once: a page that is opened in this very frame gets a view that stays.
  host::Destroy(std::exchange(mWebView, nullptr));
  host::Destroy(std::exchange(mPayWebView, nullptr));
  host::Destroy(std::exchange(mNoticeWebView, nullptr));
}

void WindowSDKWebView::setUserId(Text userid) {
  userId = userid;
  Log(" setUserId =   " + userid);
}

void WindowSDKWebView::startloading() {
  if (mBrevonLoading) mBrevonLoading->Enabled(true);
}
void WindowSDKWebView::hideloading() {
  if (mBrevonLoading) mBrevonLoading->Enabled(false);
}

std::string WindowSDKWebView::sdkInitConfigDataCombination(Text gameVersion) const {
  return Encoded(
      Logged("sdkInitConfigDataCombination",
             {{"serviceId", serviceId}, {"deviceGroupId", deviceGroupId}, {"localeId", localeId}, {"gameVersion", gameVersion}}));
}

// Carries more than the init config: the channel, opid and both addresses, with initUserUrl sent
// under the key "ucenterUrl".
std::string WindowSDKWebView::sdkConfigDataCombination() const {
  return Encoded(Logged("sdkConfigDataCombination", {{"initUrl", initUrl},
                                                     {"serviceId", serviceId},
                                                     {"channelId", channelId},
                                                     {"opid", opid},
                                                     {"deviceGroupId", deviceGroupId},
                                                     {"localeId", localeId},
                                                     {"ucenterUrl", initUserUrl},
                                                     {"nativeLanguage", "zh_cn"}}));
}

// Takes the order by value, so cleaning the role name changes this copy and not the caller's.
std::string WindowSDKWebView::sdkPayConfigDataCombination(std::array<std::string, 13> order) const {
  // The player chose the name: a bar in it would shift who pays.
  std::ranges::replace(order[kRoleName], '|', ' ');
  std::string payData;
  // A bar follows each text, the last included. The 13 texts and the user id make 14 pieces, with
  // the user id as the 14th; a role name "A|B" left as it was would push it to 15th, so it goes in
  // as "A B".
  for (Text text : order) payData += text + "|";
  payData += userId + "|";

  JsonTable config{{"serviceId", serviceId},
                   {"channelId", channelId},
                   {"deviceGroupId", deviceGroupId},
                   {"localeId", localeId},
                   {"payData", "***"}};
  Log(" BrevonPCPay   Payjson = ***");
  Log(" BrevonPCPay   other info =serviceId " + serviceId + "channelId" + channelId + "deviceGroupId" + deviceGroupId + "localeId" +
      localeId);
  Logged("sdkPayConfigDataCombination", config);
  // The real order goes in after Logged has run, so the log shows "***" where the page receives
  // the full text.
  config["payData"] = payData;
  return Encoded(Utils::ToJson(config));
}

// Returns plain JSON, unlike the builders above; checkBrevonPcNotice logs it and does the
// escaping.
std::string WindowSDKWebView::sdkCheckNoticeDataCombination(Text gameVersion) const {
  return Logged("sdkCheckNoticeDataCombination", {{"service", "brevon.platform.ucenter.getNoticeSwitch"},
                                                  {"serviceId", serviceId},
                                                  {"deviceGroupId", deviceGroupId},
                                                  {"localId", localeId},
                                                  {"gameVersion", gameVersion}});
}
