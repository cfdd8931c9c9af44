/*
 * Shows an army and turns its state into commands for its soldiers, a marching sound and a handle
 * for dragging. ArmyViewFSM chooses model, icon or nothing by map level, while RefreshState
 * compares the present state with the last one to decide what the soldiers do. The player's own
 * army is treated apart: it keeps its model at every level and has a line, which outlasts the
 * model and therefore has its own conditions for release.
 */
#include "worldmap/objects/kinds/army/ArmyContent.h"

#include "config/IntToStrUtil.h"
#include "engine/core/D.h"
#include "facade/March.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/hooks/HotfixMods.h"

namespace SlgGame {

namespace {
using C = MapObjConst;
using Changed = DataRefreshedBitFlag;
constexpr int32_t AUDIO_ARMY_MARCHING = 50;
}  // namespace

MapTeam* ArmyFightLogic::OBJ() const { return _content->OBJ; }
CommonContentResProxy* ArmyFightLogic::ResProxyBase() const { return _content->ResProxy; }

void ArmyFightLogic::RefreshState(uint64_t mask) {
  if (!(mask & MarchSteps::DoingChanged)) return;
  MapTeam* army = OBJ();
  // An army still going isn't treated as fighting yet, even if a fighting bit is set.
  if (army->IsState(MapTeam::FightStates) && !army->IsState(C::MSB_Going)) {
    const bool prepares = army->IsState(C::MSB_FightPrepare);
    // It enters when it halts after a state that had Going among other bits, or when a real fight
    // is new or has a new target. From Fighting to Fighting with Stay, on the same target, neither
    // holds and nothing is posted. Preparing after plain Going posts the fight without reporting a
    // battle.
    const bool enters = (army->IsLastMarchState(C::MSB_Going) && army->LastMarchState() != C::MSB_Going) ||
                        (!prepares && ((mask & Changed::TargetChanged) || !army->IsLastSyncState(C::MSB_Fighting)));
    if (enters || prepares) StrategyCenter::Fight(army, 0);
    if (enters) Facade::March::OnMyMarchInBattle(army->id);
  } else if (army->IsState(C::MSB_Fishing | C::MSB_Archeologying)) {
    StrategyCenter::Skill(army, IntToStrUtil::ConvertToUnitID(army->ChiefId()),
                          army->IsState(C::MSB_Fishing) ? "Fishing" : "Archeologying", 0, army->RelationColor(), true, 0, 0, true,
                          {}, 0, nullptr, false, false);
  } else if (mask != Changed::All && army->IsState(C::MSB_Stay | C::MSB_PickupDrop)) {
    constexpr int64_t inside = C::MSB_Garrison | C::MSB_Collecting;
    StrategyCenter::Normal(army, "", false, false);
    // The last argument is true only on the refresh that takes the army out of a garrison or from
    // collecting.
    if (army->IsState(C::MSB_Stay))
      StrategyCenter::Normal(army, "", false, army->IsLastMarchState(inside) && !army->IsState(inside));
  }
}

void ArmyResProxy::OnRelease() {
  UIProxy->Free();
  fightLogic->OnRelease();
  StopMarchingSound();
  CommonContentResProxy::OnRelease();
}

void ArmyResProxy::ShowOrHideArmySelected(bool isShow) {
  if (!Obj()) return;
  // Hiding needs only the id, so it works without a model; showing needs the model's place.
  if (!isShow) MarchOpMod::Inst().HideDragSelect(Obj()->id);
  else if (_mainGo) MarchOpMod::Inst().ShowDragSelect(Obj()->id, _mainGo->transform()->Position(), Obj()->GetViewVolume(), _mainGo);
}

void ArmyResProxy::PlayMarchingSound() {
  // May be called on every refresh: a sound already playing isn't started again, and where the
  // model or the audio hook is absent, a later call tries again.
  if (!Obj() || !Obj()->IsState(C::MSB_Going)) StopMarchingSound();
  else if (!_marchAudio && _mainGo && Facade::Audio::PlayAudioWithGameObject)
    _marchAudio = Facade::Audio::PlayAudioWithGameObject(AUDIO_ARMY_MARCHING, _mainGo, true);
}

void ArmyResProxy::StopMarchingSound() {
  // The handle is emptied before the sound is stopped, so a repeated call does nothing.
  if (auto sound = std::exchange(_marchAudio, nullptr)) Facade::Audio::StopSound(sound);
}

ArmyViewFSM::ArmyViewFSM(ArmyContent* owner) : ObjectViewFSM(owner) {}

void ArmyViewFSM::SetViewStateByMapLod(int32_t mapLod) {
  using enum EObjectViewStateType;
  if (!Owner || !Owner->OBJ) return VlkGame::D::Error("[MapArmyViewFSM.SetViewState] {0} is null!", Owner ? "Owner.OBJ" : "Owner");
  // Levels below 1 hide a stranger's army just as those above 3 do.
  EnterState(Owner->OBJ->IsMy() || mapLod == 1 || mapLod == 2 ? Model : mapLod == 3 ? Icon : Hide);
}

void ArmyContent::ShowOrRefreshContent(bool isRefresh, uint64_t dataDirtyMask) {
  CommonObjectContent::ShowOrRefreshContent(isRefresh, dataDirtyMask);
  if (OBJ && OBJ->IsMy() && (dataDirtyMask & MarchSteps::LineChanged)) ResProxy->RefreshLine(OBJ);
}

void ArmyContent::HideContent() {
  CommonObjectContent::HideContent();
  // An own army that has merely left the view keeps its line.
  if (OBJ->IsMy() && (!OBJ->LogicVisible() || OBJ->ForceInVisible())) ResProxy->ReleaseLine();
}

void ArmyContent::ReleaseContent() {
  CommonObjectContent::ReleaseContent();
  if (OBJ && OBJ->IsMy()) ResProxy->fightLogic->OnHide();
}

void ArmyContent::OnLogicVisibleChanged() {
  CommonObjectContent::OnLogicVisibleChanged();
  if (!OBJ->LogicVisible()) CmdEnterCity();
  // While the army stays visible, its line survives this only at map level 2.
  if (OBJ->IsMy() && (!OBJ->LogicVisible() || MapLod() != 2)) ResProxy->ReleaseLine();
}

host::Color ArmyContent::RelationColor() const {
  // Own is tested first, since the player's army may also count as one of the player's alliance.
  return OBJ->IsMy() ? ResDef::OwnColor : OBJ->IsMyAlliance() ? ResDef::WhiteColor : ResDef::EnemyColor;
}

bool ArmyContent::IsCollideWith(const host::Vec3& targetCenter, int targetWidth, int targetHeight) const {
  // Doubling the distance spares halving both sizes, with the army counted as 1 by 1. A target 3
  // wide is hit up to 2 away, since 2 * 2 <= 3 + 1, and touching counts.
  const host::Vec3 apart = host::Abs(targetCenter - OBJ->Position()) * 2.0f;
  return apart.x <= float(targetWidth) + 1 && apart.z <= float(targetHeight) + 1;
}

void ArmyContent::CmdEnterCity() {
  using enum eMapObjType;
  bool enters = false;
  // Without a target the type is Invalid, which falls to the default, and nobody enters.
  switch (OBJ->TargetObjectId() > 0 ? MapObjRule::ToClientObjType(OBJ->TargetObjectId()) : Invalid) {
    case Castle:
    case AllianceBuilding:
    case AllianceFlag:
    case AllianceRes:
    case City:
      enters = (OBJ->IsGarrison() && OBJ->TargetAllianceId() == OBJ->AllianceId()) || OBJ->IsState(C::MSB_Collecting) ||
               OBJ->MarchType() == C::MOT_GOHOME;
      break;
    // Another march is entered only to join its rally.
    case March: enters = OBJ->IsStateAndMarchType(C::MSB_Rallying, C::MOT_RALLY); break;
    case ResMine: enters = OBJ->IsState(C::MSB_Collecting); break;
    default: break;
  }
  if (enters) StrategyCenter::EnterCity(OBJ);
}

}  // namespace SlgGame
