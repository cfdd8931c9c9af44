/*
 * Fills the control fields that a class names in Controllers, by running that method with a list
 * whose state decides what each call does. With a root, a call takes a spare or makes a control,
 * sets it up on its node and hands it to the owning control or the logic. Without one, it only
 * makes controls and stores them by exact type for later bindings.
 */
#include "ui/framework/UIControllerList.h"

#include <map>
#include <set>
#include <typeindex>

#include "engine/core/D.h"
#include "ui/framework/UIControllerBinding.h"
#include "ui/framework/UILogicBase.h"

namespace VlkGame {
namespace {

// `owners` has the classes whose fields were walked already. `controls` is a multimap because a
// screen may have several fields of one type, each needing its own spare.
struct Spares {
  std::set<std::type_index> owners;
  std::multimap<std::type_index, std::shared_ptr<GameUIComponent>> controls;
};
Spares& TheSpares() {
  static auto* spares = new Spares;
  return *spares;
}

}  // namespace

UIControllerList::UIControllerList(UILogicBase* logic, GameUIComponent* owner, host::GameObject* root)
    : logic_(logic), owner_(owner), root_(root), binding_(root ? root->GetComponent<UIControllerBinding>() : nullptr) {}

void UIControllerList::Bind(UILogicBase& owner, UILogicBase* logic, host::GameObject* root) {
  UIControllerList list(logic, nullptr, root);
  owner.Controllers(list);
}
void UIControllerList::Bind(GameUIComponent& owner, UILogicBase* logic, host::GameObject* root) {
  UIControllerList list(logic, &owner, root);
  owner.Controllers(list);
}

void UIControllerList::MakeSpares(UILogicBase& owner) {
  UIControllerList list(nullptr, nullptr, nullptr);
  // insert tells whether the class is new, so preloading it twice adds nothing until DropSpares
  // empties the set.
  if (TheSpares().owners.insert(typeid(owner)).second) owner.Controllers(list);
}
void UIControllerList::DropSpares() { TheSpares() = {}; }
void UIControllerList::AddSpare(const std::shared_ptr<GameUIComponent>& control) {
  GameUIComponent& made = *control;
  TheSpares().controls.emplace(typeid(made), control);
  // The set also ends the recursion: a control class with a field of its own type is walked once.
  if (TheSpares().owners.insert(typeid(made)).second) made.Controllers(*this);
}
std::shared_ptr<GameUIComponent> UIControllerList::TakeSpare(const std::type_info& type) {
  // extract takes the entry out, so no spare is handed to two fields.
  auto spare = TheSpares().controls.extract(type);
  return spare ? std::move(spare.mapped()) : nullptr;
}

bool UIControllerList::Add(std::string_view id, const std::shared_ptr<GameUIComponent>& control) {
  // Must be set before UILogicBase::AddComponent, which ignores a control with another logic.
  control->LogicHandler = logic_;
  try {
    if (!control->Init(id, root_, binding_)) return false;
  } catch (...) {
    // An exception from one control ends here, so the fields listed after it are still bound.
    D::Error("[{0}] can't set up {1}: {2}", owner_ ? host::FullName(typeid(*owner_)) : logic_->ClassName(), id,
             host::ExceptionText());
    return false;
  }
  if (owner_) owner_->AddChild(control);
  else logic_->AddComponent(control);
  return true;
}

}  // namespace VlkGame
