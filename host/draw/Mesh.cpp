/*
 * Keeps vertices interleaved in one byte array described by layout_, with the indices of all
 * submeshes in one list, and brings both to the graphics processor. Setters change only this copy
 * and raise the stale flags; Ready uploads what the flags name when the mesh is drawn. Vertices
 * must be in place before indices, as indices are checked against the vertex count. Once the mesh
 * is marked as no longer readable, Ready also frees the vertex bytes.
 */
#include "host/draw/Mesh.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace host {

REGISTER(Mesh);

namespace {
size_t SizeOf(const VertexField& field) { return field.floats ? field.floats * sizeof(float) : sizeof(Color32); }

template <class Index>
void CheckIndices(std::span<const Index> indices, size_t vertices) {
  Index most = 0;
  for (Index index : indices) most = std::max(most, index);
  if (!indices.empty() && most >= vertices) throw std::out_of_range("an index of a vertex that isn't there");
}
}  // namespace

uint32_t Mesh::NextNumber() {
  static uint32_t last = 0;
  return ++last;
}

VertexPart Mesh::UvPart(int set) {
  if (set < 0 || set > 3) throw std::out_of_range("a mesh has four sets of texture coordinates");
  return VertexPart(int(VertexPart::Uv0) + set);
}

// Fields lie without gaps, so after a position and a normal of three floats each, a color starts
// at byte 24.
int Mesh::OffsetOf(VertexPart part, int* floats) const {
  size_t offset = 0;
  for (const VertexField& field : layout_) {
    if (field.part == part) {
      if (floats) *floats = field.floats;
      return int(offset);
    }
    offset += SizeOf(field);
  }
  return -1;
}

void Mesh::Vertices(std::span<const Vec3> positions) {
  // A new count zeroes the whole array, so the other parts must be set again; with the same count
  // they keep their values. The old indices are checked first, so that a throw leaves the mesh as
  // it was.
  if (int(positions.size()) != vertexCount_) {
    CheckIndices<uint32_t>(indices_, positions.size());
    vertexCount_ = int(positions.size());
    vertices_.assign(size_t(stride_) * positions.size(), 0);
  }
  SetPart(VertexPart::Position, 3, positions.data(), positions.size());
  boundsStale_ = true;
}

void Mesh::SetPart(VertexPart part, int floats, const void* data, size_t count) {
  if (int(count) != vertexCount_) throw std::invalid_argument("as many values as the mesh has vertices are needed");
  int oldFloats = 0, offset = OffsetOf(part, &oldFloats);
  VertexField field{part, uint8_t(floats)};
  if (offset < 0 || oldFloats != floats) {
    // Another layout: every vertex moves.
    std::vector<VertexField> layout;
    for (const VertexField& old : layout_)
      if (old.part != part) layout.push_back(old);
    // A part that is new or changes its width goes to the end. With position, normal and a uv of
    // two floats, widening the uv to four takes the stride from 32 to 40 bytes.
    layout.push_back(field);
    size_t stride = 0;
    for (const VertexField& one : layout) stride += SizeOf(one);
    std::vector<uint8_t> vertices(stride * count);
    size_t to = 0;
    for (const VertexField& one : layout) {
      // Offsets here are those of the old layout, which is why layout_ is replaced only after the
      // loop. The part being set isn't copied, as its values are written below.
      int from = one.part == part ? -1 : OffsetOf(one.part);
      if (from >= 0)
        for (size_t i = 0; i < count; ++i)
          std::memcpy(&vertices[i * stride + to], &vertices_[i * size_t(stride_) + size_t(from)], SizeOf(one));
      to += SizeOf(one);
    }
    layout_ = std::move(layout);
    vertices_ = std::move(vertices);
    stride_ = int(stride);
    layoutStale_ = true;
    offset = OffsetOf(part);
  }
  size_t size = SizeOf(field);
  for (size_t i = 0; i < count; ++i)
    std::memcpy(&vertices_[i * size_t(stride_) + size_t(offset)], static_cast<const uint8_t*>(data) + i * size, size);
  stale_ = true;
}

template <class T>
std::vector<T> Mesh::Part(VertexPart part) const {
  std::vector<T> values;
  int floats = 0, offset = OffsetOf(part, &floats);
  // The bytes are also gone once Ready has freed them, so an unreadable mesh then gives empty
  // lists.
  if (offset < 0 || vertices_.empty()) return values;
  values.resize(size_t(vertexCount_));
  // The stored part may be narrower than T, as a uv of two floats read as Vec4; only what is there
  // is copied.
  size_t size = std::min(sizeof(T), SizeOf({part, uint8_t(floats)}));
  for (size_t i = 0; i < values.size(); ++i)
    std::memcpy(static_cast<void*>(&values[i]), &vertices_[i * size_t(stride_) + size_t(offset)], size);
  return values;
}
std::vector<Vec3> Mesh::Vertices() const { return Part<Vec3>(VertexPart::Position); }
std::vector<Vec3> Mesh::Normals() const { return Part<Vec3>(VertexPart::Normal); }
std::vector<Vec4> Mesh::Tangents() const { return Part<Vec4>(VertexPart::Tangent); }
std::vector<Color32> Mesh::Colors() const { return Part<Color32>(VertexPart::Color); }
std::vector<Vec4> Mesh::Uvs(int set) const { return Part<Vec4>(UvPart(set)); }

