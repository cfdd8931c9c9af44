#pragma once
#include <cstdint>
#include <functional>
#include <type_traits>

namespace host::entities {

// Names one entity of one world. `Entity{}` is the null entity. A negative index is an entity that a command buffer
// will make: it means something only to that buffer.
struct Entity {
  int32_t Index = 0;
  int32_t Version = 0;

  explicit operator bool() const { return Index != 0; }
  bool operator==(const Entity&) const = default;
};

// Borrows a lambda for the length of a call, so that what takes it needs no template and no memory.
template <class Signature>
class FunctionRef;
template <class R, class... Args>
class FunctionRef<R(Args...)> {
 public:
  template <class F>
    requires(!std::is_same_v<F, FunctionRef> && std::is_invocable_r_v<R, const F&, Args...>)
  FunctionRef(const F& f)
      : object_(&f), call_([](const void* object, Args... args) -> R { return (*static_cast<const F*>(object))(args...); }) {}
  R operator()(Args... args) const { return call_(object_, args...); }

 private:
  const void* object_;
  R (*call_)(const void*, Args...);
};

using EntityVisitor = FunctionRef<void(Entity&)>;

}  // namespace host::entities

template <>
struct std::hash<host::entities::Entity> {
  size_t operator()(const host::entities::Entity& entity) const { return size_t(entity.Index); }
};
