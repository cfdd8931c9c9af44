#pragma once
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// Users as they were last pulled. A row knows its own version and the newest that the service has announced.
class TUser : Table {
 public:
  TUser(DBLogic& db, std::string myId);

  const std::string& MyId() const { return myId_; }
  void MyId(std::string id) { myId_ = std::move(id); }
  Held<Proto::UserInfo> MyInfo() { return Item(myId_); }

  Held<Proto::UserInfo> Item(std::string_view id);
  // The row is that of the record's own id.
  void Item(std::string_view id, const Proto::UserInfo& value);
  // True also where there is no row.
  bool Expired(std::string_view id);
  // Announces a version. Versions are times: other users who are a week older are forgotten.
  void Expire(std::string_view id, int64_t version);

 private:
  std::string myId_;
};

}  // namespace Tessaly::IM::DB
