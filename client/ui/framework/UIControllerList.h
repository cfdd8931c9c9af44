#pragma once
// Binds the controls that a screen or a control has as fields, each to a node of its template:
//
//   void Controllers(UIControllerList& ui) override {
//     ui("Top:Title", title_);
//     ui("Top:Close", close_, {this, &TownUI::OnClose});
//   }
//
// A field whose node is missing stays empty, with an error in the log.
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

class UIControllerList {
 public:
  static void Bind(UILogicBase& owner, UILogicBase* logic, host::GameObject* root);
  static void Bind(GameUIComponent& owner, UILogicBase* logic, host::GameObject* root);
  // Makes a control for each field, and for their fields, once a class. The next binding takes them.
  static void MakeSpares(UILogicBase& owner);
  static void DropSpares();

  template <class T>
  void operator()(std::string_view id, std::shared_ptr<T>& field, const GameUIComponent::ClickCallBack& onClick = {}) {
    if (!root_) return AddSpare(GameUIComponent::New<T>());
    auto control = std::static_pointer_cast<T>(TakeSpare(typeid(T)));
    if (!control) control = GameUIComponent::New<T>();
    if (!Add(id, control)) return;
    field = control;
    if (onClick) control->AddClickCallBack(onClick);
  }

 private:
  UIControllerList(UILogicBase* logic, GameUIComponent* owner, host::GameObject* root);
  bool Add(std::string_view id, const std::shared_ptr<GameUIComponent>& control);

  void AddSpare(const std::shared_ptr<GameUIComponent>& control);
  static std::shared_ptr<GameUIComponent> TakeSpare(const std::type_info& type);

  UILogicBase* logic_;
  GameUIComponent* owner_;  // none: the logic itself
  host::GameObject* root_;  // none: it makes spares
  UIControllerBinding* binding_;
};

}  // namespace VlkGame
