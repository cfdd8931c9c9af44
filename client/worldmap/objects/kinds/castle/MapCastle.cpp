/*
 * Keeps a castle in step with the server's records and reports what happens to this player's own
 * castle to the facade. A map record passes through the base first, then the bounty, then the
 * castle's own fields, which choose the model; an own castle then takes its slots, and the march
 * counts come last. A refresh later passes changes of level, state and battle on, for the own
 * castle only. Clear and the destructor empty the slots again.
 */
#include "worldmap/objects/kinds/castle/MapCastle.h"

#include <bit>

#include "engine/core/D.h"
#include "facade/Castle.h"
#include "facade/Player.h"
#include "host/base/Numbers.h"
#include "messages/game/map_sync.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using host::Vec3;

namespace {
// Writes the bits without leading zeros, so 5 gives "101". The minimum of one digit makes 0 give
// "0" and not an empty text.
std::string Binary(uint32_t bits) {
  std::string text;
  for (int bit = std::max(int(std::bit_width(bits)), 1); bit-- > 0;) text += bits >> bit & 1 ? '1' : '0';
  return text;
}
}  // namespace

MapCastle* MapCastle::MyCastle = nullptr;

MapCastle::MapCastle()
    : MapBuildBattle(Kind),
      _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _stateData(AddComponent<MapCastleStateComponent>()),
      _bountyBasices(AddComponent<MapBountyBasicesComponent>()),
      _gunData(AddComponent<MapCastleGunComponent>()),
      _ibData(AddComponent<MapCastleIbComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))) {}

MapCastleContent* MapCastle::Content() const { return dynamic_cast<MapCastleContent*>(baseContent); }
bool MapCastle::RefreshRelation() { return _relationData->RefreshRelation(); }
// Only the first team in the list counts; 0 means that there is none.
int64_t MapCastle::TargetToMeObjectId() const { return attackMapObjList.empty() ? 0 : attackMapObjList[0]->id; }
void MapCastle::SetPos(int32_t x, int32_t y) { _positionData->SetPos(x, y); }

// The answer is whether a move is pending, which an earlier call may have caused.
bool MapCastle::RefreshPosition(const Message::Vector2Msg& pos) {
  _positionData->SetPos(pos);
  return _positionData->IsPosDirty();
}

void MapCastle::SetCastleSkinID(std::string_view skinId) {
  if (!skinId.empty()) _playerInfoData->CastleSkinId(skinId);
}

void MapCastle::SetNameBoardId(std::string_view boardId) {
  if (!boardId.empty()) _playerInfoData->NameBoardId(boardId);
}

bool MapCastle::BountyIsMy() const {
  const PlayerBaseDataMain& player = PlayerBaseDataMain::Inst();
  // Without the test for at least 1, a player and an owner who both have alliance id 0 would count
  // as allies.
  return BountyOwnerPlayerId() == player.PlayerId || (player.AllianceId >= 1 && BountyOwnerAlncId() == player.AllianceId);
}

MapSingle* MapCastle::MineMarchInBuild() const {
  return !IsMy() && IsMyAlliance() ? PlayerMarchData::Inst().GetArmyByTargetId(id) : nullptr;
}

bool MapCastle::LoadData(const Message::MapObject& msg) {
  // Read before the base load overwrites it. Zero stands for no known old position, and BecomeOwn
  // then reports no change of place.
  const Vec3 oldPosition = IsMy() ? Position() : Vec3(0);
  MapBuildBattle::LoadData(msg);
  if (const Message::MapObjectHead* head = msg.ObjHeader()) {
    if (head->BountyHead()) LoadBounty(*head->BountyHead(), msg.Castle());
    if (head->HasMapConfId()) _playerInfoData->MapConfId(head->MapConfId());
  }
  if (msg.Castle()) LoadCastle(*msg.Castle());

  // One who has crossed to another server may look at his home, where his old castle still stands.
  const PlayerBaseDataMain& player = PlayerBaseDataMain::Inst();
  if (IsMy() && (!player.InWatchServer() || player.WatchServerID() != player.DestServerId)) {
    BecomeOwn(oldPosition, msg.Castle());
    if (MyCastle != this) return false;  // who heard of it has removed it
  }
  // This only logs; the castle is kept and the load goes on.
  if (PlayerId() < 1 || _playerInfoData->PlayerName().empty())
    VlkGame::D::Error("[MapCastle::PlayerInfoData] playerId or PlayerName Error! CastleId : {0}, PlayerId : {1}", id, PlayerId());
  return LoadDataBattleMarch(msg);
}

