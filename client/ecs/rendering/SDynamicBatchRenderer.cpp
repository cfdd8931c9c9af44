#include "ecs/rendering/SDynamicBatchRenderer.h"

#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Math.h"
#include "host/draw/Graphics.h"
#include "host/draw/Mesh.h"
#include "host/entities/Jobs.h"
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
  if (mRendererQuery.Count() < Query::kParallelFrom / 16) {
    for (const CDynamicMeshRenderer* renderer : mRenderers) Renderer(*renderer);
    return;
  }
  // One that is alone shares its own work out.
  std::erase_if(mRenderers, [](const CDynamicMeshRenderer* renderer) { return !renderer->SharedMaterial; });
  packed_.resize(std::max(packed_.size(), mRenderers.size()));
  host::entities::Jobs::ParallelFor(int(mRenderers.size()), [this](int i) { Pack(*mRenderers[i], packed_[i]); });
  for (size_t i = 0; i < mRenderers.size(); ++i) Draw(*mRenderers[i], packed_[i]);
}

void SDynamicBatchRenderer::Renderer(const CDynamicMeshRenderer& renderer) {
  if (!renderer.SharedMaterial) return;
  Pack(renderer, packed_[0]);
  Draw(renderer, packed_[0]);
}

void SDynamicBatchRenderer::Pack(const CDynamicMeshRenderer& renderer, Packed& packed) const {
  const Query query = mRendererQuery.Where(renderer);
  packed.mBatchGroups.assign(1, {});
  packed.vertexCount = packed.indexCount = 0;
  query.ForEachChunk([&](Chunk& chunk, int) { packed.Place(chunk); });
  if (packed.vertexCount == 0) return;
  packed.Fill(query);
  if (renderer.isComplexMesh) packed.FindNormals();
}

void SDynamicBatchRenderer::Draw(const CDynamicMeshRenderer& renderer, const Packed& packed) {
  using enum host::VertexPart;
  static constexpr host::VertexField kLitLayout[] = {{Position, 3}, {Color, 4}, {Uv0, 2}, {Uv1, 4}, {Normal, 3}};
  if (packed.vertexCount == 0) return;
  for (const BatchGroup& batch : packed.mBatchGroups) {
    auto own = [&](const auto& vertices) { return std::span(vertices).subspan(batch.StartVertexIndex, batch.VertexCount); };
    auto indices = std::span(packed.mIndices).subspan(batch.StartIndexIndex, batch.IndexCount);
    host::Mesh* mesh = renderer.isComplexMesh ? AllocMesh() : Upload(own(packed.mVertices), indices);
    if (renderer.isComplexMesh) mesh->Fill<LitVertex>(kLitLayout, own(packed.lit), indices);
    host::Graphics::DrawMesh(mesh, 0, renderer.SharedMaterial, Mat4(1), nullptr, renderer.Layer, nullptr,
                             {host::ShadowCastingMode::Off, false});
  }
}

// The mesh could work them out itself, but not without new memory in every frame.
void SDynamicBatchRenderer::Packed::FindNormals() {
  lit.clear();
  for (const ParticleVertex& vertex : std::span(mVertices).first(vertexCount)) lit.push_back({vertex, Vec3(0)});
  for (const BatchGroup& batch : mBatchGroups) {
    auto corner = [&](int i) -> LitVertex& { return lit.at(batch.StartVertexIndex + mIndices[batch.StartIndexIndex + i]); };
    for (int i = 0; i + 2 < batch.IndexCount; i += 3) {
      LitVertex &a = corner(i), &b = corner(i + 1), &c = corner(i + 2);
      Vec3 normal = glm::cross(b.vertex.Pos - a.vertex.Pos, c.vertex.Pos - a.vertex.Pos);
      a.normal += normal, b.normal += normal, c.normal += normal;
    }
  }
  for (LitVertex& one : lit) one.normal = Math::NormalizeSafe(one.normal);
}

// No entity is split, so a batch is only larger than its limit where one entity alone is.
void SDynamicBatchRenderer::Packed::Place(Chunk& chunk) {
  CDynamicBatch* places = chunk.Write<CDynamicBatch>();
  auto vertices = chunk.ReadBuffers<ParticleVertex>();
  auto indices = chunk.ReadBuffers<ParticleIndex>();
  bool full = false;
  for (int i = 0; i < chunk.Count(); ++i) {
    places[i].Clear();
    int v = vertices[i].Length(), n = indices[i].Length();
    if (v == 0 || n == 0) continue;
    full |= v > MaxVertexCount - vertexCount || n > MaxIndexCount - indexCount;
    if (full) continue;
    if (int held = mBatchGroups.back().VertexCount; held > 0 && held + v > MaxVertexPerBatch)
      mBatchGroups.push_back({vertexCount, 0, indexCount, 0});
    BatchGroup& batch = mBatchGroups.back();
    places[i].Set(vertexCount, batch.VertexCount, indexCount);
    batch.VertexCount += v, vertexCount += v;
    batch.IndexCount += n, indexCount += n;
  }
}

void SDynamicBatchRenderer::Packed::Fill(const Query& query) {
  if (std::ssize(mVertices) < vertexCount) mVertices.resize(vertexCount);
  if (std::ssize(mIndices) < indexCount) mIndices.resize(indexCount);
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
      vertexCount > 4 * Query::kParallelFrom ? 0 : INT32_MAX);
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
