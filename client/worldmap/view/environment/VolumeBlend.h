#pragma once
#include <memory>
#include <vector>

#include "host/draw/post/Volume.h"

namespace Velkin::BigSceneFx {

// Takes a volume from its shared profile towards another, on a working copy. What one side lacks fades from or to its first values.
class VolumeBlend {
 public:
  // From what the volume shows where `from` is none. Without one of the three, nothing is blended.
  void Begin(host::Volume* volume, host::VolumeProfile* from, host::VolumeProfile* to);
  void Step(float t);
  void Clear();

 private:
  const host::VolumeComponent& Side(const host::VolumeProfile& profile, const Type& type);

  Ref<host::Volume> _volume;
  Ref<host::VolumeProfile> _from, _to, _working, _halfWay;
  std::vector<std::unique_ptr<host::VolumeComponent>> _defaults;
};

}  // namespace Velkin::BigSceneFx
