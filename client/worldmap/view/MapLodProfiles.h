#pragma once
#include "host/objects/DataAsset.h"

namespace Velkin::BigSceneFx {

// From which distances on the world map shows how much. The map's camera will read it.
class MapLodProfiles : public host::DataAsset {
  DESCRIBE_AS("MapLodProfiles", MapLodProfiles, host::DataAsset)

 public:
  static Ref<MapLodProfiles> Default;
};

}  // namespace Velkin::BigSceneFx
