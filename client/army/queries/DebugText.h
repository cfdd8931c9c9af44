/*
 * Turns vectors, rotations, colours and enums into readable text and hands them, with other values
 * unchanged, to Format.
 */
#pragma once
// Format, for the values that commands hold.
#include "ecs/Ecs.h"
#include "host/base/Format.h"
#include "util/EnumValues.h"

namespace ECS::Zarn {

// The last branch returns a reference to the argument, so the result must not outlive it. An enum
// value without a name goes through ToText.
template <class T>
decltype(auto) Shown(const T& v) {
  if constexpr (std::is_same_v<T, Vec3>) return Format("({0:F2}, {1:F2}, {2:F2})", v.x, v.y, v.z);
  else if constexpr (std::is_same_v<T, Quat>) return Format("({0:F5}, {1:F5}, {2:F5}, {3:F5})", v.x, v.y, v.z, v.w);
  else if constexpr (std::is_same_v<T, host::Color>) return Format("RGBA({0:F3}, {1:F3}, {2:F3}, {3:F3})", v.r, v.g, v.b, v.a);
  else if constexpr (std::is_enum_v<T>) return Utils::EnumName(v).empty() ? ToText(v) : std::string(Utils::EnumName(v));
  else return v;
}

template <class... Args>
std::string DebugText(std::string_view format, const Args&... args) {
  return Format(format, Shown(args)...);
}

}  // namespace ECS::Zarn
