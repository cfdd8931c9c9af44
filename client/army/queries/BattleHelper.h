#pragma once
// Where units stand, where their skills appear, and whom an army fights. Forms that take `entities` or no entity at all
// may be called from jobs; the others are for the main thread.
#include <span>
#include <string>
#include <vector>

#include "army/data/UnitConfig.h"
#include "army/layout/ArmyPath.h"
#include "ecs/world/Links.h"
#include "ecs/world/WorldSystem.h"

namespace ECS::Zarn {

struct BlobSkillPosition;
struct CArmy;
struct CArmyUnit;
struct CBattleUnit;
struct UnitInfo;

class BattleHelper : public ArmyPath {
 public:
  static constexpr bool IsHero(EFormationPosition fp) { return Zarn::IsHero(fp); }
  static constexpr bool IsSoldier(EFormationPosition fp) { return Zarn::IsSoldier(fp); }
  static constexpr bool EnableEnableHittedMotion(EFormationPosition fp) {
    return fp != EFormationPosition::Flank1 && fp != EFormationPosition::Flank2 && !IsHero(fp) &&
           fp != EFormationPosition::StandardBearer;
  }

  // The name of a model's entity asset.
  static std::string ConvertFileNameToString(std::string_view s);
  static FixedString64 ConvertFileName(std::string_view s) { return ConvertFileNameToString(s); }
  // What doesn't end in ".asset" is a clip.
  static BlobUnitConfig::Skill ParseSkill(std::string_view skillName) { return BlobUnitConfig::Skill::Parse(skillName); }
  static void UnitInfoToString(std::string& sb, int32_t index, const UnitInfo* info, int32_t count,
                               EFormationPosition formationPosition);

  template <class T>
  static std::vector<Entity> GetChildrenWithComponent(Entity e) {
    const EntityManager& entities = WorldSystem::Inst()->Entities();
    std::vector<Entity> children;
    for (ChildEntity child : entities.FindBuffer<ChildEntity>(e))
      if (entities.HasComponent<T>(child.Value)) children.push_back(child.Value);
    return children;
  }

  // A unit's slot in the world. Those that surround a city stand on its outline.
  static Vec3 GetArmyUnitPos(const CArmy& army, const Vec3& armyPos, const Quat& armyRot, const CArmyUnit& unit,
                             const Vec3& offset);
  static Vec3 GetArmyUnitPos(const CArmy& army, const Vec3& armyPos, const Quat& armyRot, const CArmyUnit& unit);
  // By the matrix of its army, which must have one.
  static Vec3 GetArmyUnitPos(const CArmyUnit& unit, const CArmy& army, const EntityManager& entities);
  // At the gate, or still behind it.
  static bool IsUnitInSrcCity(const Vec3& pos, const Vec3& armyBirthPos, const Quat& armyRot);

  // `e` must have a matrix.
  static Vec3 GetUnitSkillPosition(Entity e, const BlobSkillPosition& data, const EntityManager& entities, const Vec3& localOffset);
  // These two add the army's centre to `localOffset`. The second turns it as the caster faces.
  static Vec3 GetArmySkillPosition(Entity army, const BlobSkillPosition& /*data*/, const EntityManager& entities,
                                   Vec3& localOffset);
  static Vec3 GetArmySkillPosition(Entity castEntity, Entity targetEntity, const BlobSkillPosition& /*data*/,
                                   const EntityManager& entities, Vec3& localOffset);
  static Vec3 GetArmyMainHeroSkillPosition(Entity army, const BlobSkillPosition& /*data*/, const EntityManager& entities,
                                           const Vec3& localOffset);
  // Finds the target by the kind of position, and gives none where that is a mere point.
  static bool GetSkillPosition(Entity e, const BlobSkillPosition& data, const CBattleUnit& unit, const EntityManager& entities,
                               bool dstOffsetUseCasterDir, Vec3& pos, Vec3& localOffset, Entity& targetEntity);
  static bool GetSkillPosition(Entity e, const BlobSkillPosition& data, const CBattleUnit& unit, Entity targetEntity,
                               const EntityManager& entities, bool dstOffsetUseCasterDir, Vec3& pos, Vec3& localOffset);
  // Whether the army that it fights, or that unit, is a big model.
  static bool CanUseBigModelInfo(Entity /*e*/, const BlobSkillPosition& data, const CBattleUnit& unit,
                                 const EntityManager& entities);
  static bool CanUseBigModelInfo(Entity /*e*/, const BlobSkillPosition& data, const CBattleUnit& /*unit*/,
                                 const EntityManager& entities, Entity targetEntity);

  // `a` is a copy of the army's component, to be written back. For an id without an entity the army waits, and this is false.
  static bool SetArmyTarget(Entity e, CArmy& a, int64_t targetId);
  // Against a building it fights the building's army, and the garrison nearby turns on it.
  static bool SetArmyTarget(Entity e, CArmy& a, Entity target);
  static bool SetArmySkillTarget(Entity /*e*/, CArmy& a, Entity target);
  static void ForgetArmyTarget(Entity e, CArmy& a);  // also one that it waits for
  static void StopFight(Entity entity);
  static bool ShouldPlayEffect(Xorshift& rand, int32_t prob) { return rand.NextInt(100) < prob; }

  // Two armies that fight each other share one sound.
  static Entity GetArmyFightingSoundTarget(Entity army);
  static void PlayFightingSound(Entity army, const Vec3& pos);
};

}  // namespace ECS::Zarn
