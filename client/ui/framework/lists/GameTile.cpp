#include "ui/framework/lists/GameTile.h"

namespace VlkGame {

void GameTile::OnInit() {
  uiTile_ = GetComponent<host::LayoutGroup>();
  GameUIContainer::OnInit();
}

void GameTile::OnShow(const std::any& param) {
  GameUIContainer::OnShow(param);
  if (ClearChildWhenShow) Clear();
}

}  // namespace VlkGame
