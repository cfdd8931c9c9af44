#pragma once
#include <string>
#include <string_view>

namespace SlgGame {

// The new file, from the old one and a patch in the BSDIFF40 format. Throws where that is broken.
std::string BsPatch(std::string_view old, std::string_view patch);

}  // namespace SlgGame
