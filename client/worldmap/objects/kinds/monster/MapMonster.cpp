/*
 * Takes the server's records into a monster and keeps what is derived from them in step. A record
 * first passes the base, then the template, which sets type, size and skin, then the deploy row,
 * which sets level and soldiers. The order matters, as later steps ask for the type. Skins can
 * swap both rows at any time, after which the soldiers are set up again. When a refresh reports a
 * changed state, the relation to the player is worked out anew. OnRemove and Clear take back what
 * would mislead the next use of the object.
 */
#include "worldmap/objects/kinds/monster/MapMonster.h"

#include "config/tables/TableMonster_Deploy.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using namespace Message;
using enum eMonsterType;
using VlkGame::D;

namespace {
// The hook may be unset, so it is tested before it is called; without it skins are off.
bool SkinsAreOn() { return Facade::MapObjSkin::HaveChangeSkinInfo && Facade::MapObjSkin::HaveChangeSkinInfo(eMapObjType::Monster); }
}  // namespace

MapMonster::MapMonster()
    : _basicesData(AddComponent<MapMonsterBasicesComponent>()),
      _battleMarchData(AddComponent<MapObjBattleMarchInfoComponent>()),
      _bountyBasices(AddComponent<MapBountyBasicesComponent>()) {}

MapMonsterContent* MapMonster::Content() const { return dynamic_cast<MapMonsterContent*>(baseContent); }
std::string MapMonster::Icon() const { return MonsterTemplateCfg() ? std::string(MonsterTemplateCfg()->fightIcon) : ""; }
int32_t MapMonster::MonsterRecommendPower() const { return MonsterDeployCfg() ? MonsterDeployCfg()->RecommendPower : 0; }
// Counts on both sides: for a birth at 100 it holds from 99 to 101, as the server's clock and the
// record may differ a little.
bool MapMonster::IsBirth() const { return std::abs(_basicesData->BirthTime - int64_t(TimeMod::Inst().GetServerTime())) <= 1; }
bool MapMonster::BountyIsMy() const { return BountyOwnerPlayerId() == PlayerBaseDataMain::Inst().PlayerId; }
void MapMonster::OwnerPlayerData(const DOwnerPlayerData* owner) { _basicesData->OwnerPlayerData = owner ? Copy(*owner) : nullptr; }

bool MapMonster::IsMoving() const {
  return IsState(MonsterStat_Walking) || IsState(MonsterStat_MoveFighting) || IsState(MonsterStat_TurnFighting) ||
         IsState(MonsterStat_GoHome);
}

bool MapMonster::IsFighting() const {
  return IsState(MonsterStat_Fighting) || IsState(MonsterStat_MoveFighting) || IsState(MonsterStat_FightingPursued);
}

bool MapMonster::IsInClientCulFightState() const {
  if (IsFighting()) return true;
  // A monster that is not fighting by its own status still counts while the team it targets is. A
  // target that the registry does not know, or that is no team, counts for nothing.
  const auto* foe = BattleTargetObjectId() > 0 ? MapObjMgrMod::Inst().GetMapObj<MapTeam>(BattleTargetObjectId()) : nullptr;
  return foe && foe->IsState(FightStates);
}

host::Color MapMonster::RelationColor() const {
  return _relationType == eRelationType::Enemy ? GameConst::UI3DHEAD_COLOR_RED : host::Color{1, 1, 1, 1};
}

float MapMonster::ProgressReachTime() const {
  // For an invading boss this is the time left: reaching at 500 with the clock at 470 gives 30. It
  // goes below 0 once the moment has passed.
  return BossInvadeType >= 1 ? float(BossInvadeReachTime - int64_t(TimeMod::Inst().GetServerTime())) : MapTeam::ProgressReachTime();
}

bool MapMonster::CheckIsIntelligenceTarget() {
  // A task found once is kept. A miss is stored as 0, so the next call looks again.
  if (IntelligenceId() < 1) SetIntelligenceDef(IntelligenceMod::Inst().CheckMapObjIsIntelligenceTarget(id));
  return IntelligenceId() >= 1;
}

bool MapMonster::LoadData(const MapObject& record) {
  if (!MapSingle::LoadData(record) || (record.Monster() && !LoadData(*record.Monster()))) return false;
  // Later records may leave the template out, since the first one set it. Without any there is no
  // row to work from, and the record is refused.
  if (!MonsterTemplateCfg()) return D::Error("[MapMonster.LoadData] the first record of {0} names no template", id), false;
  if (record.BattleState()) LoadData(*record.BattleState());
  if (record.ObjHeader() && record.ObjHeader()->BountyHead()) _bountyBasices->LoadAll(*record.ObjHeader()->BountyHead());
  LoadDataBattleMarch(record);
  // Set after the record was applied, so this type faces the same way whatever direction came with
  // it.
  if (Is(Type_WormP2Monster)) _positionData->Direction(225);
  return true;
}

