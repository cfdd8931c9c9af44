/*
 * Keeps the nodes of one canvas as a flat list and brings its vertices and batches up to date with
 * as little work as it can. Changes only set flags; Update then lists the nodes anew if the
 * structure changed, walks what was touched, and either patches single meshes or packs everything.
 * Nested canvases follow last, as they take alpha, clip and masks from this tree. Nodes lie depth
 * first, parents before children, and end is one past the last descendant; indices hold until the
 * next listing.
 */
#include "host/canvas/CanvasTree.h"

#include <bit>
#include <cstring>

#include "host/canvas/Canvas.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Mask.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

using Lanes = float __attribute__((vector_size(16)));

// The space of a child in that of its parent's canvas.
Mat4 Below(const Mat4& parent, const RectTransform& child) {
  const Vec3 &at = child.LocalPosition(), &scale = child.LocalScale();
  if (child.LocalRotation() != Quat(1, 0, 0, 0)) return parent * Compose(at, child.LocalRotation(), scale);
  // Without rotation the product reduces to scaling the parent's columns and moving its origin. A
  // parent scaled by 2 at x = 10 puts a child at x = 5 at 2 * 5 + 10 = 20.
  const auto [x, y, z, origin] = std::bit_cast<std::array<Lanes, 4>>(parent);
  return std::bit_cast<Mat4>(std::array{x * scale.x, y * scale.y, z * scale.z, (x * at.x + y * at.y) + (z * at.z + origin)});
}

// Gives a box around the node's rectangle in canvas space, one unit wider on each side: 10 to 50
// becomes 9 to 51. Turned graphics and nested canvases get a box without practical limits, as
// their extent isn't worked out here.
Rect ReachOf(const CanvasTree::Node& node) {
  constexpr Rect kAll{-1e30f, -1e30f, 2e30f, 2e30f}, kNothing{1e30f, 1e30f, 0, 0};
  if (!node.graphic) return node.canvas ? kAll : kNothing;
  if (node.place[0].y != 0 || node.place[1].x != 0) return kAll;
  const Rect own = Around(node.place, node.rect->Rect());
  return {own.x - 1, own.y - 1, own.width + 2, own.height + 2};
}

Rect Common(const Rect& a, const Rect& b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  // Rectangles that don't meet give a size of zero, never a negative one: 0 to 10 and 20 to 30
  // give a width of 0 at 20.
  return {x, y, std::max(0.0f, std::min(a.xMax(), b.xMax()) - x), std::max(0.0f, std::min(a.yMax(), b.yMax()) - y)};
}

}  // namespace

void CanvasTree::StructureChanged(RectTransform* rect) {
  if (Canvas* canvas = rect->Canvas()) canvas->Tree().listStale_ = true;
  // A canvas of its own has its place in the one around it too.
  if (rect->ownCanvas_ && rect->above_)
    if (Canvas* around = rect->above_->Canvas()) around->Tree().listStale_ = true;
}

void CanvasTree::StateChanged(RectTransform* rect) {
  if (rect && rect->tree_) rect->tree_->touched_[size_t(rect->node_)].is = true;
}

void CanvasTree::Forget(RectTransform* rect) {
  rect->moveNote_ = nullptr;
  // The node is blanked, not erased, so the indices that other nodes hold stay right until the
  // next listing.
  if (rect->tree_) rect->tree_->nodes_[size_t(rect->node_)] = Node();
  rect->tree_ = nullptr;
}

void CanvasTree::MeshChanged(Graphic& graphic) {
  RectTransform* rect = graphic.rectTransform();
  if (!rect || !rect->tree_) return;
  rect->tree_->nodes_[size_t(rect->node_)].stale = rect->tree_->meshStale_ = true;
}

void CanvasTree::LooksChanged(Graphic& graphic) {
  RectTransform* rect = graphic.rectTransform();
  // Looks decide which draw a graphic can join, so the whole canvas is packed again, not just this
  // mesh rewritten.
  if (rect && rect->tree_) rect->tree_->packStale_ = true;
}

void CanvasTree::Clear() {
  for (Node& node : nodes_) {
    // The rect of a nested canvas belongs to that canvas's own tree, whose links must survive.
    if (!node.rect || node.canvas) continue;
    node.rect->tree_ = nullptr;
    node.rect->moveNote_ = nullptr;
  }
  nodes_.clear();
  nested_.clear();
}

