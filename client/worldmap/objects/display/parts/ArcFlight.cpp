#include "worldmap/objects/display/parts/ArcFlight.h"

#include "ui/widgets/tween/TweenPath.h"

namespace SlgGame {

void FlyInArc(host::GameObject& object, const host::Vec3& from, const host::Vec3& to, float share, float lift, float duration) {
  host::Vec3 top = glm::mix(from, to, share);
  top.y = to.y + lift;
  auto* tween = VkGUI::TweenPath::Begin(&object, duration, {from, top, to});
  tween->worldSpace = true;
  tween->ForceRestPath();  // a pooled object still has its last way
}

}  // namespace SlgGame
