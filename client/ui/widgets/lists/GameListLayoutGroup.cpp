#include "ui/widgets/lists/GameListLayoutGroup.h"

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
  SetDirty();
}

void GameListLayoutGroup::OnDisable() {
  UIBehaviour::OnDisable();
  host::Layout::Mark(m_Rect);
}

}  // namespace SlgGame
