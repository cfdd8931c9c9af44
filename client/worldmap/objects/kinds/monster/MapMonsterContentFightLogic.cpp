/*
 * Turns what has changed about a monster into orders for StrategyCenter and for the model.
 * OnRefresh reads the change bits and hands them on: a new battle state goes to OnBattleState, a
 * new march state or route to OnStatus. Both may end in PlayFakeBattleAnim, which plays the fight
 * that the monster's deploy row names. The monster is asked from the content at each call and
 * isn't kept here.
 */
#include "army/StrategyCenter.h"
#include "config/tables/TableMonster_Deploy.h"
#include "config/tables/TableMonster_Template.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"

namespace SlgGame {

using namespace Message;
using Changed = DataRefreshedBitFlag;
using enum eMonsterType;

MapMonster* MapMonsterContentFightLogic::OBJ() const { return _content->OBJ; }
CommonContentResProxy* MapMonsterContentFightLogic::ResProxyBase() const { return _content->ResProxy; }

void MapMonsterContentFightLogic::OnRefresh(uint64_t mask) {
  MapMonster* monster = OBJ();
  // A full refresh shows the monster as it stands, so what marks a change, such as leaving a
  // fight, isn't played then.
  const bool full = mask == Changed::All;
  // The old fight is left before the calls below give the monster its next orders.
  if (!full && mask & Changed::BattleStateChanged && !monster->GetInBattle()) StrategyCenter::LeaveFight(monster);
  if (!full && mask & Changed::MapMonsterStateChanged) OnBattleState();
  else if (!full && mask & Changed::MapBattleObjBattleStateChanged) _content->ResProxy->ShowMonsterModel();
  if (mask & (Changed::StateChanged | Changed::RoutePathChanged)) OnStatus(full);
  if (!full && mask & Changed::MapMonsterFullHpStateChanged) StrategyCenter::PlaySkillAsset(monster, "skill_78.asset", 0, true);
}

void MapMonsterContentFightLogic::OnBattleState() {
  MapMonster* monster = OBJ();
  const bool fights = monster->MonsterState() == EMGS_Battle;
  if (fights && !monster->IsExpandBattle()) return PlayFakeBattleAnim(false);
  // A dying monster gets neither a patrol order nor a new model.
  if (!fights && monster->IsInDeath()) return;
  if (!fights && !monster->Is(Type_GVERefresh)) StrategyCenter::PlayPatrol(monster);
  _content->ResProxy->ShowMonsterModel();
}

void MapMonsterContentFightLogic::OnStatus(bool full) {
  MapMonster* monster = OBJ();
  // Movement goes before the state: a monster that fights on the move is told so by the flag and
  // doesn't reach the switch.
  if (monster->IsMoving()) return StrategyCenter::Move(monster, monster->IsState(MonsterStat_MoveFighting), "", false);
  const bool halts = !full && monster->CanMove();
  switch (monster->MarchState()) {
    case MonsterStat_Stay:
    case MonsterStat_Rest:
      if (!full) StrategyCenter::Normal(monster, "", true, false);
      break;
    case MonsterStat_Fighting:
      // A fight that was synced before is already playing and isn't begun again.
      if (!full && monster->IsLastSyncState(MonsterStat_Fighting)) break;
      // It may have been on its way. Its halt ends also what it has begun to cast at a march.
      if (halts) StrategyCenter::Normal(monster, "", true, false);
      // A monster that halts plays its skill even while InFakeWatchMecha is set.
      if (halts || !monster->InFakeWatchMecha) PlayMarchSkill(false);
      break;
    case MonsterStat_Dead:
      if (monster->Is(Type_WormP2Monster)) StrategyCenter::SetRemoveAttach(monster);
      break;
    case MonsterStat_Alert:
      if (monster->MonsterTemplateCfg()->moveSpeed != 0) StrategyCenter::Alert(monster, monster->TargetId());
      break;
    case MonsterStat_PatrolIdle:
      StrategyCenter::Normal(monster, monster->MonsterTemplateCfg()->PatrolRestAction, false, false);
      break;
  }
}

void MapMonsterContentFightLogic::PlayFakeBattleAnim(bool careLod) {
  const TableMain::TableMonster_Deploy* row = OBJ()->MonsterDeployCfg();
  // Without a row or a name in it nothing is played.
  if (row && !row->BigMapFakeBattleAnim.empty())
    StrategyCenter::PlaySkillAsset(OBJ(), row->BigMapFakeBattleAnim, OBJ()->TargetId(), careLod);
}

void MapMonsterContentFightLogic::PlayMarchSkill(bool resetFlag) {
  PlayFakeBattleAnim(true);
  // The step is the monster's: this content may show another by then.
  if (resetFlag) OBJ()->Steps.After(2, {OBJ(), &MapMonster::StopWatchingMecha});
}

}  // namespace SlgGame
