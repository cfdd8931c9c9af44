/*
 * Compares and hashes conversations by type, target and line, for the plain key and the record
 * alike. Both hashes go through HashOf, so equal values hash the same in either form.
 */
#include "chat/proto/ConversationKey.h"

namespace Tessaly::IM::Proto {
namespace {

// std::hash promises equal results only within one run, so this must not be stored.
int32_t HashOf(ConversationType type, std::string_view target, int32_t line) {
  return type ^ line ^ int32_t(std::hash<std::string_view>()(target));
}

}  // namespace

Held<Conversation> ConversationKey::Record() const {
  Held<Conversation> conv = Conversation::New();
  conv->Type(Type);
  conv->Target(Target);
  conv->Line(Line);
  return conv;
}

size_t ConversationKey::Hash::operator()(const ConversationKey& key) const {
  return uint32_t(HashOf(key.Type, key.Target, key.Line));
}

bool Conversation::Same(const Conversation* other) const {
  // Against null only presence counts, and the target is ignored: a type explicitly set to Single
  // already makes the two differ.
  if (!other) return !HasType() && !HasLine();
  return Type() == other->Type() && Line() == other->Line() && Target() == other->Target();
}

int32_t Conversation::HashCode() const { return HashOf(Type(), Target(), Line()); }

}  // namespace Tessaly::IM::Proto
