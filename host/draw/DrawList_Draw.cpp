/*
 * Turns the list's ordered keys into batches and sends them to the GPU. Draw first runs
 * MakeBatches, which picks the items that a filter lets through, finds their shader variants and
 * joins neighbours that look alike, writing instance data and sprite indices as it goes.
 * FillBuffers then uploads what the GPU lacks, and only after that can the batches be drawn, since
 * they refer to places in those buffers. instanceEnd_ and cornerIndices_ mark how much this call
 * has written.
 */
#include <algorithm>

#include "host/draw/DrawList.h"
#include "host/draw/DrawStats.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/light/SceneLight.h"

namespace host {
namespace {

bool Chooses(const RenderFilter& filter, const Shader* shader) {
  static const PropertyId usual[] = {"UniversalForward", "SRPDefaultUnlit", "LightweightForward"};
  std::span<const PropertyId> tags = filter.shaderTags.empty() ? usual : filter.shaderTags;
  return shader && std::ranges::find(tags, shader->Tag()) != tags.end();
}

bool Hides(const PropertyBlock* values) {
  if (!values) return false;
  static const PropertyId share = "_HidePercent";
  return values->GetFloat(share) > 0;
}

}  // namespace

// Shadow views stop at skinning and the caster bit, so items that differ only in their light can
// share a variant there.
uint32_t DrawList::FeaturesOf(const Lit& lit, int queue) const {
  uint32_t features = lit.boneCount ? uint32_t(kSkinned) : 0;
  if (view_.forShadows) return features | kShadowCaster;
  return light_ ? features | light_->Features(lit.own, lit.lamps, lit.receives, queue > kLastOpaqueQueue) : features;
}

void DrawList::WriteInstances(const Item& item, const Material& material, const ShaderVariant& variant) {
  const size_t size = variant.instanceSize, start = instanceEnd_;
  instanceEnd_ += size * item.instances;
  // Grows to twice the need: 30 vectors wanted in an array of 20 make it 60. The resize may move
  // the array, so first is taken after it, and batches keep offsets instead of pointers.
  if (instanceEnd_ > instances_.size()) instances_.resize(instanceEnd_ * 2);
  Vec4* const first = &instances_[start];
  for (uint32_t i = 0; i < item.instances; ++i) {
    Vec4* const one = first + i * size;
    WriteWorld(one, WorldOf(item, i));
    // The array is reused without being cleared, so values that WriteValues leaves out must not
    // keep what an earlier draw put there.
    std::fill(one + kWorldRows, one + size, Vec4(0));
  }
  variant.WriteValues(first, item.instances, item.properties, material);
}

void DrawList::WriteCorners(const Item& item) {
  for (uint32_t first = item.first; first < item.first + 4 * item.instances; first += 4, cornerIndices_ += 6) {
    // Most frames keep the order of the last.
    uint32_t* to = &spriteIndices_[cornerIndices_];
    // The first index settles the other five: 8 stands for 8, 9, 10, 8, 10, 11. A match counts
    // only below indicesSent, because a slot not yet written holds 0 and would pass for the sprite
    // at corner 0.
    if (*to == first && cornerIndices_ < buffers_.indicesSent) continue;
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) *to++ = first + corner;
    buffers_.indicesSent = std::min(buffers_.indicesSent, cornerIndices_);
  }
}

// The item's own shader must carry a wanted tag, even when an override material then does the
// drawing. Where the tag doesn't fit or there is no program, the variant stays null and
// MakeBatches skips the item.
DrawList::Look DrawList::LookOf(Gpu& gpu, const Item& item, bool hides, const RenderFilter& filter) const {
  Look look{filter.overrideMaterial ? filter.overrideMaterial : item.material, nullptr, lits_[item.lit]};
  Shader* shader = Chooses(filter, item.material->Shader()) ? look.material->Shader() : nullptr;
  if (!shader) return look;
  const uint32_t features = FeaturesOf(look.lit, item.queue) | (hides || Hides(look.material) ? uint32_t(kHiding) : 0);
  ShaderVariant* variant = shader->Variant(gpu, *look.material, features);
  if (variant->program) look.variant = variant;
  // Light doesn't keep apart what it doesn't reach.
  if (!variant->lit) look.lit = {.bones = look.lit.bones, .boneCount = look.lit.boneCount, .twoSided = look.lit.twoSided};
  return look;
}

