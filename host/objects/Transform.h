#pragma once
#include <vector>

#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace host {

class RectTransform;

// Where a scene object stands, and the tree of objects. Every object has one.
class Transform : public Component {
  DESCRIBE(Transform, Component)

 public:
  // The rectangle of a canvas object; none for others.
  virtual RectTransform* rectTransform() { return nullptr; }

  const Vec3& LocalPosition() const { return position_; }
  void LocalPosition(const Vec3& position) {
    position_ = position;
    Moved();
  }
  const Quat& LocalRotation() const { return rotation_; }
  void LocalRotation(const Quat& rotation) {
    rotation_ = rotation;
    Moved();
  }
  const Vec3& LocalScale() const { return scale_; }
  void LocalScale(const Vec3& scale) {
    scale_ = scale;
    Moved();
  }
  void LocalPose(const Vec3& position, const Quat& rotation, const Vec3& scale) {
    position_ = position;
    rotation_ = rotation;
    scale_ = scale;
    Moved();
  }
  Vec3 LocalEulerAngles() const { return ToEuler(rotation_); }
  void LocalEulerAngles(const Vec3& degrees) { LocalRotation(FromEuler(degrees)); }

  Vec3 Position() const { return Vec3(World()[3]); }
  void Position(const Vec3& position);
  Quat Rotation() const;
  void Rotation(const Quat& rotation);
  Vec3 EulerAngles() const { return ToEuler(Rotation()); }
  void EulerAngles(const Vec3& degrees) { Rotation(FromEuler(degrees)); }
  Vec3 LossyScale() const;  // exact where no rotated parent is scaled unevenly
  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
  void LookAt(const Vec3& target, const Vec3& up = {0, 1, 0}) { Rotation(LookRotation(target - Position(), up)); }

  const Mat4& World() const {
    if (dirty_) UpdateWorld();
    return world_;
  }
  Vec3 TransformPoint(const Vec3& local) const { return Vec3(World() * Vec4(local, 1)); }
  Vec3 InverseTransformPoint(const Vec3& world) const { return Vec3(glm::inverse(World()) * Vec4(world, 1)); }
  // Grows by one whenever the world matrix changes.
  uint32_t Version() const { return version_; }

  Transform* Parent() const { return parent_; }
  // Keeps the place in the world, or with `keepWorld` false the local values. Refuses to become its own child.
  void Parent(Transform* parent, bool keepWorld = true);
  int ChildCount() const { return int(children_.size()); }
  Transform* Child(int index) const { return children_.at(size_t(index)); }
  const std::vector<Transform*>& Children() const { return children_; }
  Transform* Root() const;
  bool IsChildOf(const Transform* other) const;  // also true for itself
  int SiblingIndex() const;
  void SiblingIndex(int index);
  void SetAsFirstSibling() { SiblingIndex(0); }
  void SetAsLastSibling() { SiblingIndex(1 << 30); }
  // "a/b/c" below this one, inactive ones included; "" is itself. None where there is no such child.
  Transform* Find(std::string_view path) const;

  void Fields(FieldList& f) override;

 protected:
  // Whatever changes the local matrix calls this.
  void Moved() {
    if (moveNote_) *moveNote_ = true;
    if (!dirty_) MarkDirty();
  }
  // It has got its parent, or stands at the root; whether its local values were chosen to keep its place in the world.
  virtual void OnPlaced(bool keptWorld) {}

  // What makes the world matrix lies in one line of memory, the matrix in the next.
  alignas(64) Vec3 position_{0};
  Vec3 scale_{1};
  Quat rotation_{1, 0, 0, 0};
  // Raised whenever a local value changes: a canvas watches its objects by it.
  bool* moveNote_ = nullptr;

 private:
  friend class GameObject;
  friend class Scene;
  void MarkDirty();
  void UpdateWorld() const;
  std::vector<Transform*>& Siblings() const;
  void NotifyParentChanged();

  Transform* parent_ = nullptr;
  uint32_t version_ = 0;
  mutable bool dirty_ = true;
  mutable Mat4 world_{1};
  std::vector<Transform*> children_;
};

}  // namespace host
