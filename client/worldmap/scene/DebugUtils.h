#pragma once
#include <vector>

#include "host/objects/Component.h"
#include "worldmap/scene/geometry/Ranges.h"

namespace Velkin::BigSceneFx {

class Layer;

// Keeps circles on the map for a tool to draw.
class DebugUtils : public host::Component {
  DESCRIBE(DebugUtils, host::Component)

 public:
  struct CircleRangeDrawInfo {
    int id;
    Vec3 pos;
    float radius;
    host::Color color;
  };

  // On an object of its own, which outlasts scenes.
  static DebugUtils& Inst();

  // In place of the one with that id.
  void AddCircleRange(int id, const CircleRange& range, const host::Color& color);
  void RemoveCircleRange(int id);
  const std::vector<CircleRangeDrawInfo>& CircleRanges() const { return _circleRanges; }

 private:
  std::vector<CircleRangeDrawInfo> _circleRanges;
};

// Names the layer that a tool shows.
class LayerDebuger : public host::Component {
  DESCRIBE(LayerDebuger, host::Component)

 public:
  Ref<Layer> Root;
};

}  // namespace Velkin::BigSceneFx
