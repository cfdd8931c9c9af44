#pragma once
#include <string>

#include "host/base/Math.h"

namespace host {

// What a desktop's window system offers beside the picture. Main thread only.
struct Desktop {
  static const std::string& WindowTitle();
  static void WindowTitle(const std::string& title);
  // Waits for the player. Off screen it is a line in the log.
  static void MessageBox(const std::string& caption, const std::string& text);

  // For the field that the player writes into, in each frame: beside its caret, in pixels of the screen, an input method lists
  // its candidates. At the end it forgets what it was composing.
  static void WriteAt(const Rect& caret);
  static void EndWriting();
};

}  // namespace host
