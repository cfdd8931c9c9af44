#pragma once
#include <optional>
#include <string>

#include "host/base/Action.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

class SceneAssetContent;

// What the map asks of the module that puts objects on it, which fills these when it starts. The map also runs without.
struct MapObjectHooks {
  using ContentLoaded = Action<SceneAssetContent*, int32_t>;

  static Action<> InitLayers;  // those of the land are there by then
  static Func<int32_t> MapLod;
  // Nodes that an older answer of the server confirmed are not shown.
  static Func<int32_t> LastCompleteSerialNumInLod2;
  static Func<std::optional<Vec3>> MyCastlePosition;
  static Func<std::string> MapConfID;
  static Func<ContentLoaded> OnSceneContentResLoad;  // who is told when a tile's water has loaded

  static void Clear();
  template <class T>
  static T Ask(const Func<T>& hook) {
    return hook ? hook() : T();
  }
};

}  // namespace Velkin::BigSceneFx
