/*
 * Draws the plates over monsters and keeps them in step with data and zoom. OnInit binds the parts
 * by path, OnShow takes the monster from its param, OnRefresh writes texts and pictures from the
 * monster and its config rows, and OnViewDist switches parts between near and far. MonsterPlate
 * sets the shared monster in OnShow and drops it in OnHide, so the refresh and distance code
 * leaves early while it is null. A plate can be used again for another monster, so whatever the
 * last one left behind has to be overwritten or reset.
 */
#include "worldmap/objects/heads/plates/MonsterPlates.h"

#include "config/tables/TableMonster_Deploy.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/D.h"
#include "game/GameState.h"
#include "game/Profiles.h"
#include "host/base/Numbers.h"
#include "host/base/Text.h"
#include "localization/Lang.h"
#include "ui/framework/UIUtils.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

using Bit = SlgGame::DataRefreshedBitFlag;
using Opt = VlkGame::ECountDownOpt;
using VlkGame::GameCountDown;

namespace SlgGame {
namespace {

using enum eMonsterType;

constexpr int kClock = Opt::HourValid | Opt::MinuteValid | Opt::SecondValid;
constexpr int kInvading = 1;

// Width and height, such as "40#30" or "40,30".
std::optional<host::Vec2> SizeIn(std::string_view text) {
  // The first character that is neither digit nor dot is the separator: in "40#30" it sits at 2,
  // which gives "40" and "30". Text without one, such as "40", has no size.
  size_t gap = text.find_first_not_of("0123456789.");
  if (gap == text.npos) return {};
  auto width = host::ParseNumber<float>(text.substr(0, gap)), height = host::ParseNumber<float>(text.substr(gap + 1));
  // The width's text holds just digits and dots, so it cannot spell "inf" or "nan". The height's
  // text is whatever follows the separator, hence the extra test.
  return width && height && std::isfinite(*height) ? std::optional(host::Vec2(*width, *height)) : std::nullopt;
}

std::string RowName(const MapMonster& monster) {
  return monster.MonsterTemplateCfg() ? Lang::Get(monster.MonsterTemplateCfg()->LangMonsterName) : "";
}

// There, nothing of a monster's plate is left from afar.
bool InBloodBattle() { return GameState::SceneState() == ESceneState::BloodBattle; }

}  // namespace

void MonsterPlate::OnInit() {
  MapHeadWidget::OnInit();
  AutoClose = false;
  UseScaleRange();
}

// An object of another kind leaves the monster null and logs an error. The plate still exists
// then, so derived classes must test _mapMonster before they read it.
void MonsterPlate::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  _mapMonster = ObjectOf<MapMonster>(param);
  if (!_mapMonster) VlkGame::D::Error("{0}  [UI3DHeadMonsterName.OnShow] Param is not a valid MapMonster!!", Describe(param));
}

void MonsterPlate::OnHide() {
  MapHeadWidget::OnHide();
  _mapMonster = nullptr;
}

void MonsterLevelPlate::BindLevel(std::string_view id) {
  Bind(_Level, id);
  // Kept once at binding, before ShowLevel changes the size for a monster.
  if (_Level->Widget()) levelSize_ = _Level->Widget()->SizeDelta();
}

void MonsterLevelPlate::ShowLevel() {
  if (const auto* row = _mapMonster->MonsterTemplateCfg()) {
    _Level->Visible(row->IsShowLv);
    UIUtils::SetLabelColorByStr(*_Level, std::string(row->LvColor));
    // A reused plate may still have the last monster's size, so a row without a readable one goes
    // back to the size kept by BindLevel.
    if (_Level->Widget()) _Level->Widget()->SizeDelta(SizeIn(row->LodIconSize).value_or(levelSize_));
    _imgLodIcon->Show(row->smallAsset);
  }
  _Level->Text(host::ToText(_mapMonster->Level()));
}

void MonsterLevelPlate::ShowName() {
  // The label is emptied for a nameless monster, or it would go on showing the name written
  // before.
  if (_mapMonster->MonsterName().empty()) _Name_txt->Text("");
  else _Name_txt->SetLanguageKey(_mapMonster->MonsterName());
}

