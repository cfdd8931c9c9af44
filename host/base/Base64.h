#pragma once
#include <string>
#include <string_view>

namespace host {

std::string ToBase64(std::string_view data);
// Throws std::invalid_argument for anything else.
std::string FromBase64(std::string_view text);

}  // namespace host