bool MapMonster::LoadTemplate(int32_t templateId) {
  // Has to come before the new id is stored, or the comparison would find no change.
  if (node && templateId != _basicesData->MonsterTabId()) RemoveNode(false);  // it shows anew, as another monster would
  _basicesData->MonsterTabId(templateId);
  const TableMain::TableMonster_Template* row = MonsterTemplateCfg();
  if (!row) return D::Error("TableMonster_Template id = {0} Config is null", templateId), false;
  type_ = eMonsterType(row->Type);
  // Remembers whether the former template wore a skin. Going from a skinned boss to an ordinary
  // monster must revert the rows, while one that wore none has nothing to revert.
  const bool woreSkin = std::exchange(InChangeSkin, SkinsAreOn() && Is(Type_Boss, Type_BountyBoss));
  if (InChangeSkin) _basicesData->ChangeSkinMonsterTemplate();
  else if (woreSkin) _basicesData->RevertMonsterCfg();
  // The row was fetched before the skin step, so type, radius and size come from what was found
  // then.
  _radius = row->ArmyRadius;
  // A row with the size {3, 2} gives a width of 3 and a height of 2. A shorter list is logged and
  // stands for 1 by 1, and the monster still loads.
  const bool sized = row->ModelSize.size() >= 2;
  if (!sized) D::Error("Monster_Template {0}: ModelSize needs a width and a height", templateId);
  width_ = sized ? row->ModelSize[0] : 1;
  height_ = sized ? row->ModelSize[1] : 1;
  return true;
}

void MapMonster::LoadShownHp(const DMonsterHP& shown) {
  MapMonsterBasicesComponent& basics = *_basicesData;
  // Without a count of the living the old value is taken as 0, which leads to the early return
  // below and leaves the full state alone.
  const int32_t oldHp = shown.HasAliveNum() ? basics.Hp() : 0, oldMax = basics.MaxHp();
  if (shown.HasAliveNum()) basics.Hp(shown.AliveNum());
  if (shown.HasTotalNum()) basics.MaxHp(shown.TotalNum());
  // The full state follows changes, so the first values do not set it. From 100/100 to 90/100 it
  // ends, from 80/100 to 100/100 it begins, and 100/100 twice keeps it as it was.
  if (!Is(Type_CityBoss) || oldHp == 0 || oldMax == 0) return;
  if (basics.Hp() != basics.MaxHp()) basics.FullHpState(false);
  else if (oldHp != oldMax) basics.FullHpState(true);
}

bool MapMonster::LoadData(const MapObjectMonster& m) {
  MapMonsterBasicesComponent& basics = *_basicesData;
  // The template comes first because the layer and the route below depend on the type. If its row
  // is missing, the rest of the message is not applied.
  if (m.HasMonsterTabId() && !LoadTemplate(m.MonsterTabId())) return false;

  if (m.BattlePlayerInfo()) _battleStateData->RcvPlayerInfo(*m.BattlePlayerInfo());
  if (m.HasMinLv()) basics.MinLevel(m.MinLv());
  if (m.HasMaxLv()) basics.MaxLevel(m.MaxLv());
  if (m.HasBirthTime()) basics.BirthTime = m.BirthTime();
  if (m.CurPos()) _positionData->SetPos(*m.CurPos());
  if (m.HasDieTime()) basics.DieTime = m.DieTime();
  if (m.ShowHP()) LoadShownHp(*m.ShowHP());
  if (m.OwnerPlayerData()) OwnerPlayerData(m.OwnerPlayerData());
  if (m.HasState()) basics.MonsterState(m.State());
  if (m.HasStatus()) MarchState(m.Status());
  if (Is(Type_CityKeeper, Type_CityBoss)) ShowInLayer(13);
  Deploy();

  if (m.Debug()) LoadData(*m.Debug());
  // A route sent for a type that stands still is ignored.
  if (m.RouteInfo() && CanMove()) LoadData(*m.RouteInfo());
  if (m.HasEnemyObjId()) SetTargetId(m.EnemyObjId());
  basics.GveData.MegreFrom(m.Gve());
  basics.FCMonsterData.MegreFrom(m.MapCity());
  basics.WormP2MonsterData.MegreFrom(m.WormActP2Monster());
  return true;
}

void MapMonster::Deploy() {
  if (!_basicesData->SetMonsterDeploy()) return;
  if (InChangeSkin) _basicesData->ChangeSkinMonsterDeployCfg();
  SetUpSoldiers();
}

void MapMonster::FollowCastle() {
  // Does nothing while the level stays the same, so it can be called whenever the castle may have
  // grown.
  if (_basicesData->CalcLevel() == Level()) return;
  Deploy();
  RefreshData(true, DataRefreshedBitFlag::LevelChanged);
}

