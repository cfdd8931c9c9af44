/*
 * Static helpers for routes, boxes, line crossings, mask textures and text. Routes are measured
 * without height. A crossing with a rectangle is first ruled out by cheap side tests, then sought
 * edge by edge through CrossPoint, and the hit nearest to the start wins. The parsers split their
 * text and hand the parts to ToFloat, which throws on a bad number. CalMaskTex keeps its pixel
 * buffer from one call to the next.
 */
#include "util/math/MathUtil.h"

#include <set>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/base/Random.h"
#include "host/base/Text.h"
#include "host/base/Vectors.h"
#include "host/device/Screen.h"
#include "host/draw/Texture.h"
#include "host/objects/Transform.h"
#include "util/SysUtil.h"

using namespace host;

namespace Utils {
namespace {

float ToFloat(std::string_view text) {
  if (auto value = ParseNumber<float>(text)) return *value;
  throw std::invalid_argument("No number: " + std::string(text));
}

}  // namespace

float MathUtil::Distance(std::span<const Vec3> route) {
  float sum = 0;
  for (size_t i = 1; i < route.size(); ++i) sum += DistanceTo(route[i - 1], route[i], true);
  return sum;
}

int MathUtil::IndexByDistance(std::span<const Vec3> route, const Vec3& start, float distance, Vec3& pos) {
  if (route.empty()) throw std::out_of_range("MathUtil.IndexByDistance: no route");
  Vec3 previous = start;
  for (size_t i = 0; i < route.size(); ++i) {
    distance -= DistanceTo(previous, route[i], true);
    if (distance <= 0) {
      // `distance` is 0 or negative here, so this steps back from the way point by the overshoot.
      // From x = 0 to a way point at 10 with a distance of 4, -6 is left and the result is 4. The
      // height is that of the way point.
      pos = route[i] - host::Normalized(host::Vec3{previous.x - route[i].x, 0, previous.z - route[i].z}) * distance;
      return int(i);
    }
    previous = route[i];
  }
  pos = route.back();
  return int(route.size()) - 1;
}

bool MathUtil::GetRotation(const Vec3& a, const Vec3& to, Quat& rotation) {
  Vec3 direction = host::Normalized(host::Vec3{a.x - to.x, 0, a.z - to.z});
  if (direction == Vec3(0)) return false;
  rotation = LookRotation(direction);
  return true;
}

Vec3 MathUtil::MousePosToGUIPos(const Vec3& pos) { return {ScreenPosToGUI(Vec2(pos)), pos.z}; }
// Flipping y undoes itself, which is why GUIPosToScreen can use it too: at a height of 1080, 80
// becomes 1000 and then 80 again.
Vec2 MathUtil::ScreenPosToGUI(const Vec2& pos) { return {pos.x, float(Screen::Height()) - pos.y}; }

Bounds MathUtil::DimensionToBound(const Vec3& dimension, BoundOriginType origin) {
  Vec3 half = dimension * 0.5f;
  switch (origin) {
    case BoundOriginType::BOT_BOTTOM_CENTER: return {{0, half.y, 0}, half};
    // The centre lies half the size from the origin, so the box begins there: (2, 4, 6) has its
    // centre at (1, 2, 3).
    case BoundOriginType::BOT_LEFT_BOTTOM: return {half, half};
    default: return {Vec3(0), half};
  }
}

bool MathUtil::RaycastBound(const Ray& ray, const Bounds& bounds) {
  float distance;
  return RaycastBound(ray, bounds, distance);
}

bool MathUtil::RaycastBound(const Ray& ray, const Bounds& bounds, float& distance) {
  float enter = 0, leave = std::numeric_limits<float>::max();
  bool hits = ClipToBox(ray, bounds.Min(), bounds.Max(), enter, leave);
  // A miss also gives 0, so the return value is needed to tell it from a start inside the box.
  distance = hits ? enter : 0;
  return hits;
}

bool MathUtil::BoundIntersect(const Bounds& a, const Bounds& b) {
  return glm::all(glm::lessThanEqual(a.Min(), b.Max())) && glm::all(glm::lessThanEqual(b.Min(), a.Max()));
}

bool MathUtil::BoundIntersect(const Bounds& a, const Bounds& b, Bounds& shared) {
  Vec3 min = glm::max(a.Min(), b.Min()), max = glm::min(a.Max(), b.Max());
  if (!glm::all(glm::greaterThan(max, min))) return false;
  shared = Bounds::Between(min, max);
  return true;
}

Bounds MathUtil::TransformBounds(const Transform* transform, const Bounds& local) {
  return transform ? local.Transformed(transform->World()) : local;
}

// The matrix must have an inverse, so no axis may be scaled to 0. There and back through a turned
// transform can give a larger box, as each way boxes the turned one anew.
Bounds MathUtil::InverseTransformBounds(const Transform* transform, const Bounds& world) {
  return transform ? world.Transformed(glm::inverse(transform->World())) : world;
}

bool MathUtil::IsBoundsInvalide(const Bounds& bounds) {
  Vec3 size = bounds.Size();
  // Against 0 the relative tolerance of FloatEqual has no effect: a box 0.001 thick is not flat,
  // one of thickness 0 is.
  return FloatEqual(size.x, 0) || FloatEqual(size.y, 0) || FloatEqual(size.z, 0);
}

bool MathUtil::GetNearestCrossPoint(const Vec2& src, const Vec2& dst, const Vec2& min, const Vec2& max, Vec2& cross) {
  cross = Vec2(0);
  for (int axis = 0; axis < 2; ++axis) {
    if (src[axis] < min[axis] && dst[axis] < min[axis]) return false;
    if (src[axis] > max[axis] && dst[axis] > max[axis]) return false;
  }
  auto inside = [&](const Vec2& p) { return glm::all(glm::lessThan(min, p)) && glm::all(glm::lessThan(p, max)); };
  // An end on the border is not inside, so such a line still goes on to the edge tests.
  if (inside(src) && inside(dst)) return false;
  return GetNearestCrossPoint(src, dst, min, {max.x, min.y}, max, {min.x, max.y}, cross);
}

bool MathUtil::GetNearestCrossPoint(const Vec2& p0, const Vec2& p1, const Vec2& r0, const Vec2& r1, const Vec2& r2, const Vec2& r3,
                                    Vec2& cross) {
  cross = Vec2(0);
  // The first corner comes again at the end, so that the fourth edge closes the shape. The corners
  // must therefore be given in order around it.
  const Vec2 corners[] = {r0, r1, r2, r3, r0};
  // Negative stands for no hit yet, as a squared distance cannot be.
  float nearest = -1;
  for (int i = 0; i < 4; ++i) {
    Vec2 hit;
    if (!CrossPoint(p0, p1, corners[i], corners[i + 1], hit)) continue;
    float distance = Sqr(hit - p0);
    if (nearest < 0 || distance < nearest) {
      nearest = distance;
      cross = hit;
    }
  }
  return nearest >= 0;
}

bool MathUtil::CrossPoint(const Vec2& p0, const Vec2& p1, const Vec2& q0, const Vec2& q1, Vec2& cross) {
  cross = Vec2(0);
  auto zero = [](float v) { return FloatEqual(v, 0); };
  Vec2 d = p1 - p0, e = q1 - q0;
  // Rules out lines without length and pairs that are both upright or both level. Below, this
  // ensures that e.x and e.y are not both 0 when one of them divides.
  if (zero(Sqr(d)) || zero(Sqr(e)) || (zero(d.x) && zero(e.x)) || (zero(d.y) && zero(e.y))) return false;
  if (!zero(d.x) && !zero(e.x) && FloatEqual(d.y / d.x, e.y / e.x)) return false;
  if (!zero(d.y) && !zero(e.y) && FloatEqual(d.x / d.y, e.x / e.y)) return false;
  float denominator = d.x * e.y - d.y * e.x;
  if (zero(denominator)) return false;
  // Solves p0 + d * t = q0 + e * u for t. For (0,0) to (4,0) and (1,-1) to (1,3), the denominator
  // is 16 and t is 4 / 16, so they cross at (1,0).
  float t = ((q0.x - p0.x) * e.y - (q0.y - p0.y) * e.x) / denominator;
  Vec2 hit = p0 + d * t;
  float u = !zero(e.x) ? (hit.x - q0.x) / e.x : (hit.y - q0.y) / e.y;
  // A little slack at both ends keeps a crossing right at a corner from being lost to rounding.
  auto within = [](float part) { return part > -0.0001f && part < 1.0001f; };
  if (!within(t) || !within(u)) return false;
  cross = hit;
  return true;
}

float MathUtil::GetClosestDistance(const Vec2& a, const Rect& rect, bool sqr) {
  // Clamps the point into the rectangle. One that is inside stays where it is and gets a distance
  // of 0.
  Vec2 nearest = glm::max(Vec2(rect.x, rect.y), glm::min(a, Vec2(rect.xMax(), rect.yMax())));
  float distance = Sqr(a - nearest);
  return sqr ? distance : std::sqrt(distance);
}

bool MathUtil::RaySphereIntersect(const Vec3& origin, const Vec3& direction, const Vec3& center, float radius, float maxDistSqr) {
  Vec3 way = center - origin;
  float distance = Sqr(way);
  // This limit applies to the centre of the sphere, not to its surface.
  if (distance > maxDistSqr) return false;
  float along = glm::dot(way, host::Normalized(direction));
  // By Pythagoras, the left side is the squared distance from the centre to the ray: a centre at
  // (3, 4, 0) seen along x gives 25 - 9 = 16, so a radius of 4 just hits. A centre behind the
  // origin is a miss.
  return along >= 0 && distance - along * along <= radius * radius;
}

void MathUtil::CalMaskTex(Texture* tex, const Color& colMask, const Color& colNoMask, float angle) {
  // Shared between calls, which therefore must not run at the same time.
  static std::vector<Color32> pixels(MASK_PIXEL_ARR_LEN_DEFAULT);
  int width = tex->Width(), height = tex->Height();
  Color32 mask = ToColor32(colMask), none = ToColor32(colNoMask);
  angle = std::clamp(angle, 0.0f, 360.0f);
  // Quarters of the clock, and where each begins.
  static constexpr Vec2 starts[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
  // 360 / 90 would be 4, past the last quarter.
  int full = std::min(int(angle / 90), 3);
  // How far the slice reaches into its last quarter, as a cosine. At 120 degrees, quarter 1 is
  // covered up to 30 degrees from its start at 3 o'clock.
  float edge = std::cos(glm::radians(angle - 90 * float(full)));
  int middleX = width / 2, middleY = height - 1 - height / 2;  // rows count from below
  pixels.resize(size_t(width) * size_t(height));
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const bool above = y > middleY, right = x >= middleX;
      const int quarter = right ? (above ? 0 : 1) : (above ? 3 : 2);
      Vec2 way(x - middleX, y - middleY);
      float length = glm::length(way);
      // At 360, `full` is 3, so the last quarter needs the second test.
      bool covered = quarter < full || angle == 360;
      // The middle pixel has no direction; testing its length first avoids a division by 0.
      if (quarter == full && angle > 0 && angle < 360) covered = length > 0 && glm::dot(way / length, starts[full]) > edge;
      pixels[size_t(y * width + x)] = covered ? mask : none;
    }
  }
  tex->SetPixels(pixels);
}

