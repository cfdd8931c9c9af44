/*
 * Draws the labels over the royal city and its towers: who holds them, from which server, and how
 * long the war's present stage lasts. ShowOpenCity reads the city's component, hands the holder to
 * ShowHolder and records in flags what the state lets be seen. OnViewDist joins those flags with
 * the camera distance, so a block shows only when both agree. HideAll puts flags, texts and bars
 * back to a neutral start, so that nothing of one state stays in the next. Times are in seconds;
 * hours from the table are converted in OnInit.
 */
#include "worldmap/objects/heads/cities/RoyalPanels.h"

#include "config/tables/TableRoyalCity_Param.h"
#include "engine/core/TimerMod.h"
#include "facade/Territory.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/components/buildings/CityComponents.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using Opt = VlkGame::ECountDownOpt;
using Rules = SlgGame::TableMain::TableRoyalCity_Param;

namespace SlgGame {
namespace {

enum { kNotBegun, kWaiting, kAtWar };
enum { kOccupation = 2, kAfterFight };
// Both are in seconds; the pause of four days is 345600.
constexpr int64_t kHour = 3600, kPause = 4 * 24 * kHour;
constexpr const char* kBeginsIn = "UI_3DInteraction_RoyalCity_StarTime";

bool ServersAtWar() { return MapMainFix::Ask(Facade::Territory::IsCrossServiceRoyalCityActivityOpen); }
bool IsOurServer(int32_t serverId) { return serverId == PlayerBaseDataMain::Inst().DestServerId; }
void TellOccupied() { Facade::Territory::OnRefreshSCOpenCSKingSystemMainUI(); }

}  // namespace

void RoyalPanel::OnInit() {
  CityPanel::OnInit();
  Bind(m_Service, "e_Service");
  Bind(m_TxtService, "e_TxtService");
}

// Picks the colour of a text, not of the name. In a war between servers another alliance of the
// player's server counts as nobody here, while ShowHolder calls it a friend.
CityPanel::Side RoyalPanel::TextSide(int64_t allianceId, int32_t serverId) {
  return IsMine(allianceId) ? Side::Friend : ServersAtWar() && IsOurServer(serverId) ? Side::Nobody : Side::Foe;
}

void RoyalPanel::HideAll() { m_Service->Visible(false); }

void RoyalPanel::ShowHolder(int64_t allianceId, int32_t serverId, const std::string* nick) {
  // An id below 1 means no holder, so there is no server to name either.
  if (allianceId < 1) return ShowName(Side::Nobody);
  const auto& player = PlayerBaseDataMain::Inst();
  bool friendlyServer = (ServersAtWar() || player.InCrossServer() || player.InWatchServer()) && IsOurServer(serverId);
  ShowName(IsMine(allianceId) || friendlyServer ? Side::Friend : Side::Foe, nick);
  // The server is named only for a holder from elsewhere. Nothing is hidden here for the others;
  // that is left to HideAll.
  if (IsOurServer(serverId)) return;
  m_Service->Visible(true);
  m_TxtService->Text(MapMainFix::Ask(Facade::Territory::GetServerName, serverId));
}

void UI3DRoyalCityCenter::OnInit() {
  RoyalPanel::OnInit();
  Bind(m_Occupy, "e_occupy");
  Bind(m_TxtUnion, "e_TxtUnion");
  Bind(m_ImgBackName, "e_ImgBackName");
  Bind(m_Img, "e_Img");
  Bind(m_Lod4Img, "e_Lod4Img");
  Bind(m_State, "e_State");
  Bind(m_ImgTime, "e_imgTime");
  Bind(m_TxtOccupy, "e_TxtOccupy");
  // Hours become seconds: 8 in the table gives 28800. An empty table leaves the limit at 0.
  if (auto rows = Rules::array(); !rows.empty() && rows[0]) m_MaxSecond = rows[0]->ContinuousOccupationTime * kHour;
  // An offset, also from hours, that is later added to the end of a state: 20 gives 72000.
  if (const auto* row = Rules::Get(1)) _startTime = row->FightStartTime * kHour;
  // The first pair spells out its type, which lets the other braces be read as the same type.
  for (auto [progress, colour] : {std::pair{&green_, "Green"}, {&blue_, "Blue"}, {&red_, "Red"}}) {
    Bind(progress->bar, std::string("e_CommonJindutiao") + colour);
    Bind(progress->time, std::string("e_TxtPowerTime") + colour);
    progress->bar->MaxValue(float(m_MaxSecond));
  }
}

void UI3DRoyalCityCenter::OnShow(const std::any& param) {
  RoyalPanel::OnShow(param);
  Watch(ViewLodDist(5));
}

void UI3DRoyalCityCenter::OnRefresh(uint64_t dataDirtyMask) {
  RoyalPanel::OnRefresh(dataDirtyMask);
  m_Lod4Img->Visible(IsBeyond(5));
}

void UI3DRoyalCityCenter::OnViewDist(bool far, float distance) {
  // Decides which level the call is about by the nearer one. With level 2 at 100 and level 5 at
  // 400, a distance of 390 touches only m_Lod4Img; a tie goes to the blocks below.
  if (std::abs(distance - ViewLodDist(5)) < std::abs(distance - ViewLodDist(2))) return m_Lod4Img->Visible(far);
  m_Occupy->Visible(_isOccupyVisible && !far);
  m_State->Visible(_isStateVisible && !far);
}

void UI3DRoyalCityCenter::HideAll() {
  RoyalPanel::HideAll();
  _isOccupyVisible = _isStateVisible = false;
  // ShowOpenCity hides this image before the war has begun, so it must come back for the other
  // states.
  m_ImgTime->Visible(true);
  m_TxtOccupy->StopAndSetText("");
  for (const Progress* progress : {&green_, &blue_, &red_}) {
    progress->bar->Visible(false);
    progress->time->StopAndSetText("");
  }
  // Otherwise a bar started for the last holder could go on ticking under the new one.
  ticking_.Stop();
}

void UI3DRoyalCityCenter::ShowOpenCity(const MapCity& city) {
  const War* war = city.GetComponent<War>();
  if (!war) return ShowName(Side::Nobody);
  // An occupier goes before one who merely controls the city.
  if (war->OccupyId() >= 1) ShowHolder(war->OccupyId(), war->OccupyAlncServerId(), &war->OccupyNick());
  else ShowHolder(war->ControlId(), war->ControlAlncServerId(), &war->ControlNick());

  int stage = city.SubState();
  // Within the war only stages 0 to 3 have a text; in a later one the holder's name stands alone.
  _isStateVisible = city.State() < kAtWar || (city.State() == kAtWar && stage >= 0 && stage <= kAfterFight);
  if (!_isStateVisible) return;
  if (city.State() == kNotBegun) {
    m_ImgTime->Visible(false);
    m_TxtOccupy->Text(m_TxtOccupy->ShowFormat = Lang::Get("UI_3DInteraction_RoyalCity_State0"));
  } else if (city.State() == kWaiting) {
    m_TxtOccupy->ShowFormat = Lang::Get(kBeginsIn);
    // The end of the state is only the base. With an offset of 20 hours the count runs to 72000
    // seconds after it.
    m_TxtOccupy->StartRun(double(SecondsUntil(war->StateEndTime() + _startTime)));
  } else if (stage == kOccupation) {
    CountTo(war->SubStateEndTime(), "UI_3DInteraction_RoyalCity_EndTime");
    ShowOccupation(*war);
  } else {
    // After the fight the offset and the pause are both added: with 20 hours, 72000 + 345600 =
    // 417600 seconds past the stage's end. The earlier stages count to their own end.
    CountTo(war->SubStateEndTime() + (stage == kAfterFight ? _startTime + kPause : 0), kBeginsIn);
  }
}

void UI3DRoyalCityCenter::CountTo(int64_t end, const char* key) {
  // A moment already past starts no countdown and leaves the text as it was.
  if (SecondsUntil(end) <= 0) return;
  m_TxtOccupy->ShowFormat = Lang::Get(key);
  m_TxtOccupy->StartRun(double(SecondsUntil(end)));
}

void UI3DRoyalCityCenter::ShowOccupation(const War& war) {
  // Set before the return for a missing bar, so a holder without one still has his name shown.
  _isOccupyVisible = war.ControlId() > 0;
  if (!_isOccupyVisible) return;
  Side side = TextSide(war.ControlId(), war.ControlAlncServerId());
  m_TxtUnion->Text(Coloured(Lang::Get("FamousCity_3DFamousCityName_DefTips", host::AsWritten(war.ControlNick())), side));

  // No bar for a holder who can't finish before the war does.
  int64_t held = -SecondsUntil(war.ControlTime()), missing = m_MaxSecond - held;
  // ControlTime is when the hold began. With 28800 needed and 10800 held, 18000 are missing, so a
  // war that ends in 14400 gets no bar. A tie is too late as well, and a hold that begins in the
  // future is skipped.
  if (held < 0 || missing >= SecondsUntil(war.SubStateEndTime())) return;
  const auto& [bar, time] = side == Side::Friend ? green_ : side == Side::Foe ? red_ : blue_;
  // The callback may run after this method has returned, so it keeps its own copy of the
  // countdown's handle.
  ticking_.Run(bar, war.ControlTime() + m_MaxSecond, m_MaxSecond, [time = time] {
    time->Stop();
    VlkGame::TimerMod::SetTimeout(TellOccupied, 1);
  });
  // The bar has been handed over by now; only the countdown is left out when nothing is missing.
  if (missing <= 0) return;
  time->ShowFormat = Lang::Get("FamousCity_3DFamousCityName_DefTips2");
  time->StartRun(double(missing), Opt::HourValid | Opt::MinuteValid | Opt::SecondValid);
}

void UI3DRoyalCityTowerCenter::OnInit() {
  RoyalPanel::OnInit();
  Bind(m_Content, "e_Content");
  Bind(m_StateArea, "e_StateArea");
  Bind(m_TxtTime, "e_txtTime");
  Bind(m_ImgBackName, "e_ImgNameBg");
}

void UI3DRoyalCityTowerCenter::HideAll() {
  RoyalPanel::HideAll();
  _isVisible = false;
}

void UI3DRoyalCityTowerCenter::OnViewDist(bool far, float) { m_Content->Visible(_isVisible && !far); }

void UI3DRoyalCityTowerCenter::ShowOpenCity(const MapCity& city) {
  const auto* tower = city.GetComponent<MapObjRoyalCityTowerInfoComponent>();
  if (!tower) return ShowName(Side::Nobody);
  ShowHolder(tower->ControlId(), tower->ControlAlncServerId(), nullptr);
  // The holder's name above is set in every state, the line below it only in the occupation stage.
  _isVisible = city.State() == kAtWar && city.SubState() == kOccupation;
  if (!_isVisible) return;
  // The countdown control serves as a plain label here: it is stopped and given a fixed text.
  m_TxtTime->StopAndSetText(tower->ControlId() < 1 ? Lang::Get("UI_3DInteraction_RoyalCityPylon_NoOccupy")
                                                   : Coloured(Lang::Get("UI_3DInteraction_RoyalCityPylon_OccupyTime",
                                                                        host::AsWritten(tower->ControlNick())),
                                                              TextSide(tower->ControlId(), tower->ControlAlncServerId())));
}

}  // namespace SlgGame
