#pragma once
// The second half of a double click is meant for what the first half has hit. Where something else lies under the finger by then,
// such as a menu that has just opened, a shield takes that tap, so that neither the new thing nor what it covers hears of it.
#include "engine/core/VlkModule.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class GameObject;
}

namespace SlgGame::Hotfix {

class SecondTap : public VlkGame::VlkModule {
 public:
  static SecondTap& Inst();

  void Start() override;
  void Update() override;
  bool NeedUpdate() const override { return true; }
  void Dispose() override;

 private:
  class Shield;
  bool HoldsBack(const host::Vec2& point);

  Ref<host::GameObject> shield_, tapped_;  // tapped: what has a use for taps, none for the open map
  host::Vec2 place_{0};
  float lifted_ = 0;  // seconds since
  bool looksBelow_ = false;
};

}  // namespace SlgGame::Hotfix
