#include "host/base/Base64.h"

#include <openssl/evp.h>

#include <cstdint>
#include <stdexcept>

namespace host {

std::string ToBase64(std::string_view data) {
  std::string text((data.size() + 2) / 3 * 4 + 1, 0);
  int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(data.data()),
                             int(data.size()));
  text.resize(size_t(size));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string data(text.size() / 4 * 3 + 3, 0);
  int size = text.size() % 4 || text.size() > INT32_MAX
                 ? -1
                 : EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()),
                                   reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
  if (size < 0) throw std::invalid_argument("no Base64 text");
  // The decoder counts the padding as zeros.
  data.resize(size_t(size) - size_t(text.ends_with('=')) - size_t(text.ends_with("==")));
  return data;
}

}  // namespace host
