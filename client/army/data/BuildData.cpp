/*
 * Loads the asset with the building outlines, hands it to the CityConfigCache and undoes both at a
 * restart. Unlike BlobAssetData::Init, PreLoad tries again on the next call after a failed load,
 * since only a held asset stops it.
 */
#include "army/data/BuildData.h"

#include "army/data/BlobAssetData.h"
#include "army/data/CityConfig.h"
#include "engine/core/AtRestart.h"
#include "host/objects/Fields.h"

namespace ECS::Zarn {

REGISTER(BuildData);
Ref<BuildData> BuildData::buildInst;
static const VlkGame::AtRestart renewBuilds(&BuildData::Destroy);

void BuildData::PreLoad() {
  if (buildInst) return;
  buildInst = static_cast<BuildData*>(LoadDataAsset(BuildResName, host::TypeOf<BuildData>()));
  if (buildInst) CityConfigCache::InitCityConfigs(*buildInst);
}

void BuildData::Destroy() {
  if (std::exchange(buildInst, nullptr)) ReleaseDataAsset(BuildResName);
  // This runs even if no asset was held, and empties the sieges too.
  CityConfigCache::Clear();
}

void BuildData::Region::Fields(host::FieldList& f) {
  f("Id", Id);
  f("Points", Points);
}
void BuildData::Fields(host::FieldList& f) { f("regions", regions); }

}  // namespace ECS::Zarn
