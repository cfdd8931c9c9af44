#pragma once
#include <string>

namespace host {

// What a desktop's window system offers beside the picture. Main thread only.
struct Desktop {
  static const std::string& WindowTitle();
  static void WindowTitle(const std::string& title);
  // Waits for the player. Off screen it is a line in the log.
  static void MessageBox(const std::string& caption, const std::string& text);
};

}  // namespace host
