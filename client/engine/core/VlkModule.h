#pragma once
#include "engine/core/AbstractModule.h"

namespace VlkGame {

// A module that follows the game's state: switching it on fails in states that it doesn't accept.
class VlkModule : public AbstractModule {
 public:
  using AbstractModule::Enable;
  void Enable(bool enable) override { AbstractModule::Enable(enable && EnableInCurrentState()); }
  // The game entered another state: the module is on from now on where that state accepts it.
  virtual void OnStateChange() { Enable(true); }
  void NoticeStateChange() { stateChange_ = true; }

 protected:
  virtual bool EnableInCurrentState() const { return true; }

 private:
  bool stateChange_ = false;
};

}  // namespace VlkGame
