/*
 * Tests the desktop's login, notice, pay and web pages, the spinner, and the helpers for settings
 * and the window title. The fixture builds small templates and a picture in memory, serves replies
 * from a local test server, and has the BrevonSdkCallBack slots write what they get into one
 * string. A test drives a page, lets the loop run where objects are destroyed or downloads arrive,
 * and then compares that string and the captured log.
 */
#include "host/window/Desktop.h"

#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/base/Base64.h"
#include "host/base/Files.h"
#include "host/base/LogLines.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/web/UrlEscape.h"
#include "platform/PlatformTest.h"
#include "platform/desktop/BrevonLog.h"
#include "platform/desktop/BrevonSdkCallBack.h"
#include "platform/desktop/BrevonSdkPay.h"
#include "platform/desktop/Tools.h"
#include "platform/desktop/WebView.h"
#include "platform/desktop/WindowSDKWebView.h"
#include "resources/GameConfig.h"

using host::GameObject;
using host::Loop;
using testing::HasSubstr;
using testing::Not;
using Text = const std::string&;
using Slots = BrevonSdkCallBack;

namespace {

struct Pages : PlatformTest {
  Pages() {
    host::Screen::Resize(800, 600);
    // The picture is 3 by 2, so a test can recognise it by its width after it has been through
    // Base64. The same file serves as the spinner's texture.
    host::Picture(3, 2, {0, 0, 0, 255}).SavePng(folder / "code.png");
    host::BuiltIn::Use(host::AssetBundle::OpenMemory(host::PackBundle({
        {"brevon_loading.png", host::ReadFile(folder / "code.png")},
        {"sdk.txt", "a = 1\r\nb=2=3\nc"},
        {"WebView.prefab", R"({"components": {"WebView": {"mobileWebview": "Page"}},
                               "children": [{"name": "Page", "components": {"WebPage": {}}}]})"},
        {"PayGUI.prefab",
         R"({"components": {"RectTransform": {}, "Canvas": {}, "PayGUI": {"PayTxt": "T", "PayImg": "I", "BtnClose": "B"}},
                              "children": [{"name": "T", "components": {"RectTransform": {}, "Text": {}}},
                                           {"name": "I", "components": {"RectTransform": {}, "Image": {}}},
                                           {"name": "B", "components": {"RectTransform": {}, "Button": {}}}]})"},
    })));
    // The user centre's address is the test server's, while the page host is only ever looked for
    // in logged addresses.
    SlgGame::GameConfig::ReadSettings(Utils::ToJson({{"PCSDK_PAGE_HOST", "https://pages"},
                                                     {"PCSDK_UCENTER_URL", server.Url()},
                                                     {"WINDOW_TITLE", "Castle"},
                                                     {"WINDOW_CAPTION", "城堡"}}));
    // Each slot adds its own word and the arguments, so a wrong slot, a wrong order or a second
    // call shows up as a different string.
    Slots::Brevon_LoginSuccess = {[this](Text data) { heard += "in " + data; }};
    Slots::Brevon_LoginFail = {[this](int code, Text text) { heard += ToText(code) + text; }};
    Slots::Brevon_LoginCancel = {[this] { heard += "cancel"; }};
    Slots::Brevon_LoginQuit = {[this] { heard += "quit"; }};
    Slots::Brevon_CheckNotice = {[this](Text on) { heard += "notice " + on; }};
    Slots::PaymentSuccess = {[this](Text code, Text ssid, Text pbid) { heard += "paid " + code + ssid + pbid; }};
    Slots::PaymentFail = {[this](Text code, Text ssid, Text pbid) { heard += "unpaid " + code + ssid + pbid; }};
    pages.serviceId = "s";
    pages.channelId = "c";
    pages.deviceGroupId = "d";
    pages.localeId = "l";
  }
  ~Pages() override {
    // Scenes go before the bundles their objects were loaded from, and RunDestroys then carries
    // out the destroys still waiting, so nothing is left for the next test.
    host::Scene::UnloadAll();
    host::BuiltIn::Use(nullptr);
    host::AssetBundle::UnloadAll();
    host::RunDestroys();
  }
  // Empties the record as it reads it, so each check sees only what came since the last one.
  std::string Heard() { return std::exchange(heard, ""); }
  // Base64 may contain "+", "/" and "=", which have to be escaped within an address.
  static std::string Encoded(Text json) { return host::UrlEscape(host::ToBase64(json)); }

  host::TestServer server;
  host::LogLines log;
  WindowSDKWebView& pages = *WindowSDKWebView::GetInstance();
  std::string heard;
};

