/*
 * Carries out the shared steps of giving a caster a skill and taking it away. A skill given by
 * asset name waits in Loading with the hash of that name, and ForgetAwaitedAsset uses the hash to
 * find and drop what was asked for. StandInCaster reads what it needs from an army once, and can
 * then create several casters from it.
 */
#include "battle/skills/Casting.h"

#include "army/managers/ArmyManager.h"
#include "battle/skills/SkillEvent.h"
#include "ecs/animation/Requests.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/BattleSettings.h"
#include "host/entities/Transforms.h"

namespace ECS::Zarn {
namespace {

using host::entities::IdOf, host::entities::TypeId;

// The type ids of CSkill and of the event kinds, which AllEventKinds supplies as the pack.
template <class... Kinds>
struct SkillTypes : std::array<TypeId, 1 + sizeof...(Kinds)> {
  SkillTypes() : SkillTypes::array{IdOf<CSkill>(), IdOf<Kinds>()...} {}
};

// False where the caster has none of them left.
template <class T, class Matches>
bool RemoveElements(EntityManager& entities, Entity caster, Matches matches) {
  // Looks before it asks for the writable buffer, so a caster with nothing to remove is left as it
  // is.
  if (entities.FindBuffer<T>(caster).IsEmpty()) return false;
  Buffer<T> buffer = entities.GetBuffer<T>(caster);
  buffer.Resize(int(std::remove_if(buffer.begin(), buffer.end(), matches) - buffer.begin()));
  return !buffer.IsEmpty();
}

}  // namespace

// A name that is too long comes out shorter than it went in, and comparing the lengths catches
// that.
FixedString32 Narrowed(const FixedString64& name) {
  FixedString32 narrow = name.View();
  return narrow.Length() == name.Length() ? narrow : FixedString32();
}

void ForgetAwaitedAsset(EntityManager& entities, Entity caster) {
  const CSkill* skill = entities.Find<CSkill>(caster);
  // Only a skill in Loading still waits for an asset, and a hash of 0 means that it asked for
  // none.
  if (!skill || skill->State != CSkill::EState::Loading || !skill->AssetHash) return;
  auto awaited = [hash = skill->AssetHash](const AssetRequest& request) {
    return request.AssetType == EAssetType::NormalComponent && request.ResName.Hash() == hash;
  };
  // The asset can be at either of two stages: a request not yet taken up, or an asset already
  // loading. Both are searched.
  RemoveElements<AssetRequest>(entities, caster, awaited);
  bool waitsOn = RemoveElements<LoadingAsset>(entities, caster, [&](const LoadingAsset& loading) {
    // An entry whose asset isn't found doesn't match, and so stays in the buffer.
    const EntityAsset* asset = SAssetManage::Inst()->GetAssetById(loading.AssetId, false);
    return asset && awaited(asset->Request());
  });
  // The component has to go with its last element, because SSkill takes its mere presence to mean
  // that something is still loading.
  if (!waitsOn) entities.RemoveComponent<LoadingAsset>(caster);
}

void RemoveSkill(EntityManager& entities, Entity caster, std::span<const TypeId> also, std::span<const TypeId> add) {
  static const AllEventKinds<SkillTypes> own;
  // Kept between calls so that its memory is reused; assign overwrites what the last call left.
  thread_local std::vector<TypeId> types;
  types.assign(own.begin(), own.end());
  types.insert(types.end(), also.begin(), also.end());
  // Must run before the components change, since it reads the state and the hash from the CSkill
  // that is about to go.
  ForgetAwaitedAsset(entities, caster);
  entities.ChangeComponents(caster, add, types);
}

StandInCaster::StandInCaster(const EntityManager& entities, Entity army, Entity targetUnit) {
  const CBattleUnit& like = entities.Read<CBattleUnit>(army);
  unit =
      CBattleUnit::Create(army, like.InitScale, like.InitEffectScale, BattleSettings::ArmyUnitGlobalScale(), true, 0, EArmy::Other);
  unit.TargetUnit = targetUnit;
  const CPlaySpeed* speed = entities.Find<CPlaySpeed>(army);
  // An army without a CPlaySpeed plays at the normal pace of 1.
  playSpeed = speed ? speed->Value : 1;
}

template <class Out>
Entity StandInCaster::Create(Out& out, const Vec3& position, const Quat& rotation, const FixedString64& skillName,
                             float delay) const {
  Entity caster = out.CreateEntity(ArmyManager::Inst().SkillCasterArchetype());
  out.SetComponentData(caster, CVisible::Create(true));
  out.SetComponentData(caster, Translation{position});
  out.SetComponentData(caster, Rotation{rotation});
  out.SetComponentData(caster, Scale{1});
  out.SetComponentData(caster, CPlaySpeed::Create(playSpeed));
  out.SetComponentData(caster, unit);
  // One loop, with no owner's id. DestroyEntity as the complete action also lets SSkill destroy
  // the caster if the asset can't be had.
  CSkill skill = CSkill::Create(EAction::DestroyEntity, delay, 0, 1, 1, true, true, false);
  skill.Bounces = bounces;
  GiveSkillAsset(out, caster, skill, skillName);
  return caster;
}
// The template's body is in this file, so other files can link only to the two kinds of `out` that
// are instantiated here.
template Entity StandInCaster::Create(EntityManager&, const Vec3&, const Quat&, const FixedString64&, float) const;
template Entity StandInCaster::Create(const CommandWriter&, const Vec3&, const Quat&, const FixedString64&, float) const;

}  // namespace ECS::Zarn
