#pragma once
#include <string>

namespace VlkGame {

class Frame;
class UILogicBase;

// Knows which class is behind a screen.
class UILogicFact {
 public:
  using Factory = UILogicBase* (*)();

  // Stands beside the class while its code is loaded. The latest counts: code that is loaded later replaces screens of
  // the game, and gives them back when it goes.
  class Registration {
   public:
    Registration(std::string templateName, Factory factory);
    ~Registration();
    Registration(const Registration&) = delete;
  };

  // None where no class is registered for the template.
  static Factory GetInfo(const std::string& templateName);
  // Gives a loaded screen its logic, where there is a class for it.
  static void MakeUILogic(Frame& frame);
};

}  // namespace VlkGame

// At namespace scope in the class's .cpp.
#define REGISTER_UI(templateName, Class)                                                       \
  static const ::VlkGame::UILogicFact::Registration REGISTER_JOIN(registeredUi_, __COUNTER__)( \
      templateName, []() -> ::VlkGame::UILogicBase* { return new Class; })
