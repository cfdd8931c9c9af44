/*
 * Shows a question with its own texts and runs its agreed only on the Ok button; Ask hands the
 * Question to the screen as the parameter that OnShow unpacks.
 */
#include "sample/hotfix/login/ConfirmUI.h"

#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"

using namespace VlkGame;

namespace SlgGame::Hotfix {
namespace {

class ConfirmUI : public UILogicBase {
 public:
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    // The cast throws std::bad_any_cast if the parameter holds another type, so the screen is to
    // be opened through Ask.
    const auto& question = std::any_cast<const Question&>(param);
    title_->Text(question.title);
    text_->Text(question.text);
    yes_->Text(question.yes);
    agreed_ = question.agreed;
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Box:Title", title_);
    ui("Box:Text", text_);
    ui("Box:Ok", ok_, {this, [this](GameObject*) {
                         const Func<void> agreed = agreed_;  // this screen may be gone before
                         VlkGame::Facade::UI::HideUI(Question::ScreenName);
                         agreed();
                       }});
    ui("Box:Ok:Label", yes_);
    ui("Box:Cancel", cancel_, {this, &ConfirmUI::onClickClose});
  }

 private:
  Func<void> agreed_;
  Ptr<GameLabel> title_, text_, yes_;
  Ptr<GameButton> ok_, cancel_;
};
REGISTER_UI(Question::ScreenName, ConfirmUI);

}  // namespace

// The parameter holds a copy, so the Question itself may be a temporary.
void Question::Ask() const { VlkGame::Facade::UI::ShowUI(ScreenName, *this); }

}  // namespace SlgGame::Hotfix
