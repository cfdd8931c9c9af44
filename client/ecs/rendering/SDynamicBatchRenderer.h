#pragma once
#include "ecs/rendering/DynamicMesh.h"
#include "host/entities/System.h"

namespace ECS {

// Draws from meshes that are filled anew in each frame.
class DynamicRenderer : public System {
 public:
  // The next one that this frame hasn't used.
  host::Mesh* AllocMesh();

 protected:
  host::Mesh* Upload(std::span<const ParticleVertex> vertices, std::span<const uint16_t> indices);
  void OnDestroy() override;

  size_t mActiveMeshCount = 0;

 private:
  std::vector<Ref<host::Mesh>> mMeshes;
};

// Packs the geometry of all entities that share a material and a layer into a few meshes. What is beyond the limits of
// one such pair is left out for the frame.
class SDynamicBatchRenderer : public DynamicRenderer {
 public:
  static constexpr int MaxVertexPerBatch = 32768, MaxBatchCount = 512, MaxVertexCount = 131072, MaxIndexCount = 524288;
  struct BatchGroup {
    int32_t StartVertexIndex = 0, VertexCount = 0, StartIndexIndex = 0, IndexCount = 0;
  };

  void Renderer(const CDynamicMeshRenderer& renderer);

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  struct LitVertex {
    ParticleVertex vertex;
    Vec3 normal;
  };

  // The geometry of one material and layer. Vertices and indices only grow.
  struct Packed {
    void Place(Chunk& chunk);
    void Fill(const Query& query);
    void FindNormals();

    std::vector<ParticleVertex> mVertices;
    std::vector<LitVertex> lit;  // the same with normals, for complex meshes
    std::vector<uint16_t> mIndices;
    std::vector<BatchGroup> mBatchGroups;
    int vertexCount = 0, indexCount = 0;
  };

  void Pack(const CDynamicMeshRenderer& renderer, Packed& packed) const;
  void Draw(const CDynamicMeshRenderer& renderer, const Packed& packed);

  Query mRendererQuery;
  std::vector<const CDynamicMeshRenderer*> mRenderers;
  std::vector<Packed> packed_{1};
};

// The same with a mesh and a draw for each entity. It runs only where somebody creates it.
class SDynamicMeshRenderer : public DynamicRenderer {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void RenderParticle(const Chunk& chunk);

  Query query_;
  std::vector<uint16_t> mTempIndices;
};

}  // namespace ECS
