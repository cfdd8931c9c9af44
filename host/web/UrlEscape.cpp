#include "host/web/UrlEscape.h"

#include <curl/curl.h>

#include <memory>

namespace host {

std::string UrlEscape(std::string_view text) {
  if (text.empty()) return "";  // to curl a length of 0 means "up to the end"
  std::unique_ptr<char, decltype(&curl_free)> escaped(curl_easy_escape(nullptr, text.data(), int(text.size())), curl_free);
  if (!escaped) throw std::bad_alloc();
  return escaped.get();
}

}  // namespace host
