/*
 * Packs pieces into one blob and splits it again. A length is written seven bits a byte, lowest
 * first, and a high bit says that another byte follows.
 */
#include "chat/proto/SizedBlob.h"

namespace Tessaly::IM::Proto {

void SizedBlob::Append(std::vector<uint8_t>& blob, std::span<const uint8_t> piece) {
  size_t size = piece.size();
  for (; size >= 128; size >>= 7) blob.push_back(uint8_t(size | 128));
  blob.push_back(uint8_t(size));
  blob.insert(blob.end(), piece.begin(), piece.end());
}

std::vector<std::string_view> SizedBlob::Pieces(std::span<const uint8_t> blob) {
  std::vector<std::string_view> pieces;
  for (size_t at = 0; at < blob.size();) {
    size_t size = 0;
    bool more = true;
    // Takes at most five length bytes. If `more` still holds afterwards, the length was cut off or
    // too long.
    for (int shift = 0; more && shift < 35 && at < blob.size(); shift += 7, ++at) {
      size |= size_t(blob[at] & 127) << shift;
      more = blob[at] >= 128;
    }
    // Compared with what is left rather than by adding to `at`, so a huge length can't overflow
    // past the check.
    if (more || size > blob.size() - at) throw CodecError("a damaged list in the chat store");
    pieces.emplace_back(reinterpret_cast<const char*>(blob.data()) + at, size);
    at += size;
  }
  return pieces;
}

}  // namespace Tessaly::IM::Proto
