#pragma once
// Groups with their members and notices, and channels, as they were last pulled.
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// A row knows its record's time and the newest that the service has announced.
class TMultiChat : protected Table {
 public:
  // True also where there is no row.
  bool Expired(std::string_view id, int32_t line);
  void Expire(std::string_view id, int32_t line, int64_t timestamp);

 protected:
  TMultiChat(DBLogic& db, std::string name) : Table(db), name_(std::move(name)) {}
  void Delete(std::string_view id, int32_t line);

  const std::string name_;
};

class TGroup : public TMultiChat {
 public:
  explicit TGroup(DBLogic& db);

  Held<Proto::GroupInfo> Item(std::string_view id, int32_t line);
  // No record deletes the row.
  void Item(std::string_view id, int32_t line, const Proto::GroupInfo* value);
  // The stored members are older than the record says, or there is no record.
  bool MemberExpired(std::string_view id, int32_t line);
  void MemberExpend(std::string_view id, int32_t line, int64_t version);
};

class TChannel : public TMultiChat {
 public:
  explicit TChannel(DBLogic& db);

  Held<Proto::ChannelInfo> Item(std::string_view id, int32_t line);
  // No record deletes the row.
  void Item(std::string_view id, int32_t line, const Proto::ChannelInfo* value);
};

class TGroupMember : Table {
 public:
  explicit TGroupMember(DBLogic& db);

  std::vector<Held<Proto::GroupMember>> Item(std::string_view groupId, int32_t groupLine);
  Held<Proto::GroupMember> Item(std::string_view id, std::string_view groupId, int32_t groupLine);
  void Delete(std::string_view groupId, int32_t groupLine);
  // Replaces them all. An empty list doesn't count as that version.
  void Update(std::string_view groupId, int32_t groupLine, int64_t version, const Proto::List<Proto::GroupMember*>& members);

 private:
  static Held<Proto::GroupMember> Convert(const Row& row);
};

// The notices of the group that was pulled last, in memory. It keeps copies.
class TGroupNotices {
 public:
  const std::vector<Held<Proto::GroupNotice>>& All() const { return notices_; }
  void Init(std::string_view groupId, const Proto::List<Proto::GroupNotice*>& notices);
  // One that changed goes to the end; those of other groups are ignored.
  void Update(std::string_view groupId, const Proto::GroupNotice& notice);
  void Insert(const Proto::GroupNotice& notice) { notices_.push_back(Copy(notice)); }
  void Delete(std::string_view id);
  bool Has(std::string_view id) const { return std::ranges::count(notices_, id, IdOf) > 0; }

 private:
  static std::string_view IdOf(const Held<Proto::GroupNotice>& notice) { return notice->Id(); }

  std::optional<std::string> groupId_;
  std::vector<Held<Proto::GroupNotice>> notices_;
};

}  // namespace Tessaly::IM::DB