void Mesh::BoneWeights(std::span<const Vec4> joints, std::span<const Vec4> weights) {
  if (joints.size() != weights.size()) throw std::invalid_argument("as many weights as joints are needed");
  // A plainer quality follows only the first ones.
  std::vector<Vec4> bones(joints.begin(), joints.end()), shares(weights.begin(), weights.end());
  // An insertion sort for each vertex that moves the bones along with their shares: 0.1, 0.6, 0.3,
  // 0 becomes 0.6, 0.3, 0.1, 0.
  for (size_t i = 0; i < bones.size(); ++i)
    for (int next = 1; next < 4; ++next)
      for (int k = next; k > 0 && shares[i][k] > shares[i][k - 1]; --k) {
        std::swap(shares[i][k], shares[i][k - 1]);
        std::swap(bones[i][k], bones[i][k - 1]);
      }
  SetPart(VertexPart::Joints, 4, bones.data(), bones.size());
  SetPart(VertexPart::Weights, 4, shares.data(), shares.size());
}

void Mesh::Indices(std::span<const int> indices, Topology topology, int submesh) {
  std::span<const uint32_t> given(reinterpret_cast<const uint32_t*>(indices.data()), indices.size());
  // A negative index reads as a huge unsigned number and so throws here too.
  CheckIndices(given, size_t(vertexCount_));
  // Submeshes missing up to this one are then added, empty and starting at the end of the list.
  if (submesh < 0 || submesh > 255) throw std::out_of_range("no such submesh");
  while (int(submeshes_.size()) <= submesh) submeshes_.push_back({uint32_t(indices_.size()), 0});
  Submesh& own = submeshes_[size_t(submesh)];
  auto at = indices_.erase(indices_.begin() + own.first, indices_.begin() + own.first + own.count);
  indices_.insert(at, given.begin(), given.end());
  // Later submeshes move by the change in length, so this must come before own.count is
  // overwritten. When the part shrinks, the unsigned difference wraps and the sum still comes out
  // right: from 9 to 3 indices, each start drops by 6.
  for (size_t i = size_t(submesh) + 1; i < submeshes_.size(); ++i) submeshes_[i].first += uint32_t(given.size()) - own.count;
  own.count = uint32_t(given.size());
  own.topology = topology;
  stale_ = true;
}

std::vector<int> Mesh::Triangles(int submesh) const {
  const Submesh& own = submeshes_.at(size_t(submesh));
  return {indices_.begin() + own.first, indices_.begin() + own.first + own.count};
}

// Drops all indices and submeshes but not the memory, and leaves the old bytes for the caller to
// overwrite. The pointer holds only until the vertices are resized again. stale_ isn't raised here
// but in Append, so a submesh has to follow the writing.
void* Mesh::Room(std::span<const VertexField> layout, size_t stride, size_t count) {
  size_t size = 0;
  for (const VertexField& field : layout) size += SizeOf(field);
  if (size != stride) throw std::invalid_argument("the layout doesn't match the vertices");
  if (!std::equal(layout.begin(), layout.end(), layout_.begin(), layout_.end())) {
    layout_.assign(layout.begin(), layout.end());
    stride_ = int(stride);
    layoutStale_ = true;
  }
  vertexCount_ = int(count);
  vertices_.resize(stride * count);
  indices_.clear();
  submeshes_.clear();
  boundsStale_ = true;
  return vertices_.data();
}

void Mesh::FillBytes(std::span<const VertexField> layout, const void* vertices, size_t stride, size_t count) {
  if (void* room = Room(layout, stride, count); count) std::memcpy(room, vertices, stride * count);
}

void Mesh::AddSubmesh(std::span<const uint16_t> indices, Topology topology) { Append(indices, topology); }
void Mesh::AddSubmesh(std::span<const uint32_t> indices, Topology topology) { Append(indices, topology); }

template <class Index>
void Mesh::Append(std::span<const Index> indices, Topology topology) {
  // Indices count from the mesh's first vertex, not from the submesh's.
  CheckIndices(indices, size_t(vertexCount_));
  submeshes_.push_back({uint32_t(indices_.size()), uint32_t(indices.size()), topology});
  indices_.insert(indices_.end(), indices.begin(), indices.end());
  stale_ = true;
}

