#pragma once
#include "host/base/Math.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/objects/DataAsset.h"

namespace host {
class Transform;
}

namespace Calvane {

// One part of a unit's look: a skinned mesh with its materials, and the bones that it needs.
class SkinPartRes : public host::DataAsset {
  DESCRIBE(SkinPartRes, DataAsset)

 public:
  struct DataTransform {
    std::string name;
    host::Vec3 localPosition{0};
    host::Quat localRotation{1, 0, 0, 0};
    host::Vec3 localScale{1};

    void Bake(const host::Transform& transform);
    void Fields(host::FieldList& f);
  };

  struct DataBone {
    DataTransform bone;
    std::vector<DataTransform> parentNodes;  // the bone itself, and those above it up to just below "root"

    DataBone() = default;
    explicit DataBone(const host::Transform* transform);
    void Fields(host::FieldList& f);
  };

  Ref<host::Mesh> mesh;
  Ref<host::Material> material;  // in place of the list
  std::vector<Ref<host::Material>> materials;
  std::vector<std::string> bones;  // none: the renderer keeps its own
  DataBone rootBone;
  std::vector<DataBone> dataBones;
  bool hasBounds = false;
  host::Bounds localBounds, bounds;

  void Fields(host::FieldList& f) override;
  bool Strict() const override { return true; }
};

}  // namespace Calvane
