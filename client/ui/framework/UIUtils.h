#pragma once
#include <string>

namespace host {
class GameObject;
}

namespace SlgGame {

// Screens that are there before the frame manager works: built-in templates below the scene object "UI Root".
class UIUtils {
 public:
  // The object of that name; made from the template where there is none yet. None where there is no such template.
  static host::GameObject* PreloadUI(const std::string& name, const std::string& path);
  static void UnloadUI(const std::string& name);
};

}  // namespace SlgGame
