#pragma once
// Gives the head widgets their roots while the player is in a world, and shows those that the map leaves to this half.
#include "engine/core/VlkModule.h"

namespace SlgGame::Hotfix {

class HeadsMod : public VlkGame::VlkModule {
 public:
  static constexpr char ScreenName[] = "UI-Heads.prefab";
  static HeadsMod& Inst();

  void Start() override;
  void Update() override;
  void Dispose() override;
  void OnStateChange() override;
  bool NeedUpdate() const override { return true; }

 private:
  bool open_ = false;
};

}  // namespace SlgGame::Hotfix
