/*
 * Counts time up or down in batches of frames and draws the whole seconds, each digit behind a
 * prefix, until ChangeUpdate returns true to end the run.
 */
#include "ui/framework/controls/GameAdvancedCountDown.h"

#include "host/base/Numbers.h"
#include "ui/widgets/text/AdvancedText.h"

namespace VlkGame {

int GameAdvancedCountDown::FrameLimit = 10;

void GameAdvancedCountDown::StartRun() {
  isRemove = false;
  gathered_ = 0;
  frames_ = 0;
  AddToUpdateList(this);
  Draw();
}
void GameAdvancedCountDown::EndRun() {
  isRemove = true;
  DeleteToUpdateList(this);
}

bool GameAdvancedCountDown::ChangeUpdate(float ft) {
  if (isRemove) return true;
  gathered_ += ft;
  // With a limit of 10, ten calls only gather and the eleventh uses the time of all eleven, so
  // nothing is lost.
  if (++frames_ <= FrameLimit) return false;
  frames_ = 0;
  float passed = std::exchange(gathered_, 0.0f);
  if (!IsAddMode && countDownSecond <= 0) return false;  // set to 0 by hand
  countDownSecond += IsAddMode ? passed : -passed;
  if (countDownSecond <= 0) {
    countDownSecond = 0;
    isRemove = true;
    Draw();
    EndTime();
    return isRemove;  // it may have begun anew
  }
  // mShowValue is one above the drawn number: after 4.7 it is 5, and 3.9 gives 4, which redraws.
  if (host::Truncate(countDownSecond) + 1 != mShowValue) Draw();
  return isRemove;
}

void GameAdvancedCountDown::Draw() {
  int whole = host::Truncate(countDownSecond);
  mShowValue = whole + 1;
  std::string text;
  if (whole > 0)
    for (char digit : std::to_string(whole)) text += RepalceStr + digit;
  if (AdvancedText) AdvancedText->text(text);
}

}  // namespace VlkGame
