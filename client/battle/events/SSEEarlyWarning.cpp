/*
 * Draws a ground mesh where a skill event is going to strike, shaped by the event's range and
 * tinted by the caster's army. Start gathers what belongs to the cast, and ShowEarlyWarning
 * resolves the place, the size and the colour. The mesh is an entity with its own duration and
 * fade times, so there is no End to take it away.
 */
#include "army/components/CArmy.h"
#include "army/data/BattleData.h"
#include "army/queries/BattleHelper.h"
#include "battle/events/SkillEventSystem.h"
#include "battle/skills/Casting.h"

namespace ECS::Zarn {

// Marks the ground that is about to be struck. The mark stays where it is, and outlasts a stop of the skill.
class SSEEarlyWarning : public SkillEventSystem<SSEEarlyWarning, SEEarlyWarning, CBattleUnit> {
 public:
  struct SkillJob : SkillEventJob {
    void Start(const Cast& cast, const BlobSEEarlyWarning& data) const {
      ShowEarlyWarning(cast.caster, data, cast.event.Duration(), UnitOf(cast), cast.skill.SkillWarningRatio);
    }

    host::Color GetEarlyWarningColor(const BlobSEEarlyWarning& data, const CBattleUnit& unit) const {
      const CArmy* army = entities.Find<CArmy>(unit.Army);
      // The army's colour wins unless it is nearly transparent: an alpha of 0.05, or no army at
      // all, gives the event's own colour.
      return army && army->CampColor.a >= 0.1f ? army->CampColor : data.Color;
    }

    bool ShowEarlyWarning(Entity entity, const BlobSEEarlyWarning& data, float duration, const CBattleUnit& unit,
                          float warningRatio) const {
      Vec3 pos, offset;
      Entity anchor;
      if (!BattleHelper::GetSkillPosition(entity, data.Pos, unit, entities, false, pos, offset, anchor)) return false;
      Quat rotation = WorldRotation(anchor ? anchor : entity);
      // Moves a rectangle's centre ahead by half its length, so a length of 6 puts it 3 forward.
      // The other shapes stay centred on the position.
      if (data.RangeType == ESkillRange::Rect) pos += rotation * Math::Forward() * (data.RangeParams.y * 0.5f);
      const BlobBattleData& battle = BattleData::Value();
      // A ring grows with the unit's EffectScale alone, other shapes with the warning ratio too:
      // scale 2 and ratio 1.5 give 2 for a ring and 3 for a rectangle.
      Entity mark = EntityHelper::CreateMesh(
          world.MeshArchetype(), commands, jobIndex,
          {.LocalPosition = EntityHelper::PullOnGround(pos),
           .LocalRotation = rotation,
           .MeshType = CCreateMesh::EMeshType(data.GetMeshType()),
           .MeshParams = data.GetRangeParams(unit.EffectScale * (data.RangeType == ESkillRange::Ring ? 1 : warningRatio)),
           .ResName = Narrowed(data.MaterialResName),
           .Color = GetEarlyWarningColor(data, unit),
           .Layer = BattleLayer::Effect,
           .Duration = duration,
           .FadeColor = true,
           .FadeInTime = battle.EarlyWarningFadeInTime,
           .FadeOutTime = battle.EarlyWarningFadeOutTime});
      Out().AddComponentData(mark, CTextureST::Create(data.TextureST));
      return true;
    }
  };
};
REGISTER_SYSTEM(SSEEarlyWarning, .group = "SkillEventSystemGroup");

}  // namespace ECS::Zarn
