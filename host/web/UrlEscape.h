#pragma once
#include <string>
#include <string_view>

namespace host {

// All but letters, digits and "-._~" as "%XX": fit for any part of an address, and for a form.
std::string UrlEscape(std::string_view text);

}  // namespace host
