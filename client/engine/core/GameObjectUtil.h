#pragma once
#include <string>
#include <string_view>

namespace host {
class GameObject;
class Transform;
}  // namespace host

namespace VlkGame::Utils {

class GameObjectUtil {
 public:
  // The object itself or the first below it, depth first; none where nothing has that name.
  static host::GameObject* GetGameObjectByName(host::GameObject* obj, std::string_view name);
  // "self" is the object, whatever its children are called.
  static host::Transform* GetBindPoint(host::GameObject* obj, std::string_view name);
  // With everything below it.
  static void SetLayer(host::GameObject* go, int layer, bool enforceSet = false);
  // Appends "/" and the name of each object above, the nearest first.
  static void GetParentName(host::GameObject* obj, std::string& parentName);
};

}  // namespace VlkGame::Utils
