#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace SlgGame {

// Calls back with every file of a zip archive, in its order: name with folders, and content. Throws at what is broken.
void Unzip(std::string_view archive, const std::function<void(std::string_view name, std::string_view content)>& each);

}  // namespace SlgGame
