/*
 * Checks what the game's SDK wrappers send to the Java side and what they make of the replies. A
 * fake phone takes the place of the device: Watch registers a method on it and writes down each
 * call, and the tests compare that text and the log. The wrappers keep static state, so the
 * fixture resets part of it before each test and removes the hooks afterwards.
 */
#include "facade/ZDebug.h"
#include "game/TimeMod.h"
#include "host/base/LogLines.h"
#include "host/device/Device.h"
#include "platform/AnalyticsAgent.h"
#include "platform/AnalyticsUtils.h"
#include "platform/HttpDnsHelper.h"
#include "platform/PlatformTest.h"
#include "platform/SDKUtils.h"
#include "platform/SDKUtilsFacade.h"
#include "resources/GameConfig.h"

using Analytics::AnalyticsUtils;
using Assets::BrevonSDK::AnalyticsAgent;
using HttpDns::HttpDnsHelper;
using testing::HasSubstr;
using testing::Not;
using Utils::JsonTable;
using ZarnThird::SDKUtils;
using ZarnThird::SDKUtilsFacade;

namespace {

struct Requests : PlatformTest {
  Requests() {
    // A cached activity or class name from an earlier test would hide the lookup that this one
    // expects, and a set flag would keep the name service from starting.
    AnalyticsAgent::_activity.clear();
    HttpDnsHelper::inited = false;
    HttpDns::Android::AndroidHttpDnsHelper::wrapper.reset();
  }
  // The hooks hold references to a test's local variables, so they must be gone before another
  // test can call them.
  ~Requests() override {
    SDKUtilsFacade::OnCheckGooglePreRegistrationCode = nullptr;
    SDKUtilsFacade::OnOpenPrivacyProtocol = nullptr;
    AnalyticsUtils::GetTracePropObjectsAfterLogin = nullptr;
    SlgGame::Facade::ZDebug::IsDebug = false;
  }
  struct Case {
    std::function<void()> ask;
    std::string call;  // the method, then its arguments
  };
  // Runs each case and compares the record with exactly one line, so a second call of the watched
  // method fails as well. The text shows how many arguments there are: "Brevon_Login" has none,
  // while a space at the end stands for one empty text. `before` is put in front of each call, for
  // methods that share one Java entry.
  void Expect(std::initializer_list<Case> cases, const std::string& before = "") {
    for (auto& one : cases) {
      const std::string call = before + one.call;
      // The method is the text up to the first space, or all of it where there is none.
      Watch(call.substr(0, call.find(' ')));
      one.ask();
      // Emptied for the next case.
      EXPECT_EQ(std::exchange(calls, ""), call + "\n");
    }
  }
  SDKUtils& sdk = SDKUtils::Inst();
  host::LogLines log;
};

// Variadic, so that commas between arguments don't split the macro's own argument.
#define ASK(...) [&] { __VA_ARGS__; }

TEST_F(Requests, ReachThePublisherAndKeepSecretsOutOfTheLog) {
  int opened = 0;
  // Opening the privacy protocol must also reach this hook, besides the SDK.
  SDKUtilsFacade::OnOpenPrivacyProtocol = {[&] { ++opened; }};
  Expect({
      {ASK(sdk.SDKLogin()), "Brevon_Login"},
      {ASK(sdk.SDKLogout()), "Brevon_Logout"},
      {ASK(sdk.SDKSwitchUser()), "Brevon_SwitchAccount"},
      {ASK(sdk.SDKRecharge("1", "2", "3", "4", "5", "6", "7", "secret")), "Brevon_Pay 1 2 3 4 5 6 7 secret"},
      {ASK(sdk.SDKGoCenter()), "Brevon_GoCenter"},
      {ASK(sdk.SDKSendUserInfo(2, {{"level", 3}})), R"(Brevon_SetGameInfo 2 {"level":3})"},
      {ASK(sdk.SDKOpenHelpShiftService("tags")), "Brevon_EnterServiceQuestion"},
      {ASK(sdk.SDKGiftExchange("secret", "url", "secret2")), "Brevon_GiftExchange secret url secret2"},
      {ASK(sdk.SDKOpenWebView("u")), R"(Brevon_OpenWebView {"webUrl":"u","WithNavbar":1,"width":0,"height":0,"bclose":"0"})"},
      {ASK(sdk.SDKOpenPrivacyProtocol()), "Brevon_ShowPrivacyProtocol {}"},
      {ASK(sdk.CloseAccountWithUserInfo()), "Brevon_CloseAccountWithUserInfo "},
      {ASK(sdk.SDKChangeLangue("de_DE")), "SetLanguage de_DE"},
      {ASK(sdk.SDKSendGameInfoLog("1", "2", "3")), "Brevon_SendGameInfoLog 1 2 3"},
  });
  // These all go through one Java method, whose first argument names the function. An empty list
  // is sent as [] by SDKSkuDetails, but SDKGetRechargePriceInfo sends nothing for it, so only the
  // call with a and b is recorded. The byte \xff is not valid UTF-8 and can't become JSON, which
  // leaves an empty argument. A quote in a password must arrive escaped.
  Expect(
      {
          {ASK(sdk.SDKBindThirdAccount("2")), R"(API_bindThirdAccount {"accountType":"2"})"},
          {ASK(sdk.SDKUnBindThirdAccount("2")), R"(API_unBindThirdAccount {"accountType":"2"})"},
          {ASK(sdk.SDKSwitchThirdAccount("2")), R"(API_switchThirdAccount {"accountType":"2"})"},
          {ASK(sdk.SDKSendEmailCode("e", "u")), R"(API_sendEmailCode {"email":"e","usage":"u"})"},
          {ASK(sdk.SDKBindEmailAccount("e", "secret", "c")), R"(API_bindEmailAccount {"emailName":"e","pwd":"secret","code":"c"})"},
          {ASK(sdk.SDKUnBindEmailAccount("e", "c")), R"(API_unBindEmailAccount {"emailName":"e","code":"c"})"},
          {ASK(sdk.SDKSwitchEmailAccount("e", "\"")), R"(API_switchEmailAccount {"emailName":"e","pwd":"\""})"},
          {ASK(sdk.SDKResetEmailPwd("e", "c")), R"(API_resetEmailPwd {"emailName":"e","code":"c"})"},
          {ASK(sdk.SDKModifyEmailPwd("e", "o", "n")), R"(API_modifyEmailPwd {"emailName":"e","oldPwd":"o","newPwd":"n"})"},
          {ASK(sdk.SDKSkuDetails({})), "SkuDetails []"},
          {ASK(sdk.SDKGetRechargePriceInfo({}); sdk.SDKGetRechargePriceInfo({"a", "b"})), R"(SkuDetails ["a","b"])"},
          {ASK(sdk.SDKGetRechargePriceInfo({"\xff"})), "SkuDetails "},
          {ASK(sdk.SDKCheckGooglePreRegistrationCode("g")), R"(CheckGooglePreRegistrationCode {"pregift":"g"})"},
          {ASK(sdk.SDKConsumeGooglePreRegistrationCode(JsonTable{{"a", 1}})), R"(ConsumeGooglePreRegistrationCode {"a":1})"},
          {ASK(sdk.SDKOpenAIHelpFAQ("x")), "aihelp_openFAQs x"},
          {ASK(sdk.SDKOpenHelpShiftFAQ()), "helpShift_openFAQs "},
          {ASK(sdk.getAccountIsBind()), "us_checkBindAccount {}"},
          {ASK(sdk.getAccountIsBindEmail()), "us_checkBindEmailAccount {}"},
      },
      "Brevon_Channel_Spreads ");
  EXPECT_EQ(opened, 1);
  // The secrets above must reach the SDK, but the log may only show that the call was made.
  EXPECT_THAT(log.Take(), AllOf(HasSubstr("SDKGiftExchange : "), Not(HasSubstr("secret"))));
}

