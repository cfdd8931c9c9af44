#pragma once
#include <memory>
#include <string_view>

class dtNavMesh;

namespace Velkin::BigSceneFx::Detour {

// None where any count or index in it leads astray: the library itself trusts what it is given.
std::unique_ptr<dtNavMesh> ReadNavMesh(std::string_view bytes);

}  // namespace Velkin::BigSceneFx::Detour
