/*
 * Draws a beam mesh between two points, hits the unit at its far end if there is one, and extends
 * the beam to others of that unit's army. Play handles the first beam, then ExtendChain hops from
 * unit to unit or ExtendRound fans out from the one first struck. Both go through Link, which
 * aims, draws and hits for a single beam. Delays add up along a chain, while the beams of a round
 * share one.
 */
#include "army/components/CArmy.h"
#include "army/queries/BattleHelper.h"
#include "battle/combat/HitEffectHelper.h"
#include "battle/events/SkillEventSystem.h"
#include "battle/skills/Casting.h"

namespace ECS::Zarn {

// A beam to the target, and on to its fellows: from one to the next, or from the target to the nearest. All are hit at
// once; the beams only grow afterwards.
class SSEConnectEffect : public SkillEventSystem<SSEConnectEffect, SEConnectEffect, CBattleUnit> {
 public:
  struct ArmyUnit {
    // The subtraction can't overflow, because priorities lie between 0 and 2e9 and so their
    // difference fits an int32_t.
    int32_t CompareTo(const ArmyUnit& other) const { return SortPriority - other.SortPriority; }

    ECS::Entity Entity;
    int32_t SortPriority = 0;  // never negative
  };

  struct SkillJob : SkillEventJob {
    // Where a beam starts or ends.
    struct Point {
      Entity entity;
      Vec3 pos;
    };

    void Start(const Cast& cast, const BlobSEConnectEffect& data) { Play(cast.caster, data, UnitOf(cast), cast.event.Duration()); }

    // Gives false before anything is drawn if either end can't be found, but also after a drawn
    // beam and its hit when ExtendShape is neither Round nor Chain.
    bool Play(Entity entity, const BlobSEConnectEffect& data, const CBattleUnit& unit, float duration) {
      Point src, dst;
      Vec3 srcOffset, dstOffset;
      if (!BattleHelper::GetSkillPosition(entity, data.SrcPos, unit, entities, false, src.pos, srcOffset, src.entity) ||
          !BattleHelper::GetSkillPosition(entity, data.DstPos, unit, entities, false, dst.pos, dstOffset, dst.entity))
        return false;
      CConnectTo connect{ConnectPoint::Create(src.entity, data.SrcPos.BindPointName, srcOffset),
                         ConnectPoint::Create(dst.entity, data.DstPos.BindPointName, dstOffset)};
      // CreateMesh also fills in connect.MoveDuration, which the extensions below take as their
      // delay, so it has to run before them.
      CreateMesh(data, connect, src.pos, dst.pos, duration, data.MoveSpeed, data.LineWidth);
      if (!IsUnit(dst.entity)) return true;
      // The hit reads its rotation from the source entity, so the caster stands in when the source
      // position hangs on none.
      ApplyHitEffect({src.entity ? src.entity : entity, src.pos}, dst, data);
      Entity army = entities.Read<CBattleUnit>(dst.entity).Army;
      duration += data.ExtendExtraDuration;
      if (data.ExtendShape == EExtendShape::Round) return ExtendRound(army, dst, data, duration, connect.MoveDuration);
      return data.ExtendShape == EExtendShape::Chain && ExtendChain(army, dst, data, duration, connect.MoveDuration);
    }

    // A mesh without a duration would stay for good.
    static constexpr float kLeastDuration = 0.01f;

    void CreateMesh(const BlobSEConnectEffect& data, CConnectTo& connect, const Vec3& srcPos, const Vec3& dstPos, float duration,
                    float moveSpeed, float lineWidth) const {
      // A distance of 12 at speed 4 takes 3. A speed near zero would divide by nothing, so it
      // means no travel time.
      connect.SetMoveDuration(moveSpeed > Math::Epsilon ? Math::Distance(srcPos, dstPos) / moveSpeed : 0);
      // The mesh lives through its delay plus the longer of travel and duration, so a slow beam
      // isn't gone before it arrives: delay 1, travel 3 and duration 2 make 4.
      Entity beam =
          EntityHelper::CreateMesh(world.MeshArchetype(), commands, jobIndex,
                                   {.LocalPosition = (srcPos + dstPos) * 0.5f,
                                    .LocalRotation = Math::CalcRotation(dstPos - srcPos, kNoRotation),
                                    .MeshType = CCreateMesh::EMeshType::Rect,
                                    .MeshParams = {lineWidth, 0, 0, 0},
                                    .ResName = Narrowed(data.ResName),
                                    .Layer = BattleLayer::Effect,
                                    .Duration = std::max({kLeastDuration, connect.MoveDuration, duration}) + connect.DelayTime});
      Out().AddComponentData(beam, connect);
    }

