/*
 * Turns the counts of a RedDotManager node into a badge. Listen registers OnCount with the
 * manager; OnCount keeps the number in lastCount_, shows or hides the icon and picks number, more
 * label or symbol. The display setters go back to lastCount_, so a setting can change between two
 * counts. OnInit has to come first, since OnCount and SetPause use icon_ without a check.
 */
#include "ui/widgets/badges/UIRedDot.h"

#include "ui/widgets/badges/RedDotManager.h"

using VlkGame::GameLabel;

namespace SlgGame {
namespace {
constexpr int64_t MostShown = 99;
}

void UIRedDot::OnInit() {
  GameUIComponent::OnInit();
  icon_ = Make<VlkGame::GameImage>(gameObject.get(), LogicHandler, this);
  count_ = TryMake<GameLabel>("RedDotCount");
  more_ = TryMake<GameLabel>("RedDotMore");
  symbolLabel_ = TryMake<GameLabel>("RedDotSymbol");
  if (count_) count_->Visible(true);
  if (count_ && more_) more_->Visible(false);
  ShowSymbol(false);
}

void UIRedDot::Dispose() {
  StopListen();
  GameUIComponent::Dispose();
}

UIRedDot& UIRedDot::Listen(const std::string& path, int64_t id, Func<void, int32_t> countCallBack) {
  countCallBack_ = std::move(countCallBack);
  // The manager is called directly because this class's own StopListen would drop the callback
  // just stored and lift a pause.
  RedDotManager::Inst().StopListen(this);
  RedDotManager::Inst().Listen(this, {this, &UIRedDot::OnCount}, path, id);
  return *this;
}

UIRedDot& UIRedDot::StopListen() {
  isPause_ = false;
  RedDotManager::Inst().StopListen(this);
  countCallBack_ = nullptr;
  return *this;
}

void UIRedDot::OnCount(int64_t count) {
  lastCount_ = count;
  icon_->Visible(count != 0 && !isPause_);
  // Zero hides the icon and leaves the labels as they were.
  if (count != 0) {
    if (showCount_) {
      // 99 gives the number, 100 the more label; -1 gives neither, though the icon is on.
      ShowNumber(count >= 1 && count <= MostShown, count > MostShown);
    } else {
      ShowNumber(false, false);
      // Comes second, as ShowNumber ends by hiding the symbol.
      ShowSymbol(showSymbol_ && count > 0);
    }
  }
  // Called through a copy, for the callback may itself call Listen or StopListen, which replace
  // the member while it runs.
  if (auto tell = countCallBack_) tell(int32_t(count));
}

void UIRedDot::ShowNumber(bool number, bool more) {
  if (!count_) return;
  count_->Visible(number);
  count_->Text(ToText(lastCount_));
  if (more_) {
    more_->Visible(more);
    more_->Text("...");
  }
  ShowSymbol(false);
}

void UIRedDot::ShowSymbol(bool show) {
  if (!symbolLabel_) return;
  symbolLabel_->Visible(show);
  if (show) symbolLabel_->Text(symbol_);
}

UIRedDot& UIRedDot::SetShowCount(bool show) {
  showCount_ = show;
  // Replaying the count also runs the callback again.
  OnCount(lastCount_);
  return *this;
}

UIRedDot& UIRedDot::SetCurrentShowCount(bool show) {
  if (show == showCount_) return *this;
  showCount_ = show;
  ShowNumber(show && lastCount_ <= MostShown, show && lastCount_ > MostShown);
  if (!show && showSymbol_) ShowSymbol(true);
  return *this;
}

UIRedDot& UIRedDot::SetCount(int64_t count) {
  showCount_ = true;
  OnCount(count);
  return *this;
}

UIRedDot& UIRedDot::SetSymbolShow(std::string_view symbol) {
  showSymbol_ = true;
  if (!symbol.empty()) symbol_ = symbol;
  return SetShowCount(false);
}

void UIRedDot::SetPause(bool pause) {
  isPause_ = pause;
  icon_->Visible(!pause && lastCount_ != 0);
}

UISimapleRedDot& UISimapleRedDot::Listen(const std::string& path, int64_t id) {
  StopListen();
  RedDotManager::Inst().Listen(this, {this, &UISimapleRedDot::OnCount}, path, id);
  return *this;
}

UISimapleRedDot& UISimapleRedDot::StopListen() {
  RedDotManager::Inst().StopListen(this);
  return *this;
}

void UISimapleRedDot::Continue() {
  // Goes by the last count heard, so a dot whose count fell to zero while hidden stays hidden.
  if (lastCount_ > 0) SetVisible(true);
}

void UISimapleRedDot::OnCount(int64_t count) {
  lastCount_ = count;
  SetVisible(count > 0);
}

void UISimapleRedDot::Dispose() {
  StopListen();
  GameUIComponent::Dispose();
}

}  // namespace SlgGame
