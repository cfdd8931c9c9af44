/*
 * Makes and removes screens by object name, with nothing remembered in between: the scene itself
 * tells whether a screen is there, for loading as for unloading.
 */
#include "ui/framework/UIUtils.h"

#include "host/assets/BuiltIn.h"
#include "host/base/Math.h"
#include "host/objects/GameObject.h"
#include "ui/framework/controls/GameTextComponent.h"

using host::GameObject;

namespace SlgGame {

GameObject* UIUtils::PreloadUI(const std::string& name, const std::string& path) {
  if (GameObject* found = GameObject::Find(name)) return found;
  auto* model = host::BuiltIn::Load<GameObject>(path);
  if (!model) return nullptr;
  GameObject* root = GameObject::Find("UI Root");
  GameObject* made = GameObject::Instantiate(model, root ? root->transform() : nullptr);
  // The lookup above goes by this name, so a copy without it would be made again at the next call.
  made->Name(name);
  return made;
}

void UIUtils::UnloadUI(const std::string& name, const std::string&) { host::DestroyNow(GameObject::Find(name)); }

void UIUtils::SetLabelColorByStr(VlkGame::GameTextComponent& label, const std::string& color) {
  if (color.empty()) label.Color({});
  else if (auto parsed = host::ParseColor(color)) label.Color(host::ToColor(*parsed));
}

}  // namespace SlgGame
