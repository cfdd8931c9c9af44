/*
 * Declares a component that rides along a path in one selectable update pass.
 */
#pragma once
#include "host/animation/SmoothPath.h"
#include "host/physics/Collider.h"

namespace VlkGame {

// Travels along a path, on the ground wherever that lies below or above it.
class GameMapDollyCart : public host::Component {
  DESCRIBE(GameMapDollyCart, host::Component)

 public:
  enum class UpdateMethod { Update, FixedUpdate, LateUpdate };

  Ref<host::SmoothPath> m_Path;
  Ref<host::Collider> meshCollider;  // the ground
  UpdateMethod m_UpdateMethod = UpdateMethod::Update;
  // m_Position is read in these units, so m_Speed counts the same units per unit of clock time.
  host::SmoothPath::PositionUnits m_PositionUnits = host::SmoothPath::PositionUnits::Distance;
  float m_Speed = 0, m_Position = 0;

  void SetCartPosition(float distanceAlongPath);
  void Fields(host::FieldList& f) override;

 protected:
  // Advance returns early in the two passes that differ from m_UpdateMethod, so a change of that
  // field takes effect without touching this mask.
  unsigned Passes() const override { return host::kUpdate | host::kFixedUpdate | host::kLateUpdate; }
  void Update() override { Advance(UpdateMethod::Update); }
  void FixedUpdate() override { Advance(UpdateMethod::FixedUpdate); }
  void LateUpdate() override { Advance(UpdateMethod::LateUpdate); }

 private:
  void Advance(UpdateMethod pass);
};

}  // namespace VlkGame
