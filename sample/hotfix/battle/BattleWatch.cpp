/*
 * Lets the player watch one battle live on the map and play it again on the stage. Events of the
 * client's battle code and the server's frames write into page_, while BattleUI reads it afresh at
 * each update and hands the taps on its buttons back to BattleWatch. The usual way is Watch,
 * OnRound as rounds pass, OnLiveEnd, then Replay, which arrives at OnReport once the report scene
 * is entered; Leave can end it at any point. battleId_ is 0 while nothing is watched, and it
 * outlives the end of the battle, as the replay is asked for by it.
 */
#include "sample/hotfix/battle/BattleWatch.h"

#include "battle/FightConst.h"
#include "battle/frames/HBattleMod.h"
#include "facade/Battle.h"
#include "facade/Wiring.h"
#include "game/GameState.h"
#include "host/canvas/RectTransform.h"
#include "localization/Lang.h"
#include "messages/game/MsgDef.h"
#include "messages/game/hero_battle.h"
#include "sample/hotfix/battle/BattleOffer.h"
#include "sample/hotfix/map/Following.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/News.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"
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

void LookAt(const host::Vec3& place, float distance) {
  auto* scene = MapModMain::Inst().BigScene;
  if (!scene) return;
  auto* camera = MapMod::Engine().Camera->GetComponent<Velkin::BigSceneFx::CameraControlComponent>();
  // The shift grows with the distance to look right at either height: 22 gives 1.1, 54 gives 2.7.
  camera->ResetPos(place + host::Vec3(0, 0, distance / 20), distance);  // below the page
  scene->ForceCullingNextFrame(true);
}

// Both must hold: close enough in zoom, and the view within 30 units of the stage. Update resumes
// a waiting replay by this, and ReturnToStage leaves the camera alone while it holds.
bool SeesStage() {
  constexpr float kInView = 30;
  const host::Vec3 place = MapMod::Engine().Active->currentKnow.ViewPos;
  return !MapModMain::Inst().IsSeenFromAfar() && glm::distance(place, FightConst::BattleWorldPosition) <= kInView;
}

// It keeps no state of the battle itself, so whatever changes page_ shows at the next update
// without a call to the page.
class BattleUI : public VlkGame::UILogicBase {
 public:
  BattleUI() { NeedUpdateByFrame = true; }
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    // Fills the labels at once, or the page could open with texts from its last showing.
    Update();
  }

  void Update() override {
    UILogicBase::Update();
    const BattleWatch::Page& page = BattleWatch::Inst().Shown();
    Write(*attackers_, page.attackers.name);
    Write(*attackersCount_, ToText(page.attackers.hp));
    // The bar's right edge is the share itself: 0.25 leaves a quarter of its width.
    attackersLeft_->Widget()->AnchorMax({page.attackers.share, 1});
    Write(*defenders_, page.defenders.name);
    Write(*defendersCount_, ToText(page.defenders.hp));
    defendersLeft_->Widget()->AnchorMax({page.defenders.share, 1});
    // Round 0 means that none is known yet, and the label stays empty.
    Write(*round_, page.over ? Lang::Get("battle_over") : page.round ? Lang::Get("battle_round", page.round) : "");
    Write(*note_, Outcome(page) + (page.soldiers ? Lang::Get("battle_soldiers", page.standing, page.soldiers) : "") +
                      (page.tower && !page.over ? Lang::Get("battle_tower", page.tower) : ""));
    replay_->SetActive(page.replays || page.over);  // until then, live frames would mix with the report's
    // A live battle can't be held or hurried, so these three show only while a replay still runs.
    for (auto* button : {&pause_, &speed_, &skip_}) (*button)->SetActive(page.replays && !page.over);
    Write(*pauseLabel_, Lang::Get(page.paused ? "battle_go_on" : "battle_pause"));
    // The speed counts from 0, so 0 reads as 1×.
    Write(*speedLabel_, host::Format("{0}×", Report::GetCurrentReportBattlePlaySpeed() + 1));
  }

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override {
    ui("Page:Attackers:Name", attackers_);
    ui("Page:Attackers:Bar:Left", attackersLeft_);
    ui("Page:Defenders:Name", defenders_);
    ui("Page:Defenders:Bar:Left", defendersLeft_);
    ui("Page:Attackers:Count", attackersCount_);
    ui("Page:Defenders:Count", defendersCount_);
    ui("Page:Round", round_);
    ui("Page:Note", note_);
    ui("Page:Replay", replay_, [](GameObject*) { BattleWatch::Inst().Replay(); });
    ui("Page:Pause", pause_, [](GameObject*) { BattleWatch::Inst().TogglePause(); });
    ui("Page:Speed", speed_, [](GameObject*) { Report::ReportBattleAddSpeed(Report::GetCurrentReportBattlePlaySpeed() + 1); });
    ui("Page:Skip", skip_, [](GameObject*) { BattleWatch::Inst().Skip(); });
    ui("Page:Leave", leave_, [](GameObject*) { BattleWatch::Inst().Leave(); });
    ui("Page:Pause:Label", pauseLabel_);
    ui("Page:Speed:Label", speedLabel_);
  }

 private:
  // After the last round both may stand.
  static std::string Outcome(const BattleWatch::Page& page) {
    // A winner is named only when exactly one side has soldiers left: 120 against 0 names the
    // attackers, while 120 against 40, or 0 against 0, names nobody.
    const bool attackersStand = page.attackers.hp > 0;
    if (!page.over || attackersStand == (page.defenders.hp > 0)) return "";
    return Lang::Get("battle_won", (attackersStand ? page.attackers : page.defenders).name);
  }

  static void Write(VlkGame::GameLabel& label, const std::string& text) {
    // Update comes here for each label every time, so a text that already stands there is not set
    // again.
    if (label.Shown()->text() != text) label.Text(text);
  }

  Ptr<VlkGame::GameLabel> attackers_, attackersCount_, defenders_, defendersCount_, round_, note_, pauseLabel_, speedLabel_;
  Ptr<VlkGame::GameUIComponent> attackersLeft_, defendersLeft_;
  Ptr<VlkGame::GameButton> replay_, pause_, speed_, skip_, leave_;
};
REGISTER_UI(BattleWatch::ScreenName, BattleUI);

}  // namespace

