#pragma once
#include <memory>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Shading.h"
#include "host/objects/Component.h"

namespace host {

class DrawList;
class Mesh;

// A component that cameras see. What is drawn later covers what was drawn before: by sorting layer, then sorting order,
// then the material's queue, then from far to near for transparent things.
class Renderer : public Component {
  DESCRIBE(Renderer, Component)

 public:
  // One a submesh; shared with whoever else uses them.
  const std::vector<Ref<host::Material>>& SharedMaterials() const { return materials_; }
  void SharedMaterials(std::vector<Ref<host::Material>> materials) { materials_ = std::move(materials); }
  host::Material* SharedMaterial() const { return materials_.empty() ? nullptr : materials_[0].get(); }
  void SharedMaterial(host::Material* material);
  // The renderer's own copies, named "NAME (Instance)", made when first asked for and destroyed with the renderer.
  const std::vector<Ref<host::Material>>& Materials();
  host::Material* Material();

  // Values that replace those of the materials on this renderer alone. None takes them away.
  void SetPropertyBlock(const PropertyBlock* block);
  const PropertyBlock* GetPropertyBlock() const { return block_.get(); }

  int SortingLayer() const { return sortingLayer_; }  // -128 to 127
  void SortingLayer(int layer) { sortingLayer_ = layer; }
  int SortingOrder() const { return sortingOrder_; }  // -32768 to 32767
  void SortingOrder(int order) { sortingOrder_ = order; }

  ShadowCastingMode CastShadows() const { return shading_.castShadows; }
  void CastShadows(ShadowCastingMode mode) { shading_.castShadows = mode; }
  bool ReceiveShadows() const { return shading_.receiveShadows; }
  void ReceiveShadows(bool receive) { shading_.receiveShadows = receive; }
  // Its place in Environment::lightmaps; -1, or a place that isn't there: none.
  int LightmapIndex() const { return lightmap_; }
  void LightmapIndex(int index) { lightmap_ = index; }
  const Vec4& LightmapScaleOffset() const { return lightmapPlace_; }
  void LightmapScaleOffset(const Vec4& value) { lightmapPlace_ = value; }
  bool UseLightProbes() const { return lightProbes_; }
  void UseLightProbes(bool use) { lightProbes_ = use; }
  bool UseReflectionProbes() const { return reflectionProbes_; }
  void UseReflectionProbes(bool use) { reflectionProbes_ = use; }
  // Where it looks for both kinds of probes; none: at its middle.
  Transform* ProbeAnchor() const;
  void ProbeAnchor(Transform* anchor);

  // Whether the last picture showed it or its shadow.
  bool IsVisible() const;

  // The box around it in the world.
  virtual host::Bounds Bounds() const = 0;
  // Begins a new part of the list and adds what it shows, unless that is out of sight. Called for each camera that sees
  // its layer, and once more for that camera's shadows where it casts any (DrawList::Viewer).
  virtual void Collect(DrawList& list) = 0;

  void Fields(FieldList& f) override;

  // Those that are on, in the order they were switched on, with what each camera looks at first. One that was switched
  // off meanwhile leaves a gap.
  struct Listed {
    Renderer* renderer;
    const GameObject* object;
    const Transform* transform;
  };
  static const std::vector<Listed>& All();

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;

  // For those that show a mesh, or none.
  host::Bounds BoundsOf(Mesh* mesh) const;
  void AddMesh(DrawList& list, Mesh* mesh) const;

  std::vector<Ref<host::Material>> materials_;

 private:
  friend class DrawList;
  friend class LodGroup;
  host::Material* OwnCopy(const host::Material& material);
  std::unique_ptr<PropertyBlock> block_;
  int sortingLayer_ = 0, sortingOrder_ = 0;
  Shading shading_;
  bool otherLevel_ = false;  // its LodGroup shows another
  bool lightProbes_ = true, reflectionProbes_ = true;
  mutable int seenIn_ = INT32_MIN;  // that frame
  int listed_ = -1, lightmap_ = -1;
  std::vector<Ref<host::Material>> own_;
  Vec4 lightmapPlace_{1, 1, 0, 0};
  Ref<Transform> anchor_;
};

}  // namespace host
