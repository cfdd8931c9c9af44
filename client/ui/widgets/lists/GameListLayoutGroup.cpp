#include "ui/widgets/lists/GameListLayoutGroup.h"

#include "host/objects/Loop.h"

namespace SlgGame {

REGISTER(GameListLayoutGroup);

void GameListLayoutGroup::SetDirty() {
  if (ActiveAndEnabled()) host::Layout::Mark(m_Rect);
}

void GameListLayoutGroup::Dispose() {
  m_Rect = nullptr;
  OnCalculateLayout = OnApplyLayout = OnUpdateLayout = nullptr;
}

void GameListLayoutGroup::OnEnable() {
  UIBehaviour::OnEnable();
  host::Loop::BeforeDraw() += {this, &GameListLayoutGroup::LaidOut};  // the canvases are there already, and come first
  SetDirty();
}

void GameListLayoutGroup::OnDisable() {
  UIBehaviour::OnDisable();
  host::Loop::BeforeDraw() -= {this, &GameListLayoutGroup::LaidOut};
  host::Layout::Mark(m_Rect);
}

}  // namespace SlgGame
