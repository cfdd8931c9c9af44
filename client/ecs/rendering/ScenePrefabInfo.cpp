/*
 * Ties a piece of scenery to the ScenePrefabRenderer that draws it. Awake creates that renderer,
 * and OnEnable, OnDisable and Update rely on it without a test. OnTransformChanged is the common
 * path after a move: it records the matrix, marks the renderer dirty, and refreshes the terrain
 * materials and the hidden objects.
 */
#include "ecs/rendering/ScenePrefabInfo.h"

#include "ecs/rendering/ScenePrefabRenderer.h"
#include "ecs/world/Math.h"
#include "host/draw/Light.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"
#include "host/objects/Transform.h"

namespace ECS {

REGISTER(ScenePrefabInfo);

ScenePrefabInfo::ScenePrefabInfo() = default;
ScenePrefabInfo::~ScenePrefabInfo() = default;

void ScenePrefabInfo::Awake() {
  mRenderer = std::make_unique<ScenePrefabRenderer>();
  mRenderer->Init(*this, transform());
  // A hide area that was set before waking has waited in the fields until now.
  mRenderer->SetHideArea(mHideCenter, mHideArea);
}

void ScenePrefabInfo::OnEnable() {
  mRenderer->SetEnable(true);
  OnTransformChanged();
}

void ScenePrefabInfo::OnDisable() { mRenderer->SetEnable(false); }
void ScenePrefabInfo::Update() {
  // What it belongs to may move: a castle that was sunk for a battle still rises while its home opens.
  if (transform()->World() != shownAt_) OnTransformChanged();
  mRenderer->Update();
}
void ScenePrefabInfo::OnDestroy() { mRenderer = nullptr; }

void ScenePrefabInfo::SetHideArea(const Vec3& center, float hideArea) {
  mHideCenter = center;
  mHideArea = hideArea;
  if (mRenderer) mRenderer->SetHideArea(center, hideArea);
}

void ScenePrefabInfo::OnTransformChanged() {
  shownAt_ = transform()->World();
  if (mRenderer) mRenderer->SetTransformDirty();
  SetBlendTerrainMaterials();
  UpdateHideAbleObjects();
}

void ScenePrefabInfo::SetBlendTerrainMaterials() {
  static const host::PropertyId posAndSize = "_PosAndSize";
  // The size is at least 0.01 each way, so a flat or mirrored object still gives a positive one.
  // It follows the object's own scale alone, not that of its parents.
  Vec3 at = transform()->TransformPoint(TerrainLocalPos),
       size = glm::max(transform()->LocalScale() * TerrainLocalSize, MinTerrainSize);
  for (host::Material* material : BlendTerrainMaterials)
    if (material) material->SetVector(posAndSize, {at.x, at.z, size.x, size.z});
}

void ScenePrefabInfo::UpdateHideAbleObjects() {
  for (const HideAbleObjectInfo& object : HideAbleObjects) {
    if (!object.Transform) continue;
    // With scale 2, radius 1.5 and a hide area of 4 the reach is 7, and the object shows beyond
    // that distance, compared as squares. Only the x scale counts. With a hide area of 0, an
    // object whose own radius covers the centre is still hidden.
    float reach = transform()->LocalScale().x * object.Radius + mHideArea;
    bool visible = Math::SqrDistanceXZ(object.Transform->Position(), mHideCenter) > reach * reach;
    if (object.Renderer) object.Renderer->Enabled(visible);
    if (object.Light) object.Light->Enabled(visible);
  }
}

void BatchGroupData::Fields(host::FieldList& f) {
  f("SharedMesh", SharedMesh);
  f("SharedMaterials", SharedMaterials);
  f("Layer", Layer);
  f("CastShadows", CastShadows);
  f("ReceiveShadows", ReceiveShadows);
  f("FlipWinding", FlipWinding);
  f("Bounds", Bounds);
  f("MeshBounds", MeshBounds);
  f("Instances", Instances);
  f("DisableQualityMask", DisableQualityMask);
}

void ScenePrefabInfo::HideAbleObjectInfo::Fields(host::FieldList& f) {
  f("Transform", Transform);
  f("Renderer", Renderer);
  f("Light", Light);
  f("Radius", Radius);
}

// The hide area isn't listed here; it comes from SetHideArea alone.
void ScenePrefabInfo::Fields(host::FieldList& f) {
  f("TotalBatch", TotalBatch);
  f("TotalInstance", TotalInstance);
  f("TerrainLocalPos", TerrainLocalPos);
  f("TerrainLocalSize", TerrainLocalSize);
  f("BlendTerrainMaterials", BlendTerrainMaterials);
  f("BatchGroups", BatchGroups);
  f("HideAbleObjects", HideAbleObjects);
}

}  // namespace ECS
