#pragma once
#include <string>
#include <vector>

#include "ecs/rendering/RenderComponents.h"

namespace ECS {

struct FrameRateDetectionData {
  float SampleInterval = 1, LowFPS = 15, LowFPSCheckTime = 3;
  void Fields(host::FieldList& f);
};

// The battle data and the quality tier write over these, on the main thread.
class EntitySettings {
 public:
  static FrameRateDetectionData FrameRateDetection;
  // Where the levels from 1 on begin, for something of LodBaseRadius.
  static float LodMinDistance2Levels;
  static Vec2 LodMinDistance3Levels;
  static Vec3 LodMinDistance4Levels;
  static Vec4 LodMinDistance5Levels;
  static float LodBaseRadius;
  static Vec2 LodDistanceScaleRange;
  static int32_t LodBias;
  static std::vector<std::string> MatEffectKeywords;

  // For 2 to 5 levels; anything else is logged.
  static CLodGroup CreatLodGroup(int32_t levelCount, float radius);
  // How far an effect's child of this level is seen: level 1 the farthest.
  static float GetViewDistance(int32_t levelCount, int32_t level);
};

}  // namespace ECS
