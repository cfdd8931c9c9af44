#pragma once
#include "host/canvas/LayoutGroup.h"
#include "ui/framework/controls/GameTextComponent.h"
#include "ui/framework/lists/GameUIContainer.h"

namespace VlkGame {

// A container whose items stand below a layout group, on the node or further down.
class GameTile : public GameUIContainer {
 public:
  bool ClearChildWhenShow = false;

  host::Transform* ContainerTransform() const override {
    return uiTile_ ? uiTile_->transform() : GameUIContainer::ContainerTransform();
  }
  void OnInit() override;
  void OnShow(const std::any& param) override;

 protected:
  bool IsTileList() const override { return true; }

  Ref<host::LayoutGroup> uiTile_;
};

class GameTileItem : public GameTextComponent {
 public:
  host::Transform* Transform() const { return gameObject ? gameObject->transform() : nullptr; }
};

}  // namespace VlkGame
