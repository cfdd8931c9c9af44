/*
 * Keeps one SQLite row for each conversation and turns it into a ConversationInfo, whose last
 * message is looked up through TMessage. Insert starts a row with zeros, and the update calls fill
 * it in later; head, time and read version only rise, so an older value that comes late changes
 * nothing. Two sets live in memory beside the table: the conversations confirmed in this run,
 * which Get consults, and the joined ones, which have no column.
 */
#include "chat/store/TConversation.h"

#include "chat/store/DBLogic.h"
#include "chat/store/TMessage.h"

#define OF_CONV " WHERE type=? AND line=? AND target=?"

namespace Tessaly::IM::DB {
namespace {

using Proto::ConversationState;

// 3 gives (?,?,?) and 0 gives (), which SQLite accepts: IN () holds for no row and NOT IN () for
// every row, so an empty set needs no case of its own.
std::string Placeholders(size_t count) {
  std::string text = "(";
  for (size_t i = 0; i < count; ++i) text += i ? ",?" : "?";
  return text + ")";
}

}  // namespace

TConversation::TConversation(DBLogic& db) : Table(db) {
  Create("tConv", Columns({"type INTEGER NOT NULL", "line INTEGER NOT NULL", "target TEXT NOT NULL", "timestamp INTEGER NOT NULL",
                           "headMsgVer INTEGER NOT NULL", "headMsgId INTEGER NOT NULL", "readedMsgVer INTEGER NOT NULL",
                           "lastMsgIdx INTEGER", "state INTEGER NOT NULL", "unread INTEGER NOT NULL", "unreadAt INTEGER NOT NULL",
                           "unreadAtAll INTEGER NOT NULL", "top INTEGER NOT NULL", "silent INTEGER NOT NULL"},
                          {"type", "line", "target"}));
  Index("iConv_State", "tConv (state)");
  Index("iConv_Line", "tConv (line)");
  Create("tSynced", Columns({"timestamp INTEGER NOT NULL"}));
  // An aggregate yields a row even where its own WHERE is false, so the condition stands outside
  // the subselect; otherwise each start would add another row to tSynced.
  Run("INSERT INTO tSynced SELECT * FROM (SELECT IFNULL(MAX(timestamp), 0) FROM tConv) WHERE NOT EXISTS (SELECT * FROM tSynced)");
}

// Columns are read by position, in the order the constructor declares them. A lastMsgIdx that is
// NULL, or that names a message TMessage doesn't show, leaves LastMessage empty.
TConversation::Info TConversation::Convert(const Row& row) {
  return {.Conversation = ConversationKey(Proto::ConversationType(row.Long(0)), row.Text(2), int32_t(row.Long(1))).Record(),
          .Timestamp = row.Long(3),
          .HeadMessageVersion = row.Long(4),
          .HeadMessageId = row.Long(5),
          .ReadedMessageVersion = row.Long(6),
          .LastMessage = row.Long(7) ? db_.TMessage->Item(row.Long(7), false) : std::nullopt,
          .State = ConversationState(row.Long(8)),
          .Unread = {int32_t(row.Long(9)), int32_t(row.Long(10)), int32_t(row.Long(11))},
          .IsTop = row.Long(12) == 1,
          .IsSilent = row.Long(13) == 1};
}

int64_t TConversation::LastTimestamp() {
  return Number("SELECT IFNULL(MAX(timestamp), 0) FROM tConv WHERE state=?", ConversationState::Valid);
}

int64_t TConversation::SyncedTimestamp() { return Number("SELECT timestamp FROM tSynced"); }
void TConversation::SyncedTimestamp(int64_t timestamp) { Run("UPDATE tSynced SET timestamp=?", timestamp); }

int64_t TConversation::UnreadSince(int64_t timestamp) {
  // The inner MIN is the aggregate; the outer one compares two values and is NULL if either is,
  // which IFNULL turns back into the argument. With unread rows at 500 and 800, 600 gives 500 and
  // 300 gives 300.
  return Number("SELECT IFNULL(MIN(MIN(timestamp), ?1), ?1) FROM tConv WHERE state=?2 AND unread+unreadAt+unreadAtAll>0", timestamp,
                ConversationState::Valid);
}

void TConversation::Insert(const ConversationKey& conv, int64_t readedMsgVer) {
  validConvs_.insert(conv);
  // A row that exists keeps its time, head and flags: only the state is set, and readedMsgVer may
  // rise. A new row has timestamp 0, which NeedSync accepts whatever time it is given.
  Run("INSERT INTO tConv VALUES (?, ?, ?, 0, 0, 0, ?, NULL, ?, 0, 0, 0, 0, 0) "
      "ON CONFLICT DO UPDATE SET state=excluded.state, readedMsgVer=MAX(readedMsgVer, excluded.readedMsgVer)",
      Binds(conv), readedMsgVer, ConversationState::Valid);
}

void TConversation::Delete(const ConversationKey& conv) {
  Run("DELETE FROM tConv" OF_CONV, Binds(conv));
  validConvs_.erase(conv);
}

void TConversation::SyncHead(const ConversationKey& conv, int64_t headMsgVer, int64_t headMsgId) {
  // ?1 is the new version, bound first and used again here. With 7 stored, a call with 5 changes
  // neither column, so version and id stay a pair from one call.
  Run("UPDATE tConv SET headMsgVer=?, headMsgId=?" OF_CONV " AND headMsgVer<?1", headMsgVer, headMsgId, Binds(conv));
}

void TConversation::UpdateTimestamp(const ConversationKey& conv, int64_t timestamp) {
  Run("UPDATE tConv SET timestamp=MAX(timestamp, ?)" OF_CONV, timestamp, Binds(conv));
}

void TConversation::Read(const ConversationKey& conv, int64_t version) {
  // With the head at 40 and 30 read, version 35 gives 35, INT64_MAX gives 40, and 20 leaves 30.
  Run("UPDATE tConv SET readedMsgVer=MAX(readedMsgVer, MIN(headMsgVer, ?))" OF_CONV, version, Binds(conv));
}

void TConversation::UpdateState(const ConversationKey& conv, ConversationState state) {
  Run("UPDATE tConv SET state=?" OF_CONV, state, Binds(conv));
}

void TConversation::UpdateLastMsg(const ConversationKey& conv) {
  std::optional<Msg::Message> last = db_.TMessage->Last(conv);
  Run("UPDATE tConv SET lastMsgIdx=?" OF_CONV, last ? std::optional(last->Index) : std::nullopt, Binds(conv));
}

void TConversation::UpdateUnread(const ConversationKey& conv, const Proto::UnreadCount& unread) {
  Run("UPDATE tConv SET unread=?, unreadAt=?, unreadAtAll=?" OF_CONV, unread.Unread, unread.Mentioned, unread.MentionedAll,
      Binds(conv));
}

void TConversation::UpdateTop(const ConversationKey& conv, bool top) { Run("UPDATE tConv SET top=?" OF_CONV, top, Binds(conv)); }

void TConversation::UpdateSilent(const ConversationKey& conv, bool silent) {
  Run("UPDATE tConv SET silent=?" OF_CONV, silent, Binds(conv));
}

std::optional<TConversation::Info> TConversation::Cached(const ConversationKey& conv) {
  return First<std::optional<Info>>(std::bind_front(&TConversation::Convert, this), "SELECT * FROM tConv" OF_CONV, Binds(conv));
}

// validConvs_ starts empty, so a valid row from disk counts as unconfirmed until Insert or a call
// with `create` adds it. Rows in another state are returned as they are.
std::optional<TConversation::Info> TConversation::Get(const ConversationKey& conv, bool create) {
  std::optional<Info> info = Cached(conv);
  if (!info) {
    if (!create) return {};
    Insert(conv, 0);
    return Info{.Conversation = conv.Record()};
  }
  if (info->State != ConversationState::Valid || validConvs_.contains(conv)) return info;
  if (!create) {
    Delete(conv);
    return std::nullopt;
  }
  validConvs_.insert(conv);
  return info;
}

std::vector<TConversation::Info> TConversation::Item(const Proto::ConversationFilter& filter) {
  std::string sql = "SELECT * FROM tConv WHERE 1";
  if (filter.Types) sql += " AND type IN " + Placeholders(filter.Types->size());
  if (filter.Lines) sql += " AND line IN " + Placeholders(filter.Lines->size());
  // The sets are bound in the order in which their placeholders were added; an absent one adds
  // none and binds nothing.
  return Every(std::bind_front(&TConversation::Convert, this), sql, filter.Types.value_or(std::set<Proto::ConversationType>()),
               filter.Lines.value_or(std::set<int32_t>()));
}

std::vector<TConversation::Info> TConversation::NeedSync(int64_t timestamp, const std::set<Proto::ConversationType>& excludes) {
  return Every(
      std::bind_front(&TConversation::Convert, this),
      "SELECT * FROM tConv WHERE type NOT IN " + Placeholders(excludes.size()) + " AND (timestamp>=? OR timestamp=0) AND state=?",
      excludes, timestamp, ConversationState::Valid);
}

std::vector<Held<Proto::Conversation>> TConversation::GetJoins(const Proto::ConversationFilter& filter) const {
  std::vector<Held<Proto::Conversation>> joins;
  for (const ConversationKey& conv : joins_.All())
    if (filter.Passes(conv)) joins.push_back(conv.Record());
  return joins;
}

}  // namespace Tessaly::IM::DB