// sameLight spares comparing the lights when the item before had the same material, light and
// hiding, for then the open batch already has this look's light.
bool DrawList::Joins(const Item& item, const Look& look, const PropertyBlock* properties, const Batch& batch, bool sameLight) {
  const Item& first = *batch.first;
  return first.mesh == item.mesh && first.submesh == item.submesh && first.texture == item.texture &&
         batch.material == look.material && batch.variant == look.variant && batch.properties == properties &&
         (sameLight || batch.lit == look.lit);
}

void DrawList::MakeBatches(Gpu& gpu, const RenderFilter& filter) {
  batches_.clear();
  instanceEnd_ = cornerIndices_ = 0;
  if (spriteIndices_.size() < sprites_.size() / 4 * 6) spriteIndices_.resize(sprites_.size() / 4 * 6);
  const Item* known = nullptr;  // whose look that is
  Look look{};
  bool hides = false, open = false;  // open: the last batch may go on
  for (const Key& key : keys_) {
    const Item& item = items_[key.item];
    if (item.queue < filter.firstQueue || item.queue > filter.lastQueue || !(filter.layers >> item.layer & 1)) continue;
    if (item.own) {
      // An override material can't be applied to things that draw themselves, so it leaves them
      // out. Either way the open batch ends here: a later item joining it would be drawn before
      // this one.
      if (!filter.overrideMaterial) batches_.push_back({{}, &item});
      open = false;
      continue;
    }
    const bool hid = hides;
    hides = Hides(item.properties);
    const bool alike = known && known->material == item.material && known->lit == item.lit && hides == hid;
    if (!alike) look = LookOf(gpu, item, hides, filter);
    known = &item;
    if (!look.variant) continue;
    // Sprites have no instances that could bring values along.
    const bool ownValues =
        item.properties && (look.variant->NeedsOwnDraw(*item.properties) || (!item.mesh && !look.variant->instanced.empty()));
    // Null when the instance data can carry the values, and then items with different blocks may
    // share a batch. Otherwise only items with the very same block join.
    const PropertyBlock* properties = ownValues ? item.properties : nullptr;
    // open is asked first, as batches_ may still be empty. A batch's start is read before the item
    // is written: a byte offset into the instances for meshes, a count of indices for sprites.
    if (!open || !Joins(item, look, properties, batches_.back(), alike))
      batches_.push_back({look, &item, properties, item.mesh ? instanceEnd_ * sizeof(Vec4) : cornerIndices_, 0});
    open = true;
    if (item.mesh) WriteInstances(item, *look.material, *look.variant);
    else WriteCorners(item);
    batches_.back().count += item.mesh ? item.instances : 6 * item.instances;
  }
}

void DrawList::FillBuffers(Gpu& gpu) {
  // Buffers belong to one age of the GPU and are made again when it changes. The assignment also
  // puts fields it doesn't list back to their defaults.
  if (buffers_.age != Gpu::Age()) {
    buffers_ = {Gpu::Age(), gpu.MakeBuffer(), gpu.MakeBuffer(), gpu.MakeBuffer()};
    const GpuAttribute layout[] = {{uint8_t(VertexPart::Position), 3, offsetof(SpriteVertex, position)},
                                   {uint8_t(VertexPart::Color), 0, offsetof(SpriteVertex, color)},
                                   {uint8_t(VertexPart::Uv0), 2, offsetof(SpriteVertex, uv)}};
    buffers_.spriteVertices = gpu.MakeVertices(buffers_.sprites, buffers_.spriteIndices, layout, sizeof(SpriteVertex));
  }
  if (instanceEnd_) gpu.FillBuffer(buffers_.instances, BufferUse::Vertices, instances_.data(), instanceEnd_ * sizeof(Vec4));
  // spritesStale stays set when no sprites are drawn, so the corners still go up with the first
  // draw that has some.
  if (!cornerIndices_) return;
  if (buffers_.indicesSent < cornerIndices_) {
    gpu.FillBuffer(buffers_.spriteIndices, BufferUse::Indices, spriteIndices_.data(), cornerIndices_ * sizeof(uint32_t));
    buffers_.indicesSent = cornerIndices_;
  }
  if (buffers_.spritesStale)
    gpu.FillBuffer(buffers_.sprites, BufferUse::Vertices, sprites_.data(), corners_ * sizeof(SpriteVertex));
  buffers_.spritesStale = false;
}

