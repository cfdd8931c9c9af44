/*
 * Shows a monster on the map while its content is enabled: model, names, birth effect, shield and
 * selection. OnEnable stores the content, puts up the model and runs a full OnRefresh; later
 * refreshes come with the bits that changed, and OnRefresh passes them to the names, the UI proxy
 * and the fight logic. OnDisable takes the parts down and clears _Content. Steps that run later
 * test _Content first, since the view may have been disabled in the meantime.
 */
#include "worldmap/objects/kinds/monster/MapMonsterViewState_Model.h"

#include "army/StrategyCenter.h"
#include "army/queries/ArmyHelper.h"
#include "config/CommonParam.h"
#include "config/tables/TableMonster_Deploy.h"
#include "engine/core/AtRestart.h"
#include "facade/MapObjects.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;
using State = MapMonsterViewState_Model;
using enum EHeadUIType;
using enum eMonsterType;

namespace {
constexpr std::string_view kInvaderShield = "ecs_eff_guaiwuchaoxue_baohuzhao.prefab";

// Types 2 to 4 gather a rally: they get the rally name and may get the shield. Type 1 has the
// plain name, and 0 has neither.
bool Rallies(const MapMonster& invader) { return invader.BossInvadeType >= 2 && invader.BossInvadeType <= 4; }
}  // namespace

std::string State::GVECallMonsterBirthPlayEffect;
// Zero means that the two values are still to be read. OnSCDoAction tests it, and a restart sets
// it back, so both are read anew.
float State::GVECallMonsterBirthPlayTime = 0;
static const VlkGame::AtRestart renew([] { State::GVECallMonsterBirthPlayTime = 0; });

void State::OnEnable(MapMonsterContent* content) {
  // Stored first, for the delayed steps and RemoveBossInvadeEffect reach the content through it.
  _Content = content;
  MapMonster& monster = *content->OBJ;
  // The skin is settled before the model is shown, or the model would be that of the old one.
  monster.FollowSkin();
  content->ResProxy->ShowMonsterModel();
  OnRefresh(content, Changed::All);

  if (IsFirstEnterState && monster.InstanceId > 0 && monster.InstanceId == InstanceObjMod::Inst().InstanceId)
    EffectSlot::PlayAt(GameConst::EFFECT_INSTANCE_MONSTER_CREATE, monster.Position());
  // The same monster may be enabled again while it still counts as being born; its id in born_
  // keeps the effect from playing twice.
  if (born_ != monster.id && monster.IsBirth()) PlayBirth(*content);
  if (monster.Is(Type_BountyCity, Type_BossInvade)) content->Steps.After(0.5f, {this, &State::TellModelStands});
  CheckBossInvadeEffect(content);
  // OnDisable cancels this step by the same pair of object and method.
  if (monster.Is(Type_GVERefresh)) content->Steps.After(3, {this, &State::AutoPlaySkills}, true);
  content->ResProxy->RefreshWorldBossLine();
}

void State::PlayBirth(MapMonsterContent& content) {
  const MapMonster& monster = *content.OBJ;
  if (monster.Is(Type_Alliance)) EffectSlot::PlayAt(GameConst::EFFECT_BIRTH_MONSTER, monster.Position(), 3);
  else if (monster.Is(Type_CityBoss)) EffectSlot::PlayAt(GameConst::EFFECT_BIRTH_MONSTER_CITYBOSS, monster.Position(), 3);
  else if (EBountyType(monster.BountyType()) == EBountyType::eBT_TREASURE) PlayBountyBirthEffect(content, monster.BountyId());
  else return;
  // Reached only when one of the kinds above matched, so a monster without a birth effect isn't
  // noted.
  born_ = monster.id;
}

void State::TellModelStands() {
  // The half second may outlast the view; then there is no model to tell of.
  if (!_Content) return;
  (_Content->OBJ->Is(Type_BountyCity) ? Facade::Bounty::BountyEnable : Facade::Bounty::BossInvadeEnable)(_Content->OBJ,
                                                                                                         _Content->MainGO());
}

