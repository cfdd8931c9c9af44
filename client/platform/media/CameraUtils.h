#pragma once
// Photos for the chat, kept as PNG files within a limit of at least 1 MiB. Main thread only.
#include <glm/vec2.hpp>
#include <string>

#include "host/base/Action.h"

namespace host {
class Texture;
}

namespace ZarnThird {

struct CameraUtils {
  static std::string WebCamFilePath();

  // With the phone's own camera screen. Nobody is called back where the player backs out or the photo can't be read.
  static void TakePicture(Func<void, const std::string&> callback, int maxMb, int maxSize);
  // Both give the texture that was stored: `t2d`, or a smaller one that takes its place.
  static host::Texture* Save(host::Texture* t2d, int maxMb) { return SaveAs(t2d, WebCamFilePath(), maxMb); }
  static host::Texture* SaveAs(host::Texture* t2d, const std::string& path, int maxMb);
  // None where a PNG of that length is within the limit.
  static std::optional<glm::ivec2> ReducedSize(glm::ivec2 size, size_t pngLength, int maxMb);
};

}  // namespace ZarnThird
