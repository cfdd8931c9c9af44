#pragma once
#include <functional>
#include <string>

#include "tools/land/Land.h"

namespace land {

// The file of a navigation mesh over a square from (0, 0), with the obstacles in it as areas of their own.
std::string BakeNavigation(int size, const std::function<Land::Kind(vec2)>& kindAt);

}  // namespace land
