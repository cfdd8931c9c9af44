#pragma once
// Descriptors of classes that are looked up by name, by base or by interface.
//
//   class Button : public Control, public IClickable {
//     DESCRIBE(Button, Control, IClickable)
//     ...
//   };
//   REGISTER(Button);                            in the .cpp: can then be found and made by name
//   Type::Find("Button")->New<Control>(); TypeOf<Button>().Is(TypeOf<IClickable>())
//
// Bases that have no descriptor are left out. Compare descriptors by address: there is one a name in the process,
// also for classes of hot-loaded code.
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace host {

class Object;

// "Utils.Task" and "Task" of any class, for logs.
std::string FullName(const std::type_info& type);
std::string ShortName(const std::type_info& type);
// What the compiler calls a class or a function, readable.
std::string Demangle(const char* name);

class Type {
 public:
  const std::string& Name() const { return name_; }
  // True for the class itself and all it derives from.
  bool Is(const Type& base) const;
  // A new one as a `Base`, owned by the caller; none where it can't be made without arguments. For classes that are
  // not Objects, Base must be the class itself or, all the way up, its first base.
  template <class Base>
  Base* New() const {
    if constexpr (std::is_base_of_v<Object, Base>) return dynamic_cast<Base*>(static_cast<Object*>(Create()));
    else return static_cast<Base*>(Create());
  }
  void* Create() const { return create_ ? create_() : nullptr; }
  bool CanCreate() const { return create_ != nullptr; }
  const std::vector<const Type*>& Bases() const { return bases_; }

  // Nothing where no such class was registered. "A.B" and "A::B" name the same class.
  static const Type* Find(std::string_view name);
  // Every registered class that is a `base`, in the order of registration.
  static std::vector<const Type*> Derived(const Type& base);

  // One descriptor a name; a later call with the same name (code loaded anew) replaces bases and factory.
  static Type& Declare(std::string_view name, std::vector<const Type*> bases, void* (*create)());

 private:
  std::string name_;
  std::vector<const Type*> bases_;
  void* (*create_)() = nullptr;
};

template <class T>
const Type& TypeOf() {
  return T::StaticType();
}

namespace detail {
template <class T>
void* Make() {
  if constexpr (std::is_base_of_v<Object, T>) return static_cast<Object*>(new T);
  else return new T;
}
template <class T>
constexpr auto Maker() -> void* (*)() {
  if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) return &Make<T>;
  else return nullptr;
}
template <class... Bases>
std::vector<const Type*> BasesOf() {
  return {&TypeOf<Bases>()...};
}
}  // namespace detail
}  // namespace host

// First line of a described class; its full name is used where the class is looked up by name.
#define DESCRIBE_AS(Name, Class, ...)                                                                        \
 public:                                                                                                     \
  static const ::host::Type& StaticType() {                                                                  \
    static const ::host::Type& type =                                                                        \
        ::host::Type::Declare(Name, ::host::detail::BasesOf<__VA_ARGS__>(), ::host::detail::Maker<Class>()); \
    return type;                                                                                             \
  }                                                                                                          \
  virtual const ::host::Type& GetType() const { return StaticType(); }                                       \
                                                                                                             \
 private:
#define DESCRIBE(Class, ...) DESCRIBE_AS(#Class, Class, __VA_ARGS__)

#define REGISTER_JOIN2(a, b) a##b
#define REGISTER_JOIN(a, b) REGISTER_JOIN2(a, b)
// At namespace scope in a .cpp.
#define REGISTER(Class) \
  [[maybe_unused]] static const ::host::Type& REGISTER_JOIN(registered_, __COUNTER__) = ::host::TypeOf<Class>()

using host::Type;
using host::TypeOf;
