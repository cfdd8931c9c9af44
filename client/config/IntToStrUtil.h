#pragma once
#include <cstdint>
#include <string_view>

namespace SlgGame {

struct IntToStrUtil {
  // What the server calls a resource: the search number of its icon row, or the text itself where it is a number; else 0.
  static int32_t ConvertToMapResourceType(std::string_view resourceType);
};

}  // namespace SlgGame