// Not a number or infinity, as a division by a total of 0 would give, counts as no life. The
// percentage is cut, not rounded: 1 of 3 alive shows 33%, and 0.999 shows 99%.
void MonsterLevelPlate::ShowLife() {
  float life = _mapMonster->HPProgress();
  if (!std::isfinite(life)) life = 0;
  hpProgress->Value(life);
  hpProgressValue->Text(host::Format("{0}%", host::Truncate(life * 100)));
}

bool MonsterLevelPlate::HasLifebar() const {
  return _mapMonster->MonsterDeployCfg() && _mapMonster->MonsterDeployCfg()->LifebarType == 1;
}

void UI3DHeadMonsterName::OnInit() {
  MonsterLevelPlate::OnInit();
  Bind(_QualityImage, "Root:Imgmark");
  Bind(nameRoot, "Root:Imgmark:e_ImgNameBg");
  Bind(_Name_txt, "Root:Imgmark:e_ImgNameBg:TxtName");
  BindLevel("Root:Imgmark:Text");
  Bind(_imgBossBg, "Root:Imgmark:ImgBossBg");
  Bind(_imgLodIcon, "Root:LodIcon");
  Bind(hpProgressRoot, "Root:HpProgress");
  Bind(hpProgress, "Root:HpProgress:Hp");
  Bind(hpProgressValue, "Root:HpProgress:value");
  hpProgressRoot->Visible(false);
}

void UI3DHeadMonsterName::OnShow(const std::any& param) {
  MonsterLevelPlate::OnShow(param);
  // Both flags may be left from the last monster; OnRefresh reads far_ and OnViewDist reads
  // showNameRoot.
  showNameRoot = far_ = false;
  hpProgressRoot->Visible(false);
  if (!_mapMonster) return;
  // Moves the plate down by half the model: a height of 4 gives -2. OnRefresh works it out again
  // from the current height.
  FollowOffset = Vec3(0, -0.5f * float(_mapMonster->ModelHeight()), 0);
  Watch(ViewLodDist(2));
}

bool UI3DHeadMonsterName::HasNameBoard() const {
  eMonsterType kind = _mapMonster->MonsterType();
  // World and city bosses have a name board for everyone, while the two GVE kinds have one just
  // for the alliance that owns them.
  if (kind != Type_GVECall && kind != Type_GVERefresh) return kind == Type_WorldBoss || kind == Type_CityBoss;
  int64_t mine = PlayerBaseDataMain::Inst().AllianceId;
  // A player without an alliance has an id below 1. Without the first test, 0 would match a
  // monster whose owner is 0 as well.
  return mine >= 1 && _mapMonster->GveData().OwnerAllianceId == mine;
}

void UI3DHeadMonsterName::OnRefresh(uint64_t dataDirtyMask) {
  MonsterLevelPlate::OnRefresh(dataDirtyMask);
  if (!_mapMonster) return;
  FollowOffset = Vec3(0, -0.5f * float(_mapMonster->ModelHeight()), 0);
  eMonsterType kind = _mapMonster->MonsterType();
  _imgBossBg->Visible(kind == Type_GVECall || kind == Type_GVERefresh || kind == Type_Boss || kind == Type_WorldBoss);
  ShowLevel();
  // Settled before the name is written, and kept for OnViewDist, which must not bring up a board
  // this monster lacks.
  showNameRoot = HasNameBoard();
  nameRoot->Visible(showNameRoot && !far_);
  if (showNameRoot) ShowName();
  if (const auto* row = _mapMonster->MonsterTemplateCfg()) {
    // A refresh can come while the view is far, so it repeats the distance rule; otherwise new
    // data would bring the image back in a blood battle. In other scenes the image stays from
    // afar.
    _QualityImage->Visible(row->IsShowLv && !(far_ && InBloodBattle()));
    if (row->IsShowLv) _QualityImage->Show(row->LvTexture);
    if (showNameRoot) nameRoot->Show(row->NameTexture);
  }
  if (dataDirtyMask & Bit::MapMonsterHpCountChanged && HasLifebar()) ShowLife();
}

