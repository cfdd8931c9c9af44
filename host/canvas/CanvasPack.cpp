// From the shown graphics of a canvas to as few draw calls as their order allows.
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Mask.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"

namespace host {
namespace {

// How far to look for others to join: beyond, an own draw call costs less than the search.
constexpr size_t kMostRuns = 16;
constexpr int kMostBoxes = 500;
constexpr int kMostMoves = 8;

}  // namespace

// A graphic may be drawn earlier, with others of its looks, as long as nothing between them touches it.
void CanvasTree::Sort(int at) {
  const Node& node = nodes_[size_t(at)];
  Batch batch{node.graphic->MaterialForDrawing(), node.graphic->MainTexture(), node.clip, node.masks};
  int box = int(boxes_.size()), looked = 0;
  boxes_.push_back({node.box, at, -1});
  for (size_t i = runs_.size(); i-- > 0 && i + kMostRuns >= runs_.size() && looked < kMostBoxes;) {
    Run& run = runs_[i];
    if (run.batch.Joins(batch)) {
      reordered_ |= i + 1 < runs_.size();
      run.last = boxes_[size_t(run.last)].next = box;
      Vec2 min = glm::min(Vec2(run.around.x, run.around.y), Vec2(node.box.x, node.box.y));
      Vec2 max = glm::max(Vec2(run.around.xMax(), run.around.yMax()), Vec2(node.box.xMax(), node.box.yMax()));
      run.around = {min.x, min.y, max.x - min.x, max.y - min.y};
      return;
    }
    bool free = true;
    if (Meet(run.around, node.box))
      for (int other = run.first; other >= 0 && free; other = boxes_[size_t(other)].next)
        free = ++looked < kMostBoxes && !Meet(boxes_[size_t(other)].rect, node.box);
    if (!free) break;
  }
  runs_.push_back({batch, node.box, box, box});
}

void CanvasTree::Flush() {
  for (Run& run : runs_) {
    run.batch.first = uint32_t(triangles_.size());
    for (int box = run.first; box >= 0; box = boxes_[size_t(box)].next) {
      Node& node = nodes_[size_t(boxes_[size_t(box)].node)];
      const UIMesh& mesh = node.graphic->mesh_;
      node.vertex = uint32_t(vertices_.size()), node.vertexCount = uint32_t(mesh.vertices.size());
      node.triangle = uint32_t(triangles_.size()), node.triangleCount = uint32_t(mesh.triangles.size());
      vertices_.resize(vertices_.size() + mesh.vertices.size());
      if (withExtra_) extra_.resize(vertices_.size());
      Emit(node);
      for (uint32_t index : mesh.triangles) triangles_.push_back(index + node.vertex);
    }
    run.batch.count = uint32_t(triangles_.size()) - run.batch.first;
    batches_.push_back(run.batch);
  }
  runs_.clear(), boxes_.clear();
}

void CanvasTree::Pack() {
  vertices_.clear(), triangles_.clear(), batches_.clear(), extra_.clear(), openMasks_.clear();
  reordered_ = withExtra_ = settling_ = false;
  for (Node& node : nodes_) {
    node.shown = node.graphic && Visible(node);
    if (!node.shown) continue;
    node.box = Around(node.place, node.graphic->meshBox_);
    withExtra_ |= node.graphic->mesh_.HasExtra();
  }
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
    if (node.mask) Flush();
    Sort(int(i));
    if (!node.mask) continue;
    openMasks_.push_back({int(i), batches_.size()});
    Flush();
    batches_.back().kind = Batch::PushMask, batches_.back().visible = node.mask->ShowMaskGraphic();
  }
  Flush();
  uploadStale_ = true;
}

// Whether what it touches now is still drawn before or after it as it should be.
bool CanvasTree::StaysInOrder(const Node& node) const {
  for (const Node& other : nodes_)
    if (other.shown && &other != &node && Meet(other.box, node.box) && (&other < &node) != (other.vertex < node.vertex)) return false;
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
    uint32_t* to = &triangles_[node.triangle];
    for (uint32_t index : mesh.triangles) *to++ = index + node.vertex;
  }
  return true;
}

}  // namespace host