int MathUtil::RandomVlue(int min, int max, std::span<const int> values) {
  std::set<int> taken;
  for (int value : values)
    if (value >= min && value < max) taken.insert(value);
  // In 64 bits, as max - min can exceed an int.
  int64_t left = int64_t(max) - min - int64_t(taken.size());
  if (left <= 0) throw std::invalid_argument("MathUtil.RandomVlue: no value left");
  int value = Random::Range(min, int(min + left));
  // Steps over the taken values, which must come in ascending order because each one is compared
  // with the value already moved. For 0 to 4 without 1 and 3, the draws 0, 1 and 2 become 0, 2 and
  // 4.
  for (int one : taken) value += one <= value;
  return value;
}

Vec3 MathUtil::ToVector3(std::string_view text, std::string_view separator) {
  auto parts = Split(text, separator);
  return parts.size() < 3 ? Vec3(0) : Vec3(ToFloat(parts[0]), ToFloat(parts[1]), ToFloat(parts[2]));
}

std::string MathUtil::Vector3ToString(const Vec3& v) { return Format("{0},{1},{2}", v.x, v.y, v.z); }

Quat MathUtil::ToQuaternion(std::string_view text) {
  auto parts = Split(text, ",");
  SysUtil::Assert(parts.size() == 4, "bad format str \"" + std::string(text) + "\" to quaternion");
  // The text has w last, the constructor takes it first.
  return Quat(ToFloat(parts.at(3)), ToFloat(parts[0]), ToFloat(parts[1]), ToFloat(parts[2]));
}

