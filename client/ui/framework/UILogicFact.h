#pragma once
#include <string>
#include <typeinfo>

#include "host/base/Type.h"

namespace host {
class GameObject;
}

namespace VlkGame {

class Frame;
class GameUIComponent;
class UILogicBase;

// Knows which class is behind a screen.
class UILogicFact {
 public:
  using Factory = UILogicBase* (*)();

  // Stands beside the class while its code is loaded. The latest counts: code that is loaded later replaces screens of
  // the game, and gives them back when it goes.
  class Registration {
   public:
    Registration(std::string templateName, Factory factory, const std::type_info* type = nullptr);
    ~Registration();
    Registration(const Registration&) = delete;
  };

  // The same for a class that is chosen while the game runs; it counts until Dispose.
  static void RegUILogic(const std::string& templateName, Factory factory);
  // Forgets those, and the controls made ahead.
  static void Dispose();

  // None where no class is registered for the template.
  static Factory GetInfo(const std::string& templateName);
  static UILogicBase* createLogic(Frame& frame);
  // Gives a loaded screen its logic, where there is a class for it.
  static void MakeUILogic(Frame& frame);
  static void EnableFrame(Frame& frame, bool enable);  // the canvas of its root

  // Fills the owner's fields with controls for the nodes below `root` (see UIControllerList.h).
  static void AutoBindUIAndLisenter(UILogicBase& owner, UILogicBase* logic, host::GameObject* root);
  static void AutoBindUIAndLisenter(GameUIComponent& owner, UILogicBase* logic, host::GameObject* root);
  // Makes those of a registered class, known by its full name, ahead of its first opening.
  static void PreloadUIComponents(const std::string& fullName);
};

}  // namespace VlkGame

// At namespace scope in the class's .cpp.
#define REGISTER_UI(templateName, Class)                                                       \
  static const ::VlkGame::UILogicFact::Registration REGISTER_JOIN(registeredUi_, __COUNTER__)( \
      templateName, []() -> ::VlkGame::UILogicBase* { return new Class; }, &typeid(Class))
