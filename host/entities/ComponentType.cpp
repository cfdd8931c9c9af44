/*
 * Keeps the process-wide table of component types and gives each distinct struct one id. Register
 * fills an entry under a lock, and the other methods apply its functions to rows of values, or
 * work on plain bytes where a function is absent.
 */
#include "host/entities/ComponentType.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <mutex>
#include <stdexcept>

#include "host/base/Type.h"

namespace host::entities {
namespace {

// Initialised at compile time, so types can be registered during the static initialisation of
// other files.
constinit ComponentType types[kMaxTypes];

bool StartsAsZeros(const ComponentType& type) {
  // The trial value below is not destroyed, so only types without a destructor to run are tried.
  if (type.destroy) return false;
  std::vector<char> bytes(type.size);
  type.construct(bytes.data());
  return std::ranges::all_of(bytes, [](char byte) { return byte == 0; });
}

}  // namespace

const ComponentType& ComponentType::Of(TypeId id) { return types[id]; }

TypeId ComponentType::Register(const std::type_info& info, ComponentType type) {
  static std::mutex lock;
  // Never freed, because the names in the table point into its keys.
  static auto& known = *new std::map<std::tuple<std::string, uint32_t, const void*>, TypeId>;
  std::lock_guard hold(lock);
  std::string name = FullName(info);
  // Structs that are private to two files may have one name.
  const void* file = std::strstr(info.name(), "_GLOBAL__N_") ? &info : nullptr;
  // The first registration wins. A struct whose size has changed gets a new id.
  if (auto found = known.find({name, type.size, file}); found != known.end()) return found->second;
  if (known.size() == kMaxTypes) throw std::length_error("Too many component types: " + name);

  type.id = TypeId(known.size());
  type.name = std::get<0>(known.emplace(std::tuple(name, type.size, file), type.id).first->first).c_str();
  if (StartsAsZeros(type)) type.construct = nullptr;
  types[type.id] = type;
  return type.id;
}

void ComponentType::Construct(void* at, size_t count) const {
  if (!construct) return void(std::memset(at, 0, count * size));
  for (size_t i = 0; i < count; ++i) construct(static_cast<char*>(at) + i * size);
}

void ComponentType::Copy(void* to, const void* from, size_t count) const {
  // With no values the pointers may be null, which memcpy does not allow.
  if (!copy && count) return void(std::memcpy(to, from, count * size));
  for (size_t i = 0; i < count; ++i) copy(static_cast<char*>(to) + i * size, static_cast<const char*>(from) + i * size);
}

// Plain bytes may overlap freely. With a `relocate` function the values move front to back, so an
// overlapping target must lie below its source.
void ComponentType::Relocate(void* to, void* from, size_t count) const {
  if (!relocate && count) return void(std::memmove(to, from, count * size));
  for (size_t i = 0; i < count; ++i) relocate(static_cast<char*>(to) + i * size, static_cast<char*>(from) + i * size);
}

void ComponentType::Destroy(void* at, size_t count) const {
  if (!destroy) return;
  for (size_t i = 0; i < count; ++i) destroy(static_cast<char*>(at) + i * size);
}

}  // namespace host::entities
