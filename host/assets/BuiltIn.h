#pragma once
// Assets that are there before any bundle is opened, by path without extension: "Launch/LaunchUI/UI-Launch". They come
// from builtin.bundle among the packaged assets. Main thread only.
#include <string_view>

#include "host/objects/Object.h"

namespace host {

class AssetBundle;

class BuiltIn {
 public:
  // None, with an error in the log, where there is no such asset.
  static Object* Load(std::string_view path, const Type& type);
  template <class T>
  static T* Load(std::string_view path) {
    return static_cast<T*>(Load(path, TypeOf<T>()));
  }

  // The bundle itself; none where there is none. Assets of other bundles find theirs here too.
  static AssetBundle* Bundle();
  // Tests: this bundle instead; none goes back to the packaged one.
  static void Use(AssetBundle* bundle);
};

}  // namespace host