void MapCastle::LoadBounty(const Message::BountyHeadMapObject& head, const Message::MapObjectCastle* castle) {
  _bountyBasices->LoadOwner(head);
  // The old flag is kept to see whether it turned, so the plate is redrawn on a change and not
  // with each record.
  const bool was = std::exchange(IsBountyObj, head.IsBountyObj());
  BountyType = head.BountyType();
  if (was != IsBountyObj) Refresh3DUI(DataRefreshedBitFlag::PlayerNameChanged);  // its plate has it in another colour
  const Message::BountyRobotCastle* robot = IsBountyObj && castle ? castle->BtRobot() : nullptr;
  // Without robot data the amounts and times from an earlier record stay as they were.
  if (!robot) return;
  BountyOwnerAlncId(robot->AllianceId());
  BountyCurRes(robot->CurRes());
  BountyTotalRes(robot->MaxRes());
  BountyCreateTime(robot->CreateTime());
  BountyExpireTime = robot->ExpireTime();
}

// Records may be partial: a field that is absent keeps its earlier value. Race, level and skin
// have to be in place before ChooseModel at the end.
void MapCastle::LoadCastle(const Message::MapObjectCastle& castle) {
  MapObjPlayerInfoComponent& player = *_playerInfoData;
  if (castle.HasPlayerid()) player.PlayerId(castle.Playerid());
  if (castle.HasPlayerServerId()) player.PlayerServerId(castle.PlayerServerId());
  if (castle.HasPlayerName()) player.PlayerName(castle.PlayerName());
  if (castle.HasAllianceId()) player.AllianceInfo->AllianceId(castle.AllianceId());
  if (castle.HasAllianceNick()) player.AllianceInfo->AllianceNick(castle.AllianceNick());
  if (castle.HasLv()) player.Level(castle.Lv());
  if (castle.HasKingdomTitle()) player.KingdomTitleId(castle.KingdomTitle());
  if (castle.HasRace()) player.Race(castle.Race());
  if (castle.HasAllianceBanner()) player.AllianceInfo->AllianceBanner(castle.AllianceBanner());
  if (castle.HasPlayerIcon()) player.PlayerIconId(castle.PlayerIcon());
  if (castle.HasPlayerIconFram()) player.PlayerIconFrameId(castle.PlayerIconFram());
  if (castle.DressUpInfosList()) player.DressUpInfos(castle.DressUpInfosList());
  if (castle.HasGiantsLv()) GunLevel(castle.GiantsLv());
  if (castle.HasIbbfRank()) IronBloodRank(castle.IbbfRank());
  if (castle.HasBitState()) {
    // Taken before SetState, since the flag marks the step from unprotected to protected. With |=
    // it stays up through later records, even if the shield goes down again.
    const bool wasProtected = IsProtect();
    _stateData->SetState(castle.BitState());
    _stateData->SetStateTime(castle.BitStateEndTimeList());
    IsProtectOpenFlag |= !wasProtected && IsProtect();
    Facade::Castle::OnMyCastleFireStateChange(IsFire());
  }
  ChooseModel();
  // While the player's slot is still empty, as before the first own castle has entered it, there
  // is nobody to tell of a change.
  if (CastleSkinId().empty() && IsMy() && PlayerBaseDataMain::Inst().MyCastle) Facade::Castle::MyCastleModelChangeToDefault();
}

void MapCastle::ChooseModel() {
  // The row is race times 1000 plus level, with level at least 1: race 2 at level 15 gives 2015,
  // and at level 0 gives 2001. A skin goes before both.
  if (CastleSkinId().empty()) _modelInfoData->SetModel(host::WrapAdd(host::WrapMul(Race(), 1000), std::max(Level(), 1)));
  else _modelInfoData->SetSkinModel(CastleSkinId());
}

void MapCastle::BecomeOwn(const Vec3& oldPosition, const Message::MapObjectCastle* castle) {
  PlayerBaseDataMain& player = PlayerBaseDataMain::Inst();
  // Set before the calls below, because it is also the sign by which this method and LoadData see
  // that a handler has cleared the castle.
  MyCastle = this;
  // If the slot already holds this castle the two positions are equal, so this call is for another
  // object that held it before. The next line covers a move of this same object.
  if (player.MyCastle && player.MyCastle->Position() != Position()) Facade::Castle::OnMyCastleMoved();
  if (oldPosition != Vec3(0) && oldPosition != Position()) Facade::Castle::OnMyCastlePosChange();
  // Stops before a castle that has been cleared could be written into the player's data.
  if (MyCastle != this) return;
  (AscriptionServerID == player.DestServerId ? player.OriginalCastlePos : player.CrossCastlePos) = Position();
  player.MyCastle = this;
  if (castle && castle->HasAllianceBanner()) Facade::Player::CastleFlaUpdate(std::string(castle->AllianceBanner()));
  Facade::Player::MyCastleUpdate();
}

