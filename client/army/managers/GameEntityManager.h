#pragma once
#include "army/managers/EntityContainer.h"

namespace ECS::Zarn {

struct CmdGameEntityCreate;

// Models, effects and schools of fish that the map's logic places by id. Main thread only.
class GameEntityManager : public EntityContainer<GameEntityManager> {
 public:
  static GameEntityManager& Inst();

  // With an id that is taken it is made all the same, but not recorded.
  Entity Create(const CmdGameEntityCreate& cmd);
  bool SetCountRatio(int64_t id, float ratio);
  bool SetPosition(int64_t id, const Vec3& position);
  // The id, or 0.
  int64_t Raycast(const Vec3& origin, const Vec3& direction) const;

 protected:
  void OnInit() override;

 private:
  const Archetype* mArchetype = nullptr;
  Query mRaycastQuery;
};

}  // namespace ECS::Zarn
