#include "host/draw/DrawList.h"

#include <algorithm>
#include <bit>

#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"
#include "host/draw/ShaderVariant.h"

namespace host {
namespace {

constexpr int kLastOpaque = 2500;
constexpr int kWorldFloats = 16;

// Buffers that every camera fills anew. They belong to the graphics processor in use.
struct Stream {
  int age = 0;
  GpuId instances = 0, sprites = 0, spriteIndices = 0, spriteVertices = 0;
  size_t indexedSprites = 0;

  void Ready(Gpu& gpu, size_t spriteCount) {
    if (age != Gpu::Age()) {
      *this = {Gpu::Age(), gpu.MakeBuffer(), gpu.MakeBuffer(), gpu.MakeBuffer()};
      const GpuAttribute layout[] = {{uint8_t(VertexPart::Position), 3, offsetof(SpriteVertex, position)},
                                     {uint8_t(VertexPart::Color), 0, offsetof(SpriteVertex, color)},
                                     {uint8_t(VertexPart::Uv0), 2, offsetof(SpriteVertex, uv)}};
      spriteVertices = gpu.MakeVertices(sprites, spriteIndices, layout, sizeof(SpriteVertex));
    }
    if (spriteCount <= indexedSprites) return;
    indexedSprites = std::bit_ceil(std::max<size_t>(spriteCount, 256));
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < indexedSprites; ++i)
      for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
    gpu.FillBuffer(spriteIndices, BufferUse::Indices, indices.data(), indices.size() * sizeof(uint32_t));
  }
} stream;

}  // namespace

void DrawList::Begin(const Renderer& renderer, int layer, float distance) {
  Begin(renderer.SortingLayer(), renderer.SortingOrder(), layer, distance);
  properties_ = renderer.GetPropertyBlock();
}

void DrawList::Begin(int sortingLayer, int sortingOrder, int layer, float distance) {
  Begin(nullptr, layer, distance);
  order_ = uint64_t(std::clamp(sortingLayer, -128, 127) + 128) << 56 |
           uint64_t(std::clamp(sortingOrder, -32768, 32767) + 32768) << 40;
}

void DrawList::Begin(const PropertyBlock* properties, int layer, float distance) {
  order_ = uint64_t(128) << 56 | uint64_t(32768) << 40;
  properties_ = properties, layer_ = uint8_t(layer);
  // The bits of a positive float sort like the float.
  distance_ = std::bit_cast<uint32_t>(std::max(distance, 0.0f)) >> 4;
}

void DrawList::Add(const Item& item, uint32_t meshNumber) {
  // Sorting layer 8 bits, order 16, queue 13; then opaque things side by side with their like, others from far to near.
  uint64_t rest = item.queue <= kLastOpaque ? uint64_t(item.material->Number() & 0x3fff) << 13 | (meshNumber & 0x1fff)
                                            : 0x7ffffffu - distance_;
  keys_.push_back({order_ | uint64_t(item.queue) << 27 | rest, uint32_t(items_.size())});
  items_.push_back(item);
}

void DrawList::AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, Texture* texture) {
  if (worlds.empty() || submesh >= mesh.SubmeshCount() || !mesh.IndexCount(submesh)) return;
  Add({&mesh, worlds.data(), &material, properties_, texture, uint32_t(worlds.size()),
       uint16_t(std::clamp(material.RenderQueue(), 0, 8191)), uint8_t(submesh), layer_},
      mesh.Number());
}

void DrawList::AddSprite(const SpriteVertex* corners, Texture* texture, Material& material) {
  Add({nullptr, corners, &material, properties_, texture, 1, uint16_t(std::clamp(material.RenderQueue(), 0, 8191)), 0, layer_}, 0);
}

void DrawList::AddOwn(OwnDrawing& drawing, int queue) {
  keys_.push_back({order_ | uint64_t(queue) << 27 | (0x7ffffffu - distance_), uint32_t(items_.size())});
  items_.push_back({.queue = uint16_t(queue), .layer = layer_, .own = &drawing});
}

// By one byte after the other, the lowest first; equal keys stay in the order they came.
void DrawList::Sort() {
  uint64_t all = ~0ull, any = 0;
  bool sorted = true;
  uint64_t last = 0;
  for (const Key& key : keys_) {
    all &= key.order, any |= key.order;
    sorted &= key.order >= last;
    last = key.order;
  }
  if (sorted) return;
  spare_.resize(keys_.size());
  for (int shift = 0; shift < 64; shift += 8) {
    if (!(((any ^ all) >> shift) & 255)) continue;
    uint32_t places[256] = {}, place = 0;
    for (const Key& key : keys_) ++places[key.order >> shift & 255];
    for (uint32_t& count : places) place += std::exchange(count, place);
    for (const Key& key : keys_) spare_[places[key.order >> shift & 255]++] = key;
    keys_.swap(spare_);
  }
}

