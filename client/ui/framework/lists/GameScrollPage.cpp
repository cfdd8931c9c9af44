/*
 * Finds the ScrollPage on its node, or adds one, and passes its page changes on to OnPageChange.
 */
#include "ui/framework/lists/GameScrollPage.h"

namespace VlkGame {

void GameScrollPage::OnInit() {
  GameUIComponent::OnInit();
  scrollPage_ = GetComponent<ScrollPage>();
  if (!scrollPage_) scrollPage_ = gameObject->AddComponent<ScrollPage>();
  scrollPage_->onPageChange = {this, &GameScrollPage::Changed};
}
void GameScrollPage::Changed(int page) { OnPageChange(page); }

}  // namespace VlkGame
