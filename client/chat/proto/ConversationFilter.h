#pragma once
#include <optional>
#include <set>

#include "chat/proto/ConversationKey.h"

namespace Tessaly::IM::Proto {

// Which conversations a listing wants: by type, by line or by both. An empty set lets none through.
struct ConversationFilter {
  ConversationFilter() = default;
  ConversationFilter(ConversationType type) : Types(std::set{type}) {}
  ConversationFilter(int32_t line) : Lines(std::set{line}) {}
  ConversationFilter(ConversationType type, int32_t line) : Types(std::set{type}), Lines(std::set{line}) {}
  ConversationFilter(std::set<ConversationType> types) : Types(std::move(types)) {}
  ConversationFilter(std::set<int32_t> lines) : Lines(std::move(lines)) {}
  ConversationFilter(std::set<ConversationType> types, std::set<int32_t> lines)
      : Types(std::move(types)), Lines(std::move(lines)) {}

  bool Passes(const ConversationKey& conv) const {
    return (!Types || Types->contains(conv.Type)) && (!Lines || Lines->contains(conv.Line));
  }

  std::optional<std::set<ConversationType>> Types;
  std::optional<std::set<int32_t>> Lines;
};

}  // namespace Tessaly::IM::Proto
