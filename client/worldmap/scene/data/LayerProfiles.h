#pragma once
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "resources/IResourceManager.h"

namespace Velkin::BigSceneFx {

// When a hidden content is released: after its delay, after that and once it is far from the view, or at once.
enum class EContentReleaseMode : int32_t { DelayReleaseByTime, DelayReleaseByTimeAndPos, Immediate };
// Which of the waiting contents is shown first.
enum class ContentSortType : int32_t { None, SortByPriority, SortByViewDistance };

// How the contents of each layer come and go.
class LayerProfiles : public host::DataAsset {
  DESCRIBE(LayerProfiles, host::DataAsset)

 public:
  struct LayerInfo {
    std::string name, comment;
    bool needCreateContentQueue = false;
    Resources::LoadPriority loadPriority = Resources::LoadPriority::Default;
    ContentSortType sortType = ContentSortType::None;
    EContentReleaseMode releaseMode = EContentReleaseMode::DelayReleaseByTime;
    float delayReleaseTime = 0;

    void Fields(host::FieldList& f);
  };

  static Ref<LayerProfiles> Inst;

  std::vector<LayerInfo> ConfigList;

  // The first of that name, or none.
  const LayerInfo* GetConfig(std::string_view name) const;
  void Fields(host::FieldList& f) override { f("ConfigList", ConfigList); }
};

}  // namespace Velkin::BigSceneFx
