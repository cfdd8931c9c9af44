#pragma once
#include "ecs/rendering/DynamicMesh.h"
#include "host/entities/System.h"

namespace ECS {

// Draws from meshes that are filled anew in each frame.
class DynamicRenderer : public System {
 public:
  // The next one that this frame hasn't used.
  host::Mesh* AllocMesh();
  void FreeMeshes();

 protected:
  host::Mesh* Upload(std::span<const ParticleVertex> vertices, std::span<const uint16_t> indices);
  // One with an index beyond its vertices is to be left out, or the mesh would refuse all; the log names it once.
  bool IsSound(Entity entity, int vertexCount, std::span<const ParticleIndex> indices);
  void OnDestroy() override { FreeMeshes(); }

  size_t mActiveMeshCount = 0;

 private:
  std::vector<Ref<host::Mesh>> mMeshes;
  std::vector<Entity> unsound_;  // those that were named
};

// Packs the geometry of all entities that share a material and a layer into a few meshes. What is beyond the limits of
// one such pair is left out for the frame, with the rest of its chunk.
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
  // A mesh at work, with the room that its entities write to: `lit` for complex meshes, else `vertices`.
  struct Batch : BatchGroup {
    void FindNormals() const;

    const CDynamicMeshRenderer* renderer;
    host::Mesh* mesh = nullptr;
    std::span<ParticleVertex> vertices;
    std::span<LitVertex> lit;
    std::span<uint16_t> indices;
  };
  struct Part {
    const Chunk* chunk;
    size_t firstBatch;
  };

  void Draw(std::span<const CDynamicMeshRenderer* const> renderers);
  void Place(const CDynamicMeshRenderer& renderer);
  void TakeMeshes();
  void Fill(const Part& part) const;

  Query mRendererQuery;
  std::vector<const CDynamicMeshRenderer*> mRenderers;
  std::vector<Batch> mBatchGroups;
  std::vector<Part> parts_;
  std::vector<uint16_t> mIndices;  // of all batches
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
