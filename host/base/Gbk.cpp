/*
 * Converts GBK bytes to UTF-8 through iconv, going on after bytes it can't read.
 */
#include "host/base/Gbk.h"

#include <iconv.h>

#include <stdexcept>

namespace host {

std::string FromGbk(std::string_view text) {
  iconv_t converter = iconv_open("UTF-8", "GBK");
  if (converter == iconv_t(-1)) throw std::runtime_error("This device can't read GBK");
  constexpr std::string_view kBad = "\xEF\xBF\xBD";
  std::string result(text.size() * kBad.size(), '\0');  // no byte gives more
  char *from = const_cast<char*>(text.data()), *to = result.data();
  size_t left = text.size(), room = result.size();
  // A failure leaves `from` at the offending byte. That one byte becomes the mark, and conversion
  // resumes behind it.
  while (left > 0 && iconv(converter, &from, &left, &to, &room) == size_t(-1)) {
    to += kBad.copy(to, kBad.size());
    room -= kBad.size();
    ++from;
    --left;
  }
  iconv_close(converter);
  result.resize(result.size() - room);
  return result;
}

}  // namespace host
