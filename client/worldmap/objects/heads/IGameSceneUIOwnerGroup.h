#pragma once

namespace SlgGame {

class GameSceneUIBase;

// Holds head widgets; one that is freed takes itself out.
class IGameSceneUIOwnerGroup {
 public:
  virtual ~IGameSceneUIOwnerGroup() = default;
  virtual void Remove(GameSceneUIBase* ui) = 0;
};

}  // namespace SlgGame
