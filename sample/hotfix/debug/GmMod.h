/*
 * Declares the single module behind the GM screen, whose private switches are reached from outside
 * through the member pointers that Tools lists.
 */
#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace host {
class GameObject;
}

namespace SlgGame {
class PreEditGMBatch;
}

namespace SlgGame::Hotfix {

// What the GM screen switches. It outlasts the screen, which three fingers open in debug mode.
class GmMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  struct Tool {
    const char* title;
    // Called on Inst, as in (GmMod::Inst().*tool.use)().
    void (GmMod::*use)();
  };
  static GmMod& Inst();
  static std::span<const Tool> Tools();

  static void Run(const PreEditGMBatch& batch);

  void Start() override;
  bool NeedUpdate() const override { return true; }
  void Update() override;
  void Dispose() override;

 private:
  void SwitchFps();
  void SwitchPower();
  void SwitchSounds();
  void SwitchMessageLog();
  void ReportHandlers();
  void SwitchRecord();
  void SwitchShapes();
  void SwitchSweep();
  void HideScreens();
  void ShowScreens();

  // Null means off for the three tools, and for hiddenRoot_ that the screens aren't hidden by this
  // module.
  Ref<host::GameObject> sounds_, shapes_, sweep_, hiddenRoot_;
  bool showsFps_ = false, records_ = false;
};

}  // namespace SlgGame::Hotfix