std::string MathUtil::QuatToString(const Quat& q) { return Format("{0},{1},{2},{3}", q.x, q.y, q.z, q.w); }

Color MathUtil::StringToColor(std::string_view text) {
  if (text.size() < 2) throw std::out_of_range("No color: " + std::string(text));
  // Drops the first and the last character without looking at what they are.
  auto parts = Split(text.substr(1, text.size() - 2), ",");
  return {ToFloat(parts.at(0)), ToFloat(parts.at(1)), ToFloat(parts.at(2)), ToFloat(parts.at(3))};
}

std::string MathUtil::ColorToString(const Color& c) { return Format("({0},{1},{2},{3})", c.r, c.g, c.b, c.a); }

int MathUtil::HexChar2Int(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return 0;
}

std::string MathUtil::LimitStringByByte(std::string_view text, int maxBytes) {
  if (text == " ") return "";
  size_t at = 0;
  for (int count = 0; at < text.size();) {
    char32_t c = NextCharacter(text, at);
    count += (c >= 0x4E00 && c <= 0x9FA5) || c >= 0x10000 ? 2 : 1;
    // `at` is already past the character that reaches the limit, so that one is kept whole, and
    // even a limit of 0 leaves one character.
    if (count >= maxBytes) break;
  }
  return std::string(text.substr(0, at));
}

std::string MathUtil::LimitNumberString(std::string_view text, int min, int max) {
  if (text.empty() || text == " ") return "";
  std::string digits(text.substr(0, text.find_first_not_of("0123456789")));
  auto number = ParseNumber<int32_t>(digits);
  // Reached when the text does not begin with a digit, as with "-5", or when the number is too big
  // for 32 bits.
  if (!number) throw std::invalid_argument("No number: " + std::string(text));
  if (*number < min) {
    number = min;
    digits = ToText(min);
  }
  // A number in range comes back as it was typed, leading zeros included: "007x" gives "007".
  // Should min exceed max, max wins.
  return *number > max ? ToText(max) : digits;
}

}  // namespace Utils
