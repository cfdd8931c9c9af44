#include "sample/hotfix/battle/BattleWatch.h"

#include "battle/FightConst.h"
#include "battle/frames/HBattleMod.h"
#include "engine/core/TimerMod.h"
#include "facade/Battle.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/canvas/RectTransform.h"
#include "sample/hotfix/map/MapMod.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

using Battles = Facade::HBattle;
using Report = Facade::BattleReportAOT;
constexpr float kOverField = 26, kOverStage = 46;  // both within view level 2: from farther out, frames are dropped

void LookAt(const host::Vec3& place, float distance) {
  auto* scene = MapModMain::Inst().BigScene;
  if (!scene) return;
  auto* camera = MapMod::Engine().Camera->GetComponent<Velkin::BigSceneFx::CameraControlComponent>();
  camera->ResetPos(place + host::Vec3(0, 0, distance / 30), distance);
  scene->ForceCullingNextFrame(true);
}

class BattleUI : public VlkGame::UILogicBase {
 public:
  BattleUI() { NeedUpdateByFrame = true; }
  void OnShow(const std::any& param) override { UILogicBase::OnShow(param), Update(); }

  void Update() override {
    UILogicBase::Update();
    const BattleWatch::Page& page = BattleWatch::Inst().Shown();
    Write(*attackers_, page.attackers.name), attackersLeft_->Widget()->AnchorMax({page.attackers.share, 1});
    Write(*defenders_, page.defenders.name), defendersLeft_->Widget()->AnchorMax({page.defenders.share, 1});
    Write(*round_, page.over ? "It is over" : page.round);
    Write(*note_, page.soldiers + page.tower);
    for (auto* button : {&pause_, &speed_, &skip_}) (*button)->SetActive(page.replays && !page.over);
    Write(*pauseLabel_, page.paused ? "Go on" : "Pause");
    Write(*speedLabel_, host::Format("{0}×", Report::GetCurrentReportBattlePlaySpeed() + 1));
  }

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override {
    ui("Page:Attackers:Name", attackers_), ui("Page:Attackers:Bar:Left", attackersLeft_);
    ui("Page:Defenders:Name", defenders_), ui("Page:Defenders:Bar:Left", defendersLeft_);
    ui("Page:Round", round_), ui("Page:Note", note_);
    ui("Page:Replay", replay_, [](GameObject*) { BattleWatch::Inst().Replay(); });
    ui("Page:Pause", pause_, [](GameObject*) { BattleWatch::Inst().TogglePause(); });
    ui("Page:Speed", speed_, [](GameObject*) { Report::ReportBattleAddSpeed(Report::GetCurrentReportBattlePlaySpeed() + 1); });
    ui("Page:Skip", skip_, [](GameObject*) { Report::SkiptRound2End(); });
    ui("Page:Leave", leave_, [](GameObject*) { BattleWatch::Inst().Leave(); });
    ui("Page:Pause:Label", pauseLabel_), ui("Page:Speed:Label", speedLabel_);
  }

 private:
  static void Write(VlkGame::GameLabel& label, const std::string& text) {
    if (label.Shown()->text() != text) label.Text(text);
  }

  Ptr<VlkGame::GameLabel> attackers_, defenders_, round_, note_, pauseLabel_, speedLabel_;
  Ptr<VlkGame::GameUIComponent> attackersLeft_, defendersLeft_;
  Ptr<VlkGame::GameButton> replay_, pause_, speed_, skip_, leave_;
};
REGISTER_UI(BattleWatch::ScreenName, BattleUI);

}  // namespace

BattleWatch& BattleWatch::Inst() {
  static BattleWatch inst;
  return inst;
}

float BattleWatch::Share(const ArmyGroup& battle, bool attackers, int32_t& most) {
  const int32_t total = most = std::max(most, attackers ? battle.AtkTotalHp() : battle.DefTotalHp());
  return total > 0 ? float(attackers ? battle.AtkHp() : battle.DefHp()) / float(total) : 0;
}

