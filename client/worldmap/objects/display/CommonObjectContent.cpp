/*
 * Gives map object contents their shared behaviour by passing events on to the resource proxy,
 * which shows things, and the state machine, which tracks the view's state. Collider rings depend
 * on the player's current operation, and march target effects on the view state and two flags that
 * stop repeats. The proxy is set up before the state machine and released after it.
 */
#include "worldmap/objects/display/CommonObjectContent.h"

#include "facade/Audio.h"
#include "game/OpStateMain.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/kinds/moving/MarchStateMod.h"
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

CommonContent::CommonContent(const KindInfo& kind) : Kind(kind) { Flag = kind.contentFlag; }

// The states know the proxy.
CommonContent::~CommonContent() { BaseFSM.reset(); }

int32_t CommonContent::MapLod() const { return MapModMain::Inst().MapLod; }
// Falls back to one cell without colliders or data, which also sets the default Volume to 3.
int32_t CommonContent::MoveCityColliderWidth() const { return Kind.colliders && Data() ? Data()->ModelWidth() : 1; }
int32_t CommonContent::MoveCityColliderHeight() const { return Kind.colliders && Data() ? Data()->ModelHeight() : 1; }
host::Color CommonContent::RelationColor() const { return ResDef::EnemyColor; }
host::Vec3 CommonContent::GetPosition() const { return Data() ? Data()->Position() : Velkin::BigSceneFx::Const::InvalidPos; }

void CommonContent::GetColliderInfo(int& width, int& height) const {
  width = MoveCityColliderWidth();
  height = MoveCityColliderHeight();
}

// Clears the flags so that a content initialised again doesn't carry over an earlier march.
void CommonContent::OnInit() {
  _isMarchEnter = _isMarchExit = false;
  FSMContent::OnInit();
}

void CommonContent::InitContent() {
  BaseResProxy->OnInit();
  BaseFSM->OnInit();
}

void CommonContent::ReleaseContent() {
  BaseFSM->OnRelease();
  BaseResProxy->OnRelease();
}

bool CommonContent::OperationShowsRing() const {
  switch (OpStateMain::CurrentState) {
    case eOpState::MoveCity: return EnableMoveCityCollider();
    case eOpState::AllianceBuilding: return EnableAllianceBuildCollider();
    case eOpState::AllianceTrap:
    case eOpState::CommonBuilding: return true;
    default: return false;
  }
}

void CommonContent::ShowColliderRing() {
  if (OperationShowsRing()) BaseResProxy->ShowColliderRing(float(MoveCityColliderWidth()), float(MoveCityColliderHeight()));
}

void CommonContent::OnOperationStateChanged() {
  // A ring can be visible without colliders, since ShowColliderRing also serves the CommonBuilding
  // operation, so a visible one is hidden in that case too.
  bool collides = EnableMoveCityCollider() || EnableAllianceBuildCollider();
  if (collides && OperationShowsRing()) CommonContent::ShowColliderRing();
  else if (collides || BaseResProxy->ColliderRingVisiable()) BaseResProxy->HideRing();
}

void CommonContent::OnMoveCityColliderStateChanged(bool isCollide) {
  if (EnableMoveCityCollider() || EnableAllianceBuildCollider()) BaseResProxy->SetColliderState(isCollide);
}

void CommonContent::OnMarchTargetEnter(int32_t, int32_t ring) {
  // Plays only in the Model state, and once until an exit clears the flag.
  if (BaseFSM->CurrentStateType() != EObjectViewStateType::Model || _isMarchEnter) return;
  _isMarchEnter = true;
  _isMarchExit = false;
  // A target that is aimed at sounds twice: here, and with its effect.
  if (Facade::Audio::AddSound) Facade::Audio::AddSound(ResDef::AUDIO_MARCHTARGET, false);
  // Kept so that the end effect has the same colour as the beginning.
  _ringColor = MarchStateMod::Inst().GetColorByRing(ring);
  BaseResProxy->PlayMarchTargetBeginEffect(_ringColor, false, Volume());
}

void CommonContent::OnMarchTargetExit(int32_t, bool isRelease) {
  if (_isMarchExit) return;
  _isMarchEnter = false;
  // Hidden in whatever state the view is, while the end effect below needs the Model state. The
  // exit flag is set only when that effect plays, and then blocks further exits until the next
  // enter.
  BaseResProxy->HideMarchTargetBeginEffect();
  if (BaseFSM->CurrentStateType() != EObjectViewStateType::Model) return;
  _isMarchExit = true;
  BaseResProxy->PlayMarchTargetEndEffect(_ringColor, isRelease, true, Volume());
}

}  // namespace SlgGame
