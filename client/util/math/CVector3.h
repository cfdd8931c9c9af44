#pragma once
// Vectors and rectangles that several holders share, as the world map uses them.
#include "host/base/Math.h"

namespace Zoruv {

class CVector3 {
 public:
  static constexpr float kEpsilon = 0.00001f, kEpsilonNormalSqrt = 1e-15f;
  static const CVector3 right, left, up, down, back, forward, one, zero, negativeInfinity, positiveInfinity;

  CVector3() = default;
  CVector3(float inX, float inY, float inZ) : x(inX), y(inY), z(inZ) {}
  explicit CVector3(const host::Vec3& v) : CVector3(v.x, v.y, v.z) {}
  void Set(float inX, float inY, float inZ) {
    x = inX;
    y = inY;
    z = inZ;
  }
  explicit operator host::Vec3() const { return {x, y, z}; }

  // 0 to 2; others throw.
  float& operator[](int index);
  float operator[](int index) const;

  void Normalize();  // zero for next to nothing
  float magnitude() const { return glm::length(host::Vec3(x, y, z)); }
  float sqrMagnitude() const { return Dot(*this, *this); }
  void Scale(float scale) { Set(x * scale, y * scale, z * scale); }
  void Scale(const host::Vec3& scale) { Set(x * scale.x, y * scale.y, z * scale.z); }
  bool operator==(const CVector3& other) const { return x == other.x && y == other.y && z == other.z; }
  bool operator==(const host::Vec3& other) const { return x == other.x && y == other.y && z == other.z; }
  bool Equals(const CVector3& other) const { return *this == other; }
  bool Equals(const host::Vec3& other) const { return *this == other; }
  // Of this very object, so it stays while the values change.
  int GetHashCode() const { return int(reinterpret_cast<uintptr_t>(this) / alignof(CVector3)); }
  static float Dot(const CVector3& a, const CVector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  static float Distance(const CVector3& a, const CVector3& b) { return CVector3(a.x - b.x, a.y - b.y, a.z - b.z).magnitude(); }

  float x = 0, y = 0, z = 0;
};

struct CRect {
  CRect() = default;
  CRect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
  void Set(float inX, float inY, float inWidth, float inHeight) { *this = {inX, inY, inWidth, inHeight}; }
  host::Vec2 center() const { return {x + width / 2, y + height / 2}; }
  float xMin() const { return x; }
  float xMax() const { return x + width; }
  float yMin() const { return y; }
  float yMax() const { return y + height; }
  // Borders included.
  bool Contains(const CRect& other) const {
    return other.x >= x && other.xMax() <= xMax() && other.y >= y && other.yMax() <= yMax();
  }

  float x = 0, y = 0, width = 0, height = 0;
};

// A place on the world map as the server says it: whole hundredths of a world unit. Its height is that of the ground,
// looked up when it is first needed.
class CPos : public CVector3 {
 public:
  // False where it is there already. The server's y is z in the world.
  bool SetServerPos(int x, int y);
  void GetServerPos(int& x, int& y) const {
    x = serverX_;
    y = serverZ_;
  }
  void UpdateHeight();
  explicit operator host::Vec3() {
    UpdateHeight();
    return {x, y, z};
  }

 private:
  int serverX_ = -1, serverZ_ = -1;
  bool heightDirty_ = false;
};

}  // namespace Zoruv