void DrawList::UseMaterial(Gpu& gpu, const Batch& batch) {
  const Lit& lit = batch.lit;
  values_.Clear();
  if (lit.own || lit.lamps || lit.sunless) light_->Describe(lit.own, lit.lamps, lit.sunless, values_);
  if (lit.boneCount) {
    static const PropertyId rowsId = "_BoneRows", usedId = "_BonesUsed";
    Vec4 rows[kMostBones * kWorldRows] = {};
    for (size_t i = 0; i < lit.boneCount; ++i) WriteWorld(rows + i * kWorldRows, lit.bones[i]);
    values_.SetVectorArray(rowsId, rows);
    int used = RenderQuality::Current().skinWeights;
    // Marks how many weights a vertex may use: two give {1, 1, 0, 0}. The first is always on.
    values_.SetVector(usedId, {1, used > 1, used > 2, used > 3});
  }
  batch.variant->Use(gpu, *batch.material, batch.properties, batch.first->texture, values_.IsEmpty() ? nullptr : &values_);
  RenderState state = StateOf(*batch.material);
  if (view_.forShadows) {
    // A slanted surface would shade itself across the pixels that one look into the map takes in.
    float slope = light_->SoftShadows() ? 2.2f : 1.3f;
    state = {.cull = lit.twoSided ? uint8_t(0) : state.cull, .colorMask = 0, .offsetFactor = slope, .offsetUnits = 2};
  }
  gpu.UseState(state);
}

void DrawList::Draw(Gpu& gpu, const RenderFilter& filter) {
  MakeBatches(gpu, filter);
  if (batches_.empty()) return;
  FillBuffers(gpu);
  bool instancing = RenderQuality::Current().instancing;
  DrawStats& stats = DrawStats::Counting();
  const Material* before = nullptr;
  for (const Batch& batch : batches_) {
    if (batch.first->own) {
      batch.first->own->Draw(gpu);
      continue;
    }
    Mesh* mesh = batch.first->mesh;
    GpuId vertices = mesh ? mesh->Ready(gpu) : buffers_.spriteVertices;
    // Sprites count as one thing because their count is in indices. Five instances of a mesh are
    // one draw with four saved, or five draws with none saved when instancing is off.
    int things = mesh ? int(batch.count) : 1, draws = instancing ? 1 : things;
    stats.draws += draws;
    stats.savedByBatching += things - draws;
    stats.materialChanges += batch.material != before;
    before = batch.material;
    if (view_.forShadows) stats.shadowCasters += things;
    UseMaterial(gpu, batch);
    gpu.UseVertices(vertices);
    if (!mesh) {
      batch.variant->UseInstance(gpu, Mat4(1), batch.properties, *batch.material);
      gpu.Draw(Topology::Triangles, true, batch.start, batch.count, 1);
      continue;
    }
    GpuAttribute layout[kWorldRows + kMostInstanceVectors];
    size_t parts = batch.variant->instanceSize, stride = parts * sizeof(Vec4), atOnce = instancing ? batch.count : 1;
    for (size_t i = 0; i < parts; ++i) layout[i] = {uint8_t(kWorldLocation + i), 4, uint16_t(i * sizeof(Vec4))};
    const Mesh::Submesh& part = mesh->SubmeshAt(batch.first->submesh);
    // Without instancing each round draws one instance by moving the start of its attributes: with
    // a stride of 80 bytes, the third begins 160 after batch.start.
    for (size_t done = 0; done < batch.count; done += atOnce) {
      gpu.UseInstances(buffers_.instances, batch.start + done * stride, {layout, parts}, int(stride));
      gpu.Draw(part.topology, mesh->HasWideIndices(), part.first, part.count, int(atOnce));
    }
  }
}

}  // namespace host
