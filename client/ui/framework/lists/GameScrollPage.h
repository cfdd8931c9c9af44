/*
 * Sets up and turns a paged scroll area through its widget; before OnInit has found or made that,
 * the calls do nothing and keep nothing for later.
 */
#pragma once
#include "ui/framework/GameUIComponent.h"
#include "ui/widgets/scrollers/ScrollPage.h"

namespace VlkGame {

// A scroll area with pages.
class GameScrollPage : public GameUIComponent {
 public:
  // Called by way of Changed, so it may be set after OnInit too.
  Action<int> OnPageChange;

  void SetPageToggle(GameObject* toggle) {
    if (scrollPage_) scrollPage_->pageToggle = toggle;
  }
  void SetPageCount(int count) {
    if (scrollPage_) scrollPage_->SetPageCount(count);
  }
  void SetScrollPageType(ScrollPageType type) {
    if (scrollPage_) scrollPage_->scrollPageType = type;
  }
  void ScrollToPage(int page) {
    if (scrollPage_) scrollPage_->ScrollToPage(page);
  }
  void RefreshScrollPage() {
    if (scrollPage_) scrollPage_->Init();
  }
  void OnInit() override;

 private:
  void Changed(int page);
  Ref<ScrollPage> scrollPage_;
};

}  // namespace VlkGame
