/*
 * Tests both directions of the bridge to the publisher's SDK. Answers go in through the phone or
 * straight to the listener and must come out at the right Facade slot, where handlers write to
 * heard; calls of BrevonSDKAgent are compared with what reaches Java. Facade's slots are static,
 * so tests that fill them must have them emptied before the next one runs.
 */
#include "host/base/LogLines.h"
#include "host/phone/ObjectMessages.h"
#include "platform/BrevonSDKListener.h"
#include "platform/Facade.h"
#include "platform/PlatformTest.h"

using BrevonSDK::Facade;
using Text = const std::string&;

namespace {

struct BrevonSDKTest : PlatformTest {
  // Prepare creates the listener and registers it with Java, without which the answers sent by the
  // tests would have no receiver.
  BrevonSDKTest() {
    Utils::JsonTable params;
    BrevonSDKAgent::Brevon_Prepare(params);
  }
  // The handlers capture this fixture, so a slot left filled would call into a destroyed object
  // during a later test.
  ~BrevonSDKTest() override {
    for (auto& [name, slot] : slots) *slot = nullptr;
    Facade::CustomCallbackFunc.Dispose();
    Facade::DebugMessageCallback = nullptr;
    Facade::CallbackBrowersURL = nullptr;
  }
  // Clears heard first, so the result belongs to this one callback; what was sent reaches the
  // handlers in Hear.
  std::string Heard(const std::string& callback, const std::string& json) {
    heard.clear();
    phone.Send(callback, json);
    Hear();
    return heard;
  }

