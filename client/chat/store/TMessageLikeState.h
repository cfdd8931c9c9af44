#pragma once
#include "chat/contents/Message.h"
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// The votes on messages: everybody's totals, and the user's own.
class TMessageLikeState : Table {
 public:
  explicit TMessageLikeState(DBLogic& db);

  // The id; 0 where there is no row.
  int64_t Has(int64_t id, const ConversationKey& conv, int32_t& myLike);
  std::optional<Msg::MessageLikeState> Item(int64_t id, const ConversationKey& conv);
  // The id alone is the key: the row takes the place of one in another conversation.
  void Insert(int64_t id, const ConversationKey& conv, int32_t likeTotalUp, int32_t likeTotalDown);
  void Received(int64_t id, const ConversationKey& conv, int32_t likeTotalUp, int32_t likeTotalDown);
  void LikeOp(int64_t id, const ConversationKey& conv, int32_t myLike);
  void Clear(const ConversationKey& conv);
};

}  // namespace Tessaly::IM::DB
