#include "net/game/RC4.h"

#include <stdexcept>

// The servers speak this cipher; OpenSSL's is half as fast again as a plain loop.
#define OPENSSL_SUPPRESS_DEPRECATED
#include <openssl/rc4.h>

namespace VlkGame::Utils {

RC4::RC4(std::span<const uint8_t> key) : state_(new rc4_key_st) { RC4_set_key(state_.get(), int(key.size()), key.data()); }
RC4::~RC4() = default;

void RC4::Crypt(std::span<uint8_t> data, int start, int end) {
  if (end < 0) end = int(data.size());
  if (start >= end) return;
  if (start < 0 || size_t(end) > data.size()) throw std::out_of_range("RC4: outside the data");
  ::RC4(state_.get(), size_t(end - start), data.data() + start, data.data() + start);
}

}  // namespace VlkGame::Utils