void CanvasTree::List(RectTransform* rect, int parent) {
  if (rect->ownCanvas_ && !rect->ownCanvas_->Enabled()) return;
  int at = int(nodes_.size());
  Node& node = nodes_.emplace_back();
  node.rect = rect;
  node.parent = parent;
  node.end = at + 1;
  // A nested canvas gets one node here to hold its place, and its children are left to its own
  // tree. A parent of -1 marks the canvas that is being listed itself.
  if (rect->ownCanvas_ && parent >= 0) {
    node.canvas = rect->ownCanvas_;
    return nested_.push_back(at);
  }
  Forget(rect);  // it may have come from another canvas, which hasn't been listed anew
  rect->tree_ = this;
  rect->node_ = at;
  for (UIBehaviour* one = rect->behaviours_; one; one = one->next_) {
    switch (one->CanvasPart()) {
      case UIBehaviour::Part::Graphic: node.graphic = static_cast<Graphic*>(one); break;
      case UIBehaviour::Part::Group: node.group = static_cast<CanvasGroup*>(one); break;
      case UIBehaviour::Part::Clipper: node.clipper = static_cast<RectMask2D*>(one); break;
      case UIBehaviour::Part::Mask: node.mask = static_cast<Mask*>(one); break;
      default: break;
    }
  }
  for (Transform* one : rect->Children())
    if (RectTransform* child = one->rectTransform(); child && child->gameObject()->ActiveInHierarchy()) List(child, at);
  // Goes by index, because listing the children may have moved the nodes and left the reference
  // above dangling.
  nodes_[size_t(at)].end = int(nodes_.size());
}

// Over all nodes, or over those that were touched and what lies below them. Clips are numbered by a walk over all.
void CanvasTree::Walk(const Surroundings& around, bool all) {
  // Clip numbers are positions in a list that is rebuilt here, so a partial walk would leave other
  // nodes with outdated numbers.
  all |= !clips_.empty();
  clips_.clear();
  if (around.clipped) clips_.push_back(around.clip);
  for (int at = 0, end = all ? int(nodes_.size()) : 0; at < int(nodes_.size()); ++at) {
    const bool touched = std::exchange(touched_[size_t(at)].is, false);
    if (!touched && at >= end) continue;
    Node& node = nodes_[size_t(at)];
    if (!node.rect) continue;
    // Carries the walk on to the end of the subtree: if node 3 is touched and ends at 7, nodes 3
    // to 6 are worked out again.
    end = std::max(end, node.end);
    Mat4 place(1);
    float alpha = around.alpha;
    bool hittable = around.hittable;
    node.clip = around.clipped ? 0 : -1;
    node.masks = around.masks;
    if (node.parent >= 0) {
      const Node& parent = nodes_[size_t(node.parent)];
      place = Below(parent.place, *node.rect);
      alpha = parent.alpha;
      hittable = parent.hittable;
      node.clip = parent.clipBelow;
      node.masks = parent.masksBelow;
    }
    if (node.group) {
      // A group at 0.5 below another at 0.5 gives 0.25, or 0.5 if it ignores its parents.
      if (node.group->IgnoreParentGroups()) {
        alpha = 1;
        hittable = true;
      }
      alpha *= node.group->Alpha();
      hittable = hittable && node.group->BlocksRaycasts();
    }
    // Taken before the node's own clipper and mask are added, so these cut what is below but not
    // the node itself.
    node.clipBelow = node.clip;
    node.masksBelow = node.masks;
    node.hittable = hittable;
    if (node.clipper) {
      Rect clip = Around(place, node.rect->Rect());
      node.clipBelow = int(clips_.size());
      clips_.push_back(node.clip < 0 ? clip : Common(clips_[size_t(node.clip)], clip));
    }
    if (node.mask && node.graphic && node.masks < Mask::kMostMasks) ++node.masksBelow;
    // Frees only this graphic; its children have their values from the step before and are still
    // cut.
    if (node.graphic && !node.graphic->Maskable()) {
      node.clip = -1;
      node.masks = 0;
    }
    if (place != node.place || alpha != node.alpha) {
      node.place = place;
      node.alpha = alpha;
      if (node.graphic) node.stale = meshStale_ = true;
    }
    reaches_[size_t(at)] = ReachOf(node);
    // A graphic that appears or vanishes needs room made or taken back, which a patch can't do.
    if (node.graphic && Visible(node) != node.shown) packStale_ = true;
  }
}

bool CanvasTree::Visible(const Node& node) const {
  const Graphic& graphic = *node.graphic;
  // Widgets hide by shrinking to nothing, as well as by fading.
  if (node.place[0] == Vec4(0) && node.place[1] == Vec4(0) && !node.mask) return false;
  if (graphic.mesh_.triangles.empty()) return false;
  // A mask stays in even when fully faded, because its shape still has to cut what is below.
  if (node.alpha * graphic.color_.a * graphic.tint_.a <= 0 && !node.mask) return false;
  return node.clip < 0 || Meet(clips_[size_t(node.clip)], Around(node.place, graphic.meshBox_));
}

