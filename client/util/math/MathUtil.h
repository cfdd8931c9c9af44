#pragma once
#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <string>
#include <string_view>

#include "host/base/Math.h"

namespace host {
class Texture;
class Transform;
}  // namespace host

namespace Utils {

// World units, y up. "Horizontal" leaves the height out.
class MathUtil {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;
  using Bounds = host::Bounds;

  static constexpr float FloatEpsilon = 0.0001f;
  static bool Approximately(const Vec3& a, const Vec3& b, float epsilon = FloatEpsilon) { return Sqr(a - b) < epsilon * epsilon; }
  static bool Approximately(const Vec2& a, const Vec2& b, float epsilon = FloatEpsilon) { return Sqr(a - b) < epsilon * epsilon; }
  static bool Approximately(float a, float b, float epsilon = FloatEpsilon) { return std::abs(a - b) < epsilon; }
  // Close for their size.
  static bool FloatEqual(float a, float b) {
    return std::abs(b - a) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
  }

  static float DistanceTo(const Vec3& a, const Vec3& to, bool ignoreHeight = false) {
    return std::sqrt(SqrDistanceTo(a, to, ignoreHeight));
  }
  static float SqrDistanceTo(const Vec3& a, const Vec3& to, bool ignoreHeight = false) {
    return Sqr({a.x - to.x, ignoreHeight ? 0 : a.y - to.y, a.z - to.z});
  }
  // Horizontal, from point to point.
  static float Distance(std::span<const Vec3> route);
  // The point so far along the route, and the index of the way point it leads to; at the end of a short one the last.
  static int IndexByDistance(std::span<const Vec3> route, const Vec3& start, float distance, Vec3& pos);
  static bool Contains(std::span<const int> numbers, int value) {
    return std::find(numbers.begin(), numbers.end(), value) != numbers.end();
  }
  // Faces from `to` toward `a`, level. Leaves `rotation` alone where they stand on one spot.
  static bool GetRotation(const Vec3& a, const Vec3& to, host::Quat& rotation);

  static float DegreeToRadian(float degree) { return degree * 0.017453292f; }
  static float RadianToDegree(float radian) { return radian * 57.29578f; }
  // Degrees that turn a model, or its collider, to the left or right.
  static float GetFBXFaceDir(bool faceLeft) { return faceLeft ? 0 : 180; }
  static float GetColFaceDir(bool faceLeft) { return faceLeft ? 180 : 0; }

  // Windows count from the upper left corner of the screen, in places.
  static Vec3 MousePosToGUIPos(const Vec3& pos);
  static Vec2 ScreenPosToGUI(const Vec2& pos);
  static Vec2 GUIPosToScreen(const Vec2& pos) { return ScreenPosToGUI(pos); }

  enum class BoundOriginType { BOT_CENTER, BOT_BOTTOM_CENTER, BOT_LEFT_BOTTOM };
  static Bounds DimensionToBound(const Vec3& dimension, BoundOriginType origin);
  static bool RaycastBound(const host::Ray& ray, const Bounds& bounds);
  static bool RaycastBound(const host::Ray& ray, const Bounds& bounds, float& distance);  // 0 from inside
  // Touching counts.
  static bool BoundIntersect(const Bounds& a, const Bounds& b);
  // The part that both share; it must have a volume, else `shared` stays as it is.
  static bool BoundIntersect(const Bounds& a, const Bounds& b, Bounds& shared);
  static bool BoundContainsPoint(const Bounds& bounds, const Vec3& point) { return bounds.Contains(point); }
  static bool Bound0ContainsBound1(const Bounds& bound0, const Bounds& bound1) {
    return bound0.Contains(bound1.Min()) && bound0.Contains(bound1.Max());
  }
  // The box around the turned box; without a transform the same.
  static Bounds TransformBounds(const host::Transform* transform, const Bounds& local);
  static Bounds InverseTransformBounds(const host::Transform* transform, const Bounds& world);
  static Bounds TransformBounds(const host::Mat4& matrix, const Bounds& bounds) { return bounds.Transformed(matrix); }
  static bool IsBoundsInvalide(const Bounds& bounds);  // flat, in any direction

  // Where a line first crosses the border of a rectangle, or of any shape with four corners.
  static bool GetNearestCrossPoint(const Vec2& src, const Vec2& dst, const Vec2& min, const Vec2& max, Vec2& cross);
  static bool GetNearestCrossPoint(const Vec2& p0, const Vec2& p1, const Vec2& r0, const Vec2& r1, const Vec2& r2, const Vec2& r3,
                                   Vec2& cross);
  // Of two lines from point to point; not where they run side by side.
  static bool CrossPoint(const Vec2& p0, const Vec2& p1, const Vec2& q0, const Vec2& q1, Vec2& cross);
  static float GetClosestDistance(const Vec2& a, const host::Rect& rect, bool sqr = true);
  static bool RaySphereIntersect(const Vec3& origin, const Vec3& direction, const Vec3& center, float radius,
                                 float maxDistSqr = std::numeric_limits<float>::max());

  // At least `min`, below `max`, and none of `values`; throws when these leave nothing.
  static int RandomVlue(int min, int max, std::span<const int> values);

  // "1,2.5,3". What is no number throws.
  static Vec3 ToVector3(std::string_view text, std::string_view separator = ",");  // zero for fewer than 3 parts
  static std::string Vector3ToString(const Vec3& v);
  static host::Quat ToQuaternion(std::string_view text);  // x, y, z, w
  static std::string QuatToString(const host::Quat& q);
  static host::Color StringToColor(std::string_view text);  // "(1,0,0,1)"
  static std::string ColorToString(const host::Color& color);
  static int HexChar2Int(char c);

  // Paints a pie slice that grows clockwise from 12 o'clock, in degrees.
  static void CalMaskTex(host::Texture* tex, const host::Color& colMask, const host::Color& colNoMask, float angle);
  static constexpr int MASK_PIXEL_ARR_LEN_DEFAULT = 1024;  // pixels that its buffer begins with

  static int64_t DateToMillisecond(int days) { return days * int64_t(86'400'000); }
  static int MillisecondToHour(int64_t ms) { return int(ms / 3'600'000); }

  // As much of a text as fits; Chinese characters count 2. The last one may cross the limit.
  static std::string LimitStringByByte(std::string_view text, int maxBytes);
  // The digits that a text begins with, or the nearest number allowed.
  static std::string LimitNumberString(std::string_view text, int min, int max);

 private:
  static float Sqr(const Vec3& v) { return glm::dot(v, v); }
  static float Sqr(const Vec2& v) { return glm::dot(v, v); }
};

}  // namespace Utils
