/*
 * Applies one size factor to all units and, for units with a distance band, a further scale by
 * camera distance. The static accessors reach the living system through a shared pointer. Setting
 * the factor only marks it as dirty, and the next update then rescales every matching unit along
 * with what it wears.
 */
#include "army/systems/SArmyUnitGlobalScale.h"

#include "army/components/ArmyParts.h"
#include "army/components/CArmy.h"
#include "army/components/CBattleUnit.h"
#include "ecs/motion/Attachments.h"
#include "ecs/motion/Moves.h"
#include "ecs/world/BattleSettings.h"
#include "ecs/world/Links.h"
#include "engine/core/AtRestart.h"
#include "facade/BigScene.h"
#include "host/entities/Transforms.h"

namespace ECS::Zarn {

// Set in OnCreate and cleared in OnDestroy. In between worlds the factor reads as 1 and a new one
// is dropped.
static SArmyUnitGlobalScale* instance = nullptr;

float BattleSettings::ArmyUnitGlobalScale() { return instance ? instance->GlobalScale() : 1; }

void BattleSettings::ArmyUnitGlobalScale(float scale) {
  if (instance) instance->GlobalScale(scale);
}

// The home may have been open.
static const VlkGame::AtRestart renew([] { BattleSettings::ArmyUnitGlobalScale(1); });

SArmyUnitGlobalScale* SArmyUnitGlobalScale::Inst() { return instance; }

void SArmyUnitGlobalScale::GlobalScale(float scale) {
  scale = std::max(scale, 0.001f);  // what units wear grows in proportion, and would never come back from 0
  if (std::fabs(scale - mGlobalScale) >= 0.001f) {
    mGlobalScale = scale;
    mDirty = true;
  }
}

void SArmyUnitGlobalScale::OnCreate() {
  instance = this;
  query_ = WakeFor(QueryDesc().All<CArmyUnit, CBattleUnit, Translation, Scale>().None<CDisableUnitGlobalScale>());
}

void SArmyUnitGlobalScale::OnUpdate() {
  if (!std::exchange(mDirty, false)) return;
  query_.ForEach(
      [&entities = Entities(), factor = mGlobalScale](Entity entity, CBattleUnit& unit, Scale& scale, CScaleByCurve* swelling) {
        // The ratio of the new size to the present one, so it must be taken before unit.Scale is
        // overwritten. With an initial 2, a factor of 0.5 and a present 2 it is 0.5.
        const float growth = unit.InitScale * factor / unit.Scale;
        // What it wears and holds has a size of its own.
        if (std::isnormal(growth))
          for (const ChildEntity& part : entities.FindBuffer<ChildEntity>(entity))
            if (auto* worn = entities.FindWritable<CAttachment>(part.Value); worn && worn->ApplyRotation && !worn->ApplyScale)
              worn->LocalScale *= growth;
        scale.Value = unit.Scale = unit.InitScale * factor;
        unit.EffectScale = unit.InitEffectScale * factor;
        if (swelling) swelling->BaseScale = unit.Scale;
      });
}

void SArmyUnitGlobalScale::OnDestroy() { instance = nullptr; }

REGISTER_SYSTEM(SArmyUnitGlobalScale, .group = "SimulateSystemGroup");

class SDynamicScale : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmyUnit, CDynamicScale, Scale>()); }

  void OnUpdate() override {
    const auto& viewDist = Velkin::BigSceneFx::Facade::Common::GetViewDist;
    query_.ParallelForEach([view = viewDist ? viewDist() : 0, factor = BattleSettings::ArmyUnitGlobalScale()](
                               const CDynamicScale& band, Scale& scale) {
      float distance = std::max(std::min(view, band.MaxDistance), band.BaseDistance);
      // At least 0.1, so that a band without width doesn't divide by zero.
      float width = std::fmax(band.MaxDistance - band.BaseDistance, 0.1f);
      // For distances 10 to 30 and scales 1 to 2, a view distance of 20 gives 1.5, times the
      // factor.
      scale.Value = (band.BaseScale + (band.MaxScale - band.BaseScale) * (distance - band.BaseDistance) / width) * factor;
    });
  }

  Query query_;
};
// Both systems write Scale; running later lets the value by distance stand.
REGISTER_SYSTEM(SDynamicScale, .group = "SimulateSystemGroup", .after = {"SArmyUnitGlobalScale"});

}  // namespace ECS::Zarn
