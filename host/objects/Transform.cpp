/*
 * Keeps each object's place relative to its parent and works out the world matrix from it when
 * asked. A change marks the transform and what is below it dirty, and UpdateWorld recomputes from
 * the parent's matrix. Parent and SiblingIndex edit the lists of children, or the scene's roots
 * where there is no parent, and then tell the components concerned.
 */
#include "host/objects/Transform.h"

#include <algorithm>

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace host {

REGISTER(Transform);

void Transform::MarkDirty() {
  dirty_ = true;
  ++version_;
  // A dirty child is skipped with all below it. That holds because computing a world matrix asks
  // the parent for its own first, so nothing clean stands below something dirty.
  for (Transform* child : children_)
    if (!child->dirty_) child->MarkDirty();
}

void Transform::UpdateWorld() const {
  dirty_ = false;
  if (!parent_) {
    world_ = Compose(position_, rotation_, scale_);
    return;
  }
  // Without the last row, which holds nothing here, that is quicker than a full product.
  const Mat4& above = parent_->World();
  // The parent's first three columns are its scaled axes, the fourth its place. A parent scaled by
  // 2 at x = 1 puts a child with local x = 3 at 2 * 3 + 1 = 7.
  Vec4 x = above[0], y = above[1], z = above[2];
  glm::mat3 turn = glm::mat3_cast(rotation_);
  for (int i = 0; i < 3; ++i) world_[i] = (x * turn[i].x + y * turn[i].y + z * turn[i].z) * scale_[i];
  world_[3] = x * position_.x + y * position_.y + z * position_.z + above[3];
}

void Transform::Position(const Vec3& position) { LocalPosition(parent_ ? parent_->InverseTransformPoint(position) : position); }

Quat Transform::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }
// Takes the parent's turn off from the left: for 120 degrees in the world below a parent at 90
// about the same axis, 30 remain.
void Transform::Rotation(const Quat& rotation) { LocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation); }

// Multiplies axis by axis and leaves out the turns between, so it is inexact for a turned child of
// an unevenly scaled parent.
Vec3 Transform::LossyScale() const { return parent_ ? parent_->LossyScale() * scale_ : scale_; }

// The list this transform stands in depends on parent_ and on the object's scene, so take it out
// before either changes.
std::vector<Transform*>& Transform::Siblings() const {
  if (parent_) return parent_->children_;
  static std::vector<Transform*> none;
  Scene* scene = gameObject() ? gameObject()->scene() : nullptr;
  return scene ? scene->roots_ : none;
}

void Transform::Parent(Transform* parent, bool keepWorld) {
  if (parent && !parent->Alive()) parent = nullptr;  // destroyed in this very frame
  // IsChildOf counts the transform itself, so this refuses both a loop and being one's own parent.
  if (parent == parent_ || (parent && parent->IsChildOf(this))) return;
  Vec3 position, scale;
  Quat rotation;
  // Read while the old parent still applies.
  if (keepWorld) {
    position = Position();
    rotation = Rotation();
    scale = LossyScale();
  }
  std::erase(Siblings(), this);
  Transform* old = parent_;
  parent_ = parent;
  Scene* scene = parent ? parent->gameObject()->scene() : gameObject()->scene();
  if (parent) parent->children_.push_back(this);
  if (scene != gameObject()->scene()) gameObject()->SetScene(scene);
  if (!parent) Siblings().push_back(this);
  if (keepWorld) {
    Position(position);
    Rotation(rotation);
    Vec3 above = parent ? parent->LossyScale() : Vec3(1);
    // World scale 1 below a parent of 2 becomes 0.5; an axis the parent flattens to 0 gets 0
    // instead of a division by zero.
    for (int i = 0; i < 3; ++i) scale[i] = above[i] != 0 ? scale[i] / above[i] : 0;
    LocalScale(scale);
  }
  OnPlaced(keepWorld);
  dirty_ = false;
  // Even where the local values stayed, another parent makes the world matrix stale.
  MarkDirty();
  gameObject()->RefreshTree();
  NotifyParentChanged();
  // Both the parent left and the one joined have other children now; either is null for a root.
  for (Transform* changed : {old, parent})
    if (changed)
      for (Component* component : changed->gameObject()->Components()) component->OnChildrenChanged();
}

void Transform::NotifyParentChanged() {
  for (Component* component : gameObject()->Components()) component->OnParentChanged();
  for (Transform* child : children_) child->NotifyParentChanged();
}

Transform* Transform::Root() const {
  auto* at = const_cast<Transform*>(this);
  while (at->parent_) at = at->parent_;
  return at;
}

bool Transform::IsChildOf(const Transform* other) const {
  for (const Transform* at = this; at; at = at->parent_)
    if (at == other) return true;
  return false;
}

int Transform::SiblingIndex() const {
  auto& siblings = Siblings();
  return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// Out-of-range places are clamped to the ends. The others keep their order: in A B C D, moving A
// to 2 gives B C A D, moving D to 1 gives A D B C.
void Transform::SiblingIndex(int index) {
  auto& siblings = Siblings();
  auto own = std::find(siblings.begin(), siblings.end(), this);
  if (own == siblings.end()) return;
  auto place = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
  if (own == place) return;
  if (own < place) std::rotate(own, own + 1, place + 1);
  else std::rotate(place, own, own + 1);
  // Roots have no parent whose components could be told.
  if (parent_)
    for (Component* component : parent_->gameObject()->Components()) component->OnChildrenChanged();
}

// Goes down one level per name, taking the first child that matches: "arm/hand" looks for "arm"
// here, then "hand" in it. An empty path gives this transform itself, and a slash at the end is
// ignored.
Transform* Transform::Find(std::string_view path) const {
  auto* at = const_cast<Transform*>(this);
  while (at && !path.empty()) {
    size_t slash = std::min(path.find('/'), path.size());
    std::string_view name = path.substr(0, slash);
    path.remove_prefix(std::min(slash + 1, path.size()));
    auto found = std::find_if(at->children_.begin(), at->children_.end(),
                              [&](Transform* child) { return child->gameObject()->Name() == name; });
    at = found == at->children_.end() ? nullptr : *found;
  }
  return at;
}

// Only the local placement; the links to parent and children are not among the fields.
void Transform::Fields(FieldList& f) {
  f("position", position_);
  f("rotation", rotation_);
  f("scale", scale_);
}

}  // namespace host
