// What a skill does to its own caster: a clip, a glow, a swelling, a sound.
#include "battle/events/SkillEventSystem.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {

// A skill that is only a clip: each of its loops lasts as long as that.
class SPlaySkillAnimation : public System {
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CPlaySkillAnimation, CAnimationState, CSkill>()); }

  void OnUpdate() override {
    query_.ParallelForEach([](const CPlaySkillAnimation& request, CAnimationState& state, CSkill& skill) {
      // A caster without clips still gives its skill a duration, namely 0, so that it isn't left
      // without one.
      if (!state.AimationClips) return skill.InitWithDuration(0);
      int32_t clip = state.AimationClips->GetClipIndex(request.ClipName);
      state.Play(clip, request.CrossFadeDuration, 0, request.Speed, request.LoopType, 0);
      skill.InitWithDuration(state.AimationClips->GetClipLength(clip));
    });
    // Taken from the whole query at once, after the loop, and so also from casters without clips.
    // A request that stayed would start its clip afresh on each update.
    Entities().RemoveComponent<CPlaySkillAnimation>(query_);
  }

  Query query_;
};
REGISTER_SYSTEM(SPlaySkillAnimation, .group = "EndInitSystemGroup", .after = {"SAssetConversion", "SPlayAnimation"});

// Leaves a request on the caster when the event starts and does nothing at its end.
// SPlaySkillAnimation, by contrast, writes the CAnimationState itself and sets the skill's
// duration.
class SSEAnimation : public SkillEventSystem<SSEAnimation, SEAnimation> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEAnimation& data) const {
      Out().AddComponentData(cast.caster,
                             CPlayAnimation::Create(data.AnimationName, true, data.Loop ? ELoopType::Loop : ELoopType::Clamp, 0,
                                                    BattleDefine::ClipNameIdle, 0, data.AnimationSpeed));
    }
  };
};
REGISTER_SYSTEM(SSEAnimation, .group = "SkillEventSystemGroup");

// The glow is given the event's duration, so no End is needed to take it off. Unlike
// HitEffectHelper::ApplyMatEffect, this doesn't ask whether the caster glows already. Start reads
// CColor from the caster without a check, so it has to stay among the components named here.
class SSEMatEffect : public SkillEventSystem<SSEMatEffect, SEMatEffect, CBattleUnit, CColor> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEMatEffect& data) const {
      const host::Color& color = data.UseUnitColor ? entities.Read<CColor>(cast.caster).Value : data.Color;
      Out().AddComponentData(cast.caster,
                             CMaterialEffect::Create(cast.event.Duration(), data.EffectId, color, data.ParamCurve, false));
    }
  };
};
REGISTER_SYSTEM(SSEMatEffect, .group = "SkillEventSystemGroup");

// Both ends work from the unit's own Scale and not from the size it has at the moment. A unit of
// 1.5 that is swollen to 3 when another swelling starts still has 1.5 as its base, so swellings
// don't build on each other.
class SSEScale : public SkillEventSystem<SSEScale, SEScale, CBattleUnit, Scale> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEScale& data) const {
      Out().AddComponentData(cast.caster, CScaleByCurve::Create(data.ScaleCurve, cast.event.Duration(), UnitOf(cast).Scale));
    }
    // Puts the size back wherever the curve left it. It is written directly, not recorded, which
    // is why Scale is among the components named above.
    void End(const Cast& cast) const { entities.Write<Scale>(cast.caster).Value = UnitOf(cast).Scale; }
  };
};
REGISTER_SYSTEM(SSEScale, .group = "SkillEventSystemGroup");

// From afar nothing is heard; what was due then sounds if the camera comes back within the same loop.
class SSESound : public SkillEventSystem<SSESound, SESound, Translation> {
 public:
  struct SkillJob : SkillEventJob {
    // The flag belongs to the skill, so it silences all sound events of that skill and not just
    // one.
    static bool Skips(const CSkill& skill) { return skill.DisablePlaySound; }
    void Start(const Cast& cast, const BlobSESound& data) const {
      Entity sound = EntityHelper::PlaySound(commands, jobIndex, cast.caster, entities.Read<Translation>(cast.caster).Value,
                                             world.SoundArchetype(), data.ResId, false);
      // The sound is an entity of its own. Noting it in the caster's buffer with the skill's
      // CustomId lets it be found again and told apart from what other skills have made.
      Out().AppendToBuffer(cast.caster, SkillEntity::Create(sound, cast.skill.CustomId));
    }
  };

 private:
  void OnUpdate() override {
    if (!BattleSettings::DisableUnits()) SkillEventSystem::OnUpdate();
  }
};
REGISTER_SYSTEM(SSESound, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
