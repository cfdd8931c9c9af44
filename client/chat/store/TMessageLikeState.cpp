#include "chat/store/TMessageLikeState.h"

#define IN_CONV " convType=? AND convLine=? AND convTarget=?"

namespace Tessaly::IM::DB {

TMessageLikeState::TMessageLikeState(DBLogic& db) : Table(db) {
  Create("tMsgLike2",
         Columns({"id INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT", "convTarget TEXT NOT NULL", "convType INTEGER NOT NULL",
                  "convLine INTEGER NOT NULL", "likeUp INTEGER NOT NULL", "likeDown INTEGER NOT NULL", "myLike INTEGER NOT NULL"}));
}

int64_t TMessageLikeState::Has(int64_t id, const ConversationKey& conv, int32_t& myLike) {
  Msg::MessageLikeState state = Item(id, conv).value_or(Msg::MessageLikeState());
  myLike = state.LikeMyState;
  return state.Id;
}

std::optional<Msg::MessageLikeState> TMessageLikeState::Item(int64_t id, const ConversationKey& conv) {
  return First<std::optional<Msg::MessageLikeState>>(
      [](const Row& row) {
        return Msg::MessageLikeState{row.Long(0), int32_t(row.Long(4)), int32_t(row.Long(5)), int32_t(row.Long(6))};
      },
      "SELECT * FROM tMsgLike2 WHERE id=? AND" IN_CONV, id, Binds(conv));
}

void TMessageLikeState::Insert(int64_t id, const ConversationKey& conv, int32_t likeTotalUp, int32_t likeTotalDown) {
  Run("INSERT OR REPLACE INTO tMsgLike2 VALUES (?, ?, ?, ?, ?, ?, 0)", id, conv.Target, conv.Type, conv.Line, likeTotalUp,
      likeTotalDown);
}

void TMessageLikeState::Received(int64_t id, const ConversationKey& conv, int32_t likeTotalUp, int32_t likeTotalDown) {
  Run("UPDATE tMsgLike2 SET likeUp=?, likeDown=? WHERE id=? AND" IN_CONV, likeTotalUp, likeTotalDown, id, Binds(conv));
}

void TMessageLikeState::LikeOp(int64_t id, const ConversationKey& conv, int32_t myLike) {
  Run("UPDATE tMsgLike2 SET myLike=? WHERE id=? AND" IN_CONV, myLike, id, Binds(conv));
}

void TMessageLikeState::Clear(const ConversationKey& conv) { Run("DELETE FROM tMsgLike2 WHERE" IN_CONV, Binds(conv)); }

}  // namespace Tessaly::IM::DB
