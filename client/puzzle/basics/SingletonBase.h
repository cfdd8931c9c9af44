#pragma once
#include "util/Singletion.h"

namespace Assets::AOTAssembly::Game::Link {

// The one T, made when first asked for by any thread, and kept until the process ends.
template <class T>
class SingletonBase {
 public:
  static T& GetInstance() { return Singletion<T>::Inst(); }
};

}  // namespace Assets::AOTAssembly::Game::Link
