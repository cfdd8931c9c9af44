/*
 * Shows the account services of the publisher on one screen: login, mail binding, recharge, gift
 * codes and notices. A button sends a request through SDKUtils, and the answer comes back later
 * through an event, whose handler writes it to a label. The showcase sets up the facades for the
 * web views and the payment dialog before it shows the screen, and clears them again when it
 * closes. The payment by code goes through Shop, which opens the stock dialog and then writes the
 * order anew in the language of the game.
 */
#include "localization/Lang.h"
#include "platform/CallbackParameter.h"
#include "platform/SDKUtils.h"
#include "platform/SDKUtilsFacade.h"
#include "platform/desktop/BrevonSdkCallBack.h"
#include "platform/desktop/BrevonSdkPay.h"
#include "platform/desktop/WebView.h"
#include "platform/desktop/WindowSDKWebView.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/facade/UI.h"
#include "util/CommonUtil.h"

using namespace VlkGame;
using ZarnThird::SDKUtils;
using Sdk = ZarnThird::SDKUtilsFacade;

namespace SlgGame::Hotfix {
namespace {

constexpr char kScreen[] = "UI-Account.prefab";

// Bind and recharge replies are both judged here, by the Result that CallbackParameter reads from
// the reply.
bool Succeeded(const std::string& reply) { return CallbackParameter("", reply).Result; }

// What the player asks of the publisher, and what comes of it.
class AccountUI : public UILogicBase {
 public:
  // The handlers touch the labels when an answer arrives, not now, so they rely on Controllers
  // having bound them by then.
  void OnInit() override {
    UILogicBase::OnInit();
    using Text = const std::string&;
    // A login changes more than this screen: the account is kept in CommonUtil, where other code
    // can read it.
    Sdk::OnSDKLoginSuccess += {this, [this](Text, Text user) {
                                 CommonUtil::PlayerAccount = user;
                                 user_->Text("Logged in as " + user);
                               }};
    Sdk::OnSDKLoginFail += {this, [this](Text) { user_->Text("The login failed"); }};
    // A real player would read the code in his mail, and choose a password.
    Sdk::OnSDKSendEmailCode += {this, [this](Text, bool sent) {
                                  // The sent code leads straight to the binding, so one press of
                                  // the mail button runs both steps. The address is taken from the
                                  // field at this moment.
                                  if (sent) SDKUtils::Inst().SDKBindEmailAccount(address_->Text(), "open sesame", "246810");
                                }};
    Sdk::OnBindAccountTraceRecord += {this, [this](Text reply) { mail_->Text(Succeeded(reply) ? "Bound" : "Not bound"); }};
    // The total is changed and shown in one expression. From 0, a success shows 60 gems and a
    // second one 120, while a failure adds 0 and writes the old total again.
    Sdk::OnSDKRechargeResult +=
        {this, [this](Text reply) { gems_->Text(Format("{0} gems", bought_ += Succeeded(reply) ? 60 : 0)); }};
    Sdk::OnSDKGiftCodeSuccessResult += {this, [this](Text) { gift_->Text("Redeemed"); }};
    Sdk::OnSDKGiftCodeFailResult += {this, [this](Text) { gift_->Text("No such code"); }};
    // Ends the loading sign that the notice button put up, whatever the answer is. An answer other
    // than "1" counts as no news.
    BrevonSdkCallBack::Brevon_CheckNotice += {this, [this](Text on) {
                                                WindowSDKWebView::GetInstance()->hideloading();
                                                notice_->Text(on == "1" ? "There is news" : "No news");
                                              }};
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Box:User:State", user_);
    ui("Box:Mail:State", mail_);
    ui("Box:Gems:State", gems_);
    ui("Box:Gift:State", gift_);
    ui("Box:Notice:State", notice_);
    ui("Box:Mail:Input", address_);
    ui("Box:Gift:Input", code_);
    // The count lives on inside the lambda between calls and picks the next slot: the user button
    // gets 0, the notice button 4. The array has five places, so a sixth button needs a larger
    // one. The handler copies its action, because it runs long after the locals here are gone.
    auto button = [&, count = size_t(0)](const char* path, auto action) mutable {
      ui(path, buttons_[count++], {this, [action](GameObject*) { action(SDKUtils::Inst()); }});
    };
    button("Box:User:Do", [](SDKUtils& sdk) { sdk.SDKLogin(); });
    button("Box:Mail:Do", [this](SDKUtils& sdk) {
      // An empty field gets a question for an answer, and no request goes out.
      if (address_->Text().empty()) return mail_->Text("Which address?");
      sdk.SDKSendEmailCode(address_->Text(), "bind");
    });
    // The 60 here must agree with the 60 that the recharge handler adds, as that handler does not
    // take the amount from the reply.
    button("Box:Gems:Do",
           [](SDKUtils& sdk) { sdk.SDKRecharge("gems_60", "99", "USD", "Gems", "60", "A pouch of gems", "", "{}"); });
    button("Box:Gift:Do", [this](SDKUtils& sdk) {
      if (code_->Text().empty()) return gift_->Text("Which code?");
      sdk.SDKGiftExchange(code_->Text(), "", "{}");
    });
    // The sign goes up before the check is sent, so even an answer that came at once would find it
    // there to hide.
    button("Box:Notice:Do", [](SDKUtils&) {
      WindowSDKWebView::GetInstance()->startloading();
      WindowSDKWebView::GetInstance()->checkBrevonPcNotice("1.0");
    });
  }

