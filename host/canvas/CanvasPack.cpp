// From the shown graphics of a canvas to as few draw calls as their order allows.
#include "host/base/Numbers.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Mask.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {
namespace {

constexpr int kMostMoves = 8;     // patched one by one
constexpr size_t kMostRuns = 16;  // searched for one to join

}  // namespace

// A graphic may be drawn earlier, with others of its looks, as long as it comes after all that it lies on. Those are
// found by the cells of the canvas that both cover.
void CanvasTree::Sort(int at) {
  const Node& node = nodes_[size_t(at)];
  const host::Rect &all = nodes_[0].rect->Rect(), &own = node.box;
  auto cell = [](float place, float start, float size) {
    return size > 0 ? std::clamp(Truncate((place - start) / size * kCells), 0, kCells - 1) : 0;
  };
  int left = cell(own.x, all.x, all.width), right = cell(own.xMax(), all.x, all.width);
  int bottom = cell(own.y, all.y, all.height), top = cell(own.yMax(), all.y, all.height);
  int box = int(boxes_.size()), lowest = 0;
  for (int y = bottom; y <= top; ++y) {
    for (int x = left; x <= right; ++x) {
      int& head = cells_[size_t(y * kCells + x)];
      for (int entry = head; entry >= 0; entry = entries_[size_t(entry)].next) {
        const Box& other = boxes_[size_t(entries_[size_t(entry)].box)];
        if (other.run > lowest && Meet(other.rect, own)) lowest = other.run;
      }
      entries_.push_back({box, head});
      head = int(entries_.size()) - 1;
    }
  }

  Batch batch{node.graphic->MaterialForDrawing(), node.graphic->MainTexture(), node.clip, node.masks};
  int run = int(runs_.size()) - 1, last = std::max(lowest, run - int(kMostRuns));
  while (run >= last && !runs_[size_t(run)].batch.Joins(batch)) --run;
  if (run >= last && run >= 0) {
    reordered_ |= run + 1 < int(runs_.size());
    Run& joined = runs_[size_t(run)];
    boxes_[size_t(joined.last)].next = box;
    joined.last = box;
  } else {
    run = int(runs_.size());
    runs_.push_back({batch, box, box});
  }
  boxes_.push_back({own, at, -1, run});
}

void CanvasTree::Flush() {
  if (runs_.empty()) return;
  for (Run& run : runs_) {
    run.batch.first = triangleEnd_;
    for (int box = run.first; box >= 0; box = boxes_[size_t(box)].next) {
      Node& node = nodes_[size_t(boxes_[size_t(box)].node)];
      const UIMesh& mesh = node.graphic->mesh_;
      node.vertex = vertexEnd_;
      node.vertexCount = uint32_t(mesh.vertices.size());
      node.triangle = triangleEnd_;
      node.triangleCount = uint32_t(mesh.triangles.size());
      vertexEnd_ += node.vertexCount;
      triangleEnd_ += node.triangleCount;
      Emit(node);
    }
    run.batch.count = triangleEnd_ - run.batch.first;
    batches_.push_back(run.batch);
  }
  runs_.clear();
  boxes_.clear();
  entries_.clear();
  cells_.fill(-1);
}

void CanvasTree::Pack() {
  batches_.clear();
  openMasks_.clear();
  size_t vertices = 0, triangles = 0;
  reordered_ = withExtra_ = settling_ = false;
  for (Node& node : nodes_) {
    node.shown = node.graphic && Visible(node);
    if (!node.shown) continue;
    node.box = Around(node.place, node.graphic->meshBox_);
    const UIMesh& mesh = node.graphic->mesh_;
    withExtra_ |= mesh.HasExtra();
    vertices += mesh.vertices.size();
    triangles += mesh.triangles.size();
  }
  vertices_.resize(vertices);
  triangles_.resize(triangles);
  extra_.resize(withExtra_ ? vertices : 0);
  vertexEnd_ = triangleEnd_ = 0;
  for (size_t i = 0; i <= nodes_.size(); ++i) {
    // Masks end behind their last child: their shape is taken back out.
    while (!openMasks_.empty() && int(i) >= nodes_[size_t(openMasks_.back().node)].end) {
      Flush();
      Batch batch = batches_[openMasks_.back().batch];
      batch.kind = Batch::PopMask;
      batches_.push_back(batch);
      openMasks_.pop_back();
    }
    if (i == nodes_.size()) break;
    const Node& node = nodes_[i];
    if (node.canvas && !node.canvas->OverrideSorting()) {
      Flush();
      batches_.push_back({.kind = Batch::Nested, .canvas = node.canvas});
    }
    if (!node.shown) continue;
    bool masks = node.mask && node.masks < Mask::kMostMasks;
    if (masks) Flush();
    Sort(int(i));
    if (!masks) continue;
    if (!node.mask->LeavesStencil()) openMasks_.push_back({int(i), batches_.size()});
    Flush();
    batches_.back().kind = Batch::PushMask;
    batches_.back().visible = node.mask->ShowMaskGraphic();
  }
  Flush();
  uploadStale_ = true;
}

// Whether what it touches now is still drawn before or after it as it should be.
bool CanvasTree::StaysInOrder(const Node& node) const {
  for (const Node& other : nodes_)
    if (other.shown && &other != &node && Meet(other.box, node.box) && (&other < &node) != (other.vertex < node.vertex))
      return false;
  return true;
}

// Writes what changed over its old vertices. False where something needs more or less room than it has, or another place
// in the order.
bool CanvasTree::Patch() {
  int moves = 0;
  for (Node& node : nodes_) {
    if (!node.stale || !node.graphic) continue;
    const UIMesh& mesh = node.graphic->mesh_;
    if (Visible(node) != node.shown) return false;
    if (!node.shown) continue;
    if (mesh.vertices.size() != node.vertexCount || mesh.triangles.size() != node.triangleCount ||
        (mesh.HasExtra() && extra_.empty()))
      return false;
    host::Rect box = Around(node.place, node.graphic->meshBox_);
    if (!(box == node.box)) {
      node.box = box;
      settling_ = true;
      if (reordered_ && (++moves > kMostMoves || !StaysInOrder(node))) return false;
    }
    Emit(node);
  }
  return true;
}

}  // namespace host
