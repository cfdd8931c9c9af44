#include "ui/framework/lists/GameTileLoop2.h"

#include "engine/core/D.h"
#include "ui/framework/GameObjectUtil.h"
#include "ui/framework/VlkGuiExtensions.h"

namespace VlkGame {

void GameTileLoop2::OnInit() {
  GameUIComponent::OnInit();
  host::Transform* parent = gameObject->transform()->Parent();
  scrollRect_ = parent ? parent->GetComponent<UIScrollRect>() : nullptr;
  if (!scrollRect_)
    D::Error("[GameTileLoop2] {0} lies in no UIScrollRect", UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject));
  IsAdvancedTextFinish = true;
  AdvancedTextFinish();
}

GameUIComponent::Ptr<GameUIComponent> GameTileLoop2::ControlOf(GameObject* node) {
  return VlkGuiExtensions::ToGameUIComponent(node);
}

}  // namespace VlkGame
