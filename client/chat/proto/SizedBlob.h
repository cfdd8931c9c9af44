#pragma once
// A list in one column of the store: each text or record behind the varint of its length.
#include <vector>

#include "chat/proto/ByteStringUtility.h"
#include "messages/chat/MsgDef.h"

namespace Tessaly::IM::Proto {

struct SizedBlob {
  template <class T>
  static std::vector<uint8_t> Of(const List<T>& list) {
    std::vector<uint8_t> blob;
    for (const T& element : list)
      if constexpr (std::is_pointer_v<T>) Append(blob, element->Bytes());
      else Append(blob, BytesOf(element));
    return blob;
  }

  // They point into the blob. CodecError where it is damaged.
  static std::vector<std::string_view> Pieces(std::span<const uint8_t> blob);
  template <class T>
  static std::vector<Held<T>> Records(std::span<const uint8_t> blob) {
    std::vector<Held<T>> records;
    for (std::string_view piece : Pieces(blob)) records.emplace_back(T::New())->MergeFrom(BytesOf(piece));
    return records;
  }

 private:
  static void Append(std::vector<uint8_t>& blob, std::span<const uint8_t> piece);
};

}  // namespace Tessaly::IM::Proto
