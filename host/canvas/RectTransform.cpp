/*
 * Turns anchors, pivot, size and anchored position into a local position and a rectangle, and
 * carries changes down the tree. Setters store their values and end in Place, which works both out
 * from the parent's rectangle and goes on to the children only if its own rectangle has changed.
 * The anchored position is `anchored_` plus whatever the local position has moved since `placed_`
 * was noted, so those two are written together. `above_` has to be current before Place runs,
 * which OnPlaced and PlaceTree see to.
 */
#include "host/canvas/RectTransform.h"

#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/Layout.h"
#include "host/canvas/UIBehaviour.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(RectTransform);

void RectTransform::AnchorMin(const Vec2& anchor) { Anchors(anchor, anchorMax_); }
void RectTransform::AnchorMax(const Vec2& anchor) { Anchors(anchorMin_, anchor); }
void RectTransform::Anchors(const Vec2& min, const Vec2& max) {
  if (min == anchorMin_ && max == anchorMax_) return;
  anchorMin_ = min;
  anchorMax_ = max;
  Place();
}
void RectTransform::Pivot(const Vec2& pivot) {
  if (pivot == pivot_) return;
  pivot_ = pivot;
  Place();
}
void RectTransform::AnchoredPosition(const Vec2& position) {
  if (position == AnchoredPosition()) return;
  anchored_ = position;
  // With `placed_` equal to the local position, AnchoredPosition() gives back exactly the new
  // value when Place asks for it.
  placed_ = Vec2(position_);
  Place();
}
void RectTransform::AnchoredPosition3D(const Vec3& position) {
  // Place leaves z alone, so a change of depth has to be announced here.
  if (position.z != position_.z) {
    position_.z = position.z;
    Moved();
  }
  AnchoredPosition(Vec2(position));
}
void RectTransform::SizeDelta(const Vec2& size) {
  if (size == sizeDelta_) return;
  sizeDelta_ = size;
  Place();
}
void RectTransform::OffsetMin(const Vec2& offset) {
  // The upper right corner stays where it is. With the pivot at 0.5, a change of 10 takes 10 from
  // the size and moves the pivot by 5, so OffsetMax comes out the same.
  Vec2 change = offset - OffsetMin(), position = AnchoredPosition() + change * (Vec2(1) - pivot_);
  sizeDelta_ -= change;
  anchored_ = position;
  placed_ = Vec2(position_);
  Place();
}
void RectTransform::OffsetMax(const Vec2& offset) {
  Vec2 change = offset - OffsetMax(), position = AnchoredPosition() + change * pivot_;
  sizeDelta_ += change;
  anchored_ = position;
  placed_ = Vec2(position_);
  Place();
}

void RectTransform::SetSize(int axis, float size) {
  float above = above_ ? above_->Size()[axis] : 0;
  Vec2 delta = sizeDelta_;
  // Takes off what the anchors already span: under a parent 400 wide with anchors 0 and 1, a width
  // of 300 needs a size delta of -100.
  delta[axis] = size - above * (anchorMax_[axis] - anchorMin_[axis]);
  SizeDelta(delta);
}

void RectTransform::SetInsetAndSize(int axis, float inset, float size) {
  float anchor = axis == 0 ? 0 : 1, sign = axis == 0 ? 1 : -1;
  Vec2 position = AnchoredPosition();
  // The position is that of the pivot. From the top, an inset of 10 with height 40 and pivot 0.5
  // gives -10 + 40 * -0.5 = -30.
  position[axis] = sign * inset + size * (axis == 0 ? pivot_.x : pivot_.y - 1);
  anchorMin_[axis] = anchorMax_[axis] = anchor;
  sizeDelta_[axis] = size;
  anchored_ = position;
  placed_ = Vec2(position_);
  Place();
}

Vec2 RectTransform::AnchorPoint() const {
  if (!above_) return Vec2(0);
  const host::Rect& parent = above_->rect_;
  // Between stretched anchors the reference point lies at the pivot's fraction of the way from the
  // lower to the upper one.
  Vec2 at = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
  return Vec2(parent.x, parent.y) + above_->Size() * at;
}

