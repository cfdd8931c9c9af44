#pragma once
// Shapes for rays to hit (see Physics.h). They move, turn and scale with their object.
#include <memory>
#include <span>

#include "host/objects/Component.h"
#include "host/physics/Physics.h"

class btCollisionShape;

namespace host {

class Mesh;

class Collider : public Component {
  DESCRIBE(Collider, Component)

 public:
  Collider();
  ~Collider() override;

  // The box around it in the world.
  const host::Bounds& Bounds();
  // This one alone, whatever its layer.
  bool Raycast(const Ray& ray, RaycastHit& hit, float distance = Physics::kEndless);

  // For Physics: those that are on, and a ray of length 1 that is `radius` thick.
  static std::span<Collider* const> All();
  bool Cast(const Ray& ray, float radius, float distance, RaycastHit& hit);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Changed() {
    stale_ = true;
    shape_ = nullptr;
  }

  // Where the shape's middle is in the object's space.
  virtual Vec3 Middle() const { return Vec3(0); }
  // The rest at the object's scale: the box around the shape, and the shape (none where there is nothing to hit).
  virtual host::Bounds Box(const Vec3& scale) const = 0;
  virtual std::shared_ptr<btCollisionShape> MakeShape(const Vec3& scale) = 0;
  // Whether the shape is its box.
  virtual bool IsBox() const { return false; }

 private:
  void Follow();

  host::Bounds bounds_;
  uint32_t version_ = 0;  // of the transform that was followed
  bool stale_ = true;
  int listed_ = -1;
  Vec3 position_{0}, scale_{0};
  Quat rotation_{1, 0, 0, 0};
  std::shared_ptr<btCollisionShape> shape_;  // made when a ray first comes near
};

class BoxCollider : public Collider {
  DESCRIBE(BoxCollider, Collider)

 public:
  const Vec3& Center() const { return center_; }
  void Center(const Vec3& center) {
    center_ = center;
    Changed();
  }
  const Vec3& Size() const { return size_; }
  void Size(const Vec3& size) {
    size_ = size;
    Changed();
  }
  void Fields(FieldList& f) override;

 private:
  Vec3 Middle() const override { return center_; }
  host::Bounds Box(const Vec3& scale) const override { return {Vec3(0), Abs(size_ * scale) * 0.5f}; }
  std::shared_ptr<btCollisionShape> MakeShape(const Vec3& scale) override;
  bool IsBox() const override { return true; }
  Vec3 center_{0}, size_{1};
};

// Stays round: it grows with the largest of the three scales.
class SphereCollider : public Collider {
  DESCRIBE(SphereCollider, Collider)

 public:
  const Vec3& Center() const { return center_; }
  void Center(const Vec3& center) {
    center_ = center;
    Changed();
  }
  float Radius() const { return radius_; }
  void Radius(float radius) {
    radius_ = radius;
    Changed();
  }
  void Fields(FieldList& f) override;

 private:
  Vec3 Middle() const override { return center_; }
  host::Bounds Box(const Vec3& scale) const override;
  std::shared_ptr<btCollisionShape> MakeShape(const Vec3& scale) override;
  Vec3 center_{0};
  float radius_ = 0.5f;
};

// Stands along its object's y axis. The height includes both caps.
class CapsuleCollider : public Collider {
  DESCRIBE(CapsuleCollider, Collider)

 public:
  const Vec3& Center() const { return center_; }
  void Center(const Vec3& center) {
    center_ = center;
    Changed();
  }
  float Radius() const { return radius_; }
  void Radius(float radius) {
    radius_ = radius;
    Changed();
  }
  float Height() const { return height_; }
  void Height(float height) {
    height_ = height;
    Changed();
  }
  // In the world; a point inside is its own answer.
  Vec3 ClosestPoint(const Vec3& point) const;
  void Fields(FieldList& f) override;

 private:
  Vec3 Middle() const override { return center_; }
  host::Bounds Box(const Vec3& scale) const override;
  std::shared_ptr<btCollisionShape> MakeShape(const Vec3& scale) override;
  Vec3 center_{0};
  float radius_ = 0.5f, height_ = 2;
};

// The triangles of a readable mesh. Colliders of one mesh share them; set it again after it has changed.
class MeshCollider : public Collider {
  DESCRIBE(MeshCollider, Collider)

 public:
  Mesh* SharedMesh() const;
  void SharedMesh(Mesh* mesh);
  void Fields(FieldList& f) override;

 private:
  struct Triangles;
  host::Bounds Box(const Vec3& scale) const override;
  std::shared_ptr<btCollisionShape> MakeShape(const Vec3& scale) override;
  Ref<Mesh> mesh_;
  std::shared_ptr<Triangles> triangles_;
  bool readAgain_ = false;
};

}  // namespace host
