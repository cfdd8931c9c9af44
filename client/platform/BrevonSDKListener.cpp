/*
 * Takes answers that the SDK gives on its own threads and raises them as Facade events on the main
 * thread. Brevon_SDK_Callback parses an answer where it arrives and queues it; Update empties the
 * queue, and ProcessSdkCallback offers the answer to the custom function, then to the table
 * kAnswers, then to the branches for special cases. GetInstance has to come first: until then, and
 * again once the application quits, HasInitialized is false and answers aren't queued.
 * ListenerCallback skips both the queue and that check, so it belongs on the main thread.
 */
#include "platform/BrevonSDKListener.h"

#include <atomic>
#include <mutex>

#include "engine/core/D.h"
#include "host/base/InvokeEach.h"
#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/base/Numbers.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/phone/Java.h"
#include "platform/BrevonSDKAgent.h"
#include "platform/Facade.h"

using BrevonSDK::Facade;
using host::Console;
using host::InvokeEach;
using host::LogType;

namespace {

Ref<BrevonSDKListener> instance;
// Atomic because SDK threads read it in Brevon_SDK_Callback while the main thread sets and clears
// it.
std::atomic<bool> HasInitialized{false};

std::mutex lock;
std::vector<std::function<void()>> _actions;  // guarded by the lock
// Only Update touches this one, so it needs no lock.
std::vector<std::function<void()>> _currentActions;

constexpr int kInformation = 2;

// A page that the game shows in the SDK's place.
void OpenPage(const CallbackParameter& page, std::string_view address) {
  // `address` is the key of the link, not the link itself. A link that isn't empty also proves
  // that InnerData holds a table, which the dereferences below rely on.
  const std::string url = page.GetValue(address);
  if (url.empty()) return;
  InvokeEach(Facade::CallbackBrowersURL, url, host::Truncate(Utils::Number(*page.InnerData, "window_width")),
             host::Truncate(Utils::Number(*page.InnerData, "window_height")), page.GetValue("hide_close_btn", "0"));
}

// A usage that matches can only come from a parsed table, so InnerData may be dereferenced in the
// branches. An unknown usage opens nothing.
void ShowUI(const CallbackParameter& page) {
  const std::string usage = page.GetValue("usage");
  if (usage == "ui_webview") {
    OpenPage(page, "url");
  } else if (usage == "webview_pay") {
    // Only reports the empty link; OpenPage then returns on it by itself.
    if (page.GetValue("url").empty()) Console::Write(LogType::Error, "webview_pay ----> url is null");
    OpenPage(page, "url");
  } else if (usage == "ui_channel_pay") {
    // With "pay_url" the payment is a web page. Any other type goes as a whole table to the
    // registered payment view, and without a view nothing is shown.
    if (page.GetValue("data_type") == "pay_url") OpenPage(page, "payUrl");
    else if (auto view = Facade::mBrevonSdkPay) view->ShowPayGUI(*page.InnerData, [] {});
  } else if (usage == "ui_channel_login") {
    if (std::string url = page.GetValue("loginUrl"); !url.empty()) InvokeEach(Facade::CallbackBrowersLogin, url, std::string());
  } else if (usage == "webview_ui_blend") {
    if (std::string url = page.GetValue("url"); !url.empty()) BrevonSDKAgent::OpenWebView(url);
  }
}

// Subscribers get the result at once, while the log lines go through the queue again and come out
// in a later pass of Update.
void ChannelResult(const CallbackParameter& callback) {
  const std::string id = callback.GetValue("id"), result = callback.GetValue("result");
  InvokeEach(Facade::CallbackChannelSpreads, id, result);
  for (std::string_view known : {"appsFlyer_onConversionDataSuccess", "appsFlyer_onDeepLinking", "getBaseDeviceInfo",
                                 "getBaseAppInfo", "getAppInstanceId", "getAppsFlyerID", "getHuaweiOAID", "ShowPrivacyProtocol"})
    if (id == known) BrevonSDKListener::LogMessageFromSDK(kInformation, "Channel_Spreads." + id + ",result=" + result);
  if (id == "appsFlyer_LinkUrl") BrevonSDKListener::LogMessageFromSDK(kInformation, "Channel_Spreads." + id + ",url=" + result);
  if (id == "appsFlyerUID") BrevonSDKListener::LogMessageFromSDK(kInformation, "Channel_Spreads.getAppsFlyerID,result=" + result);
}

// Points to the events instead of copying them, so that subscribers added later are seen and the
// table can be constexpr.
struct Answer {
  std::string_view method;
  const Facade::Event *success, *fail;
};
// Where both columns name the same event, success and failure arrive alike and the subscriber has
// to read the JSON to tell them apart. A method listed here never reaches the branches in
// ProcessSdkCallback.
constexpr Answer kAnswers[] = {
    {"Callback_Brevon_Init", &Facade::EventInitSuccess, &Facade::EventInitFail},
    {"Callback_Brevon_Login", &Facade::EventLoginSuccess, &Facade::EventLoginFail},
    {"Callback_LoginEx", &Facade::EventLoginSuccess, &Facade::EventLoginFail},
    {"Callback_SwitchingAccount", &Facade::EventSwitchSuccess, &Facade::EventSwitchFail},
    {"Callback_Brevon_AccountBind", &Facade::EventAccountBind, &Facade::EventAccountBind},
    {"Callback_Brevon_Logout", &Facade::EventLogoutSuccess, &Facade::EventLogoutFail},
    {"Callback_Brevon_Pay", &Facade::EventPaymentSuccess, &Facade::EventPaymentFail},
    {"Callback_Brevon_Pay_Order", &Facade::EventPaymentOrderSuccess, &Facade::EventPaymentOrderSuccess},
    {"Callback_GetServiceQuestion", &Facade::EventServiceResult, &Facade::EventServiceResult},
    {"Callback_Brevon_Share", &Facade::EventShareSuccess, &Facade::EventShareFail},
    {"ios_share", &Facade::EventShareSuccess, &Facade::EventShareFail},
    {"Callback_GiftExchange", &Facade::EventGiftSuccess, &Facade::EventGiftFail},
    {"Callback_CloseAccountWithUserInfo", &Facade::EventCloseAccountSuccess, &Facade::EventCloseAccountFail},
    {"Callback_bindEmailAccount", &Facade::EventBindEmailSuccess, &Facade::EventBindEmailFail},
    {"Callback_resetEmailPwd", &Facade::EventResetEmailPwdSuccess, &Facade::EventResetEmailPwdFail},
    {"Callback_bindThirdAccount", &Facade::EventBindThirdAccountSuccess, &Facade::EventBindThirdAccountFail},
    {"Callback_unBindThirdAccount", &Facade::EventUnBindThirdAccountSuccess, &Facade::EventUnBindThirdAccountFail},
    {"Callback_unBindEmailAccount", &Facade::EventUnBindEmailAccountSuccess, &Facade::EventUnBindEmailAccountFail},
    {"Callback_modifyEmailPwd", &Facade::EventModifyEmailPwdSuccess, &Facade::EventModifyEmailPwdFail},
    {"Callback_sendEmailCode", &Facade::EventSendEmailCodeSuccess, &Facade::EventSendEmailCodeFail},
    {"SkuDetails", &Facade::EventSDKGetRechargePriceInfo, &Facade::EventSDKGetRechargePriceInfo},
};

// True ends the processing. If the custom function throws, the error is logged and the answer goes
// on to the events as if it hadn't been handled.
bool Handled(const CallbackParameter& callback) {
  try {
    return Facade::CustomCallbackFunc.SafeInvoke(callback);
  } catch (...) {
    VlkGame::D::Error(host::ExceptionText());
    return false;
  }
}

class AndroidPluginCallback : public host::JavaProxy, public BrevonSDK::IBrevonSDKAndroidCallback {
  // The dollar sign is Java's binary name for a nested interface; the text must match the SDK's
  // class exactly.
  std::string_view Interface() const override { return "brevon.android.pay.Brevon_GameEntry$GameEngineMessageListener"; }
  // Calls arrive by name with their arguments as texts. Another name or number of arguments is
  // ignored.
  void Call(const std::string& method, const std::vector<std::string>& args) override {
    if (method == "SendMessageToGameEngine" && args.size() == 2) SendMessageToGameEngine(args[0], args[1]);
  }
  void SendMessageToGameEngine(const std::string& methodName, const std::string& paramStr) override {
    BrevonSDKListener::Brevon_SDK_Callback(methodName, paramStr);
  }
};

}  // namespace

