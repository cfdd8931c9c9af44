/*
 * Has the units of a march cast skills, drop, step aside, or show and hide their planes, and hangs
 * objects and effects on units. Each command goes through the units it is handed and picks its own
 * by formation place or unit id. Distance is checked first where it matters, so a march too far
 * from the camera is left untouched. Nothing is caught up later for a command dropped that way.
 */
#include "army/commands/MarchCommands.h"

#include "army/commands/CommandSteps.h"
#include "battle/skills/SkillHelper.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {
namespace {

using enum EFormationPosition;

const CArmyUnit& UnitOf(Entity unit) { return MainEntities().Read<CArmyUnit>(unit); }

// None stands for both mechas.
bool IsMeant(Entity unit, EFormationPosition meant) {
  return meant == None ? IsMarchMecha(UnitOf(unit).FormationPosition) : UnitOf(unit).FormationPosition == meant;
}

void ShowPlanes(Entity unit, bool shown) {
  SetVisible(UnitOf(unit).PlaneEntity, shown);
  SetVisible(UnitOf(unit).PlaneEntity_Right, shown);
}

// For the places Mecha_First, Mecha_Second, Near1 and Cannon, IgnoreCannon picks the first three
// and Mecha_Second the middle two. None and unknown values pick nobody.
bool Casts(EMarchSkillCastType type, EFormationPosition place) {
  switch (type) {
    case EMarchSkillCastType::OnleyCannon: return place == Cannon;
    case EMarchSkillCastType::IgnoreCannon: return place != Cannon;
    case EMarchSkillCastType::All: return true;
    case EMarchSkillCastType::Mecha_First: return place == Mecha_First;
    case EMarchSkillCastType::Mecha_Second: return place != Mecha_First && place != Cannon;
    default: return false;
  }
}

}  // namespace

void CmdArmyMarchSkill::OnExecute(Entity army, Units units) {
  // The order matters: AimAt is reached only when the distance check has let the command through.
  if (!IsArmy(army) || (CareLod && IsViewTooFar()) || !AimAt(army, TargetArmyId)) return;
  int32_t layer = MainEntities().Read<CArmy>(army).EffectLayer;
  bool oneMecha = CastType == EMarchSkillCastType::Mecha_First || CastType == EMarchSkillCastType::Mecha_Second;
  for (Entity unit : units) {
    EFormationPosition place = UnitOf(unit).FormationPosition;
    if (!Casts(CastType, place)) continue;
    // The handle is copied, so the skill stays readable while PlaySkill works on the unit.
    Blob<BlobUnitConfig> config = UnitOf(unit).Config;
    // A skill with an empty name still counts here: nothing is played, but the mecha's planes go.
    bool hasSkill = config && config->MarchSkill;
    // Sound is left on just for the first unit of the list, so that a volley isn't heard once per
    // unit.
    if (hasSkill && !config->MarchSkill->Name.IsEmpty())
      SkillHelper::PlaySkill(unit, *config->MarchSkill,
                             {.interruptCurSkill = true, .changeAnim = true, .layer = layer, .disablePlaySound = unit != units[0]});
    // A type that names one mecha hides its planes even if it has no skill. With All, a mecha
    // without a skill keeps them.
    if (IsMarchMecha(place) && (hasSkill || oneMecha)) ShowPlanes(unit, false);
  }
}

BlobUnitConfig::Skill CmdArmyMarchMechaDrop::HeightDropSkillAsset, CmdArmyMarchMechaDrop::LowDropSkillAsset;

void CmdArmyMarchMechaDrop::OnExecute(Entity, Units units) {
  if (CareLod && IsViewTooFar()) return;
  // Both skills are static and parsed on first use; an empty Name means not parsed yet, and later
  // commands share the result.
  if (HeightDropSkillAsset.Name.IsEmpty()) HeightDropSkillAsset = BattleHelper::ParseSkill("skill_67.asset");
  if (LowDropSkillAsset.Name.IsEmpty()) LowDropSkillAsset = BattleHelper::ParseSkill("skill_87.asset");
  // A mecha without a plane has nothing to drop from and is skipped, even when its place was asked
  // for.
  for (Entity unit : units)
    if (UnitOf(unit).PlaneEntity && IsMeant(unit, FormationPosition))
      SkillHelper::PlaySkill(unit, PlayHeightOrLow ? HeightDropSkillAsset : LowDropSkillAsset,
                             {.interruptCurSkill = true, .changeAnim = true});
}

void CmdArmyMarchMechaPlaneVisible::OnExecute(Entity, Units units) {
  if (IsViewTooFar()) return;
  for (Entity unit : units)
    if (IsMeant(unit, FormationPosition)) ShowPlanes(unit, VisibleValue);
}

void CmdArmyMarchSecondMeachMoveBattlePos::OnExecute(Entity, Units units) {
  if (IsViewTooFar()) return;
  for (Entity unit : units) {
    if (!IsMeant(unit, None)) continue;
    // Distances are given as positive numbers, and the sign is set here: 1.5 moves the first mecha
    // by (-1.5, 0, 0), while 2 moves the other by (2, 0, 0).
    float step = IsMeant(unit, Mecha_First) ? -MoveDistance_First : MoveDistance_Second;
    MainEntities().AddComponentData(unit, CSubUnitMovePoint::Create({step, 0, 0}, MoveTime));
  }
}

void CmdArmyMarchCannonVisible::OnExecute(Entity, Units units) {
  if (IsViewTooFar()) return;
  for (Entity unit : units)
    if (IsMeant(unit, Cannon)) SetVisible(unit, VisibleValue);
}

void CmdAttachArmyBone::OnExecute(Entity, Units units) {
  auto bearer = std::ranges::find(units, int64_t(AttachTargetUnitId), [](Entity unit) { return UnitOf(unit).UnitId; });
  // Without an object, or with an id that no unit has, nothing is attached.
  if (!Transform || bearer == units.end()) return;
  ArmyHelper::AttachTransform({.Target = *bearer,
                               .BoneName = AttachTargetBoneName,
                               .LocalPosition = LocalPosition,
                               .LocalRotation = LocalRotation,
                               .LocalScale = LocalScale,
                               .ApplyRotation = ApplyRotation,
                               .ApplyScale = ApplyScale,
                               .AttachOnce = AttachOnce},
                              Transform);
}

void CmdArmyRemoveAttach::OnExecute(Entity, Units units) {
  // Whatever is a child of the unit gets hidden, effects that follow it included, not just what
  // CmdAttachArmyBone hung there.
  for (Entity unit : units)
    for (ChildEntity rider : MainEntities().FindBuffer<ChildEntity>(unit)) SetVisible(rider.Value, false);
}

void CmdMonsterAttachmentLinkEffect::OnExecute(Entity, Units units) {
  for (Entity unit : units)
    for (EntityHelper::PlayEffectParams effect : EffectParamsList) {
      // The loop variable is a copy, so each unit gets its own target and the command's list stays
      // unchanged.
      effect.TargetEntity = unit;
      EntityHelper::PlayEffect(effect);
    }
}

}  // namespace ECS::Zarn
