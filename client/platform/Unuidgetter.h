#pragma once
#include <string>

namespace ZarnThird {

class Unuidgetter {
 public:
  static std::string GetUID();            // the device's own id, without "-"
  static std::string GetBundleVersion();  // "0" where it can't be read
};

}  // namespace ZarnThird
