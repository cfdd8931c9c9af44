// What the board shows of its own accord: hint, guide, colour light and opening.
#include "engine/core/TimerMod.h"
#include "facade/Link.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/view/DisplayChip.h"
#include "puzzle/view/DisplayLevel.h"
#include "puzzle/view/LinkConfigHelp.h"
#include "puzzle/view/TipPath.h"

using VlkGame::TimerMod;
using Hooks = SlgGame::Facade::Link;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr float kTipStep = 0.3f;
constexpr int32_t kOpeningSound = 1072;
constexpr std::array timeDelay = {0.73f, 0.55f, 0.42f, 0.28f, 0.18f, 0.067f};                     // by row
// The colour at index i answers to bit i + 1 of CurrentLightBuff, so red is 2 and purple 32. Bit 0
// lights no colour.
constexpr std::array kLightColors = {ColorRed, ColorGreen, ColorOrange, ColorBlue, ColorPurple};  // from bit 1 on

void Open(const std::vector<Ref<DisplayChip>>& row) {
  SkeletonView::PlaySound(kOpeningSound);
  for (const Ref<DisplayChip>& view : row) {
    if (!view || !view->chip->Cell()) continue;  // cleared meanwhile: its last animation must go on
    view->ResetNormalSkin();
    view->PlayUIAnimation("repair", false, {view, &DisplayChip::PlayAnimationEndPlayIdleWithClearTracks}, true);
  }
}

}  // namespace

// Both must go, because ShowTip hands over to PlayTipAnimation, which sets its own timer again
// after each step.
void DisplayLevel::CancelTipTimers() {
  TimerMod::RemoveTimeaction({this, &DisplayLevel::ShowTip});
  TimerMod::RemoveTimeaction({this, &DisplayLevel::PlayTipAnimation});
}

void DisplayLevel::DisplayClearData() {
  stopShowTip = false;
  CancelTipTimers();
}

void DisplayLevel::ResumeShowTip() {
  if (stopShowTip) return;
  CancelTipTimers();
  TimerMod::SetTimeout({this, &DisplayLevel::ShowTip}, showTipInterval);
}

// The path is sought anew at each call, as the chips may have changed. It is kept even when the
// hook forbids the animation.
void DisplayLevel::ShowTip() {
  curTipsIndex = 0;
  longestPath = chessBoard ? FindTipPath(*chessBoard) : std::vector<Position>();
  if (Hooks::ShowChipSpineTip && Hooks::ShowChipSpineTip()) PlayTipAnimation();
}

// Plays one chip per call and sets its own timer again. A path of three chips plays at 0, 0.3 and
// 0.6; the call at 0.9 finds the index at 3, sets it back to 0 and waits showTipInterval. An empty
// path only waits.
void DisplayLevel::PlayTipAnimation() {
  bool through = curTipsIndex >= longestPath.size();
  if (through) curTipsIndex = 0;
  else if (DisplayChipBase* view = GetChip(longestPath[curTipsIndex++])) view->PlayTipAnimation();
  TimerMod::SetTimeout({this, &DisplayLevel::PlayTipAnimation}, through ? showTipInterval : kTipStep);
}

void DisplayLevel::StopShowTip() {
  for (Position position : longestPath)  // other chips may lie there by now, and be landing
    if (DisplayChipBase* view = GetChip(position); view && view->lastAnimation == DisplayChipBase::kTip) view->PlayIdleAnimation();
  CancelTipTimers();
  Hooks::StopChipTip();
}

void DisplayLevel::RefreshShowTip(bool stop) {
  stopShowTip = stop;
  if (stop) StopShowTip();
  else ResumeShowTip();
}

// A set stops the tip and marks the chips outside it, along with those that have no cell. Null
// unmarks them and starts the tip's wait again.
void DisplayLevel::SetGuideChips(const PositionSet* positions) {
  RefreshShowTip(positions);
  for (const auto& [chip, view] : displayChipDic)
    view->SetGuideState(positions && !(chip->Cell() && positions->contains(chip->Cell()->Pos)));
}

bool DisplayLevel::IsLit(const DisplayChipBase& view) const {
  auto found = std::ranges::find(kLightColors, view.chip->Color());
  // The shift binds tighter than the mask: orange is at index 2, so it tests 2 << 2 = 8.
  return found != kLightColors.end() && CurrentLightBuff & 2 << (found - kLightColors.begin());
}

void DisplayLevel::BuffStateChangeByLight(const std::vector<int32_t>& list) {
  // Only the last entry counts. A 3 gives 1 << 3 = 8, which is orange in IsLit.
  CurrentLightBuff = list.empty() ? 0 : host::ShiftLeft(1, list.back());
  for (const auto& [chip, view] : displayChipDic) {
    if (IsLit(*view)) view->AddBuff(LightBuffRes);
    else view->RemoveBuff(LightBuffRes);
  }
}

void DisplayLevel::PlayChipOpenEffect(const std::set<int32_t>& types) {
  // Without a board y starts at -1 and the loop is skipped. On a board eight high, rows 7, 6 and 5
  // open together at 0.067, row 4 at 0.18 and row 0 last at 0.73.
  for (int32_t y = chessBoard ? chessBoard->Height() - 1 : -1; y >= 0; --y) {
    std::vector<Ref<DisplayChip>> row;
    for (int32_t x = 0; x < chessBoard->Width(); ++x) {
      auto* view = dynamic_cast<DisplayChip*>(GetChip({x, y}));
      if (view && view->chip->ChipType() == CtColor && types.contains(LinkConfigHelp::ChipFromColorGetId(view->chip->Color())))
        row.emplace_back(view);
    }
    if (!row.empty()) TimerMod::SetTimeout({this, [row] { Open(row); }}, timeDelay[std::min(size_t(y), timeDelay.size() - 1)]);
  }
}

}  // namespace Assets::AOTAssembly::Game::Link