// The flag is raised before the object is built, so answers that arrive meanwhile are queued. A
// call that finds the instance leaves the flag alone and thus doesn't let answers in again after
// quitting.
BrevonSDKListener* BrevonSDKListener::GetInstance() {
  if (!instance) {
    HasInitialized = true;
    auto* object = host::GameObject::Create(ListenerObjectName);
    instance = object->AddComponent<BrevonSDKListener>();
    host::Scene::DontDestroyOnLoad(object);
  }
  return instance;
}

std::shared_ptr<host::JavaProxy> BrevonSDKListener::GetAndroidPluginCallbackObject() {
  static const auto AndroidPluginCallbackObject = std::make_shared<AndroidPluginCallback>();
  return AndroidPluginCallbackObject;
}

// Never runs the action here, not even on the main thread. Without a listener object there is no
// Update, and the actions pile up.
void BrevonSDKListener::QueueOnMainThread(std::function<void()> action) {
  std::lock_guard guard(lock);
  _actions.push_back(std::move(action));
}

void BrevonSDKListener::LogMessageFromSDK(int level, std::string msg) {
  QueueOnMainThread([level, msg = std::move(msg)] {
    // Looked up when the action runs, so the callback is only touched on the main thread. A
    // subscriber gets all levels; without one, 0 and 1 are written as error and warning, 2 is
    // dropped, and any other level is a plain log line.
    if (Facade::DebugMessageCallback) return InvokeEach(Facade::DebugMessageCallback, level, msg);
    if (level != kInformation) Console::Write(level == 0 ? LogType::Error : level == 1 ? LogType::Warning : LogType::Log, msg);
  });
}

