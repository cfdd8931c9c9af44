/*
 * Describes the layer settings by field and finds the entry for a layer by its name.
 */
#include "worldmap/scene/data/LayerProfiles.h"

namespace Velkin::BigSceneFx {

REGISTER(LayerProfiles);
Ref<LayerProfiles> LayerProfiles::Inst;

void LayerProfiles::LayerInfo::Fields(host::FieldList& f) {
  f("name", name);
  f("comment", comment);
  f("needCreateContentQueue", needCreateContentQueue);
  f("loadPriority", loadPriority);
  f("sortType", sortType);
  f("releaseMode", releaseMode);
  f("delayReleaseTime", delayReleaseTime);
}

// Compares whole names in list order. The pointer leads into ConfigList, so it holds only until
// that list changes.
const LayerProfiles::LayerInfo* LayerProfiles::GetConfig(std::string_view name) const {
  for (const LayerInfo& info : ConfigList)
    if (info.name == name) return &info;
  return nullptr;
}

}  // namespace Velkin::BigSceneFx
