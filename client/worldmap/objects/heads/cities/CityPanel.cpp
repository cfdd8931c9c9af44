/*
 * Holds what the panels over cities share. Each refresh hides everything, then hands an open city
 * to the subclass's ShowOpenCity or, for one not yet open, writes the name and holder itself. The
 * ticking bar outlives these redraws and remembers the end it waits for, which is how it tells a
 * new wait from one already reported.
 */
#include "worldmap/objects/heads/cities/CityPanel.h"

#include "config/tables/TableFamousCity_Main.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/UI.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using VlkGame::TimerMod;

namespace SlgGame {

void CityPanel::TickingBar::Run(Bar bar, int64_t end, int64_t full, Func<void> onFull) {
  bar->Visible(true);
  bar->Value(float(full - SecondsUntil(end)));
  // An awaited end may have passed while the bar was hidden; it still gets its tick and so its
  // callback.
  const bool awaited = end == end_;
  if (SecondsUntil(end) <= 0 && !awaited) return;  // it was full before anybody watched, or has been told
  bar_ = std::move(bar);
  end_ = end;
  full_ = full;
  onFull_ = std::move(onFull);
  TimerMod::SetTimeInterval({this, &TickingBar::Tick}, 1);
}

void CityPanel::TickingBar::Stop() {
  // end_ is kept, so that a redraw can take up the same wait. A second Stop finds no bar and does
  // nothing.
  if (std::exchange(bar_, nullptr)) TimerMod::RemoveTimeaction({this, &TickingBar::Tick});
}

void CityPanel::TickingBar::Tick() {
  if (!bar_) return;
  // By the clock: ticks come a little late each time, and none while the game sleeps.
  int64_t left = SecondsUntil(end_);
  bar_->Value(float(full_ - left));
  if (left <= 0) {
    Stop();
    // Forgetting the end marks it as told: a later Run with the same end just draws the full bar.
    end_ = 0;
    onFull_();
  }
}

// Id 0 means no alliance. Without the first test, a player who has none would own every city that
// nobody holds.
bool CityPanel::IsMine(int64_t allianceId) { return allianceId >= 1 && allianceId == PlayerBaseDataMain::Inst().AllianceId; }

std::string CityPanel::Coloured(const std::string& text, Side side) {
  if (side == Side::Nobody) return text;
  return MapUtils::ParseColorText(
      text, side == Side::Friend ? GameConst::STR_COLOR_TIP_BLUE_COMMON : GameConst::STR_COLOR_CASTLE_NAME_RED);
}

void CityPanel::OnInit() {
  MapHeadWidget::OnInit();
  AutoClose = false;
  CanCenterOffset = IsCanScale = true;
  // Kept for cities that bring no offsets of their own, since OnRefresh overwrites Offsets.
  ownOffsets_ = Offsets;
  Bind(m_TxtName, "e_TxtName");
}

void CityPanel::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  mapCity = ObjectOf<MapCity>(param);
  Listen(Facade::UI::ChangeMyAllianceRefreshCityData, {this, &CityPanel::RefreshAll});
  Watch(ViewLodDist(2));
}

void CityPanel::OnHide() {
  MapHeadWidget::OnHide();
  HideAll();
  mapCity = nullptr;
}

void CityPanel::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  if (!Parameter.has_value())
    return VlkGame::D::Error("[UI3DCityBuildingBubble.OnDataRefresh] param is not valid UI3DCityBuildingBubble");
  mapCity = ObjectOf<MapCity>(Parameter);
  if (!mapCity) return;
  ByLod offsets = mapCity->LodUIOffset();
  // Copied into a member, so that Offsets is built on storage that lasts as long as the panel.
  cityOffsets_.assign(offsets.begin(), offsets.end());
  Offsets = cityOffsets_.empty() ? ownOffsets_ : ByLod(cityOffsets_);

  HideAll();
  // A negative state means that the city is not open yet. Its holder then comes from the UI
  // facade, and an alliance id of 0 counts as nobody.
  if (mapCity->State() >= 0) {
    ShowOpenCity(*mapCity);
  } else if (auto holder = MapMainFix::Ask(Facade::UI::GetOccupyMapCityStyleData, mapCity->id); holder && holder->allianceId > 0) {
    ShowName(IsMine(holder->allianceId) ? Side::Friend : Side::Foe, &holder->nick);
  } else {
    ShowName(Side::Nobody);
  }
  // Comes last, because the drawing above may have shown parts that must be hidden at the present
  // distance.
  OnViewDist(IsBeyond(2), ViewLodDist(2));
}

void CityPanel::ShowName(Side side, const std::string* nick) {
  const auto* row = mapCity->CityPosCfg();
  // A nick "US" over the city Ford gives "[US]Ford". AsWritten keeps a nick from being read as
  // markup, and without a config row the name is left empty.
  m_TxtName->Text((nick ? "[" + host::AsWritten(*nick) + "]" : "") + (row ? Lang::Get(row->Name) : ""));
  // OnInit here binds only the name label, so a subclass must have bound this image before the
  // first refresh.
  m_ImgBackName->Sprite(side == Side::Friend ? "Map_bg_blue.png" : side == Side::Foe ? "Map_bg_red.png" : "Map_bg_grey.png");
}

}  // namespace SlgGame
