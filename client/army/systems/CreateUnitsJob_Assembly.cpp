/*
 * Builds one unit of an army, together with its shadow, gear, planes and trail, as commands
 * recorded through the job's writer. CreateUnit first makes the entity and works out its fighter,
 * place and visibility, because the parts added afterwards take their scale, starting point and
 * visibility from these. Those parts are entities of their own that name the unit as the one they
 * belong to. The CArmyUnit stays a local value until the planes exist and is written after them.
 * Start comes last and picks the first clip or movement from the army's state.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/CBattleUnit.h"
#include "army/queries/BattleHelper.h"
#include "army/systems/CreateUnitsJob.h"
#include "battle/combat/CDead.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/animation/Requests.h"

namespace ECS::Zarn {
namespace {

using EMeshType = CCreateMesh::EMeshType;

// Items are modelled with z up.
constexpr Quat kHeld{0.7071068f, -0.7071068f, 0, 0};

Quat Yaw(float degrees) { return glm::angleAxis(glm::radians(degrees), Math::Up()); }

// The longer side takes the factor above 1, so neither side shrinks: a ratio of 2 gives (2, 1, 1)
// and 0.5 gives (1, 1, 2). The negated test sends zero, negative and NaN ratios to the uniform
// case, which also keeps 1 / aspectRatio from dividing by zero.
Vec3 Stretch(float aspectRatio, float scale) {
  if (!(aspectRatio > 0) || aspectRatio == 1) return Vec3(scale);
  return aspectRatio > 1 ? Vec3(aspectRatio, 1, 1) : Vec3(1, 1, 1 / aspectRatio);
}

}  // namespace

// The slot says where the unit stands, the info what it is, and the army adds what its units have
// in common. What is needed more than once, such as fighter and place, is held in locals, so
// nothing has to be read back from the entity just recorded.
Entity CreateUnitsJob::CreateUnit(const Served& served, const ArmyUnit& slot, const ArmyUnitInfo& info) {
  const CArmy& army = served.army;
  const CommandWriter out = Out();
  const Entity entity = out.CreateEntity(settings_.UnitArchetype);
  // The unit's own scale and the global one go in as separate factors, and an exempt army passes 1
  // for the latter. The same condition adds CDisableUnitGlobalScale further down, so that the
  // exemption can be seen on the entity too.
  const CBattleUnit fighter =
      CBattleUnit::Create(served.entity, info.Scale * army.Scale, army.Scale * army.SingleEffectScale,
                          army.DisableUnitGlobalScale ? 1 : settings_.GlobalScale, !info.IsSubUnit, 0, EArmy::Other);
  CArmyUnit unit{.Army = served.entity,
                 .Unit = entity,
                 .UnitId = info.UnitId,
                 .FormationPosition = info.FormationPosition,
                 .MoveSpeed = info.MoveSpeed,
                 .Config = info.UnitConfig,
                 .EnableSurround = true,
                 .EnableHittedMotion = info.EnableHittedMotion,
                 .FormationType = info.FormationType,
                 .FightDistance = info.FightDistance,
                 .UnitLevel = info.UnitLevel,
                 .IsSelfArmyUnit = army.IsSelfArmy,
                 .Layer = army.EffectLayer,
                 .UnitLayoutInddex = info.UnitLayoutIndex,
                 .LogicFlags = army.LogicFlags};
  // Has to come before GetArmyUnitPos below, which is handed this unit and would otherwise see its
  // formation places unfilled.
  SetUnitFormationPos(unit, slot);
  // Any one of three things hides the unit at birth: an army from a city, a sub-unit outside a
  // fight, or a cannon's position. The entity is made all the same, and AddTrail gets this flag so
  // that a hidden unit's trail starts disabled.
  const bool visible =
      !army.FromCity() && !(info.IsSubUnit && !army.InFighting) && info.FormationPosition != EFormationPosition::Cannon;
  // A mecha's position alone is not enough. In an army that is not a march the same unit gets
  // neither planes nor a flying clip.
  const bool flies = army.ArmyType == EArmy::March && IsMarchMecha(info.FormationPosition);

  out.AppendToBuffer(entity, AssetRequest::Create(EAssetType::Renderer, info.ResName, true, info.Layer, info.EnableShadowCast));
  out.SetComponentData(entity, CParentEntity{served.entity});
  out.SetComponentData(entity, fighter);
  out.SetComponentData(entity, CColor{served.color});
  out.SetComponentData(entity, Rotation{FirstRotation(served)});
  const Translation place{BattleHelper::GetArmyUnitPos(army, served.position, served.rotation, unit)};
  out.SetComponentData(entity, place);
  out.SetComponentData(entity, Scale{fighter.Scale});
  out.SetComponentData(entity, NonUniformScale{Stretch(info.AspectRatio, fighter.Scale)});
  out.SetComponentData(entity, CVisible{visible});
  if (army.NeedChangePlaySpeed) out.AddComponentData(entity, CPlaySpeed::Create(settings_.BattleTimeScale));
  if (army.DisableUnitGlobalScale) out.AddComponent<CDisableUnitGlobalScale>(entity);
  // A ratio of zero, or one within Epsilon of it, adds no CDynamicScale. The component is given
  // InitScale as its base, not the Scale that was set above.
  if (info.DynamicScaleRatio > Math::Epsilon)
    out.AddComponentData(entity,
                         CDynamicScale::Create(fighter.InitScale, info.DynamicScaleRatio, info.BaseDistance, info.MaxDistance));
  if (army.AutoPatrol) out.AddComponentData(entity, CTimingPlayPatrol::Create(served.position, 0.1f, army.GridWidth));
  if (info.IsSubUnit) out.AddComponentData(entity, CSubUnit::Create(info.SubIndex, info.UnitDeath));
  // Stepping out is for a sub-unit born into a running fight. With UnitDeath set it still gets its
  // CSubUnit, but no point to move to.
  if (info.IsSubUnit && army.InFighting && !info.UnitDeath) {
    out.AddComponentData(entity, CSubUnitMovePoint::StepOut(info.SubIndex));
    out.AddComponentData(entity, CSubUnitMoveTarget::Create());
  }

  AddShadowAndGround(entity, army, info);
  AddEquipment(entity, army, info, fighter.Scale);
  AddTrail(entity, place, army, info, visible);
  // The planes hang 0.24 to either side of the unit, level with its origin in high flight and a
  // little below it otherwise. They are no legs, hence the false at the end.
  if (flies && !tuning.MechaMarchPlaneResName.IsEmpty()) {
    const bool high = settings_.MarchMechaPlayHeighFly;
    const std::string_view plane = tuning.MechaMarchPlaneResName.View();
    unit.PlaneEntity = AddSkinnedPart(entity, army, info, plane, {0.24f, high ? 0 : -0.37f, 0}, fighter.Scale, false);
    unit.PlaneEntity_Right = AddSkinnedPart(entity, army, info, plane, {-0.24f, high ? 0 : -0.38f, 0}, fighter.Scale, false);
  }
  // Written only now because the planes' entities were put into the local copy just above; an
  // earlier write would store a unit that does not know its planes.
  out.SetComponentData(entity, unit);
  Start(entity, army, flies);
  return entity;
}

// Units face as their army does, except in a monster army without the follow flag. The flag is
// tested first, so IgnoreRotation matters only once it is absent: set, it gives no rotation;
// unset, each unit gets a random whole number of degrees.
Quat CreateUnitsJob::FirstRotation(const Served& served) {
  const CArmy& army = served.army;
  if (army.ArmyType != EArmy::Monster || HasFlag(army.LogicFlags, EArmyLogicFlags::UnitFollowArmyRotaion)) return served.rotation;
  return army.IgnoreRotation ? kNoRotation : Yaw(float(rand.NextInt(360)));
}

// Shadow and ground piece are independent, and a unit may have both, one or neither. The shadow is
// a square with FakeShadowSize for both sides, and it needs the info's flag as well as a material
// name.
void CreateUnitsJob::AddShadowAndGround(Entity unit, const CArmy& army, const ArmyUnitInfo& info) const {
  if (info.EnableFakeShadow && !tuning.FakeShadowMaterialResName.IsEmpty())
    EntityHelper::CreateMesh(world.MeshArchetype(), commands, jobIndex,
                             {.Entity = unit,
                              .LocalPosition = {0, tuning.FakeShadowHeight, 0},
                              .MeshType = EMeshType::Rect,
                              .MeshParams = {info.FakeShadowSize, info.FakeShadowSize, 0, 0},
                              .ResName = tuning.FakeShadowMaterialResName.View(),
                              .Color = tuning.FakeShadowColor,
                              .Layer = info.Layer,
                              .Follow = true,
                              .FollowOnGround = true});

  const bool decorated = army.ArmyType == EArmy::Monster && army.BaseDecoration && !info.MonsterSteppingOnModel.IsEmpty();
  // Low mode drops the decoration unless the army sets IgnoreLowQualityDecoration. That flag
  // cannot bring one about by itself, since the conditions above hold in both modes.
  if (decorated && (!settings_.IsLowMode || army.IgnoreLowQualityDecoration))
    EntityHelper::AddAttachmentMesh(world.AttachmentArchetype(), commands, jobIndex,
                                    {.Entity = unit,
                                     .LocalPosition = {0, 0.1f, 0},
                                     .LocalRotation = Yaw(army.BaseDecorationRotation),
                                     .MeshType = EMeshType::CustomMesh1,
                                     .MeshParams = {1, 0, 0, 0},
                                     .ResName = info.MonsterSteppingOnModel,
                                     .Color = kNoColor,
                                     .Follow = army.BaseDecorationFollow});
}

void CreateUnitsJob::AddEquipment(Entity unit, const CArmy& army, const ArmyUnitInfo& info, float scale) const {
  if (!info.Res_SkinLeg.IsEmpty()) AddSkinnedPart(unit, army, info, info.Res_SkinLeg.View(), Vec3(0), scale, true);
  // An item needs both a model and a bone; if either name is empty it is skipped without a word,
  // so an info may fill in just some of the three. kHeld is a turn of -90 degrees about x, which
  // brings the model's z axis to y.
  auto hold = [&](const FixedString64& item, const FixedString32& bone, const Vec3& offset) {
    if (item.IsEmpty() || bone.IsEmpty()) return;
    EntityHelper::AddAttachmentMesh(world.AttachmentArchetype(), commands, jobIndex,
                                    {.Entity = unit,
                                     .LocalPosition = offset,
                                     .LocalRotation = kHeld,
                                     .MeshType = EMeshType::CustomMesh1,
                                     .MeshParams = {scale, 0, 0, 0},
                                     .ResName = item.View(),
                                     .Color = tuning.FakeShadowColor,
                                     .Layer = info.Layer,
                                     .BoneName = bone,
                                     .Follow = true,
                                     .ApplyRotation = true});
  };
  hold(info.Res_LeftHandle, info.Res_LeftHandleBind, Vec3(0));
  hold(info.Res_RightHand, info.Res_RightHandBind, Vec3(0));
  hold(info.Res_JianPao, info.Res_JianPaoBind, info.jianPaoOffset);
}

// It plays what the unit plays. Legs have the same clips in the same order, and show once they have taken one up.
Entity CreateUnitsJob::AddSkinnedPart(Entity unit, const CArmy& army, const ArmyUnitInfo& info, std::string_view model,
                                      const Vec3& offset, float scale, bool isLegs) const {
  const Entity part = EntityHelper::AddAttachmentSkinMesh(world.SkinMeshArchetype(), commands, jobIndex,
                                                          {.Entity = unit,
                                                           .LocalPosition = offset,
                                                           .MeshType = EMeshType::CustomMesh1,
                                                           .MeshParams = {scale, 0, 0, 0},
                                                           .ResName = model,
                                                           .Color = kNoColor,
                                                           .Layer = info.Layer,
                                                           .Follow = true,
                                                           .ApplyRotation = true},
                                                          !isLegs, army.MoveSpeed > 2);
  // This runs once for each part, so three times for a flying mecha with legs. The buffer has to
  // exist before the append, and adding it again has to leave the earlier entries in place.
  Out().AddComponent<CSkinEntityReference>(unit);
  Out().AppendToBuffer(unit, CSkinEntityReference::Create(part, isLegs));
  return part;
}

// Other players' armies go without where the map is crowded, or the device weak.
void CreateUnitsJob::AddTrail(Entity unit, const Translation& place, const CArmy& army, const ArmyUnitInfo& info,
                              bool visible) const {
  // The cast lets one comparison catch both ends: an index of -1 becomes a huge number and fails
  // the size test like one past the end.
  const auto index = size_t(info.TrailResIndex);
  if (!tuning.TrailArray || index >= tuning.TrailArray->BlobResDescDataArray.size()) return;
  // A score equal to the limit is already too much. The player's own army skips this test and the
  // one for rows; any other has to pass both, so at 10 of 20 a foreign march gets its trail, at 20
  // of 20 it does not.
  const bool affordable = !settings_.IsLowMode && settings_.UnitQualityCurrentScore < settings_.UnitQualityLimitScore;
  if (!army.IsSelfArmy && (!affordable || StandsInRows(army.ArmyType))) return;
  const Entity trail =
      EntityHelper::PlayEffect(world.EffectArchetypeSynVisable(), world.EffectEntityArchetype(), commands, jobIndex,
                               {.TargetEntity = unit,
                                .Entities = &entities,
                                .ResName = tuning.TrailArray->BlobResDescDataArray[index],
                                .Layer = BattleLayer::Effect,
                                .LocalScale = army.Scale,
                                .BoneName = tuning.TrailArray->BlobResDescBindingrray[index],
                                .Follow = true,
                                .ApplyRotation = true,
                                .ApplyScale = true,
                                .defaultDisable = !visible},
                               true);
  Out().SetComponentData(trail, place);  // its first puff comes before it is attached
}

// The order of the tests matters. A dead or moving army that also has InFighting set takes its own
// branch, and would walk to formation points if the fight were tested first. What is left is at
// rest, and without an IdleAnim its units get nothing here.
void CreateUnitsJob::Start(Entity unit, const CArmy& army, bool flies) {
  if (army.State == EArmyState::Death) {
    Out().AddComponentData(unit, CDead::Create(EDeadAction::EffectAndAnimation, !army.DeathStay, true, false));
  } else if (army.State == EArmyState::Move) {
    // The clip has to suit the height at which CreateUnit hung the planes, so both choose by the
    // same setting.
    if (flies) Loop(unit, settings_.MarchMechaPlayHeighFly ? BattleDefine::ClipNameFlyRun : BattleDefine::ClipNameDownFlyRun, 0);
    else Loop(unit, army.GetDefaultClipName());
    Out().AddComponentData(unit, CFollowArmy::Create(army.FromCity()));
  } else if (army.State == EArmyState::Fight || army.InFighting) {  // a skill in a fight leaves the state at Normal
    Out().AddComponentData(unit, CMoveToFormationPoint::Create(false, false, false, 1));
  } else if (!army.IdleAnim.IsEmpty()) {
    Idle(unit, army);
  }
}

}  // namespace ECS::Zarn
