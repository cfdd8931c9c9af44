/*
 * Projects a world position through the main camera in each LateUpdate and makes the result the
 * widget's anchored position. Start looks up the canvas and root among the ancestors; without
 * both, LateUpdate does nothing.
 */
#include "ui/widgets/input/UIUpdatePositionFromWorld.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VkGUI {

REGISTER(UIUpdatePositionFromWorld);

void UIUpdatePositionFromWorld::Start() {
  host::Transform* parent = transform()->Parent();
  if (!parent) return;
  canvas_ = parent->GetComponent<host::Canvas>();
  root_ = parent->Parent();
}

void UIUpdatePositionFromWorld::LateUpdate() {
  if (!root_ || !canvas_) return;
  if (!ManualUpdate) {
    root_->Position(host::Vec3(0));
    root_->Rotation({1, 0, 0, 0});
    if (!root_->Parent()) return;
    worldPosition_ = root_->Parent()->Position();
  }
  host::Camera *ui = VkGUITools::UICamera, *world = host::Camera::Main();
  if (!ui || !world) return;
  // Done once, on the first frame that has both cameras, as Start may come before them.
  if (!std::exchange(seen_, true)) {
    canvas_->WorldCamera(ui);
    root_->gameObject()->SetLayerRecursively(std::max(VlkGame::Facade::UI::Externals::LayerDefUI, 0));
  }
  auto* rect = transform()->rectTransform();
  // Pixels become canvas units: 960 at a scale factor of 1.5 gives 640.
  host::Vec2 screen = host::RectTransform::WorldToScreen(world, worldPosition_) / canvas_->ScaleFactor();
  if (rect) rect->AnchoredPosition3D({screen, 0});
}

}  // namespace VkGUI
