#pragma once
// For tests and benchmarks of what objects show: the modules that draw them, and rows and models for mines, castles and monsters.
// All head widgets go to a stand-in for the hot-update half, which only notes them.
#include <set>

#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/testing/ObjectsRig.h"

namespace host {
class GameObject;
}

namespace SlgGame {

class CommonContent;
class ObjectDataBase;

class KindsRig : public ObjectsRig {
 public:
  static constexpr int64_t kMine = 300'001, kCastle = 100'002, kMonster = 400'001;

  explicit KindsRig(Files files = {}, std::string_view rows = "{}");
  ~KindsRig() override;

  static Held<Message::MapObject> Mine(int32_t resId = 101, int64_t id = kMine, float east = 0, float north = 0);
  static Held<Message::MapObject> Castle(int64_t id = kCastle, float east = 0);
  // Each type has the template of its number.
  static Held<Message::MapObject> Monster(int32_t type = 1, int64_t id = kMonster);

  static CommonContent& ContentOf(const ObjectDataBase* obj);
  bool HasWidget(const ObjectDataBase* obj, EHeadUIType type) const;
  // The active object from its root down whose name begins so and whose renderer, if any, is on. All that is loading comes first.
  host::GameObject* Shown(const ObjectDataBase* obj, std::string_view name);
  void FinishLoads();

  std::set<std::pair<int64_t, EHeadUIType>> widgets;
};

}  // namespace SlgGame
