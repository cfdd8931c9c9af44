/*
 * Runs the SDK wrapper, the analytics and the device id against a scripted phone. `phone.On` and
 * `Watch` set what the bridge answers, and `Watch` also notes each call in `calls`. Answers played
 * with `phone.Send` arrive only at the next `Hear`, whereas handlers called directly on `sdk` act
 * at once. The slots that a test fills append to `heard`, so one comparison checks content and
 * order together.
 */
#include "platform/SDKUtils.h"

#include <nlohmann/json.hpp>

#include "facade/Game.h"
#include "host/device/Device.h"
#include "platform/AnalyticsUtils.h"
#include "platform/Facade.h"
#include "platform/PlatformTest.h"
#include "platform/SDKUtilsFacade.h"
#include "platform/Unuidgetter.h"
#include "util/CommonUtil.h"

using Analytics::AnalyticsUtils;
using BrevonSDK::Facade;
using ZarnThird::SDKUtils;
using ZarnThird::SDKUtilsFacade;
using Text = const std::string&;

namespace {

struct SDKUtilsTest : PlatformTest {
  // The slots are static while the lambdas in them capture the test, so a slot left filled would
  // call into a destroyed fixture. A test that fills another slot has to add it here.
  ~SDKUtilsTest() override {
    SDKUtilsFacade::OnSDKLoginSuccess = nullptr;
    SDKUtilsFacade::OnSDKLoginFail = nullptr;
    SDKUtilsFacade::SetBindAccountState = nullptr;
    SDKUtilsFacade::OnLoginBindAccountName = nullptr;
    SDKUtilsFacade::OnSDKRechargeResult = nullptr;
    SDKUtilsFacade::AcceptPrivacyProtocol = nullptr;
    SDKUtilsFacade::OnBindAccountSuccess = nullptr;
    SDKUtilsFacade::OnGetSkuDetails = nullptr;
  }
  // Made before the test body runs, so the bridge has been asked for its functions by then. Tests
  // that script that list unload the scenes and fetch a new component.
  SDKUtils& sdk = SDKUtils::Inst();
  std::string heard;
};

TEST_F(SDKUtilsTest, StartsTheSdkAndHearsOfThePrivacyAnswer) {
  phone.On("Brevon_Channel_Spreads", [](const host::JavaArgs& args) {
    return std::get<std::string>(args[0]) == "getBaseAppInfo" ? R"({"app_id":"castle"})"
                                                              : R"({"androidId":"a","advertisingId":"g"})";
  });
  SDKUtilsFacade::AcceptPrivacyProtocol = {[this] { heard += sdk.SDKInit ? "accepted after init" : "accepted"; }};
  sdk.InitSDK();
  // The second start is deliberate: the count of 1 below shows that registering again replaces the
  // handlers instead of doubling them.
  sdk.InitSDK();
  // The SDK's answer is still waiting here; `SDKInit` changes only when `Hear` delivers it, and it
  // is already set when the privacy slot is raised.
  EXPECT_FALSE(sdk.SDKInit);
  Hear();
  EXPECT_EQ(heard, "accepted after init");
  EXPECT_EQ(sdk.appId + sdk.androidId + sdk.SDKGetGAID(), "castleag");
  EXPECT_EQ(Facade::EventPaymentSuccess.Count(), 1u);

  // A result of "2" asks the application to quit and leaves the acceptance slot alone, so `heard`
  // keeps its earlier text.
  phone.Send("Callback_Brevon_Channel_Spreads", R"({"id":"ShowPrivacyProtocol","result":"2"})");
  Hear();
  EXPECT_EQ(heard, "accepted after init");
  EXPECT_TRUE(host::Application::QuitAsked());
}

TEST_F(SDKUtilsTest, ReadsWhoLoggedInAndWhatTheAccountIsBoundTo) {
  SDKUtilsFacade::SetBindAccountState = {[this](int type, bool) { heard += Format("bound {0}, ", type); }};
  SDKUtilsFacade::OnLoginBindAccountName = {[this](int type, Text name) { heard += Format("{0} {1}, ", type, name); }};
  SDKUtilsFacade::OnSDKLoginSuccess = {[this](Text token, Text user) { heard += "token=" + token + " user=" + user; }};
  SDKUtilsFacade::OnSDKLoginFail = {[this](Text text) { heard += text; }};
  nlohmann::json data{
      {"bindInfo",
       {{"emailAccount", "m@x"}, {"thirdAccount", {{{"platformId", "0330"}}, {{"platformId", "9"}}, {{"platformId", "0158"}}}}}}};
  // The reply nests JSON as text: `returnJson` is a string holding an object, whose `data` is
  // again a string holding the bindings. Each level has to be parsed separately.
  nlohmann::json answer{{"data", data.dump()}}, login{{"token", "t"}, {"userId", "u"}, {"returnJson", answer.dump()}};
  // The order of the cases matters: "{}" names no user, and the expected "u" is what the first
  // reply left in `userId`. The third shows that a numeric id is read as text. In the first, three
  // third-party entries raise just two bindings, so an unknown platform id is skipped.
  for (auto& [reply, expected] :
       std::initializer_list<std::pair<std::string, const char*>>{{login.dump(), "5 m@x, bound 2, bound 6, token=t user=u"},
                                                                  {"{}", "token= user=u"},
                                                                  {R"({"userId":12,"token":"t"})", "token=t user=12"},
                                                                  {"no JSON", "origin_data decode fail : "}}) {
    heard.clear();
    sdk.OnSDKLoginSuccess(reply);
    EXPECT_EQ(heard, expected) << reply;
  }
}

TEST_F(SDKUtilsTest, PaymentsAndChannelAnswersReachTheGame) {
  SDKUtilsFacade::OnSDKRechargeResult = {[this](Text text) { heard += text; }};
  SDKUtilsFacade::OnBindAccountSuccess = {[this](int type, bool success) { heard += Format(" {0} {1}", type, success); }};
  SDKUtilsFacade::OnGetSkuDetails = {[this](const std::vector<ZarnThird::SkuDetails>& items) {
    for (auto& item : items) heard += " " + item.productId + " costs " + item.price;
  }};
  sdk.InitSDK();
  phone.Send("Callback_Brevon_Pay", "{}");
  Hear();
  // Ids match whatever their case. The account name in `args` gives the type, here 5 and then 4; a
  // failure without `args` reports type 0.
  sdk.OnSDKSpreadsCallback(R"({"id":"UCenter_BindAccount_Success","args":["line"]})");
  sdk.OnSDKSpreadsCallback(R"({"id":"ucenter_bindaccount_success","args":["vk"]})");
  sdk.OnSDKSpreadsCallback(R"({"id":"ucenter_bindaccount_fail"})");
  // The result is itself a JSON array written as a string, hence the doubled escaping.
  phone.Send("Callback_Brevon_Channel_Spreads", R"({"id":"SkuDetails","result":"[{\"productId\":\"gold\",\"price\":\"1 EUR\"}]"})");
  Hear();
  EXPECT_EQ(heard, "{} 5 True 4 True 0 False gold costs 1 EUR");
}

TEST_F(SDKUtilsTest, MarketingEventsGoOutOnce) {
  Watch("Brevon_SendAnalyticsInfoLog");
  SlgGame::CommonUtil::PlayerCharacterId = 42;
  const std::string device = R"("uni_deviceId":")" + SlgGame::CommonUtil::deviceCode() + "\"";
  sdk.SDKSendEventLog("open");
  sdk.SDKSendEventLog("open");
  // Two sends leave one line, since the key is remembered after the first. Taking `calls` out
  // empties it, so the next comparison sees only what follows.
  EXPECT_EQ(std::exchange(calls, ""), "Brevon_SendAnalyticsInfoLog open {" + device + ",\"uni_roleId\":\"42\"}\n");
  sdk.ClearSDKEventLogSign();
  // The caller's own `uni_roleId` of "1" wins over the player's 42, and only the missing device id
  // is appended.
  sdk.SDKSendEventLog("open", {{"level", "3"}, {"uni_roleId", "1"}});
  EXPECT_EQ(calls, R"(Brevon_SendAnalyticsInfoLog open {"level":"3","uni_roleId":"1",)" + device + "}\n");
  SlgGame::CommonUtil::PlayerCharacterId = 0;
}

TEST_F(SDKUtilsTest, LaunchStepsCarryTheLaunchAndItsTime) {
  using SlgGame::Facade::Game;
  std::vector<nlohmann::ordered_json> events;
  // The third argument is an envelope whose `detail` is JSON in a string. Ordered JSON is used
  // because the order of the fields is checked below.
  phone.On("Brevon_SendGameInfoLog", [&](const host::JavaArgs& args) {
    auto envelope = nlohmann::ordered_json::parse(std::get<std::string>(args.at(2)));
    EXPECT_EQ(envelope["actId"], std::get<std::string>(args.at(1)));
    events.push_back(nlohmann::ordered_json::parse(std::string(envelope["detail"])));
    return "";
  });
  host::Clock::DriveByHand(1738573507004);  // 3 February 2025, 09:05:07.004
  AnalyticsUtils::Init();
  const std::string launch = AnalyticsUtils::GameLaunchIdentity;
  EXPECT_TRUE(launch.starts_with("login_funnel_1738573507004_")) << launch;
  AnalyticsUtils::TracePropAfterLogin["server"] = 7;
  Game::TraceEventLog(Analytics::LogEventKey::vmsAccessStart);
  // `ram` is also a field that every event carries, so this checks that the caller's value
  // replaces it, while `login_1` is added as a new one.
  Game::TraceEventLogWithString("chat_error_log", {{"login_1", false}, {"ram", "little"}});
  Game::OnTracePopUpEventLog({.popUpWindowTitle = "Title"});
  AnalyticsUtils::GetTracePropObjectsAfterLogin = {[] { return Utils::JsonTable{{"castle", 9}}; }};
  Game::OnTracePopUpEventLogWithDic({}, {});
  AnalyticsUtils::GetTracePropObjectsAfterLogin = nullptr;
  EXPECT_EQ(AnalyticsUtils::GameLaunchIdentity, launch);
  AnalyticsUtils::Dispose();
  EXPECT_FALSE(Game::TraceEventLog);

  // Stops the test before the indexing below could run past the end. The five are the launch event
  // that `Init` sends itself and the four raised above.
  ASSERT_EQ(events.size(), 5u);
  EXPECT_EQ(events[0]["step_id"], "gameLaunch");
  EXPECT_EQ(events[0]["event_time"], "2025-02-03 09:05:07.004");
  EXPECT_EQ(events[1]["step_id"], "vmsAccessStart");
  std::string names;
  for (auto& [name, value] : events[2].items()) names += name + " ";
  // `ram` keeps its place among the common fields although the caller set it; `login_1` follows
  // them, and `server` from `TracePropAfterLogin` comes after that.
  EXPECT_EQ(
      names,
      "event_time uni_isSupportGPUInstancing ram is_emulator uni_clientLanguage client_time dtevent_time login_1 server logname ");
  EXPECT_TRUE(events[2]["ram"] == "little" && events[2]["login_1"] == false && events[2]["server"] == 7);
  EXPECT_TRUE(events[3]["popUpWindowTitle"] == "Title" && !events[3].contains("popUpWindowErrorCode"));
  EXPECT_TRUE(events[4].contains("castle")) << events[4];
}

TEST_F(SDKUtilsTest, AsksTheDeviceOnlyWhatItKnows) {
  for (auto method : {"getIMEI", "getNewMac", "isSimulator", "getFreeMem", "jumpApp"}) Watch(method, "1073741824");
  int asked = 0;
  phone.On("getSupportedMethods", [&](const host::JavaArgs&) -> std::string {
    // The first request comes from `Inst` and fails; the list is still empty, so the first check
    // asks again. That makes the two requests expected at the end.
    if (++asked == 1) throw host::JavaException("not yet");
    // Covers each kind of entry: 1 is callable, 0 is not, `isSimulator` is absent, and the text
    // "1" does not count as a number.
    return R"({"getNewMac":1,"getIMEI":0,"getFreeMem":1,"jumpApp":"1"})";
  });
  host::Scene::UnloadAll();
  auto& fresh = SDKUtils::Inst();
  // Both reads return the same text, yet `calls` holds one `getNewMac`, because the answer is
  // cached.
  EXPECT_EQ(fresh.SDKMAC() + fresh.SDKMAC(), "10737418241073741824");
  EXPECT_EQ(fresh.SDKIMEI(), "");
  EXPECT_FALSE(fresh.SDKIsSimulator() || fresh.SDKJumpApp("game", "uri"));
  EXPECT_EQ(fresh.SDKIsNotificationEnabled(), "-1");
  // 1073741824 bytes divided by 1048576 is 1024 MB.
  EXPECT_EQ(fresh.SDKGetFreeMem(), 1024);
  EXPECT_EQ(calls, "getNewMac\ngetFreeMem\n");
  EXPECT_EQ(asked, 2);
}

TEST_F(SDKUtilsTest, PassesAnalyticsCallsToTheBridge) {
  for (auto method : {"AnalyticsLogin", "AnalyticsLogout", "AnalyticsTimeEventStart", "AnalyticsTimeEventEnd"}) Watch(method);
  // `AnalyticsTimeEventStart` is left out on purpose, so its call must leave no trace in `calls`.
  Watch("getSupportedMethods", R"({"AnalyticsLogin":1,"AnalyticsLogout":1,"AnalyticsTimeEventEnd":1})");
  host::Scene::UnloadAll();
  auto& fresh = SDKUtils::Inst();
  // Drops the request for the function list that `Inst` has just made.
  calls.clear();
  fresh.AnalyticsLogin("7_12345");
  fresh.AnalyticsTimeEventStart("load");
  fresh.AnalyticsTimeEventEnd("load", {{"b", 1}, {"a", "two"}});
  fresh.AnalyticsLogout();
  EXPECT_EQ(calls, "AnalyticsLogin 7_12345\nAnalyticsTimeEventEnd b=1,a=two\nAnalyticsLogout\n");
}

TEST_F(SDKUtilsTest, DevicesWithoutAUniversalIdUseTheirOwn) {
  host::Device::Current().uniqueId = "own-id";
  // Blanks and hyphens are stripped, and an id with nothing left falls back to the device's own,
  // cleaned the same way: "own-id" becomes "ownid".
  for (auto [universal, expected] : {std::pair(" a-b-c ", "abc"), {" ", "ownid"}}) {
    phone.On("getUniversalID", [=](auto&) { return universal; });
    EXPECT_EQ(ZarnThird::Unuidgetter::GetUID(), expected);
  }
  phone.On("getUniversalID", [](auto&) -> std::string { throw host::JavaException("none"); });
  EXPECT_EQ(ZarnThird::Unuidgetter::GetUID(), "ownid");
}

}  // namespace
