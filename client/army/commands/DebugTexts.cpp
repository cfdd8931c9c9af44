// What each command says of itself in the log.
#include "army/commands/FightCommands.h"
#include "army/commands/LifeCommands.h"
#include "army/commands/LookCommands.h"
#include "army/commands/MarchCommands.h"
#include "army/commands/MoveCommands.h"
#include "army/queries/BattleHelper.h"
#include "army/queries/DebugText.h"
#include "game/TimeMod.h"
#include "host/objects/Transform.h"

namespace ECS::Zarn {
namespace {

using host::ToEuler;

// The army type picks the source: a single unit is written from single with a count of 1, and
// kinds is not looked at; any other type writes one numbered entry for each kind. Two kinds thus
// get the numbers 0 and 1.
std::string UnitLines(EArmy type, const UnitInfo* single, std::span<const UnitInfoEx> kinds) {
  std::string text = "unitInfos\n";
  if (type == EArmy::SingleUnit) {
    BattleHelper::UnitInfoToString(text, 0, single, 1, EFormationPosition::MainHero);
    return text;
  }
  for (int32_t index = 0; const UnitInfoEx& kind : kinds)
    BattleHelper::UnitInfoToString(text, index++, kind.unitInfo.get(), kind.num, kind.formationPosition);
  // An empty list still leaves a mark: the text is then unitInfos and null on two lines.
  return kinds.empty() ? text + "null\n" : text;
}

template <class Cmd>
std::string ChangeLines(const Cmd& cmd, size_t count) {
  // Format serves where only plain numbers, flags and strings are written; DebugText takes over
  // where a vector, rotation, colour or enum is among the values.
  return Format("EnableDeadAction: {0}, ForceRefresh: {1}\nUnits: {2}\n", cmd.EnableDeadAction, cmd.ForceRefresh, count);
}

// 0 stands for an entry without info, so callers can ask for the id without a null check of their
// own.
int64_t IdOf(const std::shared_ptr<UnitInfo>& info) { return info ? info->unitId : 0; }
std::string CountLine(int64_t unitId, int32_t count) { return Format("\tUnitId: {0}, Count: {1}\n", unitId, count); }

template <class Cmd>
std::string DeathLine(const Cmd& cmd) {
  return DebugText("Action: {0}, HeroPlayDie: {1}, position: {2}, DropAndDestroy : {3}", cmd.Action, cmd.HeroPlayDie, cmd.position,
                   cmd.DropAndDestroy);
}

// For a fight this leaves out buildSize, isLocalArmy and CityMainHeroId, so the log does not show
// them.
template <class Cmd>
std::string TargetLine(const Cmd& cmd) {
  return DebugText("targetId={0},position={1},rotation={2},targetType={3}", cmd.targetId, cmd.position, ToEuler(cmd.rotation),
                   cmd.targetType);
}

// Gives one line for a point without a curve; a curve adds a second line for itself and one more
// for each way point. With three way points that makes five lines, the last three numbered from 0.
std::string PointLines(int index, const BPVector3& point) {
  // reachTime is divided by the same 1000 as the server time in CmdArmyMove, so the two can be set
  // side by side.
  std::string text = DebugText("{0}: pos: {1}, isBezier: {2},speed: {3},reachTime: {4},duration: {5}\n", index, point.pos,
                               bool(point.bezier), point.speed, point.reachTime / 1000, point.duration);
  if (!point.bezier) return text;
  const Utils::BezierPathBase& curve = *point.bezier;
  text += DebugText("\tId: {0}, StartPoint: {1}, EndPoint: {2}, TotalDist: {3}, Reverse: {4}\n", curve.Id(), curve.StartPoint(),
                    curve.EndPoint(), curve.GetTotalDist(), point.bezierReverse);
  for (int i = 0; i < curve.WayPointsCount(); ++i)
    text += DebugText("\t{0}: {1}, {2}\n", i, curve.GetWayPoint(i), curve.GetWayPointDist(i));
  return text;
}

}  // namespace

// Each DebugText call numbers its placeholders from 0 again, so a field added to one part leaves
// the numbers of the others alone. The unit lines come last and follow mArmyType.
std::string CmdArmyCreate::ToDebug() const {
  return DebugText("mArmyType: {0}, CityId: {1}, IsRally: {2}, isLocalArmy: {3}, color: {4}, DisableTransArmyOrigin: {5}\n",
                   mArmyType, CityId, IsRally, isLocalArmy, color, DisableTransArmyOrigin) +
         DebugText("birthPos: {0}, position: {1}, rotation: {2}, EnableShadowCast: {3}, IconResName:{4}, CopyWorldTransform: {5}\n",
                   birthPos, position, ToEuler(rotate), EnableShadowCast, IconResName, CopyWorldTransform) +
         DebugText(
             "State: {0}, armyMoveState: {1}, scale: {2}, scaleRatio: {3}, radius: {4}, DropAndDestroy: {5}, "
             "IgnoreHeight: {6}, DisableUnitGlobalScale: {7}\n",
             State, armyMoveState, scale, scaleRatio, radius, DropAndDestroy, IgnoreHeight, DisableUnitGlobalScale) +
         UnitLines(mArmyType, unitInfo.get(), unitInfos);
}

std::string CmdArmyChange::ToDebug() const {
  return DebugText("mArmyType: {0}, isLocalArmy: {1}, CampColor: {2}, EnableShadowCast: {3}\n", mArmyType, isLocalArmy, CampColor,
                   EnableShadowCast) +
         UnitLines(mArmyType, unitInfo.get(), unitInfos);
}

// The fixed SingleUnit makes UnitLines write unitInfo and ignore the empty list, so no null line
// for the list appears.
std::string CmdArmyRelive::ToDebug() const {
  return DebugText("isLocalArmy: {0}, CampColor: {1}, EnableShadowCast: {2}, IsDirectlyRelive : {3}\n", isLocalArmy, CampColor,
                   EnableShadowCast, IsDirectlyRelive) +
         UnitLines(EArmy::SingleUnit, unitInfo.get(), {});
}

std::string CmdArmyUnitChange::ToDebug() const {
  // A missing list reads the same as an empty one: 0 units and no lines after it.
  if (!unitInfos) return ChangeLines(*this, 0);
  std::string text = ChangeLines(*this, unitInfos->size());
  // Each kind gives two lines, both led by the same id: id 12 with a count of 5 gives UnitId 12
  // with Count 5, then UnitId 12 with its prefab name. A kind without info is still written, with
  // id 0 and an empty name.
  for (const UnitInfoEx& kind : *unitInfos)
    text += CountLine(IdOf(kind.unitInfo), kind.num) +
            Format("\tUnitId: {0}, resName: {1}\n", IdOf(kind.unitInfo), kind.unitInfo ? kind.unitInfo->prefabName : "");
  return text;
}

std::string CmdArmyAddUnit::ToDebug() const {
  std::string text = ChangeLines(*this, mUnitIndexs.size());
  // The number after Count is the slot's LayoutIndex here, not how many units it holds.
  for (const Unit& slot : mUnitIndexs) text += CountLine(IdOf(slot.unitInfo), slot.LayoutIndex);
  return text;
}

std::string CmdArmyUnitNumChange::ToDebug() const {
  std::string text = ChangeLines(*this, mUnits.size());
  for (const Unit& kind : mUnits) text += CountLine(kind.UnitId, kind.Count);
  return text;
}

std::string CmdArmyShow::ToDebug() const {
  return DebugText("isShow: {0}, armyMoveState: {1}, position: {2}, birthPos: {3}, transform: {4}", isShow, armyMoveState, position,
                   birthPos, transform ? transform->Name() : "null");
}

// The server time is read while the text is made, so it tells when the command was logged, not
// when it was issued.
std::string CmdArmyMove::ToDebug() const {
  std::string text =
      DebugText("position: {0}, rotation: {1},isPause:{2}, moveSpeed: {3}, rotSpeed: {4}\n", position, ToEuler(rotation), isPause,
                moveSpeed, rotSpeed) +
      DebugText("armyMoveState: {0}, isMoveFighting: {1}, birthPos: {2}\n", armyMoveState, isMoveFighting, birthPos) +
      Format("version: {0}, pointCount: {1}, routeIndex: {2},ServerTimeMS={3}\n", version, routePosList.size(), routeIndex,
             SlgGame::TimeMod::Inst().GetServerTimeMS() / 1000);
  // Writes the whole route, points before routeIndex included, so the numbers match the places in
  // routePosList.
  for (int index = 0; const BPVector3& point : routePosList) text += PointLines(index++, point);
  return text;
}

std::string CmdArmyNormal::ToDebug() const {
  return DebugText("postion: {0}, rotation: {1}, idleAni: {2}， ForceStay: {3}", position, rotation, idleAni, ForceStay);
}

// Leaves out TargetArmysId, SkillEffectType and CareLod, among others, so a skill that shows
// nothing from a far view cannot be explained from this text alone. LogNoName writes it too, when
// skillId is empty.
std::string CmdArmySkill::ToDebug() const {
  return DebugText(
      "unitId: {0}, skillId: {1}, TargetArmyId: {2}, isHero: {3}, InterruptCurSkill: {4}， CampColor: {5}, "
      "SkillWarningRatio: {6}",
      unitId, skillId, TargetArmyId, isHero, InterruptCurSkill, CampColor, SkillWarningRatio);
}

// The label skillId carries skillAsset. In an error from LogNoName both assets are empty, since
// one of them is enough to run.
std::string CmdArmyPassiveSkill::ToDebug() const {
  return Format("unitId: {0}, skillId: {1}, targetEffectAsset: {2} ", unitId, skillAsset, targetEffectAsset);
}

// Value is the id to look for when the start of a buff is matched with its end; the caster ids are
// not written.
std::string CmdArmyBuff::ToDebug() const {
  return DebugText("Value: {0}, Status: {1}, SkillName: {2}, BuffLayerIndex : {3}", Value, Status, SkillName, BuffLayerIndex);
}

std::string CmdAttachArmyBone::ToDebug() const {
  // LocalRotation is written as stored, not as Euler angles.
  return DebugText(
      "AttachTargetUnitId : {0}, AttachTargetBoneName : {1}, LocalPosition : {2}, LocalRotation : {3}, "
      "LocalScale : {4}, ApplyScale : {5}, ApplyRotation : {6}, AttachOnce : {7}",
      AttachTargetUnitId, AttachTargetBoneName, LocalPosition, LocalRotation, LocalScale, ApplyScale, ApplyRotation, AttachOnce);
}

std::string CmdBuildCreate::ToDebug() const {
  return DebugText("CfgId: {0}, ArmyId: {1}, CampColor: {2}, Position: {3}", CfgId, ArmyId, CampColor, Position);
}

std::string CmdGameEntityCreate::ToDebug() const {
  return DebugText("Id: {0}, ResName: {1}, ResType: {2}, IsEffect: {3}, Position: {4}, Rotation: {5}, Scale: {6}", Id, ResName,
                   ResType, IsEffect, Position, ToEuler(Rotation), Scale);
}

std::string CmdArmyDeath::ToDebug() const { return DeathLine(*this); }
std::string CmdArmyUnitDeath::ToDebug() const { return DeathLine(*this); }
std::string CmdArmyJoin::ToDebug() const { return Format("JoinId={0}", JoinedId); }
std::string CmdArmyEnterCity::ToDebug() const { return Format("CityId: {0}", CityId); }
std::string CmdArmyPathMove::ToDebug() const { return Format("PathId={0},BuildId={1}", PathId, BuildId); }
std::string CmdArmyRotate::ToDebug() const { return DebugText("Rotation: {0}", ToEuler(Rotation)); }
std::string CmdArmyGluing::ToDebug() const { return TargetLine(*this); }
std::string CmdArmyFight::ToDebug() const { return TargetLine(*this); }
std::string CmdArmyColor::ToDebug() const { return DebugText("color={0}", color); }
std::string CmdCityBuildingColor::ToDebug() const { return DebugText("color={0}", color); }
std::string CmdArmyCampColor::ToDebug() const { return DebugText("Color: {0}", CampColor); }
std::string CmdBuildUpdate::ToDebug() const { return DebugText("ArmyId: {0}, Position: {1}", ArmyId, Position); }
std::string CmdCityChangeGarrison::ToDebug() const { return Format("LastHeroId={0}, HeroId={1}", LastHeroId, HeroId); }
std::string CmdGameEntityDestroy::ToDebug() const { return Format("Id: {0}", Id); }
std::string CmdGameEntitySetCount::ToDebug() const { return Format("Id: {0}, CountRatio: {1}", Id, CountRatio); }

}  // namespace ECS::Zarn
