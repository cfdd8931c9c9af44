#pragma once
#include <string>

namespace ZarnThird {

class Unuidgetter {
 public:
  static std::string GetUID();            // the device's own id, without "-"
  static std::string GetBundleVersion();  // "0" where it can't be read
  // This phone tells neither.
  static std::string GetIDFA() { return ""; }
  static std::string GetOAID() { return ""; }
};

}  // namespace ZarnThird
