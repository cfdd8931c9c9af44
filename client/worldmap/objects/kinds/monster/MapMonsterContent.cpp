/*
 * Decides what a monster shows on the map: its army, its name widgets, the challenge effect and
 * the lines that run to a world boss. The content has a resource proxy and a view state machine
 * with a Model state. The proxy asks ShowsArmy whether the army is due and passes the answer on
 * through fightLogic's OnShow or OnHide. Effect and line handles stay in the proxy between
 * refreshes, so that a later refresh can show what is already made, and OnRelease gives them up.
 */
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"

#include "army/StrategyCenter.h"
#include "battle/frames/HBattleMod.h"
#include "facade/Common.h"
#include "host/base/Random.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/monster/MapMonsterViewState_Model.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using enum eMonsterType;

MAP_KIND(Monster, MapMonster, MapObjectLayerHandler<MapMonster, MapMonsterContent>);

MapMonsterContent::MapMonsterContent() {
  ResProxy = MakeResProxy<MapMonsterContentResProxy>(this);
  ViewFSM = MakeFSM<MapMonsterViewFSM>(this);
  ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<MapMonsterViewState_Model>());
}

void MapMonsterContent::InitContent() {
  CommonObjectContent::InitContent();
  // Without a template row the flag is the kind's alone, as the added bits depend on the type. A
  // kind flag of 23 with type 10, which adds 1 << 17, gives 131095.
  Flag = Kind.contentFlag | (OBJ->MonsterTemplateCfg() ? OBJ->GetAddFlags() : 0);
}

void MapMonsterContent::ShowOrRefreshContent(bool isRefresh, uint64_t mask) {
  CommonObjectContent::ShowOrRefreshContent(isRefresh, mask);
  if (mask & (DataRefreshedBitFlag::RoutePathChanged | DataRefreshedBitFlag::RelationChanged) && OBJ->CanMove())
    ResProxy->RefreshLine(OBJ);
}

const std::string MapMonsterContentResProxy::GoingMarchEffectRes = "eff_mc_tiaozhan.prefab";

MapMonsterContentResProxy::MapMonsterContentResProxy(MapMonsterContent* content) : BattleResProxy(content), fightLogic(content) {}

bool MapMonsterContentResProxy::HasBoxCollider() const {
  return Obj()->Is(Type_GVECall, Type_GVERefresh, Type_CityBoss, Type_Pressure, Type_BossInvade, Type_WormP1Monster,
                   Type_WormP2Monster);
}

void MapMonsterContentResProxy::OnRelease() {
  UIProxy->Free();
  fightLogic.OnRelease();
  // RefreshGoingAtkEffect loads the effect only while this is zero, so a handle kept here would
  // stop the next monster from getting its own.
  GoingMarchEffectHandle = 0;
  ReleaseWorldBossLine();
  DestoryWorldBossLine();
  BattleResProxy::OnRelease();
}

bool MapMonsterContentResProxy::ShowsArmy() const {
  return !Obj()->IsOnBattleGround() && (Obj()->Is(Type_BountyCity) || !MapModMain::Inst().IsSeenFromAfar());
}

void MapMonsterContentResProxy::ShowMonsterModel() {
  // Showing is skipped when the army already shows, because BaseShow refreshes everything and
  // alerts the attacker again. The effect is set in either case, since it can be loaded while the
  // army's state stays the same.
  if (!ShowsArmy()) BaseHide();
  else if (Obj()->ecsState != eObjECSState::Show) BaseShow();
  ShowGoingAtkEffect(ShowsArmy());
}

void MapMonsterContentResProxy::BaseShow() {
  fightLogic.OnShow();
  fightLogic.OnRefresh(DataRefreshedBitFlag::All);
  // It may have been out of view alone, and its attackers fight on.
  const int64_t attacker = HBattleMod::Inst().AttackerOf(Obj()->id);
  if (!attacker) return;
  StrategyCenter::Alert(Obj(), attacker);
  if (auto* march = MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(attacker); march && march->Content())
    march->Content()->ResProxy->fightLogic.ComeIntoSight();
}

