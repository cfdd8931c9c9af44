#pragma once
// The phone's own camera screen. A scripted phone answers "TakePicture" by calling "OnMediaReceived" of its first argument.
#include <string>

#include "host/base/Action.h"

namespace host {

class Texture;

class NativeCamera {
 public:
  enum class Preferred { Default = -1, Rear, Front };

  // `taken` gets the photo's file in a later frame; an empty path where the player backed out. A `maxSize` of 0 or less sets
  // no limit to the longer side. Throws JavaException where there is no phone.
  static void TakePicture(Func<void, const std::string&> taken, int maxSize, bool saveAsJpeg,
                          Preferred camera = Preferred::Default);
  // None, with an error in the log, where the file is missing or no picture.
  static Texture* LoadImageAtPath(const std::string& path, int maxSize, bool mips);
};

}  // namespace host
