/*
 * Reads the quality asset and rates a graphics processor by its name. The check runs from the
 * tiers down through items to number conditions, and the first tier with a match gives the level.
 * The Fields methods tie the keys of the asset to the members.
 */
#include "render/quality/QualityConfig.h"

#include <algorithm>
#include <charconv>

#include "host/base/Format.h"
#include "util/D2.h"

namespace SlgGame {

REGISTER(QualityConfig);

// The cast makes a negative level huge, so it takes the same way out as one past Num and is
// written as a number.
std::string NameOf(QualityLevel level) {
  static constexpr const char* kNames[] = {"None", "Low", "Medium", "High", "VeryHigh", "Num"};
  return size_t(level) < std::size(kNames) ? kNames[size_t(level)] : ToText(level);
}

// Without a keyword the number alone decides, since an empty string is found in any name.
bool ModelNumberLimitConfig::NumberCondition::Check(const std::string& name, int number) const {
  return CheckNumber(number) && name.find(IncludeKeyword) != name.npos;
}

// The base name may stand anywhere in the name, in the same case. One fitting condition is enough.
bool ModelNumberLimitConfig::Item::Check(const std::string& name, int number) const {
  auto holds = [&](const NumberCondition& condition) { return condition.Check(name, number); };
  return name.find(ModelBaseName) != name.npos && (NumberConditions.empty() || std::ranges::any_of(NumberConditions, holds));
}

bool ModelNumberLimitConfig::Check(const std::string& name, int number) const {
  return std::ranges::any_of(Items, [&](const Item& item) { return item.Check(name, number); });
}

QualityLevel QualityConfig::GetDefaultQulityByGPUModelNumber(const std::string& name) const {
  // The first run of digits is the model number: "Mali-G52 2EEMC2" gives 52. The hyphen is not
  // taken for a minus, since reading starts at a digit.
  size_t digits = name.find_first_of("0123456789");
  int number = 0;
  // A name without digits, or with a number too big for an int, matches no tier, not even one
  // without number conditions.
  if (digits == name.npos || std::from_chars(&name[digits], name.data() + name.size(), number).ec != std::errc())
    return QualityLevel::None;
  D2::LogImportant(Format("graphicsDeviceName: {0}, gpuModelNumber: {1}", name, number));
  for (size_t i = 0; i < qualityInfos.size(); ++i) {
    const auto& rule = qualityInfos[i].defaultGPUModelNumber;
    if (!rule || !rule->Check(name, number)) continue;
    // The list has no entry for None, so index 0 is Low.
    auto level = QualityLevel(i + 1);
    D2::LogImportant(Format("DefaultQualityLevel: {0}, graphicsDeviceName: {1}, gpuModelNumber: {2}", NameOf(level), name, number));
    return level;
  }
  return QualityLevel::None;
}

void ModelNumberLimitConfig::NumberCondition::Fields(host::FieldList& f) {
  f("MinNumber", MinNumber);
  f("MaxNumber", MaxNumber);
  f("IncludeKeyword", IncludeKeyword);
}

void ModelNumberLimitConfig::Item::Fields(host::FieldList& f) {
  f("ModelBaseName", ModelBaseName);
  f("NumberConditions", NumberConditions);
}

void ModelNumberLimitConfig::Fields(host::FieldList& f) { f("Items", Items); }

// A key that the asset leaves out keeps the default from the header. Renaming a string here cuts
// off the assets that use it.
void QualityInfo::Fields(host::FieldList& f) {
  f("maxRenderHeightResolution", maxRenderHeightResolution);
  f("ScreenResolutionScale", ScreenResolutionScale);
  f("defaultFPSLevel", defaultFPSLevel);
  f("bigSceneDecorationLod", bigSceneDecorationLod);
  f("shaderLodLevel", shaderLodLevel);
  f("masterTextureLimit", masterTextureLimit);
  f("anisotropicFiltering", anisotropicFiltering);
  f("skinWeights", skinWeights);
  f("supportsCameraDepthTexture", supportsCameraDepthTexture);
  f("supportsCameraOpaqueTexture", supportsCameraOpaqueTexture);
  f("supportsCameraTransTexture", supportsCameraTransTexture);
  f("supportsHDR", supportsHDR);
  f("msaaSampleCount", msaaSampleCount);
  f("renderScale", renderScale);
  f("supportsMainLightShadows", supportsMainLightShadows);
  f("supportsSoftShadows", supportsSoftShadows);
  f("mainLightShadowmapResolution", mainLightShadowmapResolution);
  f("additionalLightsRenderingMode", additionalLightsRenderingMode);
  f("maxAdditionalLightsCount", maxAdditionalLightsCount);
  f("colorGradingMode", colorGradingMode);
  f("enableBloom", enableBloom);
  f("enableDepthOfField", enableDepthOfField);
  f("enableMaskBlurAndDesaturate", enableMaskBlurAndDesaturate);
  f("battleLodBias", battleLodBias);
  f("uimodelRtScale", uimodelRtScale);
  f("shadowTransparentReceive", shadowTransparentReceive);
  f("defaultGPUModelNumber", defaultGPUModelNumber);
}

void QualityDesc::Fields(host::FieldList& f) {
  f("Name", Name);
  f("Level", Level);
}

// The order inside FPSLevel and qualityInfos carries meaning: level n is read from index n - 1.
void QualityConfig::Fields(host::FieldList& f) {
  f("FPSLevel", FPSLevel);
  f("qualityInfos", qualityInfos);
  f("deviceQualitys", deviceQualitys);
}

}  // namespace SlgGame
