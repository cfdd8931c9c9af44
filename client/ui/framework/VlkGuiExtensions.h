#pragma once
#include <memory>
#include <string_view>

namespace host {
class GameObject;
class Transform;
}  // namespace host

namespace VlkGame {

class GameUIComponent;

// Nodes by their id: names joined by ":". An id that begins with the root's own name is the way down from it; any other
// may begin at any depth below, and the first in tree order counts.
class VlkGuiExtensions {
 public:
  static host::GameObject* GetGameObjectByID(host::GameObject* root, std::string_view id);
  // The same for a path ("a/b") below the object.
  static host::Transform* getChildByPath(host::Transform* transform, std::string_view path);
  // Whether the object and those above it bear the names of the id.
  static bool checkPathMatch(host::Transform* transform, std::string_view id);
  // The control that hears of the node's clicks.
  static std::shared_ptr<GameUIComponent> ToGameUIComponent(host::GameObject* node);
  template <class T>
  static std::shared_ptr<T> ToGameUIComponent(host::GameObject* node) {
    return std::dynamic_pointer_cast<T>(ToGameUIComponent(node));
  }
};

}  // namespace VlkGame
