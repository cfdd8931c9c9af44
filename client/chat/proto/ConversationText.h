#pragma once
#include <string>

#include "messages/chat/records.h"

namespace Tessaly::IM::Proto {

// A mail's addressees as the store keeps them, one behind the other. The group g1 on line 3 is
// ":00670031|0000000100000003": the target's UTF-16 units, the type, the line.
struct Conversation::Mail {
  static char Hex2Char(int n) { return char(n < 10 ? '0' + n : 'A' + n - 10); }
  static int Char2Hex(char c) { return c <= '9' ? c - '0' : c - 'A' + 10; }

  static void ToString(const Conversation& conv, std::string& builder);
  // `position` comes on the ':' and ends on the record's last character. std::out_of_range where it is cut short.
  static Held<Conversation> FromString(std::string_view text, size_t& position);
};

}  // namespace Tessaly::IM::Proto
