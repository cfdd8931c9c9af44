#pragma once
#include <string>

namespace host {

// Where the game keeps its files. Paths have no slash at the end; the folders exist.
class Folders {
 public:
  // Downloads, databases, logs: stays until the game is uninstalled.
  static const std::string& PersistentData();
  // The program (--data) and tests choose another place, before anything reads it.
  static void PersistentData(const std::string& path);
};

}  // namespace host