void State::OnDisable(MapMonsterContent* content) {
  MapMonsterContentResProxy& proxy = *content->ResProxy;
  content->Steps.Cancel({this, &State::AutoPlaySkills});
  HideDialogUI();
  // This goes through _Content, so it must come before that is set to null.
  RemoveBossInvadeEffect();
  content->OBJ->IsSelecting = false;  // it wouldn't hear that the player has chosen something else
  _Content = nullptr;
  proxy.Hide3DUI({BountyBubbleItemMonster, CityMonsterBubble, TowerMonsterName, MonsterName, MonsterName_CityBoss, BattleSkill,
                  HeadHp, Ctrl, IntelligenceBubble, BountyBubble, MonsterBossInvadeName, MonsterBossInvadeNameRally,
                  MapBattleBuildInfo});
  proxy.fightLogic.OnHide();
  proxy.ShowGoingAtkEffect(false);
  proxy.ReleaseWorldBossLine();
}

void State::OnRefresh(MapMonsterContent* content, uint64_t mask) {
  MapMonsterContentResProxy& proxy = *content->ResProxy;
  MapMonster& monster = *content->OBJ;
  // Only these changes can alter which name is shown. The selection is among them because OnSelect
  // refreshes an invader with that bit alone.
  if (mask & (Changed::PlayerNameChanged | Changed::StateChanged | Changed::HPChanged | Changed::SelectedChanged |
              Changed::MapMonsterStateChanged | Changed::MapBattleObjBattleStateChanged))
    RefreshNames(*content);
  if (monster.Is(Type_Pressure, Type_WormP1Monster, Type_WormP2Monster)) BuildingSteps::RefreshAttackers(proxy, monster, mask);
  if (mask & Changed::GoingAtkCountChanged && monster.Is(Type_CityBoss)) proxy.RefreshGoingAtkEffect();
  // The two bubbles are checked at each refresh, whatever the mask holds.
  proxy.ShowOrHide3DUI(IntelligenceBubble, monster.CheckIsIntelligenceTarget());
  proxy.ShowOrHide3DUI(BountyBubble, monster.BountyIsMy());
  proxy.UIProxy->OnRefresh(mask);
  proxy.fightLogic.OnRefresh(mask);
}

void State::RefreshNames(MapMonsterContent& content) {
  MapMonsterContentResProxy& proxy = *content.ResProxy;
  const MapMonster& monster = *content.OBJ;
  if (monster.Is(Type_BossInvadeOnlyShow)) {
    proxy.Hide3DUI({BountyBubble, MonsterName_CityBoss, MonsterName, SelectCommonMarch});
    // The plain name gives way as soon as the invader rallies or fights.
    proxy.ShowOrHide3DUI(MonsterBossInvadeName, !monster.BossInvadeRallyState && !monster.IsFighting());
  } else if (monster.Is(Type_BossInvade)) {
    // At type 0 the names stay as they are. At 1 the plain name is shown, at 3 the rally name, and
    // at 5 neither.
    if (monster.BossInvadeType > 0) {
      proxy.Hide3DUI({MonsterName, MonsterName_CityBoss});
      proxy.ShowOrHide3DUI(MonsterBossInvadeName, monster.BossInvadeType == 1);
      proxy.ShowOrHide3DUI(MonsterBossInvadeNameRally, Rallies(monster));
    }
    // The shield hangs on the same data as the names, so it is checked along with them.
    CheckBossInvadeEffect(&content);
  } else {
    // Only a city boss loses its name for being in battle; the other two conditions hold for the
    // remaining kinds as well.
    const bool bossFights = monster.Is(Type_CityBoss) && monster.MonsterState() == Message::EMGS_Battle;
    proxy.ShowName(!monster.IsInDeath() && !monster.IsOnBattleGround() && !bossFights);
    proxy.UIProxy->HideHeadUI(SelectCommonMarch);
  }
}

void State::CheckBossInvadeEffect(MapMonsterContent* content) {
  // Both must hold: a rallying type and state 1. An invader of type 3 loses its shield once its
  // state is no longer 1.
  if (Rallies(*content->OBJ) && content->OBJ->BossInvadeState == 1)
    invaderShield_.Show(*content->ResProxy, kInvaderShield, content->MainGO());
  else invaderShield_.Hide(*content->ResProxy);
}

