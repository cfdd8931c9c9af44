/*
 * Sizes a control in two ways: by the minimum of its layout element, where it has one, or straight
 * on its rectangle.
 */
#include "host/canvas/LayoutElement.h"
#include "ui/framework/GameUIComponent.h"
#include "util/SysUtil.h"

namespace Utils {

void SysUtil::SetUIWidthHeight(VlkGame::GameUIComponent* control, float width, float height) {
  auto* layout = control->gameObject->GetComponent<host::LayoutElement>();
  if (!layout) return;
  // -1 leaves a side alone: (200, -1) sets the minimum width to 200 and keeps the minimum height.
  if (width != -1) layout->MinWidth(width);
  if (height != -1) layout->MinHeight(height);
}

void SysUtil::SetComUIWidthHeight(VlkGame::GameUIComponent* control, float width, float height) {
  control->Widget()->SetSize(0, width);
  control->Widget()->SetSize(1, height);
}

}  // namespace Utils
