#pragma once

namespace SlgGame {

// A store of what the map knows of the player. ZarnDataMain calls these, all but OnEnterBigSceneFirst.
class ZarnDataBaseMain {
 public:
  virtual ~ZarnDataBaseMain() = default;

  virtual void Init() {}
  virtual void Dispose() {}
  virtual void Clear(int clearMode) {}
  virtual void OnEnterBigSceneFirst() {}
  virtual void OnEnterBigScene() {}
  virtual void OnExitBigScene() {}
};

}  // namespace SlgGame
