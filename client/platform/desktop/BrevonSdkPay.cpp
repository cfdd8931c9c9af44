/*
 * Shows an order with the QR code to pay it. BrevonSdkPay makes a fresh PayGUI from the template
 * for each order and gives it either a Base64 picture or an address to download one from. Both
 * ways end in ShowCode, which owns the current sprite, its texture and the running download.
 */
#include "platform/desktop/BrevonSdkPay.h"

#include "host/assets/BuiltIn.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/web/WebRequest.h"
#include "net/http/WebMedia.h"
#include "platform/desktop/BrevonLog.h"
#include "platform/desktop/Tools.h"

using host::Console;
using host::LogType;

REGISTER(PayGUI);

void PayGUI::Fields(host::FieldList& f) {
  f("PayTxt", PayTxt);
  f("PayTipTxt", PayTipTxt);
  f("PayImg", PayImg);
  f("BtnClose", BtnClose);
}

void PayGUI::Start() {
  // Without the button the dialog still shows its order, but nothing here calls Close.
  if (!BtnClose) return Console::Write(LogType::Error, "The dialog PayGUI has no BtnClose");
  BtnClose->OnClick += {this, [this] {
                          host::Destroy(gameObject());
                          if (const auto close = Close) close();  // it may set another one
                        }};
}

void PayGUI::ShowCode(host::Texture* texture) {
  // Emptying download_ is also what makes a ReadCode still under way drop its picture.
  if (auto download = std::move(download_)) download->Dispose();
  if (code_) {
    // The sprite doesn't free its texture, so both are destroyed, the texture first while the
    // sprite can still name it.
    host::Destroy(code_->Texture());
    host::Destroy(code_);
  }
  code_ = texture ? new host::Sprite(texture, {0, 0, float(texture->Width()), float(texture->Height())}, {0, 0}) : nullptr;
  if (PayImg) PayImg->Sprite(code_);
}

void PayGUI::ShowUI(const std::string& text, const std::string& qrcode, Func<void> onClose) {
  if (PayTxt) PayTxt->text(text);
  Close = std::move(onClose);
  host::Texture* texture = ToolsTexture2d::Base64ToTexture2d(qrcode);
  if (texture) {
    texture->FilterMode(host::Filter::Trilinear);
    texture->WrapMode(host::Wrap::Clamp);
  }
  ShowCode(texture);
}

void PayGUI::ShowURLTextureUI(const std::string& text, const std::string& url, Func<void> onClose) {
  if (PayTxt) PayTxt->text(text);
  Close = std::move(onClose);
  // Has to come before download_ is set, or it would dispose the new request.
  ShowCode(nullptr);  // that of another order
  download_ = host::WebRequest::GetFromWeb(url);
  download_->Send({this, [this](host::WebRequest& request) {
                     if (request.Result() == host::WebResult::Success) ReadCode(this, download_);
                   }});
}

STTask<> PayGUI::ReadCode(Ref<PayGUI> dialog, std::shared_ptr<host::WebRequest> download) {
  co_await SlgGame::WebMedia::ReadPicture(download);
  // The dialog may have been destroyed or given another order during the wait, and an old code
  // must not appear beside a new order.
  if (!dialog || dialog->download_ != download) co_return;
  // The pointer form gives null instead of throwing when the content is no picture, such as an
  // HTML page.
  auto* picture = std::any_cast<host::Picture>(&download->content);
  if (!picture) co_return Console::Write(LogType::Error, "资源下载失败：" + download->Url());
  BrevonLog::Log("下载成功");
  dialog->ShowCode(new host::Texture(std::move(*picture)));
}

const std::shared_ptr<BrevonSdkPay>& BrevonSdkPay::Instance() {
  static const auto instance = std::make_shared<BrevonSdkPay>();
  return instance;
}

void BrevonSdkPay::ShowPayGUI(const Utils::JsonTable& table, const Func<void>& close) {
  if (!payGUI) payGUI = host::BuiltIn::Load<host::GameObject>("PayGUI");
  if (ui) host::Destroy(ui->gameObject());
  // A template that is missing or lacks the PayGUI component leaves ui null, and no dialog
  // appears.
  ui = payGUI && payGUI->GetComponent<PayGUI>() ? host::GameObject::Instantiate(payGUI)->GetComponent<PayGUI>() : nullptr;
  if (!ui) return;
  auto shown = [&](const char* key) { return BrevonSDK::Written(table, key).value_or(""); };
  const std::string text = Format("商品名称：{0}\n商品数量：{1}\n商品价格：{2}分\n商品描述：{3}\n订单信息：{4}", shown("propName"),
                                  shown("propCount"), shown("chargeCash"), shown("propDes"), shown("orderId"));
  Console::Write(LogType::Error, "---->***");  // the order is between the player and the shop
  // A picture in the order goes before payUrl, which is only used when qrcode is empty or missing.
  if (std::string qrcode = Utils::Text(table, "qrcode"); !qrcode.empty()) ui->ShowUI(text, qrcode, close);
  else ui->ShowURLTextureUI(text, Utils::Text(table, "payUrl"), close);
}
