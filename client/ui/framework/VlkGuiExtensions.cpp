/*
 * Walks object trees by ids such as "Main:Top:Btn", downwards to find a node and upwards to check
 * one, and reads a control back from a node's click listener.
 */
#include "ui/framework/VlkGuiExtensions.h"

#include <algorithm>
#include <string>

#include "ui/framework/GameUIComponent.h"

using host::GameObject;
using host::Transform;

namespace VlkGame {

GameObject* VlkGuiExtensions::GetGameObjectByID(GameObject* root, std::string_view id) {
  if (!root) return nullptr;
  std::string path(id);
  std::ranges::replace(path, ':', '/');
  const std::string& name = root->Name();
  if (path == name) return root;
  // Below the root "Main", "Main/Top" leaves "Top" to look for, and a miss there ends the search.
  // The slash keeps "Main2/Top" from counting as rooted.
  bool fromRoot = path.starts_with(name) && path[name.size()] == '/';
  Transform* found =
      fromRoot ? root->transform()->Find(std::string_view(path).substr(name.size() + 1)) : getChildByPath(root->transform(), path);
  return found ? found->gameObject() : nullptr;
}

Transform* VlkGuiExtensions::getChildByPath(Transform* transform, std::string_view path) {
  if (Transform* found = transform->Find(path)) return found;
  for (Transform* child : transform->Children())
    if (Transform* found = getChildByPath(child, path)) return found;
  return nullptr;
}

bool VlkGuiExtensions::checkPathMatch(Transform* transform, std::string_view id) {
  for (; transform; transform = transform->Parent()) {
    // The id is used up from its end. Without a colon rfind gives npos, which wraps to 0 at + 1,
    // so the whole rest is compared.
    size_t colon = id.rfind(':');
    if (transform->Name() != id.substr(colon + 1)) return false;
    if (colon == id.npos) return true;
    id = id.substr(0, colon);
  }
  return false;
}

std::shared_ptr<GameUIComponent> VlkGuiExtensions::ToGameUIComponent(GameObject* node) {
  auto* listener = node ? node->GetComponent<VkGUI::EventTriggerListener>() : nullptr;
  // The pointer form of any_cast gives null for a parameter of another type instead of throwing.
  auto* control = listener ? std::any_cast<std::shared_ptr<GameUIComponent>>(&listener->parameter) : nullptr;
  return control ? *control : nullptr;
}

}  // namespace VlkGame
