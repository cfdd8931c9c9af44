#pragma once
#include <memory>
#include <vector>

#include "host/draw/post/Volume.h"

namespace Velkin::BigSceneFx {

// Takes a volume's post-processing from one ambient to another, on a working copy of its own. What one side lacks fades from or to
// its first values. Both sides may be none.
class VolumeBlend {
 public:
  // One that cuts another blend short goes on from what that shows.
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
