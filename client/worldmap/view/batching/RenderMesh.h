#pragma once
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Shading.h"
#include "host/objects/Fields.h"

namespace Velkin::BigSceneFx {

// One part of a model, ready to be drawn.
struct RenderMesh {
  Ref<host::Mesh> mesh;
  int32_t subMeshIndex = 0;
  Ref<host::Material> material;
  host::ShadowCastingMode shadowCasting = host::ShadowCastingMode::Off;
  bool receiveShadows = false;
  host::Bounds localBounds;
  int32_t layer = 0;

  void Fields(host::FieldList& f);
};

// The same for entities that are drawn one by one, with a material of its own.
struct SCDRenderMesh {
  static constexpr bool kShared = true;
  Ref<host::Mesh> mesh;
  int32_t subMeshIndex = 0;
  Ref<host::Material> material;
  host::ShadowCastingMode shadowCasting = host::ShadowCastingMode::Off;
  bool receiveShadows = false;
  int32_t layer = 0;

  static SCDRenderMesh Create(const RenderMesh& source);
  void Destroy() const;  // its material
  bool Equals(const SCDRenderMesh& other) const;
  bool operator==(const SCDRenderMesh& other) const { return Equals(other); }
  size_t GetHashCode() const { return host::RefHash()(mesh) ^ host::RefHash()(material) ^ size_t(layer); }
  size_t Hash() const { return GetHashCode(); }
};

}  // namespace Velkin::BigSceneFx