TEST_F(Requests, AnswersAreReadAndIdsKeptOnceKnown) {
  std::string heard;
  SDKUtilsFacade::OnCheckGooglePreRegistrationCode = {[&](bool success) { heard += success ? "y" : "n"; }};
  for (const char* reply : {R"({"result":"1"})", R"({"result":"0"})", "{}", "<html>", ""}) {
    Watch("Brevon_Channel_Spreads", reply);
    sdk.SDKCheckGooglePreRegistrationCode("gift");
  }
  // Only the result "1" counts as success. Five replies give four letters, so one of them brings
  // no callback at all.
  EXPECT_EQ(heard, "ynnn");

  // The last reply of the loop, an empty one, is still in place here, so the ids set by hand are
  // what comes back.
  sdk.appsflyerId = "flyer";
  sdk.appInstanceId = "instance";
  EXPECT_EQ(sdk.GetAppsflyerIdId() + sdk.GetAppInstanceId(), "flyerinstance");
  EXPECT_FALSE(sdk.getAccountIsBind());
  Watch("Brevon_Channel_Spreads", "1");
  // A reply that isn't empty wins over the id set before.
  EXPECT_TRUE(sdk.GetAppsflyerIdId() == "1" && sdk.getAccountIsBind() && sdk.getAccountIsBindEmail());

  heard.clear();
  for (std::string reply : {"", "a", "b"}) {
    Watch("Brevon_GetOpId", reply);
    Watch("Brevon_GetChannelId", reply + reply);
    // VOID is the SDK's way of having no id, and must be treated like an empty reply.
    Watch("Brevon_Channel_Spreads", reply.empty() ? "VOID" : reply);
    heard += Format("{0},{1},{2} ", sdk.SDKGetOPId(), sdk.SDKChannelId(), sdk.SDKGetAdjustAdid());
  }
  // Round one finds nothing, round two gets a and aa, and round three still shows them although
  // the SDK now says b and bb: the first real id stays.
  EXPECT_EQ(heard, ",, a,aa,a a,aa,a ");
}

