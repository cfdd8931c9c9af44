/*
 * Hides the panel on a click: the dark image is wired at init if there is one, a close button when
 * its id is given.
 */
#include "ui/framework/controls/GameUIWithBlackBack.h"

#include "ui/framework/controls/GameButton.h"

namespace VlkGame {

void GameUIWithBlackBack::OnInit() {
  GameUIComponent::OnInit();
  if (auto back = TryMake<GameImage>("Backblackimage")) back->AddClickCallBack({this, &GameUIWithBlackBack::onClickBack});
}
void GameUIWithBlackBack::CloseButtonId(std::string_view id) {
  if (auto close = Make<GameButton>(id)) close->AddClickCallBack({this, &GameUIWithBlackBack::onClickClose});
}

}  // namespace VlkGame
