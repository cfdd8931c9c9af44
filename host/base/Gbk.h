#pragma once
#include <string>
#include <string_view>

namespace host {

// As UTF-8. Bad bytes become U+FFFD.
std::string FromGbk(std::string_view text);

}  // namespace host
