#pragma once
// Used inside host/assets alone.
#include <nlohmann/json.hpp>

namespace host {
using Json = nlohmann::ordered_json;
}
