#pragma once
// The movers of a card battle's units.
#include "scene/moving/PathMover.h"

namespace Velkin::Entities {

struct EntityPath {};

// Only rectangles block it: circles ask for the heading of a VlkEntityMoveTo.
class CardBattleEntityMoveTo : public SpeedMover {
  DESCRIBE(CardBattleEntityMoveTo, SpeedMover)

 public:
  bool IsCheckValidPositon = true;  // keeps it on the ground

  void MoveTo(const Vec3& target, Action<> onReach = {}, bool /*ignoreJoystick*/ = false) {
    SpeedMover::MoveTo(target, std::move(onReach));
  }
  void MoveTo(std::vector<Vec3> list, Action<> onReach = {}, bool /*ignoreJoystick*/ = false) {
    SpeedMover::MoveTo(std::move(list), std::move(onReach));
  }

  static bool EqualsPos(const Vec3& a, const Vec3& b, float dist) { return glm::dot(a - b, a - b) < dist * dist; }
  static bool EqualsPosNoy(const Vec3& a, const Vec3& b, float dist) { return NoYSqritDistance(a, b) < dist * dist; }
  // Squared, on the ground.
  static float NoYSqritDistance(const Vec3& a, const Vec3& b) { return glm::dot(host::Flat(a - b), a - b); }

  void Update() override { Walk(TakeTime()); }

 private:
  bool ChecksGround() const override { return IsCheckValidPositon; }
};

// Takes the same time of the game from each node to the next, however far that is.
class CardBattleEntityMoveToByTime : public PathMover {
  DESCRIBE(CardBattleEntityMoveToByTime, PathMover)

 public:
  float ReachTime() const { return _ReachTime; }
  void ReachTime(float seconds);  // above 0, or it is ignored
  Vec3 OwnerPosition() const { return Entity()->Position(); }
  void OwnerPosition(const Vec3& position) { Entity()->Position(position); }

  void Update() override;
  void Resume() override {
    PathMover::Resume();
    TakeTime();
  }

 private:
  float AnimationSpeed() const override { return 1; }
  void MoveNextNode() override;

  float _ReachTime = 1, curMoveTime = 0;
  Vec3 curStarPos{0};
};

}  // namespace Velkin::Entities
