#pragma once
#include "chat/contents/Mail.h"
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// One mail box: headers as they are pulled, contents once they were fetched.
class TMailBase : Table {
 public:
  virtual ~TMailBase() = default;

  // One that is stored stays as it is.
  void Insert(const Mail::Mail& mail);
  void Delete(int64_t id);
  // Those between the two.
  void Delete(int64_t minId, int64_t maxId);
  // None until the content is stored.
  Held<Proto::MailPayload> Item(int64_t id);
  void Item(int64_t id, const Proto::MailPayload& value);

 protected:
  TMailBase(DBLogic& db, std::string name);

 private:
  const std::string name_;
};

struct TMailReceived : TMailBase {
  explicit TMailReceived(DBLogic& db) : TMailBase(db, "tMailRecved") {}
};

struct TMailSent : TMailBase {
  explicit TMailSent(DBLogic& db) : TMailBase(db, "tMailSent") {}
};

}  // namespace Tessaly::IM::DB
