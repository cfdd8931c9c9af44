#include "army/components/CArmy.h"
#include "army/data/BattleData.h"
#include "battle/combat/Reactions.h"
#include "battle/events/SkillEventSystem.h"
#include "ecs/helper/Placement.h"
#include "ecs/motion/PathPoint.h"

namespace ECS::Zarn {

// Hands the unit to the movers: for a sprint through the enemy and back, or for a shift to a point near its slot.
class SSECustomMove : public SkillEventSystem<SSECustomMove, SECustomMove, Translation, Rotation, CArmyUnit, CBattleUnit> {
 public:
  struct SkillJob : SkillEventJob {
    static constexpr float kLeastDuration = 0.1f;

    struct Mover {
      Entity unit, army;
      Placement place, armyPlace;
      Vec3 slot;  // in the army's frame
      float duration;
    };

    void Start(const Cast& cast, const BlobSECustomMove& data) {
      const auto& event = cast.skill.Data->CustomMoves[cast.event.EventIndex];
      Entity army = UnitOf(cast).Army;
      if (!IsPlaced(army)) return;
      Mover mover{cast.caster,
                  army,
                  PlaceOf(cast.caster),
                  PlaceOf(army),
                  entities.Read<CArmyUnit>(cast.caster).GetOffet(data.OffsetType),
                  std::max(kLeastDuration, event.EndTime - event.StartTime)};
      if (data.MoveType == EActorMoveTrack::CavalrySprint) OnSECustomMoveCavalrySprintStart(mover, data);
      else if (data.MoveType == EActorMoveTrack::Shift) OnSECustomMoveShiftStart(mover, data);
    }

    // A sprint ends by itself, at home: cut a step short each time, the riders would drift away.
    void End(const Cast& cast) const {
      if (cast.skill.Data->CustomMoves[cast.event.EventIndex].Params.MoveType == EActorMoveTrack::CavalrySprint) return;
      Out().RemoveComponent<CMoveTo>(cast.caster);
      Out().RemoveComponent<BezierControlPoint>(cast.caster);
    }

    // Out on the unit's own side, round the far side of the enemy, and home on the other.
    void OnSECustomMoveCavalrySprintStart(const Mover& mover, const BlobSECustomMove& data) {
      const CArmy* own = entities.Find<CArmy>(mover.army);
      Entity target = own && IsPlaced(own->TargetArmy) ? own->TargetArmy : mover.army;
      const CArmy* enemy = entities.Find<CArmy>(target);
      BoundingSphere sphere = enemy ? enemy->GetBoundingSphere() : BoundingSphere();
      Vec3 far = PlaceOf(target).Point(sphere.Center) + mover.armyPlace.rotation * Math::Forward() * sphere.Radius;
      Vec3 mirrored = mover.armyPlace.Point(mover.slot * Vec3(-1, 1, 1));
      auto bow = [&](const Vec3& from, const Vec3& to) {
        return Math::GetBezierCenterPoint(from, to, rand.NextFloat(data.MinRadian, data.MaxRadian),
                                          mover.slot.x > 0 ? Math::Left() : Math::Right());
      };
      BezierControlPoint points[] = {bow(mover.place.position, far), far, bow(far, mirrored)};
      Move(mover, data, HomeOf(entities, mover.unit));
      Out().AddBuffer<BezierControlPoint>(mover.unit, points);
    }

    // Without a point to go to, it stays.
    void OnSECustomMoveShiftStart(const Mover& mover, const BlobSECustomMove& data) {
      int count = int(data.OffsetPoints.size());
      Placement slot{mover.armyPlace.Point(mover.slot), mover.place.rotation};
      if (data.MoveTrack == EMoveTrack::Line) {
        if (count == 0) return;
        Vec3 goal = slot.Point(data.OffsetPoints[data.IsRandom ? rand.NextInt(count) : 0]);
        // Turning for as long as it moves, it would go half the way sideways.
        Out().AddComponentData(mover.unit, CRotateTo::Create(Math::CalcRotation(goal - mover.place.position, slot.rotation),
                                                             std::min(mover.duration, BattleData::Value().RotateDuration)));
        Out().RemoveComponent<BezierControlPoint>(mover.unit);  // of a curve that isn't over yet
        Move(mover, data, goal);
      } else if (data.MoveTrack == EMoveTrack::Bizier) {
        count = std::min(count, rand.NextInt(data.MinBizierCount, data.MaxBizierCount));
        if (count < 1) return;
        thread_local std::vector<Vec3> left;
        left.assign(data.OffsetPoints.begin(), data.OffsetPoints.begin() + count);
        Out().AddBuffer<BezierControlPoint>(mover.unit);
        for (int i = 0; i < count - 1; ++i) {
          Vec3 point = left[i];
          if (data.IsRandom) {
            Vec3& drawn = left[rand.NextInt(count - i)];
            point = drawn;
            drawn = left[count - i - 1];  // the last that is left takes its place
          }
          Out().AppendToBuffer(mover.unit, BezierControlPoint(slot.Point(point)));
        }
        Move(mover, data, slot.Point(data.IsRandom ? left.front() : left.back()));
      } else {
        Move(mover, data, mover.place.position);
      }
    }

    void Move(const Mover& mover, const BlobSECustomMove& data, const Vec3& goal) const {
      Out().AddComponentData(mover.unit,
                             CMoveTo::Create(mover.place.position, goal, mover.duration, ELerpFunction::Linear, data.SpeedCurve));
    }
    bool IsPlaced(Entity entity) const { return entities.HasComponent<Translation>(entity); }
    Placement PlaceOf(Entity entity) const {
      const Rotation* turn = entities.Find<Rotation>(entity);
      return {entities.Read<Translation>(entity).Value, turn ? turn->Value : kNoRotation};
    }
  };
};
REGISTER_SYSTEM(SSECustomMove, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
