/*
 * Implements checked indexing and normalizing for a shared vector, and a map position that turns
 * server integers into x and z at once but leaves y stale until UpdateHeight asks the scene.
 */
#include "util/math/CVector3.h"

#include <limits>
#include <stdexcept>

#include "facade/BigScene.h"

namespace Zoruv {
namespace {
constexpr float kInfinity = std::numeric_limits<float>::infinity();
}

const CVector3 CVector3::right(1, 0, 0), CVector3::left(-1, 0, 0), CVector3::up(0, 1, 0), CVector3::down(0, -1, 0),
    CVector3::back(0, 0, -1), CVector3::forward(0, 0, 1), CVector3::one(1, 1, 1), CVector3::zero(0, 0, 0),
    CVector3::negativeInfinity(-kInfinity, -kInfinity, -kInfinity), CVector3::positiveInfinity(kInfinity, kInfinity, kInfinity);

float& CVector3::operator[](int index) {
  if (index < 0 || index > 2) throw std::out_of_range("CVector3 index setter");
  return index == 0 ? x : index == 1 ? y : z;
}

float CVector3::operator[](int index) const {
  if (index < 0 || index > 2) throw std::out_of_range("CVector3 index getter");
  return index == 0 ? x : index == 1 ? y : z;
}

void CVector3::Normalize() {
  float length = magnitude();
  // A factor of 0 avoids dividing by a length of 0.
  Scale(length < kEpsilon ? 0 : 1 / length);
}

bool CPos::SetServerPos(int serverX, int serverZ) {
  // Comparing the integers keeps a repeated position from causing another height lookup.
  if (serverX == serverX_ && serverZ == serverZ_) return false;
  serverX_ = serverX;
  serverZ_ = serverZ;
  heightDirty_ = true;
  x = float(serverX) * 0.01f;
  z = float(serverZ) * 0.01f;
  return true;
}

void CPos::UpdateHeight() {
  // Clearing the flag along with the test limits this to one lookup per change of position.
  if (std::exchange(heightDirty_, false)) Velkin::BigSceneFx::Facade::Common::GetHeight(x, z, y);
}

}  // namespace Zoruv
