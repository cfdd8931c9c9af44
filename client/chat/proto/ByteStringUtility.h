#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "host/base/Strings.h"

namespace Tessaly::IM::Proto {

// What a bytes field takes.
using ByteString = std::string;

using host::BytesOf;

// A span or a view without data stands for no bytes or no text at all.
struct ByteStringUtility {
  static ByteString CopyFrom(std::span<const uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }
  // std::out_of_range for a range outside the bytes.
  static std::optional<ByteString> CopyFrom(std::span<const uint8_t> bytes, int32_t offset, int32_t count);
  // `charset` as iconv names it; std::invalid_argument where the text can't be written in it.
  static std::optional<ByteString> CopyFrom(std::string_view text, const char* charset);
  static std::optional<ByteString> FromBase64(std::string_view text);
};

}  // namespace Tessaly::IM::Proto
