/*
 * Holds what the debug display shows of a march and raises DebugChanged when its state, radius or
 * position differs from the one held. Positions come either as the server's hundredths, converted
 * on arrival, or as a finished point of the scene.
 */
#pragma once
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// A fighting march as the server sees it, for the debug display.
class MapObjDebugComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t State() const { return state_; }
  void State(int64_t state) { Store(state_, state, Bit::DebugChanged); }
  float Radius() const { return radius_; }
  void Radius(float radius) { Store(radius_, radius, Bit::DebugChanged); }
  int32_t Direction() const { return direction_; }
  void Direction(int32_t degrees) {
    if (Store(direction_, degrees)) rotation_ = AboutUp(float(degrees));
  }
  const host::Quat& Rotation() const { return rotation_; }
  float OutOfBattleDis() const { return outOfBattleDis_; }
  void OutOfBattleDis(float distance) { outOfBattleDis_ = distance; }

  const host::Vec3& Position() const { return position_; }
  void SetPos(ServerPos pos) {
    if (Store(lastPos_, pos, Bit::DebugChanged)) position_ = WorldPosition(pos);
  }
  void SetPos(const host::Vec3& position) {
    // The distance is compared squared, so 1e-10 stands for a move of 0.00001; anything smaller is
    // dropped.
    if (glm::dot(position - position_, position - position_) >= 1e-10f) Store(position_, position, Bit::DebugChanged);
  }

  void Clear() override {
    state_ = 0;
    radius_ = outOfBattleDis_ = 0;
    direction_ = 0;
    // Not {0, 0}, so that a first SetPos to that very place after Clear still counts as new and is
    // converted.
    lastPos_ = {-1, -1};
    _dirty = 0;
  }

 private:
  int64_t state_ = 0;
  float radius_ = 0, outOfBattleDis_ = 0;
  int32_t direction_ = 0;
  host::Quat rotation_{1, 0, 0, 0};
  ServerPos lastPos_;
  host::Vec3 position_{0};
};

}  // namespace SlgGame