TEST_F(Requests, MarketingHearsOfSomeLevelsAndTestersOfEverything) {
  std::string keys;
  // Only the event name matters here, so this listens directly instead of using Watch, which would
  // record the other arguments too.
  phone.On("Brevon_SendAnalyticsInfoLog", [&](auto& args) {
    keys += std::get<std::string>(args[0]) + " ";
    return "";
  });
  for (int level : {-1, 20, 21, 24, 25, 26}) sdk.SDKSendCityLevelLog(level);
  // Of the six levels -1, 20 and 25 are sent; 21, 24 and 26 are not.
  EXPECT_EQ(keys, "custom_city_level_-1 custom_city_level_20 custom_city_level_25 ");
  EXPECT_THAT(log.Take(), AllOf(Not(HasSubstr("sdklog---")), Not(HasSubstr("[TLog]"))));

  // Both switches are turned on, one for each of the two log forms expected below.
  SlgGame::Facade::ZDebug::IsDebug = true;
  sdk.IsShowTraceLog(true);
  JsonTable info{{"uni_roleId", "mine"}};
  sdk.SDKSendEventLog("login", info);
  // The table is filled in place: the caller's own one gains the device id and keeps the role id
  // it came with.
  EXPECT_TRUE(info.contains("uni_deviceId"));
  EXPECT_THAT(log.Take(), AllOf(HasSubstr("sdklog---login\n"), HasSubstr(R"([TLog] eventName=login, info={"uni_roleId":"mine",)")));
}

TEST_F(Requests, AnalyticsCallsGoThroughWhileThereIsAnActivity) {
  Expect({
      {ASK(AnalyticsAgent::EventTrack("e", JsonTable{{"a", "1"}})), R"(BrevonEventTrack e {"a":"1"})"},
      {ASK(AnalyticsAgent::EventStart("")), "BrevonEventStart "},
      {ASK(AnalyticsAgent::EventEnd("e", "{}")), "BrevonEventEnd e {}"},
      {ASK(AnalyticsAgent::EventIdentify("i")), "BrevonEventIdentify i"},
      {ASK(AnalyticsAgent::EventLogin("l")), "BrevonEventLogin l"},
      {ASK(AnalyticsAgent::EventLogout()), "BrevonEventLogout"},
      {ASK(AnalyticsAgent::EventUserSet("j")), "BrevonEventUserSet j"},
      {ASK(AnalyticsAgent::EventUserSetOnce("j")), "BrevonEventUserSetOnce j"},
      {ASK(AnalyticsAgent::EventUserAdd("j")), "BrevonEventUserAdd j"},
      {ASK(AnalyticsAgent::EventUserDelete()), "BrevonEventUserDelete"},
      {ASK(AnalyticsAgent::EventUserAppend("j")), "BrevonEventUserAppend j"},
      {ASK(AnalyticsAgent::EventUserUniqAppend("j")), "BrevonEventUserUniqAppend j"},
      {ASK(AnalyticsAgent::EventUserUnset("j")), "BrevonEventUserUnset j"},
      {ASK(AnalyticsUtils::Login("1_2")), "AnalyticsLogin 1_2"},
      {ASK(AnalyticsUtils::TimeEventEnd("e", {{"a", "1"}})), "AnalyticsTimeEventEnd a=1"},
  });
  // The activity is looked up by the first call and then kept, hence a single line for the whole
  // list. An empty event name is logged as an error but still sent.
  EXPECT_EQ(log.Take(), "brevon.android.pay.Brevon_GameEntry.currentActivity=GameActivity\nEventStart eventName is null!\n");
  Watch("BrevonEventGetDistinctId", "distinct");
  EXPECT_EQ(AnalyticsAgent::EventGetDistinctId(), "distinct");
  phone.Activity("");
  // Without this the kept activity would still be used, and the reply would be "distinct".
  AnalyticsAgent::_activity.clear();
  EXPECT_EQ(AnalyticsAgent::EventGetDistinctId(), "");
}

