#pragma once
// Any copyable struct is a component, and a new one is `T{}`; one without fields is a tag. A struct says the rest itself:
//
//   static constexpr int kInlineCapacity = 4;    element of a buffer, of which so many lie inside the chunk
//   static constexpr bool kShared = true;        one value for a whole chunk; needs == and `size_t Hash() const`
//   static constexpr bool kPerChunk = true;      belongs to the chunk and not to its entities; starts as zeros
//   static constexpr bool kCleanUp = true;       outlasts the destruction of its entity
//   using WritesTo = LocalToWorld;               its own system writes that component: see QueryDesc::SoleWriterOf
//   void EntityFields(EntityVisitor visit) { visit(Target); }    so that command buffers can resolve deferred entities
//
// A scene object's component (anything `Tracked`) is attached by reference, and stored as a `Ref`.
#include <bitset>
#include <new>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "host/base/Ref.h"
#include "host/entities/Entity.h"

namespace host::entities {

using TypeId = uint16_t;
inline constexpr int kMaxTypes = 512;
inline constexpr TypeId kNoType = 0xffff;
using TypeMask = std::bitset<kMaxTypes>;

// Queries skip entities with one of these, unless they ask for it.
struct Prefab {};
struct Disabled {};

enum class Kind : uint8_t { Data, Tag, Buffer, Shared, PerChunk };

struct ComponentType {
  Kind kind = Kind::Data;
  bool cleanUp = false;
  TypeId id = kNoType, writesTo = kNoType;
  uint32_t size = 0, align = 1;  // of one value or element
  uint32_t inlineCapacity = 0;
  const char* name = nullptr;

  // None where zeros, copying the bytes or doing nothing is right.
  void (*construct)(void* at) = nullptr;
  void (*copy)(void* to, const void* from) = nullptr;
  void (*relocate)(void* to, void* from) = nullptr;
  void (*destroy)(void* at) = nullptr;
  void (*entityFields)(void* value, EntityVisitor visit) = nullptr;
  bool (*equal)(const void* a, const void* b) = nullptr;
  size_t (*hash)(const void* value) = nullptr;

  // Of `count` values side by side. The targets are raw memory, and Relocate leaves its source so.
  void Construct(void* at, size_t count) const;
  void Copy(void* to, const void* from, size_t count) const;
  void Relocate(void* to, void* from, size_t count) const;
  void Destroy(void* at, size_t count) const;

  static const ComponentType& Of(TypeId id);
  // One id a struct in the whole process, also for hot-loaded code.
  static TypeId Register(const std::type_info& info, ComponentType type);
};

template <class T>
using Stored = std::conditional_t<std::is_base_of_v<Tracked, T>, Ref<T>, T>;

template <class T>
TypeId IdOf();

namespace detail {
template <class Component>
[[gnu::noinline]] TypeId RegisterType() {
  using T = Stored<Component>;
  static_assert(alignof(T) <= 8);
  ComponentType type{.kind = std::is_empty_v<T> ? Kind::Tag : Kind::Data, .size = sizeof(T), .align = alignof(T)};
  type.construct = [](void* at) { new (at) T{}; };
  if constexpr (!std::is_trivially_copyable_v<T>) {
    type.copy = [](void* to, const void* from) { new (to) T(*static_cast<const T*>(from)); };
    type.relocate = [](void* to, void* from) {
      new (to) T(std::move(*static_cast<T*>(from)));
      static_cast<T*>(from)->~T();
    };
    type.destroy = [](void* at) { static_cast<T*>(at)->~T(); };
  }
  if constexpr (requires { T::kInlineCapacity; }) {
    type.kind = Kind::Buffer;
    type.inlineCapacity = T::kInlineCapacity;
  }
  if constexpr (requires { T::kPerChunk; }) {
    static_assert(std::is_trivially_copyable_v<T>);
    type.kind = Kind::PerChunk;
  }
  if constexpr (requires { T::kShared; }) {
    type.kind = Kind::Shared;
    type.equal = [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };
    type.hash = [](const void* value) -> size_t { return static_cast<const T*>(value)->Hash(); };
  }
  if constexpr (requires { T::kCleanUp; }) type.cleanUp = true;
  if constexpr (requires { typename T::WritesTo; }) type.writesTo = IdOf<typename T::WritesTo>();
  if constexpr (requires { &T::EntityFields; })
    type.entityFields = [](void* value, EntityVisitor visit) { static_cast<T*>(value)->EntityFields(visit); };
  return ComponentType::Register(typeid(T), type);
}
}  // namespace detail

template <class T>
TypeId IdOf() {
  static const TypeId id = detail::RegisterType<std::remove_const_t<T>>();
  return id;
}

template <class... T>
std::vector<TypeId> Types() {
  return {IdOf<T>()...};
}

}  // namespace host::entities
