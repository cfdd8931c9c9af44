/*
 * Makes byte strings from part of a byte range, from a text in a chosen character set or from
 * base64. Absence is judged by the data pointer, not the length: a default view gives nullopt,
 * while the literal "" gives an empty string.
 */
#include "chat/proto/ByteStringUtility.h"

#include <iconv.h>

#include "host/base/Base64.h"

namespace Tessaly::IM::Proto {

std::optional<ByteString> ByteStringUtility::CopyFrom(std::span<const uint8_t> bytes, int32_t offset, int32_t count) {
  if (!bytes.data()) return {};
  // Negative values are refused before the casts, which would make them huge. Of 4 bytes, offset 3
  // with count 2 throws, and offset 4 with count 0 gives an empty string.
  if (offset < 0 || count < 0 || size_t(offset) + size_t(count) > bytes.size())
    throw std::out_of_range("a range outside the bytes");
  return CopyFrom(bytes.subspan(size_t(offset), size_t(count)));
}

std::optional<ByteString> ByteStringUtility::CopyFrom(std::string_view text, const char* charset) {
  if (!text.data()) return {};
  if (!charset) return ByteString(text);
  ByteString bytes(4 * text.size() + 4, 0);  // UTF-32 behind a byte-order mark is the longest
  iconv_t converter = iconv_open(charset, "UTF-8");
  if (converter == iconv_t(-1)) throw std::invalid_argument(std::string("no such character set: ") + charset);
  char *from = const_cast<char*>(text.data()), *to = bytes.data();
  size_t left = text.size(), room = bytes.size();
  size_t result = iconv(converter, &from, &left, &to, &room);
  // Closed before the result is checked, so the throw below doesn't leak the converter.
  iconv_close(converter);
  if (result == size_t(-1)) throw std::invalid_argument(std::string("a text that can't be written in ") + charset);
  // iconv has lowered `room` by what it wrote. "é" in UTF-16LE starts with 12 bytes of room and
  // leaves 10, so 2 remain.
  bytes.resize(bytes.size() - room);
  return bytes;
}

std::optional<ByteString> ByteStringUtility::FromBase64(std::string_view text) {
  if (!text.data()) return {};
  return host::FromBase64(text);
}

}  // namespace Tessaly::IM::Proto
