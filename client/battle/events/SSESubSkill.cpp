#include "army/components/CArmy.h"
#include "army/queries/ArmyHelper.h"
#include "battle/events/SkillEventSystem.h"
#include "battle/skills/Casting.h"
#include "ecs/helper/Placement.h"

namespace ECS::Zarn {

// Has units of either army cast another skill, each at a living enemy and after a delay of its own.
class SSESubSkill : public SkillEventSystem<SSESubSkill, SESubSkill, CBattleUnit> {
 public:
  struct SkillJob : SkillEventJob {
    using Data = BlobSESubSkill;

    void Start(const Cast& cast, const Data& data) {
      // The pointer holds good for this call alone, as the walk builds a new Cast for each event.
      // It must be set before anything asks IsOurs.
      main = &cast;
      CastSubSkill(cast.caster, data, UnitOf(cast));
    }

    void CastSubSkill(Entity holder, const Data& data, const CBattleUnit& unit) {
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      if (!army) return;
      // In the calls below the casting army comes first and the army aimed at second, so the
      // target cases pass the same two the other way round.
      Entity own = unit.Army, enemy = army->TargetArmy;
      switch (data.CasterType) {
        case ESubSkillCaster::Self: return UnitCastSubSkill(data, own, holder, enemy);
        case ESubSkillCaster::Target: return UnitCastSubSkill(data, enemy, unit.TargetUnit, own);
        case ESubSkillCaster::SelfArmyFirstRow: return FirstRowUnitsCastSubSkill(data, own, enemy);
        case ESubSkillCaster::TargetArmyFirstRow: return FirstRowUnitsCastSubSkill(data, enemy, own);
        case ESubSkillCaster::SelfArmyFormationPosition: return FormationPositionUnitsCastSubSkill(data, own, enemy);
        case ESubSkillCaster::TargetArmyFormationPosition: return FormationPositionUnitsCastSubSkill(data, enemy, own);
        default: return;
      }
    }

    void UnitCastSubSkill(const Data& data, Entity army, Entity unit, Entity targetArmy) {
      const LocalToWorld* place = entities.Find<LocalToWorld>(unit);
      if (!place || !entities.HasComponent<CArmy>(army)) return;
      Entity target = RandUnit(Targets(targetArmy));
      if (data.UnitCast) CastSubSkillSelf(data, unit, target);
      else CastSubSkill(data, army, {place->Position(), place->Rotation()}, target);
    }

    void FirstRowUnitsCastSubSkill(const Data& data, Entity army, Entity targetArmy) {
      // Rows are counted in the fighting formation, whatever state the army is in now.
      CastInGroup(data, army, targetArmy, [](const CArmyUnit& unit) { return unit.GetRowIndex(EArmyState::Fight) == 0; });
    }

    void FormationPositionUnitsCastSubSkill(const Data& data, Entity army, Entity targetArmy) {
      if (!entities.HasComponent<CArmy>(army)) return;
      CastInGroup(data, army, targetArmy, [&](const CArmyUnit& unit) {
        return data.FormationPosition == EFormationPosition::None || data.FormationPosition == unit.FormationPosition;
      });
    }

    // The dying cast too. An army without children casts once, from where it stands.
    template <class Counts>
    void CastInGroup(const Data& data, Entity army, Entity targetArmy, Counts counts) {
      const LocalToWorld* matrix = entities.Find<LocalToWorld>(army);
      if (!matrix) return;
      Placement place{matrix->Position(), matrix->Rotation()};
      // The span looks into the per-thread list of Targets, so Targets must not be called again
      // while the loop runs. Each caster draws its own target from it.
      std::span<const Entity> targets = Targets(targetArmy);
      Buffer<const ChildEntity> children = entities.FindBuffer<ChildEntity>(army);
      // This covers an army with no children at all. One that has children, none of which count,
      // doesn't cast.
      if (children.IsEmpty()) return CastArmySubSkill(data, army, place, Vec3(0), RandUnit(targets));
      int casts = 0;
      for (const ChildEntity& child : children) {
        const CArmyUnit* unit = entities.Find<CArmyUnit>(child.Value);
        if (!unit || !counts(*unit)) continue;
        if (data.UnitCast) CastSubSkillSelf(data, child.Value, RandUnit(targets));
        else CastArmySubSkill(data, army, place, unit->GetOffset(EArmyState::Fight), RandUnit(targets));
        // Units passed over don't use up the limit: with a MaxCastCount of 3 the loop ends after
        // the third one that counts.
        if (++casts >= data.MaxCastCount) break;
      }
    }

    void CastSubSkillSelf(const Data& data, Entity entity, Entity target) {
      const CBattleUnit* found = entities.Find<CBattleUnit>(entity);
      if (!found) return;
      // Works on a copy, since the change goes out through the command writer; the other fields
      // are written back as they were read.
      CBattleUnit unit = *found;
      unit.TargetUnit = target;
      const CommandWriter out = Out();
      out.SetComponentData(entity, unit);
      // One that stands in for a unit still goes when it has played.
      const CSkill* before = entities.Find<CSkill>(entity);
      const EAction then = before ? before->CompleteAction : EAction::None;
      CSkill skill = CSkill::Create(then, Delay(data), 0, 1, 1, true, true, false);
      skill.Bounces = main->skill.Bounces && IsOurs(unit.Army);
      GiveSkillAsset(out, entity, skill, data.SubSkillName);
      // Not where his own last skill went.
      out.AddBuffer<CBattleUnitTarget>(
          entity, IsOurs(unit.Army) ? entities.FindBuffer<CBattleUnitTarget>(main->caster) : Buffer<const CBattleUnitTarget>());
    }

    void CastArmySubSkill(const Data& data, Entity army, const Placement& armyPlace, const Vec3& offset, Entity target) {
      // The same offset serves twice: turned into a world position for the start, and kept in the
      // army's frame for the attachment, so both describe one slot. A null caster means that
      // nothing was created.
      if (Entity caster = CastSubSkill(data, army, {armyPlace.Point(offset), armyPlace.rotation}, target))
        Out().AddComponentData(caster, CAttachment{.Target = army, .LocalPosition = offset, .ApplyRotation = true});
    }

    Entity CastSubSkill(const Data& data, Entity army, const Placement& place, Entity target) {
      if (!entities.HasComponent<CBattleUnit>(army)) return {};
      const CommandWriter out = Out();
      StandInCaster standIn(entities, army, target);
      standIn.bounces = main->skill.Bounces && IsOurs(army);
      Entity caster = standIn.Create(out, place.position, place.rotation, data.SubSkillName, Delay(data));
      out.SetComponentData(caster, CBounds::Create(Vec3(0), 0.1f, 0));
      if (auto bounces = entities.FindBuffer<ArmyBounceEffect>(army)) out.AddBuffer<ArmyBounceEffect>(caster, bounces);
      return caster;
    }

    // An enemy's shots go back to us, and not on to those whom we shoot at.
    bool IsOurs(Entity army) const { return army == UnitOf(*main).Army; }
    // Drawn anew for each cast, which spreads a group out: with a MaxDelayTime of 0.6, a draw of
    // 0.5 waits 0.3.
    float Delay(const Data& data) { return data.MaxDelayTime * rand.NextFloat(); }
    std::span<const Entity> Targets(Entity army) const {
      // One list per thread; a span given out earlier on the same thread is no longer good after
      // the next call.
      thread_local std::vector<Entity> units;
      ArmyHelper::GetArmyUnits(army, entities, units);
      return units;
    }

    const Cast* main = nullptr;  // of the skill that has them cast theirs
  };
};
REGISTER_SYSTEM(SSESubSkill, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
