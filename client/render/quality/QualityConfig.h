#pragma once
#include <optional>
#include <string>
#include <vector>

#include "host/draw/RenderQuality.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/DataAsset.h"

namespace SlgGame {

enum class QualityLevel : int32_t { None, Low, Medium, High, VeryHigh, Num };
enum class FPSLevel : int32_t { None, Low, Medium, High, Num };

// "High"; its number where it has no name.
std::string NameOf(QualityLevel level);

// Which graphics processors belong to a tier.
struct ModelNumberLimitConfig {
  struct NumberCondition {
    int MinNumber = 0, MaxNumber = 0;
    std::string IncludeKeyword;

    bool CheckNumber(int number) const { return MinNumber <= number && number <= MaxNumber; }
    bool Check(const std::string& name, int number) const;
    void Fields(host::FieldList& f);
  };
  struct Item {
    std::string ModelBaseName;
    std::vector<NumberCondition> NumberConditions;  // none: every number

    bool Check(const std::string& name, int number) const;
    void Fields(host::FieldList& f);
  };

  std::vector<Item> Items;

  bool Check(const std::string& name, int number) const;
  void Fields(host::FieldList& f);
};

// What one tier asks of the device.
struct QualityInfo {
  int maxRenderHeightResolution = 1080;  // of the picture's short side
  float ScreenResolutionScale = 1;       // below 0: 1
  FPSLevel defaultFPSLevel = FPSLevel::Low;
  int32_t bigSceneDecorationLod = 0;  // the map makes only those blocks whose view mask has all of these bits
  int shaderLodLevel = 300, masterTextureLimit = 0;
  host::AnisotropicFiltering anisotropicFiltering = host::AnisotropicFiltering::Enable;
  int skinWeights = 4;
  bool supportsCameraDepthTexture = false, supportsCameraOpaqueTexture = false;
  bool supportsCameraTransTexture = false;  // nothing reads it
  bool supportsHDR = false;
  int msaaSampleCount = 1;
  float renderScale = 1;
  bool supportsMainLightShadows = false, supportsSoftShadows = false;
  int mainLightShadowmapResolution = 1024;
  host::AdditionalLightsMode additionalLightsRenderingMode = host::AdditionalLightsMode::Disabled;
  int maxAdditionalLightsCount = 0;
  host::ColorGradingMode colorGradingMode = host::ColorGradingMode::LowDynamicRange;
  bool enableBloom = false, enableDepthOfField = false, enableMaskBlurAndDesaturate = false;
  int battleLodBias = 0;
  float uimodelRtScale = 1;
  bool shadowTransparentReceive = false;
  std::optional<ModelNumberLimitConfig> defaultGPUModelNumber;

  void Fields(host::FieldList& f);
};

// Devices whose model's name holds `Name` get that tier.
struct QualityDesc {
  std::string Name;
  int Level = 0;

  void Fields(host::FieldList& f);
};

class QualityConfig : public host::DataAsset {
  DESCRIBE(QualityConfig, host::DataAsset)

 public:
  std::vector<int> FPSLevel;              // frames a second, the lowest level first
  std::vector<QualityInfo> qualityInfos;  // Low first
  std::vector<QualityDesc> deviceQualitys;

  // The lowest tier that claims a graphics processor of that name; None where none does.
  QualityLevel GetDefaultQulityByGPUModelNumber(const std::string& name) const;

  void Fields(host::FieldList& f) override;
};

}  // namespace SlgGame
