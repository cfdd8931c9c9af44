#pragma once
// The work of SCreateArmyUnits on one chunk of armies.
#include "army/components/ArmyParts.h"
#include "army/components/ArmyUnitInfo.h"
#include "army/layout/FormationLayout.h"
#include "army/systems/UnitJob.h"

namespace ECS::Zarn {

// The other types have slots, whatever their number.
inline bool StandsInRows(EArmy type) {
  return type != EArmy::Army && type != EArmy::Monster && type != EArmy::SingleUnit && type != EArmy::March;
}

// What the main thread knows when the walk begins.
struct CreateUnitsSettings {
  static CreateUnitsSettings Now();

  bool DisableSoldier, IsLowMode, DisableUnits, ShowIcon, ForceShowIcon, MarchMechaPlayHeighFly;
  float GlobalScale, BattleTimeScale;
  int32_t UnitQualityLimitScore, UnitQualityCurrentScore;
  const Archetype* UnitArchetype;
};

// A slot, and who stands in it.
struct ArmyUnit {
  ECS::Entity Entity;
  Vec3 Position{0}, FightPosition{0};
  glm::ivec2 IdleIndex{0}, FightIndex{0};
};

// The slots of the army at hand. The living units of an id take them in the order of the army's children.
class ArmyInfo {
 public:
  void Init(std::span<const ChildEntity> children, const EntityManager& entities);
  void SetPosition(const ArmyUnitPosition& p);
  void SetFightPosition(const ArmyUnitPosition& p);

  int32_t GetExistUnitCount(int64_t unitId) const;
  // One that no layout has placed is at the origin.
  ArmyUnit& GetUnit(int64_t unitId, int32_t index);
  bool CheckAlive(int64_t unitId, int32_t layoutIndex) const;
  bool IsUnitCountChanged(std::span<const ArmyUnitInfo> unitInfos) const;

 private:
  using Key = std::pair<int64_t, int32_t>;

  // An army has a few dozen at most, and the lists keep their memory.
  std::vector<std::pair<Key, ArmyUnit>> mUnits;
  std::vector<Key> aLiveUnit;
};

class CreateUnitsJob : UnitJob {
 public:
  // An army that is being served.
  struct Served {
    Entity entity;
    CArmy& army;
    const CCreateArmyUnits& request;
    std::span<ArmyUnitInfo> infos;
    std::span<const ChildEntity> children;
    const host::Color& color;
    Vec3& position;
    const Quat& rotation;
    CBounds& bounds;
    size_t childCount = children.size();  // with those that are recorded
  };

  CreateUnitsJob(const BattleJob& job, const CreateUnitsSettings& settings) : UnitJob(job), settings_(settings) {}
  // False where a row formation lacked its data.
  bool Execute(Chunk& chunk);

  // With all its parts, and started in the army's state. The caller lists it among the army's children.
  Entity CreateUnit(const Served& served, const ArmyUnit& slot, const ArmyUnitInfo& info);
  static void SetUnitFormationPos(CArmyUnit& unit, const ArmyUnit& slot);

 private:
  bool HasFallen(const Served& served) const;
  void FillSlots(Served& served);
  void FillRows(Served& served);
  void PlaceOrigin(Served& served) const;
  void Reform(const CArmy& army, const ArmyUnit& slot);
  void Recruit(Served& served, const ArmyUnitInfo& info, int32_t index);

  Quat FirstRotation(const Served& served);
  void AddShadowAndGround(Entity unit, const CArmy& army, const ArmyUnitInfo& info) const;
  void AddEquipment(Entity unit, const CArmy& army, const ArmyUnitInfo& info, float scale) const;
  void AddTrail(Entity unit, const Translation& place, const CArmy& army, const ArmyUnitInfo& info, bool visible) const;
  Entity AddSkinnedPart(Entity unit, const CArmy& army, const ArmyUnitInfo& info, std::string_view model, const Vec3& offset,
                        float scale, bool isLegs) const;
  void Start(Entity unit, const CArmy& army, bool flies);

  const CreateUnitsSettings& settings_;
};

}  // namespace ECS::Zarn