    // `src` is taken by value because each hop overwrites it with the unit just struck. If the
    // first beam takes 1 and the first hop 0.5, the hops start at 1 and 1.5.
    bool ExtendChain(Entity armyEntity, Point src, const BlobSEConnectEffect& data, float duration, float delayTime) {
      std::vector<ArmyUnit>& units = Fellows(armyEntity, src.entity);
      for (int i = 0; i < data.ExtendCount && !units.empty(); ++i) {
        // Draws without repeats: the last entry fills the gap and the list shrinks. The entity
        // must be copied into `dst` first, as `drawn` refers to the slot that is overwritten.
        ArmyUnit& drawn = units[rand.NextInt(int(units.size()))];
        Point dst{drawn.Entity};
        drawn = units.back();
        units.pop_back();
        delayTime += Link(src, dst, data, duration, delayTime);
        src = dst;
      }
      return true;
    }

    bool ExtendRound(Entity armyEntity, const Point& src, const BlobSEConnectEffect& data, float duration, float delayTime) const {
      std::vector<ArmyUnit>& units = Fellows(armyEntity, src.entity);
      // Squared distances are scaled by 10000 to keep their fractions as integers: 1.5 apart gives
      // 2.25, then 22500. The cap keeps the cast within int32_t; beyond about 447 units tie.
      for (ArmyUnit& unit : units)
        unit.SortPriority =
            int32_t(std::min(2e9f, Math::SqrLength(entities.Read<LocalToWorld>(unit.Entity).Position() - src.pos) * 10000));
      std::ranges::sort(units, [](const ArmyUnit& a, const ArmyUnit& b) { return a.CompareTo(b) < 0; });
      // The nearest come first after the sort. With an ExtendCount of 5 and three fellows, three
      // beams are drawn.
      for (int i = 0; i < std::min(data.ExtendCount, int(units.size())); ++i) {
        Point dst{units[i].Entity};
        Link(src, dst, data, duration, delayTime);
      }
      return true;
    }

    // Finds where `dst` is struck, and gives the time that the beam takes to get there.
    float Link(const Point& src, Point& dst, const BlobSEConnectEffect& data, float duration, float delayTime) const {
      // The source's end uses the bind point of DstPos as well, since an extension starts from a
      // unit that was itself struck there.
      const FixedString32& bone = data.DstPos.BindPointName;
      Vec3 offset = data.DstPos.Offset * entities.Read<CBattleUnit>(dst.entity).EffectScale;
      // Written back to the caller, because ExtendChain uses this point as the start of its next
      // hop.
      dst.pos = BattleHelper::GetUnitSkillPosition(dst.entity, data.DstPos, entities, offset);
      CConnectTo connect{ConnectPoint::Create(src.entity, bone, offset), ConnectPoint::Create(dst.entity, bone, offset), delayTime};
      CreateMesh(data, connect, src.pos, dst.pos, duration, data.ExtendMoveSpeed, data.ExtendLineWidth);
      ApplyHitEffect(src, dst, data);
      return connect.MoveDuration;
    }

    void ApplyHitEffect(const Point& src, const Point& dst, const BlobSEConnectEffect& data) const {
      HitEffectHelper::ApplyHitEffect(commands, jobIndex, dst.entity, data.HitEffect, entities, src.pos, WorldRotation(src.entity),
                                      dst.pos);
    }

    // Play and Link read CBattleUnit without looking whether it is there, so the units they strike
    // have to pass this test first.
    bool IsUnit(Entity entity) const {
      return entities.HasComponent<CArmyUnit>(entity) && entities.HasComponent<CBattleUnit>(entity);
    }

    // The dying too.
    std::vector<ArmyUnit>& Fellows(Entity army, Entity unit) const {
      // One list per thread, emptied by each call, so the returned reference holds good until the
      // next call on that thread. The struck unit is left out and isn't hit a second time.
      thread_local std::vector<ArmyUnit> units;
      units.clear();
      for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(army))
        if (child.Value != unit && IsUnit(child.Value)) units.push_back({child.Value});
      return units;
    }
  };
};
REGISTER_SYSTEM(SSEConnectEffect, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
