#pragma once
#include "host/base/Format.h"

namespace SlgGame {

// The text in the tags of a colour such as "ff8800"; without a colour as it is.
inline std::string ColorText(std::string_view text, std::string_view color) {
  return color.empty() ? std::string(text) : Format("<color=#{0}>{1}</color>", color, text);
}

}  // namespace SlgGame