 private:
  Ptr<GameLabel> user_, mail_, gems_, gift_, notice_;
  Ptr<GameInputField> address_, code_;
  std::array<Ptr<GameButton>, 5> buttons_;
  int bought_ = 0;
};
REGISTER_UI(kScreen, AccountUI);

// The dialog itself describes the order in Chinese.
class Shop : public BrevonSDK::IBrevonSdkPay {
 public:
  // The stock dialog has to open first, since its text can be replaced only once shop.ui is there.
  // A detail that the order lacks becomes empty text, so an order need not name all five.
  void ShowPayGUI(const ::Utils::JsonTable& order, const Func<void>& close) override {
    BrevonSdkPay& shop = *BrevonSdkPay::Instance();
    shop.ShowPayGUI(order, close);
    auto told = [&](const char* key) { return BrevonSDK::Written(order, key).value_or(""); };
    if (shop.ui)
      shop.ui->PayTxt->text(
          Lang::Get("pay_order", told("propName"), told("propCount"), told("chargeCash"), told("propDes"), told("orderId")));
  }
};

class AccountShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    // Their scene objects own the two views.
    BrevonSDK::Facade::mBrevonSDK = {std::shared_ptr<void>(), WindowSDKWebView::GetInstance()};
    // A shared_ptr made from an empty owner and a plain pointer counts nothing and deletes
    // nothing. Clearing the two view facades therefore leaves the views to their scene objects.
    BrevonSDK::Facade::webviewMobile = {std::shared_ptr<void>(), WebView::GetInstance()};
    // The shop, unlike the views, is owned through its facade. It must be set before the payment
    // button is pressed, which calls straight through it.
    BrevonSDK::Facade::mBrevonSdkPay = std::make_shared<Shop>();
    VlkGame::Facade::UI::ShowUI(kScreen);
    // The machine's own phone takes every payment at once; some channels send this instead.
    Button("Pay by code", {this, [] {
                             // getenv gives null for a variable that is not set, and a null must
                             // not reach the formatting as text.
                             const char* cloud = std::getenv("CLOUD_SERVER");
                             BrevonSDK::Facade::mBrevonSdkPay->ShowPayGUI(
                                 {{"propName", "Gems"},
                                  {"propCount", 60},
                                  {"chargeCash", 99},
                                  {"payUrl", Format("http://{0}/shop/code.png", cloud ? cloud : "")}},
                                 {});
                           }});
  }

  // The screen goes first, as its buttons use these services. The facades are cleared before the
  // scene objects behind them are destroyed, so they are not left pointing at views that are gone.
  void Close() override {
    VlkGame::Facade::UI::HideUIAndDestroy(kScreen);
    BrevonSDK::Facade::mBrevonSDK = nullptr;
    BrevonSDK::Facade::webviewMobile = nullptr;
    BrevonSDK::Facade::mBrevonSdkPay = nullptr;
    host::Destroy(WindowSDKWebView::channel);
    host::Destroy(WebView::channel);
    if (PayGUI* dialog = BrevonSdkPay::Instance()->ui) host::Destroy(dialog->gameObject());
  }

  // Presses the dialog's own close button, so that closing does whatever it does for the player.
  // The result tells whether a dialog was found, not whether it is still there.
  bool CloseDialog() override {
    PayGUI* dialog = BrevonSdkPay::Instance()->ui;
    if (dialog) dialog->BtnClose->OnClick();
    return dialog;
  }
};
SHOWCASE("Account", AccountShow);

}  // namespace
}  // namespace SlgGame::Hotfix
