/*
 * Turns the places of bones into matrices for a mesh and works out the box for culling. Usually
 * Collect has the matrices made when the renderer is drawn. If anyone listens to the two events,
 * SkinAll makes them all between these instead, relative to each renderer, and notes the frame, by
 * which Collect knows that they are ready.
 */
#include "host/animation/SkinnedMeshRenderer.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "host/draw/DrawList.h"
#include "host/objects/Loop.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(SkinnedMeshRenderer);

namespace {

// For limbs that swing out, as a part of the mesh's longest side.
constexpr float kRoom = 0.25f;

float LongestSide(const Bounds& box) { return 2 * std::max({box.extents.x, box.extents.y, box.extents.z}); }

}  // namespace

const bool SkinnedMeshRenderer::inFrame_ = (Loop::Simulate() += &SkinnedMeshRenderer::SkinAll, true);

Action<>& SkinnedMeshRenderer::BeforeSkinning() {
  static auto* handlers = new Action<>;
  return *handlers;
}

Action<>& SkinnedMeshRenderer::AfterSkinning() {
  static auto* handlers = new Action<>;
  return *handlers;
}

// While nobody listens, each renderer waits until a camera sees it.
void SkinnedMeshRenderer::SkinAll() {
  if (!BeforeSkinning() && !AfterSkinning()) return;
  BeforeSkinning()();
  for (const Listed& one : All()) {
    auto* renderer = dynamic_cast<SkinnedMeshRenderer*>(one.renderer);
    if (renderer && !renderer->IsRigid()) {
      renderer->Skin(true);
      renderer->skinned_ = Clock::FrameCount();
    }
  }
  AfterSkinning()();
}

Transform* SkinnedMeshRenderer::RootBone() const { return rootBone_; }
void SkinnedMeshRenderer::RootBone(Transform* bone) { rootBone_ = bone; }

// A box set by hand wins. Otherwise a mesh of 1 by 3 gets 0.75 more on each side, a quarter of its
// longest.
Bounds SkinnedMeshRenderer::LocalBounds() const {
  if (localBounds_ || !mesh_) return localBounds_.value_or(host::Bounds{});
  host::Bounds box = mesh_->Bounds();
  if (IsRigid()) return box;
  box.extents += LongestSide(box) * kRoom;
  if (!rootBone_) return box;
  // The bind pose takes the box from the mesh's space to that of the root bone.
  for (size_t i = 0; i < std::min(bones_.size(), mesh_->BindPoses().size()); ++i)
    if (bones_[i].Same(rootBone_)) return box.Transformed(mesh_->BindPoses()[i]);
  // The root bone has no bind pose here, so the box reaches as far from its origin as the mesh's
  // farthest corner could.
  return {Vec3(0), Vec3(glm::length(box.center) + glm::length(box.extents))};  // whichever way that bone is turned
}

Bounds SkinnedMeshRenderer::Bounds() const {
  if (IsRigid()) return BoundsOf(mesh_);
  host::Bounds box = LocalBounds().Transformed((rootBone_ ? rootBone_.get() : transform())->World());
  if (!followsBones_) return box;
  Vec3 room(LongestSide(box) * kRoom);
  for (const auto& bone : bones_)
    if (bone) box.Encapsulate({bone->Position(), room});
  return box;
}

std::span<const Mat4> SkinnedMeshRenderer::Skin(bool relative) {
  if (IsRigid()) return {};
  const std::vector<Mat4>& bindPoses = mesh_->BindPoses();
  matrices_.resize(std::min(bindPoses.size(), size_t(DrawList::kMostBones)));
  for (size_t i = 0; i < matrices_.size(); ++i) {
    Transform* bone = i < bones_.size() ? bones_[i].get() : nullptr;
    if (!bone) {
      // Vertices of this bone then move with the renderer itself.
      matrices_[i] = transform()->World();
      continue;
    }
    // Without the last rows, which hold nothing here.
    const Mat4 &world = bone->World(), &bind = bindPoses[i];
    Vec4 x = world[0], y = world[1], z = world[2], w = world[3];
    // The product of world and bind pose, whose last row is taken as 0, 0, 0, 1: only the last
    // column adds the bone's position.
    for (int c = 0; c < 4; ++c) matrices_[i][c] = x * bind[c].x + y * bind[c].y + z * bind[c].z + (c == 3 ? w : Vec4(0));
  }
  if (relative) {
    Mat4 back = glm::inverse(transform()->World());
    for (Mat4& matrix : matrices_) matrix = back * matrix;
  }
  return matrices_;
}

void SkinnedMeshRenderer::Collect(DrawList& list) {
  if (IsRigid()) return AddMesh(list, mesh_);
  if (!list.Begin(*this, Bounds())) return;
  static const Mat4 kInPlace(1);
  bool taken = skinned_ == Clock::FrameCount();
  list.Bones(taken ? matrices_ : Skin());
  // Matrices taken between the events lead to the renderer's own space and need its present world
  // matrix. Those made just now lead to the world already.
  for (size_t i = 0; i < materials_.size(); ++i)
    if (host::Material* material = materials_[i])
      list.AddMesh(*mesh_, std::min(int(i), mesh_->SubmeshCount() - 1), *material, taken ? transform()->World() : kInPlace);
}

void SkinnedMeshRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mesh", mesh_);
  f("bones", bones_);
  f("rootBone", rootBone_);
  f("localBounds", localBounds_);
  f("updateWhenOffscreen", followsBones_);
}

}  // namespace host
