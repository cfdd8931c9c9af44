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
  static void Bind(UILogicBase& logic);
  static void Bind(GameUIComponent& control);

  template <class T>
  void operator()(std::string_view id, std::shared_ptr<T>& field, const GameUIComponent::ClickCallBack& onClick = {}) {
    auto control = GameUIComponent::New<T>();
    if (!Add(id, control)) return;
    field = control;
    if (onClick) control->AddClickCallBack(onClick);
  }

 private:
  UIControllerList(UILogicBase* logic, GameUIComponent* owner, host::GameObject* root);
  bool Add(std::string_view id, const std::shared_ptr<GameUIComponent>& control);

  UILogicBase* logic_;
  GameUIComponent* owner_;  // none: the logic itself
  host::GameObject* root_;
  UIControllerBinding* binding_;
};

}  // namespace VlkGame
