/*
 * Keeps the list of renderers that are on, and decides when a renderer shares a material and when
 * it gets its own copy. Each renderer knows its place in the list, so switching off only blanks
 * that place; the gaps are closed when the list is next asked for. A material's owner tells a
 * private copy from a shared one.
 */
#include "host/draw/Renderer.h"

#include "host/base/Clock.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/DrawList.h"
#include "host/draw/Mesh.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/Transform.h"

namespace host {

namespace {
std::vector<Renderer::Listed> all;
bool holes = false;
}  // namespace

const std::vector<Renderer::Listed>& Renderer::All() {
  // Closing gaps keeps the order but shifts places, so they are numbered anew: with the second of
  // three gone, the third moves from 2 to 1. Asking again during a walk can therefore move what is
  // being walked.
  if (std::exchange(holes, false)) {
    std::erase_if(all, [](const Listed& one) { return !one.renderer; });
    for (size_t i = 0; i < all.size(); ++i) all[i].renderer->listed_ = int(i);
  }
  return all;
}

void Renderer::OnEnable() {
  listed_ = int(all.size());
  all.push_back({this, gameObject(), transform()});
}
void Renderer::OnDisable() {
  if (listed_ < 0) return;
  all[size_t(listed_)] = {};
  listed_ = -1;
  holes = true;
}

// Only the copies made here are destroyed; shared materials stay.
void Renderer::OnDestroyed() {
  Component::OnDestroyed();
  for (const auto& material : own_) DestroyNow(material);
}

void Renderer::SharedMaterial(host::Material* material) {
  if (materials_.empty()) materials_.emplace_back();
  materials_[0] = material;
}

host::Material* Renderer::OwnCopy(const host::Material& material) {
  host::Material* copy = material.Clone();
  // A copy of a copy gets no second suffix.
  if (!material.owner_.Assigned()) copy->Name(material.Name() + " (Instance)");
  copy->owner_ = this;
  std::erase(own_, nullptr);  // those that were destroyed meanwhile
  own_.emplace_back(copy);
  return copy;
}

// Copies each material that this renderer doesn't own, so a second call returns the same ones.
// Empty places stay empty. There is at least one material afterwards, which Material relies on.
const std::vector<Ref<host::Material>>& Renderer::Materials() {
  if (materials_.empty()) materials_.emplace_back(BuiltInMaterial("unlit"));
  for (auto& material : materials_)
    if (material && !material->owner_.Same(Ref<Object>(this))) material = OwnCopy(*material);
  return materials_;
}
host::Material* Renderer::Material() { return Materials()[0]; }

Transform* Renderer::ProbeAnchor() const { return anchor_; }
void Renderer::ProbeAnchor(Transform* anchor) { anchor_ = anchor; }

// With an interval of 3, one seen in frame 9 counts as visible through frame 12, as 9 >= 12 - 3.
bool Renderer::IsVisible() const {
  return seenIn_ >= Clock::FrameCount() - std::max(RenderQuality::Current().renderFrameInterval, 1);
}

Bounds Renderer::BoundsOf(Mesh* mesh) const {
  return mesh ? mesh->Bounds().Transformed(transform()->World()) : host::Bounds{transform()->Position()};
}

// With two submeshes and three materials, the submeshes drawn are 0, 1 and 1. Empty materials are
// skipped.
void Renderer::AddMesh(DrawList& list, Mesh* mesh) const {
  if (!mesh || !list.Begin(*this, BoundsOf(mesh))) return;
  // Materials beyond the last submesh draw that one again.
  for (size_t i = 0; i < materials_.size(); ++i)
    if (host::Material* material = materials_[i])
      list.AddMesh(*mesh, std::min(int(i), mesh->SubmeshCount() - 1), *material, transform()->World());
}

// The values are copied, so later changes to the caller's block need another call.
void Renderer::SetPropertyBlock(const PropertyBlock* block) {
  if (!block) block_.reset();
  else if (block_) *block_ = *block;
  else block_ = std::make_unique<PropertyBlock>(*block);
}

// Unlike Materials, this leaves materials without an owner shared and copies only those owned by
// another renderer.
void Renderer::Fields(FieldList& f) {
  f("materials", materials_);
  f("sortingLayer", sortingLayer_);
  f("sortingOrder", sortingOrder_);
  f("castShadows", shading_.castShadows);
  f("receiveShadows", shading_.receiveShadows);
  f("lightmapIndex", lightmap_);
  f("lightmapScaleOffset", lightmapPlace_);
  f("lightProbes", lightProbes_);
  f("reflectionProbes", reflectionProbes_);
  f("probeAnchor", anchor_);
  // A clone doesn't share what its original made for itself.
  for (auto& material : materials_)
    if (material && material->owner_.Assigned() && !material->owner_.Same(Ref<Object>(this))) material = OwnCopy(*material);
}

}  // namespace host