  std::string heard;
  // The label is what AnswersReachTheirSlots expects in front of the text, and the destructor
  // walks the same list to empty the slots.
  std::vector<std::pair<std::string, Facade::Event*>> slots{
      {"paid", &Facade::EventPaymentSuccess},     {"not paid", &Facade::EventPaymentFail},
      {"shared", &Facade::EventShareSuccess},     {"not shared", &Facade::EventShareFail},
      {"share ended", &Facade::EventShareCancel}, {"bound", &Facade::EventAccountBind},
      {"service", &Facade::EventServiceResult},   {"channel", &Facade::EventUOID},
      {"login", &Facade::EventLoginSuccess},      {"no login", &Facade::EventLoginFail}};
};

TEST_F(BrevonSDKTest, AnswersReachTheirSlots) {
  for (auto& [name, slot] : slots) *slot = {[this, name = name](Text text) { heard += name + " " + text; }};
  Facade::CallbackBrowersURL = {
      [this](Text url, int width, int height, Text close) { heard += Format("{0} {1} {2} {3}", url, width, height, close); }};
  // A payment succeeds with "1" or 1 but not with true, and text that is no JSON counts as a
  // failed payment and arrives unchanged. A width of 30.7 is cut to 30, "20" is read as a number,
  // and missing sizes become 0. An empty expectation means that no slot may be called, as for an
  // unknown callback.
  for (auto [callback, json, expected] : std::initializer_list<std::array<const char*, 3>>{
           {"Callback_Brevon_Pay", R"({"success":"1"})", R"(paid {"success":"1"})"},
           {"Callback_Brevon_Pay", R"({"success":1})", R"(paid {"success":1})"},
           {"Callback_Brevon_Pay", R"({"success":"0"})", R"(not paid {"success":"0"})"},
           {"Callback_Brevon_Pay", R"({"success":true})", R"(not paid {"success":true})"},
           {"Callback_Brevon_Pay", "broken", "not paid broken"},
           {"Callback_Brevon_AccountBind", "{}", "bound {}"},
           {"Callback_ExitGame", R"({"code":"7"})", "service 7"},
           {"android_share", R"({"success":"1","code":"201"})", R"(share ended {"success":"1","code":"201"})"},
           {"android_share", R"({"success":"0","code":"200"})", ""},
           {"uo_channelid", R"({"success":"1","channelid":"google"})", "channel google"},
           {"Callback_ShowUI", R"({"usage":"ui_webview","url":"u"})", "u 0 0 0"},
           {"Callback_ShowUI",
            R"({"usage":"ui_channel_pay","data_type":"pay_url","payUrl":"p","window_width":30.7,"window_height":"20"})",
            "p 30 20 0"},
           {"Callback_ShowUI", R"({"usage":"webview_pay"})", ""},
           {"Callback_Of_Tomorrow", R"({"success":"1"})", ""}})
    EXPECT_EQ(Heard(callback, json), expected) << callback << json;

  heard.clear();
  // Goes to the object by name, with a bar between callback and JSON, and is answered at once
  // without Hear.
  host::SendToObject("BrevonSDKAgentListener", "ListenerCallback", R"(Callback_Brevon_Login|{"success":"1"})");
  EXPECT_EQ(heard, R"(login {"success":"1"})");

  // The slots are still filled, so the silence shows that a custom function returning true keeps
  // the answer from them.
  Facade::CustomCallbackFunc = Func<bool, const CallbackParameter&>([](const CallbackParameter&) { return true; });
  EXPECT_EQ(Heard("Callback_Brevon_Pay", R"({"success":"1"})"), "");
}

TEST_F(BrevonSDKTest, OneBadHandlerTakesNothingFromTheOthers) {
  auto fail = [](Text) { throw std::runtime_error("bad handler"); };
  Facade::EventLoginSuccess = {fail};
  Facade::EventPaymentSuccess = {fail};
  // Added behind the failing handler of the same slot, so hearing it proves that the rest of the
  // list still runs.
  Facade::EventPaymentSuccess += [this](Text) { heard += "paid "; };
  Facade::CustomCallbackFunc =
      Func<bool, const CallbackParameter&>([](const CallbackParameter&) -> bool { throw std::runtime_error("too"); });
  // An int is no std::exception, so a handler that caught just those would let this one through.
  BrevonSDKListener::QueueOnMainThread([] { throw 1; });
  phone.Send("Callback_Brevon_Login", R"({"success":"1"})");
  phone.Send("Callback_Brevon_Pay", R"({"success":"1"})");
  // What is added meanwhile waits for the next frame.
  BrevonSDKListener::QueueOnMainThread([this] { BrevonSDKListener::QueueOnMainThread([this] { heard += "later"; }); });
  Hear();
  // The nested action was queued while the first Hear was running the queue, so "later" may show
  // up only after the second.
  EXPECT_EQ(heard, "paid ");
  Hear();
  EXPECT_EQ(heard, "paid later");
}

// Gathers debug messages and log lines together, since a secret could leak through either. The
// payloads cover nested JSON in returnJson, an order id and text that is no JSON at all.
TEST_F(BrevonSDKTest, SecretsStayOutOfLogsAndMessages) {
  Facade::DebugMessageCallback = {[this](int level, Text text) { heard += std::to_string(level) + text + "\n"; }};
  host::LogLines log;
  phone.Send("Callback_Brevon_Login", R"({"success":"1","userId":"5","token":"SECRET","returnJson":"{\"t\":\"SECRET\"}"})");
  phone.Send("Callback_Brevon_Pay_Order", R"({"success":"1","orderId":"SECRET"})");
  phone.Send("Callback_Brevon_Pay", "token=SECRET");
  Hear();
  BrevonSDKAgent::Brevon_Pay("gold", "SECRET", "1", "", "", "", "SECRET", "SECRET");
  BrevonSDKAgent::Brevon_GiftExchange("SECRET", "", "");
  BrevonSDKAgent::Brevon_CodeScanner(R"({"qr":"SECRET"})");
  BrevonSDKAgent::Brevon_CloseAccountWithUserInfo(R"({"pwd":"SECRET"})");
  Hear();
  // Guards against passing on silence: the login must be reported at level 2, with success and
  // userId readable and just token and returnJson masked.
  EXPECT_NE(heard.find(R"(2Callback_Brevon_Login|{"success":"1","userId":"5","token":"***","returnJson":"***"})"), heard.npos)
      << heard;
  EXPECT_EQ((heard + log.Take()).find("SECRET"), std::string::npos);
}

TEST_F(BrevonSDKTest, TheListenerComesBackWithWhatWaited) {
  phone.Send("Callback_Brevon_Pay", R"({"success":"1"})");
  phone.Settle();
  // Filled only after the answer was sent, so "paid" proves that the waiting message outlived the
  // destroyed listener object.
  Facade::EventPaymentSuccess = {[this](Text) { heard += "paid"; }};
  host::DestroyNow(host::GameObject::Find(BrevonSDKListener::ListenerObjectName));
  host::Loop::Run(2);
  EXPECT_EQ(heard, "paid");
  EXPECT_TRUE(host::GameObject::Find(BrevonSDKListener::ListenerObjectName));
}

// The first call runs although force is "0", the second has no force and is dropped, and the third
// repeats the start because force is "1".
TEST_F(BrevonSDKTest, InitRunsOnceUnlessForced) {
  Watch("Brevon_Init");
  BrevonSDKAgent::Brevon_Init({{"force", "0"}});
  BrevonSDKAgent::Brevon_Init({});
  BrevonSDKAgent::Brevon_Init({{"force", "1"}});
  EXPECT_EQ(calls, "Brevon_Init {\"force\":\"0\"}\nBrevon_Init {\"force\":\"1\"}\n");
}

TEST_F(BrevonSDKTest, PagesOpenInTheGamesOwnView) {
  struct View : BrevonSDK::IMobileWebview {
    void OpenURL(Text url, host::Camera*, int, int) override { open = url; }
    void CloseURL() override { open.clear(); }
    std::string open;
  };
  Watch("Brevon_OpenWebView");
  auto view = std::make_shared<View>();
  BrevonSDKAgent::OpenWebView("a", 3, 4);
  // Taking the calls out leaves the record empty, so the next comparison with "b" fails if the
  // page went to Java as well.
  EXPECT_EQ(std::exchange(calls, ""), R"(Brevon_OpenWebView {"webUrl":"a","WithNavbar":1,"width":3,"height":4,"bclose":"1"})"
                                      "\n");
  Facade::webviewMobile = view;
  BrevonSDKAgent::OpenWebView("b");
  EXPECT_EQ(view->open + calls, "b");
  BrevonSDKAgent::CloseWebView();
  EXPECT_EQ(view->open, "");
  // The fixture's destructor does not reset this slot, so the test does it itself.
  Facade::webviewMobile = nullptr;
}

TEST_F(BrevonSDKTest, KnowsWhatTheChannelOffers) {
  // The digits are logout, switch account and user center, starting from 0, 1, 0. Any flag that is
  // not named keeps its start value: EnterPlatform alone gives 011, while "UserCenter":"0" beside
  // it wins and gives 010. An array or an empty text changes nothing.
  for (auto [json, expected] : std::initializer_list<std::pair<const char*, const char*>>{
           {R"({"Logout":"Enabled","SwitchAccount":"0","UserCenter":"1"})", "101"},
           {R"({"EnterPlatform":"1"})", "011"},
           {R"({"EnterPlatform":"1","UserCenter":"0"})", "010"},
           {"[1]", "010"},
           {"", "010"}}) {
    bool logout = false, switchAccount = true, userCenter = false;
    BrevonSDKAgent::CheckEnableInterface(json, logout, switchAccount, userCenter);
    EXPECT_EQ(Format("{0:D}{1:D}{2:D}", int(logout), int(switchAccount), int(userCenter)), expected) << json;
  }
}

}  // namespace

TEST(BrevonSDKPay, TheDialogMayTellOfItsClosing) {
  struct Dialog : BrevonSDK::IBrevonSdkPay {
    void ShowPayGUI(const Utils::JsonTable& request, const Func<void>& closed) override {
      // Reports the closing before it reads the request, so the table must stay alive until
      // ShowPayGUI returns, even if the callback lets go of the dialog.
      closed();
      order = Utils::Text(request, "orderId");
    }
    std::string order;
  };
  auto dialog = std::make_shared<Dialog>();
  BrevonSDK::Facade::mBrevonSdkPay = dialog;
  BrevonSDKListener::ListenerCallback(R"(Callback_ShowUI|{"usage":"ui_channel_pay","orderId":"17"})");
  BrevonSDK::Facade::mBrevonSdkPay = nullptr;
  EXPECT_EQ(dialog->order, "17");
}
