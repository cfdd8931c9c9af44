#pragma once
#include "host/draw/post/Volume.h"

namespace Velkin::BigSceneFx {

// The post-processing of ambients, on a volume's working copy. Only the quality tier says which of its effects are on. What else the
// copy holds, as the blur behind a dialog, is left to whoever put it there.
class VolumeBlend {
 public:
  // From what the volume shows where `from` is none. Without a volume or a destination, nothing is blended.
  void Begin(host::Volume* volume, host::VolumeProfile* from, host::VolumeProfile* to);
  // What one side lacks fades from or to its first values.
  void Step(float t);
  void Clear();
  // At once. Only shared, it needs no working copy.
  static void Show(host::Volume& volume, const host::VolumeProfile* ambient);
  static void Share(host::Volume& volume, host::VolumeProfile* ambient);

 private:
  Ref<host::Volume> _volume;
  Ref<host::VolumeProfile> _from, _to, _halfWay;
};

}  // namespace Velkin::BigSceneFx