void MapMonsterContentResProxy::ShowName(bool show) {
  using enum EHeadUIType;
  switch (Obj()->MonsterType()) {
    case Type_CityKeeper: return ShowOrHide3DUI(CityMonsterBubble, show);
    case Type_CityBoss: return ShowOrHide3DUI(MonsterName_CityBoss, show);
    case Type_WormP1Monster:
    case Type_WormP2Monster: return ShowOrHide3DUI(TowerMonsterName, show);
    case Type_GuideMonster: {
      const auto* owner = Obj()->OwnerPlayerData();
      ShowOrHide3DUI(MonsterBossInvadeName, show);
      // For anyone but the owner, or when there is no owner data, this passes false, which also
      // takes down a bubble that was up.
      return ShowOrHide3DUI(BountyBubbleItemMonster, show && owner && owner->PlayerId() == PlayerBaseDataMain::Inst().PlayerId);
    }
    case Type_BossInvade:
    case Type_BossInvadeOnlyShow: return;  // theirs tells of the invasion
    default: return ShowOrHide3DUI(MonsterName, show);
  }
}

void MapMonsterContentResProxy::RefreshGoingAtkEffect() {
  if (Obj()->GoingAtkCount() >= 1) {
    if (!GoingMarchEffectHandle) GoingMarchEffectHandle = LoadEffect(GoingMarchEffectRes, _mainGo, 1);
    // Follows the load at once, so an effect that is loaded while the player is too far away
    // starts out hidden.
    ShowGoingAtkEffect(ShowsArmy());
  } else if (std::exchange(GoingMarchEffectHandle, 0)) {
    HideEffect(GoingMarchEffectRes);
  }
}

void MapMonsterContentResProxy::RefreshWorldBossLine() {
  if (!Obj()->Is(Type_WorldBoss)) return;
  // With no callback set the lines are shown; they are held back only when one is set and returns
  // false.
  if (Facade::Common::GetWorldBossIsShowMarchLine && !Facade::Common::GetWorldBossIsShowMarchLine()) return;
  const int32_t version = Obj()->MoveVersion() * 10;
  // The five lines take the indices 800 to 804 in their keys. A new line starts 50 units from the
  // boss in a random direction and ends at him; a line that already exists keeps its place and is
  // just made visible.
  for (uint32_t index = 800; int32_t& line : _lineHandleArray) {
    const int64_t key = VF::GetKeyForMapObj(int(eMapObjType::Monster), Obj()->id, index++);
    const bool isNew = VF::IsInvalid(line);
    if (isNew) line = VF::CreateCommonlyGameObject(CommonlyGameObjType::LineRenderGameObject, key);
    if (isNew && VF::GetVersion(line) != version) {
      const host::Vec3 way = AboutUp(float(host::Random::Range(0, 360))) * host::Vec3(0, 0, LineDistance);
      VF::SetResName(line, LineOf(eRelationType::Other).resName);
      VF::SetLinePositions(line, {{.pos = Obj()->Position() + way}, {.pos = Obj()->Position()}}, false, true, 0);
      VF::SetVersion(line, version);
      VF::SetLayer(line, 23);
    }
    VF::SetLineVisiable(line, true);
    if (isNew) VF::Load(line, {this, &MapMonsterContentResProxy::LoadLineEnd});
  }
}

void MapMonsterContentResProxy::ReleaseWorldBossLine() {
  // The handles stay valid, so RefreshWorldBossLine can show the same lines again without loading
  // them.
  for (int32_t line : _lineHandleArray) VF::SetLineVisiable(line, false);
}

void MapMonsterContentResProxy::DestoryWorldBossLine() {
  for (int32_t& line : _lineHandleArray) VF::DestroyGameObject(line, true, false);
}

}  // namespace SlgGame
