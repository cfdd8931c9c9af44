/*
 * Fires the bullets of a skill event and deals with their arrival. The event's job aims at each
 * target listed on the caster, or where the data points if none is listed, and creates shots that
 * carry a CBullet and, if the flight is long enough, a timed move. SBullet picks up bullets
 * without such a move, so a shot that got none arrives by the same path as one that has flown.
 * There it explodes and hits, then gets a new move for a bounce or ends. What the arrival needs
 * from the cast is copied into the CBullet at firing.
 */
#include "army/components/CArmy.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/HitEffectHelper.h"
#include "battle/events/BulletHelper.h"
#include "battle/events/SkillEventSystem.h"

namespace ECS::Zarn {

class SSEBullet : public SkillEventSystem<SSEBullet, SEBullet, CBattleUnit, CCullingState, CBattleUnitTarget> {
 public:
  struct SkillJob : SkillEventJob {
    // Anything faster is there at once.
    static constexpr float kLeastFlightTime = 0.01f;

    void Start(const Cast& cast, const BlobSEBullet& data) {
      if (IsCut(cast.skill, cast.caster)) return;
      Buffer<const CBattleUnitTarget> targets = entities.FindBuffer<CBattleUnitTarget>(cast.caster);
      if (targets.IsEmpty()) PreFireBulletParameter(cast.caster, data, UnitOf(cast));
      for (const CBattleUnitTarget& target : targets)
        PreFireBulletParameterByTarget(cast.caster, data, UnitOf(cast), target.TargetUnit);
    }

    // A passive unit shoots from its SourceEntity, others from the casting entity itself. False
    // stops the chain in both callers, and nothing is fired.
    bool GetSource(Entity entity, const BlobSEBullet& data, const CBattleUnit& unit, Vec3& srcPos) const {
      Vec3 offset;
      Entity anchor;
      return BattleHelper::GetSkillPosition(unit.IsPassiveUnit ? unit.SourceEntity : entity, data.SrcPos, unit, entities, false,
                                            srcPos, offset, anchor);
    }

    // The order of the chain matters: FireBullet reads srcPos, dstPos and dstEntity, which the two
    // lookups before it fill in. If either fails, no shot is created.
    bool PreFireBulletParameter(Entity entity, const BlobSEBullet& data, const CBattleUnit& unit) {
      Vec3 srcPos, dstPos, offset;
      Entity dstEntity;
      bool big = BattleHelper::CanUseBigModelInfo(entity, data.DstPos, unit, entities);
      return GetSource(entity, data, unit, srcPos) &&
             BattleHelper::GetSkillPosition(entity, big ? data.BigModelDstPos : data.DstPos, unit, entities,
                                            data.DstOffsetUseCasterDir, dstPos, offset, dstEntity) &&
             FireBullet(entity, data, unit, dstEntity, srcPos, dstPos, big);
    }

    bool PreFireBulletParameterByTarget(Entity entity, const BlobSEBullet& data, const CBattleUnit& unit, Entity dstEntity) {
      Vec3 srcPos, dstPos, offset;
      bool big = BattleHelper::CanUseBigModelInfo(entity, data.DstPos, unit, entities, dstEntity);
      return GetSource(entity, data, unit, srcPos) &&
             BattleHelper::GetSkillPosition(entity, big ? data.BigModelDstPos : data.DstPos, unit, dstEntity, entities,
                                            data.DstOffsetUseCasterDir, dstPos, offset) &&
             FireBullet(entity, data, unit, dstEntity, srcPos, dstPos, big);
    }

