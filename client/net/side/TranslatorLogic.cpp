#include "net/side/TranslatorLogic.h"

#include "localization/LocalizationMod.h"

namespace Tessaly::Translator {

using namespace Proto;

TranslatorLogic::TranslatorLogic(Net::NetLogic& net, int32_t netType, TranslatorHandler& handler)
    : ServiceClient(net, netType, handler), handler_(handler) {
  Start();
}

void TranslatorLogic::DoCSTranslator(const std::string& msgId, const std::string& text, Func<void> onSuccess,
                                     FailedHandler onFailed) {
  auto request = CSTranslatorClientRequest::New();
  request->MsgId(msgId);
  request->SourceLanguageText(text);
  request->TargetLanguageCode(int32_t(SlgGame::LocalizationMod::Inst().CurrentLanguage()));
  Request(*request, MsgDef::SCTranslatorClientResponse, onSuccess, onFailed);
}

void TranslatorLogic::DeliverReady(bool ready) {
  handler_.Post([&on = handler_.OnStatusChangedHandler, ready] { on.Invoke(ready); });
}

void TranslatorLogic::Deliver(const MessageBase& message) {
  auto* reply = dynamic_cast<const SCTranslatorClientResponse*>(&message);
  if (!reply) return;
  handler_.Post([&on = handler_.OnSCTranslatorHandler, id = std::string(reply->MsgId()),
                 text = std::string(reply->TargetLanguageText())] { on.Invoke(id, text); });
}

}  // namespace Tessaly::Translator
