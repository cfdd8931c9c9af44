#pragma once
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "host/base/Format.h"

namespace host {

// From the packages that tools/setup installs.
inline constexpr const char* kLatinFont = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
inline constexpr const char* kChineseFont = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

inline void RunFfmpeg(const std::string& arguments) {
  if (std::system(("ffmpeg -v error " + arguments + " </dev/null").c_str())) throw std::runtime_error("ffmpeg " + arguments);
}
// Twice as wide as high, at ten pictures a second.
inline void WriteRedClip(const std::string& path, float seconds = 0.3f, int height = 32) {
  RunFfmpeg(Format("-f lavfi -i color=red:s={0}x{1}:r=10:d={2} -c:v mpeg4 {3}", 2 * height, height, seconds, path));
}

}  // namespace host
