/*
 * Draws the strength of a fighting army over its head: a bar, with either a short count or, for
 * units whose LifebarType is 1, a percentage. OnShow picks the layout, draws it through SetInfo
 * and then listens for replays and watched battles; OnRefresh calls SetInfo again when the army's
 * battle data changes. SetInfo ends in RefreshReplay, so the replay's switch for army heads has
 * the last word on what is visible.
 */
#include "worldmap/objects/heads/bars/UI3DBattleArmyInfo.h"

#include "config/tables/TableUnit_General.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/widgets/tween/TweenValue.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

using Report = SlgGame::Facade::BattleReportAOT;

namespace SlgGame {

// The unit is chosen by the unrounded count, so 999 stays a whole number while 1000 already
// becomes "1.0K".
std::string UI3DBattleArmyInfo::ShortCount(int64_t count) {
  if (count < 1000) return host::ToText(count);
  return count < 1'000'000 ? host::ToText(double(count) * 0.001, "f1") + "K" : host::ToText(double(count) * 0.000001, "f1") + "M";
}

void UI3DBattleArmyInfo::OnInit() {
  MapHeadWidget::OnInit();
  Bind(Root, "Root");
  Bind(hpInfoRoot, "Root:HpInfo");
  Bind(defBg, "Root:HpInfo:Background_def");
  Bind(atkBg, "Root:HpInfo:Background_atk");
  Bind(text, "Root:HpInfo:Damage");
  Bind(hpProgressRoot, "Root:HpProgress");
  Bind(hpProgress, "Root:HpProgress:Hp");
  Bind(hpProgressBehind, "Root:HpProgress:HpBack");
  Bind(hpProgressFillImage, "Root:HpProgress:Hp:FillRect:Fill");
  Bind(lifeBarRoot, "Root:e_img_Robot");
  Bind(lifeBarValue, "Root:e_img_Robot:value");
  hpProgressRoot->Visible(true);
  progressBarValue = hpProgressBehind->gameObject->GetOrAddComponent<VkGUI::TweenProgressBarValue>();
  // Off until SetInfo has given it a start and an end, so that it cannot move the trailing bar
  // before then.
  progressBarValue->Enabled(false);
  progressBarValue->duration = 0.8f;
  AutoClose = true;
  MinScale = 0.7f;
  MaxScale = 2.5f;
  MinDistance = ViewLodDist(1);
  MaxDistance = 55;
}

// An army without a config row falls back to the count.
bool UI3DBattleArmyInfo::InPercent() const {
  const auto* unit = mapArmy->GetUnitGeneral();
  return unit && unit->LifebarType == 1;
}

void UI3DBattleArmyInfo::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  mapArmy = ObjectOf<MapBattleArmy>(param);
  // ObjectOf gives null when the parameter holds no such army. The root is then hidden and nothing
  // is listened to, so no handler runs without an army.
  Root->SetVisible(mapArmy);
  if (!mapArmy) return VlkGame::D::Error("[UI3DBattleArmyInfo.OnShow] invalid param!");
  hpInfoRoot->Visible(!InPercent());
  lifeBarRoot->Visible(InPercent());
  hpProgressRoot->gameObject->transform()->LocalScale(Vec3(InPercent() ? 1 : 0.5f));
  SetInfo();
  Listen(Report::RefreshReportBattleArmyHeadUI, {this, &UI3DBattleArmyInfo::RefreshReplay});
  Listen(Report::EnterReportScene, {this, &UI3DBattleArmyInfo::OnReport});
  Listen(Facade::HBattle::SetBigMapBattleWatchID, {this, &UI3DBattleArmyInfo::OnWatch});
  Listen(Report::ExitReportScene, {this, &UI3DBattleArmyInfo::OnReportLeft});
}

void UI3DBattleArmyInfo::OnHide() {
  MapHeadWidget::OnHide();
  if (progressBarValue) progressBarValue->Enabled(false);
  mapArmy = nullptr;
  // The next army's first SetInfo then places the trailing bar at once instead of sliding it from
  // the ratio of the army before.
  haveInit = false;
}

void UI3DBattleArmyInfo::OnRefresh(uint64_t dataDirtyMask) {
  MapHeadWidget::OnRefresh(dataDirtyMask);
  if (mapArmy && dataDirtyMask & DataRefreshedBitFlag::BattleArmyInfoChanged) SetInfo();
}

void UI3DBattleArmyInfo::Enlarge(bool large) {
  if (Root->gameObject) Root->gameObject->transform()->LocalScale(Vec3(large ? 2 : 1));
}

void UI3DBattleArmyInfo::SetInfo() {
  // Asked at each drawing, because a head shown after a replay or a watched battle has begun hears
  // no event for it.
  Enlarge(MapMainFix::Ask(Report::IsInPlayReport) || MapMainFix::Ask(Facade::HBattle::GetCurrentWatchBattleArmyInfo));
  int64_t alive = mapArmy->AliveCount(), total = mapArmy->TotalCount();
  float ratio = total > 0 ? float(alive) / float(total) : 0;
  hpProgress->Value(ratio);
  // Only later changes are animated. When an army falls from 0.8 to 0.5, the front bar jumps to
  // 0.5 and the one behind slides there in 0.8 seconds, starting from wherever it stands, even in
  // the middle of an earlier slide.
  if (!std::exchange(haveInit, true)) {
    hpProgressBehind->Value(ratio);
  } else if (progressBarValue) {
    progressBarValue->from = hpProgressBehind->Value();
    progressBarValue->to = ratio;
    progressBarValue->ResetToBeginning();
    progressBarValue->PlayForward();
  }

  bool blue = int(mapArmy->ArmyColor()) != 0;
  lifeBarRoot->Sprite(blue ? "march_battle_numbg4.png" : "march_battle_numbg3.png");
  hpProgressFillImage->Sprite(blue ? "march_battle_blue_fill.png" : "march_battle_red_fill.png");
  if (InPercent()) {
    // Whole-number division rounds down: 2 of 3 gives 66%, and 1 of 300 gives 0% although somebody
    // is alive.
    lifeBarValue->Text(host::Format("{0}%", total > 0 ? alive * 100 / total : 0));
  } else {
    defBg->Visible(blue);
    atkBg->Visible(!blue);
    text->Text(ShortCount(alive));
  }
  RefreshReplay();
}

void UI3DBattleArmyInfo::RefreshReplay() {
  if (!mapArmy || !Root->Visible()) return;
  bool show = MapMainFix::Ask(Report::GetShowArmyHeadUI);
  // Only the layout in use is switched; the other one stays as OnShow hid it.
  hpProgressRoot->Visible(show);
  if (InPercent()) lifeBarRoot->Visible(show);
  else hpInfoRoot->Visible(show);
}

}  // namespace SlgGame
