/*
 * Checks, when its object wakes, that there is an image to choose for; without one the component
 * logs an error and removes itself.
 */
#include "ui/widgets/images/MultipleSprite.h"

#include "engine/core/D.h"
#include "host/canvas/Image.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

REGISTER(MultipleSprite);

void MultipleSprite::Awake() {
  if (GetComponent<host::Image>() || GetComponent<host::RawImage>()) return;
  VlkGame::D::Error("当前节点未找到Image | RawImage。 请先添加Image | RawImage ");
  // Nothing may touch the component after this.
  host::DestroyNow(this);
}

void MultipleSprite::Fields(host::FieldList& f) {
  f("eMultipleType", eMultipleType);
  f("gameCustom", gameCustom);
  f("gameCustom1", gameCustom1);
  f("gameCustom2", gameCustom2);
  f("gameCustom3", gameCustom3);
  f("gameCustom4", gameCustom4);
}

}  // namespace VkGUI
