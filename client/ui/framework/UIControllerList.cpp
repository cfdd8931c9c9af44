#include "ui/framework/UIControllerList.h"

#include "engine/core/D.h"
#include "ui/framework/UIControllerBinding.h"
#include "ui/framework/UILogicBase.h"

namespace VlkGame {

UIControllerList::UIControllerList(UILogicBase* logic, GameUIComponent* owner, host::GameObject* root)
    : logic_(logic), owner_(owner), root_(root), binding_(root->GetComponent<UIControllerBinding>()) {}

void UIControllerList::Bind(UILogicBase& logic) {
  UIControllerList list(&logic, nullptr, logic.Root());
  logic.Controllers(list);
}
void UIControllerList::Bind(GameUIComponent& control) {
  UIControllerList list(control.LogicHandler, &control, control.gameObject);
  control.Controllers(list);
}

bool UIControllerList::Add(std::string_view id, const std::shared_ptr<GameUIComponent>& control) {
  control->LogicHandler = logic_;
  try {
    if (!control->Init(id, root_, binding_)) return false;
  } catch (...) {
    D::Error("[{0}] can't set up {1}: {2}", owner_ ? host::FullName(typeid(*owner_)) : logic_->ClassName(), id,
             host::ExceptionText());
    return false;
  }
  if (owner_) owner_->AddChild(control);
  else logic_->AddComponent(control);
  return true;
}

}  // namespace VlkGame
