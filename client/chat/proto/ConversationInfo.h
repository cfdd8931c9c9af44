#pragma once
#include <optional>

#include "chat/contents/Message.h"
#include "chat/proto/UnreadCount.h"

namespace Tessaly::IM::Proto {

enum class ConversationState : int32_t { Valid, NotJoin, NotExist };

// What the store knew of a conversation when it was asked.
struct ConversationInfo {
  Held<Proto::Conversation> Conversation;
  int64_t Timestamp = 0;  // of its newest message
  int64_t HeadMessageVersion = 0, HeadMessageId = 0;
  int64_t ReadedMessageVersion = 0;
  std::optional<Msg::Message> LastMessage;
  ConversationState State = ConversationState::Valid;
  UnreadCount Unread;
  bool IsTop = false, IsSilent = false;
};

}  // namespace Tessaly::IM::Proto
