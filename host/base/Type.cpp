/*
 * Keeps one descriptor per class name for the whole process and finds them by name or by base.
 * Declare makes or refreshes a descriptor, Find and Derived read the registry under the same lock,
 * and names are stored with dots, whichever way they are written.
 */
#include "host/base/Type.h"

#include <cxxabi.h>

#include <cstdlib>
#include <deque>
#include <memory>
#include <mutex>
#include <unordered_map>

#include "host/base/Strings.h"

namespace host {
namespace {

struct Registry {
  std::recursive_mutex lock;
  // Descriptors are compared and kept by address, and a deque leaves them in place as it grows.
  std::deque<Type> types;
  std::unordered_map<std::string, Type*> byName;
};

Registry& TheRegistry() {
  // Never destroyed, so descriptors stay valid while other statics are torn down.
  static Registry* registry = new Registry;
  return *registry;
}

}  // namespace

std::string Demangle(const char* name) {
  int status = 0;
  std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(name, nullptr, nullptr, &status), std::free);
  // A name that can't be demangled is returned as it came.
  return status == 0 ? text.get() : name;
}

std::string FullName(const std::type_info& type) { return ReplaceAll(Demangle(type.name()), "::", "."); }

std::string ShortName(const std::type_info& type) {
  std::string name = FullName(type);
  // Dots inside "<...>" belong to arguments.
  size_t dot = name.find_last_of('.', name.find('<'));
  // "Box.Item<A.B>" is searched backwards from the "<" and gives "Item<A.B>".
  return dot == std::string::npos ? name : name.substr(dot + 1);
}

bool Type::Is(const Type& base) const {
  if (this == &base) return true;
  for (const Type* own : bases_)
    if (own->Is(base)) return true;
  return false;
}

const Type* Type::Find(std::string_view name) {
  Registry& registry = TheRegistry();
  std::lock_guard guard(registry.lock);
  auto found = registry.byName.find(ReplaceAll(name, "::", "."));
  return found == registry.byName.end() ? nullptr : found->second;
}

std::vector<const Type*> Type::Derived(const Type& base) {
  Registry& registry = TheRegistry();
  std::lock_guard guard(registry.lock);
  std::vector<const Type*> found;
  // A class counts as its own base, so a registered `base` is in the result too.
  for (const Type& type : registry.types)
    if (type.Is(base)) found.push_back(&type);
  return found;
}

Type& Type::Declare(std::string_view name, std::vector<const Type*> bases, void* (*create)()) {
  Registry& registry = TheRegistry();
  std::lock_guard guard(registry.lock);
  // A new name starts with a null pointer here; the reference lets the lines below fill the entry
  // itself.
  Type*& type = registry.byName[ReplaceAll(name, "::", ".")];
  if (!type) {
    type = &registry.types.emplace_back();
    type->name_ = ReplaceAll(name, "::", ".");
  }
  // Set on each call, while the address stays, so whoever holds the descriptor sees the new bases
  // and factory.
  type->bases_ = std::move(bases);
  type->create_ = create;
  return *type;
}

}  // namespace host
