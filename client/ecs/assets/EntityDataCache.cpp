/*
 * Bakes authored data into shared blobs. Curves and clips are also held in two static containers,
 * which keep them alive until ClearCache even if nobody else does. Only clips are looked up again,
 * by name; a curve is baked anew at each call. Resource lists and meshes aren't held here.
 */
#include "ecs/assets/EntityDataCache.h"

#include "ecs/animation/AnimationData.h"
#include "host/base/Format.h"
#include "host/draw/Mesh.h"

namespace ECS {
namespace {

std::vector<Blob<void>> curves;
std::unordered_map<std::string, Blob<BlobAnimationClip>> clips;

template <class TBlob, class Data>
Blob<TBlob> Keep(const std::optional<Data>& data) {
  if (!data) return nullptr;
  auto blob = std::make_shared<TBlob>();
  data->BuildBlob(*blob);
  curves.push_back(blob);
  return blob;
}

}  // namespace

Blob<BlobCurve> EntityDataCache::BuildCurve(const std::optional<CurveData>& data) { return Keep<BlobCurve>(data); }
Blob<BlobFloat4Curve> EntityDataCache::BuildFloat4Curve(const std::optional<Float4CurveData>& data) {
  return Keep<BlobFloat4Curve>(data);
}
Blob<BlobMotionCurve> EntityDataCache::BuildMotionCurve(const std::optional<MotionCurveData>& data) {
  return Keep<BlobMotionCurve>(data);
}

Blob<BlobResDescArray> EntityDataCache::BuildResDescArray(const std::optional<std::vector<ResDescAndBindings>>& data) {
  if (!data) return nullptr;
  auto blob = std::make_shared<BlobResDescArray>();
  for (const ResDescAndBindings& one : *data) {
    // The two arrays run in parallel: entry i of the bindings belongs to entry i of the data.
    blob->BlobResDescBindingrray.emplace_back(one.Bindings);
    blob->BlobResDescDataArray.push_back({one.ResType, one.ResName});
  }
  return blob;
}

Blob<BlobAnimationClip> EntityDataCache::BuildAnimationClip(const AnimationClipData* clip) {
  if (!clip || !clip->Valid()) return nullptr;
  // The first lookup of a name makes an empty entry, which the last line fills through this
  // reference. A later clip of the same name gets the first one's blob, whatever it contains.
  Blob<BlobAnimationClip>& kept = clips[clip->Name()];
  if (kept) return kept;
  auto blob = std::make_shared<BlobAnimationClip>();
  clip->BuildBlob(*blob);
  return kept = blob;
}

std::string EntityDataCache::CheckMesh(const host::Mesh* mesh) {
  if (!mesh) return {};
  // Indices are baked as 16 bits. The largest mesh let through has 65535 vertices, so its highest
  // index is 65534.
  if (mesh->VertexCount() >= 65536) return Format("mesh {0} has too many vertices", mesh->Name());
  if (std::ssize(mesh->Uvs()) != mesh->VertexCount()) return Format("mesh {0} has no UVs", mesh->Name());
  return {};
}

void EntityDataCache::BuildMesh(const host::Mesh* mesh, BlobMesh& root) {
  if (!mesh) return;
  if (std::string problem = CheckMesh(mesh); !problem.empty()) throw std::invalid_argument(problem);
  auto positions = mesh->Vertices();
  auto uvs = mesh->Uvs();
  auto colors = mesh->Colors();
  root.Vertices.resize(positions.size());
  // CheckMesh has made sure that there is a UV for each position. Colours are optional: where
  // their count differs, every vertex is white.
  for (size_t i = 0; i < positions.size(); ++i)
    root.Vertices[i] = {positions[i], Vec2(uvs[i]),
                        colors.size() == positions.size() ? host::ToColor(colors[i]).Vector() : Vec4(1)};
  auto indices = mesh->Triangles();
  root.Indices.assign(indices.begin(), indices.end());
  root.BoundsExtent = mesh->Bounds().extents;
}

void EntityDataCache::ClearCache() {
  // Blobs still shared elsewhere live on; only the hold of this cache ends.
  curves.clear();
  clips.clear();
}

}  // namespace ECS
