#pragma once
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"

namespace host {
class Mesh;
}

// For content tools: colours and stacks the layers of a field. A vertex's blue names its layer; its red says how far it is
// from that layer's edge.
class FieldEditorModifyierScriptableObject : public host::DataAsset {
  DESCRIBE(FieldEditorModifyierScriptableObject, host::DataAsset)

 public:
  struct LayerConfig {
    host::Color color = GetDefaultConfig();

    static host::Color GetDefaultConfig() { return {1, 1, 1, 0}; }
    // More opaque towards the edge.
    host::Color GetVertexColor(const host::Color& meshColor, float fadePow, float clmapedTarget) const;
    void Fields(host::FieldList& f) { f("color", color); }
  };

  std::string relativeName;
  int x = 0, y = 0;
  std::vector<LayerConfig> config;  // the top layer first
  float layerOffset = 1, fadeRange = 0.05f, fadeValue = 1;

  void Bake(const host::Mesh& originData, host::Mesh& targetMesh) const;
  host::Color GetConfig(int index) const;

  void Fields(host::FieldList& f) override;
};
