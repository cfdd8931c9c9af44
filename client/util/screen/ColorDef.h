/*
 * Names the colours of the interface as plain integers without an alpha part, fixed at compile
 * time.
 */
#pragma once

namespace Utils {

// 0xRRGGBB
struct ColorDef {
  // Two hex digits per channel: ff is red 255, and 45 is 69 for both green and blue.
  static constexpr int COLOR_RED = 0xff4545;
  static constexpr int COLOR_GREEN = 0x9dff45;
  static constexpr int COLOR_GREEN_GENERAL = 0x26ff4f;
  static constexpr int COLOR_BLUE = 0x9d9dff;
  static constexpr int COLOR_BLUE_GENERAL = 0x28f7ff;
  static constexpr int COLOR_PURPLE = 0xd545ff;
  static constexpr int COLOR_PURPLE_GENERAL = 0xf372ff;
  static constexpr int COLOR_YELLOW = 0xbf5e00;
  static constexpr int COLOR_GRAY = 0x626262;
  static constexpr int COLOR_WHITE = 0xffffff;
  static constexpr int COLOR_BLACK = 0x000000;
  static constexpr int COLOR_ORANGE = 0xff9845;
  static constexpr int COLOR_VIPGREEN = 0x10a700;
};

}  // namespace Utils
