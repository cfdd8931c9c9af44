/*
 * Stages a march's fight on the client, from the drop of its mechas through the casts to the
 * departure. OnRefresh decides by the change mask and the march's state whether to move, start or
 * break off. StartFight picks one of several openings, and each of them leads through timed steps
 * to PlayMarchSkillEnd. LeaveFight undoes the fight and cancels the steps still queued, whether it
 * ran its course, was cut short or lost its view. Between steps, foe_ remembers the target and
 * castUnseen_ a cast that nobody saw.
 */
#include "worldmap/objects/kinds/march/MapCommonMarchFightLogic.h"

#include "army/commands/MarchCommands.h"
#include "battle/FightConst.h"
#include "battle/combat/CDead.h"
#include "battle/frames/HBattleMod.h"
#include "ecs/world/BattleSettings.h"
#include "facade/Battle.h"
#include "host/base/Clock.h"
#include "messages/game/map_sync.h"
#include "render/effects/EffectMgr.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using ECS::Zarn::BattleSettings;
using ECS::Zarn::EFormationPosition;
using ECS::Zarn::EMarchSkillCastType;
using enum SlgGame::Message::HMarchState;
using enum SlgGame::Message::HMarchType;
using Reason = SlgGame::Message::SyncMapObjReasonType;

namespace SlgGame {

namespace {
using Logic = MapCommonMarchFightLogic;
constexpr float DropTime = 2, SkillTime = 3;

void Move(MapCommonMarch* march) { StrategyCenter::Move(march, march->IsFighting(), "", !march->MarchMechaList().empty()); }

// A drop ends with the planes hidden, so they are shown again before the march sets off.
void MoveOn(MapCommonMarch* march) {
  StrategyCenter::MarchMeachPlaneShow(march);
  Move(march);
}
}  // namespace

bool Logic::CheckPlayEffectState = false;

MapCommonMarch* Logic::OBJ() const { return _content->OBJ; }
CommonContentResProxy* Logic::ResProxyBase() const { return _content->ResProxy; }
void Logic::After(float seconds, Step step) { steps_.After(seconds, {this, step}); }
void Logic::NextFrame(Step step) { steps_.NextFrame({this, step}); }
// Looked up anew each time, as the monster may be gone by the next step; callers test for null.
MapMonster* Logic::TargetMonster() const { return MapObjMgrMod::Inst().GetMapObj<MapMonster>(OBJ()->TargetId()); }

void Logic::OnRefresh(uint64_t mask) {
  MapCommonMarch* march = OBJ();
  if ((mask & DataRefreshedBitFlag::ArmySoldierChanged) && march->IsInDeath())
    StrategyCenter::Death(march, false, false, ::ECS::Zarn::EDeadAction::Random);

  // A full refresh is left out, so colours are set again only when the mask names the relation
  // itself.
  if (mask != DataRefreshedBitFlag::All && mask & DataRefreshedBitFlag::RelationChanged) {
    StrategyCenter::Color(march, march->SoldierColor());
    StrategyCenter::CampColor(march);
  }

  if ((mask & DataRefreshedBitFlag::RoutePathChanged) && march->IsMoving()) {
    const bool goesHome = march->HMarchState() == HS_BACKING;
    // The move is not lost: PlayMarchSkillEnd makes up for it after the march's own fight, and
    // ClearRallyInfo does so for a rally's member.
    if (goesHome && (march->InFakeBattle || march->WaitsForRallyFight())) return;  // once the fight is over
    if (!goesHome && !march->InFakeBattle) return Move(march);
    // Two cases get this far: a march going home with no fight to wait for, and one sent elsewhere
    // during its fight. Only the second has a fight to leave.
    if (march->InFakeBattle) LeaveFight();  // it was sent elsewhere in the middle of that, and casts no more
    if (march->HaveCannon()) TryHideCannon();
    return MoveOn(march);
  }

  // A march that joined a rally stages nothing of its own.
  if (!(mask & MarchSteps::DoingChanged) || march->HMarchType() == HM_JOIN_RALLY || march->HMarchState() != HS_BATTLE_WORKING)
    return;
  if (march->UnfoldBattle()) {
    // Only the change from waiting to fighting plays the entry.
    if (march->HLastMarchState() == HS_WAITING) Unfold();
  } else if (!march->InFakeBattle || mask & DataRefreshedBitFlag::TargetChanged) {
    // A refresh during a staged fight must not begin it again; only a new target may.
    StartFight();
  }
}

void Logic::StartFight() {
  MapCommonMarch* march = OBJ();
  if (march->InFakeBattle) LeaveFight();  // with its last target
  march->InFakeBattle = true;
  // LeaveFight must release the target registered here, even if TargetId has moved on. If the
  // fight began with 7 and the target is now 9, LeaveFight above removes 7 before 9 is stored.
  foe_ = march->TargetId();
  if (MapMonster* monster = TargetMonster()) {
    // Without this flag TargetMonsterPlayMarchSkill returns early and the monster does not strike
    // back.
    monster->InFakeWatchMecha = true;
    StrategyCenter::Alert(monster, march->id);
  }
  Facade::HBigSceneBattle::AddFakeBattleInfo(march->id, foe_);

  if (march->unitInfos().empty()) {
    StrategyCenter::Skill(march, 0, FightConst::MarchPlaySkill, march->TargetId(), march->RelationColor(), true, 0, 0, true, {}, 0,
                          nullptr, false, false);
    After(SkillTime, &Logic::PlayMarchSkillEnd);
  } else if (march->MarchMechaList().empty()) {
    PlayMarchSkill();
    TargetMonsterPlayMarchSkill();
  } else {
    DropMechas();
  }
}

void Logic::DropMechas() {
  const size_t count = OBJ()->MarchMechaList().size();
  // With more than two there is no drop and no cast; the fight just ends after SkillTime.
  if (count > 2) return After(SkillTime, &Logic::PlayMarchSkillEnd);
  // Read once and captured below, so both mechas drop in the same way even if the setting changes
  // in between.
  const bool high = BattleSettings::MarchMechaFlyHeightState;
  StrategyCenter::MarchMeachDrop(OBJ(), EFormationPosition::Mecha_First, high);
  // The drop takes 2 seconds, the cast follows on the next frame and the end comes 3 seconds after
  // it, so about 5 in all.
  if (count == 1) return After(DropTime, &Logic::PlayMarchMeachDropEnd);
  steps_.After(FightConst::SecondTitanDownDelay,
               [this, high] { StrategyCenter::MarchMeachDrop(OBJ(), EFormationPosition::Mecha_Second, high); });
  // The first mecha casts without ending the fight. Only the second one's cast queues the end,
  // about 5 seconds after its own drop began.
  After(DropTime, &Logic::PlayMarchMeach_FirstDropEnd);
  After(FightConst::SecondTitanDownDelay + DropTime, &Logic::PlayMarchMeach_SecondDropEnd);
}

void Logic::Unfold() {
  MapCommonMarch* march = OBJ();
  // Comes before the test below, so the staged army is cleared even when no effect is played.
  Facade::HBigSceneBattle::ClearFakeBattleArmy(march->TargetId());
  if (CheckPlayEffectState && !march->IsMy()) return;
  float yaw = 0;
  // The effect faces along the last leg of the route, on which the march arrived. With fewer than
  // two points the yaw stays 0.
  if (const auto& route = march->RoutePath()->ServerRouteList(); route.size() >= 2) {
    host::Vec3 way = WorldPosition(route.back()) - WorldPosition(route[route.size() - 2]);
    // Adding 360 and taking the remainder brings the angle into 0 to 359: a way along -z gives -90
    // and so 270, one along +x gives 0, then 360, then 0 again.
    yaw = float(360 - HBattleMod::GetDir(int32_t(std::fmod(glm::degrees(std::atan2(way.z, way.x)) + 360, 360.0f))));
  }
  ::Zarn::Effect::EffectMgr::Inst().PlayEffectEx("Eff_dashijie_bingzhong_chuchang.prefab", nullptr, {}, 0, march->Position(),
                                                 AboutUp(yaw), 1, 3);
}

void Logic::Cast(EMarchSkillCastType who) { StrategyCenter::MarchSkill(OBJ(), true, OBJ()->TargetId(), who); }

bool Logic::IsUnseen() const {
  // With no monster as target, the camera alone decides.
  const MapMonster* monster = TargetMonster();
  return MapModMain::Inst().IsSeenFromAfar() || (monster && monster->ecsState != eObjECSState::Show);
}

// Ends the casting: beyond a plain Cast it queues the end of the fight, so it must run once per
// fight. It also notes whether anybody could see it.
void Logic::CastLast(EMarchSkillCastType who) {
  Cast(who);
  castUnseen_ = IsUnseen();
  if (OBJ()->HaveCannon()) After(FightConst::PlayMarchSkillShowCannon, &Logic::TryShowCannon);
  After(SkillTime, &Logic::PlayMarchSkillEnd);
}

void Logic::PlayMarchSkill() { CastLast(EMarchSkillCastType::IgnoreCannon); }

void Logic::ComeIntoSight() {
  // Sight is tested first, so the flag is not used up while the fight is still hidden. The
  // exchange then allows a single repeat.
  if (IsUnseen() || !std::exchange(castUnseen_, false)) return;
  Cast(EMarchSkillCastType::IgnoreCannon);
  TargetMonsterPlayMarchSkill();
}

void Logic::PlayMarchSkill_First() { Cast(EMarchSkillCastType::Mecha_First); }
void Logic::PlayMarchSkill_Second() { CastLast(EMarchSkillCastType::Mecha_Second); }

void Logic::TargetMonsterPlayMarchSkill() {
  MapMonster* monster = TargetMonster();
  if (!monster || !monster->InFakeWatchMecha) return;
  // The monster has to aim at this march before it casts. It may have no content, and then only
  // its target is set.
  monster->SetTargetId(OBJ()->id);
  if (auto* content = monster->Content()) content->ResProxy->fightLogic.PlayMarchSkill(true);
}

void Logic::TryShowCannon() {
  StrategyCenter::MarchCannonShow(OBJ());
  PlayMarchSkillCastType();
}

void Logic::PlayMarchSkillCastType() {
  Cast(EMarchSkillCastType::OnleyCannon);
  After(FightConst::PlayMarchSkillHideCannon, &Logic::TryHideCannon);
}

void Logic::TryHideCannon() { StrategyCenter::MarchCannonHide(OBJ()); }

void Logic::PlayMarchMeachDropEnd() {
  StrategyCenter::MarchMeachPlaneHide(OBJ(), EFormationPosition::None);
  MechSecondMoveEndPlayMarchSkill();
}

void Logic::PlayMarchMeach_FirstDropEnd() {
  StrategyCenter::MarchMeachPlaneHide(OBJ(), EFormationPosition::Mecha_First);
  MechMoveEndPlayMarchSkill_First();
}

void Logic::PlayMarchMeach_SecondDropEnd() {
  StrategyCenter::MarchMeachPlaneHide(OBJ(), EFormationPosition::Mecha_Second);
  MechMoveEndPlayMarchSkill_Second();
}

void Logic::PlaySecondMechaMove() {
  if (const auto& mechas = OBJ()->MechoUnitInfo(); mechas.size() > 1)
    StrategyCenter::MarchSecondMeachMoveBattlePos(OBJ(), 0.5f, mechas[0]->unitMarchLayoutWidth, mechas[1]->unitMarchLayoutWidth);
  After(0.6f, &Logic::MechSecondMoveEndPlayMarchSkill);
}

void Logic::MechSecondMoveEndPlayMarchSkill() {
  NextFrame(&Logic::PlayMarchSkill);
  NextFrame(&Logic::TargetMonsterPlayMarchSkill);
}
void Logic::MechMoveEndPlayMarchSkill_First() {
  NextFrame(&Logic::PlayMarchSkill_First);
  NextFrame(&Logic::TargetMonsterPlayMarchSkill);
}
// No answer of the monster is queued here, as it goes with the first mecha's cast.
void Logic::MechMoveEndPlayMarchSkill_Second() { NextFrame(&Logic::PlayMarchSkill_Second); }

void Logic::LeaveFight() {
  MapCommonMarch* march = OBJ();
  const int64_t target = std::exchange(foe_, 0);
  // Both are taken and cleared up front, so a further call, such as OnRelease after a finished
  // fight, does not remove the fight twice.
  const bool faked = std::exchange(march->InFakeBattle, false);
  if (faked || target) Facade::HBigSceneBattle::RemoveFakeBattleInfo(march->id, target);
  castUnseen_ = false;
  steps_.Cancel();  // a battle ground that unfolds ends it early, and nobody casts on his way home
  // The foe is left alone while somebody else is attacking it. Otherwise, if it died during the
  // fight, its removal is made up for now.
  if (auto* foe = MapObjMgrMod::Inst().GetMapObj<MapMonster>(target); foe && !HBattleMod::Inst().AttackerOf(target)) {
    foe->FoughtUntil = host::Clock::RealTime();
    // On the next frame, since the scene's queues may be being walked.
    if (foe->InFakeBattleDead) foe->Steps.NextFrame([foe] { foe->SetFakeBattleDeadInfo(-1, Reason::eSMORT_None); });
  }
  if (march->HMarchType() != HM_RALLY) return;
  // If the rally is dead, all its members are set moving, else only those already ordered home.
  for (int64_t id : march->RallyMemberObjIds())
    if (auto* member = MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(id);
        member && (march->InFakeBattleDead || member->HMarchState() == HS_BACKING))
      ClearRallyInfo(id);
}

bool Logic::IsDisbanded() const { return OBJ()->HMarchType() == HM_RALLY && OBJ()->InFakeBattleDead; }

void Logic::PlayMarchSkillEnd() {
  MapCommonMarch* march = OBJ();
  LeaveFight();
  // LeaveFight has just cancelled the steps, perhaps with a TryHideCannon among them, so the
  // cannon is put away here.
  if (march->HaveCannon()) TryHideCannon();
  // A rally gets no move here: a dead one is removed, and one that lives on stays as it is.
  if (march->HMarchType() != HM_RALLY) MoveOn(march);
  else if (IsDisbanded()) march->SetFakeBattleDeadInfo(-1, Reason::eSMORT_RallyBatEnd);
}

void Logic::ClearRallyInfo(int64_t memberId) {
  if (auto* member = MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(memberId)) {
    // The member was hidden while he waited for the fight, so he is made visible before he moves.
    member->ApplyLogicVisible();
    MoveOn(member);
  }
}

void Logic::OnRelease() {
  if (MapCommonMarch* march = OBJ()) {
    LeaveFight();  // no step is left to end it, and it would hold the march back when it shows again
    // The release may be a step of its removal, and the scene's queues are being walked: it goes when they are done.
    if (IsDisbanded()) march->Steps.NextFrame({march, &MapCommonMarch::RemoveMapObject});
  }
  // Comes last, since the calls above still use the march and the fight's state.
  ContentFightLogic::OnRelease();
}

}  // namespace SlgGame
