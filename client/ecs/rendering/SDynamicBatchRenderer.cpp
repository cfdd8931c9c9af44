/*
 * Draws the geometry that entities carry in vertex and index buffers, either packed into shared
 * meshes or with one mesh for each entity. The packing renderer works in fixed steps: Place()
 * gives each entity its range and counts up the batches, TakeMeshes() gets memory of just that
 * size, Fill() copies the vertices in world space, and FindNormals() completes the lit batches
 * before they are drawn. The steps share mBatchGroups, parts_ and the CDynamicBatch component,
 * where each entity's range is kept. Both renderers take their meshes from a pool that is reused
 * from frame to frame.
 */
#include "ecs/rendering/SDynamicBatchRenderer.h"

#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Math.h"
#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "host/draw/Graphics.h"
#include "host/draw/Mesh.h"
#include "host/entities/Jobs.h"
#include "host/entities/Transforms.h"
#include "host/entities/World.h"

namespace ECS {
namespace {

using enum host::VertexPart;
// Must follow the members of ParticleVertex in order and size; the lit layout adds the normal that
// LitVertex has at its end.
constexpr host::VertexField kLayout[] = {{Position, 3}, {Color, 4}, {Uv0, 2}, {Uv1, 4}};
constexpr host::VertexField kLitLayout[] = {{Position, 3}, {Color, 4}, {Uv0, 2}, {Uv1, 4}, {Normal, 3}};

// Meshes keep the size of the largest battle.
const VlkGame::AtRestart renew([] {
  auto* world = host::entities::World::Default();
  if (auto* renderer = world ? world->GetExistingSystem<SDynamicBatchRenderer>() : nullptr) renderer->FreeMeshes();
});

}  // namespace

REGISTER_SYSTEM(SDynamicBatchRenderer, .group = "RenderSystemGroup");
// Not created by itself: its query also matches the entities of the batch renderer, and both
// together would draw them twice.
REGISTER_SYSTEM(SDynamicMeshRenderer, .group = "RenderSystemGroup", .automatic = false);

host::Mesh* DynamicRenderer::AllocMesh() {
  // The first mActiveMeshCount meshes are taken in this frame. The pool grows only when all of
  // them are, and owns them until FreeMeshes().
  if (mActiveMeshCount == mMeshes.size()) mMeshes.push_back(new host::Mesh);
  return mMeshes[mActiveMeshCount++];
}

host::Mesh* DynamicRenderer::Upload(std::span<const ParticleVertex> vertices, std::span<const uint16_t> indices) {
  host::Mesh* mesh = AllocMesh();
  mesh->Fill(kLayout, vertices, indices);
  return mesh;
}

bool DynamicRenderer::IsSound(Entity entity, int vertexCount, std::span<const ParticleIndex> indices) {
  // One comparison with the highest index covers them all. With no indices it stays 0, which
  // passes if there is at least one vertex.
  uint16_t highest = 0;
  for (ParticleIndex index : indices) highest = std::max(highest, index.Index);
  if (highest < vertexCount) return true;
  if (!std::ranges::count(unsound_, entity)) {
    // An entity is reported once, not in every frame. Dead ones are dropped here, so the list
    // doesn't grow without end.
    std::erase_if(unsound_, [this](Entity named) { return !Entities().IsAlive(named); });
    unsound_.push_back(entity);
    VlkGame::D::Error("Entity {0} has an index of a vertex that isn't there: {1} of {2}", entity.Index, highest, vertexCount);
  }
  return false;
}

void DynamicRenderer::FreeMeshes() {
  for (host::Mesh* mesh : std::exchange(mMeshes, {})) host::DestroyNow(mesh);
  // Without this, AllocMesh() would reach past the end of the emptied pool.
  mActiveMeshCount = 0;
}

void SDynamicBatchRenderer::OnCreate() {
  mRendererQuery = WakeFor(QueryDesc().All<CDynamicMeshRenderer, CDynamicBatch, ParticleVertex, ParticleIndex, LocalToWorld>());
}

void SDynamicBatchRenderer::OnUpdate() {
  if (!SceneHelper::RenderCamera()) return;
  mActiveMeshCount = 0;
  Entities().GetAllUniqueSharedComponentData(mRenderers);
  Draw(mRenderers);
}

// Doesn't set the mesh count back, so it takes further meshes and leaves those already drawn in
// this frame alone.
void SDynamicBatchRenderer::Renderer(const CDynamicMeshRenderer& renderer) {
  const CDynamicMeshRenderer* one = &renderer;
  Draw({&one, 1});
}

void SDynamicBatchRenderer::Draw(std::span<const CDynamicMeshRenderer* const> renderers) {
  mBatchGroups.clear();
  parts_.clear();
  for (const CDynamicMeshRenderer* renderer : renderers)
    if (renderer->SharedMaterial) Place(*renderer);
  TakeMeshes();

  int vertices = 0;
  for (const Batch& batch : mBatchGroups) vertices += batch.VertexCount;
  // Parts and batches write to ranges that don't overlap, so they can be worked on in any order or
  // at once.
  auto forEach = [large = vertices > 4 * Query::kParallelFrom](const auto& all, auto work) {
    if (large) return host::entities::Jobs::ParallelFor(int(all.size()), [&](int i) { work(all[i]); });
    for (const auto& one : all) work(one);
  };
  forEach(parts_, [this](const Part& part) { Fill(part); });
  // Only after all parts are filled, since a batch may hold vertices from several chunks.
  forEach(mBatchGroups, [](const Batch& batch) { batch.FindNormals(); });

  for (const Batch& batch : mBatchGroups) {
    batch.mesh->AddSubmesh(batch.indices);
    // The vertices are in world space already, hence the identity matrix.
    host::Graphics::DrawMesh(batch.mesh, 0, batch.renderer->SharedMaterial, Mat4(1), nullptr, batch.renderer->Layer, nullptr,
                             {host::ShadowCastingMode::Off, false});
  }
}

// No entity is split, so a batch is only larger than its limit where one entity alone is.
void SDynamicBatchRenderer::Place(const CDynamicMeshRenderer& renderer) {
  // Both count from 0 for each renderer, so the limits and the starting places are per renderer,
  // not per frame.
  int vertexCount = 0, indexCount = 0;
  mRendererQuery.Where(renderer).ForEachChunk([&](Chunk& chunk, int) {
    CDynamicBatch* places = chunk.Write<CDynamicBatch>();
    auto vertices = chunk.ReadBuffers<ParticleVertex>();
    auto indices = chunk.ReadBuffers<ParticleIndex>();
    // The chunk may go on filling this renderer's last batch; if there is none yet, it begins with
    // the next one added. An index is kept because the vector may move as it grows.
    parts_.push_back({&chunk, mBatchGroups.size() - (vertexCount > 0)});
    bool full = false;
    for (int i = 0; i < chunk.Count(); ++i) {
      // Cleared before any check, so an entity that is skipped has no valid place left from an
      // earlier frame, and Fill() passes over it.
      places[i].Clear();
      int v = vertices[i].Length(), n = indices[i].Length();
      if (v == 0 || n == 0 || !IsSound(chunk.Entities()[i], v, indices[i])) continue;
      // Once one entity doesn't fit, the rest of its chunk is left out. The next chunk tries again
      // with the room that is left.
      full |= v > MaxVertexCount - vertexCount || n > MaxIndexCount - indexCount;
      if (full) continue;
      if (vertexCount == 0 || mBatchGroups.back().VertexCount + v > MaxVertexPerBatch)
        mBatchGroups.push_back({{vertexCount, 0, indexCount, 0}, &renderer});
      Batch& batch = mBatchGroups.back();
      // Set before the counts go up, as an entity starts where the ones before it end: after 16000
      // vertices, at 16000.
      places[i].Set(vertexCount, batch.VertexCount, indexCount);
      batch.VertexCount += v;
      vertexCount += v;
      batch.IndexCount += n;
      indexCount += n;
    }
  });
}

void SDynamicBatchRenderer::TakeMeshes() {
  size_t indexCount = 0;
  for (const Batch& batch : mBatchGroups) indexCount += size_t(batch.IndexCount);
  // Has to happen before the spans are cut from it, as growing moves the memory. It never shrinks,
  // so later frames can reuse it.
  if (mIndices.size() < indexCount) mIndices.resize(indexCount);
  std::span<uint16_t> indices = mIndices;
  for (Batch& batch : mBatchGroups) {
    batch.mesh = AllocMesh();
    if (batch.renderer->isComplexMesh) batch.lit = batch.mesh->Refill<LitVertex>(kLitLayout, size_t(batch.VertexCount));
    else batch.vertices = batch.mesh->Refill<ParticleVertex>(kLayout, size_t(batch.VertexCount));
    batch.indices = indices.first(size_t(batch.IndexCount));
    indices = indices.subspan(batch.indices.size());
  }
}

void SDynamicBatchRenderer::Fill(const Part& part) const {
  const auto* places = part.chunk->Read<CDynamicBatch>();
  const auto* matrices = part.chunk->Read<LocalToWorld>();
  const auto allVertices = part.chunk->ReadBuffers<ParticleVertex>();
  const auto allIndices = part.chunk->ReadBuffers<ParticleIndex>();
  // Rows were placed in ascending order, so the search for a row's batch only ever moves forward.
  // With batch 0 holding 32768 vertices, a place starting at 32768 belongs to batch 1.
  const Batch* batch = mBatchGroups.data() + part.firstBatch;
  for (int row = 0; row < part.chunk->Count(); ++row) {
    const CDynamicBatch& place = places[row];
    if (!place.Valid()) continue;
    while (place.VertexStartIndex >= batch->StartVertexIndex + batch->VertexCount) ++batch;
    const auto vertices = allVertices[row];
    auto inWorld = [&place, matrix = matrices[row]](const ParticleVertex& v) {
      return ParticleVertex{place.WorldSpace ? v.Pos : matrix.TransformPoint(v.Pos), v.Color, v.TexCoord, v.TexCoord1};
    };
    if (batch->lit.empty()) std::ranges::transform(vertices, &batch->vertices[size_t(place.VertexStartIndexInBatch)], inWorld);
    else
      std::ranges::transform(vertices, &batch->lit[size_t(place.VertexStartIndexInBatch)],
                             [&](const ParticleVertex& v) { return LitVertex{inWorld(v), Vec3(0)}; });
    // An entity's indices count from its own first vertex, the mesh's from the first of the batch:
    // index 2 of an entity starting at 16000 becomes 16002.
    std::ranges::transform(allIndices[row], &batch->indices[size_t(place.IndexStartIndex - batch->StartIndexIndex)],
                           [first = place.VertexStartIndexInBatch](ParticleIndex index) { return uint16_t(index + first); });
  }
}

// The mesh could work them out itself, but not without new memory in every frame.
void SDynamicBatchRenderer::Batch::FindNormals() const {
  if (lit.empty()) return;
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    LitVertex &a = lit[indices[i]], &b = lit[indices[i + 1]], &c = lit[indices[i + 2]];
    // Left at its length, twice the triangle's area, so larger triangles weigh more at shared
    // vertices. The sums start from the zero that Fill() wrote.
    Vec3 normal = glm::cross(b.vertex.Pos - a.vertex.Pos, c.vertex.Pos - a.vertex.Pos);
    a.normal += normal;
    b.normal += normal;
    c.normal += normal;
  }
  for (LitVertex& one : lit) one.normal = Math::NormalizeSafe(one.normal);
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
  if (!renderer.SharedMaterial) return;
  for (int i = 0; i < chunk.Count(); ++i) {
    if (vertices[i].IsEmpty() || !IsSound(chunk.Entities()[i], vertices[i].Length(), indices[i])) continue;
    // Copied into a list that keeps its memory, since the mesh takes plain 16-bit numbers. The
    // vertices stay in the entity's space and its matrix goes with the draw.
    mTempIndices.assign(indices[i].begin(), indices[i].end());
    host::Graphics::DrawMesh(Upload(vertices[i], mTempIndices), 0, renderer.SharedMaterial, chunk.Read<LocalToWorld>()[i].Value,
                             nullptr, renderer.Layer);
  }
}

}  // namespace ECS
