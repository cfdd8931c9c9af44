#pragma once
#include "host/base/Math.h"

namespace host {
class GameObject;
}

namespace SlgGame {

// Moves an object through three points: from `from` to `to`, and `lift` above `to` when `share` of the way is behind it.
void FlyInArc(host::GameObject& object, const host::Vec3& from, const host::Vec3& to, float share, float lift, float duration);

}  // namespace SlgGame
