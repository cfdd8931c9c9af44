#pragma once
#include <memory>
#include <vector>

#include "host/draw/post/Volume.h"

namespace Velkin::BigSceneFx {

// Takes a volume's post-processing from one ambient to another, on a working copy that holds nothing else. What one side lacks fades
// from or to its first values.
class VolumeBlend {
 public:
  // From what the volume shows where `from` is none. Without a volume or a destination, nothing is blended.
  void Begin(host::Volume* volume, const host::VolumeProfile* from, const host::VolumeProfile* to);
  void Step(float t);

 private:
  struct Effect {
    std::unique_ptr<host::VolumeComponent> from, to;
  };

  Ref<host::Volume> _volume;
  Ref<host::VolumeProfile> _working;
  std::vector<Effect> _effects;
};

}  // namespace Velkin::BigSceneFx
