#pragma once
// The player looks for another site for his castle: where none can stand is marked, and a tap asks for the way there.
#include "host/base/Math.h"

namespace SlgGame {
class ObjectDataBase;
}

namespace SlgGame::Hotfix {

class SiteSearch {
 public:
  static SiteSearch& Inst();

  void Toggle();
  void End() {
    if (isOn_) Toggle();
  }
  bool IsOn() const { return isOn_; }
  void Try(const host::Vec3& site, const ObjectDataBase* tapped);

 private:
  bool isOn_ = false;
  int way_ = 0;  // its visual
};

}  // namespace SlgGame::Hotfix
