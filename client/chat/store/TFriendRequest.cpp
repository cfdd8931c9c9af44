/*
 * Stores friend requests in SQLite, one row for each id, and works out which are new, renewed or
 * gone when a list arrives. Init runs each request through Insert, which compares it with the
 * stored row before it overwrites that row. The column valid marks the rows that the current list
 * has confirmed, and two side tables filled by triggers record what was inserted and deleted.
 * Later calls move single rows to accepted or rejected and clear their unread mark.
 */
#include "chat/store/TFriendRequest.h"

#include "host/base/Format.h"

namespace Tessaly::IM::DB {

using Proto::FriendRequestState;

// The side tables have the same columns in the same order, so Convert can read the rows of all
// three.
std::string TFriendRequest::ColDefs() {
  return Columns({"id TEXT NOT NULL PRIMARY KEY", "direction INTEGER NOT NULL", "reason TEXT", "timestamp INTEGER NOT NULL",
                  "state INTEGER NOT NULL", "unread INTEGER NOT NULL", "valid INTEGER NOT NULL"});
}

TFriendRequest::TFriendRequest(DBLogic& db) : Table(db) {
  Create("tFriendRequest", ColDefs());
  Index("iFriendRequest_Direction", "tFriendRequest (direction)");
  Index("iFriendRequest_Unread", "tFriendRequest (unread)");
  Index("iFriendRequest_StateValid", "tFriendRequest (state, valid)");
}

TFriendRequest::Info TFriendRequest::Convert(const Row& row) {
  return {.Id = row.Text(0),
          .Direction = Proto::FriendRequestDirection(row.Long(1)),
          .Reason = row.Text(2),
          .Timestamp = row.Long(3),
          .Unread = row.Long(5) == 1,
          .State = FriendRequestState(row.Long(4))};
}

// A side table, and the trigger that fills it with the rows that come or go.
void TFriendRequest::Watch(std::string_view what, std::string_view when, std::string_view row) {
  // Dropping the table first clears the rows of an earlier call.
  database_.Exec(Format("DROP TABLE IF EXISTS `tFriendRequest{0}`; CREATE TABLE `tFriendRequest{0}` {1}", what, ColDefs()));
  database_.Exec(Format(
      "CREATE TRIGGER IF NOT EXISTS tFriendRequest_{0} {1} ON tFriendRequest FOR EACH ROW BEGIN "
      "INSERT INTO tFriendRequest{0} VALUES ({2}.id, {2}.direction, {2}.reason, {2}.timestamp, {2}.state, {2}.unread, {2}.valid); "
      "END",
      what, when, row));
}

void TFriendRequest::Init(const Proto::List<Proto::FriendRequest*>& requests, bool reinit, std::vector<Info>& rms,
                          std::vector<Info>& ins) {
  rms.clear();
  ins.clear();
  Transaction transaction(database_);
  // Insert sets valid back to 1, so a 0 that is left marks a row missing from the list. Only
  // unhandled ones are deleted below; accepted and rejected rows stay.
  Run("UPDATE tFriendRequest SET valid=0");
  // The triggers must exist before the first insert. An upsert that ends as an update doesn't fire
  // AFTER INSERT, so tFriendRequestIns gets new ids only, and the loop adds the renewed ones to
  // `ins` itself.
  if (reinit) {
    Watch("Ins", "AFTER INSERT", "NEW");
    Watch("Del", "BEFORE DELETE", "OLD");
  }
  for (const Proto::FriendRequest* request : requests)
    if (std::optional<Info> renewed = Insert(*request); renewed && reinit) ins.push_back(*renewed);
  Run("DELETE FROM tFriendRequest WHERE state=? AND valid=0", FriendRequestState::Unhandled);
  if (reinit) {
    rms = Every(Convert, "SELECT * FROM tFriendRequestDel");
    std::ranges::move(Every(Convert, "SELECT * FROM tFriendRequestIns"), std::back_inserter(ins));
    // Otherwise later inserts and deletes would be recorded too.
    database_.Exec("DROP TRIGGER tFriendRequest_Ins; DROP TRIGGER tFriendRequest_Del");
  }
  transaction.Commit();
}

std::optional<TFriendRequest::Info> TFriendRequest::Insert(const Proto::FriendRequest& request) {
  std::optional<Info> stored = Item(request.Id());
  // With time 100 stored and read, a request of 100 stays read, while one of 200 is renewed and
  // unread again. A rejected one is neither.
  bool renewed = stored && !request.Reject() && stored->Timestamp != request.Timestamp();
  bool unread = !request.Reject() && (!stored || renewed || stored->Unread);
  Run("INSERT INTO tFriendRequest VALUES (?1, ?2, ?3, ?4, ?5, ?6, 1) "
      "ON CONFLICT DO UPDATE SET direction=?2, reason=?3, timestamp=?4, state=?5, unread=?6, valid=1",
      request.Id(), request.Direction(), request.Reason(), request.Timestamp(),
      request.Reject() ? FriendRequestState::Rejected : FriendRequestState::Unhandled, unread);
  return renewed ? Item(request.Id()) : std::nullopt;
}

void TFriendRequest::Read() { Run("UPDATE tFriendRequest SET unread=0 WHERE unread=1"); }

void TFriendRequest::Accepted(std::string_view id, int64_t timestamp) {
  Run("UPDATE tFriendRequest SET state=?, timestamp=?, unread=0 WHERE id=?", FriendRequestState::Accepted, timestamp, id);
}

void TFriendRequest::Rejected(std::string_view id, std::string_view reason, int64_t timestamp) {
  // The reason given here replaces that of the request; an unknown id changes nothing.
  Run("UPDATE tFriendRequest SET reason=?, state=?, timestamp=?, unread=0 WHERE id=?", reason, FriendRequestState::Rejected,
      timestamp, id);
}

std::vector<TFriendRequest::Info> TFriendRequest::OfDirection(Proto::FriendRequestDirection direction) {
  return Every(Convert, "SELECT * FROM tFriendRequest WHERE direction IN (?, ?)", direction, Proto::Both);
}

std::optional<TFriendRequest::Info> TFriendRequest::Item(std::string_view id) {
  return First<std::optional<Info>>(Convert, "SELECT * FROM tFriendRequest WHERE id=?", id);
}

Proto::FriendRequestDirection TFriendRequest::Direction(std::string_view id, FriendRequestState state) {
  std::optional<Info> info = Item(id);
  return info && (state == FriendRequestState::Zero || info->State == state) ? info->Direction : Proto::Zero;
}

FriendRequestState TFriendRequest::State(std::string_view id) { return Item(id).value_or(Info()).State; }

}  // namespace Tessaly::IM::DB
