#pragma once
#include <string>

namespace host {
class TextGraphic;
}

namespace Utils {

// Texts that write themselves letter by letter, one at a time in each text element. Formatting tags stay whole.
class TextTween {
 public:
  static void Play(host::TextGraphic* text, std::string value, float duration);
  // Leaves the text as it is now, or complete.
  static void Kill(host::TextGraphic* text, bool complete);
};

}  // namespace Utils
