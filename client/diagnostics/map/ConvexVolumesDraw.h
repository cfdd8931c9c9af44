#pragma once
#include <array>

#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace host {
class Texture;
}

// A closed polygon with a number, as the navigation's tools write it down.
class ConvexVolumesItem {
 public:
  ConvexVolumesItem(int32_t pointCount, int32_t pointType);

  int32_t pointCount, pointType;  // a type of 0 or less shows no number
  std::vector<float> pointArray;  // z, y, x of each point

  void AddPointData(std::string_view str, int32_t index);  // three numbers; nothing for an index outside
};

// Draws the outlines and numbers of the listed volumes.
class ConvexVolumesDraw : public host::Component {
  DESCRIBE(ConvexVolumesDraw, host::Component)

 public:
  static inline std::vector<ConvexVolumesItem> ConvexVolumesItemList;
  static inline bool isLoad = false;
  static inline std::array<Ref<host::Texture>, 10> numberTextureArray;

  // The digits are icons, which the host loads.
  static void LoadRes() {}
  static void UnLoadRes() { isLoad = false; }
  void Draw();

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