BattleWatch& BattleWatch::Inst() {
  static BattleWatch inst;
  return inst;
}

// Measures what stands against the highest total seen so far, as the total itself drops when an
// army falls. With 1000 seen, a total now of 600 and 300 standing, the share is 0.3 and not 0.5. A
// side without soldiers gets 0.
float BattleWatch::Share(const ArmyGroup& battle, bool attackers) {
  constexpr size_t kBattles = 20;
  int32_t& most = most_[battle.BattleId][attackers];
  most = std::max(most, attackers ? battle.AtkTotalHp() : battle.DefTotalHp());
  const float share = most > 0 ? float(attackers ? battle.AtkHp() : battle.DefHp()) / float(most) : 0;
  // Beyond 20 battles the one with the lowest id is forgotten, and its maximum starts over if it
  // is asked for again. This comes after the share is worked out, since the erased entry may be
  // the one that most refers to.
  if (most_.size() > kBattles) most_.erase(most_.begin());
  return share;
}

// Start and Dispose pass through the same list with true and false, so a handler added here is
// also taken off again.
void BattleWatch::Wire(bool on) {
  BattleOffer::Inst().Wire(on);
  const Wiring wire{on};
  wire(Battles::RefreshReportPageInfo, {this, &BattleWatch::OnRound});
  wire(Battles::RefreshSkillPageInfo, {this, &BattleWatch::OnTowers});
  wire(Battles::OnBigMapBattleWatchEnd, {this, &BattleWatch::OnLiveEnd});
  for (auto* end :
       {&Battles::OnMailBattleWatchEnd, &Battles::OnBountyFamousBattleWatchEnd, &Battles::OnEscortPlunderBattleWatchEnd})
    wire(*end, {this, &BattleWatch::OnReplayEnd});
  wire(Report::EnterReportScene, {this, &BattleWatch::OnReport});
  wire(Message::MsgDef::SCHRoundFrameMsg, {this, &BattleWatch::OnFrame});
}

