#pragma once
#include "ecs/assets/Records.h"
#include "host/draw/Shading.h"
#include "host/objects/Component.h"

namespace host {
class Light;
class Renderer;
}  // namespace host

namespace ECS {

class ScenePrefabRenderer;

// One mesh, many times.
struct BatchGroupData {
  struct InstanceData {
    Mat4 LocalToRoot{1};
    bool DisableApplyHideArea = false;
    void Fields(host::FieldList& f) {
      f("LocalToRoot", LocalToRoot);
      f("DisableApplyHideArea", DisableApplyHideArea);
    }
  };
  void Fields(host::FieldList& f);

  Ref<host::Mesh> SharedMesh;
  std::vector<Ref<host::Material>> SharedMaterials;  // one for each submesh
  LayerAttribute Layer = 0;
  host::ShadowCastingMode CastShadows{};
  bool ReceiveShadows = false, FlipWinding = false;
  host::Bounds Bounds;      // of all instances, in the scene object's space
  host::Bounds MeshBounds;  // in the mesh's own
  std::vector<InstanceData> Instances;
  int32_t DisableQualityMask = 0;  // a bit for each quality tier at which it isn't drawn
};

// A large piece of scenery that repeats a few meshes, such as a wall. A hide area clears a round part of it.
class ScenePrefabInfo : public host::Component {
  DESCRIBE(ScenePrefabInfo, host::Component)

 public:
  // Ordinary things that the hide area switches off.
  struct HideAbleObjectInfo {
    Ref<host::Transform> Transform;
    Ref<host::Renderer> Renderer;
    Ref<host::Light> Light;
    float Radius = 0;
    void Fields(host::FieldList& f);
  };
  static constexpr float MinTerrainSize = 0.01f;

  ScenePrefabInfo();
  ~ScenePrefabInfo() override;

  // In the world. Takes effect with the next OnTransformChanged.
  void SetHideArea(const Vec3& center, float hideArea);
  // Call it after SetHideArea. After moving or scaling the object it comes by itself with the next frame.
  void OnTransformChanged();
  void SetBlendTerrainMaterials();
  void UpdateHideAbleObjects();
  // None before it wakes.
  ScenePrefabRenderer* Renderer() const { return mRenderer.get(); }
  void Fields(host::FieldList& f) override;

  int32_t TotalBatch = 0, TotalInstance = 0;  // as they were baked; the renderer counts for itself
  // A rectangle that these materials get as "_PosAndSize".
  Vec3 TerrainLocalPos{0}, TerrainLocalSize{0};
  std::vector<Ref<host::Material>> BlendTerrainMaterials;
  std::vector<BatchGroupData> BatchGroups;
  std::vector<HideAbleObjectInfo> HideAbleObjects;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void OnDestroy() override;

 private:
  std::unique_ptr<ScenePrefabRenderer> mRenderer;
  Mat4 shownAt_{0};
  Vec3 mHideCenter{0};
  float mHideArea = 0;
};

}  // namespace ECS
