#pragma once
#include <string>
#include <vector>

namespace SlgGame {

// What earlier updates left in the download folder. Only once this launch knows its bundle map.
std::vector<std::string> OldDownloads();
// Deletes it. Only once this launch knows all its content. The optional content is that of the given list, or where there is none,
// of the last one.
void RemoveOldDownloads(const std::string& optionalList);

}  // namespace SlgGame