TEST_F(Requests, DialogsTakeTheHooksPropertiesOnlyWhereTheyBringNone) {
  Watch("Brevon_SendGameInfoLog");
  // Stands for the properties that the game adds after a login.
  AnalyticsUtils::GetTracePropObjectsAfterLogin = {[] { return JsonTable{{"fromHook", 1}}; }};
  AnalyticsUtils::DoTracePopUpEventLogWithDic({"ui", "title", "text", 7});
  // The backslash before the quote is there because the properties travel as JSON text inside
  // another JSON text.
  EXPECT_THAT(std::exchange(calls, ""), AllOf(HasSubstr("fromHook"), HasSubstr(R"(popUpWindowErrorCode\":7)")));
  // An empty table still counts as given, so the hook isn't asked. Without a fourth value the
  // error code is left out.
  AnalyticsUtils::DoTracePopUpEventLogWithDic({"ui", "title", "text"}, JsonTable());
  EXPECT_THAT(calls, AllOf(HasSubstr("title"), Not(HasSubstr("fromHook")), Not(HasSubstr("ErrorCode"))));
  // A property of the caller's that has the same name as one of the dialog's own is refused, not
  // overwritten.
  EXPECT_THROW(AnalyticsUtils::DoTracePopUpEventLogWithDic({}, JsonTable{{"popUpWindowTitle", 1}}), std::invalid_argument);
}

TEST_F(Requests, AnalyticsKnowsTimeAndPlace) {
  // The clock is driven by hand, so the time is fixed: seconds by default, milliseconds with true.
  EXPECT_EQ(AnalyticsUtils::GetNowTime(), 1'700'000'000);
  // Three results in a row: 7 is padded to "07", while "-7" and "123" are wide enough already.
  EXPECT_EQ(AnalyticsUtils::GetNowTime(true), 1'700'000'000'000);
  EXPECT_EQ(AnalyticsUtils::PartTimeFormat(7) + AnalyticsUtils::PartTimeFormat(-7) + AnalyticsUtils::PartTimeFormat(123),
            "07-7123");
  // A machine without a network may have no address, so the empty text passes too.
  EXPECT_THAT(AnalyticsUtils::GetIp(), AllOf(testing::MatchesRegex("([0-9]+(\\.[0-9]+){3})?"), Not("127.0.0.1")));
  using enum host::Platform;
  for (auto [platform, id] : {std::pair(Android, "GoolgePlay"), {IPhone, "AppleStore"}, {Desktop, "Desktop"}}) {
    host::Device::Current().platform = platform;
    EXPECT_EQ(AnalyticsUtils::GetPackageId(), id);
  }
}

TEST_F(Requests, TheNameServiceStartsOnceWithTheDeploymentsKeys) {
  // The keys must be read before init, which passes them on as they are at that moment.
  SlgGame::GameConfig::ReadSettings(R"({"HTTPDNS_ACCOUNT_ID":"1","HTTPDNS_KEY_ID":"2","HTTPDNS_KEY_SECRET":"3"})");
  Watch("getIPV4ByHost", "10.0.0.1");
  Watch("preLoadDomains");
  Watch("init");
  // A lookup doesn't wait for init.
  EXPECT_EQ(HttpDnsHelper::getIPV4ByHost("a"), "10.0.0.1");
  HttpDnsHelper::init();
  HttpDnsHelper::init();
  HttpDnsHelper::preLoadDomains({"a", "b"});
  // The gap after init is the application context, an object that Watch records as nothing but its
  // space. The second init leaves no trace.
  EXPECT_EQ(std::exchange(calls, ""), "getIPV4ByHost a\ninit  1 2 3\npreLoadDomains a b\n");

  // Opens the way for another start, this time without an activity: it must end before the Java
  // call.
  HttpDnsHelper::inited = false;
  phone.Activity("");
  HttpDnsHelper::init();
  EXPECT_EQ(calls, "");
  EXPECT_THAT(log.Take(), HasSubstr("joActivity is null"));
}

// Uses no fixture and so no fake phone, which means the Java class can't be found.
TEST(HttpDns, KnowsNoHostWithoutItsSdk) {
  // An earlier test may have left the name of the found class behind.
  HttpDns::Android::AndroidHttpDnsHelper::wrapper.reset();
  host::LogLines log;
  EXPECT_EQ(HttpDnsHelper::getIPV4ByHost("a"), "");
  EXPECT_EQ(log.Take(), "httpdnsWrapper is null\n");
}

}  // namespace
