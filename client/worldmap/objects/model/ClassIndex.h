#pragma once
#include <cstddef>
#include <typeinfo>

namespace SlgGame {

// Numbers from 0 for the classes below one base, the same in hot-loaded code.
size_t ClassIndex(const std::type_info& base, const std::type_info& type);

template <class Base, class T>
size_t ClassIndex() {
  static const size_t index = ClassIndex(typeid(Base), typeid(T));
  return index;
}

}  // namespace SlgGame
