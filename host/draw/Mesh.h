#pragma once
#include <span>
#include <vector>

#include "host/draw/Gpu.h"
#include "host/objects/Object.h"

namespace host {

// What a vertex can hold. Shaders read position, normal, tangent, color, uv0 to uv3. A skinned mesh has joints and
// weights in place of the last two.
enum class VertexPart : uint8_t { Position, Normal, Tangent, Color, Uv0, Uv1, Uv2, Uv3, Joints = Uv2, Weights = Uv3 };
// `floats` floats, or a Color32 for 0.
struct VertexField {
  VertexPart part;
  uint8_t floats;
  bool operator==(const VertexField&) const = default;
};

// Triangles, lines or points. Front faces are wound clockwise. Made with new, ended with Destroy.
class Mesh : public Object {
  DESCRIBE(Mesh, Object)

 public:
  // Part by part. The positions come first: they set the number of vertices, and the others must be as many.
  void Vertices(std::span<const Vec3> positions);
  void Normals(std::span<const Vec3> normals) { SetPart(VertexPart::Normal, 3, &normals.data()->x, normals.size()); }
  void Tangents(std::span<const Vec4> tangents) { SetPart(VertexPart::Tangent, 4, &tangents.data()->x, tangents.size()); }
  void Colors(std::span<const Color32> colors) { SetPart(VertexPart::Color, 0, colors.data(), colors.size()); }
  void Uvs(std::span<const Vec2> uvs, int set = 0) { SetPart(UvPart(set), 2, &uvs.data()->x, uvs.size()); }
  void Uvs(std::span<const Vec4> uvs, int set) { SetPart(UvPart(set), 4, &uvs.data()->x, uvs.size()); }
  // For each vertex the numbers of four bones and how much it follows each; stored with the heaviest first.
  void BoneWeights(std::span<const Vec4> joints, std::span<const Vec4> weights);
  // For each bone, from the mesh's space into the bone's.
  const std::vector<Mat4>& BindPoses() const { return bindPoses_; }
  void BindPoses(std::vector<Mat4> poses) { bindPoses_ = std::move(poses); }
  // Copies; empty where the mesh has no such part.
  std::vector<Vec3> Vertices() const;
  std::vector<Vec3> Normals() const;
  std::vector<Vec4> Tangents() const;
  std::vector<Color32> Colors() const;
  std::vector<Vec4> Uvs(int set = 0) const;
  std::vector<Vec4> Joints() const { return Uvs(2); }
  std::vector<Vec4> Weights() const { return Uvs(3); }

  // Three a triangle. Indices of vertices that aren't there throw.
  void Triangles(std::span<const int> indices, int submesh = 0) { Indices(indices, Topology::Triangles, submesh); }
  void Indices(std::span<const int> indices, Topology topology, int submesh = 0);
  std::vector<int> Triangles(int submesh = 0) const;
  int SubmeshCount() const { return int(submeshes_.size()); }

  // Whole vertices at once, for meshes that are built anew each frame; allocates nothing once it has grown. The fields
  // lie in `vertices` in this order without gaps. One submesh; add more with AddSubmesh.
  template <class Vertex>
  void Fill(std::span<const VertexField> layout, std::span<const Vertex> vertices, std::span<const uint32_t> indices,
            Topology topology = Topology::Triangles) {
    FillBytes(layout, vertices.data(), sizeof(Vertex), vertices.size());
    AddSubmesh(indices, topology);
  }
  template <class Vertex>
  void Fill(std::span<const VertexField> layout, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
            Topology topology = Topology::Triangles) {
    FillBytes(layout, vertices.data(), sizeof(Vertex), vertices.size());
    AddSubmesh(indices, topology);
  }
  // The same without a copy: write the vertices that it gives, on any thread, and only then add submeshes.
  template <class Vertex>
  std::span<Vertex> Refill(std::span<const VertexField> layout, size_t count) {
    return {static_cast<Vertex*>(Room(layout, sizeof(Vertex), count)), count};
  }
  void AddSubmesh(std::span<const uint16_t> indices, Topology topology = Topology::Triangles);
  void AddSubmesh(std::span<const uint32_t> indices, Topology topology = Topology::Triangles);

  int VertexCount() const { return vertexCount_; }
  int IndexCount() const { return int(indices_.size()); }
  int IndexCount(int submesh) const { return int(submeshes_.at(size_t(submesh)).count); }
  // False once the content was given to the graphics processor alone.
  bool IsReadable() const { return readable_; }
  void MarkNoLongerReadable() { readable_ = false; }
  void Clear();

  void RecalculateNormals();
  // Of all vertices, worked out when asked for after a change; or set by hand.
  const host::Bounds& Bounds() const;
  void Bounds(const host::Bounds& bounds) {
    bounds_ = bounds;
    boundsStale_ = false;
  }

  // For drawing.
  struct Submesh {
    uint32_t first = 0, count = 0;
    Topology topology = Topology::Triangles;
  };
  const Submesh& SubmeshAt(int index) const { return submeshes_[size_t(index)]; }
  GpuId Ready(Gpu& gpu);
  bool HasWideIndices() const { return vertexCount_ > 65536; }
  uint32_t Number() const { return number_; }

 protected:
  void OnDestroyed() override;

 private:
  static VertexPart UvPart(int set);
  void SetPart(VertexPart part, int floats, const void* data, size_t count);
  void* Room(std::span<const VertexField> layout, size_t stride, size_t count);
  void FillBytes(std::span<const VertexField> layout, const void* vertices, size_t stride, size_t count);
  template <class Index>
  void Append(std::span<const Index> indices, Topology topology);
  // Offset of a part in a vertex, or -1.
  int OffsetOf(VertexPart part, int* floats = nullptr) const;
  template <class T>
  std::vector<T> Part(VertexPart part) const;

  std::vector<VertexField> layout_;
  std::vector<uint8_t> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<Submesh> submeshes_{1};
  std::vector<Mat4> bindPoses_;
  int vertexCount_ = 0, stride_ = 0;
  mutable host::Bounds bounds_;
  mutable bool boundsStale_ = false;
  bool readable_ = true, stale_ = true, layoutStale_ = true;
  uint32_t number_ = NextNumber();
  static uint32_t NextNumber();
  GpuId buffer_ = 0, indexBuffer_ = 0, id_ = 0;
  int age_ = 0;
};

}  // namespace host
