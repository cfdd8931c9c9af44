#pragma once
#include "util/D2.h"

namespace SlgGame {

// For tests that read what the important log says on the console: open as long as this lives, in the persistent folder.
struct ImportantLog {
  ImportantLog() { D2::InitImportantLog(); }
  ~ImportantLog() { D2::CloseImportantLog(); }
};

}  // namespace SlgGame