void MapMonster::SetUpSoldiers() {
  if (!MonsterDeployCfg()) return;
  _armySoldierData->SetUnitInfos(MonsterDeployCfg(), std::array{width_, height_});
  // Fills in the counts just where none is known: 0 becomes the army's own count, while 320 from a
  // record stays 320.
  if (_battleStateData->HP() == 0) _battleStateData->HP(_armySoldierData->CurArmyCnt);
  if (_battleStateData->TotalHP() == 0) _battleStateData->TotalHP(_armySoldierData->TotalArmyCnt);
}

bool MapMonster::LoadDataBattleMarch(const MapObject& record) {
  const MapObjectHead* head = record.ObjHeader();
  if (!head) return true;
  _battleMarchData->LoadData(*head);
  // A count that the record leaves out is not taken for 0.
  if (head->HasGoingAttackMarhcNum()) _battleMarchData->GoingAtkCount(head->GoingAttackMarhcNum());
  return true;
}

bool MapMonster::ChangeSkin(bool changeOrRevert) {
  // Stores the wish and compares it with the old value in one step, so a repeated call stops here.
  if (std::exchange(InChangeSkin, changeOrRevert) == changeOrRevert) return false;
  if (changeOrRevert) {
    _basicesData->ChangeSkinMonsterTemplate();
    _basicesData->ChangeSkinMonsterDeployCfg();
  } else {
    _basicesData->RevertMonsterCfg();
  }
  // The deploy row may be another one now, and the soldiers are built from it.
  SetUpSoldiers();
  return true;
}

void MapMonster::FollowSkin() {
  // Without the hook nothing is known about skins, so the present look is kept.
  if (Facade::MapObjSkin::HaveChangeSkinInfo && Is(Type_Boss, Type_BountyBoss)) ChangeSkin(SkinsAreOn());
}

void MapMonster::OnRefreshEvent(uint64_t& mask) {
  // The base and the components may add bits to the mask, so the state bit is tested after them.
  MapTeam::OnRefreshEvent(mask);
  _basicesData->OnRefreshEvent(mask);
  _battleMarchData->OnRefreshEvent(mask);
  if (!(mask & DataRefreshedBitFlag::StateChanged)) return;
  // The test for above 0 keeps a player without an alliance from matching a target without one.
  bool againstUs = BattleTargetAllianceId() == PlayerBaseDataMain::Inst().AllianceId && BattleTargetAllianceId() > 0;
  // A target without an alliance is against us if it is one of the player's own marches.
  againstUs |= BattleTargetAllianceId() < 1 && PlayerMarchData::Inst().Get(BattleTargetObjectId());
  const eRelationType relation = IsFighting() && againstUs ? eRelationType::Enemy : eRelationType::Other;
  // The bit is added when the relation differs from the last one, so listeners do not recolour for
  // nothing.
  if (std::exchange(_relationType, relation) != relation) mask |= DataRefreshedBitFlag::RelationChanged;
}

void MapMonster::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapTeam::RemoveNode(destroyed);
}

void MapMonster::OnRemove() {
  MapTeam::OnRemove();
  MarchState(MonsterStat_Null);
  // Otherwise the next template would find a skin to revert that the object no longer wears.
  InChangeSkin = false;
}

void MapMonster::Clear() {
  MapTeam::Clear();
  type_ = None;
  _relationType = eRelationType::Other;
  InFakeBattleDead = InFakeWatchMecha = InPlayFlySorce = BossInvadeRallyState = false;
  InFakeBattleDeadType = eSMORT_None;
  // Lies before any moment, so no fight seems to have just ended.
  FoughtUntil = -std::numeric_limits<double>::infinity();
  BossInvadeShowLine = EBossInvadeLineType::None;
  BossInvadeType = BossInvadeState = 0;
  BossInvadeReachTime = 0;
}

std::string MapMonster::GetDebugString(bool isDetail) const {
  const MapMonsterBasicesComponent& basics = *_basicesData;
  return MapTeam::GetDebugString(isDetail) +
         Format(
             "\nMapMonster deployId={0} level={1} tabId={2} levels={3}-{4} HP={5}/{6} status={7} enemyObjId={8} intelligenceId={9}",
             MonsterDeployId(), Level(), basics.MonsterTabId(), basics.MinLevel(), basics.MaxLevel(), HP(), TotalHp(), MarchState(),
             TargetId(), IntelligenceId()) +
         Format("\nserverTime={0} birthTime={1} IsBirth={2} moveVersion={3} speed={4} soldiers={5}/{6}",
                TimeMod::Inst().GetServerTimeMS(), basics.BirthTime, IsBirth(), MoveVersion(), Speed(), CurSoldierCount(),
                TotalSoldierCount()) +
         Format("\nrelation={0} battleTarget={1} battleTargetAlliance={2}", _relationType, BattleTargetObjectId(),
                BattleTargetAllianceId());
}

}  // namespace SlgGame
