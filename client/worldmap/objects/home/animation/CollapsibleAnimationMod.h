#pragma once
#include <memory>
#include <unordered_set>
#include <vector>

#include "engine/core/VlkModule.h"

namespace SlgGame::Collapsiable {

class CollapsibleAnimationPlayer;

// Moves the parts of a home that are animated. A player leaves in the pass after the one in which it has ended.
class CollapsibleAnimationMod : public VlkGame::VlkModule {
 public:
  static CollapsibleAnimationMod& Inst();

  void Register(std::shared_ptr<CollapsibleAnimationPlayer> player);
  bool HasAnimationPlaying() const { return !_playList.empty(); }
  void UpdateAnimation(float deltaTime);

  void Start() override { Enable(true); }
  void Update() override;
  void Dispose() override {
    _playList.clear();
    _playDic.clear();
  }
  bool NeedUpdate() const override { return true; }

 private:
  CollapsibleAnimationMod() {
    _playList.reserve(128);
    _playDic.reserve(128);
  }

  std::vector<std::shared_ptr<CollapsibleAnimationPlayer>> _playList;
  std::unordered_set<const CollapsibleAnimationPlayer*> _playDic;
};

}  // namespace SlgGame::Collapsiable
