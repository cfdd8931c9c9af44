#pragma once
#include <string>

namespace host {
class GameObject;
}

namespace VlkGame {
class GameTextComponent;
}

namespace SlgGame {

// Screens that are there before the frame manager works: built-in templates below the scene object "UI Root".
class UIUtils {
 public:
  // The object of that name; made from the template where there is none yet. None where there is no such template.
  static host::GameObject* PreloadUI(const std::string& name, const std::string& path);
  static void UnloadUI(const std::string& name, const std::string& path = {});

  // "#rrggbb" or a colour's name; white for an empty text. What is no colour leaves the label as it is.
  static void SetLabelColorByStr(VlkGame::GameTextComponent& label, const std::string& color);
};

}  // namespace SlgGame
