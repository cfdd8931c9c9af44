#pragma once
#include <string>

#include "chat/contents/MessageContent.h"

namespace Tessaly::Sqlite::Handle {
class Statement;
}

namespace Tessaly::IM::Msg {

enum class MessageDirection : int32_t { Send, Receive };
enum class MessageState : int32_t { Sending, Sent, SendFailed, Unread, Mentioned, MentionedAll, Readed, Played };

// One chat message as it was at some moment. Copies share conversation, payload and content.
struct Message {
  Message() = default;
  // As the service sent it; it must have its data and their payload.
  Message(const Proto::Message& msg, Proto::Held<Proto::Conversation> conversation, std::string_view myId, bool read);
  // A new one of the user's.
  Message(std::string sender, int64_t timestamp, Proto::Held<Proto::Conversation> conv, std::shared_ptr<MessageContent> content);
  // From a whole row of the message table.
  explicit Message(const Sqlite::Handle::Statement& stmt);
  // The placeholder for one that is recalled.
  Message(const Message& toRecall, std::string_view operatorId);

  int64_t Index = 0;            // its row; 0 until stored
  int64_t Id = 0, Version = 0;  // the service's; 0 until it has told them
  Proto::Held<Proto::Conversation> Conversation;
  std::string Sender;
  int64_t SenderVersion = 0;
  std::vector<uint8_t> SenderExtra;
  int64_t Timestamp = 0;
  Proto::Held<Proto::MessagePayload> Payload;
  std::shared_ptr<MessageContent> Content;  // UnknownMessageContent also where the payload is damaged
  MessageDirection Direction = MessageDirection::Receive;
  MessageState State = MessageState::Sending;
  bool Removed = false;
};

struct MessageLikeState {
  int64_t Id = 0;
  int32_t LikeTotalUp = 0, LikeTotalDown = 0;
  int32_t LikeMyState = 0;  // 0 none, 1 up, 2 down
  bool operator==(const MessageLikeState&) const = default;
};

}  // namespace Tessaly::IM::Msg
