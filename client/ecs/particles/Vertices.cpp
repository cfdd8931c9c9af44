// Particles and trails become triangles, in the space of their simulation. What is culled has none.
#include "ecs/particles/ParticleSystemHelper.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/rendering/SceneHelper.h"
#include "ecs/world/Math.h"
#include "ecs/world/Systems.h"
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"

namespace ECS {
namespace {

using Facing = ParticleSystemHelper::Facing;
using Particles = std::span<const ParticleElement>;

// What indices of 16 bits can reach.
constexpr size_t kMostVertices = 65536;

// Quad i starts at vertex i * step.
void IndexQuads(Buffer<ParticleIndex> indices, int quads, int step) {
  // A quad takes two triangles, (0, 1, 2) and (1, 3, 2), that meet at the edge from 1 to 2. With
  // step 4 each quad has its own corners. With step 2 a quad starts at the last two vertices of
  // the one before: quad 1 gets 2, 3, 4, 3, 5, 4.
  indices.Resize(6 * quads);
  ParticleIndex* index = indices.data();
  for (int i = 0; i < quads; ++i)
    for (int corner : {0, 1, 2, 1, 3, 2}) *index++ = uint16_t(i * step + corner);
}

// Corners go out as left top, left bottom, right top, right bottom. IndexQuads counts on this
// order; another would twist the quads.
void BuildQuads(Particles particles, const Facing& facing, bool linear, Buffer<ParticleVertex> vertices,
                Buffer<ParticleIndex> indices) {
  // 65536 / 4 allows 16384 quads, whose last vertex is 65535, the highest that 16 bits can name.
  // Particles after those are left out.
  particles = particles.first(std::min(particles.size(), kMostVertices / 4));
  vertices.Resize(4 * int(particles.size()));
  IndexQuads(indices, int(particles.size()), 4);
  ParticleVertex* vertex = vertices.data();
  for (const ParticleElement& p : particles) {
    Facing::Pose pose = facing(p);
    Vec4 color = linear ? Math::convertToLinear(p.Color) : p.Color;
    // xy scales the texture and zw shifts it. With (0.25, 0.5, 0.5, 0) a particle of positive
    // width spans u from 0.5 to 0.75 and v from 0 to 0.5.
    const Vec4& st = p.TextureST;
    float left = st.z + st.x * (pose.size.x > 0 ? 0 : pose.size.x < 0 ? 1 : 0.5f), right = st.z + st.x;
    const glm::mat3& axes = pose.axes;
    // The pose's min and max are offsets from the particle's position along its first two axes, so
    // the quad needn't be centred on it.
    Vec3 from = p.Position + axes[0] * pose.min.x, to = p.Position + axes[0] * pose.max.x, up = axes[1] * pose.max.y,
         down = axes[1] * pose.min.y;
    *vertex++ = {from + up, color, {left, st.w + st.y}, p.CustomData1};
    *vertex++ = {from + down, color, {left, st.w}, p.CustomData1};
    *vertex++ = {to + up, color, {right, st.w + st.y}, p.CustomData1};
    *vertex++ = {to + down, color, {right, st.w}, p.CustomData1};
  }
}

void BuildMeshes(Particles particles, const Facing& facing, const BlobMesh& mesh, Buffer<ParticleVertex> vertices,
                 Buffer<ParticleIndex> indices) {
  // An invalid mesh leaves no particles, and the resizes below then empty both buffers. Otherwise
  // only whole copies are made: of a mesh with 1000 vertices, 65 fit.
  particles = particles.first(mesh.Valid() ? std::min(particles.size(), kMostVertices / mesh.Vertices.size()) : 0);
  vertices.Resize(int(particles.size() * mesh.Vertices.size()));
  indices.Resize(int(particles.size() * mesh.Indices.size()));
  ParticleVertex* vertex = vertices.data();
  ParticleIndex* index = indices.data();
  size_t first = 0;
  for (const ParticleElement& p : particles) {
    Facing::Pose pose = facing(p);
    // The axes carry the particle's size as well as its turn. The pivot is added to the mesh's
    // vertex before they are applied, so it is scaled and turned along with the mesh.
    glm::mat3 axes = Math::Scale(pose.axes, pose.max - pose.min);
    for (const BlobMesh::Vertex& v : mesh.Vertices)
      *vertex++ = {p.Position + axes * (v.Pos + p.RendererPivot), v.Color * p.Color, v.TexCoord, p.CustomData1};
    // The mesh counts from its own first vertex, hence the shift to this particle's copy. With 24
    // vertices in the mesh, index 5 of the third particle becomes 53.
    for (uint16_t own : mesh.Indices) *index++ = uint16_t(first + own);
    first += mesh.Vertices.size();
  }
}

}  // namespace

class SParticleVertices : public System {
  void OnCreate() override {
    query_ =
        WakeFor(QueryDesc().All<CCullingState, LocalToWorld, CParticleSystem, ParticleElement, ParticleVertex, ParticleIndex>());
  }

