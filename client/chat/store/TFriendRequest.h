#pragma once
#include "chat/proto/FriendRequestInfo.h"
#include "chat/store/Table.h"

namespace Tessaly::IM::DB {

// Friend requests both ways, one for each other user, with what the service doesn't keep: state and unread mark.
class TFriendRequest : Table {
 public:
  using Info = Proto::FriendRequestInfo;
  explicit TFriendRequest(DBLogic& db);

  // Takes the list of a login; unhandled requests that it lacks are deleted. Only with `reinit`, `rms` gets those, and
  // `ins` the renewed ones and then the new ones.
  void Init(const Proto::List<Proto::FriendRequest*>& requests, bool reinit, std::vector<Info>& rms, std::vector<Info>& ins);
  // Gives it back only where it was stored with another time.
  std::optional<Info> Insert(const Proto::FriendRequest& request);
  void Read();
  void Accepted(std::string_view id, int64_t timestamp);
  void Rejected(std::string_view id, std::string_view reason, int64_t timestamp);

  // Those that go both ways are in both lists.
  std::vector<Info> Item(std::same_as<bool> auto incoming) { return OfDirection(incoming ? Proto::Incoming : Proto::Outgoing); }
  std::optional<Info> Item(std::string_view id);
  // Zero unless it is in that state; the state Zero stands for any.
  Proto::FriendRequestDirection Direction(std::string_view id, Proto::FriendRequestState state);
  Proto::FriendRequestState State(std::string_view id);

 private:
  static std::string ColDefs();
  static Info Convert(const Row& row);
  std::vector<Info> OfDirection(Proto::FriendRequestDirection direction);
  void Watch(std::string_view what, std::string_view when, std::string_view row);
};

}  // namespace Tessaly::IM::DB