void BrevonSDKListener::Brevon_SDK_Callback(const std::string& methodName, const std::string& jsonParam) {
  LogMessageFromSDK(kInformation, methodName + "|" + BrevonSDK::Masked(jsonParam));
  if (!HasInitialized) return;
  // The answer is captured by value because the SDK's texts may be gone by the time Update runs.
  // The log line above is queued even when the answer itself is dropped.
  QueueOnMainThread([callback = CallbackParameter(methodName, jsonParam)] { ProcessSdkCallback(callback); });
}

void BrevonSDKListener::ListenerCallback(const std::string& param) { ProcessSdkCallback(CallbackParameter(param)); }
void BrevonSDKListener::OnMessage(std::string_view name, const std::any& value) {
  // The pointer form of any_cast gives null for another type instead of throwing, so only a
  // std::string under this name gets through.
  if (auto* param = std::any_cast<std::string>(&value); param && name == "ListenerCallback") ListenerCallback(*param);
}

void BrevonSDKListener::ProcessSdkCallback(const CallbackParameter& callback) {
  if (Handled(callback)) return;
  const std::string& method = callback.MethodName;
  // Callback_Brevon_Pay with {"success":"1"} raises EventPaymentSuccess; with "0", or without a
  // readable table, Result is false and EventPaymentFail is raised.
  for (const Answer& answer : kAnswers)
    if (method == answer.method) return InvokeEach(callback.Result ? *answer.success : *answer.fail, callback.JsonParam);

  if (method == "Callback_ExitGame") {
    // Passes the bare code, "0" if there is none, where the other source of this event passes
    // JSON.
    InvokeEach(Facade::EventServiceResult, callback.ErrorCode);
  } else if (method == "android_share" && callback.Result) {
    if (callback.ErrorCode == "200") InvokeEach(Facade::EventShareSuccess, callback.JsonParam);
    if (callback.ErrorCode == "201") InvokeEach(Facade::EventShareCancel, callback.JsonParam);
    if (callback.ErrorCode == "202") InvokeEach(Facade::EventShareFail, callback.JsonParam);
  } else if (method == "uo_channelid" && callback.Result) {
    InvokeEach(Facade::EventUOID, callback.GetValue("channelid"));
  } else if (method == "bibl_getIds" && callback.Result) {
    InvokeEach(Facade::EventBID, callback.GetValue("data"));
  } else if (method == "Callback_SDK_Log") {
    // Here "success" carries the log level, not a mark of success.
    InvokeEach(Facade::DebugMessageCallback, callback.Success, callback.Desc);
  } else if (method == "Callback_Brevon_Channel_Spreads") {
    ChannelResult(callback);
  } else if (method == "Callback_ShowUI") {
    ShowUI(callback);
  }
}

void BrevonSDKListener::Awake() { host::Application::Quitting() += {this, &BrevonSDKListener::OnApplicationQuit}; }

void BrevonSDKListener::Update() {
  {
    std::lock_guard guard(lock);
    // Swapping keeps the lock short and lets an action queue another one without locking the mutex
    // twice; the new one waits for the next Update.
    std::swap(_actions, _currentActions);
  }
  for (auto& action : _currentActions) {
    // An exception that got out would also skip the clear below, and the next swap would put
    // finished actions back in the queue to run again.
    try {
      action();
    } catch (...) {
      VlkGame::D::Error(host::ExceptionText());
    }
  }
  _currentActions.clear();
}

// After quitting has begun, destruction is expected. Before that it is reported, in Chinese, as
// something that shouldn't happen at run time, and the listener is built anew.
void BrevonSDKListener::OnDestroy() {
  if (!HasInitialized) return;
  Console::Write(LogType::Error, "不应该在运行时销毁\"" + std::string(ListenerObjectName) + "\"对象");
  // Not now: the whole scene may be about to go.
  host::MainThread::Post([] {
    // Asked again because the application may have begun to quit since the post.
    if (HasInitialized) GetInstance();
  });
}

void BrevonSDKListener::OnApplicationQuit() {
  // Cleared first, so that answers given during the SDK's own shutdown are dropped and OnDestroy
  // doesn't rebuild the listener.
  HasInitialized = false;
  BrevonSDKAgent::OnApplicationQuit();
}
