/*
 * Caches group and channel records, the members of groups, and in memory the notices of one group.
 * Each group or channel row holds two times, that of its record and the newest one announced
 * through Expire; while the first is behind, the row counts as expired. Groups hold two member
 * versions in the same way: storing the record raises the announced one, and TGroupMember::Update
 * raises the other once it has written the members.
 */
#include "chat/store/TGroup.h"

#include "chat/proto/ByteStringUtility.h"
#include "chat/proto/CloneableEx.h"
#include "chat/store/DBLogic.h"

namespace Tessaly::IM::DB {

using Proto::BytesOf;
using Proto::ByteStringUtility;

bool TMultiChat::Expired(std::string_view id, int32_t line) {
  return Behind("SELECT cTimestamp, sTimestamp FROM " + name_ + " WHERE line=? AND id=?", line, id);
}

void TMultiChat::Expire(std::string_view id, int32_t line, int64_t timestamp) {
  // With a record of time 100, Expire at 150 makes the row expired until a record of 150 is
  // stored. Without a row nothing is noted, but Expired is true there anyway.
  Run("UPDATE " + name_ + " SET sTimestamp=MAX(sTimestamp, ?) WHERE line=? AND id=?", timestamp, line, id);
}

void TMultiChat::Delete(std::string_view id, int32_t line) { Run("DELETE FROM " + name_ + " WHERE line=? AND id=?", line, id); }

TGroup::TGroup(DBLogic& db) : TMultiChat(db, "tGroup") {
  Create(name_, Columns({"line INTEGER NOT NULL", "id TEXT NOT NULL", "cTimestamp INTEGER NOT NULL", "sTimestamp INTEGER NOT NULL",
                         "name TEXT", "owner TEXT NOT NULL", "extra BLOB", "memberCVersion INTEGER NOT NULL",
                         "memberSVersion INTEGER NOT NULL", "memberCount INTEGER NOT NULL"},
                        {"line", "id"}));
}

Held<Proto::GroupInfo> TGroup::Item(std::string_view id, int32_t line) {
  Query row(database_, "SELECT * FROM tGroup WHERE line=? AND id=?", line, id);
  if (!row.Next()) return nullptr;
  auto info = Proto::GroupInfo::New();
  info->Line(int32_t(row->Long(0)));
  info->Id(row->Text(1));
  info->Timestamp(row->Long(2));
  info->Name(row->Text(4));
  info->Owner(row->Text(5));
  info->Extra(ByteStringUtility::CopyFrom(row->Blob(6)));
  // This is memberSVersion, the one the record named; memberCVersion, which belongs to the stored
  // members, isn't given out, nor is sTimestamp.
  info->MemberVersion(row->Long(8));
  info->MemberCount(int32_t(row->Long(9)));
  return info;
}

void TGroup::Item(std::string_view id, int32_t line, const Proto::GroupInfo* value) {
  if (!value) return Delete(id, line);
  // A new row starts with sTimestamp and memberCVersion at 0, and an update leaves both alone, so
  // what Expire and MemberExpend noted outlasts a new record.
  Run("INSERT INTO tGroup VALUES (?1, ?2, ?3, 0, ?4, ?5, ?6, 0, ?7, ?8) ON CONFLICT DO UPDATE SET "
      "cTimestamp=MAX(cTimestamp, ?3), name=?4, owner=?5, extra=?6, memberSVersion=MAX(memberSVersion, ?7), memberCount=?8",
      line, id, value->Timestamp(), value->Name(), value->Owner(), BytesOf(value->Extra()), value->MemberVersion(),
      value->MemberCount());
}

bool TGroup::MemberExpired(std::string_view id, int32_t line) {
  return Behind("SELECT memberCVersion, memberSVersion FROM tGroup WHERE line=? AND id=?", line, id);
}

// Nothing happens without a group row, so the record has to be stored before its members for the
// version to count.
void TGroup::MemberExpend(std::string_view id, int32_t line, int64_t version) {
  Run("UPDATE tGroup SET memberCVersion=MAX(memberCVersion, ?) WHERE line=? AND id=?", version, line, id);
}

TChannel::TChannel(DBLogic& db) : TMultiChat(db, "tChannel") {
  Create(name_, Columns({"line INTEGER NOT NULL", "id TEXT NOT NULL", "cTimestamp INTEGER NOT NULL", "sTimestamp INTEGER NOT NULL",
                         "name TEXT", "extra BLOB"},
                        {"line", "id"}));
}

Held<Proto::ChannelInfo> TChannel::Item(std::string_view id, int32_t line) {
  Query row(database_, "SELECT * FROM tChannel WHERE line=? AND id=?", line, id);
  if (!row.Next()) return nullptr;
  auto info = Proto::ChannelInfo::New();
  info->Line(int32_t(row->Long(0)));
  info->Id(row->Text(1));
  info->Timestamp(row->Long(2));
  info->Name(row->Text(4));
  info->Extra(ByteStringUtility::CopyFrom(row->Blob(5)));
  return info;
}

void TChannel::Item(std::string_view id, int32_t line, const Proto::ChannelInfo* value) {
  if (!value) return Delete(id, line);
  Run("INSERT INTO tChannel VALUES (?1, ?2, ?3, 0, ?4, ?5) ON CONFLICT DO UPDATE SET cTimestamp=MAX(cTimestamp, ?3), name=?4, extra=?5",
      line, id, value->Timestamp(), value->Name(), BytesOf(value->Extra()));
}

TGroupMember::TGroupMember(DBLogic& db) : Table(db) {
  // groupLine is TEXT, but SQLite's column affinity turns a bound integer into text both when it
  // stores and when it compares, so the queries may pass the line as a number.
  Create("tGroupMember", Columns({"groupLine TEXT NOT NULL", "groupId TEXT NOT NULL", "id TEXT NOT NULL", "name TEXT",
                                  "type INTEGER NOT NULL", "extra BLOB"},
                                 {"groupLine", "groupId", "id"}));
  Index("iGroupMember_Group", "tGroupMember (groupLine, groupId)");
}

Held<Proto::GroupMember> TGroupMember::Convert(const Row& row) {
  auto member = Proto::GroupMember::New();
  member->GroupLine(int32_t(row.Long(0)));
  member->GroupId(row.Text(1));
  member->Id(row.Text(2));
  member->Name(row.Text(3));
  member->Type(int32_t(row.Long(4)));
  member->Extra(ByteStringUtility::CopyFrom(row.Blob(5)));
  return member;
}

std::vector<Held<Proto::GroupMember>> TGroupMember::Item(std::string_view groupId, int32_t groupLine) {
  return Every(Convert, "SELECT * FROM tGroupMember WHERE groupLine=? AND groupId=?", groupLine, groupId);
}

Held<Proto::GroupMember> TGroupMember::Item(std::string_view id, std::string_view groupId, int32_t groupLine) {
  return First<Held<Proto::GroupMember>>(Convert, "SELECT * FROM tGroupMember WHERE groupLine=? AND groupId=? AND id=?", groupLine,
                                         groupId, id);
}

void TGroupMember::Delete(std::string_view groupId, int32_t groupLine) {
  Run("DELETE FROM tGroupMember WHERE groupLine=? AND groupId=?", groupLine, groupId);
}

void TGroupMember::Update(std::string_view groupId, int32_t groupLine, int64_t version,
                          const Proto::List<Proto::GroupMember*>& members) {
  // The old members are deleted before the new ones are written, so both belong in one
  // transaction. A member listed twice is kept once, in its last form, through OR REPLACE.
  Transaction transaction(database_);
  Delete(groupId, groupLine);
  for (const Proto::GroupMember* member : members)
    Run("INSERT OR REPLACE INTO tGroupMember VALUES (?, ?, ?, ?, ?, ?)", member->GroupLine(), member->GroupId(), member->Id(),
        member->Name(), member->Type(), BytesOf(member->Extra()));
  // After an empty list memberCVersion stays as it was, so members that were expired are still
  // expired.
  if (!members.empty()) db_.TGroup->MemberExpend(groupId, groupLine, version);
  transaction.Commit();
}

void TGroupNotices::Init(std::string_view groupId, const Proto::List<Proto::GroupNotice*>& notices) {
  groupId_ = groupId;
  notices_ = Copies(notices);
}

void TGroupNotices::Update(std::string_view groupId, const Proto::GroupNotice& notice) {
  // Before the first Init there is no group to compare with, and notices of any group are taken.
  if (groupId_ && *groupId_ != groupId) return;
  // This has to come before Insert, or a notice that wasn't there yet would be removed again at
  // once. With IsDel at 1 the removal is all that happens.
  Delete(notice.Id());
  if (notice.IsDel() != 1) Insert(notice);
}

void TGroupNotices::Delete(std::string_view id) {
  if (auto found = std::ranges::find(notices_, id, IdOf); found != notices_.end()) notices_.erase(found);
}

}  // namespace Tessaly::IM::DB
