// One round of a battle, from its frame to its armies. It begins at SynArmyInfo, and its steps follow in their order.
#include <bitset>

#include "army/StrategyCenter.h"
#include "army/managers/ArmyManager.h"
#include "battle/FightConst.h"
#include "battle/frames/HBattleMod.h"
#include "battle/frames/HBattleUtil.h"
#include "battle/frames/RoundNumbers.h"
#include "config/tables/TableBattle_Skill.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Battle.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/InvokeEach.h"
#include "host/base/Numbers.h"
#include "host/base/Raised.h"
#include "host/objects/Transform.h"
#include "messages/game/basics.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/BigSceneUtils.h"

using host::Truncate;
using host::Vec3;
using VlkGame::D;

namespace SlgGame {

bool HBattleMod::DisShowDamagesNum = false;

struct HBattleMod::Round {
  ArmyGroup& group;
  int32_t number;
  bool inPlayback;
  ServerPos origin;  // of the field
  float scale, rotation;
  int32_t cannonFlags = 0;
  bool towersChanged = false, towersRebuilt = false;
  bool isFirst = false;                              // that is seen of its battle
  bool hasRefused = false;                           // a unit
  bool afterUnseen = false;                          // armies may have moved meanwhile
  std::bitset<ArmyGroup::kArmiesPerBattle> falling;  // units, by their numbers
  std::vector<int64_t> fallen;
};

namespace {
using Battle = Facade::HBattle;
using Reports = Facade::BattleReportAOT;
constexpr int32_t kLastApproachRound = 6;
constexpr int32_t kSpecialSkill = 1;  // a SkillType
constexpr int32_t kAllUnits = -1;
constexpr size_t kSideWithTowers = 1;  // its place in the frame
constexpr float kGiantStays = 0.5f;    // seconds after the last round

struct Cast {
  const TableMain::TableBattle_Skill* row = nullptr;
  std::span<const int32_t> targets;
};

bool Attacks(const Message::HBattleArmy& side) { return side.Atk() == 0; }

// The registry drops all made-up objects when the connection is made anew.
bool HasLostItsArmies(const ArmyGroup& group) {
  return std::ranges::any_of(group.GetAllArmys(),
                             [&](const auto& entry) { return entry.second->id != group.GenerateArmyID(entry.first, false); });
}

// `centre` and the corner are in the server's hundredths, the field's size in world units.
ServerPos FieldCorner(const Message::Vector2Msg& centre, float scale) {
  auto back = [&](int32_t middle, float size) { return host::WrapSub(middle, Truncate(size * 50 * scale)); };
  return {back(centre.X(), FightConst::BattleFieldWidth), back(centre.Y(), FightConst::BattleFieldLength)};
}

// A place in the world as the frames would give it: from the corner of the unturned, unscaled field.
ServerPos OnField(const MapObjRoutePathComponent& field, const Vec3& place) {
  const Vec3 unturned = HBattleUtil::ToBattlePos(place, field.BattleWorldPosition, -field.BattleRotateAngle);
  return {Truncate((unturned.x * 100 - float(field.BattlePosition.x)) / field.BattleScale),
          Truncate((unturned.z * 100 - float(field.BattlePosition.y)) / field.BattleScale)};
}

// The path from `here` on, without the points that lie behind. It comes in a message, since an army takes only a message's list.
Message::Held<Message::HBattleUnit> RestOf(Message::List<Message::Vector2Msg*> path, ServerPos here) {
  auto distance = [&](auto* point) { return std::hypot(double(point->X()) - here.x, double(point->Y()) - here.y); };
  const auto nearest = size_t(std::ranges::min_element(path, {}, distance) - path.begin());
  const size_t passed = path.size() < 3 ? 0 : std::min(nearest + 1, path.size() - 2);

  std::vector<Message::Held<Message::Vector2Msg>> points;
  for (size_t i = passed; i < path.size(); ++i) {
    const ServerPos at = i == passed ? here : ServerPos(*path[i]);
    points.push_back(Message::Vector2Msg::New());
    points.back()->X(at.x);
    points.back()->Y(at.y);
  }
  auto rest = Message::HBattleUnit::New();
  rest->MovePathsList(points);
  return rest;
}

// While the armies approach, one that still walks goes on from where it is and doesn't jump to the path's start.
void StartMove(MapBattleArmy& army, Message::List<Message::Vector2Msg*> path, int32_t round) {
  Vec3 stands;
  const bool walksOn =
      army.ReachTimeMs() >= 1 && round <= kLastApproachRound && ECS::Zarn::ArmyManager::Inst().GetArmyPos(army.id, stands);
  if (walksOn) army.SetRoutePath(RestOf(path, OnField(*army.RoutePath(), stands))->MovePathsList());
  else army.SetRoutePath(path);
  StrategyCenter::Move(&army, /*isMoveFight=*/false, /*runAnim=*/"", /*haveMecha=*/false);
}

// It stands where the server has it, and no longer walks the way that it was on, nor when it shows again.
void Halt(MapBattleArmy& army) {
  army.RoutePath()->ClearRoutePosList();
  StrategyCenter::Normal(&army, /*idle=*/"", /*forceStay=*/true, /*cleanCityInfo=*/false);
  StrategyCenter::SetPos(&army, army.SyncPosition(), army.Rotation());
}

bool IsSound(const Message::HBattleFrame& frame) {
  constexpr int64_t kMostBattles = std::numeric_limits<int64_t>::max() / ArmyGroup::kArmiesPerBattle / 2;
  if (!frame.BatPos()) D::Error("[HBattleMod] round {0} of battle {1} has no batPos", frame.RounId(), frame.Battleid());
  else if (frame.Battleid() < 0 || frame.Battleid() >= kMostBattles) D::Error("ID格式错误!");
  else return true;
  return false;
}
}  // namespace

void HBattleMod::SynArmyInfo(const Frame& frame, bool isNet) {
  if (GameState::HomeState() == EHomeState::InHome || !IsSound(frame)) return;
  const int64_t battleId = frame.Battleid();
  const ArmyGroup* known = GetGroup(battleId);
  if (known && known->InRound) return;  // who hears of a round can't begin the next
  Round round = BeginRound(frame, !isNet && MapMainFix::Ask(Reports::IsInPlayReport));
  ArmyGroup& group = round.group;
  {
    // Whoever hears of it may end the battle, which goes only after this.
    const host::Raised showing(group.InRound);
    if (round.isFirst && !round.inPlayback) AddAnchor(group);
    ApplySides(round, frame);
    // A page that fails mustn't keep the fallen on the map, as the group has forgotten them.
    if (group.AtkHMechaDuel || group.DefHMechaDuel) host::InvokeEach(Battle::RefreshMechaDuel, &group);
    // Only now, so that they have shown their last numbers.
    for (int64_t unit : round.fallen) RemoveObjById(group.GenerateArmyID(unit, false));
  }
  if (group.EndsWithRound) return RemoveBattleArmy(battleId);

  if (frame.Stop() && InWatch() && (group.AtkBatGiant() || group.DefBatGiant()))
    VlkGame::TimerMod::SetTimeout({this, &HBattleMod::StopGiantBattleArmy}, kGiantStays);
  if (round.isFirst || refreshJoinBattleInfo || group.RefreshBattleOwnerInfo) FindNamesAndOwner(group, frame, round.isFirst);
  group.RefreshHpInfo();
  RefreshViews(round);
}

// Whoever comes or falls in a round strikes and is struck in it like all others, whichever side is named first: he is there before
// anybody acts, and falls after all.
void HBattleMod::ApplySides(Round& round, const Frame& frame) {
  const auto sides = frame.ArmysList();
  std::vector<const Message::HBattleUnit*> living, falling;
  size_t units = 0;
  for (const auto* side : sides) units += side->UnitsList().size();
  living.reserve(units);
  for (Message::HBattleArmy* side : sides) {
    round.group.TakeSide(*side, Attacks(*side));
    for (const auto* unit : side->UnitsList())
      if (TakesPart(round, *unit, Attacks(*side))) (unit->Alive() > 0 ? living : falling).push_back(unit);
  }
  for (const auto* unit : living) ApplyUnit(round, *unit);
  if (sides.size() > kSideWithTowers) ApplyTowerSkills(round, sides[kSideWithTowers]->TowerSkillsList());
  for (const auto* unit : falling) ApplyUnit(round, *unit);
  for (int64_t unit : round.fallen) round.group.RemoveArmy(unit);
}

HBattleMod::Round HBattleMod::BeginRound(const Frame& frame, bool inPlayback) {
  ArmyGroup* known = GetGroup(frame.Battleid());
  const bool isOver = known && inPlayback && known->Parameter;  // as it was on the map
  if (known && (isOver || HasLostItsArmies(*known))) {
    RemoveBattleArmy(frame.Battleid());
    known = nullptr;
  }
  ArmyGroup& group = known ? *known : AddGroup(frame, inPlayback);
  KeepAlive(group);

  const float scale = inPlayback ? 1 : FightConst::BattleFieldMappingScale;
  Round round{group, frame.RounId(), inPlayback, FieldCorner(*frame.BatPos(), scale), scale, float(GetDir(RotationOf(frame)))};
  round.isFirst = !known;
  round.afterUnseen = known && round.number > group.Round + 1;
  group.Round = round.number;
  return round;
}

ArmyGroup& HBattleMod::AddGroup(const Frame& frame, bool inPlayback) {
  auto pooled = armyGroupPool.Alloc();
  ArmyGroup& group = *(ArmyGroupDic[frame.Battleid()] = pooled ? std::move(pooled) : std::make_unique<ArmyGroup>());
  group.BattleId = frame.Battleid();
  group.ScenePos = Velkin::BigSceneFx::BigSceneUtils::MsgMapPosToClientPosV3(frame.BatPos()->X(), frame.BatPos()->Y(), true);
  if (InWatch() && eBattleReportType == EBattleReportType::MechaPvp) group.MechaCalculateHpType = EMechaCalculateHpType::MechaPVP;

  const auto sides = frame.ArmysList();
  auto hasMe = [](auto* side) { return HasPlayer(side->PlayersList(), PlayerBaseDataMain::Inst().PlayerId); };
  auto isSequence = [&](size_t i) { return i < sides.size() && sides[i]->ArmyType() == Message::A_BOUNTY_SEQUENCE; };
  group.IsMyCare = inPlayback || std::ranges::any_of(sides, hasMe);
  if (isSequence(0) || isSequence(1)) {
    group.BattleType = EBattleType::Sequence;
    group.IsSelfSequenceAttack = !sides[0]->MapObjsList().empty() && hasMe(sides[0]);
  }
  return group;
}

void HBattleMod::AddAnchor(ArmyGroup& group) {
  group.Parameter = mapUIParameterPool.Alloc();
  if (!group.Parameter) group.Parameter = std::make_unique<MapUIParameter>();
  MapUIParameter& anchor = *group.Parameter;
  if (!anchor.MainGo) anchor.MainGo = host::GameObject::Create("Battle");
  anchor.BattleObject.Parameter = &group;
  anchor.MainGo->transform()->Position(group.ScenePos + Vec3(0.5f, 0, 0.5f) * FightConst::MapBattleInfoZOffset);
  const auto type = group.BattleType == EBattleType::Sequence ? EHeadUIType::MapBattleInfoSequence : EHeadUIType::MapBattleInfo;
  anchor.UIProxyHotfix = MapMainFix::Ask(MapMainFix::ShowOrRefreshHeadUI, int32_t(type), anchor.MainGo.get(), &anchor.BattleObject,
                                         anchor.UIProxyHotfix);
}

int32_t HBattleMod::RotationOf(const Frame& frame) const {
  using enum EBattleReportType;
  if (IsStaged(eBattleReportType)) return FightConst::ReportRotateAngle;
  if (eBattleReportType == None || eBattleReportType == BigMapWatch) return int32_t((int64_t(frame.Direction()) + 360) % 360);
  return eBattleReportType == MechaPvp ? FightConst::MechaPVPRotateAngle : 0;
}

int32_t HBattleMod::GetDir(int32_t dir) {
  if (dir < 0 || dir > 315) return 0;
  if (dir <= 135) return std::min(dir, 90);
  return dir <= 180 ? 0 : std::min(dir - 180, 90);
}

// One that comes gets its army. Within a battle numbers are short, or their ids would be those of the next one's armies.
bool HBattleMod::TakesPart(Round& round, const Message::HBattleUnit& unit, bool isAtk) {
  ArmyGroup& group = round.group;
  const auto number = uint64_t(unit.ObjId());
  const bool lives = unit.Alive() > 0;
  if (number >= round.falling.size() || (lives && round.falling[number])) {
    if (!std::exchange(round.hasRefused, true))  // thousands would fill the log
      D::Error("[HBattleMod] battle {0}: unit {1} has no id of its own", group.BattleId, unit.ObjId());
    return false;
  }
  const bool isKnown = group.GetArmy(unit.ObjId());
  if (!isKnown && !lives) return false;
  round.falling[number] = !lives;
  for (const auto* skill : unit.CannonShowSkillList())
    for (int64_t& target : skill->TargetIdsList()) target = group.GenerateArmyID(target, true);
  if (!isKnown) Deploy(round, unit, isAtk);
  return true;
}

void HBattleMod::Deploy(Round& round, const Message::HBattleUnit& unit, bool isAtk) {
  ArmyGroup& group = round.group;
  MapBattleArmy* army = UpdateOrCreateObj(group.GenerateArmyID(unit.ObjId(), false), unit);
  if (!army) return;
  const bool attackersAreBlue = round.inPlayback && (!Reports::GetIsBattleAlncDuel || Reports::GetIsBattleAlncDuel());
  army->IsAtk(isAtk);
  army->ArmyColor(isAtk == attackersAreBlue ? EColorIndex::Blue : EColorIndex::Red);
  army->SetBattlePosition(round.origin, round.scale, round.rotation);
  army->IsMyJoinArmy = group.IsMyCare;
  army->CreateNode();
  army->RefreshData(true, 0);
  group.AddArmy(unit.ObjId(), army, isAtk);
}

void HBattleMod::ApplyUnit(Round& round, const Message::HBattleUnit& unit) {
  ArmyGroup& group = round.group;
  MapBattleArmy* army = group.GetArmy(unit.ObjId());
  if (!army || (army->AliveCount() == 0 && unit.Alive() == 0)) return;
  LoadUnit(round, *army, unit);
  if (army->AliveCount() == 0) {
    army->SetDead();
    round.fallen.push_back(unit.ObjId());
  }
  if (IsWatched(group.BattleId)) {
    army->GenDetailedUnitInfo(&unit, BattleOwnerPlayerId);
    group.FollowDetails(*army);
  }
  RoundNumbers::ShowReinforcements(*army);

  army->HaveMove = !unit.MovePathsList().empty();
  if (army->HaveMove) StartMove(*army, unit.MovePathsList(), round.number);
  else if (round.afterUnseen && unit.Pos() && !army->IsCannon()) Halt(*army);
  if (!DisShowDamagesNum) RoundNumbers::ShowDamages(group, *army, unit.DamagesList(), round.number);
  if (!army->HaveMove && !unit.SkillsList().empty()) PlaySkills(group, *army, unit);
  if (!army->HaveMove && !unit.BuffsList().empty()) DoBuffExtraEffect(unit.BuffsList(), army);
  if (!DisShowDamagesNum) PlayCannonCasts(group, *army, unit);
}

void HBattleMod::LoadUnit(Round& round, MapBattleArmy& army, const Message::HBattleUnit& unit) {
  const bool hadSkills = !army.CannonSkillList().empty();
  army.LoadData(unit);
  army.RefreshData(true, 0);
  const bool hasFirstSkills = !hadSkills && !army.CannonSkillList().empty();  // which the army doesn't call a change
  if (!army.IsCannon() || !(army.IsCannonSkillChg() || hasFirstSkills)) return;
  army.IsCannonSkillChg(false);
  round.group.RefreshCannonSkillInfo(&army, army.IsAtk());  // the side that lists its old skills, wherever the frame puts it
  using enum ERefreshReportPageInfoFlags;
  round.cannonFlags |= 1 << int(army.IsAtk() ? AtkCannonSkillChg : DefCannonSkillChg);
}

// The army hears of them as of any map object's skill, and its model state posts the commands.
void HBattleMod::PlaySkills(ArmyGroup& group, MapBattleArmy& army, const Message::HBattleUnit& unit) {
  Cast special, normal, passive;  // the first of each
  for (const auto* skill : unit.SkillsList()) {
    auto* row = TableMain::TableBattle_Skill::Get(skill->SkillId());
    if (!row) {
      D::Error("skillId = {0} = null", skill->SkillId());
      continue;
    }
    Cast& kind = row->SkillType != kSpecialSkill ? normal : row->EffectSynchronize == 1 ? passive : special;
    if (!kind.row) kind = {row, {skill->TargetIdsList().begin(), skill->TargetIdsList().size()}};
  }
  auto aim = [&](const Cast& cast) {
    idList.clear();
    for (int32_t target : cast.targets) idList.push_back(group.GenerateArmyID(target, false));
    return DoSkillExtraEffect(cast.row, &army, &group, cast.targets);
  };

  if (const Cast& main = special.row ? special : normal; !main.targets.empty()) {
    aim(main);
    army.EventHandler().Notify_SkillEvent(main.row->id, kAllUnits, idList[0], idList);
  }
  if (!passive.targets.empty()) {
    const bool playedBefore = aim(passive) == EPlaySkillEffectCode::OnceEffect_Skip;
    army.EventHandler().Notify_PassiveSkillEvent(passive.row->id, kAllUnits, idList, playedBefore);
  }
}

void HBattleMod::PlayCannonCasts(ArmyGroup& group, MapBattleArmy& army, const Message::HBattleUnit& unit) {
  for (const auto* skill : unit.CannonShowSkillList()) {
    auto* row =
        ECannonState(skill->ActionType()) == ECannonState::Cast ? TableMain::TableBattle_Skill::Get(skill->SkillId()) : nullptr;
    if (!row) continue;
    intIdList.clear();
    for (int64_t target : skill->TargetIdsList()) intIdList.push_back(int32_t(group.UnitIdOf(target)));
    DoSkillExtraEffect(row, &army, &group, intIdList);
  }
}

void HBattleMod::ApplyTowerSkills(Round& round, Message::List<Message::HTowerSkills*> skills) {
  for (const auto* skill : skills) {
    auto* row = skill->TargetIdsList().empty() ? nullptr : TableMain::TableBattle_Skill::Get(skill->SkillId());
    if (!row) continue;
    if (MapBattleArmy* struck = round.group.GetArmy(skill->TargetIdsList()[0]))
      StrategyCenter::SubSkill(struck, std::string(row->SkillAction), /*careLod=*/true);
    else D::Error("Find Army Error!! {0}", skill->TargetIdsList()[0]);
  }
  if (!InWatch() || !haveTowerSkillInfo) return;
  auto& infos = round.group.SkillInfos;
  if (infos.size() == skills.size()) {
    for (size_t i = 0; i < infos.size(); ++i) round.towersChanged |= !infos[i].CompareAndSyn(*skills[i], round.number);
    return;
  }
  infos.clear();
  for (const auto* skill : skills) infos.emplace_back(*skill, round.number);
  round.towersChanged = round.towersRebuilt = true;
}

void HBattleMod::FindNamesAndOwner(ArmyGroup& group, const Frame& frame, bool isNew) {
  refreshJoinBattleInfo = group.RefreshBattleOwnerInfo = false;
  if (isNew) group.FindNames();
  auto sides = frame.ArmysList();
  auto own = std::ranges::find_if(sides, [&](auto* side) { return HasPlayer(side->PlayersList(), BattleOwnerPlayerId); });
  if (own != sides.end()) group.BattleOwnerAtk = Attacks(**own) ? ArmyGroup::kOwnerAttacks : ArmyGroup::kOwnerDefends;
}

// The watch page, or else the widget over the battle: both are the hot-update half's.
void HBattleMod::RefreshViews(const Round& round) {
  const ArmyGroup& group = round.group;
  if (InWatch()) {
    if (ArmyGroup* watched = GetCurrentWatchBattleArmyInfo()) watched->RefreshDetailedUnitInfo();
    CurrentDoFrameIndex = round.number;
    Battle::RefreshReportPageInfo(round.cannonFlags);
    if (round.towersChanged) Battle::RefreshSkillPageInfo(round.towersRebuilt);
  } else if (group.Parameter && group.Parameter->UIProxyHotfix) {
    MapMainFix::HeadUIRefresh(group.Parameter->UIProxyHotfix, 0);
  }
}

}  // namespace SlgGame
