#include "ui/widgets/lists/GameListLayoutGroup.h"

#include "host/base/Guarded.h"
#include "host/objects/Copies.h"
#include "host/objects/Loop.h"

namespace SlgGame {

REGISTER(GameListLayoutGroup);

namespace {

std::vector<Ref<GameListLayoutGroup>> enabled;

// Grows as it runs: a list may lie in a row that another one shows just now.
void LaidOut() {
  for (size_t i = 0; i < enabled.size(); ++i)
    if (Ref group = enabled[i]) host::Guarded([&] { group->OnUpdateLayout(); });
  std::erase(enabled, nullptr);
}

}  // namespace

void GameListLayoutGroup::SetDirty() {
  if (ActiveAndEnabled()) host::Layout::Mark(m_Rect);
}

void GameListLayoutGroup::DropViews() {
  for (const auto& view : std::exchange(views_, {})) host::Destroy(view.get());
}

void GameListLayoutGroup::OnCopied(const host::Copies& copies) {
  for (const auto& view : views_) host::DestroyNow(copies.Of(view.get()));
}

void GameListLayoutGroup::Dispose() {
  DropViews();
  m_Rect = nullptr;
  OnCalculateLayout = OnApplyLayout = OnUpdateLayout = nullptr;
}

void GameListLayoutGroup::OnEnable() {
  UIBehaviour::OnEnable();
  static const bool hooked = (host::Loop::BeforeDraw() += &LaidOut, true);  // the canvases are there already, and come first
  (void)hooked;
  enabled.emplace_back(this);
  SetDirty();
}

void GameListLayoutGroup::OnDisable() {
  UIBehaviour::OnDisable();
  std::ranges::replace(enabled, Ref(this), Ref<GameListLayoutGroup>());
  host::Layout::Mark(m_Rect);
}

}  // namespace SlgGame
