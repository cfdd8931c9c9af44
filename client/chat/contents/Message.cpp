/*
 * Builds messages from what the service sent, from what the user writes, from a stored row, and
 * from a message that is being recalled. Payload is the form that is sent and stored, and Content
 * is the same thing decoded, so each constructor that takes content encodes it and the others
 * decode the payload. Data that can't be decoded becomes unknown content, and the message itself
 * is kept.
 */
#include "chat/contents/Message.h"

#include "chat/contents/MessageKinds.h"
#include "chat/proto/ConversationKey.h"
#include "chat/proto/SizedBlob.h"
#include "data/chat/Statement.h"
#include "host/base/Format.h"
#include "util/Logger.h"

namespace Tessaly::IM::Msg {
namespace {

using Proto::Held;

std::shared_ptr<MessageContent> Unreadable(const Held<Proto::MessagePayload>& payload) {
  auto content = std::make_shared<UnknownMessageContent>();
  content->payload = payload->Clone();
  return content;
}

// All goes before the search for the user's id, and the targets count only with Part.
MessageState UnreadState(const MessageContent& content, std::string_view myId) {
  if (content.MentionedType == Proto::All) return MessageState::MentionedAll;
  bool named = content.MentionedType == Proto::Part && std::ranges::count(content.MentionedTargets, myId) > 0;
  return named ? MessageState::Mentioned : MessageState::Unread;
}

}  // namespace

Message::Message(const Proto::Message& msg, Held<Proto::Conversation> conversation, std::string_view myId, bool read)
    : Id(msg.Id()), Version(msg.Version()), Conversation(std::move(conversation)) {
  const Proto::MessageData& data = *msg.Data();
  Sender = data.Sender();
  SenderVersion = data.SenderVersion();
  SenderExtra.assign(data.SenderExtra().begin(), data.SenderExtra().end());
  Timestamp = data.Timestamp();
  Payload = data.Payload();
  try {
    Content = MessageContentCreator::Read(Payload);
  } catch (const Proto::CodecError& error) {
    // The line names the message, its type and its sender, but leaves out the payload's text.
    Utils::Logger::Error(
        Format("Tessaly.IM.Msg.Message - message {0} of type {1} from {2}: {3}", Id, Payload->Type(), Sender, error.what()));
    Content = Unreadable(Payload);
  }
  bool own = Sender == myId;
  Direction = own ? MessageDirection::Send : MessageDirection::Receive;
  // The order decides: an own message is Sent even when read is true, and mentions matter only for
  // a received message not yet read.
  State = own ? MessageState::Sent : read ? MessageState::Readed : UnreadState(*Content, myId);
}

// Members are initialized in the order of their declaration, and Payload stands before Content in
// the struct. Swapping them there would call Encoded on a pointer that was already moved from.
// State stays Sending, and Index and Id stay 0.
Message::Message(std::string sender, int64_t timestamp, Held<Proto::Conversation> conv, std::shared_ptr<MessageContent> content)
    : Conversation(std::move(conv)),
      Sender(std::move(sender)),
      Timestamp(timestamp),
      Payload(content->Encoded()),
      Content(std::move(content)),
      Direction(MessageDirection::Send) {}

// Reads columns by position, 0 to 20, so the query must select them in just this order. The
// key-value records come last, at 20, apart from the rest of the payload.
Message::Message(const Sqlite::Handle::Statement& stmt)
    : Index(stmt.Long(0)),
      Id(stmt.Long(1)),
      Version(stmt.Long(2)),
      Conversation(Proto::ConversationKey(Proto::ConversationType(stmt.Long(4)), stmt.Text(3), int32_t(stmt.Long(5))).Record()),
      Sender(stmt.Text(6)),
      SenderVersion(stmt.Long(7)),
      Timestamp(stmt.Long(9)),
      Payload(Proto::MessagePayload::New()),
      Direction(MessageDirection(stmt.Long(17))),
      State(MessageState(stmt.Long(18))),
      Removed(stmt.Long(19) == 1) {
  SenderExtra = stmt.Blob(8);
  Payload->Type(Proto::MessageContentType(stmt.Long(10)));
  Payload->Flag(Proto::MessagePersistFlag(stmt.Long(11)));
  Payload->Searchable(stmt.Text(12));
  Payload->Content(stmt.Text(13));
  Payload->Data(Proto::ByteStringUtility::CopyFrom(stmt.Blob(14)));
  Payload->MentionedType(Proto::MessageMentionedType(stmt.Long(15)));
  // The two packed lists are inside the try as well, because a damaged blob throws CodecError just
  // as damaged data does. One bad row then gives an unknown message and doesn't break the reading
  // of the others.
  try {
    Payload->MentionedTargetsList(Proto::SizedBlob::Pieces(stmt.Blob(16)));
    Payload->KvDatasList(Proto::SizedBlob::Records<Proto::ImEntry>(stmt.Blob(20)));
    Content = MessageContentCreator::Read(Payload);
  } catch (const Proto::CodecError&) {
    Content = Unreadable(Payload);  // it was logged when it came
  }
}

// Starts as a copy, so row, id, sender, time and direction stay those of the original, and the
// placeholder can take its place.
Message::Message(const Message& toRecall, std::string_view operatorId) : Message(toRecall) {
  auto recalled = std::make_shared<RecalledMessageContent>();
  recalled->Payload = Proto::RecalledMessagePayload::New();
  recalled->Payload->OperatorId(operatorId);
  // The payload is cloned, so later changes to the original's don't reach the placeholder; the
  // decoded content on the next line is shared.
  recalled->Payload->Payload(toRecall.Payload->Clone());
  recalled->Content = toRecall.Content;
  Payload = recalled->Encoded();
  Content = std::move(recalled);
  // Mentioned or Unread becomes Readed, so that a recalled message no longer counts as unread.
  State = Direction == MessageDirection::Receive ? MessageState::Readed : MessageState::Sent;
  Removed = false;
}

}  // namespace Tessaly::IM::Msg
