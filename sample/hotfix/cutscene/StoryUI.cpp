/*
 * Ties the story facade to two controls: its events decide through Show which one is visible, and
 * clicks on them go back to the facade.
 */
#include "sample/hotfix/cutscene/StoryUI.h"

#include "facade/Story.h"
#include "ui/framework/UIControllerList.h"

using SlgGame::Facade::Story;

namespace SlgGame::Hotfix {

REGISTER_UI(StoryUI::Asset, StoryUI);

void StoryUI::Controllers(VlkGame::UIControllerList& ui) {
  // The box hides before OnDialogueEnd, so a dialogue shown from within that call isn't hidden
  // again.
  ui("Box", box_, {this, [this](host::GameObject*) {
                     Show(false, false);
                     Story::OnDialogueEnd();
                   }});
  ui("Box:Words", words_);
  ui("Heave", heave_, {this, [](host::GameObject*) { Story::OnQTEBtnClick(); }});
}

void StoryUI::OnInit() {
  UILogicBase::OnInit();
  Show(false, false);
  Story::ShowDialogue += {this, [this](int32_t, bool) {
                            words_->Text("They hold our banner behind that door. Help me lift it!");
                            Show(true, false);
                          }};
  Story::ShowQTE += {this, [this](host::Transform*) { Show(false, true); }};
  Story::HideDialogue += {this, [this] { Show(false, false); }};
}

void StoryUI::Show(bool box, bool button) {
  box_->Visible(box);
  heave_->Visible(button);
}

}  // namespace SlgGame::Hotfix