void BattleWatch::OnFrame(const Facade::Message::Object& message) {
  const auto* round = MessageAs<Message::SCHRoundFrameMsg>(message);
  const auto* frame = round ? round->BatFrame() : nullptr;
  if (!frame) return;
  // Only the number is noted here; Update compares it with the round that the client has reached.
  if (frame->Battleid() == battleId_) {
    told_ = frame->RounId();
  } else if (battleId_ && page_.over && !page_.replays) {
    // On the field whose battle is over the next one begins.
    constexpr float kField = 5;
    // A battle without a group yet has no place to compare, and the page stays until a later
    // frame.
    const ArmyGroup* next = HBattleMod::Inst().GetGroup(frame->Battleid());
    if (next && glm::distance(next->ScenePos, field_) < kField) Leave();
  }
}

void BattleWatch::Update() {
  // Where he doesn't look, the client drops the rounds: a replay waits until he does, a live battle goes on without the page.
  const bool plays = battleId_ && !page_.over && !page_.paused;
  if (plays && page_.replays && MapModMain::Inst().IsSeenFromAfar()) {
    TogglePause();
    // Set after TogglePause, which clears it. It tells this pause from one that the player chose,
    // which must not end by itself when he looks back.
    page_.waits = true;
  } else if (page_.waits && SeesStage()) {
    TogglePause();
  }
  if (plays && !page_.replays) {
    // A told_ of 0 means that no frame has come since Watch, which is no sign of missed rounds.
    const bool missedRounds = told_ && told_ != Battles::GetCurrentRoundId();
    if (missedRounds) Leave();
    else if (!HBattleMod::Inst().GetGroup(battleId_)) OnLiveEnd(0);  // who came after its last round hears of no end
  }
  BattleOffer::Inst().Update();
}

// The client keeps its battles, and with them our widgets, until their frames have stayed away.
void BattleWatch::ClearAll() {
  BattleOffer::Inst().Clear();
  most_.clear();
  HBattleMod::Inst().SetBigMapBattleWatchID(-1, 0);  // it spares the battle of that id, and 0 is one
  EndWatch();
}

void BattleWatch::OnStateChange() {
  if (GameState::CurrentState() == GameState::NORMAL) return;
  // Leave goes first: it needs battleId_ to give the battle its plate back.
  if (battleId_) Leave();
  ClearAll();
}

// What was fought when the connection broke may be over, or unknown to the server; what goes on comes back with its next frame.
void BattleWatch::Clear(int) {
  // A replay stays open through this, and the maxima and the offer stay with it.
  if (page_.replays) return;
  if (battleId_) Leave();
  ClearAll();
}

// Does nothing without a group for the battle, or when it is already the watched one, so a
// repeated call doesn't reset the page.
void BattleWatch::Watch(int64_t battleId) {
  ArmyGroup* battle = HBattleMod::Inst().GetGroup(battleId);
  if (!battle || battleId_ == battleId) return;
  MapOrders::Inst().Select(nullptr);
  Following::Inst().End();
  News::Clear();
  battleId_ = battleId;
  field_ = battle->ScenePos;
  page_ = {};
  told_ = 0;
  battle->RefreshBattleOwnerInfo = true;
  // Its plate would stand in the picture; ShowAsAnyOther brings it back.
  MapMainFix::HideHeadUI(battle->Parameter->UIProxyHotfix, int32_t(EHeadUIType::MapBattleInfo));
  Battles::SetBigMapBattleWatchID(battleId, PlayerBaseDataMain::Inst().PlayerId);
  LookAt(field_, kOverField);
  // OnRound reads the battle that is being watched, so it must follow the call that sets the
  // watch.
  OnRound(0);
  page_.round = page_.soldiers = 0;  // the next frame tells
  UI::ShowUI(ScreenName);
}

void BattleWatch::OnRound(int32_t) {
  const ArmyGroup* battle = Battles::GetCurrentWatchBattleArmyInfo();
  if (!battle) return;
  page_.attackers = {battle->AtkName, battle->AtkHp(), Share(*battle, true)};
  page_.defenders = {battle->DefName, battle->DefHp(), Share(*battle, false)};
  page_.round = Battles::GetCurrentRoundId();
  // Without soldiers of the player's own in the battle, both numbers stay as they are, and at 0
  // the note leaves them out.
  if (battle->MyArmyTotalCount()) {
    page_.standing = battle->MyArmyAliveCount();
    page_.soldiers = battle->MyArmyTotalCount();
  }
}

