/*
 * Keeps fighting armies turned to their enemies and plays the clashes between them. SFighting
 * turns an army and notes in IsTooFarInFighting whether the enemy has slipped out of reach.
 * SArmyFightingEffect runs a buffer of timers per army and spawns an effect between two units
 * where a timer fires, tagged with CFightingEffect. SFightingEffect destroys what carries that tag
 * once the army lacks CArmyFightingEffect, is too far away, or the launching unit is gone. The
 * systems meet only through these components, so removing CArmyFightingEffect is what ends a
 * fight's effects.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "battle/BattleJob.h"
#include "battle/Milliseconds.h"
#include "battle/combat/CFighting.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {
namespace {

using FightingEffectData = BlobBattleData::FightingEffectData;

// The lower bound also covers a zero range: {0, 0} yields 500 ms, {1000, 1000} yields 1000.
uint32_t DrawInterval(Xorshift& rand, const glm::uvec2& range) {
  return std::max(DrawBetween(rand, range.x, range.y), FightingEffectInstance::MinInterval);
}

}  // namespace

// The first wait comes from StartDelayRange; Update draws the later ones from IntervalRange.
FightingEffectInstance FightingEffectInstance::Create(ECS::Entity entity, const FightingEffectData& data, Xorshift& rand) {
  return {entity, 0, DrawInterval(rand, data.StartDelayRange)};
}

bool FightingEffectInstance::Update(FightingEffectInstance& instance, uint32_t deltaMs, const FightingEffectData& data,
                                    Xorshift& rand) {
  // The time must exceed the interval, not just reach it: at 100 ms a step, an interval of 500
  // fires on the sixth step, with 600.
  if ((instance.ElapsedTime += deltaMs) <= instance.PlayEffectInterval) return false;
  // Carries the overshoot into the next wait, here 100 ms. A long step that spans several
  // intervals still fires once. The max keeps the divisor from being 0.
  instance.ElapsedTime %= std::max(instance.PlayEffectInterval, 1u);
  instance.PlayEffectInterval = DrawInterval(rand, data.IntervalRange);
  return true;
}

// Keeps an army facing its enemy: it turns about its centre, and its units walk to their new slots.
class SFighting : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CArmy, Rotation, Translation, CFighting>()); }

  void OnUpdate() override {
    query_.ParallelForEach([&entities = std::as_const(Entities()), &commands = NextFrameCommands()](
                               SortKey key, CArmy& army, Translation& at, Rotation& turn, Buffer<const ChildEntity> children) {
      const CArmy* target = entities.Find<CArmy>(army.TargetArmy);
      if (!target || army.IgnoreRotation) return;
      const Vec3& middle = army.GetBoundingSphere().Center;
      // The army turns about the centre of its bounding sphere, which may lie away from its
      // Translation, so the centre is first brought into the world.
      Vec3 center = at.Value + turn.Value * middle;
      Vec3 way =
          (target->CityId > 0 ? army.TargetPosition : ArmyHelper::GetArmyCenter(army.TargetArmy, *target, entities)) - center;
      // Measured before the check for Move, so a marching army keeps its flag up to date. With
      // radii 3 and 4 and RetreatSucDist 4, the armies are too far apart beyond 11. If either side
      // can't retreat, the flag stays as it was.
      if (CanRetreat(army) && CanRetreat(*target)) {
        army.IsTooFarInFighting = glm::length(way) > army.Radius + target->Radius + BattleConst::RetreatSucDist;
        if (army.IsTooFarInFighting) return;
      }
      if (army.State == EArmyState::Move) return;
      Quat wanted = Math::CalcRotation(way, turn.Value);
      // The dot product of two unit quaternions is the cosine of half the angle between them. A
      // threshold of 0.99 therefore tolerates about 16 degrees before the army turns and its units
      // have to walk.
      if (glm::dot(turn.Value, wanted) > BattleData::Value().FightFollowAngleCos) return;
      turn.Value = wanted;
      // Moves the origin so that the centre stays in place under the new rotation.
      at.Value = center - wanted * middle;
      // The component is added through the command buffer because the entities are being walked in
      // parallel here.
      for (const ChildEntity& child : children)
        if (entities.HasComponent<CArmyUnit>(child.Value))
          commands.Writer(key).AddComponentData(child.Value, CMoveToFormationPoint::Create(true, false, false, 1));
    });
  }

  // Cities and single units stay engaged at whatever distance.
  static bool CanRetreat(const CArmy& army) { return army.CityId <= 0 && army.ArmyType != EArmy::SingleUnit; }

  Query query_;
};
REGISTER_SYSTEM(SFighting, .group = "TransformSystemGroup", .after = {"LocalToWorldSystem"});

// Times and launches the clashes between the units of two armies.
class SArmyFightingEffect : public System {
  struct FightingEffectJob : BattleJob {
    using Instances = Buffer<FightingEffectInstance>;

    void Execute(Chunk& chunk) {
      const CArmy* armies = chunk.Read<CArmy>();
      const CCullingState* culling = chunk.Read<CCullingState>();
      CArmyFightingEffect* effects = chunk.Write<CArmyFightingEffect>();
      auto instances = chunk.WriteBuffers<FightingEffectInstance>();
      for (int row = 0; row < chunk.Count(); ++row) {
        Entity entity = chunk.Entities()[row];
        const CArmy& army = armies[row];
        // Out of sight or without a target, a fight is paused: its timers stand still but are
        // kept. An army that has stopped fighting gets past this line even when unseen, so it is
        // still cleaned up below.
        if (army.InFighting && (!army.TargetArmy || !culling[row].Visible)) continue;
        Vec3 targetCenter;
        if (!army.InFighting || !ArmyHelper::GetArmyTargetCenter(army, entities, targetCenter)) {
          StopFightingEffect(entity, instances[row]);
          continue;
        }
        LayOut(entity, army, instances[row]);
        effects[row].Inited = true;
        PlayFightingEffects(entity, army, Firing(instances[row]), targetCenter);
      }
    }

    // Empties the timers and takes the component off; SFightingEffect then destroys the effects
    // that belong to this army.
    void StopFightingEffect(Entity army, Instances instances) const {
      instances.Clear();
      Out().RemoveComponent<CArmyFightingEffect>(army);
    }

    // The dying too. Good until the next call.
    std::span<const Entity> GetUnits(Entity army) const {
      // Reused by the thread, so a second call overwrites the span of the first. LayOut is done
      // with its units before PlayFightingEffects asks for those of the target.
      thread_local std::vector<Entity> units;
      units.clear();
      for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(army))
        if (entities.HasComponent<CArmyUnit>(child.Value)) units.push_back(child.Value);
      return units;
    }

    void LayOut(Entity entity, const CArmy& army, Instances instances) {
      std::span<const Entity> units = GetUnits(entity);
      if (army.CityId > 0) {
        // A city without units launches from the army entity itself. Its timers are drawn once and
        // kept while the buffer holds some.
        if (!units.empty() || !instances.IsEmpty()) return;
        for (uint32_t n = DrawBetween(rand, data.CityArmyEffectNumRange.x, data.CityArmyEffectNumRange.y); n > 0; --n)
          instances.Add(FightingEffectInstance::Create(entity, data, rand));
        return;
      }
      // At least one timer as long as there are units: with CountRatio 0.5, five units get 2, one
      // unit gets 1, and none get 0, which empties the buffer.
      size_t wanted = units.empty() ? 0 : WholeNumber(data.CountRatio * float(units.size()), 1);
      // An unchanged count keeps the running timers; a changed one throws them away and draws
      // anew.
      if (instances.size() == wanted) return;
      instances.Clear();
      while (instances.size() < wanted) instances.Add(FightingEffectInstance::Create(RandUnit(units), data, rand));
    }

    std::span<const Entity> Firing(Instances instances) {
      // Separate from the vector in GetUnits, since the caller reads both spans together.
      thread_local std::vector<Entity> firing;
      firing.clear();
      uint32_t deltaMs = MillisecondStep(WorldDeltaTime()).deltaMs;
      for (int i = 0; i < instances.Length();) {
        FightingEffectInstance& instance = instances[i];
        // PlayFightingEffects reads LocalToWorld from what fires, so a launcher that has lost it
        // must go first. The index stays put because another instance now fills this slot.
        if (!entities.HasComponent<LocalToWorld>(instance.Entity)) {
          instances.RemoveAt(i);
          continue;
        }
        if (FightingEffectInstance::Update(instance, deltaMs, data, rand)) firing.push_back(instance.Entity);
        ++i;
      }
      return firing;
    }

    void PlayFightingEffects(Entity entity, const CArmy& army, std::span<const Entity> firing, const Vec3& targetCenter) {
      const BlobResDesc& res = army.IsLocalArmy ? data.SelfEffectName : data.TargetEffectName;
      // The timers have already been restarted by now, so a clash suppressed here or by the
      // probability below is dropped, not postponed.
      if (firing.empty() || army.IsTooFarInFighting || !NamesEffect(res)) return;
      std::span<const Entity> targets = GetUnits(army.TargetArmy);
      // A target without units, such as a bare city, is struck as a whole.
      if (targets.empty()) targets = {&army.TargetArmy, 1};
      Vec3 way = targetCenter - ArmyHelper::GetArmyCenter(entity, army, entities);
      // Two centres on the same spot give no direction to look in.
      if (Math::SqrLength(way) < Math::Epsilon) return;
      Quat facing = Math::LookRotationSafe(way, Math::Up());
      for (Entity unit : firing) {
        if (!BattleHelper::ShouldPlayEffect(rand, BattleSettings::PlayEffectProb)) continue;
        Entity target = RandUnit(targets);
        // Turns the clash by a random share of MaxAngle, which is in radians as glm::angleAxis
        // takes it.
        Quat yaw = glm::angleAxis(data.MaxAngle * rand.NextFloat(), Math::Up());
        Vec3 between = (entities.Read<LocalToWorld>(unit).Position() + entities.Read<LocalToWorld>(target).Position()) * 0.5f;
        Entity effect =
            SpawnEffect(res, true, army.EffectLayer, between, yaw * facing, army.Scale * army.ArmyEffectScale, army.IgnoreRotation);
        Out().AddComponentData(effect, CFightingEffect::Create(entity, unit));
        Out().AddComponentData(effect,
                               CConnect{ConnectPoint::Create(unit, {}, Vec3(0)), ConnectPoint::Create(target, {}, Vec3(0)), yaw});
      }
    }

    const FightingEffectData& data = BattleData::Value().FightingEffect;
  };

  void OnCreate() override {
    query_ = WakeFor(QueryDesc().All<CArmy, CArmyFightingEffect, CCullingState, FightingEffectInstance>());
  }

  void OnUpdate() override {
    // While the effects are disabled the job doesn't run at all, so timers neither advance nor get
    // cleared.
    if (!BattleSettings::DisableFightingEffect) RunJob<FightingEffectJob>(query_, Entities(), Query::kParallelFrom / 8);
  }

  Query query_;
};
REGISTER_SYSTEM(SArmyFightingEffect, .group = "SimulateSystemGroup");

// Ends the clashes and the sound of a fight that is over or has drifted apart, and the clashes of a unit that is gone.
class SFightingEffect : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CFightingEffect>()); }

  void OnUpdate() override {
    query_.ParallelForEach([&entities = std::as_const(Entities()), &commands = NextFrameCommands()](Entity entity, SortKey key,
                                                                                                    const CFightingEffect& effect) {
      const CArmy* army = entities.Find<CArmy>(effect.Army);
      // An army that no longer exists has no CArmyFightingEffect either, so its effects go as
      // well.
      bool engaged = !(army && army->IsTooFarInFighting) && entities.HasComponent<CArmyFightingEffect>(effect.Army);
      // A sound names no unit and a city's effect names the army, so neither depends on a living
      // unit.
      bool launcherStands = !effect.Unit || effect.Unit == effect.Army || entities.HasComponent<CArmyUnit>(effect.Unit);
      if (!engaged || !launcherStands) commands.Writer(key).DestroyEntity(entity);
    });
  }

  Query query_;
};
REGISTER_SYSTEM(SFightingEffect, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
