#include "ui/framework/lists/GameTile.h"

namespace VlkGame {

void GameTile::OnInit() {
  uiTile_ = GetComponent<host::LayoutGroup>();
  if (uiTile_) uiTile_->Room({});  // that of a list which had the node before
  GameUIContainer::OnInit();
}

void GameTile::OnShow(const std::any& param) {
  GameUIContainer::OnShow(param);
  if (ClearChildWhenShow) Clear();
}

}  // namespace VlkGame
