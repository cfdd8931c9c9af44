/*
 * Builds an empty content object for a message type and carries texts and recalled messages
 * between payload and object. Create picks the class, then Decode fills the object from an adaptor
 * and Encode writes it back. A recalled message holds another message, so its Decode calls Read
 * again one level deeper.
 */
#include "chat/contents/MessageKinds.h"

namespace Tessaly::IM::Msg {
namespace {

template <class... Kinds>
std::shared_ptr<MessageContent> OneOf(Proto::MessageContentType type) {
  // The fold stops at the first kind that matches, because the new pointer makes its term true.
  // With no match the pointer stays null and the unknown content takes over.
  std::shared_ptr<MessageContent> content;
  (void)((type == Kinds::Kind && (content = std::make_shared<Kinds>())) || ...);
  return content ? content : std::make_shared<UnknownMessageContent>();
}

}  // namespace

std::shared_ptr<MessageContent> MessageContentCreator::Create(Proto::MessageContentType type) {
  using namespace GroupNotification;
  return OneOf<TextMessageContent, ImageMessageContent, VoiceMessageContent, RecallMessageContent, RecalledMessageContent,
               GroupCreateNotificationMessageContent, GroupJoinNotificationMessageContent, GroupAddMemberNotificationMessageContent,
               GroupQuitNotificationMessageContent, GroupKickMemberNotificationMessageContent,
               GroupTransferNotificationMessageContent, GroupUpdateMemberNotificationMessageContent,
               GroupChangeNameNotificationMessageContent, GroupUpdateExtraNotificationMessageContent, GroupRankChgMessageContent,
               CommonContentMessageContent, ChatReportMessageContent, ChannelNotification::ChannelCreateNotificationMessageContent,
               FriendNotification::FriendAddNotificationMessageContent>(type);
}

void TextMessageContent::Decode(MessagePayloadAdaptor& adaptor) {
  MessageContent::Decode(adaptor);
  Content = adaptor.Payload->Searchable();
}

void TextMessageContent::Encode(MessagePayloadAdaptor& adaptor) const {
  adaptor.Payload->Searchable(Content);
  MessageContent::Encode(adaptor);
}

void RecalledMessageContent::Decode(MessagePayloadAdaptor& adaptor) {
  // Checked before anything is read, so that data nested too deep can't drive the recursion
  // further. The outermost message has depth 0.
  if (adaptor.Depth >= Deepest) throw Proto::CodecError("too many recalled messages in one another");
  MessageContent::Decode(adaptor);
  Payload = adaptor.Read<Proto::RecalledMessagePayload>();
  if (!Payload->Payload()) throw Proto::CodecError("a recalled message without what it was");
  Content = MessageContentCreator::Read(Payload->Payload(), adaptor.Depth + 1);
}

void RecalledMessageContent::Encode(MessagePayloadAdaptor& adaptor) const {
  if (!Payload || !Content) throw std::logic_error("a recalled content needs its record and what it was");
  // The inner payload is replaced in a copy, as encoding must leave this object's own record
  // unchanged.
  auto record = Copy(*Payload);
  // A writable inner content is encoded afresh, so changes made to it go out. A service-only one
  // would throw, so the payload already in the record stays.
  if (Content->Writable() || !record->Payload()) record->Payload(Content->Encoded());
  adaptor.Write(*record);
  MessageContent::Encode(adaptor);
}

// Not by way of the type, whose class may be the one that couldn't read it.
std::shared_ptr<MessageContent> UnknownMessageContent::Clone() const {
  auto clone = std::make_shared<UnknownMessageContent>();
  clone->payload = payload->Clone();
  return clone;
}

}  // namespace Tessaly::IM::Msg
