#pragma once
#include <string>
#include <unordered_set>

#include "host/objects/Component.h"

namespace Dorrel {

class GameObjectPool;
class GameObjectPoolByLocalScale;

// Knows all pools of scene objects.
class GameObjectPoolProfiler {
 public:
  static GameObjectPoolProfiler& Instance();
  std::unordered_set<const GameObjectPool*> ActivePools;
  std::unordered_set<const GameObjectPoolByLocalScale*> ScalePools;
  void AddPool(const GameObjectPool* pool) { ActivePools.insert(pool); }
  void RemovePool(const GameObjectPool* pool) { ActivePools.erase(pool); }
  void AddPositionPool(const GameObjectPoolByLocalScale* pool) { ScalePools.insert(pool); }
  void RemovePositionPool(const GameObjectPoolByLocalScale* pool) { ScalePools.erase(pool); }
  // A line for each active pool: how many are out, how many there are, and the most that were out at once.
  std::string Report() const;
};

// Shows the report in the text of its object.
class GameObjectPoolProfilerGUI : public host::Component {
  DESCRIBE_AS("Dorrel.GameObjectPoolProfilerGUI", GameObjectPoolProfilerGUI, host::Component)

 public:
  bool showGUI = false;
  void Fields(host::FieldList& f) override { f("showGUI", showGUI); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
};

}  // namespace Dorrel
