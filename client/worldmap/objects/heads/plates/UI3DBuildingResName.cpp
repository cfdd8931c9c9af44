/*
 * Keeps the label over a gathering spot up to date. OnShow takes the object out of the parameter
 * and asks for a full refresh, and OnRefresh does nothing more than its base until that has
 * worked.
 */
#include "worldmap/objects/heads/plates/UI3DBuildingResName.h"

#include "config/tables/TableArsenal_Gather.h"
#include "engine/core/D.h"
#include "localization/Lang.h"
#include "ui/framework/controls/GameLabel.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

void UI3DBuildingResName::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_txtLevel, "ImgResourceLV/e_TxtLV");
  AutoClose = false;
  UseScaleRange();
}

void UI3DBuildingResName::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _objData = ObjectOf<MapResMine>(param);
  if (_objData) RefreshAll();
  else VlkGame::D::Error("[UI3DBuildingName.OnShow] invalid param!");
}

void UI3DBuildingResName::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  if (!_objData) return;
  const auto* gather = _objData->MapConfTb();
  // The height follows the table on each refresh, whatever the mask holds; the text below waits
  // for the level bit.
  if (gather && !gather->click.empty()) FollowOffset = Vec3(0, gather->click[0], 0);
  if (!(dataDirtyMask & DataRefreshedBitFlag::LevelChanged)) return;
  // A MapResTb row wins and gives the level as a number. With neither row the label keeps the text
  // it had.
  if (_objData->MapResTb()) _txtLevel->Text(host::ToText(_objData->Level()));
  else if (gather) _txtLevel->Text(Lang::Get(gather->name));
}

}  // namespace SlgGame