TEST_F(Pages, OneLoginPageOpensAndItsAnswerClosesIt) {
  // No address is set yet, so each of the three calls fails with -1 and opens nothing.
  pages.BrevonLogin();
  pages.BrevonLogin("", "config");
  pages.BrevonOpenUrl("", 1, 1);
  EXPECT_EQ(Heard(), "-1配置参数异常-1配置参数异常-1配置参数异常");
  pages.initUserUrl = "user";
  pages.pageInitJson = "INIT";
  pages.BrevonLogin();
  // A second login while the page is open must not add another page component.
  pages.BrevonLogin();
  EXPECT_EQ(pages.channel->GetComponents<BrevonSdkWebView>().size(), 1u);
  EXPECT_THAT(log.Take(),
              HasSubstr("BrevonSdkWebView showWebView url= https://pages/v2/pcsdk/index.html#/login/qrcode?pageInit=INIT\n"));

  // The first two replies have a userId, once as text and once as a number. The last two are no
  // JSON and a table without the id; they fail with -1 but still have to close the page.
  const std::pair<std::string, std::string> replies[] = {
      {R"({"userId":"7","token":"secret"})", R"(in {"userId":"7","token":"secret"})"},
      {R"({"userId":8})", R"(in {"userId":8})"},
      {"secret", "-1登录数据异常"},
      {"{}", "-1登录数据异常"}};
  for (auto& [reply, result] : replies) {
    pages.BrevonLogin();
    pages.mWebView->LoginSuccess(reply);
    EXPECT_EQ(Heard(), result);
    EXPECT_FALSE(pages.isLogin || pages.channel->ActiveSelf());
  }
  // The 8 comes from the second reply, so the failed ones after it have not cleared the id.
  EXPECT_EQ(pages.userId, "8");
  // Neither the token nor a reply that couldn't be read may reach the log.
  EXPECT_THAT(log.Take(), Not(HasSubstr("secret")));

  pages.BrevonOpenUrl("page before", 1, 1);
  pages.BrevonOpenUrl("page", 0, -5);
  // A width of 0 and a height of -5 fall back to the screen's size. The sum packs both into one
  // number: 800 * 1000 + 600 = 800600.
  EXPECT_EQ(pages.mWebMidView->width * 1000 + pages.mWebMidView->height, 800'600);
  // With BrevonLog switched off, the line expected below shows that this message doesn't depend on
  // isOutLog.
  BrevonLog::isOutLog = false;
  log.Take();
  pages.mWebMidView->LoginCancel();
  pages.mWebMidView->LoginQuit();
  BrevonLog::isOutLog = true;
  EXPECT_EQ(Heard() + log.Take(), "cancelquit退出游戏2\n");
  Loop::Run(1);
  // After a frame the login page is gone, and of the two pages opened by address only the later
  // one is left.
  EXPECT_TRUE(pages.mWebMidView && !pages.channel->GetComponent<BrevonSdkWebView>());
  EXPECT_EQ(pages.channel->GetComponents<BrevonSdkWebMidView>().size(), 1u);
}

TEST_F(Pages, AnOrderReachesThePayPageButNotTheLog) {
  // "A|B" contains the separator of payData, to see what becomes of it.
  auto pay = [&] { pages.BrevonPCPay("p1", "", "USD", "", "", "", "", "secret", "", "", "A|B", "", ""); };
  pay();
  // Without a pay address the order fails at once with code 100 and no page is made.
  EXPECT_TRUE(Heard() == "unpaid 100" && !pages.mPayWebView);
  pages.initPayUrl = "pay";
  pages.userId = "7";
  pay();
  // The thirteen arguments are joined by "|", followed by the userId 7 and an empty field. "A|B"
  // has become "A B", so a bar inside a value can't shift the fields after it.
  EXPECT_EQ(
      pages.pagePayJson,
      Encoded(R"({"serviceId":"s","channelId":"c","deviceGroupId":"d","localeId":"l","payData":"p1||USD|||||secret|||A B|||7|"})"));
  EXPECT_THAT(log.Take(),
              AllOf(HasSubstr("#/pay/qrcode_pay?pageInit="), Not(HasSubstr("secret")), Not(HasSubstr(pages.pagePayJson))));
  // A failed payment gives 102 and a successful one 101. Paying again in between shows that a
  // failure doesn't block the next order.
  pages.mPayWebView->PayFail("s", "p");
  pay();
  Loop::Run(1);
  pages.mPayWebView->PaySuccess("s", "p");
  EXPECT_EQ(Heard(), "unpaid 102sppaid 101sp");
}

TEST_F(Pages, TheUserCentreSaysWhetherThereIsANotice) {
  // The switch counts only with status "1" and a noticeSwitch present; other readable or
  // unreadable answers give "0". A 503 calls no slot at all.
  const std::pair<host::TestServer::Page, const char*> replies[] = {{{R"({"status":"1","data":{"noticeSwitch":"2"}})"}, "notice 2"},
                                                                    {{R"({"status":"0","data":{"noticeSwitch":"2"}})"}, "notice 0"},
                                                                    {{R"({"status":"1"})"}, "notice 0"},
                                                                    {{"<html>"}, "notice 0"},
                                                                    {{"", 503}, ""}};
  for (auto& [page, result] : replies) {
    server.Once("/ucenter2.0/entry/pageCommon.htm", page);
    pages.checkBrevonPcNotice("1.2");
    log.Take();
    // The log is what is waited for, because the 503 case leaves no other sign that the request
    // has ended.
    EXPECT_TRUE(host::WaitFor([&] { return !log.Take().empty(); }));
    EXPECT_EQ(Heard(), result) << page.body;
  }
  // The body is escaped JSON without Base64 and says "localId", while the page's pageInit below is
  // Base64 and says "localeId".
  EXPECT_EQ(
      server.Requests().at(0).body,
      host::UrlEscape(
          R"({"service":"brevon.platform.ucenter.getNoticeSwitch","serviceId":"s","deviceGroupId":"d","localId":"l","gameVersion":"1.2"})"));
  pages.BrevonPcNotice("1.2");
  pages.BrevonPcNotice("1.2");
  EXPECT_EQ(pages.channel->GetComponents<BrevonSdkNoticeWebView>().size(), 1u);
  EXPECT_THAT(log.Take(), HasSubstr("#/prompt_notice?pageInit=" +
                                    Encoded(R"({"serviceId":"s","deviceGroupId":"d","localeId":"l","gameVersion":"1.2"})")));
  // A space must become "%20", not "+".
  EXPECT_EQ(host::UrlEscape("a+/= b"), "a%2B%2F%3D%20b");
}

TEST_F(Pages, OnePayDialogShowsTheOrderAndItsCode) {
  BrevonSdkPay& pay = *BrevonSdkPay::Instance();
  // propCount is a number here and the rest are texts; both have to show up as plain text in the
  // dialog.
  Utils::JsonTable order{{"propName", "Gems"}, {"propCount", 5}, {"chargeCash", "99"}, {"propDes", "Red"}, {"orderId", "secret"}};
  auto show = [&](const char* key, Text value) {
    order[key] = value;
    pay.ShowPayGUI(order, {[&] { heard += "closed"; }});
    Loop::Run(1);
    return pay.ui;
  };
  Ref first = show("qrcode", ToolsTexture2d::Texture2dToBase64(folder / "code.png"));
  EXPECT_EQ(first->PayTxt->text(), "商品名称：Gems\n商品数量：5\n商品价格：99分\n商品描述：Red\n订单信息：secret");
  Ref code = first->PayImg->Sprite()->Texture();
  EXPECT_EQ(code->Width(), 3);
  // "?!" can't be decoded, so the new dialog has no picture, and the code of the order before must
  // not stay in it.
  EXPECT_FALSE(show("qrcode", "?!")->PayImg->Sprite());
  Loop::Run(1);
  // References to destroyed objects test as false: the first dialog went together with its texture
  // when the second was shown.
  EXPECT_FALSE(first || code);
  EXPECT_THAT(log.Take(), AllOf(HasSubstr("no Base64"), Not(HasSubstr("secret"))));

  // qrcode has to be emptied first, since it is preferred to payUrl. "/page" then gives a download
  // that succeeds but is no picture.
  order["qrcode"] = "";
  server.Serve("/page", "<html>");
  server.Serve("/code", host::ReadFile(folder / "code.png"));
  show("payUrl", server.Url("/page"));
  EXPECT_TRUE(host::WaitFor([&] { return log.Take().find("资源下载失败：" + server.Url("/page")) != std::string::npos; }));
  show("payUrl", server.Url("/code"));
  EXPECT_TRUE(host::WaitFor([&] { return pay.ui->PayImg->Sprite() != nullptr; }));
  // The same dialog may go on to another order, also from the callback that tells of its end.
  auto close = [&, said = std::string("closed")] {
    // This replaces Close while it is running. The click handler calls a copy, so the captured
    // said is still alive on the next line; called in place, the closure would be destroyed under
    // it.
    pay.ui->ShowUI("", "", {});
    heard += said;
  };
  pay.ui->ShowURLTextureUI("", server.Url("/page"), {close});
  EXPECT_FALSE(pay.ui->PayImg->Sprite()) << "nobody pays for the other order";
  pay.ui->BtnClose->OnClick();
  Loop::Run(1);
  EXPECT_EQ(Heard(), "closed");
  // The click destroys the dialog even though its callback has given it another order.
  EXPECT_FALSE(pay.ui);

  pay.ShowPayGUI(order, {});
  pay.ui->BtnClose = nullptr;  // a studio's own dialog may lack it
  Loop::Run(1);
  EXPECT_THAT(log.Take(), HasSubstr("no BtnClose"));
}

TEST_F(Pages, TheSpinnerTurnsClockwiseWhileItIsWanted) {
  Loop::Run(2);
  EXPECT_FALSE(GameObject::Find("Spinner"));
  pages.mBrevonLoading->easeType = BrevonLoading::EaseType::linear;
  pages.startloading();
  // 375 steps of 0.01 make 3.75 seconds: one turn of 3 seconds and a quarter of the next. Linear
  // easing makes that 90 degrees, so the spinner's up direction points to the right.
  Loop::Run(375, 0.01f);
  auto* spinner = GameObject::Find("Spinner")->transform();
  EXPECT_NEAR(spinner->Up().x, 1, 0.01);
  EXPECT_EQ(host::Vec2(spinner->Position()), host::Vec2(400, 300));
  pages.close();
  Loop::Run(1);
  EXPECT_FALSE(GameObject::Find("Spinner"));

  using enum BrevonLoading::EaseType;
  // From 10 to 30 the span is 20. Linear is clamped at 1 and gives 30; easeInQuad at 0.5 gives
  // 0.25, so 15; easeInOutQuad at 0.75 gives 0.875, so 27.5; easeInOutCirc at 0.3 gives (1 - 0.8)
  // / 2 = 0.1, so 12.
  for (auto [type, at, value] :
       {std::tuple(linear, 2.0f, 30.0f), {easeInQuad, 0.5f, 15}, {easeInOutQuad, 0.75f, 27.5f}, {easeInOutCirc, 0.3f, 12}})
    EXPECT_NEAR(BrevonLoading::EasingFromType(10, 30, at, type), value, 1e-3);
}

TEST_F(Pages, ThePhonesPageStandsInItsPanel) {
  // Builds Canvas, Panel and GameObject inside one another; the view has to end up under the
  // innermost.
  auto* panel =
      GameObject::Create("GameObject", GameObject::Create("Panel", GameObject::Create("Canvas")->transform())->transform());
  WebView* view = WebView::GetInstance();
  EXPECT_EQ(view->transform()->Parent(), panel->transform());
  for (Text url : {"a", "b"}) {
    log.Take();
    view->OpenURL(url, nullptr, 4, 3);
    Loop::Run(2);
    // The start line belongs to the first opening only, so its absence for "b" shows that the
    // closed page is used again.
    EXPECT_EQ(log.Take(), (url == "a" ? " WindowSDKWebView start\n" : "") + ("Web page of 4 by 3: " + url) + "\n");
    view->CloseURL();
    EXPECT_FALSE(view->mobileWebview->view->visible || view->mobileWebview->ActiveAndEnabled());
  }
  // These pointers are built on an empty owner, so they point at the objects without keeping them
  // alive and wouldn't turn null by themselves. That they are empty after DestroyNow shows that
  // the destruction clears them.
  BrevonSDK::Facade::webviewMobile = {std::shared_ptr<void>(), view};
  BrevonSDK::Facade::mBrevonSDK = {std::shared_ptr<void>(), &pages};
  host::DestroyNow(panel);
  host::DestroyNow(pages.channel);
  EXPECT_FALSE(BrevonSDK::Facade::webviewMobile);
  EXPECT_FALSE(BrevonSDK::Facade::mBrevonSDK);
  // With a bundle that lacks the WebView template, GetInstance has to give null.
  host::BuiltIn::Use(host::AssetBundle::OpenMemory(host::PackBundle({{"other.txt", ""}})));
  EXPECT_FALSE(WebView::GetInstance());
}

TEST_F(Pages, SettingsAreReadAndWrittenAndTheWindowRenamed) {
  BrevonSdkConfigIni ini{.path = folder / "sdk.ini"};
  EXPECT_FALSE(ini.BrevonSdkConfigAnalysis("missing") || ini.IsIniPath());
  EXPECT_TRUE(ini.BrevonSdkConfigAnalysis("sdk"));
  // Of "a = 1", "b=2=3" and "c", the spaces and the carriage return are trimmed, the part after a
  // second "=" is dropped, and a line without "=" is skipped.
  EXPECT_EQ(ini.keyVal, (std::map<std::string, std::string>{{"a", "1"}, {"b", "2"}}));
  // Reading the same settings into the same object again throws.
  EXPECT_THROW(ini.BrevonSdkConfigAnalysis("sdk"), std::invalid_argument);
  ini.WriteIniContent("s", "a", "1");
  ini.WriteIniContent("s", "b", "2");
  // A value with a line break could smuggle in a second entry. The reads below still find 1 and 2,
  // so nothing of it was written.
  ini.WriteIniContent("s", "a", "3\nb=4");
  EXPECT_TRUE(ini.IsIniPath());
  // "A" finds the key "a", so case doesn't matter, and the absent "c" gives the default.
  for (auto [key, value] : {std::pair("A", "1"), {"b", "2"}, {"c", "none"}})
    EXPECT_EQ(BrevonSdkConfigIni::GetPrivateProfileString("s", key, "none", ini.path), value);

  // Only a window that bears the configured WINDOW_TITLE gets the WINDOW_CAPTION; another title
  // stays.
  for (auto [before, after] : {std::pair("Other", "Other"), {"Castle", "城堡"}}) {
    host::Desktop::WindowTitle(before);
    ToolsWindowText::ResetWindowText();
    EXPECT_EQ(host::Desktop::WindowTitle(), after);
  }
}

}  // namespace
