#pragma once
#include <string>

#include "messages/chat/records.h"

namespace Tessaly::IM::Proto {

enum class FriendRequestState : int32_t { Zero, Unhandled, Accepted, Rejected };

// A stored friend request; there is at most one for each other user.
struct FriendRequestInfo {
  std::string Id;
  FriendRequestDirection Direction = Zero;
  std::string Reason;
  int64_t Timestamp = 0;
  bool Unread = false;
  FriendRequestState State = FriendRequestState::Zero;
};

}  // namespace Tessaly::IM::Proto
