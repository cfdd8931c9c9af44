#pragma once
#include "scene/entities/IEntity.h"

namespace Velkin::Entities {

// Takes its entity along a straight line in so many seconds of the game, whatever is in the way.
class VlkEntityMoveToDirect : public VlkEntityComponent {
  DESCRIBE(VlkEntityMoveToDirect, VlkEntityComponent)

 public:
  void MoveTo(const Vec3& target, float seconds, Action<> onReach = {}, bool keepsHeading = false);
  bool IsMoving() const { return isMoving; }

  void OnDestroy() override { EndMove(false); }
  void Update() override;
  void Pause() override { paused = true; }
  void Resume() override { paused = false; }

 private:
  void EndMove(bool isReach);

  float moveTime = 1, curTime = 0;
  Action<> onNearTarget;
  Vec3 curTarPos{0}, startPos{0};
  bool keepHeading = false, paused = false, isMoving = false;
};

}  // namespace Velkin::Entities
