#include "chat/store/TUser.h"

#include "chat/proto/SizedBlob.h"

namespace Tessaly::IM::DB {
namespace {

constexpr int64_t ClearElapsed = 604'800'000;

}  // namespace

TUser::TUser(DBLogic& db, std::string myId) : Table(db), myId_(std::move(myId)) {
  Create("tUser", Columns({"id TEXT NOT NULL PRIMARY KEY", "cVersion INTEGER NOT NULL", "sVersion INTEGER NOT NULL", "name TEXT",
                           "extras BLOB", "msgExtra BLOB"}));
  // Expire runs for every sender of every page.
  Index("iUser_Version", "tUser (cVersion)");
}

Held<Proto::UserInfo> TUser::Item(std::string_view id) {
  Query row(database_, "SELECT id, cVersion, name, extras, msgExtra FROM tUser WHERE id=?", id);
  if (!row.Next()) return nullptr;
  auto info = Proto::UserInfo::New();
  info->Id(row->Text(0));
  info->Version(row->Long(1));
  info->Name(row->Text(2));
  info->ExtrasList(Proto::SizedBlob::Records<Proto::UserInfoExtra>(row->Blob(3)));
  info->MsgExtra(Proto::ByteStringUtility::CopyFrom(row->Blob(4)));
  return info;
}

void TUser::Item(std::string_view, const Proto::UserInfo& value) {
  Run("INSERT INTO tUser VALUES (?1, ?2, 0, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET cVersion=?2, name=?3, extras=?4, msgExtra=?5",
      value.Id(), value.Version(), value.Name(), Proto::SizedBlob::Of(value.ExtrasList()), Proto::BytesOf(value.MsgExtra()));
}

bool TUser::Expired(std::string_view id) { return Behind("SELECT cVersion, sVersion FROM tUser WHERE id=?", id); }

void TUser::Expire(std::string_view id, int64_t version) {
  Run("UPDATE tUser SET sVersion=?1 WHERE id=?2 AND sVersion<?1", version, id);
  Run("DELETE FROM tUser WHERE id!=? AND cVersion<?", myId_, std::max(version, INT64_MIN + ClearElapsed) - ClearElapsed);
}

}  // namespace Tessaly::IM::DB