    bool FireBullet(Entity entity, const BlobSEBullet& data, const CBattleUnit& unit, Entity dstEntity, const Vec3& srcPos,
                    const Vec3& dstPos, bool useBigModelInfo) {
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      // A bullet that bounces between units counts as following even if FollowTarget is off, so it
      // carries a Target and its end point is not pulled to the ground. Without an army, a bullet
      // that does not follow is grounded.
      bool follow = data.FollowTarget || data.BounceTime > 0, grounded = !follow && !(army && army->IsIgnoreHeight());
      float speedScale = army && army->BulletSpeedScale > 0 ? army->BulletSpeedScale : 1;
      Quat facing = WorldRotation(entity);
      // The explosion's scale already includes the unit's EffectScale here, so the arrival must
      // not multiply it in again. Target stays empty for a bullet that does not follow.
      CBullet bullet{.Target = follow ? dstEntity : Entity(),
                     .ExplodeEffect = data.ExplodeEffectName,
                     .ExplodeEffectScale = data.ExplodeEffectScale * unit.EffectScale,
                     .HitEffect = data.HitEffect,
                     .ExplodeSelectTarget = data.ExplodeSelectTarget,
                     .SEBulletData = data,
                     .SrcBattleUnit = unit,
                     .BounceTime = data.BounceTime,
                     .BouncesToArmies = entities.Read<CSkill>(entity).Bounces,
                     .Layer = army ? army->EffectLayer : 0};
      for (int i = 0; i < data.FireCount; ++i) {
        // The first shot has a spread of 0 and goes exactly from source to goal. Later ones are
        // moved on each axis by up to range times EffectScale either way, in the caster's facing:
        // a range of 1 at scale 2 gives -2 to 2.
        auto scatter = [&, spread = i > 0 ? unit.EffectScale : 0](const Vec3& range) {
          return facing * (range * spread * (rand.NextFloat3() * 2.f - 1.f));
        };
        Vec3 from = srcPos + scatter(data.SrcPosRandRange), to = dstPos + scatter(data.DstPosRandRange);
        // The ground is looked up after the scatter, so that a scattered goal lies at the height
        // of its own spot.
        BulletFlight flight =
            BulletFlight::Between(from, grounded ? EntityHelper::PullOnGround(to) : to, data.FlySpeed * speedScale);
        flight.dstEntity = dstEntity;
        flight.speedScale = speedScale;
        flight.useBigModelInfo = useBigModelInfo;
        // The length is squared, so an offset counts from about 0.32 on. It is taken from the same
        // position data that gave the goal.
        flight.dontcareBind = Math::SqrLength((useBigModelInfo ? data.BigModelDstPos : data.DstPos).Offset) > 0.1f;
        Entity shot = CreateShot(bullet, from, Math::CalcRotation(flight.dir, kNoRotation));
        // A shot left without a move matches SBullet's query as it is. PlayFly gets a copy of
        // rand, so what it draws does not advance the generator for the next shot.
        if (flight.duration >= kLeastFlightTime) BulletHelper::PlayFly(commands, jobIndex, rand, shot, data, flight);
      }
      return true;
    }

    Entity CreateShot(const CBullet& bullet, const Vec3& position, const Quat& rotation) const {
      const BlobSEBullet& data = bullet.SEBulletData;
      Entity shot;
      if (NamesEffect(data.FlyEffectName)) {
        shot = SpawnEffect(data.FlyEffectName, false, bullet.Layer, position, rotation,
                           data.FlyEffectScale * bullet.SrcBattleUnit.EffectScale);
      } else {
        // SBullet asks for Translation and Rotation, so a bullet without a flying effect needs
        // both added here, or it would never arrive.
        shot = Out().CreateEntity();
        Out().AddComponentData(shot, Translation{position});
        Out().AddComponentData(shot, Rotation{rotation});
      }
      Out().AddComponentData(shot, bullet);
      return shot;
    }
  };
};
REGISTER_SYSTEM(SSEBullet, .group = "SkillEventSystemGroup");

// Bullets that have arrived. On one thread and in order, since all bullets of an army share its IsArmyBounce.
class SBullet : public System {
  struct BulletJob : BattleJob {
    // Runs once per arrival, so a bouncing bullet explodes and hits at each stop. The hit gets the
    // same Target each time, wherever the bounce went.
    void Arrive(Entity entity, CBullet& bullet, const Vec3& pos, const Quat& rot) {
      if (NamesEffect(bullet.ExplodeEffect))
        SpawnEffect(bullet.ExplodeEffect, true, bullet.Layer, pos, kNoRotation, bullet.ExplodeEffectScale);
      HitEffectHelper::DoAreaOrTargetHit(commands, jobIndex, bullet.ExplodeSelectTarget, bullet.HitEffect, bullet.Target, entities,
                                         pos, rot);
      // StopEffect is tried only if there was no bounce. Where it returns false, CBullet must go,
      // or the bullet would match the query and arrive again.
      if (!Bounce(entity, bullet, pos) && !EntityHelper::StopEffect(commands, jobIndex, entity, entities))
        Out().RemoveComponent<CBullet>(entity);
    }

