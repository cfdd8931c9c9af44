#pragma once
// Geometry that an entity makes anew in each frame.
#include "ecs/Ecs.h"
#include "host/base/Ref.h"

namespace ECS {

struct ParticleVertex {
  static constexpr int kInlineCapacity = 0;

  Vec3 Pos;
  Vec4 Color;
  Vec2 TexCoord;
  Vec4 TexCoord1;
};

// Counted from the entity's own first vertex.
struct ParticleIndex {
  static constexpr int kInlineCapacity = 0;
  ParticleIndex(uint16_t index = 0) : Index(index) {}
  operator uint16_t() const { return Index; }

  uint16_t Index;
};

struct CDynamicMeshRenderer {
  static constexpr bool kShared = true;
  static CDynamicMeshRenderer Create(Ref<host::Material> material, int32_t layer) { return {material, layer}; }
  bool operator==(const CDynamicMeshRenderer& other) const {
    return SharedMaterial.Same(other.SharedMaterial) && Layer == other.Layer;
  }
  size_t Hash() const { return SharedMaterial.Id() ^ size_t(Layer); }

  Ref<host::Material> SharedMaterial;
  int32_t Layer = 0;
  bool isComplexMesh = false;  // gets normals; that of the value first stored holds
};

// Where the entity's geometry lies in this frame's packed arrays; -1 where it isn't drawn.
struct CDynamicBatch {
  static CDynamicBatch Create(bool worldSpace) { return {worldSpace}; }
  bool Valid() const { return VertexStartIndex >= 0; }
  void Set(int32_t vertexStartIndex, int32_t vertexStartIndexInBatch, int32_t indexStartIndex) {
    *this = {WorldSpace, vertexStartIndex, vertexStartIndexInBatch, indexStartIndex};
  }
  void Clear() { Set(-1, -1, -1); }

  bool WorldSpace = false;  // its vertices are in the world already
  int32_t VertexStartIndex = -1, VertexStartIndexInBatch = -1, IndexStartIndex = -1;
};

}  // namespace ECS
