#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "host/base/Math.h"

namespace host {

inline Color32 Multiply(Color32 a, Color32 b) {
  return {uint8_t(a.r * b.r / 255), uint8_t(a.g * b.g / 255), uint8_t(a.b * b.b / 255), uint8_t(a.a * b.a / 255)};
}

struct UIVertex {
  Vec3 position{0};
  Color32 color;
  Vec2 uv{0};
};
// What shaders of special looks read besides.
struct UIVertexExtra {
  Vec4 tangent{1, 0, 0, -1}, uv1{0}, uv2{0}, uv3{0};
};

// The triangles of one graphic, in the space of its rectangle. Filled by the graphic, then changed by the mesh effects
// on the same object, in component order. Quads have four vertices: lower left, upper left, upper right, lower right.
class UIMesh {
 public:
  std::vector<UIVertex> vertices;
  std::vector<uint32_t> triangles;  // three indices each

  void Clear() {
    vertices.clear();
    triangles.clear();
    extra_.clear();
  }
  // Two triangles over the next four vertices from `first` on.
  void AddQuadTriangles(uint32_t first) {
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
  }
  void AddQuad(std::span<const UIVertex, 4> corners) {
    AddQuadTriangles(uint32_t(vertices.size()));
    vertices.insert(vertices.end(), corners.begin(), corners.end());
  }
  // Upright, between two corners.
  void AddQuad(const Vec2& min, const Vec2& max, Color32 color, const Vec2& uvMin, const Vec2& uvMax) {
    AddQuadTriangles(uint32_t(vertices.size()));
    vertices.push_back({{min.x, min.y, 0}, color, uvMin});
    vertices.push_back({{min.x, max.y, 0}, color, {uvMin.x, uvMax.y}});
    vertices.push_back({{max.x, max.y, 0}, color, uvMax});
    vertices.push_back({{max.x, min.y, 0}, color, {uvMax.x, uvMin.y}});
  }

  // Puts copies of everything beneath it in another colour, the first one lowest. They fade with the graphic where asked.
  void AddBeneath(std::span<const Vec2> shifts, Color32 color, bool graphicAlpha);

  // One for each vertex, made when first asked for.
  std::vector<UIVertexExtra>& Extra() {
    extra_.resize(vertices.size());
    return extra_;
  }
  bool HasExtra() const { return !extra_.empty(); }
  const std::vector<UIVertexExtra>& ReadExtra() const { return extra_; }

 private:
  std::vector<UIVertexExtra> extra_;
};

}  // namespace host
