// Hands the canvases to the cameras, and their triangles to the graphics processor.
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/DrawStats.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

constexpr int kQueue = 3000;

// The vertex must stay the first member: Upload uses the offsets of its three parts for buffers of
// plain UIVertex too.
struct FullVertex {
  UIVertex vertex;
  UIVertexExtra extra;
};

}  // namespace

// Both handlers walk the same sorted list, which gives the canvases their order. Those of a camera
// or in the world go into its draw list; overlays draw themselves directly.
void Canvas::Hook() {
  Graphics::Collecting() += [](Camera& camera, DrawList& list) {
    for (Canvas* canvas : sorted_) {
      if (!(list.Viewer().layers >> canvas->gameObject()->Layer() & 1)) continue;
      // A nested canvas takes the plane of its root, so both pass or fail the clip test together.
      // Canvases in the world replace this with their measured distance and skip that test.
      float distance = canvas->RootCanvas()->planeDistance_;
      if (canvas->IsInWorld()) distance = list.Sight().DistanceTo(canvas->transform()->Position());
      // Screens are hidden by being put far away.
      else if (canvas->EventCamera() != &camera || distance < camera.NearClip() || distance > camera.FarClip()) continue;
      list.Begin(canvas->sortingLayer_, canvas->sortingOrder_, canvas->gameObject()->Layer(), distance);
      list.AddOwn(*canvas->tree_, kQueue);
    }
  };
  Graphics::DrawingOver() += [](Gpu& gpu) {
    for (Canvas* canvas : sorted_)
      if (canvas->IsOverlay()) canvas->tree_->Draw(gpu);
  };
}

void CanvasTree::Upload(Gpu& gpu) {
  // Handles from an earlier age of the Gpu are replaced without being dropped. Zeroing the id
  // makes the step below build a layout over the new buffers.
  if (age_ != Gpu::Age()) {
    age_ = Gpu::Age();
    buffer_ = gpu.MakeBuffer();
    indices_ = gpu.MakeBuffer();
    id_ = 0;
    uploadStale_ = true;
  }
  bool extra = !extra_.empty();
  // The layout depends on whether extra data is there, so it is rebuilt when that appears or goes.
  // Pack, which resizes the extra data, also marks the upload as stale.
  if (!id_ || extra != extraLayout_) {
    if (id_) gpu.DropVertices(id_);
    extraLayout_ = extra;
    const GpuAttribute layout[] = {{uint8_t(VertexPart::Position), 3, offsetof(FullVertex, vertex.position)},
                                   {uint8_t(VertexPart::Color), 0, offsetof(FullVertex, vertex.color)},
                                   {uint8_t(VertexPart::Uv0), 2, offsetof(FullVertex, vertex.uv)},
                                   {uint8_t(VertexPart::Tangent), 4, offsetof(FullVertex, extra.tangent)},
                                   {uint8_t(VertexPart::Uv1), 4, offsetof(FullVertex, extra.uv1)},
                                   {uint8_t(VertexPart::Uv2), 4, offsetof(FullVertex, extra.uv2)},
                                   {uint8_t(VertexPart::Uv3), 4, offsetof(FullVertex, extra.uv3)}};
    id_ = gpu.MakeVertices(buffer_, indices_, std::span(layout).first(extra ? 7 : 3),
                           int(extra ? sizeof(FullVertex) : sizeof(UIVertex)));
  }
  if (!std::exchange(uploadStale_, false)) return;
  if (extra) {
    static std::vector<FullVertex> full;
    full.clear();
    for (size_t i = 0; i < vertices_.size(); ++i) full.push_back({vertices_[i], extra_[i]});
    gpu.FillBuffer(buffer_, BufferUse::Vertices, full.data(), full.size() * sizeof(FullVertex));
  } else {
    gpu.FillBuffer(buffer_, BufferUse::Vertices, vertices_.data(), vertices_.size() * sizeof(UIVertex));
  }
  gpu.FillBuffer(indices_, BufferUse::Indices, triangles_.data(), triangles_.size() * sizeof(uint32_t));
}