void BattleWatch::Wire(bool on) {
  const Wiring wire{on};
  wire(Battles::RefreshReportPageInfo, {this, &BattleWatch::OnRound});
  wire(Battles::RefreshSkillPageInfo, {this, &BattleWatch::OnTowers});
  wire(Battles::OnBigMapBattleWatchEnd, {this, &BattleWatch::OnLiveEnd});
  for (auto* end :
       {&Battles::OnMailBattleWatchEnd, &Battles::OnBountyFamousBattleWatchEnd, &Battles::OnEscortPlunderBattleWatchEnd})
    wire(*end, {this, &BattleWatch::OnReplayEnd});
  wire(Report::EnterReportScene, {this, &BattleWatch::OnReport});
}

// The client keeps its battles, and with them our widgets, until their frames have stayed away.
void BattleWatch::ClearAll() {
  HBattleMod::Inst().SetBigMapBattleWatchID(0, 0);
  HBattleMod::Inst().SetBattleWatchID(-1, -1, -1, false, EBattleReportType::None);
}

void BattleWatch::OnStateChange() {
  if (GameState::CurrentState() == GameState::NORMAL) return;
  if (battleId_) Leave();
  ClearAll();
}

void BattleWatch::Watch(int64_t battleId) {
  ArmyGroup* battle = HBattleMod::Inst().GetGroup(battleId);
  if (!battle || battleId_ == battleId) return;
  battleId_ = battleId, field_ = battle->ScenePos, page_ = {}, most_[0] = most_[1] = 0;
  battle->RefreshBattleOwnerInfo = true;
  MapMainFix::HideHeadUI(battle->Parameter->UIProxyHotfix, int32_t(EHeadUIType::MapBattleInfo));
  Battles::SetBigMapBattleWatchID(battleId, PlayerBaseDataMain::Inst().PlayerId);
  LookAt(field_, kOverField);
  OnRound(0);
  page_.round.clear();  // the next frame tells
  UI::ShowUI(ScreenName);
}

void BattleWatch::OnRound(int32_t) {
  const ArmyGroup* battle = Battles::GetCurrentWatchBattleArmyInfo();
  if (!battle) return;
  page_.attackers = {host::Format("{0}   {1}", battle->AtkName, battle->AtkHp()), Share(*battle, true, most_[0])};
  page_.defenders = {host::Format("{1}   {0}", battle->DefName, battle->DefHp()), Share(*battle, false, most_[1])};
  page_.round = host::Format("Round {0}", Battles::GetCurrentRoundId());
  if (battle->MyArmyTotalCount())
    page_.soldiers = host::Format("{0} of your {1} soldiers stand", battle->MyArmyAliveCount(), battle->MyArmyTotalCount());
}

void BattleWatch::OnTowers(bool) {
  for (SkillInfo& tower : Battles::GetCurrentWatchBattleArmyInfo()->SkillInfos)
    if (std::exchange(tower.RefreshUIDirty, false))
      page_.tower = host::Format("; your tower strikes in round {0}", tower.StartFrame + tower.totalCd - tower.CurCd);
}

void BattleWatch::OnLiveEnd(int32_t) {
  page_.over = true;
  if (!page_.replays) VlkGame::TimerMod::SetTimeout({this, &BattleWatch::ClearField}, 1.5f);
}

void BattleWatch::ClearField() {
  VlkGame::TimerMod::RemoveTimeaction({this, &BattleWatch::ClearField});
  Battles::ExitWatchBattle(battleId_);
  Battles::SetBattleWatchID(-1, -1, -1, false, EBattleReportType::None);
}

void BattleWatch::Replay() {
  if (page_.replays) return page_.paused = page_.over = false, Report::AginPlayOnceBattleReport();
  ClearField();
  const int64_t me = PlayerBaseDataMain::Inst().PlayerId;
  Report::RequestHBattleReport(battleId_, me, me, [this] { LookAt(field_, kOverStage); }, -1);
}

void BattleWatch::OnReport(int32_t) {
  page_ = {.replays = true};
  LookAt(FightConst::BattleWorldPosition, kOverStage);
  UI::ShowUI(ScreenName);
  Report::StartPlayReport(false);
}

void BattleWatch::TogglePause() { (page_.paused = !page_.paused) ? Report::PauseBattleReport() : Report::ResumeBattleReport(); }

void BattleWatch::Leave() {
  Report::IsInPlayReport() ? Report::ExitReportScene() : ClearField();
  battleId_ = 0, page_ = {};
  UI::HideUI(ScreenName);
}

}  // namespace SlgGame::Hotfix
