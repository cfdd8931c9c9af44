/*
 * Decides at each ShowModel whether an object appears as its model or as its flat icon, and hides
 * the other one. Both proxies take the LodUIControl row from the object's model info, ask
 * ModelInSight, and then go on to the base or to the icon. The handlers for a change of level just
 * call ShowModel again, so it must bear being repeated.
 */
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"

#include "config/tables/TableLodUIControl.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/model/ObjectDataBase.h"

namespace SlgGame {

void CommonContentResProxyWithLod::OnRelease() {
  uiLodComponent = nullptr;
  CommonContentResProxy::OnRelease();
}

void CommonContentResProxyWithLod::ShowModel() {
  auto* info = _baseData ? _baseData->GetComponent<MapObjModelInfoComponent>() : nullptr;
  if (!info) return;
  if (!(LodUIControl = info->LodUIControl)) return VlkGame::D::Error("LodUIControl is null!");
  if (ModelInSight()) {
    HideLodUI();
    CommonContentResProxy::ShowModel();
  } else {
    CommonContentResProxy::HideModel();
    ShowLodUI();
  }
}

void CommonContentResProxyWithLod::HideModel() {
  HideLodUI();
  CommonContentResProxy::HideModel();
}

void CommonContentResProxyWithLodAndEffect::OnRelease() {
  uiLodComponent = nullptr;
  CommonContentResProxyWithEffect::OnRelease();
}

void CommonContentResProxyWithLodAndEffect::ShowModel() {
  auto* info = _baseData ? _baseData->GetComponent<MapObjModelInfoComponent>() : nullptr;
  if (!info) return;
  if (!(LodUIControl = info->LodUIControl)) {
    const TableMain::TableModel_Map* row = info->ModelCfg;
    return VlkGame::D::Error("ModelCfg = {0} LodUIControl Cannot find id = {1}", row ? row->id : 0, row ? row->LodUI_id : 0);
  }
  if (ModelInSight()) return ShowLodModel();
  HideModelBeforeShowLodUI();
  // A row without an icon leaves the object with neither model nor icon at this level.
  if (!LodUIControl->IconRes.empty()) ShowLodUI();
}

void CommonContentResProxyWithLodAndEffect::ShowLodModel() {
  HideLodUI();
  CommonContentResProxy::ShowModel();
}

void CommonContentResProxyWithLodAndEffect::HideModelBeforeShowLodUI() {
  // Called by its class name, because the virtual HideModel would hide the icon as well.
  if (VF::IsValid(_modelHandle)) CommonContentResProxyWithEffect::HideModel();
}

void CommonContentResProxyWithLodAndEffect::HideModel() {
  HideLodUI();
  CommonContentResProxyWithEffect::HideModel();
}

}  // namespace SlgGame
