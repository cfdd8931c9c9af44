#include "host/physics/Collider.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <btBulletCollisionCommon.h>

#include <unordered_map>

#include "host/base/Vectors.h"
#include "host/draw/Mesh.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(BoxCollider);
REGISTER(SphereCollider);
REGISTER(CapsuleCollider);
REGISTER(MeshCollider);

namespace {

std::vector<Collider*>& colliders = *new std::vector<Collider*>;

btVector3 ToBullet(const Vec3& v) { return {v.x, v.y, v.z}; }
btTransform At(const Vec3& v) { return btTransform(btMatrix3x3::getIdentity(), ToBullet(v)); }

}  // namespace

Collider::Collider() = default;
Collider::~Collider() = default;

std::span<Collider* const> Collider::All() { return colliders; }

void Collider::OnEnable() {
  listed_ = int(colliders.size());
  colliders.push_back(this);
}

void Collider::OnDisable() {
  colliders.back()->listed_ = listed_;
  colliders[size_t(listed_)] = colliders.back();
  colliders.pop_back();
}

void Collider::Follow() {
  const Transform& place = *transform();
  const Mat4& world = place.World();
  if (!stale_ && version_ == place.Version()) return;
  stale_ = false;
  version_ = place.Version();
  if (Vec3 scale = place.LossyScale(); scale != scale_) {
    scale_ = scale;
    shape_ = nullptr;
  }
  position_ = Vec3(world * Vec4(Middle(), 1));
  rotation_ = place.Rotation();
  bounds_ = Box(scale_).Transformed(Compose(position_, rotation_, Vec3(1)));
}

const Bounds& Collider::Bounds() {
  Follow();
  return bounds_;
}

bool Collider::Raycast(const Ray& ray, RaycastHit& hit, float distance) {
  return ActiveAndEnabled() && Cast({ray.origin, glm::normalize(ray.direction)}, 0, distance, hit);
}

bool Collider::Cast(const Ray& ray, float radius, float distance, RaycastHit& hit) {
  Follow();
  // Only the stretch near the shape is searched, in the shape's own space: exact also far from the world's origin.
  Vec3 reach(radius + 0.1f);
  float enter = 0, leave = distance;
  if (!ClipToBox(ray, bounds_.Min() - reach, bounds_.Max() + reach, enter, leave)) return false;
  Quat back = glm::inverse(rotation_);
  Ray own{back * (ray.Point(enter) - position_), back * ray.direction};
  float length = leave - enter;

  if (radius <= 0 && IsBox()) {
    Vec3 half = Box(scale_).extents;
    float touch = -1;
    if (!ClipToBox(own, -half, half, touch, length) || touch < 0) return false;
    hit = {this, ray.Point(enter + touch), enter + touch};
    return true;
  }

  if (!shape_ && !(shape_ = MakeShape(scale_))) return false;
  btCollisionObject body;
  btTransform from = At(own.origin), to = At(own.Point(length));
  if (radius <= 0) {
    btCollisionWorld::ClosestRayResultCallback found(from.getOrigin(), to.getOrigin());
    found.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces | btTriangleRaycastCallback::kF_UseGjkConvexCastRaytest;
    btCollisionWorld::rayTestSingle(from, to, &body, shape_.get(), btTransform::getIdentity(), found);
    if (!found.hasHit()) return false;
    float gone = enter + length * found.m_closestHitFraction;
    if (gone <= 0) return false;
    hit = {this, ray.Point(gone), gone};
  } else {
    btSphereShape sphere(radius);
    btCollisionWorld::ClosestConvexResultCallback found(from.getOrigin(), to.getOrigin());
    btCollisionWorld::objectQuerySingle(&sphere, from, to, &body, shape_.get(), btTransform::getIdentity(), found, 0);
    if (!found.hasHit()) return false;
    const btVector3& point = found.m_hitPointWorld;
    hit = {this, position_ + rotation_ * Vec3(point.x(), point.y(), point.z()), enter + length * found.m_closestHitFraction};
  }
  return true;
}

void BoxCollider::Fields(FieldList& f) {
  f("center", center_);
  f("size", size_);
}

