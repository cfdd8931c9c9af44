#pragma once
#include "scene/moving/PathMover.h"

namespace Velkin::Entities {

// The mover that tells of its way, and can be steered by a stick. Times are real seconds since the start.
class VlkEntityMoveTo : public SpeedMover {
  DESCRIBE(VlkEntityMoveTo, SpeedMover)

 public:
  // Heads for that point, and stays moving there until it is steered elsewhere or the stick is let go.
  void StickMove(const Vec3& target);
  // At the end of the next step.
  void EndStickMove() { stickMoveEndFlag = isJoystickMoveing; }

  using SpeedMover::OwnerPosition;
  Vec3 OwnerPosition() const override { return isJoystickMoveing ? Entity()->Position() : SpeedMover::OwnerPosition(); }

  Action<const Vec3&, float, int> OnUserMoveStartEx;  // the next node, the time, its number
  Action<const Vec3&> OnUserMoveStop;
  // While steered: its target and the time, every so many seconds and after so much change of height; 0 is never.
  Action<const Vec3&, float> OnUserSynPosition;
  float StickMoveSynPositionFreq = 0, MaxYMistakeSyn = 0;
  float StickJoyCastDistance = 10;  // for whoever reads the stick

  void Update() override;

 private:
  bool IsSteered() const override { return isJoystickMoveing; }
  void MoveNextNode() override;
  void ClearData() override;
  void OnStopped() override;
  void Report(float seconds);

  bool stickMoveEndFlag = false, isJoystickMoveing = false;
  float dirMoveTime = 0, currentYValue = 0;
};

struct VlkEntityMoveToExtensions {
  static Vec3 GetWillMoveDir(const IEntity* entity) {
    auto* own = ComponentOf<VlkEntityMoveTo>(entity);
    return own ? own->WillMoveDir() : Vec3(0);
  }
};

}  // namespace Velkin::Entities
