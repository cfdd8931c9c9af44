#pragma once
#include <memory>
#include <vector>

#include "host/draw/Material.h"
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

  // The box around it in the world.
  virtual host::Bounds Bounds() const = 0;
  // Begins a new part of the list and adds what it shows, unless that is out of sight. Called for each camera that sees
  // its layer.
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
  host::Material* OwnCopy(const host::Material& material);
  std::unique_ptr<PropertyBlock> block_;
  std::vector<Ref<host::Material>> own_;
  int sortingLayer_ = 0, sortingOrder_ = 0;
  int listed_ = -1;
};

}  // namespace host