void UI3DHeadMonsterName::OnViewDist(bool far, float) {
  if (!_mapMonster) return;
  far_ = far;
  _imgLodIcon->Visible(far && !InBloodBattle());
  const auto* row = _mapMonster->MonsterTemplateCfg();
  // Outside a blood battle distance leaves this image alone. Inside one it goes when far, and
  // comes back near only if the row shows a level.
  if (InBloodBattle() && (far || (row && row->IsShowLv))) _QualityImage->Visible(!far);
  if (showNameRoot) nameRoot->Visible(!far);
  // OnShow left the bar hidden, so this is where a monster with a life bar gets it, once the view
  // is near.
  if (HasLifebar()) hpProgressRoot->Visible(!far);
}

void UI3DHeadMonsterNameCityBoss::OnInit() {
  MonsterLevelPlate::OnInit();
  Bind(_Name_txt, "Root:BaseInfo:ImgBackName:e_TxtName");
  BindLevel("Root:BaseInfo:ImgBackName:ImgBackLv:e_TxtLv");
  Bind(_imgLodIcon, "Root:LodIcon");
  Bind(baseInfoRoot, "Root:BaseInfo");
  Bind(hpProgressRoot, "Root:HP");
  Bind(hpProgress, "Root:HP:e_CommonJindutiao");
  Bind(hpProgressValue, "Root:HP:e_CommonJindutiao:e_TxtHP");
  hpProgressRoot->Visible(true);
}

void UI3DHeadMonsterNameCityBoss::OnShow(const std::any& param) {
  MonsterLevelPlate::OnShow(param);
  // OnViewDist touches these two only for monsters with a life bar. Had the last one been hidden
  // from afar, a next one without such a bar would stay hidden without this reset.
  baseInfoRoot->Visible(true);
  hpProgressRoot->Visible(true);
  Watch(ViewLodDist(2));
}

void UI3DHeadMonsterNameCityBoss::OnRefresh(uint64_t dataDirtyMask) {
  MonsterLevelPlate::OnRefresh(dataDirtyMask);
  if (!_mapMonster) return;
  ShowLevel();
  ShowName();
  // Written without asking HasLifebar, since here the bar is shown from the start for every
  // monster.
  if (dataDirtyMask & Bit::MapMonsterHpCountChanged) ShowLife();
}

void UI3DHeadMonsterNameCityBoss::OnViewDist(bool far, float) {
  if (!_mapMonster) return;
  _imgLodIcon->Visible(far);
  if (HasLifebar()) {
    // Without a life bar both parts stay up at any distance, next to the far icon.
    baseInfoRoot->Visible(!far);
    hpProgressRoot->Visible(!far);
  }
}

void UI3DHeadMonsterBossInvadeName::OnInit() {
  MonsterPlate::OnInit();
  Bind(Image, "Image");
  Bind(ImgBackName, "Image:ImgBackName");
  Bind(_Name_txt, "Image:ImgBackName:e_TxtName");
  Bind(_Time_txt, "Image:ImgBackTime:e_TxtTime");
  Bind(ImgBackTime, "Image:ImgBackTime");
}

void UI3DHeadMonsterBossInvadeName::OnShow(const std::any& param) {
  MonsterPlate::OnShow(param);
  // Ties the end of the countdown to the hiding of the plate, so it does not run on for a monster
  // that has gone.
  UntilHide({_Time_txt, &GameCountDown::Stop});
  if (ZoomProfiles::Default) Watch(ZoomProfiles::Default->BuildingLevelHideDis);
}

