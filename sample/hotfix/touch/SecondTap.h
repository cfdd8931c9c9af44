#pragma once
// The second half of a double click is meant for what the first half has hit. So what has just opened under the finger, or lies
// bare there now, takes no tap in its first moment. It can be scrolled at once, and the same thing can always be tapped again; a
// scrolling list counts as one thing, whichever of its rows lies there.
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
  bool IsNear(const host::Vec2& point) const;

  Ref<host::GameObject> shield_, tapped_;  // tapped: none for the open map
  host::Vec2 place_{0};                    // of that tap
  float left_ = 0;                         // seconds of the first moment of what opens there
  bool isNew_ = false;                     // something else lies there, or did as the finger came down
  bool isShielded_ = false;
};

}  // namespace SlgGame::Hotfix
