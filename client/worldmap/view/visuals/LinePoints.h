#pragma once
#include <memory>
#include <span>
#include <vector>

#include "host/base/Math.h"

namespace ECS::Zarn {
struct BPVector3;
}

namespace Velkin::BigSceneFx::View {

// Unless a line is told to duplicate them, it shares them with its caller and reads them again at each load.
using LinePoints = std::shared_ptr<const std::vector<host::Vec3>>;
using RoutePoints = const std::vector<ECS::Zarn::BPVector3>&;

}  // namespace Velkin::BigSceneFx::View
