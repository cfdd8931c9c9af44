#pragma once
#include <string>

namespace host {

// The text that programs pass to each other. Without a window only this program sees it. Main thread only.
struct Clipboard {
  static std::string Text();
  static void Text(const std::string& text);
};

}  // namespace host
