#pragma once
#include <array>
#include <functional>
#include <span>
#include <vector>

#include "host/draw/LodGroup.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Shading.h"

namespace host {

class DrawList;

// Instances that stay over many frames. Each time a camera looks, and again for its shadows, the group asks its owner
// which of them are seen. Drawn by all cameras for as long as it lives.
class BatchGroup {
 public:
  struct Batch {
    Ref<Mesh> mesh;
    int submesh = 0;
    Ref<Material> material;
    int layer = 0;
    ShadowCastingMode castShadows = ShadowCastingMode::On;
    bool receiveShadows = true;
    Bounds bounds;  // of all instances, in the world
    int instanceCount = 0;
  };
  struct Visibility {
    int offset, instanceCount, visibleCount;
  };
  // The callback writes, for batch i, `batches[i].visibleCount` numbers of instances to `visibleIndices` from
  // `batches[i].offset` on, and is done when it returns. The counts start at 0.
  struct Culling {
    std::array<Plane, 6> planes;  // of unit length, pointing inwards
    LodParameters lod;            // of the camera, also for its shadows
    bool forShadows;
    std::span<Visibility> batches;
    std::span<int> visibleIndices;
  };

  explicit BatchGroup(std::function<void(Culling&)> cull);
  ~BatchGroup();
  BatchGroup(const BatchGroup&) = delete;

  // Its index; -1 without mesh, material or instances, or for a layer that there isn't.
  int AddBatch(const Batch& batch);
  // The last batch takes its index.
  void RemoveBatch(int index);
  int BatchCount() const { return int(batches_.size()); }
  // To be filled by the owner.
  std::span<Mat4> Matrices(int index) { return batches_.at(size_t(index)).worlds; }

  static void CollectAll(DrawList& list);  // for cameras

 private:
  struct Held : Batch {
    std::vector<Mat4> worlds;
  };
  void Recount();
  void Collect(DrawList& list);

  std::function<void(Culling&)> cull_;
  std::vector<Held> batches_;
  std::vector<Visibility> visibility_;
  std::vector<int> indices_;
  unsigned layers_ = 0, castingLayers_ = 0;
  bool changed_ = false;
};

}  // namespace host