// A pixel's stencil has a bit for each mask that it lies in.
void CanvasTree::Batch::Mask(RenderState& state) const {
  // Outside of masks a plain batch keeps the stencil settings of its material.
  if (!masks && kind == Show) return;
  // With two masks around, around is binary 011 and within 111. PushMask refers to the second and
  // PopMask to the first, so they differ in just the bit of this mask, and the read mask leaves
  // that bit out of the comparison.
  const uint8_t around = uint8_t((1 << masks) - 1), within = uint8_t(around << 1 | 1);
  state.stencilCompare = masks ? 3 : 8;
  state.stencilReadMask = around;
  state.stencil = kind == PushMask ? within : around;
  if (kind != Show) {
    state.stencilPass = 2;
    state.stencilWriteMask = masks ? within : 255;
  }
  // Taking a mask back, or having one whose graphic is hidden, touches the stencil but no colour.
  if (kind == PopMask || !visible) state.colorMask = 0;
}

void CanvasTree::Draw(Gpu& gpu) {
  if (batches_.empty()) return;
  static const PropertyId clipped = "_CLIP_RECT", cutOut = "_ALPHATEST_ON", clipRect = "_ClipRect";
  // Shared with the nested draws below, which overwrite it. That does no harm, as a batch sets
  // what it uses after any nested draw has returned.
  static PropertyBlock values;
  static Keywords keywords;
  // A canvas that holds only nested ones has batches but no triangles, and so nothing to upload.
  if (!triangles_.empty()) Upload(gpu);
  const Mat4& world = canvas_.transform()->World();
  bool inWorld = canvas_.IsInWorld();
  for (const Batch& batch : batches_) {
    if (batch.kind == Batch::Nested) {
      // Drawn right here, so the nested canvas lies over what comes before it and under what
      // follows. It may have been disabled since the batches were packed.
      if (Canvas* canvas = batch.canvas; canvas && canvas->ActiveAndEnabled()) canvas->Tree().Draw(gpu);
      continue;
    }
    Material& material = batch.material ? *batch.material : *BuiltInMaterial("ui");
    Shader* shader = material.Shader();
    if (!shader) continue;
    keywords = material;
    keywords.Keyword(clipped, batch.clip >= 0);
    if (batch.kind != Batch::Show) keywords.EnableKeyword(cutOut);
    ShaderVariant* variant = shader->Variant(gpu, keywords);
    if (!variant->program) continue;
    if (batch.clip >= 0) {
      const host::Rect& clip = clips_[size_t(batch.clip)];
      // The shader gets corners, not sizes: a clip at 10, 20 of 30 by 40 becomes 10, 20, 40, 60.
      values.SetVector(clipRect, {clip.x, clip.y, clip.xMax(), clip.yMax()});
    }
    variant->Use(gpu, material, batch.clip >= 0 ? &values : nullptr, batch.texture);
    RenderState state = StateOf(material);
    if (inWorld && state.zTest == 8) state.zTest = 4;  // what stands before it covers it
    batch.Mask(state);
    gpu.UseState(state);
    // Bound anew for each batch, since a nested canvas may have bound its own vertices in between.
    gpu.UseVertices(id_);
    variant->UseInstance(gpu, world, nullptr, material);
    ++DrawStats::Counting().draws;
    ++DrawStats::Counting().materialChanges;
    gpu.Draw(Topology::Triangles, true, batch.first, batch.count, 1);
  }
}

void CanvasTree::Drop() {
  Gpu* gpu = Gpu::Current();
  // Handles of an earlier Gpu age mean nothing to the current one, so they are left alone.
  if (!gpu || age_ != Gpu::Age() || !buffer_) return;
  if (id_) gpu->DropVertices(id_);
  gpu->DropBuffer(buffer_);
  gpu->DropBuffer(indices_);
}

}  // namespace host
