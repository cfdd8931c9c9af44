/*
 * Holds what all kinds of message content have in common: mentions and key-value data, read and
 * written around the fields of each kind. Read creates the object for the payload's type and
 * decodes into it, and Clone encodes and reads again.
 */
#include "chat/contents/MessageContent.h"

#include "chat/proto/CloneableEx.h"

namespace Tessaly::IM::Msg {

using namespace Proto;

std::shared_ptr<MessageContent> MessageContent::Clone() const { return MessageContentCreator::Read(Encoded()); }

// Appends to both lists without clearing them, so it must run once, on fresh content, as Read
// does.
void MessageContent::Decode(MessagePayloadAdaptor& adaptor) {
  const MessagePayload& payload = *adaptor.Payload;
  MentionedType = payload.MentionedType();
  for (std::string_view target : payload.MentionedTargetsList()) MentionedTargets.emplace_back(target);
  for (ImEntry* entry : payload.KvDatasList()) KvDatasList.emplace_back(entry);
}

void MessageContent::Encode(MessagePayloadAdaptor& adaptor) const {
  MessagePayload& payload = *adaptor.Payload;
  payload.Type(Type());
  // The flag comes from the class, so a different one in the payload that was read isn't written
  // back.
  payload.Flag(Flag());
  payload.MentionedType(MentionedType);
  payload.MentionedTargetsList(MentionedTargets);
  payload.KvDatasList(Copies(KvDatasList));
  adaptor.Flush();
}

Held<MessagePayload> MessageContent::Encoded() const {
  MessagePayloadAdaptor adaptor;
  Encode(adaptor);
  return adaptor.Payload;
}

// A CodecError passes through to the caller, which has the message's id for the log. The depth
// goes to the adaptor, for payloads nested in recalls.
std::shared_ptr<MessageContent> MessageContentCreator::Read(const Held<MessagePayload>& payload, int depth) {
  MessagePayloadAdaptor adaptor(payload, depth);
  std::shared_ptr<MessageContent> content = Create(payload->Type());
  content->Decode(adaptor);
  return content;
}

}  // namespace Tessaly::IM::Msg
