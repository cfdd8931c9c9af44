#pragma once
#include <vector>

#include "ecs/Ecs.h"
#include "host/objects/DataAsset.h"

namespace ECS::Zarn {

// The outlines of the buildings that armies surround. The hot-update half loads it into the CityConfigCache.
class BuildData : public host::DataAsset {
  DESCRIBE(BuildData, host::DataAsset)

 public:
  static constexpr const char* BuildResName = "build_data.asset";
  static Ref<BuildData> buildInst;

  struct Region {
    int32_t Id = 0;
    std::vector<Vec3> Points;
    void Fields(host::FieldList& f);
  };

  static void PreLoad();
  static void Destroy();
  void Fields(host::FieldList& f) override;

  std::vector<Region> regions;
};

}  // namespace ECS::Zarn
