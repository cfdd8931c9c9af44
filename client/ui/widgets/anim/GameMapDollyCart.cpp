/*
 * Moves its object along a path by speed times clock time, in whichever update pass is selected.
 * Each step goes through SetCartPosition, which standardizes the distance, reads place and
 * rotation from the path and takes the height from the collider where there is one.
 */
#include "ui/widgets/anim/GameMapDollyCart.h"

#include "host/base/Clock.h"
#include "host/objects/Transform.h"

namespace VlkGame {

REGISTER(GameMapDollyCart);

void GameMapDollyCart::Advance(UpdateMethod pass) {
  if (pass != m_UpdateMethod) return;
  SetCartPosition(m_Position +
                  m_Speed * (pass == UpdateMethod::FixedUpdate ? host::Clock::FixedDeltaTime() : host::Clock::DeltaTime()));
}

void GameMapDollyCart::SetCartPosition(float distanceAlongPath) {
  constexpr float kAboveAll = 400, kReach = 1000;
  if (!m_Path) return;
  m_Position = m_Path->Standardize(distanceAlongPath, m_PositionUnits);
  host::Vec3 place = m_Path->PositionAt(m_Position, m_PositionUnits);
  host::RaycastHit hit;
  // The ray runs from y = 400 down to -600. On a miss the height of the path stays.
  if (meshCollider && meshCollider->Raycast({{place.x, kAboveAll, place.z}, {0, -1, 0}}, hit, kReach)) place.y = hit.point.y;
  transform()->Position(place);
  transform()->Rotation(m_Path->OrientationAt(m_Position, m_PositionUnits));
}

void GameMapDollyCart::Fields(host::FieldList& f) {
  f("path", m_Path);
  f("meshCollider", meshCollider);
  f("updateMethod", m_UpdateMethod);
  f("positionUnits", m_PositionUnits);
  f("speed", m_Speed);
  f("position", m_Position);
}

}  // namespace VlkGame
