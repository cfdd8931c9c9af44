#include "host/particles/StripRenderer.h"

#include "host/draw/DrawList.h"
#include "host/objects/Transform.h"

namespace host {

std::vector<Vec3>& StripRenderer::EmptyScratch() {
  static std::vector<Vec3> scratch;
  scratch.clear();
  return scratch;
}

Bounds StripRenderer::BoundsAround(std::span<const Vec3> points) const {
  if (points.empty()) return {transform()->Position()};
  Vec3 low = points[0], high = low, reach(std::max(startWidth_, endWidth_));
  for (const Vec3& point : points) {
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  return host::Bounds::Between(low - reach, high + reach);
}

void StripRenderer::Collect(DrawList& list) {
  std::span<const Vec3> points = WorldPoints();
  if (points.size() < 2 || !list.Begin(*this, BoundsAround(points))) return;
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1], points[i]);
  if (!(length > 0)) return;

  // Across the piece that begins at a point; `otherwise` where it has no length to be seen.
  Vec3 forward(list.Viewer().cameraToWorld[2]);
  auto across = [&](size_t i, const Vec3& otherwise) {
    Vec3 side = i + 1 < points.size() ? glm::cross(forward, points[i + 1] - points[i]) : Vec3(0);
    float square = glm::dot(side, side);
    return square > 1e-12f ? side / std::sqrt(square) : otherwise;
  };
  Vec3 before(0);
  for (size_t i = 0; i < points.size() && before == Vec3(0); ++i) before = across(i, before);

  SpriteVertex* quad = list.AddSprites(nullptr, MaterialToDraw(), points.size() - 1);
  float gone = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    if (i) gone += glm::distance(points[i - 1], points[i]);
    // Pieces meet in a mitre, which at a sharp bend grows to twice the width at most. Where the way turns back there is none.
    const float half = glm::mix(startWidth_, endWidth_, gone / length) / 2;
    Vec3 after = across(i, before), mitre = (before + after) * 0.5f;
    const float square = glm::dot(mitre, mitre);
    const bool turnsBack = square < 0.0625f;
    mitre *= half / std::max(square, 0.25f);
    const Vec3 ending = turnsBack ? before * half : mitre, beginning = turnsBack ? after * half : mitre;
    before = after;
    Vec4 tint = glm::mix(startColor_.Vector(), endColor_.Vector(), gone / length);
    Color32 color = ToColor32({tint.r, tint.g, tint.b, tint.a});
    // The texture runs on straight into the mitre, or the whole piece would be skewed.
    auto corner = [&](size_t piece, const Vec3& side, float sign) {
      Vec3 way = points[piece + 1] - points[piece];
      float u = gone + sign * glm::dot(side, way) / std::max(glm::length(way), 1e-6f);
      return SpriteVertex{points[i] + side * sign, color, {mapping_ == Mapping::Tile ? u : u / length, sign > 0}};
    };
    if (i) {
      quad[2] = corner(i - 1, ending, 1);
      quad[3] = corner(i - 1, ending, -1);
      quad += 4;
    }
    if (i + 1 < points.size()) {
      quad[0] = corner(i, beginning, -1);
      quad[1] = corner(i, beginning, 1);
    }
  }
}

void StripRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("startWidth", startWidth_);
  f("endWidth", endWidth_);
  f("startColor", startColor_);
  f("endColor", endColor_);
  f("textureMode", mapping_);
}

}  // namespace host
