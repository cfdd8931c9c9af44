/*
 * Shows a flagged building's model and keeps one alliance effect on it. The effect is chosen in
 * SetAllianceFlagEffect, which runs when the model loads, when its distant form is shown and when
 * the alliance changes. Whenever the model goes, the remembered effect name and handle are
 * cleared, so that a later call starts afresh.
 */
#include "worldmap/objects/kinds/cityflag/FlaggedResProxy.h"

#include "engine/core/D.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/display/parts/IsLowQuality.h"
#include "worldmap/objects/kinds/cityflag/FlaggedBuild.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

IMapBattleMarch* FlaggedResProxy::GetBattleBuild() { return static_cast<FlaggedBuild*>(_baseData); }

void FlaggedResProxy::ShowModel() {
  Base::ShowModel();
  if (!LodUIControl) return;
  ShowModelEffect(ModelInSight());
  SetRenderVisible(ModelInSight());
}

void FlaggedResProxy::ShowLodModel() {
  Base::ShowLodModel();
  if (VF::IsLoaded(_modelHandle)) SetAllianceFlagEffect();
}

void FlaggedResProxy::HideModelBeforeShowLodUI() {
  Base::HideModelBeforeShowLodUI();
  ForgetFlagEffect();
}

void FlaggedResProxy::DestroyModel() {
  Base::DestroyModel();
  ForgetFlagEffect();
  Model = nullptr;
}

void FlaggedResProxy::OnModelLoaded(int32_t handle) {
  constexpr float kPlainPedestal = 0.733f;
  // Hidden before the effect is set, because SetAllianceFlagEffect adds none to a model that is
  // not rendered.
  if (LodUIControl && !ModelInSight()) SetRenderVisible(false);
  if (!(Model = LoadedModel(handle))) return;
  SetAllianceFlagEffect();
  VF::SetPosition(handle, VF::GetPosition(handle), true, IsLowQuality() ? kPlainPedestal : 0);
}

void FlaggedResProxy::SetAllianceFlagEffect() {
  if (!Model) return;
  // Also where it is the same: LoadEffect would put a second beside it.
  if (VF::IsVisible(AllianceFlagEffectHandle)) HideEffect(AllianceFlagEffectRes);
  // Compares alliance ids, so a building of a friendly but different alliance gets the others'
  // effect.
  if (!VF::IsVisible(_modelHandle) || !VF::IsRenderVisible(_modelHandle)) return ForgetFlagEffect();
  const bool ours = _baseData->AllianceId() == PlayerBaseDataMain::Inst().AllianceId;
  AllianceFlagEffectRes = ours ? GameConst::STR_PROETCT_FLAG_EFFECT_NAME_My : GameConst::STR_PROETCT_FLAG_EFFECT_NAME_Other;
  AllianceFlagEffectHandle = LoadEffect(AllianceFlagEffectRes, Model, 0, 1, {}, 235);
}

void FlaggedResProxy::ShowModelEffect(bool show) {
  // Called for its side effect; the base method needs the list.
  MapModelSetting();  // finds the list
  Base::ShowModelEffect(show);
}

void FlaggedResProxy::OnLodChanged(int32_t lod) {
  if (!_baseData) return;
  Base::OnLodChanged(lod);
  // Effects show at levels 0 and 1 only.
  ShowModelEffect(lod < 2);
}

}  // namespace SlgGame
