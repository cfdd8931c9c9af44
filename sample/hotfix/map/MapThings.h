#pragma once
// The world's castles, mines and marches on a loaded map: a node for each, and a visual while that is in view.
#include "sample/hotfix/world/WorldMod.h"

namespace host {
class GameObject;
}
namespace Velkin::BigSceneFx {
class Layer;
}

namespace SlgGame::Hotfix {

class MapThings : public host::Tracked {
 public:
  MapThings();
  ~MapThings();

  int LayerId(WorldObject::Kind kind) const;
  int64_t Node(const WorldObject& object) const;
  const WorldObject* Nearest(const host::Vec3& point, float reach) const;  // of those that show
  host::GameObject* Model(const WorldObject& object) const;                // none until it has loaded
  void Hop(const WorldObject& object);

 private:
  static constexpr int kLines = 0;  // the other layers are those of the kinds

  void Place(const WorldObject& object);
  void Remove(const WorldObject& object);
  template <class Change>
  void Refresh(Change);

  Velkin::BigSceneFx::Layer* layers_[4];
};

}  // namespace SlgGame::Hotfix
