#pragma once
// Pictures and sounds from the web. Other players choose them, so there is a bound for all together: 320 MB of memory, the last 64 of
// them only for sounds, and 256 MB of the disk. They are read on a thread of their own, and never keep the game's assets waiting.
#include <initializer_list>
#include <memory>
#include <string>

#include "engine/core/STTask.h"

namespace host {
class WebRequest;
}

namespace SlgGame {

struct WebMedia {
  // Both put what they read into the request's `content`; the task's text tells why nothing is there. A request for a local file
  // comes unsent, and is read when its turn comes: the files of a whole list would fill the memory.
  // A host::Picture, made smaller where it would take more than an eighth of the memory that is left for pictures.
  static STTask<std::string> ReadPicture(std::shared_ptr<host::WebRequest> request);
  // A std::shared_ptr<const host::Wave>, of an MP3 file.
  static STTask<std::string> ReadSound(std::shared_ptr<host::WebRequest> request);

  // Tells that files in there, which could be downloaded again, were written or read. Of all folders that are named here, those
  // used longest ago go when there is too much. Main thread.
  static void UseFiles(const std::string& folder, std::initializer_list<std::string> paths);
};

}  // namespace SlgGame
