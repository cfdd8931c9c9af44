/*
 * Stores the messages of all conversations in one SQLite table and serves pages, last messages and
 * unread counts from it. A message has an idx, which this table assigns, and the id and version of
 * the service; in one written here these are 0 until SendSuccess sets the id and Received the
 * version. Messages are ordered by timestamp, then idx. Deleting a single message only marks its
 * row, while Clear removes rows. Delete also brings the conversation's row up to date; the other
 * methods leave tConv as it is.
 */
#include "chat/store/TMessage.h"

#include "chat/proto/SizedBlob.h"
#include "chat/store/DBLogic.h"
#include "chat/store/TConversation.h"
#include "host/base/Format.h"

#define IN_CONV " convType=? AND convLine=? AND convTarget=?"
// Flag 1 is NoPersist. Removed rows stay in the table, so a query without this condition sees both
// kinds.
#define SHOWN " AND flag!=1 AND removed=0"
#define UNREAD "state BETWEEN 3 AND 5"  // to the letter as in its index

namespace Tessaly::IM::DB {

using Msg::Message;
using Msg::MessageState;
using Proto::BytesOf;
using Proto::SizedBlob;
// The SQL above has these values as literals, so a change of the enums has to fail here and not
// silently in the queries.
static_assert(Proto::NoPersist == 1 && int(MessageState::Unread) == 3 && int(MessageState::MentionedAll) == 5);

TMessage::TMessage(DBLogic& db) : Table(db) {
  // AUTOINCREMENT doesn't hand out an idx again after its row was deleted, so an old lastMsgIdx in
  // tConv can't come to mean another message.
  Create("tMsg", Columns({"idx INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT",
                          "id INTEGER NOT NULL",
                          "version INTEGER NOT NULL",
                          "convTarget TEXT NOT NULL",
                          "convType INTEGER NOT NULL",
                          "convLine INTEGER NOT NULL",
                          "sender INTEGER NOT NULL",
                          "senderVersion INTEGER NOT NULL",
                          "senderExtra BLOB",
                          "timestamp INTEGER NOT NULL",
                          "type INTEGER NOT NULL",
                          "flag INTEGER NOT NULL",
                          "searchable TEXT",
                          "content TEXT",
                          "data BLOB",
                          "mentionedType INTEGER NOT NULL",
                          "mentionedTargets BLOB NOT NULL",
                          "direction INTEGER NOT NULL",
                          "state INTEGER NOT NULL",
                          "removed INTEGER NOT NULL",
                          "KvDatas BLOB NOT NULL"}));
  Index("iMsg_Conv", "tMsg (convType, convLine, convTarget)");
  Index("iMsg_IdConv", "tMsg (id, convType, convLine, convTarget)");
  Index("iMsg_VersionConv", "tMsg (version, convType, convLine, convTarget)");
  Index("iMsg_TimestampIdx_Asc_Conv", "tMsg (timestamp ASC, idx ASC, convType, convLine, convTarget)");
  Index("iMsg_TimestampIdx_Desc_Conv", "tMsg (timestamp DESC, idx DESC, convType, convLine, convTarget)");
  // Without it, the last message and every page would sort the whole conversation.
  Index("iMsg_ConvTimestampIdx", "tMsg (convType, convLine, convTarget, timestamp, idx)");
  // An open conversation is read again with every line that comes.
  Index("iMsg_Unread", "tMsg (convType, convLine, convTarget, version) WHERE " UNREAD);

  auto names = Every([](const Row& row) { return row.Text(1); }, "PRAGMA table_info(tMsg)");
  // SQLite can't add a NOT NULL column whose default is NULL, so here it may be NULL. It goes to
  // the end, where the definition above has it too, which keeps the order for the VALUES in
  // Insert.
  if (std::ranges::count(names, "KvDatas") == 0) database_.Exec("ALTER TABLE `tMsg` ADD COLUMN KvDatas BLOB DEFAULT NULL");
}

// The query has to select convTarget, convType and convLine first, in this order.
ConversationKey TMessage::KeyOf(const Row& row) {
  return {Proto::ConversationType(row.Long(1)), row.Text(0), int32_t(row.Long(2))};
}

std::optional<Message> TMessage::Item(int64_t index, bool all) {
  return First<std::optional<Message>>(Convert, all ? "SELECT * FROM tMsg WHERE idx=?" : "SELECT * FROM tMsg WHERE idx=?" SHOWN,
                                       index);
}

std::optional<Message> TMessage::Item(int64_t idOrVersion, const ConversationKey& conv, bool id, bool all) {
  std::string sql = Format("SELECT * FROM tMsg WHERE {0}=? AND" IN_CONV "{1}", id ? "id" : "version", all ? "" : SHOWN);
  return First<std::optional<Message>>(Convert, sql, idOrVersion, Binds(conv));
}

// The messages next to `index`, without that one itself, oldest first. A `count` of 0 means no
// limit. Without a conversation, or for an unknown index, the page is empty.
std::vector<Message> TMessage::Item(int64_t index, const std::optional<ConversationKey>& conv, bool before, int32_t count,
                                    bool all) {
  if (count < 0) throw std::invalid_argument(Format("a page of {0} messages", count));
  std::vector<Message> page;
  int64_t timestamp = conv ? Number("SELECT timestamp FROM tMsg WHERE idx=?", index) : 0;
  if (timestamp <= 0) return page;

  Query rows(database_,
             Format("SELECT * FROM tMsg WHERE timestamp{0}? AND" IN_CONV "{1} ORDER BY timestamp {2}, idx {2}",
                    before ? "<=" : ">=", all ? "" : SHOWN, before ? "DESC" : "ASC"),
             timestamp, Binds(*conv));
  // Messages can share a timestamp, so the query starts at that time and this loop passes the rows
  // up to and including `index`. With idx 7, 8 and 9 at one time and 8 asked for backwards, it
  // skips 9 and 8, and 7 is the first one taken. If the time changes or the rows end first,
  // `index` is hidden or in another conversation.
  do {
    if (!rows.Next() || rows->Long(9) != timestamp) return page;
  } while (rows->Long(0) != index);
  // Removed messages, present only with `all`, go into the page but don't count, so a page of 2
  // can hold 3.
  for (int32_t counted = 0; (count == 0 || counted < count) && rows.Next();) counted += !page.emplace_back(*rows).Removed;
  if (before) std::ranges::reverse(page);
  return page;
}

std::optional<Message> TMessage::Last(const ConversationKey& conv) {
  return First<std::optional<Message>>(
      Convert, "SELECT * FROM tMsg WHERE" IN_CONV SHOWN " ORDER BY timestamp DESC, idx DESC LIMIT 1", Binds(conv));
}

// The version and id of the first message from `index` on, itself included, whose version isn't 0.
std::pair<int64_t, int64_t> TMessage::KnownFrom(int64_t index, const ConversationKey& conv) {
  auto position = [](const Row& row) { return std::pair(row.Long(0), row.Long(1)); };
  auto next = First<std::optional<std::pair<int64_t, int64_t>>>(
      position,
      "SELECT version, id FROM tMsg WHERE" IN_CONV
      " AND version>0 AND (timestamp, idx)>=(SELECT timestamp, idx FROM tMsg WHERE idx=?) "
      "ORDER BY timestamp, idx LIMIT 1",
      Binds(conv), index);
  if (next) return *next;
  // With no such message it gives one past the highest known: 41 and 900 lead to 42 and 901, an
  // empty conversation to 1 and 1.
  return First<std::pair<int64_t, int64_t>>(
      position, "SELECT IFNULL(MAX(version), 0)+1, IFNULL(MAX(id), 0)+1 FROM tMsg WHERE" IN_CONV, Binds(conv));
}

std::vector<Message> TMessage::LastMessages(int64_t convType, int32_t convLine, int32_t count) {
  // The plus has it walk back in time; by type it would read and sort all that was ever written.
  return Every(Convert, "SELECT * FROM tMsg WHERE +convType=? AND convLine=?" SHOWN " ORDER BY timestamp DESC, idx DESC LIMIT ?",
               convType, convLine, count);
}

int64_t TMessage::Has(int64_t id, const ConversationKey& conv, Proto::MessageContentType& type, MessageState& state,
                      bool& removed) {
  // Set first, so that the caller gets defined values along with the 0 for a message that isn't
  // there.
  type = Proto::Recalled;
  state = MessageState::Sent;
  removed = false;
  Query row(database_, "SELECT idx, type, state, removed FROM tMsg WHERE id=? AND" IN_CONV, id, Binds(conv));
  if (!row.Next()) return 0;
  type = Proto::MessageContentType(row->Long(1));
  state = MessageState(row->Long(2));
  removed = row->Long(3) == 1;
  return row->Long(0);
}

std::optional<ConversationKey> TMessage::Conversation(int64_t index) {
  return First<std::optional<ConversationKey>>(KeyOf, "SELECT convTarget, convType, convLine FROM tMsg WHERE idx=?", index);
}

// A row already removed counts as missing, which keeps a second Delete from lowering the unread
// count again.
std::optional<ConversationKey> TMessage::DeleteCheck(int64_t index, MessageState& state) {
  state = MessageState::Sent;
  Query row(database_, "SELECT convTarget, convType, convLine, state FROM tMsg WHERE idx=? AND removed=0", index);
  if (!row.Next()) return {};
  state = MessageState(row->Long(3));
  return KeyOf(*row);
}

void TMessage::Insert(Message& msg, bool remote) {
  const Proto::Conversation& conv = *msg.Conversation;
  const Proto::MessagePayload& payload = *msg.Payload;
  // A message that isn't `remote` gets id 0, by which SendSuccess and SendFailed know that no
  // sending has succeeded yet.
  Run("INSERT INTO tMsg VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 0, ?)", remote ? msg.Id : 0,
      remote ? msg.Version : 0, conv.Target(), conv.Type(), conv.Line(), msg.Sender, msg.SenderVersion, msg.SenderExtra,
      msg.Timestamp, payload.Type(), payload.Flag(), payload.Searchable(), payload.Content(), BytesOf(payload.Data()),
      payload.MentionedType(), SizedBlob::Of(payload.MentionedTargetsList()), msg.Direction, msg.State,
      SizedBlob::Of(payload.KvDatasList()));
  msg.Index = database_.LastInsertedRowID();
}

// The row stays with the first of several sendings that arrived: the service's copies of the others get their own.
void TMessage::SendSuccess(const Message& msg) {
  Run("UPDATE tMsg SET id=?, timestamp=?, state=? WHERE idx=? AND id=0", msg.Id, msg.Timestamp, msg.State, msg.Index);
}

// A failure that comes after a success finds no id 0 and changes nothing.
void TMessage::SendFailed(const Message& msg) { Run("UPDATE tMsg SET state=? WHERE idx=? AND id=0", msg.State, msg.Index); }

// `type` is what the row held before. Type, mentions and state are written only as an ordinary row
// turns into a recalled one, and only then is the result true; otherwise the stored state stays,
// so a read message remains read.
bool TMessage::Received(const Message& msg, Proto::MessageContentType type) {
  const Proto::MessagePayload& payload = *msg.Payload;
  bool was = type == Proto::Recalled, is = payload.Type() == Proto::Recalled;
  Run("UPDATE tMsg SET version=?, timestamp=? WHERE idx=?", msg.Version, msg.Timestamp, msg.Index);
  // A copy from before the recall must not put its data under the placeholder's type.
  if (was && !is) return false;
  Run("UPDATE tMsg SET searchable=?, content=?, data=? WHERE idx=?", payload.Searchable(), payload.Content(),
      BytesOf(payload.Data()), msg.Index);
  if (was || !is) return false;
  Run("UPDATE tMsg SET type=?, flag=?, mentionedType=?, mentionedTargets=x'', KvDatas=x'', state=? WHERE idx=?", payload.Type(),
      payload.Flag(), payload.MentionedType(), msg.State, msg.Index);
  return true;
}

void TMessage::Recall(const ConversationKey& conv, std::string_view operatorId, int64_t msgId, std::optional<Message>& recalledMsg,
                      MessageState& msgState) {
  recalledMsg.reset();
  msgState = MessageState::Sent;
  // Recalled rows are left out, so a second recall finds nothing and the result stays empty.
  auto stored = First<std::optional<Message>>(Convert, "SELECT * FROM tMsg WHERE id=? AND" IN_CONV " AND type!=?", msgId,
                                              Binds(conv), Proto::Recalled);
  if (!stored || stored->Removed) return;
  const Message& msg = recalledMsg.emplace(*stored, operatorId);
  const Proto::MessagePayload& payload = *msg.Payload;
  Run("UPDATE tMsg SET type=?, flag=?, searchable=?, content=?, data=?, mentionedType=?, mentionedTargets=x'', KvDatas=x'', "
      "direction=?, state=? WHERE idx=?",
      payload.Type(), payload.Flag(), payload.Searchable(), payload.Content(), BytesOf(payload.Data()), payload.MentionedType(),
      msg.Direction, msg.State, msg.Index);
  // The state from before the recall still shows whether the message counted as unread.
  msgState = stored->State;
}

Proto::UnreadCount TMessage::Read(const ConversationKey& conv, int64_t version) {
  // With unread versions 5, 8 and 12, reading up to 8 marks the first two and counts only the
  // last.
  Run("UPDATE tMsg SET state=? WHERE" IN_CONV " AND " UNREAD " AND version<=?", MessageState::Readed, Binds(conv), version);
  return Unread(conv, "version>?", version);
}

// `among` becomes part of the SQL and must hold exactly one placeholder, which `limit` fills.
Proto::UnreadCount TMessage::Unread(const ConversationKey& conv, std::string_view among, int64_t limit) {
  Proto::UnreadCount unread;
  for (Query rows(database_,
                  Format("SELECT state, COUNT() FROM tMsg WHERE" IN_CONV " AND " UNREAD " AND {0} GROUP BY state", among),
                  Binds(conv), limit);
       rows.Next();)
    unread.Add(MessageState(rows->Long(0)), int32_t(rows->Long(1)));
  return unread;
}

void TMessage::MarkFailed(int64_t index) {
  Run("UPDATE tMsg SET state=? WHERE idx=? AND state=?", MessageState::SendFailed, index, MessageState::Sending);
}

// An unread message isn't changed, so it still counts as unread until Read has marked it.
void TMessage::MarkPlayed(int64_t index) {
  Run("UPDATE tMsg SET state=? WHERE idx=? AND state=?", MessageState::Played, index, MessageState::Readed);
}

// Gives the conversation's info only if the message was unread and the count changed.
std::optional<Proto::ConversationInfo> TMessage::Delete(int64_t index) {
  MessageState state;
  std::optional<ConversationKey> conv = DeleteCheck(index, state);
  if (!conv) return {};
  bool unread = state >= MessageState::Unread && state <= MessageState::MentionedAll;

  Transaction transaction(database_);
  // Unread looks at the state and not at `removed`, so a deleted message has to leave the unread
  // states here. The mark must also come before UpdateLastMsg, which could otherwise pick the same
  // message again.
  Run("UPDATE tMsg SET state=?, removed=1 WHERE idx=?", unread ? MessageState::Readed : state, index);
  db_.TConversation->UpdateLastMsg(*conv);
  std::optional<Proto::ConversationInfo> info;
  if (unread) {
    info = db_.TConversation->Item(*conv);
    info->Unread.Add(state, -1);
    db_.TConversation->UpdateUnread(*conv, info->Unread);
  }
  transaction.Commit();
  return info;
}

void TMessage::Clear(const ConversationKey& conv) { Run("DELETE FROM tMsg WHERE" IN_CONV, Binds(conv)); }

void TMessage::Clear(const ConversationKey& conv, int64_t timestamp, Proto::UnreadCount& unread) {
  // Once the rows are gone, there would be nothing left to count.
  unread = Unread(conv, "timestamp<=?", timestamp);
  Run("DELETE FROM tMsg WHERE" IN_CONV " AND timestamp<=?", Binds(conv), timestamp);
}

}  // namespace Tessaly::IM::DB
