/*
 * Fills the label over a famous city from its state and the stage of its war. ShowOpenCity sets
 * the name and the help button, then picks at most one of four blocks through ShowWait,
 * ShowContest or ShowControl. They only store the choice in block_; OnViewDist makes that block
 * visible nearby and the declaration mark visible from afar. HideAll clears the choice, and with
 * it the running texts and the bar. Clicks read the city's component afresh, and the help tips
 * listen for touches only while they are open.
 */
#include "worldmap/objects/heads/cities/UI3DHeadCityCenter.h"

#include "config/tables/TableFamousCity_Main.h"
#include "config/tables/TableFamousCity_Param.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/D.h"
#include "facade/Territory.h"
#include "facade/Touch.h"
#include "game/Profiles.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "messages/game/map_objects.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/components/buildings/CityComponents.h"
#include "worldmap/objects/hooks/MapMainFix.h"

using Opt = VlkGame::ECountDownOpt;

namespace SlgGame {
namespace {

enum { kLocked, kProtected, kContested };
// Stages 0, 1 and 7 have no name here, and ShowContest picks no block for them.
enum { kBoss = 2, kPower, kControl, kControlProtection, kSettlement, kReconnection = 8 };
// One second less than 366 days, which is 31622399 seconds.
constexpr int64_t kLongestLock = 366 * 86400 - 1;

}  // namespace

void UI3DHeadCityCenter::OnInit() {
  CityPanel::OnInit();
  Bind(m_Protect, "e_Protect");
  Bind(m_TxtOccupy, "e_TxtOccupy");
  Bind(m_LayoutHelp, "e_LayoutHelp");
  Bind(m_BtnHelp, "e_BtnHelp");
  Bind(m_Tips, "e_Tips");
  Bind(m_Txt_BlackList, "e_Txt_BlackList");
  Bind(m_TxtTime, "e_TxtTime");
  Bind(m_Boss_OLD, "e_boss_OLD");
  Bind(m_ImgBoss_OLD, "e_ImgBoss_OLD");
  Bind(m_TxtBoss_OLD, "e_TxtBoss_OLD");
  Bind(m_Power, "e_power");
  Bind(m_TxtPower, "e_TxtPower");
  Bind(m_CommonJindutiao, "e_CommonJindutiao");
  Bind(m_TxtPowerTime, "e_TxtPowerTime");
  Bind(m_Imgpower, "e_Imgpower");
  Bind(m_Def, "e_def");
  Bind(m_TxtDef, "e_TxtDef");
  Bind(m_CommonJindutiaoGreen, "e_CommonJindutiaoGreen");
  Bind(m_CommonJindutiaoRed, "e_CommonJindutiaoRed");
  Bind(m_TxtDefTime, "e_TxtDefTime");
  Bind(m_Imgdef, "e_Imgdef");
  Bind(m_BaseInfo, "BaseInfo");
  Bind(m_ImgBackName, "ImgBackName");
  Bind(m_ImgBackLv, "e_ImgBackLv");
  Bind(m_TxtLv, "e_TxtLv");
  Bind(m_ImgMAX, "e_ImgMAX");
  Bind(m_ItemDeclare, "ItemDeclare");
  Bind(m_Img_declare, "e_Img_declare");
  Bind(m_Img_add, "e_img_add");

  auto rules = TableMain::TableFamousCity_Param::array();
  // Minutes become seconds: 30 in the table gives 1800. Without a row the limit stays 0 and the
  // error is logged.
  if (!rules.empty() && rules[0]) m_MaxSecond = int64_t(rules[0]->CompletelyControlTime) * 60;
  else VlkGame::D::Error("[UI3DHeadCityCenter.OnInit] FamousCity_Param has no row");
  m_CommonJindutiaoGreen->MaxValue(float(m_MaxSecond));
  m_CommonJindutiaoRed->MaxValue(float(m_MaxSecond));
  m_Img_declare->AddClickCallBack({this, &UI3DHeadCityCenter::OnDeclareClick});
  m_BtnHelp->AddClickCallBack({this, &UI3DHeadCityCenter::OnHelpClick});
  m_ImgBackName->AddClickCallBack({this, &UI3DHeadCityCenter::OnNameClick});
  m_Txt_BlackList->SetLanguageKey("FamousCity_Map_ProtectTips");
}

void UI3DHeadCityCenter::OnHide() {
  CityPanel::OnHide();
  // Also ends the touch subscription, which would otherwise outlive the visible label.
  ShowTips(false);
}

void UI3DHeadCityCenter::OnRefresh(uint64_t dataDirtyMask) {
  CityPanel::OnRefresh(dataDirtyMask);
  if (!mapCity) return;
  // The centre city shows the MAX image in place of the level's background.
  m_ImgBackLv->Visible(!mapCity->IsCenterCity());
  m_ImgMAX->Visible(mapCity->IsCenterCity());
  if (mapCity->CityPosCfg()) m_TxtLv->Text(host::ToText(mapCity->CityPosCfg()->Level));
}

// Null both without a city and for a city without this component, so callers need a single check.
const MapObjFamousCityInfoComponent* UI3DHeadCityCenter::WarOfCity() const {
  return mapCity ? mapCity->GetComponent<War>() : nullptr;
}

void UI3DHeadCityCenter::HideAll() {
  _isVisibleDeclareImg = false;
  // With no block chosen, OnViewDist hides all four.
  block_ = nullptr;
  m_Img_add->Visible(false);
  m_BtnHelp->Visible(false);
  for (const CountDown& time : {m_TxtDefTime, m_TxtTime, m_TxtPowerTime}) time->StopAndSetText("");
  ticking_.Stop();
}

void UI3DHeadCityCenter::OnViewDist(bool far, float) {
  // Compares handles, so at most the chosen block is shown, and none when block_ is null.
  for (const Node& block : {m_Protect, m_Boss_OLD, m_Power, m_Def}) block->Visible(block == block_ && !far);
  // The opposite of the blocks: the mark of a declaration appears only from afar.
  m_ItemDeclare->Visible(_isVisibleDeclareImg && far);
}

void UI3DHeadCityCenter::ShowOpenCity(const MapCity& city) {
  const War* war = WarOfCity();
  if (!war) return ShowName(Side::Nobody);
  // The occupier comes first, then an alliance that has given the city up. If that was the
  // player's own alliance, the city is shown as nobody's.
  if (war->OccupyId() >= 1) ShowName(IsMine(war->OccupyId()) ? Side::Friend : Side::Foe, &war->OccupyNick());
  else if (war->OccupyGiveUpId() >= 1 && !IsMine(war->OccupyGiveUpId())) ShowName(Side::Foe, &war->OccupyGiveUpNick());
  else ShowName(Side::Nobody);

  // Help is offered under protection, and in a contest only during the reconnection stage.
  m_BtnHelp->Visible(city.OpenProtect() || (city.State() == kContested && city.SubState() == kReconnection));
  bool weDeclared = std::ranges::any_of(war->DeclareList(), [](const auto* one) { return IsMine(one->AllianceId()); });
  if (city.State() == kLocked) {
    ShowWait(Lang::Get("FamousCity_3DFamousCityName_LockTime"), war->StateEndTime());
    // Must follow ShowWait, which sets block_. A lock that is over, or that has 366 days or more
    // to run, shows no block at all.
    if (int64_t left = SecondsUntil(war->StateEndTime()); left < 1 || left > kLongestLock) block_ = nullptr;
  } else if (city.State() == kProtected) {
    // The addition goes into the format, so it stands behind the running time, as in "{0} +6h". It
    // only labels the time; the end itself is not moved here.
    bool extended = war->OpenProtect() && !MapMainFix::Ask(Facade::Territory::IsOpenFamousRuleChange);
    ShowWait(Lang::Get("FamousCity_Reconnect_Time"), war->StateEndTime(), "{0}" + (extended ? Coloured(" +6h", Side::Foe) : ""));
    // Under protection only a declaration of the player's own alliance is marked, while a contest
    // marks any.
    _isVisibleDeclareImg = weDeclared;
    m_Img_declare->Sprite("Map_btn_xuanzhan02.png");
  } else if (city.State() == kContested) {
    _isVisibleDeclareImg = !war->DeclareList().empty();
    // One mark stands for all declarations; the plus says that there are more than one.
    m_Img_add->Visible(war->DeclareList().size() > 1);
    m_Img_declare->Sprite(weDeclared ? "Map_btn_xuanzhan02.png" : "Map_btn_xuanzhan03.png");
    ShowContest(city, *war);
  }
}

// Shared by the lock, the protection and three stages of the contest, which all use the same block
// and differ only in text, end and format.
void UI3DHeadCityCenter::ShowWait(const std::string& text, int64_t until, const std::string& format) {
  block_ = m_Protect;
  m_TxtOccupy->Text(text);
  m_TxtTime->ShowFormat = format;
  m_TxtTime->StartRun(double(SecondsUntil(until)));
}

void UI3DHeadCityCenter::ShowContest(const MapCity& city, const War& war) {
  const auto* row = city.CityPosCfg();
  // Gives an empty text when nobody controls the city, so the countdown is then shown without a
  // name.
  auto controller = [&](const char* key) {
    return war.ControlId() > 0
               ? Coloured(Lang::Get(key, host::AsWritten(war.ControlNick())), IsMine(war.ControlId()) ? Side::Friend : Side::Foe)
               : "";
  };
  switch (city.SubState()) {
    case kBoss: {
      // The last two digits are dropped to get the template's key: 120305 gives 1203. Without a
      // row or a template the icon's name is empty.
      const auto* boss = row ? TableMain::TableMonster_Template::Get(row->BossDeployId / 100) : nullptr;
      block_ = m_Boss_OLD;
      m_TxtBoss_OLD->Text(Lang::Get("FamousCity_3DInteraction_BossStage"));
      return m_ImgBoss_OLD->Show(boss ? std::string_view(boss->icon) : "");
    }
    case kPower: {
      // Without a row the goal is 0, and the text then reads like "1200/0" instead of "1200/5000".
      int needed = row ? row->NeedPower : 0;
      block_ = m_Power;
      m_TxtPower->Text(Lang::Get("FamousCity_3DFamousCityName_PowerStage"));
      m_CommonJindutiao->MaxValue(float(needed));
      m_CommonJindutiao->Value(float(war.CityPower()));
      return m_TxtPowerTime->Text(host::Format("{0}/{1}", war.CityPower(), needed));
    }
    case kControl: return ShowControl(war);
    case kControlProtection: return ShowWait(controller("FamousCity_3DFamousCityName_ComtrolProtection"), war.SubStateEndTime());
    case kSettlement: return ShowWait(controller("FamousCity_3DFamousCityName_OverLimitSettlement"), war.SubStateEndTime());
    case kReconnection: return ShowWait(Lang::Get("FamousCity_Reconnect_Time"), war.SubStateEndTime());
  }
}

void UI3DHeadCityCenter::ShowControl(const War& war) {
  bool ours = IsMine(war.ControlId());
  // ControlTime is the moment at which the hold will be complete, so this is the time still to go.
  int64_t left = SecondsUntil(war.ControlTime());
  if (left < 1) {
    // The player is asked to garrison when his alliance controls the city, or when it occupies the
    // city and nobody controls it. Otherwise the text is the one about occupying.
    bool garrison = ours || (IsMine(war.OccupyId()) && war.ControlId() < 1);
    block_ = m_Protect;
    return m_TxtOccupy->Text(
        Lang::Get(garrison ? "FamousCity_3DFamousCityName_GoPlayerGarrison" : "FamousCity_3DFamousCityName_OccupyCity"));
  }
  block_ = m_Def;
  (ours ? m_CommonJindutiaoRed : m_CommonJindutiaoGreen)->Visible(false);
  // The bar gets the end and the whole span. With 1800 seconds needed and 600 left, 1200 of them
  // have been held. The other colour is hidden first, since the controller may have changed sides.
  ticking_.Run(ours ? m_CommonJindutiaoGreen : m_CommonJindutiaoRed, war.ControlTime(), m_MaxSecond,
               {m_TxtDefTime, &VlkGame::GameCountDown::Stop});
  m_TxtDef->Text(Coloured(Lang::Get("FamousCity_3DFamousCityName_DefTips", host::AsWritten(war.ControlNick())),
                          ours ? Side::Friend : Side::Foe));
  m_TxtDefTime->ShowFormat = Lang::Get("FamousCity_3DFamousCityName_DefTips2");
  // Set before the start, so that even a very short count clears its text at the end.
  m_TxtDefTime->SetEndCallBack({this, [this] { m_TxtDefTime->StopAndSetText(""); }});
  m_TxtDefTime->StartRun(double(left), Opt::MinuteValid | Opt::SecondValid);
}

void UI3DHeadCityCenter::OnDeclareClick(GameObject*) {
  const War* war = WarOfCity();
  // A war that was found also proves that mapCity is set, which the loop below relies on.
  if (!war || war->DeclareList().empty()) return;
  Facade::Territory::Declarations shown;
  // A contest lists every declaration. In other states only the player's own alliance is passed
  // on, in line with the mark shown there.
  for (const auto* one : war->DeclareList())
    if (mapCity->State() == kContested || IsMine(one->AllianceId())) shown.push_back(one);
  Facade::Territory::OnViewDeclareAllianceClick(shown, m_Img_declare->Widget());
}

// Moves the view to the city at the default distance. The profile and the hook may both be unset,
// and the click then does nothing.
void UI3DHeadCityCenter::OnNameClick(GameObject*) {
  if (mapCity && ZoomProfiles::Default && MapMainFix::ViewPosWithDist)
    MapMainFix::ViewPosWithDist(mapCity->Position(), ZoomProfiles::Default->DefaultDistAfterExitHome, nullptr, -1, -1);
}

void UI3DHeadCityCenter::OnHelpClick(GameObject*) { ShowTips(!m_Tips->Visible()); }

// A touch on the button is left to its click, which would else open the tips again.
void UI3DHeadCityCenter::OnTouch(int x, int y) {
  // A hidden button can't take the touch, so it counts as none and any touch closes the tips.
  host::RectTransform* button = m_BtnHelp->VisibleInHierarchy() ? m_BtnHelp->Widget() : nullptr;
  if (!button || !button->Canvas() || !button->Contains(Vec2(x, y), button->Canvas()->EventCamera())) ShowTips(false);
}

void UI3DHeadCityCenter::ShowTips(bool show) {
  m_Tips->Visible(show);
  // Removed before it is added, so that showing the tips twice leaves one subscription and not
  // two.
  Facade::Touch::OnSingleTouchBeginIgnoreUI -= {this, &UI3DHeadCityCenter::OnTouch};
  if (show) Facade::Touch::OnSingleTouchBeginIgnoreUI += {this, &UI3DHeadCityCenter::OnTouch};
}

}  // namespace SlgGame