// Copies the mesh into the room that Pack gave the node, moved into canvas space and tinted. The
// mesh must still have the counts it was packed with, which Patch checks first.
void CanvasTree::Emit(Node& node) {
  const Graphic& graphic = *node.graphic;
  const UIMesh& mesh = graphic.mesh_;
  Color tint = graphic.tint_;
  tint.a *= node.alpha;
  bool plain = tint == Color();
  // Tints are fixed-point with 256 as one. Brighter tints can pass 255, so the result is capped
  // below.
  uint32_t factor[4] = {uint32_t(tint.r * 256), uint32_t(tint.g * 256), uint32_t(tint.b * 256), uint32_t(tint.a * 256)};
  const auto [x, y, z, origin] = std::bit_cast<std::array<Lanes, 4>>(node.place);
  UIVertex* const first = vertices_.data() + node.vertex;
  UIVertex* to = first;
  for (const UIVertex& from : mesh.vertices) {
    const Lanes place = x * from.position.x + y * from.position.y + z * from.position.z + origin;
    *to = from;
    // Copies three of the four lanes, so the fields behind the position are not overwritten.
    std::memcpy(&to->position.x, &place, sizeof(Vec3));
    ++to;
  }
  if (!plain) {
    auto mix = [&](uint8_t value, int i) { return uint8_t(std::min(value * factor[i] >> 8, 255u)); };
    for (UIVertex& one : std::span(first, to))
      one.color = {mix(one.color.r, 0), mix(one.color.g, 1), mix(one.color.b, 2), mix(one.color.a, 3)};
  }
  uint32_t* index = triangles_.data() + node.triangle;
  std::ranges::transform(mesh.triangles, index, [base = node.vertex](uint32_t vertex) { return base + vertex; });
  if (!extra_.empty()) {
    if (mesh.HasExtra()) std::ranges::copy(mesh.ReadExtra(), extra_.begin() + node.vertex);
    else std::fill_n(extra_.begin() + node.vertex, mesh.vertices.size(), UIVertexExtra());
  }
  node.stale = false;
  uploadStale_ = true;
  ++writes_;
}

void CanvasTree::Update(const Surroundings& around, bool forPicture) {
  if (listStale_) {
    Clear();
    List(canvas_.rectTransform(), -1);
    // Must come before the pointers are handed out below, as resizing may move the flags they
    // point to.
    touched_.resize(nodes_.size());
    reaches_.resize(nodes_.size());
    for (size_t i = 0; i < nodes_.size(); ++i)
      if (!nodes_[i].canvas) nodes_[i].rect->moveNote_ = &touched_[i].is;
  }
  const bool all = listStale_ || !(around == around_);
  if (all || (!touched_.empty() && std::memchr(touched_.data(), true, touched_.size()))) Walk(around, all);
  // What has moved is at rest: its order may need fewer draw calls now.
  const bool settled = !meshStale_ && settling_ && forPicture && batches_.size() > 1;
  const bool cutAnew = around.clipped != around_.clipped || around.masks != around_.masks;
  const bool anew = listStale_ || packStale_ || cutAnew || settled;
  // A patch that gives up halfway leaves some meshes written, which is harmless because Pack
  // writes all shown ones again.
  if (anew || (meshStale_ && !Patch())) Pack();
  around_ = around;
  listStale_ = packStale_ = meshStale_ = false;

  for (int at : nested_) {
    const Node& node = nodes_[size_t(at)];
    Surroundings inner{node.alpha, node.hittable};
    // A canvas with its own sorting is drawn apart from this one, so it takes on alpha and hits
    // but neither clip nor masks.
    if (!node.canvas->OverrideSorting()) {
      inner.masks = node.masks;
      inner.clipped = node.clip >= 0;
      if (inner.clipped) {
        const Rect& clip = clips_[size_t(node.clip)];
        // Brings the clip into the space of the nested canvas: with that canvas at x = 50, a clip
        // from 0 to 100 becomes -50 to 50.
        Mat4 back = glm::inverse(Below(nodes_[size_t(node.parent)].place, *node.rect));
        inner.clip = Around(back, clip);
      }
    }
    node.canvas->Tree().Update(inner, forPicture);
  }
}

bool CanvasTree::InsideClips(const Node& node, const Vec2& point) const {
  if (node.clip >= 0 && !clips_[size_t(node.clip)].Contains(point)) return false;
  // Masks count with their rectangle.
  if (!node.masks) return true;
  // Starts at the parent, so a mask is not tested against itself.
  for (int i = node.parent; i >= 0; i = nodes_[size_t(i)].parent) {
    const Node& above = nodes_[size_t(i)];
    if (!above.mask || !above.rect) continue;
    Vec2 inner(glm::inverse(above.place) * Vec4(point, 0, 1));
    if (!above.rect->Rect().Contains(inner)) return false;
  }
  return true;
}

}  // namespace host
