#pragma once
#include <string>

namespace SlgGame {

// Deletes what earlier updates left in the download folder. Only once this launch knows all its content. The optional content is
// that of the given list, or where there is none, of the last one.
void RemoveOldDownloads(const std::string& optionalList);

}  // namespace SlgGame
