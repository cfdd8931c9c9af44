#pragma once
#include "messages/translator.h"
#include "net/side/ServiceClient.h"

namespace Tessaly::Translator {

// Tells the main thread what the translator says.
struct TranslatorHandler : Utils::ThreadHandler {
  Utils::ThreadAction::PersistAction<bool> OnStatusChangedHandler;
  Utils::ThreadAction::PersistAction<std::string, std::string> OnSCTranslatorHandler;  // the text's id, its translation

  // Any thread: the listeners hear of it at the next Update.
  void OnStatusChanged(bool isReady) {
    Post([this, isReady] { OnStatusChangedHandler.Invoke(isReady); });
  }
  void OnSCModFind(const std::string& msgId, const std::string& text) {
    Post([this, msgId, text] { OnSCTranslatorHandler.Invoke(msgId, text); });
  }
};

// Has texts translated into the player's language. Connection and handler must outlive this.
class TranslatorLogic : public Net::ServiceClient<Proto::MsgParser, Proto::MsgDef, Proto::MessageBase> {
 public:
  TranslatorLogic(Net::NetLogic& net, int32_t netType, TranslatorHandler& handler, std::string userId, int32_t serverId);
  ~TranslatorLogic() { Dispose(); }

  void DoCSTranslator(const std::string& msgId, const std::string& text, Func<void> onSuccess = {}, FailedHandler onFailed = {});

  // For whom it was made; no request names them.
  const std::string UserId;
  const int32_t ServerId;

 private:
  void Deliver(const Proto::MessageBase& message) override;
  void DeliverReady(bool ready) override { handler_.OnStatusChanged(ready); }

  TranslatorHandler& handler_;
};

}  // namespace Tessaly::Translator
