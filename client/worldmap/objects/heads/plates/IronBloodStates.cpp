/*
 * Shows what has befallen a castle: one plate has a row of icons for its afflictions, the other
 * the time left on its shield. Both take the castle in OnShow, call RefreshAll at once, and
 * afterwards read its state again only when StateChanged is in the mask. A parameter that is not a
 * castle is logged, and the plate then has nothing to show.
 */
#include "worldmap/objects/heads/plates/IronBloodStates.h"

#include "engine/core/D.h"
#include "game/TimeMod.h"
#include "localization/Lang.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/lists/GameUIContainer.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

using Opt = VlkGame::ECountDownOpt;

namespace SlgGame {

void UI3DIronBloodBuff::BuffItem::OnInit() { _buffIcon = Make<VlkGame::GameImage>("e_iconBuff"); }

void UI3DIronBloodBuff::BuffItem::SetData(std::string_view iconRes) {
  if (_buffIcon) _buffIcon->Sprite(iconRes);
}

void UI3DIronBloodBuff::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_buffContent, "e_BuffContent");
  AutoClose = false;
}

void UI3DIronBloodBuff::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _mapCastle = ObjectOf<MapCastle>(param);
  if (!_mapCastle) VlkGame::D::Error("[UI3DIronBloodBuff.OnShow] invalid param!");
  RefreshAll();
}

void UI3DIronBloodBuff::OnHide() {
  _mapCastle = nullptr;
  _buffRes.clear();
  MapHeadWidget::OnHide();
}

void UI3DIronBloodBuff::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  // The list is built anew at each change of state, bomb before hacker. For other changes it
  // stays, and the row below is filled from it again.
  if (dataDirtyMask & DataRefreshedBitFlag::StateChanged) {
    _buffRes.clear();
    if (_mapCastle && _mapCastle->IsNucleared()) _buffRes.push_back("map_icon_bomb.png");
    if (_mapCastle && _mapCastle->IsHacked()) _buffRes.push_back("map_icon_hacker.png");
  }
  // The row gets its length first, so that there is a child for each name: both afflictions give
  // items 0 and 1, none gives an empty row.
  _buffContent->EnsureSize<BuffItem>(int(_buffRes.size()));
  for (size_t i = 0; i < _buffRes.size(); ++i)
    if (auto item = _buffContent->GetChild<BuffItem>(int(i))) item->SetData(_buffRes[i]);
}

void UI3DIronBloodStateTime::OnInit() {
  MapHeadWidget::OnInit();
  Bind(_timeArea, "TimeArea");
  Bind(_timeTxt, "e_txt_time");
  AutoClose = false;
}

void UI3DIronBloodStateTime::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _mapCastle = ObjectOf<MapCastle>(param);
  if (!_mapCastle) VlkGame::D::Error("[UI3DIronBloodStateTime.OnShow] invalid param!");
  RefreshAll();
}

void UI3DIronBloodStateTime::OnHide() {
  _mapCastle = nullptr;
  _timeTxt->Stop();
  MapHeadWidget::OnHide();
}

void UI3DIronBloodStateTime::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  // Other changes return before the Stop, so they leave a running countdown alone.
  if (!(dataDirtyMask & DataRefreshedBitFlag::StateChanged)) return;
  _timeTxt->Stop();
  bool shielded = _mapCastle && _mapCastle->IsProtect();
  _timeArea->Visible(shielded);
  if (!shielded) return;
  const double end = double(_mapCastle->GetStateEndTime(Message::CastleState::CastleSt_Protect));
  _timeTxt->ShowFormat = Lang::Get("IB_ProtectTime");
  // End time and server clock are in milliseconds, and the fraction of a second is cut off: 61,900
  // ms left start the countdown at 61.
  _timeTxt->StartRun(std::trunc((end - double(TimeMod::Inst().GetServerTimeMS())) / 1000),
                     Opt::HourValid | Opt::MinuteValid | Opt::SecondValid);
}

}  // namespace SlgGame
