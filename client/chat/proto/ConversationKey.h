#pragma once
// A conversation as a plain value: for maps, and for whatever lasts or changes threads. The record `Conversation` is
// no good for that, as it would keep every request that it was ever put into.
#include <string>
#include <unordered_set>

#include "messages/chat/records.h"

namespace Tessaly::IM::Proto {

struct ConversationKey {
  ConversationKey() = default;
  ConversationKey(ConversationType type, std::string_view target, int32_t line = 0) : Type(type), Target(target), Line(line) {}
  ConversationKey(const Conversation& conv) : ConversationKey(conv.Type(), conv.Target(), conv.Line()) {}
  ConversationKey(const Held<Conversation>& conv) : ConversationKey(*conv) {}

  // A new record each time.
  Held<Conversation> Record() const;
  bool operator==(const ConversationKey&) const = default;
  struct Hash {
    size_t operator()(const ConversationKey& key) const;
  };

  ConversationType Type = Single;
  std::string Target;
  int32_t Line = 0;
};

// For records, which may be absent.
struct ConversationEqualityComparer {
  bool Equals(const Conversation* x, const Conversation* y) const { return x && y ? x->Same(y) : x == y; }
  int32_t GetHashCode(const Conversation& x) const { return x.HashCode(); }
};

}  // namespace Tessaly::IM::Proto