    // False where it ends here. A bounce that finds no goal is used up, and the bullet arrives once more.
    bool Bounce(Entity entity, CBullet& bullet, const Vec3& pos) {
      const CArmy* army = entities.Find<CArmy>(bullet.SrcBattleUnit.Army);
      if (!army) return false;
      // Bounces to armies come first and leave BounceTime alone. Once the army's flag is off, a
      // bullet falls through to its bounces between units.
      if (bullet.BouncesToArmies && army->IsArmyBounce && bullet.SEBulletData.DstPos.PosType == ESkillPosition::TargetArmy)
        return BounceToArmy(entity, bullet, pos, *army);
      if (bullet.BounceTime <= 0) return false;
      // Counted down before a goal is sought, so the arrivals come to an end even if none is ever
      // found. A BounceTime of 2 gives three arrivals in all.
      --bullet.BounceTime;
      ArmyHelper::GetArmyUnits(army->TargetArmy, entities, units);
      // The new aim goes into a copy, and the bullet keeps the unit as it was at firing.
      CBattleUnit aiming = bullet.SrcBattleUnit;
      aiming.TargetUnit = RandUnit(units);
      Vec3 dstPos, offset;
      Entity dstEntity;
      if (BattleHelper::GetSkillPosition(entity, bullet.SEBulletData.DstPos, aiming, entities, false, dstPos, offset, dstEntity))
        BulletHelper::PlayBounce(commands, jobIndex, rand, entity, bullet.SEBulletData, pos, dstPos, dstEntity,
                                 army->BulletSpeedScale);
      return true;
    }

    bool BounceToArmy(Entity entity, CBullet& bullet, const Vec3& pos, const CArmy& army) const {
      Buffer<const ArmyBounceEffect> armies = entities.FindBuffer<ArmyBounceEffect>(bullet.SrcBattleUnit.Army);
      if (bullet.ArmyBounceTime >= armies.Length()) return false;
      Entity next = armies[bullet.ArmyBounceTime++].BounceEffectTarget;
      // Written at once and not recorded, so that bullets handled later in the same loop see it.
      // With four armies listed, taking the one at index 3 raises the count to 4 and clears the
      // flag.
      if (bullet.ArmyBounceTime == armies.Length()) entities.Write<CArmy>(bullet.SrcBattleUnit.Army).IsArmyBounce = false;
      // The entry is used up even if its army is gone. Without a new move the bullet arrives again
      // where it is and takes the next one.
      if (!entities.HasComponent<CArmy>(next)) return true;
      const BlobSEBullet& data = bullet.SEBulletData;
      Vec3 offset = data.DstPos.Offset * bullet.SrcBattleUnit.EffectScale;
      BulletHelper::PlayBounce(commands, jobIndex, rand, entity, data, pos,
                               BattleHelper::GetArmySkillPosition(next, data.DstPos, entities, offset), {}, army.BulletSpeedScale);
      return true;
    }

    // Scratch list shared by all bullets of the loop, filled anew for each bounce.
    std::vector<Entity>& units;
  };

  void OnCreate() override {
    // Having none of these moves is what arrival means. Another kind of timed move for bullets has
    // to be listed here too, or they would arrive while still flying.
    query_ = WakeFor(QueryDesc().All<CBullet, Translation, Rotation>().None<CMoveTo, CParabolaMoveTo, CAnimationCurveMoveTo>());
  }

  void OnUpdate() override {
    BulletJob job{BattleJob(Entities()), units_};
    query_.ForEach([&](Entity entity, CBullet& bullet, const Translation& at, const Rotation& turn) {
      job.Arrive(entity, bullet, at.Value, turn.Value);
    });
  }

  Query query_;
  std::vector<Entity> units_;
};
REGISTER_SYSTEM(SBullet, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
