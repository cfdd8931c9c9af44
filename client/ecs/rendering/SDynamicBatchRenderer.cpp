#include "ecs/rendering/SDynamicBatchRenderer.h"

#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Math.h"
#include "host/draw/Graphics.h"
#include "host/draw/Mesh.h"
#include "host/entities/Transforms.h"

namespace ECS {

REGISTER_SYSTEM(SDynamicBatchRenderer, .group = "RenderSystemGroup");
REGISTER_SYSTEM(SDynamicMeshRenderer, .group = "RenderSystemGroup", .automatic = false);

host::Mesh* DynamicRenderer::AllocMesh() {
  if (mActiveMeshCount == mMeshes.size()) mMeshes.push_back(new host::Mesh);
  return mMeshes[mActiveMeshCount++];
}

host::Mesh* DynamicRenderer::Upload(std::span<const ParticleVertex> vertices, std::span<const uint16_t> indices) {
  using enum host::VertexPart;
  static constexpr host::VertexField kLayout[] = {{Position, 3}, {Color, 4}, {Uv0, 2}, {Uv1, 4}};
  host::Mesh* mesh = AllocMesh();
  mesh->Fill(kLayout, vertices, indices);
  return mesh;
}

void DynamicRenderer::OnDestroy() {
  for (host::Mesh* mesh : std::exchange(mMeshes, {})) host::DestroyNow(mesh);
  mActiveMeshCount = 0;
}

void SDynamicBatchRenderer::OnCreate() {
  mRendererQuery = WakeFor(QueryDesc().All<CDynamicMeshRenderer, CDynamicBatch, ParticleVertex, ParticleIndex, LocalToWorld>());
}

void SDynamicBatchRenderer::OnUpdate() {
  if (!SceneHelper::RenderCamera()) return;
  mActiveMeshCount = 0;
  Entities().GetAllUniqueSharedComponentData(mRenderers);
  for (const CDynamicMeshRenderer* renderer : mRenderers) Renderer(*renderer);
}

void SDynamicBatchRenderer::Renderer(const CDynamicMeshRenderer& renderer) {
  if (!renderer.SharedMaterial) return;
  Query query = mRendererQuery.Where(renderer);
  mBatchGroups.assign(1, {});
  vertexCount_ = indexCount_ = 0;
  query.ForEachChunk([&](Chunk& chunk, int) { Place(chunk); });
  if (vertexCount_ == 0) return;
  Pack(query);
  for (const BatchGroup& batch : mBatchGroups) {
    auto vertices = std::span(mVertices).subspan(batch.StartVertexIndex, batch.VertexCount);
    auto indices = std::span(mIndices).subspan(batch.StartIndexIndex, batch.IndexCount);
    host::Mesh* mesh = renderer.isComplexMesh ? UploadWithNormals(vertices, indices) : Upload(vertices, indices);
    host::Graphics::DrawMesh(mesh, 0, renderer.SharedMaterial, Mat4(1), nullptr, renderer.Layer, nullptr,
                             {host::ShadowCastingMode::Off, false});
  }
}

// The mesh could work them out itself, but not without new memory in every frame.
host::Mesh* SDynamicBatchRenderer::UploadWithNormals(std::span<const ParticleVertex> vertices, std::span<const uint16_t> indices) {
  using enum host::VertexPart;
  static constexpr host::VertexField kLayout[] = {{Position, 3}, {Color, 4}, {Uv0, 2}, {Uv1, 4}, {Normal, 3}};
  lit_.clear();
  for (const ParticleVertex& vertex : vertices) lit_.push_back({vertex, Vec3(0)});
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    LitVertex &a = lit_.at(indices[i]), &b = lit_.at(indices[i + 1]), &c = lit_.at(indices[i + 2]);
    Vec3 normal = glm::cross(b.vertex.Pos - a.vertex.Pos, c.vertex.Pos - a.vertex.Pos);
    a.normal += normal, b.normal += normal, c.normal += normal;
  }
  for (LitVertex& one : lit_) one.normal = Math::NormalizeSafe(one.normal);
  host::Mesh* mesh = AllocMesh();
  mesh->Fill<LitVertex>(kLayout, lit_, indices);
  return mesh;
}

// No entity is split, so a batch is only larger than its limit where one entity alone is.
void SDynamicBatchRenderer::Place(Chunk& chunk) {
  CDynamicBatch* places = chunk.Write<CDynamicBatch>();
  auto vertices = chunk.ReadBuffers<ParticleVertex>();
  auto indices = chunk.ReadBuffers<ParticleIndex>();
  bool full = false;
  for (int i = 0; i < chunk.Count(); ++i) {
    places[i].Clear();
    int v = vertices[i].Length(), n = indices[i].Length();
    if (v == 0 || n == 0) continue;
    full |= v > MaxVertexCount - vertexCount_ || n > MaxIndexCount - indexCount_;
    if (full) continue;
    if (int held = mBatchGroups.back().VertexCount; held > 0 && held + v > MaxVertexPerBatch)
      mBatchGroups.push_back({vertexCount_, 0, indexCount_, 0});
    BatchGroup& batch = mBatchGroups.back();
    places[i].Set(vertexCount_, batch.VertexCount, indexCount_);
    batch.VertexCount += v, vertexCount_ += v;
    batch.IndexCount += n, indexCount_ += n;
  }
}

void SDynamicBatchRenderer::Pack(const Query& query) {
  if (std::ssize(mVertices) < vertexCount_) mVertices.resize(vertexCount_);
  if (std::ssize(mIndices) < indexCount_) mIndices.resize(indexCount_);
  query.ParallelForEach(
      [&](const CDynamicBatch& place, const LocalToWorld& world, Buffer<const ParticleVertex> vertices,
          Buffer<const ParticleIndex> indices) {
        if (!place.Valid()) return;
        std::span<ParticleVertex> packed(&mVertices[place.VertexStartIndex], vertices.size());
        std::ranges::copy(vertices, packed.begin());
        if (const LocalToWorld matrix = world; !place.WorldSpace)
          for (ParticleVertex& vertex : packed) vertex.Pos = matrix.TransformPoint(vertex.Pos);
        std::ranges::transform(indices, &mIndices[place.IndexStartIndex],
                               [offset = place.VertexStartIndexInBatch](ParticleIndex index) { return uint16_t(index + offset); });
      },
      vertexCount_ > 4 * Query::kParallelFrom ? 0 : INT32_MAX);
}

void SDynamicMeshRenderer::OnCreate() {
  query_ = WakeFor(QueryDesc().All<CDynamicMeshRenderer, ParticleVertex, ParticleIndex, LocalToWorld>());
}

void SDynamicMeshRenderer::OnUpdate() {
  mActiveMeshCount = 0;
  query_.ForEachChunk([&](Chunk& chunk, int) { RenderParticle(chunk); });
}

void SDynamicMeshRenderer::RenderParticle(const Chunk& chunk) {
  const CDynamicMeshRenderer& renderer = *chunk.Shared<CDynamicMeshRenderer>();
  auto vertices = chunk.ReadBuffers<ParticleVertex>();
  auto indices = chunk.ReadBuffers<ParticleIndex>();
  for (int i = 0; renderer.SharedMaterial && i < chunk.Count(); ++i) {
    if (vertices[i].IsEmpty()) continue;
    mTempIndices.assign(indices[i].begin(), indices[i].end());
    host::Graphics::DrawMesh(Upload(vertices[i], mTempIndices), 0, renderer.SharedMaterial, chunk.Read<LocalToWorld>()[i].Value,
                             nullptr, renderer.Layer);
  }
}

}  // namespace ECS