// Order matters here: the anchored position is read before `placed_` changes, and the rectangle is
// stored before the children are placed, since they measure themselves against it.
void RectTransform::Place() {
  // Someone may have set the local position since.
  anchored_ = AnchoredPosition();
  placed_ = AnchorPoint() + anchored_;
  if (Vec2(position_) != placed_) {
    position_ = Vec3(placed_, position_.z);
    Moved();
  }
  Vec2 size = sizeDelta_ + (above_ ? above_->Size() * (anchorMax_ - anchorMin_) : Vec2(0));
  host::Rect rect{-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
  // Ends the descent. Children depend on this rectangle alone, so a mere move needs no work below.
  if (rect == rect_) return;
  rect_ = rect;
  CanvasTree::StateChanged(this);
  for (size_t i = 0; i < Children().size(); ++i)
    if (RectTransform* child = Children()[i]->rectTransform()) child->Place();
  // The old flag is put back afterwards, so a Place that runs inside one of these callbacks
  // doesn't clear it for the outer one.
  bool outer = std::exchange(Layout::resizing_, true);
  for (UIBehaviour *one = behaviours_, *next; one; one = next) {
    // Read before the call, because the behaviour may leave the list while it handles the change.
    next = one->next_;
    one->OnRectChanged();
  }
  Layout::Mark(this);  // its own layout goes by the new size, and a group above makes room for it
  Layout::resizing_ = outer;
  if (!gameObject()) return;
  // What is switched off hears of nothing, but its mesh fits no more.
  for (Component* one : gameObject()->Components())
    if (auto* graphic = one->ActiveAndEnabled() ? nullptr : dynamic_cast<Graphic*>(one)) graphic->SetVerticesDirty();
}

// In a copied tree no object knows its parent's rectangle yet.
void RectTransform::PlaceTree() {
  // Place alone would stop at the first unchanged rectangle, so this visits the whole tree and
  // sets each parent link before using it.
  above_ = Parent() ? Parent()->rectTransform() : nullptr;
  Place();
  for (Transform* one : Children())
    if (RectTransform* child = one->rectTransform()) child->PlaceTree();
}

void RectTransform::OnPlaced(bool keptWorld) {
  above_ = Parent() ? Parent()->rectTransform() : nullptr;
  // If the world position was kept, the local one is the truth and the anchored position is worked
  // out from it. Otherwise the anchored position is kept, and Place finds a new local one under
  // the new parent.
  if (keptWorld) {
    anchored_ = Vec2(position_) - AnchorPoint();
    placed_ = Vec2(position_);
  } else {
    anchored_ = AnchoredPosition();
    placed_ = Vec2(position_);
  }
  PlaceTree();
}

std::array<Vec3, 4> RectTransform::LocalCorners() const {
  float left = rect_.x, bottom = rect_.y, right = rect_.xMax(), top = rect_.yMax();
  return {Vec3(left, bottom, 0), Vec3(left, top, 0), Vec3(right, top, 0), Vec3(right, bottom, 0)};
}
std::array<Vec3, 4> RectTransform::WorldCorners() const {
  auto corners = LocalCorners();
  for (Vec3& corner : corners) corner = TransformPoint(corner);
  return corners;
}

// By way of the objects between them, which is exact wherever the canvas stands in the world.
Mat4 RectTransform::PlaceIn(const RectTransform& space) const {
  Mat4 place(1);
  for (const Transform* at = this; at != &space; at = at->Parent()) {
    // The root was passed without meeting `space`, so that isn't an ancestor and the way leads
    // through the world.
    if (!at) return glm::inverse(space.World()) * World();
    place = Compose(at->LocalPosition(), at->LocalRotation(), at->LocalScale()) * place;
  }
  return place;
}
host::Rect Around(const Mat4& place, const host::Rect& rect) {
  // Without rotation two products per axis are enough. A negative scale flips the rectangle: x 0
  // and width 100 at scale -1 become x -100 and width 100.
  if (place[0].y == 0 && place[1].x == 0) {
    float x = place[0].x * rect.x, y = place[1].y * rect.y, width = place[0].x * rect.width, height = place[1].y * rect.height;
    return {place[3].x + x + std::min(width, 0.0f), place[3].y + y + std::min(height, 0.0f), std::abs(width), std::abs(height)};
  }
  Vec2 min(1e30f), max(-1e30f);
  for (const Vec2& corner :
       {Vec2(rect.x, rect.y), Vec2(rect.x, rect.yMax()), Vec2(rect.xMax(), rect.yMax()), Vec2(rect.xMax(), rect.y)}) {
    Vec2 at(place * Vec4(corner, 0, 1));
    min = glm::min(min, at);
    max = glm::max(max, at);
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}
host::Rect RectTransform::RectIn(const RectTransform& space) const { return Around(PlaceIn(space), rect_); }
host::Rect RectTransform::BoundsIn(const RectTransform& space) const {
  host::Rect all = RectIn(space);
  for (Transform* one : Children()) {
    RectTransform* child = one->rectTransform();
    // An inactive child is left out with everything below it. Whether this object is itself active
    // isn't asked.
    if (!child || !child->gameObject()->ActiveSelf()) continue;
    host::Rect rect = child->BoundsIn(space);
    float x = std::min(all.x, rect.x), y = std::min(all.y, rect.y);
    all = {x, y, std::max(all.xMax(), rect.xMax()) - x, std::max(all.yMax(), rect.yMax()) - y};
  }
  return all;
}

Canvas* RectTransform::Canvas() const {
  // The walk follows rectangles only, so a parent without one ends it, even if a canvas lies
  // further up.
  for (const RectTransform* at = this; at; at = at->above_)
    if (at->ownCanvas_) return at->ownCanvas_;
  return nullptr;
}

void RectTransform::OnEnable() {
  CanvasTree::StructureChanged(this);
  Layout::ChildSwitched(this);
}
void RectTransform::OnDisable() {
  Layout::ChildSwitched(this);
  CanvasTree::StructureChanged(this);
  CanvasTree::Forget(this);
}
void RectTransform::OnChildrenChanged() { CanvasTree::StructureChanged(this); }

void RectTransform::Fields(FieldList& f) {
  // The position goes through a local, as it is kept in several members. Place runs once at the
  // end, when all the values are in.
  Vec3 position = AnchoredPosition3D();
  f("anchorMin", anchorMin_);
  f("anchorMax", anchorMax_);
  f("pivot", pivot_);
  f("position", position);
  f("size", sizeDelta_);
  f("rotation", rotation_);
  f("scale", scale_);
  anchored_ = Vec2(position);
  position_.z = position.z;
  placed_ = Vec2(position_);
  Place();
}

}  // namespace host
