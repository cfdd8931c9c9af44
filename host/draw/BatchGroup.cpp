/*
 * Keeps batches of instances over many frames and puts the visible ones into a camera's draw list.
 * Groups enter a shared list when made and leave it when destroyed; CollectAll walks that list,
 * and each group asks its callback what is seen. Adding or removing a batch only sets changed_,
 * and the next Collect rebuilds the ranges, index space and layer masks from it.
 */
#include "host/draw/BatchGroup.h"

#include <algorithm>

#include "host/draw/DrawList.h"
#include "host/draw/DrawSteps.h"

namespace host {
namespace {

// Owners may outlive this file's statics.
std::vector<BatchGroup*>& Groups() {
  static auto* groups = new std::vector<BatchGroup*>;
  return *groups;
}

}  // namespace

BatchGroup::BatchGroup(std::function<void(Culling&)> cull) : cull_(std::move(cull)) { Groups().push_back(this); }
BatchGroup::~BatchGroup() { std::erase(Groups(), this); }

int BatchGroup::AddBatch(const Batch& batch) {
  // As unsigned, a negative layer becomes huge, so one comparison checks both ends of 0 to 31.
  if (!batch.mesh || !batch.material || batch.instanceCount < 1 || unsigned(batch.layer) > 31) return -1;
  batches_.push_back({batch, std::vector<Mat4>(size_t(batch.instanceCount), Mat4(1))});
  changed_ = true;
  return BatchCount() - 1;
}

void BatchGroup::RemoveBatch(int index) {
  std::swap(batches_.at(size_t(index)), batches_.back());
  batches_.pop_back();
  changed_ = true;
}

void BatchGroup::Recount() {
  visibility_.clear();
  layers_ = castingLayers_ = 0;
  int offset = 0;
  for (const Held& batch : batches_) {
    // Batches of 3 and 5 instances get the offsets 0 and 3, and share 8 indices.
    visibility_.push_back({offset, batch.instanceCount, 0});
    offset += batch.instanceCount;
    layers_ |= 1u << batch.layer;
    if (batch.castShadows != ShadowCastingMode::Off) castingLayers_ |= 1u << batch.layer;
  }
  indices_.resize(size_t(offset));
}

void BatchGroup::CollectAll(DrawList& list) {
  // Goes by index and asks for the size each time, because a callback may add or destroy groups.
  for (size_t i = 0; i < Groups().size(); ++i) Guarded([&] { Groups()[i]->Collect(list); });
}

void BatchGroup::Collect(DrawList& list) {
  if (std::exchange(changed_, false)) Recount();
  const DrawList::View& view = list.Viewer();
  if (!cull_ || !(view.layers & (view.forShadows ? castingLayers_ : layers_))) return;
  for (Visibility& seen : visibility_) seen.visibleCount = 0;
  Culling culling{list.Sight().Planes(), view.lod, view.forShadows, visibility_, indices_};
  cull_(culling);
  // The callback has added or removed batches, so the ranges no longer fit them. The group sits
  // out this view and is recounted at the next.
  if (changed_) return;
  for (size_t i = 0; i < batches_.size(); ++i) {
    const Visibility& seen = visibility_[i];
    if (seen.visibleCount <= 0) continue;
    const Held& batch = batches_[i];
    if (!batch.mesh || !batch.material || !view.Shows(batch.layer, batch.castShadows) || !list.Sight().Sees(batch.bounds)) continue;
    list.Begin(nullptr, batch.layer, list.Sight().DistanceTo(batch.bounds.center), {batch.castShadows, batch.receiveShadows});
    // A visible count above the batch's own size is cut, or it would run into the next batch's
    // range.
    list.AddChosen(*batch.mesh, batch.submesh, *batch.material, batch.worlds,
                   std::span(indices_).subspan(size_t(seen.offset), size_t(std::min(seen.visibleCount, batch.instanceCount))));
  }
}

}  // namespace host