void Mesh::Clear() {
  vertexCount_ = 0;
  vertices_.clear();
  indices_.clear();
  bindPoses_.clear();
  // One empty submesh remains, as in a new mesh. The layout stays too, so parts set earlier come
  // back as zeros when positions are given again.
  submeshes_.assign(1, {});
  bounds_ = {};
  boundsStale_ = false;
  readable_ = stale_ = true;
}

void Mesh::RecalculateNormals() {
  std::vector<Vec3> positions = Vertices(), normals(positions.size(), Vec3(0));
  for (const Submesh& part : submeshes_) {
    if (part.topology != Topology::Triangles) continue;
    // Left over indices that make no whole triangle are skipped: of 8, the last two.
    for (uint32_t i = part.first; i + 2 < part.first + part.count; i += 3) {
      uint32_t a = indices_[i], b = indices_[i + 1], c = indices_[i + 2];
      // As long as twice the area, so that large triangles count for more.
      Vec3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
      normals[a] += normal;
      normals[b] += normal;
      normals[c] += normal;
    }
  }
  for (Vec3& normal : normals) {
    float length = glm::length(normal);
    // Vertices in no triangle, or only in flat ones, have no direction and point up.
    normal = length > 0 ? normal / length : Vec3(0, 1, 0);
  }
  Normals(normals);
}

const Bounds& Mesh::Bounds() const {
  if (!boundsStale_) return bounds_;
  // Cleared before the early return, so a mesh without positions keeps empty bounds and isn't
  // searched again.
  boundsStale_ = false;
  bounds_ = {};
  int offset = OffsetOf(VertexPart::Position);
  if (offset < 0 || vertices_.empty()) return bounds_;
  Vec3 min(INFINITY), max(-INFINITY);
  for (size_t at = size_t(offset); at < vertices_.size(); at += size_t(stride_)) {
    Vec3 position;
    std::memcpy(&position, &vertices_[at], sizeof position);
    min = glm::min(min, position);
    max = glm::max(max, position);
  }
  return bounds_ = host::Bounds::Between(min, max);
}

GpuId Mesh::Ready(Gpu& gpu) {
  // Ids from another age mean nothing to this Gpu, so they are forgotten rather than dropped, and
  // everything is made anew.
  if (age_ != Gpu::Age()) {
    id_ = buffer_ = indexBuffer_ = 0;
    age_ = Gpu::Age();
    stale_ = layoutStale_ = true;
  }
  // Where the bytes were freed after an upload, the buffer holds the only copy and must not be
  // filled with nothing.
  if (stale_ && !(vertices_.empty() && buffer_ && !readable_)) {
    if (!buffer_) {
      buffer_ = gpu.MakeBuffer();
      indexBuffer_ = gpu.MakeBuffer();
    }
    gpu.FillBuffer(buffer_, BufferUse::Vertices, vertices_.data(), vertices_.size());
    if (HasWideIndices()) {
      gpu.FillBuffer(indexBuffer_, BufferUse::Indices, indices_.data(), indices_.size() * sizeof(uint32_t));
    } else {
      // Shared by all meshes, so that its memory is reused. 16 bits are enough, as 65536 vertices
      // have 65535 as their highest index.
      static std::vector<uint16_t> narrow;
      narrow.assign(indices_.begin(), indices_.end());
      gpu.FillBuffer(indexBuffer_, BufferUse::Indices, narrow.data(), narrow.size() * sizeof(uint16_t));
    }
    stale_ = false;
  }
  // Comes after the upload, which makes the buffers that the vertex setup refers to.
  if (layoutStale_) {
    gpu.DropVertices(id_);
    GpuAttribute attributes[8];
    size_t count = 0, offset = 0;
    for (const VertexField& field : layout_) {
      attributes[count++] = {uint8_t(field.part), field.floats, uint16_t(offset)};
      offset += SizeOf(field);
    }
    id_ = gpu.MakeVertices(buffer_, indexBuffer_, {attributes, count}, stride_);
    layoutStale_ = false;
  }
  if (!readable_ && !vertices_.empty()) {
    // Bounds still to be worked out need the positions, so this comes before they go. The swap
    // gives the memory back, which clear would not.
    Bounds();
    std::vector<uint8_t>().swap(vertices_);
  }
  return id_;
}

void Mesh::OnDestroyed() {
  Gpu* gpu = Gpu::Current();
  // Ids of another age may by now name something else, so they are left alone.
  if (!gpu || age_ != Gpu::Age()) return;
  gpu->DropVertices(id_);
  gpu->DropBuffer(buffer_);
  gpu->DropBuffer(indexBuffer_);
}

}  // namespace host
