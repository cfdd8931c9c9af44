#pragma once
#include <algorithm>

#include "chat/contents/Message.h"
#include "host/base/Numbers.h"

namespace Tessaly::IM::Proto {

// Each unread message is in exactly one of the three.
struct UnreadCount {
  int32_t Unread = 0, Mentioned = 0, MentionedAll = 0;

  int32_t Total() const { return host::WrapAdd(host::WrapAdd(Unread, Mentioned), MentionedAll); }

  // Counts messages of that state in or out, never below 0. False for a state that isn't counted.
  bool Add(Msg::MessageState state, int32_t count) {
    using enum Msg::MessageState;
    int32_t* counter = state == Unread         ? &this->Unread
                       : state == Mentioned    ? &this->Mentioned
                       : state == MentionedAll ? &this->MentionedAll
                                               : nullptr;
    if (counter) *counter = std::max(host::WrapAdd(*counter, count), 0);
    return counter;
  }
  bool operator==(const UnreadCount&) const = default;
};

}  // namespace Tessaly::IM::Proto
