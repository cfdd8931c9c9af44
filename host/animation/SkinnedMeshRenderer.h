#pragma once
#include <optional>

#include "host/base/Action.h"
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"

namespace host {

// Draws a mesh whose vertices follow bones, one for each of its bind poses. Without any bones it is drawn as it was made.
// Vertices of a bone that is missing stay with the renderer's own object.
class SkinnedMeshRenderer : public Renderer {
  DESCRIBE(SkinnedMeshRenderer, Renderer)

 public:
  host::Mesh* SharedMesh() const { return mesh_; }
  void SharedMesh(host::Mesh* mesh) {
    mesh_ = mesh;
    skinned_ = -1;
  }
  const std::vector<Ref<Transform>>& Bones() const { return bones_; }
  void Bones(std::vector<Ref<Transform>> bones) {
    bones_ = std::move(bones);
    skinned_ = -1;
  }
  // The bone that its box moves with; none: its own object.
  Transform* RootBone() const;
  void RootBone(Transform* bone);
  // The box that it stays in however it moves, in the root bone's space. Unless set: the mesh's, with room around it.
  host::Bounds LocalBounds() const;
  const std::optional<host::Bounds>& OwnLocalBounds() const { return localBounds_; }
  void LocalBounds(const std::optional<host::Bounds>& bounds) { localBounds_ = bounds; }
  // Its box then follows every bone, wherever they go.
  bool UpdateWhenOffscreen() const { return followsBones_; }
  void UpdateWhenOffscreen(bool update) { followsBones_ = update; }

  // Around the step after LateUpdate in which all renderers take their bones' places, relative to their own. A figure far
  // from the origin that is moved to it in between doesn't tremble.
  static Action<>& BeforeSkinning();
  static Action<>& AfterSkinning();

  host::Bounds Bounds() const override;
  void Collect(DrawList& list) override;
  void Fields(FieldList& f) override;
  // For drawing: from the mesh's space to the world, or between those two events to the renderer's own object.
  std::span<const Mat4> Skin(bool relative = false);

 private:
  static void SkinAll();
  static const bool inFrame_;
  bool IsRigid() const { return !mesh_ || bones_.empty() || mesh_->BindPoses().empty(); }

  Ref<host::Mesh> mesh_;
  std::vector<Ref<Transform>> bones_;
  Ref<Transform> rootBone_;
  std::optional<host::Bounds> localBounds_;
  bool followsBones_ = false;
  std::vector<Mat4> matrices_;
  int skinned_ = -1;  // the frame in which they were taken between the events
};

}  // namespace host
