#pragma once
#include "host/objects/Component.h"

namespace Assets::AOTAssembly::Game::Link {

// Tells DisPlayEvents what the first finger does on the screen's controls. The board enables it while the player may act.
class GeneralInput : public host::Component {
  DESCRIBE(GeneralInput, host::Component)

 public:
  // None while no puzzle is open.
  static GeneralInput* Inst();

  bool Enable() const { return Enabled(); }
  void Enable(bool enable) { Enabled(enable); }
  // It is the other side's turn: nothing is told, not even a release.
  bool DefRound() const { return defRound_; }
  void DefRound(bool locked) { defRound_ = locked; }

 protected:
  unsigned Passes() const override { return host::kLateUpdate | host::kOnlyOnShow; }
  void Awake() override;
  void LateUpdate() override;

 private:
  bool defRound_ = false, mPressed = false;
};

}  // namespace Assets::AOTAssembly::Game::Link
