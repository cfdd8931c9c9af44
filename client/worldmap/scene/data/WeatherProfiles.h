#pragma once
// What hides the map: the fog over land that wasn't explored, and the clouds.
#include <string>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/objects/DataAsset.h"

namespace Velkin::BigSceneFx {

struct WarFogConst {
  static constexpr int FogServerDataSize = 3, FogGroupSizeX = 32, FogGroupSizeY = 8;
  static constexpr const char *WarFogMatName = "WarFogMat.mat", *WarFogMeshName = "WarFogMesh.mesh";
  static constexpr const char *WarFogBrushMatName = "BrushMat.mat", *WarFogCtrlRTMatName = "CtrlTexMat.mat";
};

class WarFogProfiles : public host::DataAsset {
  DESCRIBE(WarFogProfiles, host::DataAsset)

 public:
  static Ref<WarFogProfiles> Default;

  Ref<host::Mesh> fogMesh;
  Ref<host::Material> fogMaterial;
  int brushRenderPassEvent = 0;  // as host::RenderPass counts
  Ref<host::Material> bruhsMaterial, ctrlRTMat, selectfogGroupMat;
  float brushAniTexExploreRate = 0.45f, brushTexExploreRate = 0.6f, brushRotationSpeed = 5;
  float moveMaxDelayed = 1.5f, moveExponent = 1, moveDelayedScale = 0.3f;

  void Fields(host::FieldList& f) override;
};

struct BigSceneCloudLayerData {
  float CloudHeight = 0, MaxVisibleHeight = 0;
  int CloudNum = 0;
  float XRangeMin = 0, XRangeMax = 1, YRangeMin = 0, YRangeMax = 1;

  void Fields(host::FieldList& f);
};

class BigSceneCloudProfiles : public host::DataAsset {
  DESCRIBE(BigSceneCloudProfiles, host::DataAsset)

 public:
  std::vector<std::string> CloudTemplate;
  std::vector<BigSceneCloudLayerData> CloudLayers;

  void Fields(host::FieldList& f) override;
};

// A picture that steers how the fog opens.
class ExploreCtrlTex {
 public:
  // Of a built-in picture; empty, with a line in the log, where there is none.
  explicit ExploreCtrlTex(const std::string& path);

  int Width() const { return _width; }
  int Height() const { return _height; }
  int RadiusX() const { return _width / 2; }
  int RadiusY() const { return _height / 2; }
  // From the lower left. False unless both lie in [0, 1).
  bool GetColorByOffset(float x01, float y01, host::Color32& color) const;

 private:
  int _width = 0, _height = 0;
  std::vector<host::Color32> _mainTowerBuffer;
};

}  // namespace Velkin::BigSceneFx
