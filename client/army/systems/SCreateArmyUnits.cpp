/*
 * Answers the CCreateArmyUnits requests of armies while the player is out: it runs CreateUnitsJob
 * on each matching chunk, with one set of settings for the whole frame, and then takes the
 * requests away. Chunks may run on several threads, so the jobs report a lack of data through one
 * atomic flag, which is read after the loop.
 */
#include <atomic>

#include "army/components/ArmyMoves.h"
#include "army/data/ArmyFormationData.h"
#include "army/systems/CreateUnitsJob.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"

namespace ECS::Zarn {

// Requests wait while the player is at home.
class SCreateArmyUnits : public System {
  static constexpr int kArmiesWorthThreads = 64;

  void OnCreate() override {
    query_ = WakeFor(QueryDesc().All<CArmy, CCreateArmyUnits, ArmyUnitInfo, CColor, Translation, Rotation, ChildEntity, CBounds>());
  }

  void OnUpdate() override {
    if (BattleSettings::IsInHome()) return;
    const auto settings = CreateUnitsSettings::Now();
    const BattleJob first(Entities());
    std::atomic<bool> lackedData = false;
    query_.ParallelForEachChunk(
        [&](Chunk& chunk, int index) {
          if (!CreateUnitsJob(first.ForBatch(index), settings).Execute(chunk)) lackedData = true;
        },
        kArmiesWorthThreads);
    // At once, so that a request made before the playback isn't lost with this one.
    Entities().RemoveComponent<CCreateArmyUnits>(query_);
    // The exchange is reached only when data was lacking, so the error is logged once in the life
    // of this system, not again with each request.
    if (lackedData && !std::exchange(complained_, true))
      VlkGame::D::Error("{0} is missing or lacks positions: armies in row formation get no units", ArmyFormationData::ResName);
  }

  Query query_;
  bool complained_ = false;
};
REGISTER_SYSTEM(SCreateArmyUnits, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