  void OnUpdate() override {
    const host::Camera* camera = SceneHelper::RenderCamera();
    // With no camera there is nothing to face, and the buffers keep what they had.
    if (!camera) return;
    query_.ParallelForEach(
        [&, toCamera = -camera->transform()->Forward()](Entity entity, const CCullingState& culling, const LocalToWorld& matrix,
                                                        const CParticleSystem& ps, Buffer<const ParticleElement> particles,
                                                        Buffer<ParticleVertex> vertices, Buffer<ParticleIndex> indices) {
          // Without the clearing, the geometry of the last visible frame would stay in the
          // buffers.
          if (!culling.Visible || !ps.Data) {
            vertices.Clear();
            return indices.Clear();
          }
          const BlobParticleSystem& data = *ps.Data;
          // Particles simulated in the world are there already, so Facing gets no matrix for them;
          // for other spaces it gets the entity's.
          Facing facing(data, data.Main.SimulationSpace == ParticleSimulationSpace::World ? nullptr : &matrix, toCamera);
          if (Entities().HasComponent<CMeshParticleSystem>(entity))
            BuildMeshes(particles, facing, data.Renderer.Mesh, vertices, indices);
          else BuildQuads(particles, facing, data.Renderer.ApplyActiveColorSpace, vertices, indices);
        },
        Query::kParallelFrom / 64);
  }

  Query query_;
};
REGISTER_SYSTEM(SParticleVertices, .group = "PresentationSystemGroup", .after = {"SRendererCulling"});

class STrailVertices : public System {
  void OnCreate() override {
    query_ = WakeFor(QueryDesc().All<CCullingState, CTrail, TrailPoint, ParticleVertex, ParticleIndex>());
  }

  void OnUpdate() override {
    const host::Camera* camera = SceneHelper::RenderCamera();
    if (!camera) return;
    query_.ParallelForEach(
        [toCamera = -camera->transform()->Forward()](const CCullingState& culling, const CTrail& trail,
                                                     Buffer<const TrailPoint> points, Buffer<ParticleVertex> vertices,
                                                     Buffer<ParticleIndex> indices) {
          // A single point has no neighbour to span a quad to.
          if (!culling.Visible || points.Length() < 2) {
            vertices.Clear();
            return indices.Clear();
          }
          // Two vertices for each point and a quad between neighbours: 3 points make 6 vertices, 2
          // quads and 12 indices.
          vertices.Resize(2 * points.Length());
          IndexQuads(indices, points.Length() - 1, 2);
          ParticleVertex* vertex = vertices.data();
          float along = 0;
          for (const TrailPoint& point : points) {
            // Being at right angles to both the view and the trail, the side turns the ribbon's
            // face to the camera. Half the width goes to either edge. Where the trail runs
            // straight along the view the cross product is zero, which a plain normalize couldn't
            // divide by.
            Vec3 side = Math::NormalizeSafe(glm::cross(toCamera, point.Forward)) * (point.Width * trail.Width * 0.5f);
            // At the trail's full length u is 0.9, not 1; with Length 10, a point 5 along gets
            // 0.45. A Length of 0 would divide by zero, so u is 1 there.
            float u = trail.Length != 0 ? Math::Saturate(0.9f * along / trail.Length) : 1;
            *vertex++ = {point.Pos + side, point.Color * trail.Color, {u, 0}, trail.CustomData};
            *vertex++ = {point.Pos - side, point.Color * trail.Color, {u, 1}, trail.CustomData};
            // Added only after the point's own vertices are written: Dist counts towards the
            // points that follow, and the first point is at 0.
            along += point.Dist;
          }
        },
        Query::kParallelFrom / 4);
  }

  Query query_;
};
REGISTER_SYSTEM(STrailVertices, .group = "PresentationSystemGroup", .after = {"SRendererCulling"});

}  // namespace ECS
