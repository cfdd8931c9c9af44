/*
 * Runs an endless cycle of waiting and acting for each patrolling monster, with its state kept in
 * CTimingPlayPatrol. Plan draws the next place or turn and the length of the phase, SetOff
 * requests the move or turn when the wait is over, and Act ends the active phase, which leads back
 * to Plan. The methods only add request components, so the movement and the clips are carried out
 * elsewhere.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/CBattleUnit.h"
#include "army/systems/UnitJob.h"
#include "battle/combat/CDead.h"
#include "battle/skills/CSkill.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {

// A monster waits for two to four seconds, and is then active for as long: it roams, or turns and strikes.
class STimingPlayPatrol : public System {
  struct PatrolJob : UnitJob {
    void Execute(Chunk& chunk) {
      CTimingPlayPatrol* patrols = chunk.Write<CTimingPlayPatrol>();
      const Translation* places = chunk.Read<Translation>();
      for (int i = 0; i < chunk.Count(); ++i) {
        const Entity entity = chunk.Entities()[i];
        CTimingPlayPatrol& patrol = patrols[i];
        // Not running with no time elapsed marks a new cycle. Act restores just this state at the
        // end, so the next frame plans again.
        if (!patrol.Running && patrol.ElapsedTime == 0) Plan(entity, patrol);
        // Time counts in whole milliseconds, so a frame of 0.0167 s adds 16. At least 1 is added,
        // or a very short frame would leave the count at 0 and Plan would draw anew.
        patrol.ElapsedTime += uint32_t(std::max(delta * 1000, 1.0f));
        if (patrol.Running) Act(entity, patrol);
        else if (patrol.ElapsedTime > patrol.Interval) SetOff(entity, patrol, places[i].Value);
      }
    }

    void Plan(Entity entity, CTimingPlayPatrol& patrol) {
      if (patrol.CanRandomMove) patrol.RandPos(rand);
      else patrol.RandRotation(rand);
      // One draw serves both phases: the wait and the activity after it last equally long.
      patrol.Interval = uint32_t(rand.NextInt(2000, 4000));
      Play(entity, BattleDefine::ClipNameIdle, ELoopType::Loop);
    }

    void SetOff(Entity entity, CTimingPlayPatrol& patrol, const Vec3& position) const {
      if (patrol.CanRandomMove) {
        Out().AddComponentData(entity, CMoveTo::Create(position, patrol.TargetPosition, 1, ELerpFunction::Linear));
        Play(entity, BattleDefine::ClipNameRun, ELoopType::Loop);
      } else {
        Out().AddComponentData(entity, CRotateTo::Create(glm::angleAxis(glm::radians(float(patrol.Radians)), Math::Up()), 0.3f));
      }
      patrol.Running = true;
      patrol.PlayAnimation = false;
      // The excess carries over into the active phase: 2510 elapsed of an interval of 2500 leaves
      // 10. The count is unsigned, but SetOff is called only once it is above Interval, so it
      // can't wrap.
      patrol.ElapsedTime -= patrol.Interval;
    }

    void Act(Entity entity, CTimingPlayPatrol& patrol) const {
      if (patrol.ElapsedTime > patrol.Interval) {
        patrol.Running = false;
        patrol.ElapsedTime = 0;
      } else if (patrol.ElapsedTime > 1000 && !patrol.CanRandomMove && !patrol.PlayAnimation) {
        // This flag lets the strike start once per active phase; SetOff clears it for the next
        // one.
        patrol.PlayAnimation = true;
        Play(entity, BattleDefine::ClipNameAttack, ELoopType::Clamp, BattleDefine::ClipNameIdle);
      }
    }

    void Play(Entity entity, const char* clip, ELoopType loop, const char* next = BattleDefine::ClipNameNone) const {
      Out().AddComponentData(entity, CPlayAnimation::Create(clip, false, loop, 0, next));
    }
  };

  void OnCreate() override {
    query_ = WakeFor(QueryDesc()
                         .All<CTimingPlayPatrol, CArmyUnit, CBattleUnit, Translation, Rotation>()
                         .None<CSkill, CPlaySkillAnimation, CDead>());
  }

  void OnUpdate() override {
    if (BattleSettings::IsOutHome()) RunJob<PatrolJob>(query_, Entities());
  }

  Query query_;
};
REGISTER_SYSTEM(STimingPlayPatrol, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
