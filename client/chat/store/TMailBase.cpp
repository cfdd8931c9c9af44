/*
 * Writes mail headers, and later their contents, into a table whose name the derived type gives. A
 * header starts with pulled at 0 and no content; storing a payload sets pulled to 1, and only then
 * can the payload be read.
 */
#include "chat/store/TMailBase.h"

#include "chat/proto/ConversationText.h"

namespace Tessaly::IM::DB {

TMailBase::TMailBase(DBLogic& db, std::string name) : Table(db), name_(std::move(name)) {
  Create(name_, Columns({"id INTEGER NOT NULL", "seqId INTEGER NOT NULL", "boxType INTEGER NOT NULL", "sender INTEGER NOT NULL",
                         "senderVersion INTEGER NOT NULL", "senderExtra TEXT", "timestamp INTEGER NOT NULL",
                         "targets TEXT NOT NULL", "title TEXT NOT NULL", "type INTEGER NOT NULL", "pulled INTEGER NOT NULL",
                         "searchable TEXT", "content TEXT", "data BLOB"},
                        {"id", "seqId"}));
}

void TMailBase::Insert(const Mail::Mail& mail) {
  std::string extras, targets;
  // The extras a, b and c become a;b;c.
  for (size_t i = 0; i < mail.SenderExtra.size(); ++i) extras += (i ? ";" : "") + mail.SenderExtra[i];
  for (const auto& target : mail.Targets) Proto::Conversation::Mail::ToString(*target, targets);
  // OR IGNORE leaves a row with the same id and seqId alone, along with any content it already
  // has.
  Run("INSERT OR IGNORE INTO " + name_ + " VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, 0, NULL, NULL, NULL)", mail.Id, mail.SeqId,
      mail.BoxType, mail.Sender, mail.SenderVersion, extras, mail.Timestamp, targets, mail.Title, mail.Type);
}

void TMailBase::Delete(int64_t id) { Run("DELETE FROM " + name_ + " WHERE id=?", id); }

// Both ends stay: 10 and 20 delete 11 to 19.
void TMailBase::Delete(int64_t minId, int64_t maxId) { Run("DELETE FROM " + name_ + " WHERE id>? AND id<?", minId, maxId); }

Held<Proto::MailPayload> TMailBase::Item(int64_t id) {
  Query row(database_, "SELECT type, searchable, content, data FROM " + name_ + " WHERE id=? AND pulled=1", id);
  int column = 0;
  return row.Next() ? Proto::MailPayload::Convert(*row, column, Proto::MailContentType(row->Long(0))) : nullptr;
}

void TMailBase::Item(int64_t id, const Proto::MailPayload& value) {
  // Nothing is stored unless the header is there first.
  Run("UPDATE " + name_ + " SET pulled=1, searchable=?, content=?, data=? WHERE id=?", value.Searchable(), value.Content(),
      Proto::BytesOf(value.Data()), id);
}

}  // namespace Tessaly::IM::DB
