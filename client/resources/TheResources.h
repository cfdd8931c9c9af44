#pragma once
#include "resources/ResourceManagerExtensions.h"

namespace Velkin::Resources {

// That of the running game; none before the engine has started.
inline IResourceManager* TheResources() { return ResourceManagerExtensions::GetResourceManager(Vlk::Root()); }

}  // namespace Velkin::Resources