void UI3DHeadMonsterBossInvadeName::OnRefresh(uint64_t dataDirtyMask) {
  MonsterPlate::OnRefresh(dataDirtyMask);
  if (!_mapMonster) return;
  // Stopped before anything is decided, so a refresh that finds no time left does not leave the
  // old countdown running.
  _Time_txt->Stop();
  eMonsterType kind = _mapMonster->MonsterType();
  bool named = kind != Type_BossInvadeOnlyShow && kind != Type_GuideMonster;
  ImgBackName->Visible(named);
  _Name_txt->Text(named ? RowName(*_mapMonster) : "");
  // A guide monster counts down to its death, the other kinds to the end of their progress.
  double left = kind == Type_GuideMonster ? double(SecondsUntil(_mapMonster->DieTime())) : double(_mapMonster->ProgressReachTime());
  // The two unnamed kinds need just time left; a named one must be invading too. With 30 seconds
  // left, a guide monster shows its clock in any state, a named boss only while its state is 1.
  bool counts = left > 0 && (!named || _mapMonster->BossInvadeState == kInvading);
  ImgBackTime->Visible(counts);
  if (counts) _Time_txt->StartRun(left, kClock);
}

void UI3DHeadMonsterBossInvadeName::OnViewDist(bool far, float) {
  if (_mapMonster) Image->Visible(!far);
}

void UI3DHeadMonsterBossInvadeRally::OnInit() {
  MonsterPlate::OnInit();
  Bind(ImgBackName, "Image:ImgBackName");
  Bind(_TxtName, "Image:ImgBackName:e_TxtName");
  Bind(ImgBackTime, "Image:ImgBackTime");
  Bind(_TxtRally, "Image:ImgBackTime:e_TxtRally");
  Bind(_Time_txt, "Image:ImgBackTime:e_TxtTime");
  Bind(_ImgBackProtect, "Image:ImgBackProtect");
  Bind(_TxtProtect, "Image:ImgBackProtect:e_TxtProtect");
  Bind(_imgRally, "Image:e_imgRally");
  Bind(_imgIcon, "Image:e_imgRally:e_imgIcon");
}

void UI3DHeadMonsterBossInvadeRally::OnShow(const std::any& param) {
  MonsterPlate::OnShow(param);
  UntilHide({this, [this] {
               _Time_txt->Stop();
               ImgBackTime->SetVisible(false);
               _ImgBackProtect->SetVisible(false);
             }});
  // ShowProtect can replace this text, so each show puts the standard one back.
  _TxtProtect->SetLanguageKey("Boss_Stage4_Panel_Enemy_Status1");
}

void UI3DHeadMonsterBossInvadeRally::OnRefresh(uint64_t dataDirtyMask) {
  MonsterPlate::OnRefresh(dataDirtyMask);
  if (!_mapMonster) return;
  ShowName(true, "");
  int type = _mapMonster->BossInvadeType;
  auto left = double(_mapMonster->ProgressReachTime());
  // A time of 0 makes ShowCountDown hide the area and return before it touches the format or
  // starts a run.
  if (_mapMonster->BossInvadeState != kInvading) ShowCountDown(false, "", 0);
  else if (type == 2 || type == 3) ShowCountDown(true, Lang::Get("Boss_Stage2_Panel_Enemy_Status1"), left);
  else if (type == 4) ShowCountDown(true, Lang::Get("BossInvadeProtectCountdown"), left);
  ShowIcon(_mapMonster->BossInvadeRallyState);
}

void UI3DHeadMonsterBossInvadeRally::ShowName(bool show, std::string_view) {
  if (!_mapMonster) return;
  ImgBackName->Visible(show);
  _TxtName->Text(RowName(*_mapMonster));
}

void UI3DHeadMonsterBossInvadeRally::ShowCountDown(bool show, std::string_view format, double time) {
  if (!_mapMonster) return;
  // Here time just decides whether there is anything to count; the run below asks the monster for
  // its seconds again.
  ImgBackTime->Visible(show && time > 0);
  if (time <= 0) return;
  // The wording comes through ShowFormat together with the time, so the separate label is left
  // empty.
  _TxtRally->Text("");
  _Time_txt->ShowFormat = format;
  _Time_txt->StartRun(double(_mapMonster->ProgressReachTime()), kClock);
}

void UI3DHeadMonsterBossInvadeRally::ShowIcon(bool show) {
  if (_imgRally) _imgRally->Visible(show);
}

void UI3DHeadMonsterBossInvadeRally::ShowProtect(bool show, std::string_view text) {
  if (_ImgBackProtect) {
    _ImgBackProtect->Visible(show);
    _TxtProtect->Text(text);
  }
}

}  // namespace SlgGame
