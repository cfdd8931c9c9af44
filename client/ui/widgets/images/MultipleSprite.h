#pragma once
#include "host/draw/Sprite.h"
#include "host/objects/Component.h"

namespace VkGUI {

enum class EMultipleType { GameType, Language };

// Sprites for the image or raw image of its object, among which the hot-update half chooses.
class MultipleSprite : public host::Component {
  DESCRIBE(MultipleSprite, host::Component)

 public:
  EMultipleType eMultipleType = EMultipleType::GameType;
  Ref<host::Sprite> gameCustom, gameCustom1, gameCustom2, gameCustom3, gameCustom4;
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
};

}  // namespace VkGUI
