#pragma once
// The host's vectors under the short names that camera, light and visuals use.
#include "host/base/Vectors.h"

namespace Velkin::BigSceneFx {

using host::Quat;
using host::Vec2;
using host::Vec3;
using host::Vec4;

}  // namespace Velkin::BigSceneFx
