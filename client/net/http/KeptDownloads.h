#pragma once
#include <string>

namespace SlgGame {

// Tells that a file was written or read that could be downloaded again. When its folder holds too much, the files that were
// used longest ago go.
void UseKeptDownload(const std::string& path);

}  // namespace SlgGame
