/*
 * Computes MD5 digests through OpenSSL and writes them as hexadecimal text. Digester wraps one
 * running digest: it is fed by Add as often as needed and closed by a single End, after which it
 * takes no more data.
 */
#include "host/base/Md5.h"

#include <openssl/evp.h>

#include <istream>
#include <memory>
#include <new>
#include <vector>

#include "host/base/Text.h"

namespace host {
namespace {

class Digester {
 public:
  Digester() : context_(EVP_MD_CTX_new(), &EVP_MD_CTX_free) {
    if (!context_ || !EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr)) throw std::bad_alloc();
  }
  void Add(const char* data, size_t size) { EVP_DigestUpdate(context_.get(), data, size); }
  Md5Digest End() {
    Md5Digest digest;
    EVP_DigestFinal_ex(context_.get(), digest.data(), nullptr);
    return digest;
  }

 private:
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_;
};

std::string TextOf(const Md5Digest& digest) { return HexText({reinterpret_cast<const char*>(digest.data()), digest.size()}); }

}  // namespace

Md5Digest Md5(std::string_view bytes) {
  Digester digester;
  digester.Add(bytes.data(), bytes.size());
  return digester.End();
}

std::string Md5Text(std::string_view bytes) { return TextOf(Md5(bytes)); }

std::string Md5Text(std::istream& stream) {
  Digester digester;
  std::vector<char> block(1 << 16);
  // The last read usually comes up short and fails, yet gcount still tells how many bytes it got,
  // and these must be added too.
  while (stream.read(block.data(), std::streamsize(block.size())) || stream.gcount() > 0)
    digester.Add(block.data(), size_t(stream.gcount()));
  return TextOf(digester.End());
}

std::string Md5OfAscii(std::string_view text) {
  std::string ascii;
  // Goes by UTF-16 units, so a character that takes two of them gives two question marks.
  for (char16_t unit : ToUtf16(text)) ascii += unit < 128 ? char(unit) : '?';
  return Md5Text(ascii);
}

std::string HexText(std::string_view bytes) {
  std::string text;
  // Unsigned, because a negative char would index before the digits. 0xAF gives 'a', then 'f'.
  for (unsigned char byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace host
