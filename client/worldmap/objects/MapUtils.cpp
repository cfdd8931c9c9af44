#include "worldmap/objects/MapUtils.h"

#include "host/base/Format.h"

namespace SlgGame {

std::string MapUtils::ParseColorText(std::string_view text, std::string_view colorValue) {
  return colorValue.empty() ? std::string(text) : Format("<color=#{0}>{1}</color>", colorValue, text);
}

}  // namespace SlgGame
