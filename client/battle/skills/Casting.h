#pragma once
// The steps that all ways of starting and ending a skill share. `out` is the entity manager, or a command writer.
#include "army/components/CBattleUnit.h"
#include "battle/skills/CSkill.h"
#include "ecs/assets/AssetRequest.h"
#include "host/entities/CommandBuffer.h"
#include "host/entities/EntityManager.h"

namespace ECS::Zarn {

// Empty where it doesn't fit: half a name would be another name.
FixedString32 Narrowed(const FixedString64& name);

// The asset that the caster's skill waits for won't be applied, however late it comes.
void ForgetAwaitedAsset(EntityManager& entities, Entity caster);
// The skill and its events, and `also`, in one move.
void RemoveSkill(EntityManager& entities, Entity caster, std::span<const host::entities::TypeId> also = {},
                 std::span<const host::entities::TypeId> add = {});

// At once, or when the commands run.
template <class Out>
void Do(Out& out, Entity caster, CommandWriter::Step step) {
  if constexpr (std::is_same_v<Out, EntityManager>) step(out, caster);
  else out.Call(caster, step);
}

// In place of the skill that the caster has.
template <class Out>
void GiveSkill(Out& out, Entity caster, const CSkill& skill) {
  Do(out, caster, ForgetAwaitedAsset);
  out.AddComponentData(caster, skill);
}

template <class Out>
void GiveSkillAsset(Out& out, Entity caster, CSkill skill, const FixedString64& name, int32_t layer = 0) {
  skill.AssetHash = name.Hash();
  GiveSkill(out, caster, skill);
  out.AppendToBuffer(caster, AssetRequest::Create(EAssetType::NormalComponent, name, false, layer, false));
}

// An unseen entity that plays one skill for an army, and goes when that ends.
struct StandInCaster {
  // `army` must have a CBattleUnit.
  StandInCaster(const EntityManager& entities, Entity army, Entity targetUnit);
  template <class Out>
  Entity Create(Out& out, const Vec3& position, const Quat& rotation, const FixedString64& skillName, float delay) const;

  CBattleUnit unit;
  float playSpeed;
  bool bounces = false;
};

}  // namespace ECS::Zarn
