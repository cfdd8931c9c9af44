#pragma once
// Profiles of the world map, loaded by name when the game starts. What they hold comes with the scene that reads it.
#include "host/objects/DataAsset.h"

namespace Velkin::BigSceneFx {

// From which distances on names and bars show over the objects of the map.
class UIHeadLodProfiles : public host::DataAsset {
  DESCRIBE_AS("UIHeadLodProfiles", UIHeadLodProfiles, host::DataAsset)

 public:
  static Ref<UIHeadLodProfiles> Default;
};

// Sizes and places of what shows over the objects of the map.
class UIParamProfiles : public host::DataAsset {
  DESCRIBE_AS("UIParamProfiles", UIParamProfiles, host::DataAsset)

 public:
  static Ref<UIParamProfiles> Default;
};

// The layers of the world map and what belongs to each.
class LayerProfiles : public host::DataAsset {
  DESCRIBE_AS("LayerProfiles", LayerProfiles, host::DataAsset)

 public:
  static Ref<LayerProfiles> Instance;
};

// How the sea looks from below.
class UnderWaterProfiles : public host::DataAsset {
  DESCRIBE_AS("UnderWaterProfiles", UnderWaterProfiles, host::DataAsset)

 public:
  static Ref<UnderWaterProfiles> Default;
};

}  // namespace Velkin::BigSceneFx
