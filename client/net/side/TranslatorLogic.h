#pragma once
#include "messages/translator.h"
#include "net/side/ServiceClient.h"

namespace Tessaly::Translator {

// Tells the main thread what the translator says.
struct TranslatorHandler : Utils::ThreadHandler {
  Utils::ThreadAction::PersistAction<bool> OnStatusChangedHandler;
  Utils::ThreadAction::PersistAction<std::string, std::string> OnSCTranslatorHandler;  // the text's id, its translation
};

// Has texts translated into the player's language. Connection and handler must outlive this.
class TranslatorLogic : public Net::ServiceClient<Proto::MsgParser, Proto::MsgDef, Proto::MessageBase> {
 public:
  TranslatorLogic(Net::NetLogic& net, int32_t netType, TranslatorHandler& handler);
  ~TranslatorLogic() { Dispose(); }

  void DoCSTranslator(const std::string& msgId, const std::string& text, Func<void> onSuccess = {}, FailedHandler onFailed = {});

 private:
  void Deliver(const Proto::MessageBase& message) override;
  void DeliverReady(bool ready) override;

  TranslatorHandler& handler_;
};

}  // namespace Tessaly::Translator
