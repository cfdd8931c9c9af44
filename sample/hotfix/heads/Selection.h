#pragma once
#include "worldmap/objects/heads/GameSceneUIBase.h"
#include "worldmap/objects/model/SubUnitInfo.h"

namespace SlgGame {
class IMarchLineHandle;
}

namespace SlgGame::Hotfix {

// What goes with a selected object while it is in view: a line from the player's castle, a pointer to where it lies below the
// screen, a beacon that never leaves the screen, and over the first of its soldiers his bar and name.
class Selection {
 public:
  explicit Selection(ObjectDataBase& object);
  ~Selection() { Hide(); }
  void Follow();  // each frame

 private:
  using Widget = std::shared_ptr<GameSceneUIBase>;

  void Show();
  void Hide();

  ObjectDataBase& object_;
  bool shows_ = false, isNear_;
  std::shared_ptr<IMarchLineHandle> line_;
  SubUnitInfo leader_;
  Widget pointer_, beacon_, bar_, name_;
};

}  // namespace SlgGame::Hotfix
