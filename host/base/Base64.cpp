/*
 * Converts between bytes and Base64 through OpenSSL's block functions, with its own check of
 * length and padding before the decoded bytes are returned.
 */
#include "host/base/Base64.h"

#include <openssl/evp.h>

#include <cstdint>
#include <stdexcept>

namespace host {

std::string ToBase64(std::string_view data) {
  // Four characters for every three bytes begun, and one for the zero that EVP_EncodeBlock
  // appends: 4 bytes need 9, of which 8 remain.
  std::string text((data.size() + 2) / 3 * 4 + 1, 0);
  int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(data.data()),
                             int(data.size()));
  text.resize(size_t(size));
  return text;
}

std::string FromBase64(std::string_view text) {
  // With nothing but '=', npos + 1 wraps to 0, and all of it counts as padding.
  const size_t digits = text.find_last_not_of('=') + 1, padding = text.size() - digits;
  // The decoder skips blanks at both ends, and takes '=' for a digit that stands for zeros.
  const bool isWhole = text.size() % 4 == 0 && text.size() <= INT32_MAX && padding <= 2 && text.find('=') >= digits;
  std::string data(text.size() / 4 * 3, 0);
  if (!isWhole || EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()),
                                  reinterpret_cast<const unsigned char*>(text.data()), int(text.size())) != int(data.size()))
    throw std::invalid_argument("no Base64 text");
  // The decoder counts padding as bytes: "YQ==" gives 3, of which 1 is real.
  data.resize(data.size() - padding);
  return data;
}

}  // namespace host
