/*
 * Converts a conversation to fixed-width hex text and back. Only the target varies in length, and
 * the '|' ends it.
 */
#include "chat/proto/ConversationText.h"

#include "chat/proto/ConversationKey.h"
#include "host/base/Text.h"

namespace Tessaly::IM::Proto {

void Conversation::Mail::ToString(const Conversation& conv, std::string& builder) {
  // Writes the highest digit first: 0x67 with 4 digits is shifted by 12, 8, 4 and 0, giving
  // "0067".
  auto write = [&](uint32_t number, int digits) {
    while (digits-- > 0) builder += Hex2Char(number >> 4 * digits & 15);
  };
  builder += ':';
  for (char16_t unit : host::ToUtf16(conv.Target())) write(unit, 4);
  builder += '|';
  write(uint32_t(conv.Type()), 8);
  write(uint32_t(conv.Line()), 8);
}

Held<Conversation> Conversation::Mail::FromString(std::string_view text, size_t& position) {
  auto read = [&](int digits) {
    // Steps before it reads, so `position` rests on the last character used and a caller adds one
    // to reach the next record.
    uint32_t number = 0;
    while (digits-- > 0) number = number << 4 | uint32_t(Char2Hex(text.at(++position)));
    return number;
  };
  std::u16string target;
  while (text.at(position + 1) != '|') target += char16_t(read(4));
  ++position;
  // Read in a statement of its own, since the order in which call arguments are evaluated isn't
  // fixed.
  auto type = ConversationType(read(8));
  return ConversationKey(type, host::ToUtf8(target), int32_t(read(8))).Record();
}

}  // namespace Tessaly::IM::Proto
