/*
 * Formats vectors for debug text with two decimals per component, so 1 and 2.5 give (1.00, 2.50).
 */
#include "worldmap/view/camera/CameraComponent.h"

#include "host/base/Format.h"

namespace Velkin::BigSceneFx {

std::string CameraComponent::DebugText(const host::Vec2& v) { return Format("({0:F2}, {1:F2})", v.x, v.y); }
std::string CameraComponent::DebugText(const host::Vec3& v) { return Format("({0:F2}, {1:F2}, {2:F2})", v.x, v.y, v.z); }

}  // namespace Velkin::BigSceneFx
