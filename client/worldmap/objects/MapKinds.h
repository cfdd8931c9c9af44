#pragma once
// The kinds of map objects. Each enters itself with one line in its own file; the registry then makes its objects, and
// MapModMain its layer:
//
//   MAP_KIND(ResMine, MapResMine, MapObjectLayerHandler<MapResMine, MapResMineContent>);
//   MAP_LAYER(MapSpace, ClientObjectLayerHandler<MapSpace, MapSpaceContent>);        one that the registry doesn't make
#include <map>
#include <optional>

#include "host/base/Type.h"
#include "worldmap/objects/model/MapObjClass.h"
#include "worldmap/scene/layers/LayerLogicHandler.h"

namespace SlgGame {

struct MapKinds {
  using Handler = std::unique_ptr<Velkin::BigSceneFx::LayerLogicHandler>;
  struct Kind {
    Handler (*makeHandler)() = nullptr;
    std::optional<MapObjClass> objClass;
  };

  static std::map<eMapObjType, Kind>& All();
  static Kind& Get(eMapObjType type) { return All()[type]; }  // empty for a type that nobody has entered

  template <class H>
  static Kind& Enter(eMapObjType type, std::optional<MapObjClass> objClass = {}) {
    return Get(type) = {[]() -> Handler { return std::make_unique<H>(); }, objClass};
  }
};

}  // namespace SlgGame

#define MAP_KIND(type, Class, ...)                                        \
  [[maybe_unused]] static const auto& REGISTER_JOIN(kind_, __COUNTER__) = \
      ::SlgGame::MapKinds::Enter<__VA_ARGS__>(::SlgGame::eMapObjType::type, ::SlgGame::MapObjClass::Of<Class>())
#define MAP_LAYER(type, ...)                                              \
  [[maybe_unused]] static const auto& REGISTER_JOIN(kind_, __COUNTER__) = \
      ::SlgGame::MapKinds::Enter<__VA_ARGS__>(::SlgGame::eMapObjType::type)
