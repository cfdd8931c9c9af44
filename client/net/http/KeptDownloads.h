#pragma once
#include <initializer_list>
#include <string>

namespace SlgGame {

// Tells that files of one folder, which belong together, were written or read and could be downloaded again. When the folder
// holds too much, the files that were used longest ago go.
void UseKeptDownload(std::initializer_list<std::string> paths);

}  // namespace SlgGame
