#pragma once
// A battle that goes on somewhere: the player may fly there and watch it.
#include "facade/Message.h"
#include "host/base/Math.h"

namespace SlgGame::Hotfix {

class BattleOffer : public host::Tracked {
 public:
  static BattleOffer& Inst();

  bool IsOpen() const;
  void Take();

  void Wire(bool on);
  void Update();
  void Clear() { id_ = taken_ = 0; }

 private:
  void OnFrame(const Facade::Message::Object& message);
  void TurnBack();

  int64_t id_ = 0;
  host::Vec3 field_{0};
  double until_ = 0;
  int64_t taken_ = 0;   // the one that he has flown to, until its first frame there
  host::Vec3 from_{0};  // where he looked before, and from how far
  float distance_ = 0;
  bool leftTrial_ = false;  // which has ended with that: only his castle is left to go back to
};

}  // namespace SlgGame::Hotfix