// Takes the mark off each tower that has changed, so a change counts once; of several, the last
// one stays. A start of 40, a full wait of 10 and 3 still to go give 47.
void BattleWatch::OnTowers(bool) {
  for (SkillInfo& tower : Battles::GetCurrentWatchBattleArmyInfo()->SkillInfos)
    if (std::exchange(tower.RefreshUIDirty, false)) page_.tower = tower.StartFrame + tower.totalCd - tower.CurCd;
}

// Update calls it too, when the battle's group has gone. It leaves battleId_ and the last numbers
// in place, so that the page can name the winner and offer the replay.
void BattleWatch::OnLiveEnd(int32_t) {
  page_.over = true;
  if (page_.replays) return;
  EndWatch();
  HBattleMod::Inst().BattleEndRemoveArmy(battleId_);
}

void BattleWatch::EndWatch() { Battles::SetBattleWatchID(-1, -1, -1, false, EBattleReportType::None); }

// For a replay that is to go on: the player may have moved or zoomed away.
static void ReturnToStage() {
  // A view that still has the stage in it is left as the player has set it.
  if (!SeesStage()) LookAt(FightConst::BattleWorldPosition, BattleWatch::kOverStage);
}

// During a replay it starts the report over. From a live battle it gives up the watch and asks for
// the report; the page counts as a replay only from OnReport on.
void BattleWatch::Replay() {
  if (page_.replays) {
    ReturnToStage();
    BeginsAnew();
    return Report::AginPlayOnceBattleReport();
  }
  Battles::ExitWatchBattle(battleId_);
  const int64_t me = PlayerBaseDataMain::Inst().PlayerId;
  Report::RequestHBattleReport(battleId_, me, me, [this] { LookAt(field_, kOverStage); }, -1);
}

// Who was relieved later has his first soldiers again.
void BattleWatch::BeginsAnew() {
  page_.paused = page_.waits = page_.over = false;
  // Without this, a side that began with 500 and was relieved up to 800 would start the replay
  // with a bar of 0.63 instead of a full one.
  most_.erase(battleId_);
}

void BattleWatch::OnReport(int32_t) {
  page_.replays = true;
  BeginsAnew();
  page_.round = page_.tower = 0;  // the first frame tells
  LookAt(FightConst::BattleWorldPosition, kOverStage);
  UI::ShowUI(ScreenName);
  // It starts last, as the resets above could otherwise wipe what the first round writes.
  Report::StartPlayReport(false);
}

void BattleWatch::TogglePause() {
  // Any toggle ends the waiting, also one by the player's own tap.
  page_.waits = false;
  if ((page_.paused = !page_.paused)) return Report::PauseBattleReport();
  // The camera goes back first, since rounds that play out of sight are dropped.
  ReturnToStage();
  Report::ResumeBattleReport();
}

void BattleWatch::Skip() {
  ReturnToStage();
  // page_.over is left to OnReplayEnd, as the last rounds are still to come.
  page_.paused = page_.waits = false;
  Report::SkiptRound2End();
}

// It goes on: its plate is back, and the bars over its armies are small again.
void BattleWatch::ShowAsAnyOther() {
  ArmyGroup* battle = HBattleMod::Inst().GetGroup(battleId_);
  if (!battle) return;
  MapUIParameter& anchor = *battle->Parameter;
  // The new plate is kept in the anchor, where the next Watch looks for the one to hide.
  anchor.UIProxyHotfix = MapMainFix::Ask(MapMainFix::ShowOrRefreshHeadUI, int32_t(EHeadUIType::MapBattleInfo), anchor.MainGo.get(),
                                         &anchor.BattleObject, anchor.UIProxyHotfix);
  for (const auto& [id, army] : battle->GetAllArmys()) army->RefreshData(true, DataRefreshedBitFlag::BattleArmyInfoChanged);
}

// A replay leaves its scene, and a live battle that goes on becomes one among others again. After
// a live end nothing is left to undo, as OnLiveEnd has ended the watch. battleId_ is cleared after
// that, because ShowAsAnyOther finds the battle by it.
void BattleWatch::Leave() {
  if (Report::IsInPlayReport()) {
    Report::ExitReportScene();
  } else if (!page_.over) {
    EndWatch();
    ShowAsAnyOther();
  }
  battleId_ = 0;
  page_ = {};
  UI::HideUI(ScreenName);
}

}  // namespace SlgGame::Hotfix