void State::RemoveBossInvadeEffect() {
  // Without a content there is no proxy to hide it through.
  if (_Content) invaderShield_.Hide(*_Content->ResProxy);
}

void State::OnViewLodChanged(MapMonsterContent* content, int32_t viewLod) {
  // Levels 2 and 3 ask for the model again; other levels leave it alone.
  if (viewLod == 2 || viewLod == 3) content->ResProxy->ShowMonsterModel();
}

void State::OnSelect(MapMonsterContent* content, bool isSelect, bool) {
  MapMonster& monster = *content->OBJ;
  if (monster.Is(Type_BossInvadeOnlyShow)) {
    // This kind can't be selected, so a flag set elsewhere is taken back.
    monster.IsSelecting = false;
  } else if (monster.Is(Type_BossInvade)) {
    // Set before the refresh, which goes by the monster's own data. An invader gets no ring; its
    // names and UI answer the selection.
    monster.IsSelecting = isSelect;
    OnRefresh(content, Changed::SelectedChanged);
  } else if (isSelect) {
    content->ResProxy->ShowSelectRing(eColliderRingColor::Red, float(monster.ModelWidth()), float(monster.ModelHeight()));
  } else {
    content->ResProxy->HideRing();
    content->OnOperationStateChanged();  // it may have to show its footprint instead
  }
}

void State::OnClick(MapMonsterContent* content, int64_t) {
  // A monster that has fallen in its fake battle no longer answers a click, nor does one seen from
  // a level other than 2.
  if (!content->OBJ->InFakeBattleDead && MapModMain::Inst().ViewLod == 2) UI3DInteractionMod::Inst().Show(content->OBJ, false);
}

void State::OnSCDoAction(MapMonsterContent* content, uint64_t mask) {
  if (!(mask & SCDoActionBitFlag::MapMonsterGVECallPlayBirth)) return;
  // Read at the first such action and kept for all monsters, as the two are static. A configured
  // time of 0 would have them read at each action.
  if (GVECallMonsterBirthPlayTime <= 0) {
    GVECallMonsterBirthPlayEffect =
        CommonParam<std::string>::GetValue("GVEMonster_play_birtheffectRes", GameConst::EFFECT_BIRTH_MONSTER);
    GVECallMonsterBirthPlayTime = CommonParam<float>::GetValue("GVEMonster_play_birtheffectTime", 1);
  }
  if (content->OBJ->Is(Type_GVECall)) EffectSlot::PlayAt(GVECallMonsterBirthPlayEffect, content->GetPosition());
}

void State::RefreshMapObjSkin(bool refreshFlag) {
  // Nothing is rebuilt when the view is disabled or ChangeSkin reports no change.
  if (!_Content || !_Content->OBJ->ChangeSkin(refreshFlag)) return;
  // The old army must be gone before the new one is made.
  _Content->ResProxy->fightLogic.OnRelease();
  // The view may be disabled before the next frame, so _Content is tested again inside the step.
  _Content->Steps.NextFrame([this] {
    if (_Content) _Content->ResProxy->ShowMonsterModel();
  });
}

void State::AutoPlaySkills() {
  if (!_Content) return;
  MapMonster* monster = _Content->OBJ;
  const int64_t castleId = monster->GveData().OwnerCastleId;
  // It shoots only in its normal state, with a deploy row to take the animation from and with the
  // summoner's castle present among the map objects. Otherwise this turn is skipped and the step
  // is left in place.
  if (monster->MonsterState() != Message::EMGS_Normal || !monster->MonsterDeployCfg() || !MapObjMgrMod::Inst().GetMapObj(castleId))
    return;
  StrategyCenter::PlaySkillAsset(monster, monster->MonsterDeployCfg()->BigMapAttackAnim,
                                 ::ECS::Zarn::ArmyHelper::GetCityArmyId(castleId), false);
}

}  // namespace SlgGame
