/*
 * Builds the small canvases that head widgets of one template share below a root, and links canvas
 * and widget both ways. AddChild sets the widget's CanvasContainer and the destructor clears it,
 * while Remove leaves that pointer to its caller.
 */
#include "worldmap/objects/heads/UI3DRootInfo.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/GraphicRaycaster.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"

namespace SlgGame {

int UI3DRootContainer::MaxChildCnt = 10;

UI3DRootContainer::UI3DRootContainer(UI3DRootInfo& rootInfo, const std::string& resName, int canvasOrder)
    : resName(resName), rootInfo(&rootInfo) {
  auto* node = host::GameObject::CreateWith<host::RectTransform>(resName, rootInfo.root);
  node->Layer(rootInfo.layer);
  canvas = node->AddComponent<host::Canvas>();
  if (canvasOrder > 0) {
    canvas->OverrideSorting(true);
    canvas->SortingOrder(canvasOrder);
  }
  node->AddComponent<host::GraphicRaycaster>();
  widget = node->transform()->rectTransform();
  widget->Pivot({0, 0});
  widget->Anchors({0, 0}, {1, 1});
  widget->AnchoredPosition({0, 0});
  widget->SizeDelta({0, 0});
}

UI3DRootContainer::~UI3DRootContainer() {
  // Only a link that still points here is cleared; a widget that now hangs in another container
  // keeps its own.
  for (const auto& ui : _uiSet)
    if (ui && ui->CanvasContainer == this) ui->CanvasContainer = nullptr;
}

bool UI3DRootContainer::AddChild(GameSceneUIBase* ui) {
  // With MaxChildCnt at 10 an eleventh widget is refused, as is one that is already held.
  if (IsFull() || std::ranges::find(_uiSet, ui, &Ref<GameSceneUIBase>::get) != _uiSet.end()) return false;
  _uiSet.emplace_back(ui);
  ui->CanvasContainer = this;
  return true;
}

void UI3DRootContainer::Remove(GameSceneUIBase* ui) {
  std::erase_if(_uiSet, [&](const auto& own) { return own.get() == ui; });
  // With *firstOpen_ at 4, a place freed in container 2 lowers it to 2, while one freed in
  // container 6 leaves it at 4.
  if (firstOpen_) *firstOpen_ = std::min(*firstOpen_, index_);
}

}  // namespace SlgGame
