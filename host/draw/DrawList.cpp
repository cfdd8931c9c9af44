#include "host/draw/DrawList.h"

#include <algorithm>
#include <bit>

#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"
#include "host/draw/ShaderVariant.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

constexpr int kLastOpaque = 2500;
constexpr int kWorldFloats = 16;

}  // namespace

void DrawList::BeginSeen(const Renderer& renderer, float distance) {
  Begin(renderer.SortingLayer(), renderer.SortingOrder(), renderer.gameObject()->Layer(), distance);
  properties_ = renderer.GetPropertyBlock();
}

void DrawList::Begin(int sortingLayer, int sortingOrder, int layer, float distance) {
  Begin(nullptr, layer, distance);
  order_ = uint64_t(std::clamp(sortingLayer, -128, 127) + 128) << 56 | uint64_t(std::clamp(sortingOrder, -32768, 32767) + 32768)
                                                                           << 40;
}

void DrawList::Begin(const PropertyBlock* properties, int layer, float distance) {
  order_ = uint64_t(128) << 56 | uint64_t(32768) << 40;
  properties_ = properties, layer_ = uint8_t(layer);
  // The bits of a positive float sort like the float.
  distance_ = std::bit_cast<uint32_t>(std::max(distance, 0.0f)) >> 4;
}

DrawList::Item& DrawList::Add(Material& material, Texture* texture, uint32_t meshNumber) {
  // Sorting layer 8 bits, order 16, queue 13; then opaque things side by side with their like, others from far to near.
  uint64_t queue = uint64_t(std::clamp(material.RenderQueue(), 0, 8191));
  uint64_t rest =
      queue <= kLastOpaque ? uint64_t(material.Number() & 0x3fff) << 13 | (meshNumber & 0x1fff) : 0x7ffffffu - distance_;
  Key& key = keys_.emplace_back();
  key.order = order_ | queue << 27 | rest, key.item = uint32_t(items_.size());
  Item& item = items_.emplace_back();
  item.material = &material, item.texture = texture, item.properties = properties_;
  item.queue = uint16_t(queue), item.layer = layer_;
  return item;
}

void DrawList::AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, Texture* texture) {
  if (worlds.empty() || submesh < 0 || submesh >= mesh.SubmeshCount() || !mesh.IndexCount(submesh)) return;
  Item& item = Add(material, texture, mesh.Number());
  item.mesh = &mesh, item.submesh = uint8_t(submesh);
  item.worlds = worlds.data(), item.instances = uint32_t(worlds.size());
}

SpriteVertex* DrawList::AddSprite(Texture* texture, Material& material) {
  Add(material, texture, 0).sprite = uint32_t(corners_);
  corners_ += 4;
  if (corners_ > sprites_.size()) sprites_.resize(corners_ * 2);
  buffers_.spritesStale = true;
  return &sprites_[corners_ - 4];
}

void DrawList::AddOwn(OwnDrawing& drawing, int queue) {
  keys_.push_back({order_ | uint64_t(queue) << 27 | (0x7ffffffu - distance_), uint32_t(items_.size())});
  Item& item = items_.emplace_back();
  item.own = &drawing, item.queue = uint16_t(queue), item.layer = layer_;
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
  spare_.reserve(keys_.capacity());  // grows as seldom, when a camera turns and sees more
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
  size_t stride = kWorldFloats + variant.instanced.size() * 4, at = instances_.size();
  instances_.resize(at + stride * item.instances);
  for (uint32_t i = 0; i < item.instances; ++i) std::memcpy(&instances_[at + i * stride], &item.worlds[i], sizeof(Mat4));
  for (size_t value = 0; value < variant.instanced.size(); ++value) {
    const PropertyBlock* owner = item.properties;
    const PropertyBlock::Entry* entry = nullptr;
    for (const PropertyBlock* place :
         {item.properties, static_cast<const PropertyBlock*>(&material), static_cast<const PropertyBlock*>(&Shader::Globals())})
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

void DrawList::FillBuffers(Gpu& gpu) {
  if (buffers_.age != Gpu::Age()) {
    buffers_ = {Gpu::Age(), gpu.MakeBuffer(), gpu.MakeBuffer(), gpu.MakeBuffer()};
    const GpuAttribute layout[] = {{uint8_t(VertexPart::Position), 3, offsetof(SpriteVertex, position)},
                                   {uint8_t(VertexPart::Color), 0, offsetof(SpriteVertex, color)},
                                   {uint8_t(VertexPart::Uv0), 2, offsetof(SpriteVertex, uv)}};
    buffers_.spriteVertices = gpu.MakeVertices(buffers_.sprites, buffers_.spriteIndices, layout, sizeof(SpriteVertex));
  }
  if (!instances_.empty())
    gpu.FillBuffer(buffers_.instances, BufferUse::Vertices, instances_.data(), instances_.size() * sizeof(float));
  if (!cornerIndices_) return;
  if (buffers_.indicesSent < cornerIndices_) {
    gpu.FillBuffer(buffers_.spriteIndices, BufferUse::Indices, spriteIndices_.data(), cornerIndices_ * sizeof(uint32_t));
    buffers_.indicesSent = cornerIndices_;
  }
  if (buffers_.spritesStale)
    gpu.FillBuffer(buffers_.sprites, BufferUse::Vertices, sprites_.data(), corners_ * sizeof(SpriteVertex));
  buffers_.spritesStale = false;
}

void DrawList::Draw(Gpu& gpu, const RenderFilter& filter) {
  batches_.clear(), instances_.clear();
  cornerIndices_ = 0;
  if (spriteIndices_.size() < sprites_.size() / 4 * 6) spriteIndices_.resize(sprites_.size() / 4 * 6);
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
      batches_.push_back({&item, material, variant, properties, item.mesh ? instances_.size() * sizeof(float) : cornerIndices_, 0});
    if (item.mesh) {
      WriteInstances(item, *material, *variant);
      batches_.back().count += item.instances;
    } else {
      // Most frames keep the order of the last.
      uint32_t* to = &spriteIndices_[cornerIndices_];
      if (*to != item.sprite || cornerIndices_ >= buffers_.indicesSent) {
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) *to++ = item.sprite + corner;
        buffers_.indicesSent = std::min(buffers_.indicesSent, cornerIndices_);
      }
      cornerIndices_ += 6;
      batches_.back().count += 6;
    }
    last = &item;
  }
  if (batches_.empty()) return;

  FillBuffers(gpu);
  for (const Batch& batch : batches_) {
    if (batch.first->own) {
      batch.first->own->Draw(gpu);
      continue;
    }
    Mesh* mesh = batch.first->mesh;
    GpuId vertices = mesh ? mesh->Ready(gpu) : buffers_.spriteVertices;
    batch.variant->Use(gpu, *batch.material, batch.properties, batch.first->texture);
    gpu.UseVertices(vertices);
    if (!mesh) {
      gpu.Draw(Topology::Triangles, true, batch.start, batch.count, 1);
      continue;
    }
    GpuAttribute layout[4 + kMostInstanceValues];
    size_t parts = 4 + batch.variant->instanced.size();
    for (size_t i = 0; i < parts; ++i) layout[i] = {uint8_t(kWorldLocation + i), 4, uint16_t(i * sizeof(Vec4))};
    gpu.UseInstances(buffers_.instances, batch.start, {layout, parts}, int(parts * sizeof(Vec4)));
    const Mesh::Submesh& part = mesh->SubmeshAt(batch.first->submesh);
    gpu.Draw(part.topology, mesh->HasWideIndices(), part.first, part.count, int(batch.count));
  }
}

}  // namespace host