void DrawList::WriteInstances(const Item& item, const Material& material, const ShaderVariant& variant) {
  auto* worlds = static_cast<const Mat4*>(item.data);
  size_t stride = kWorldFloats + variant.instanced.size() * 4, at = instances_.size();
  instances_.resize(at + stride * item.instances);
  for (uint32_t i = 0; i < item.instances; ++i) std::memcpy(&instances_[at + i * stride], &worlds[i], sizeof(Mat4));
  for (size_t value = 0; value < variant.instanced.size(); ++value) {
    const PropertyBlock* owner = item.properties;
    const PropertyBlock::Entry* entry = nullptr;
    for (const PropertyBlock* place : {item.properties, static_cast<const PropertyBlock*>(&material), static_cast<const PropertyBlock*>(&Shader::Globals())})
      if (!entry && place && (entry = place->Find(variant.instanced[value]))) owner = place;
    for (uint32_t i = 0; i < item.instances; ++i) {
      float* to = &instances_[at + i * stride + kWorldFloats + value * 4];
      if (!entry || !entry->floats || !entry->count) continue;
      // A single value holds for every instance.
      const float* from = owner->Floats(*entry) + std::min(i, entry->count - 1) * entry->floats;
      std::copy_n(from, std::min<size_t>(entry->floats, 4), to);
    }
  }
}

void DrawList::Draw(Gpu& gpu, const RenderFilter& filter) {
  batches_.clear(), instances_.clear(), sprites_.clear();
  const Item* last = nullptr;
  const Material* variantOf = nullptr;
  ShaderVariant* variant = nullptr;
  for (const Key& key : keys_) {
    const Item& item = items_[key.item];
    if (item.queue < filter.firstQueue || item.queue > filter.lastQueue || !(filter.layers >> item.layer & 1)) continue;
    if (item.own) {
      if (!filter.overrideMaterial) batches_.push_back({&item});
      last = nullptr;
      continue;
    }
    Material* material = filter.overrideMaterial ? filter.overrideMaterial : item.material;
    if (material != variantOf) {
      Shader* shader = material->Shader();
      variant = shader ? shader->Variant(gpu, *material) : nullptr;
      variantOf = material;
    }
    if (!variant || !variant->program) continue;
    const PropertyBlock* properties = item.properties && variant->NeedsOwnDraw(*item.properties) ? item.properties : nullptr;
    bool joins = last && last->mesh == item.mesh && last->submesh == item.submesh && last->texture == item.texture &&
                 batches_.back().material == material && batches_.back().properties == properties;
    if (!joins)
      batches_.push_back({&item, material, variant, properties,
                          item.mesh ? instances_.size() * sizeof(float) : sprites_.size() / 4, 0});
    batches_.back().count += item.instances;
    if (item.mesh) {
      WriteInstances(item, *material, *variant);
    } else {
      auto* corners = static_cast<const SpriteVertex*>(item.data);
      sprites_.insert(sprites_.end(), corners, corners + 4);
    }
    last = &item;
  }
  if (batches_.empty()) return;

  stream.Ready(gpu, sprites_.size() / 4);
  if (!sprites_.empty())
    gpu.FillBuffer(stream.sprites, BufferUse::Vertices, sprites_.data(), sprites_.size() * sizeof(SpriteVertex));
  if (!instances_.empty())
    gpu.FillBuffer(stream.instances, BufferUse::Vertices, instances_.data(), instances_.size() * sizeof(float));
  for (const Batch& batch : batches_) {
    if (batch.first->own) {
      batch.first->own->Draw(gpu);
      continue;
    }
    Mesh* mesh = batch.first->mesh;
    GpuId vertices = mesh ? mesh->Ready(gpu) : stream.spriteVertices;
    batch.variant->Use(gpu, *batch.material, batch.properties, batch.first->texture);
    gpu.UseVertices(vertices);
    if (!mesh) {
      gpu.Draw(Topology::Triangles, true, batch.start * 6, batch.count * 6, 1);
      continue;
    }
    GpuAttribute layout[4 + kMostInstanceValues];
    size_t parts = 4 + batch.variant->instanced.size();
    for (size_t i = 0; i < parts; ++i) layout[i] = {uint8_t(kWorldLocation + i), 4, uint16_t(i * sizeof(Vec4))};
    gpu.UseInstances(stream.instances, batch.start, {layout, parts}, int(parts * sizeof(Vec4)));
    const Mesh::Submesh& part = mesh->SubmeshAt(batch.first->submesh);
    gpu.Draw(part.topology, mesh->HasWideIndices(), part.first, part.count, int(batch.count));
  }
}

}  // namespace host
