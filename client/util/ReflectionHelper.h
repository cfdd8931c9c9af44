#pragma once
#include <string>
#include <string_view>
#include <typeinfo>

#include "host/base/Action.h"
#include "host/base/Type.h"

namespace Utils {

// Makes objects of registered classes by name ("SlgGame.Castle"); the caller owns them.
class ReflectionHelper {
 public:
  // What makes objects of the class without arguments; none where nothing does.
  static Func<void*> GetDefaultContructorInfo(const Type& type) {
    if (!type.CanCreate()) return {};
    return [&type] { return type.Create(); };
  }
  // As Type::Create gives them. None for an unknown class.
  static void* CreateInstance(const Type* type) { return type ? type->Create() : nullptr; }
  static void* CreateObject(std::string_view name) { return CreateInstance(Type::Find(name)); }
  // None for an unknown class; throws std::bad_cast where it isn't a T.
  template <class T>
  static T* CreateInstance(std::string_view name) {
    const Type* type = Type::Find(name);
    if (!type) return nullptr;
    if (!type->Is(TypeOf<T>())) throw std::bad_cast();
    return type->New<T>();
  }
  // Class names are unique in the game, whatever module the class comes from.
  template <class T>
  static T* CreateInstance(std::string_view fullName, std::string_view moduleName) {
    return CreateInstance<T>(fullName);
  }
  // None also where it isn't a T.
  template <class T>
  static T* CreateInstance(std::string_view moduleName, std::string_view nameSpace, std::string_view className) {
    const Type* type = Type::Find(std::string(nameSpace) + "." + std::string(className));
    return type && type->Is(TypeOf<T>()) ? type->New<T>() : nullptr;
  }
};

}  // namespace Utils
