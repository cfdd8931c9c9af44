/*
 * The renderer holds no mesh itself: bounds and drawing both ask the filter each time, so they
 * follow a mesh that is swapped later. Without a filter both get null.
 */
#pragma once
#include "host/draw/Mesh.h"
#include "host/draw/Renderer.h"

namespace host {

// Names the mesh that the MeshRenderer of the same object draws.
class MeshFilter : public Component {
  DESCRIBE(MeshFilter, Component)

 public:
  host::Mesh* SharedMesh() const { return mesh_; }
  void SharedMesh(host::Mesh* mesh) { mesh_ = mesh; }
  void Fields(FieldList& f) override { f("mesh", mesh_); }

 private:
  Ref<host::Mesh> mesh_;
};

class MeshRenderer : public Renderer {
  DESCRIBE(MeshRenderer, Renderer)

 public:
  host::Bounds Bounds() const override { return BoundsOf(Mesh()); }
  void Collect(DrawList& list) override { AddMesh(list, Mesh()); }

 private:
  host::Mesh* Mesh() const;
  // Mutable, since the const lookup fills it on first use.
  mutable Ref<MeshFilter> filter_;
};

}  // namespace host
