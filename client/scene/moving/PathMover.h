#pragma once
#include <optional>

#include "scene/animation/IAnimationInterface.h"

namespace Velkin::Entities {

// What the movers along a path share: its nodes, the start and the end of a move, and the turning.
class PathMover : public VlkEntityComponent {
  DESCRIBE(PathMover, VlkEntityComponent)

 public:
  // These take the place of a move that is running. `onReach` is called at the last node, and only there.
  void MoveTo(const Vec3& target, Action<> onReach = {}) { MoveTo(std::vector{target}, std::move(onReach)); }
  void MoveTo(std::vector<Vec3> list, Action<> onReach = {});  // an empty one changes nothing
  // Goes on along the path, as after it was blocked.
  void BeginMove();
  void StopMove() {
    ClearData();
    EndMove(false);
  }

  bool IsMoving() const { return isMoving; }
  const Vec3& MoveTargetPos() const { return curTarPos; }
  // From the node that it heads for; none on the way to the last of several.
  std::optional<std::vector<Vec3>> MoveTargetPath() const;
  const Action<>& OnReachAction() const { return onNearTarget; }

  bool IgnoreTurnRotation = false;

  void Start() override { animation = Entity()->GetComponent<Animation::IAnimationController>(); }
  void OnDestroy() override { EndMove(false); }
  void Pause() override { paused = true; }
  void Resume() override { paused = false; }

 protected:
  virtual void OnPathTaken() {}
  virtual float AnimationSpeed() const = 0;
  virtual void MoveNextNode() { curTarPos = runPath.at(nodeIndex++); }
  virtual void ClearData();
  virtual void OnStopped() {}
  void EndMove(bool isReach);

  bool NodesRemain() const { return nodeIndex < runPath.size(); }
  // Real seconds since the last call.
  float TakeTime();
  void Face(const Vec3& direction) const;
  void ShowSpeed(float speed) const;

  Vec3 curTarPos{0};
  size_t nodeIndex = 0;
  bool paused = false, isMoving = false;
  double lastMoveTime = 0;

 private:
  Animation::IAnimationController* animation = nullptr;
  Action<> onNearTarget;
  std::vector<Vec3> runPath;
};

// Walks its path at a speed, in real time, on the ground, until it is there or somebody's area is in the way.
class SpeedMover : public PathMover {
  DESCRIBE(SpeedMover, PathMover)

 public:
  float MoveSpeed() const { return moveSpeed; }  // units a second
  void MoveSpeed(float speed);
  // Where the mover has it; the entity stands on the ground there.
  virtual Vec3 OwnerPosition() const { return fakeServerPosition; }
  void OwnerPosition(const Vec3& position) { Place(fakeServerPosition = position); }
  // On the ground; zero on the target.
  Vec3 WillMoveDir() const;
  bool CheckCollision() const;

  bool IgnoreYMove = true, IsCheckEntityCollision = false, OpenAStarCheck = true;

 protected:
  enum class Step { Halted, AtNode, Moved };
  Step Walk(float seconds);

  // Steered by a stick: level, and the last node is no end.
  virtual bool IsSteered() const { return false; }
  virtual bool ChecksGround() const { return true; }
  void OnPathTaken() override { fakeServerPosition = Entity()->Position(); }
  float AnimationSpeed() const override { return moveSpeed; }

 private:
  void Place(Vec3 position) const;
  Vec3 ToTarget(bool level) const;

  float moveSpeed = 5;
  Vec3 fakeServerPosition{0};
};

}  // namespace Velkin::Entities
