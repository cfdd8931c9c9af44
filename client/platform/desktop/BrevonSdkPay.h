#pragma once
// The dialog that shows an order and the QR code to pay it with, of the built-in template "PayGUI". One at a time.
#include "engine/core/STTask.h"
#include "host/canvas/Image.h"
#include "host/canvas/Selectable.h"
#include "host/canvas/Text.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "platform/Facade.h"

namespace host {
class WebRequest;
}

class PayGUI : public host::Component {
  DESCRIBE(PayGUI, host::Component)

 public:
  Ref<host::TextGraphic> PayTxt, PayTipTxt;
  Ref<host::Image> PayImg;
  Ref<host::Button> BtnClose;
  Func<void> Close;

  void ShowUI(const std::string& text, const std::string& qrcode, Func<void> onClose);  // the picture in Base64
  void ShowURLTextureUI(const std::string& text, const std::string& url, Func<void> onClose);

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnDestroy() override { ShowCode(nullptr); }

 private:
  void ShowCode(host::Texture* texture);
  static STTask<> ReadCode(Ref<PayGUI> dialog, std::shared_ptr<host::WebRequest> download);

  Ref<host::Sprite> code_;
  std::shared_ptr<host::WebRequest> download_;
};

class BrevonSdkPay : public BrevonSDK::IBrevonSdkPay {
 public:
  static const std::shared_ptr<BrevonSdkPay>& Instance();

  Ref<host::GameObject> payGUI;  // the template
  Ref<PayGUI> ui;

  void ShowPayGUI(const Utils::JsonTable& table, const Func<void>& close) override;
};