// An entry fills in only the owner, place and model. It neither takes the own slots nor loads a
// battle, so it suits castles known just from the list.
bool MapCastle::LoadData(const Message::AlncSimpleCastle& entry, int64_t allianceId) {
  MapObjPlayerInfoComponent& player = *_playerInfoData;
  if (entry.HasPlayerid()) player.PlayerId(entry.Playerid());
  if (entry.HasLv()) player.Level(entry.Lv());
  if (entry.HasRace()) player.Race(entry.Race());
  if (entry.HasAllianceBanner()) player.AllianceInfo->AllianceBanner(entry.AllianceBanner());
  if (entry.Pos()) _positionData->SetPos(*entry.Pos());
  if (entry.HasPlayerName()) player.PlayerName(entry.PlayerName());
  if (entry.HasAllianceNick()) player.AllianceInfo->AllianceNick(entry.AllianceNick());
  // That is where the castle stands, and its own record knows where the player is at home.
  if (player.PlayerServerId() == 0) player.PlayerServerId(entry.ServerId());
  // The alliance comes from the caller, not from the entry.
  SetAllianceId(allianceId >= 1 ? allianceId : PlayerBaseDataMain::Inst().AllianceId);
  ChooseModel();
  return true;
}

void MapCastle::OnRefreshEvent(uint64_t& mask) {
  // The mask is passed by reference and tested after the base has run, so bits that the base
  // changes count below.
  MapBuildBattle::OnRefreshEvent(mask);
  if (!IsMy()) return;
  if (mask & DataRefreshedBitFlag::LevelChanged) {
    const auto& objects = MapObjMgrMod::Inst().AllMapObjs();
    // The cast turns an empty slot into null as well, so it is skipped like any object that isn't
    // a monster.
    for (int slot = 0; slot < objects.IndexedListCount(); ++slot)
      if (auto* monster = dynamic_cast<MapMonster*>(objects[slot])) monster->FollowCastle();
  }
  if (mask & DataRefreshedBitFlag::StateChanged) {
    Facade::Castle::OnMyCastleFired(IsFire());
    Facade::Castle::OnMyCastleProtected(IsProtect());
  }
  if (mask & DataRefreshedBitFlag::BattleStateChanged) Facade::Castle::OnMyCastleUnderAttack(IsInFightingState());
}

void MapCastle::CreateNode() {
  // A copy, because Kind is constant and shared by all castles, while the fog setting depends on
  // the owner.
  NodeOptions options = Kind.node;
  options.hideInWarFog = !IsMy();
  if (!Kind.CreateNode(*this, options) || !baseContent || !IsMy()) return;
  ForceVisible(true);
  // The largest float puts the delayed release of the own castle's content off as far as the type
  // allows.
  baseContent->DelayReleaseTime = std::numeric_limits<float>::max();
}

void MapCastle::LeaveOwnSlots() {
  // Each slot is tested by itself, since another castle object may have taken it by now. Emptying
  // it blindly would drop the newer one.
  if (MyCastle == this) MyCastle = nullptr;
  if (PlayerBaseDataMain::Inst().MyCastle == this) PlayerBaseDataMain::Inst().MyCastle = nullptr;
}

void MapCastle::Clear() {
  // The fields below belong to this class, so they are put back here to their initial values. The
  // next user of a pooled object would otherwise inherit a shield flag or a bounty. The teams are
  // only forgotten, not deleted.
  MapBuildBattle::Clear();
  LeaveOwnSlots();
  IsProtectOpenFlag = IsBountyObj = false;
  BountyAllianceHelpId = -1;
  BountyExpireTime = BountyType = 0;
  attackMapObjList.clear();
}

void MapCastle::ShowBoomEffect(bool show) {
  // The content may be gone when the delayed hiding arrives.
  if (MapCastleContent* content = Content()) content->ResProxy->ShowBeAttackedEffect(show);
}

std::string MapCastle::GetDebugString(bool) const {
  // The state is printed twice, as a number and in binary, so that single bits can be read: 5
  // appears as 5->101. The detail parameter makes no difference here.
  return Format("MapCastle objid={0}, version={1}, serailNum={2} positon={3} IsMyCastle={4} AllianceId={5} ", id, version,
                DataSerialNum(), Utils::MathUtil::Vector3ToString(Position()), IsMy(), AllianceId()) +
         Format("PlayerName={0} FullName={1} Relation={2} IsInBattle={3} BitState={4}->{5}", _playerInfoData->PlayerName(),
                PlayerName(), RelationType(), IsInFightingState(), _stateData->GetState(),
                Binary(uint32_t(_stateData->GetState()))) +
         Format(" TotalHp={0} HP={1} IsProtect={2} IsProtectOpenFlag={3}  IsFire={4} IsSmoke={5}", TotalHp(), HP(), IsProtect(),
                IsProtectOpenFlag, IsFire(), IsSmoke());
}

}  // namespace SlgGame
