/*
 * Builds a translation request from a text and its id, and passes the translation that comes back
 * to the handler, which tells the main thread.
 */
#include "net/side/TranslatorLogic.h"

#include "localization/LocalizationMod.h"

namespace Tessaly::Translator {

using namespace Proto;

TranslatorLogic::TranslatorLogic(Net::NetLogic& net, int32_t netType, TranslatorHandler& handler, std::string userId,
                                 int32_t serverId)
    : ServiceClient(net, netType, handler), UserId(std::move(userId)), ServerId(serverId), handler_(handler) {
  // Comes last because it calls `DeliverReady`, which needs this class's override and its
  // `handler_`.
  Start();
}

void TranslatorLogic::DoCSTranslator(const std::string& msgId, const std::string& text, Func<void> onSuccess,
                                     FailedHandler onFailed) {
  auto request = CSTranslatorClientRequest::New();
  request->MsgId(msgId);
  request->SourceLanguageText(text);
  // Read at each call, so a change of language applies from the next request.
  request->TargetLanguageCode(int32_t(SlgGame::LocalizationMod::Inst().CurrentLanguage()));
  Request(*request, MsgDef::SCTranslatorClientResponse, onSuccess, onFailed);
}

void TranslatorLogic::Deliver(const MessageBase& message) {
  // Messages of another type are ignored.
  if (auto* reply = dynamic_cast<const SCTranslatorClientResponse*>(&message))
    handler_.OnSCModFind(std::string(reply->MsgId()), std::string(reply->TargetLanguageText()));
}

}  // namespace Tessaly::Translator