std::shared_ptr<btCollisionShape> BoxCollider::MakeShape(const Vec3& scale) {
  auto* box = new btBoxShape(ToBullet(Box(scale).extents));
  box->setMargin(0);
  return std::shared_ptr<btCollisionShape>(box);
}

void SphereCollider::Fields(FieldList& f) {
  f("center", center_);
  f("radius", radius_);
}

Bounds SphereCollider::Box(const Vec3& scale) const {
  Vec3 radii = Abs(scale * radius_);
  return {Vec3(0), Vec3(std::max({radii.x, radii.y, radii.z}))};
}

std::shared_ptr<btCollisionShape> SphereCollider::MakeShape(const Vec3& scale) {
  return std::shared_ptr<btCollisionShape>(new btSphereShape(Box(scale).extents.x));
}

void CapsuleCollider::Fields(FieldList& f) {
  f("center", center_);
  f("radius", radius_);
  f("height", height_);
}

Bounds CapsuleCollider::Box(const Vec3& scale) const {
  Vec3 half = Abs(scale * Vec3(radius_, height_ / 2, radius_));
  float radius = std::max(half.x, half.z);
  return {Vec3(0), {radius, std::max(half.y, radius), radius}};
}

std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape(const Vec3& scale) {
  Vec3 half = Box(scale).extents;
  return std::shared_ptr<btCollisionShape>(new btCapsuleShape(half.x, 2 * (half.y - half.x)));
}

Vec3 CapsuleCollider::ClosestPoint(const Vec3& point) const {
  Vec3 half = Box(transform()->LossyScale()).extents, middle = transform()->TransformPoint(center_), up = transform()->Up();
  Vec3 core = middle + up * std::clamp(glm::dot(point - middle, up), half.x - half.y, half.y - half.x);
  float away = glm::distance(point, core);
  return away <= half.x ? point : glm::mix(core, point, half.x / away);
}

struct MeshCollider::Triangles {
  std::vector<Vec3> corners;
  std::vector<int> indices;
  std::unique_ptr<btTriangleIndexVertexArray> array;
  std::unique_ptr<btBvhTriangleMeshShape> tree;  // none without any triangle

  explicit Triangles(const Mesh& mesh) : corners(mesh.Vertices()) {
    for (int i = 0; i < mesh.SubmeshCount(); ++i) {
      if (mesh.SubmeshAt(i).topology != Topology::Triangles) continue;
      std::vector<int> part = mesh.Triangles(i);
      indices.insert(indices.end(), part.begin(), part.end());
    }
    if (indices.size() < 3 || corners.empty()) return;
    array.reset(new btTriangleIndexVertexArray(int(indices.size() / 3), indices.data(), 3 * sizeof(int), int(corners.size()),
                                               &corners[0].x, sizeof(Vec3)));
    tree.reset(new btBvhTriangleMeshShape(array.get(), /*useQuantizedAabbCompression=*/false));
  }
};

Mesh* MeshCollider::SharedMesh() const { return mesh_; }

void MeshCollider::SharedMesh(Mesh* mesh) {
  readAgain_ = mesh_.get() == mesh;
  mesh_ = mesh;
  Changed();
  triangles_ = nullptr;
}

void MeshCollider::Fields(FieldList& f) { f("mesh", mesh_); }

Bounds MeshCollider::Box(const Vec3& scale) const {
  return mesh_ ? host::Bounds{mesh_->Bounds().center * scale, Abs(mesh_->Bounds().extents * scale)} : host::Bounds{};
}

std::shared_ptr<btCollisionShape> MeshCollider::MakeShape(const Vec3& scale) {
  if (!mesh_ || !mesh_->IsReadable() || scale.x * scale.y * scale.z == 0) return nullptr;
  if (!triangles_) {
    static auto& known = *new std::unordered_map<uint64_t, std::weak_ptr<Triangles>>;
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    std::weak_ptr<Triangles>& shared = known[mesh_.Id()];
    if (std::exchange(readAgain_, false) || !(triangles_ = shared.lock()))
      shared = triangles_ = std::make_shared<Triangles>(*mesh_);
  }
  if (!triangles_->tree) return nullptr;
  return std::shared_ptr<btCollisionShape>(new btScaledBvhTriangleMeshShape(triangles_->tree.get(), ToBullet(scale)));
}

}  // namespace host
