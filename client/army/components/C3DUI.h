#pragma once
#include "ecs/Ecs.h"

namespace ECS::Zarn {

// A widget that follows an entity, or the centre of an army. Its entity also holds the widget's Transform.
struct C3DUI {
  void EntityFields(EntityVisitor visit) { visit(TargetObj); }

  Entity TargetObj;
  bool IsCanScale = false;
  float InitDistance = 0;  // the view distance at which its scale is 1
  float BaseY = 0;
  float MinDistance = 0, MaxDistance = 0;  // camera heights over BaseY; with ScaleAndOffset, view distances
  float MinScale = 0, MaxScale = 0;
  bool AutoClose = false;  // hidden at either limit of its scale
  Vec3 FollowOffset{0};
  bool ScaleAndOffset = false;  // then the next six take the place of the scales and of FollowOffset
  float MinLHOffsetY = 0, MaxLHOffsetY = 0, MinLodSize = 0, MaxLodSize = 0, OffsetX = 0, OffsetZ = 0;
  bool IsRelease = false;                  // parked out of sight
  Vec3 resultPosition{0}, resultScale{0};  // as last written to the widget
};

}  // namespace ECS::Zarn
