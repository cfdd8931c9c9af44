/*
 * Turns mail payloads into content objects and back. Read picks the class by the payload's type
 * and lets it decode itself; Clone is a trip through Encoded and Read, so it works only for
 * content that can be encoded.
 */
#include "chat/contents/MailContent.h"

#include "host/base/Format.h"
#include "util/Logger.h"

namespace Tessaly::IM::Mail {

std::shared_ptr<MailContent> MailContent::Clone() const { return MailContentCreator::Read(Encoded()); }

// An override fills in its own fields first and calls this last, because it ends with the flush.
void MailContent::Encode(MailPayloadAdaptor& adaptor) const {
  adaptor.Payload->Type(Type());
  adaptor.Flush();
}

Proto::Held<Proto::MailPayload> MailContent::Encoded() const {
  MailPayloadAdaptor adaptor;
  Encode(adaptor);
  // Taken from the adaptor only after Encode, since unknown content replaces the adaptor's payload
  // with its own copy.
  return adaptor.Payload;
}

void TextMailContent::Encode(MailPayloadAdaptor& adaptor) const {
  adaptor.Payload->Searchable(Content);
  MailContent::Encode(adaptor);
}

std::shared_ptr<MailContent> MailContentCreator::Create(Proto::MailContentType type) {
  switch (type) {
    case Proto::MailText: return std::make_shared<TextMailContent>();
    case Proto::MailRecall: return std::make_shared<Msg::RecallMailContent>();
    default: return std::make_shared<UnknownMailContent>();
  }
}

std::shared_ptr<MailContent> MailContentCreator::Read(const Proto::Held<Proto::MailPayload>& payload) {
  MailPayloadAdaptor adaptor(payload);
  std::shared_ptr<MailContent> content = Create(payload->Type());
  try {
    content->Decode(adaptor);
  } catch (const Proto::CodecError& error) {
    Utils::Logger::Error(Format("Tessaly.IM.Mail.MailContent - a mail of type {0}: {1}", payload->Type(), error.what()));
    content = std::make_shared<UnknownMailContent>();
    // This Decode only copies the payload, so the damaged data can't fail again, and the type
    // stays the one that came.
    content->Decode(adaptor);
  }
  return content;
}

}  // namespace Tessaly::IM::Mail
