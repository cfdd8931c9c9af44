#pragma once
#include "ecs/Ecs.h"

namespace ECS {

// A sphere in the entity's own space.
struct CBounds {
  static CBounds Create(const Vec3& center, float radius, float height) { return {center, radius >= 2 ? radius : 2, height}; }

  Vec3 Center{0};
  float Radius = 0, Height = 0;
};

// What culling found in this frame.
struct CCullingState {
  static CCullingState Create(bool visible) { return {visible}; }

  int32_t Visible = 0;
};

// False hides the entity and all below it.
struct CVisible {
  static CVisible Create(bool value) { return {value}; }
  bool Visible() const { return Value; }

  bool Value = false;
};

// From here on it is culled.
struct CViewDistance {
  static CViewDistance Create(float distance) { return {distance * distance}; }

  float SqrDistance = 0;
};

struct CLodGroup {
  static CLodGroup Create(int32_t levelCount, const Vec4& minDistance, float distanceScale) {
    return {levelCount, (minDistance * distanceScale) * (minDistance * distanceScale)};
  }
  int32_t CalcLod(const Vec3& cameraPos, const Vec3& position, int32_t lodBias) const {
    float square = glm::dot(position - cameraPos, position - cameraPos);
    const Vec4& limits = SqrMinDistance;
    int64_t level = limits.x > square ? 0 : limits.y > square ? 1 : limits.z > square ? 2 : limits.w > square ? 3 : LevelCount - 1;
    return int32_t(std::max<int64_t>(0, std::min<int64_t>(LevelCount - 1, level + lodBias)));
  }

  int32_t LevelCount = 0;
  Vec4 SqrMinDistance{0};  // where levels 1, 2... begin; the rest 0
  int32_t CurrentLod = 0;
};

// In gamma space.
struct CColor {
  static CColor Create(const host::Color& value) { return {value}; }

  host::Color Value;
};

// Scale, then offset.
struct CTextureST {
  static CTextureST Create(const Vec4& value) { return {value}; }

  Vec4 Value{1, 1, 0, 0};
};

// Asks for a flat mesh, which the entity gets once it has its material.
struct CCreateMesh {
  //   Rect         width, depth
  //   Circle       radius, degrees
  //   Ring         outer radius, degrees, inner radius
  //   V3Grid       width, length, the texture's v where the lower end band ends, and where the upper one begins
  //   CustomMesh1  scale
  enum class EMeshType : int32_t { Rect, Circle, Ring, V3Grid, CustomMesh1, Num };

  float CalcRadius() const {
    if (MeshType == EMeshType::Circle || MeshType == EMeshType::Ring) return Params.x;
    bool square = MeshType == EMeshType::Rect || MeshType == EMeshType::V3Grid;
    return square && Params.x + Params.y > 1e-10f ? glm::length(Vec2(Params)) / 2 : 0;
  }

  EMeshType MeshType{};
  Vec4 Params{0};
};

}  // namespace ECS
