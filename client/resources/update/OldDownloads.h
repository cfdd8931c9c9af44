#pragma once

namespace SlgGame {

// Deletes what earlier updates left in the download folder. Only once this launch knows all its content, the optional one too.
void RemoveOldDownloads();

}  // namespace SlgGame
