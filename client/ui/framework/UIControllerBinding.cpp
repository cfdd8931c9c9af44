/*
 * Finds nodes of a template by key, from a saved list that the first lookup turns into a map. What
 * the list lacks is searched for from the component's own node and noted in the map only, so
 * SetBinding, which clears the map, also drops those finds.
 */
#include "ui/framework/UIControllerBinding.h"

#include "engine/core/D.h"
#include "ui/framework/VlkGuiExtensions.h"

namespace VlkGame {

REGISTER(UIControllerBinding);

host::GameObject* UIControllerBinding::GetGameObject(std::string_view key) {
  if (bindingMaps_.empty())
    for (const BindingItem& item : Bindings) bindingMaps_[item.key] = item.obj;
  auto found = bindingMaps_.find(key);
  // An entry whose node is empty doesn't count: the search runs again and its result replaces the
  // entry.
  if (found != bindingMaps_.end() && found->second) return found->second;
  host::GameObject* node = VlkGuiExtensions::GetGameObjectByID(gameObject(), key);
  if (node) bindingMaps_.insert_or_assign(std::string(key), node);
  return node;
}

void UIControllerBinding::SetBinding(const std::string& id, host::GameObject* go) {
  if (!go) return D::Error("[UIControllerBinding.SetBinding] go is null: {0}", id);
  auto found = std::ranges::find(Bindings, id, &BindingItem::key);
  if (found != Bindings.end()) {
    if (found->obj != go) D::Error("[UIControllerBinding.SetBinding] key exists: {0}", id);
    return;
  }
  Bindings.push_back({id, go});
  bindingMaps_.clear();  // it is made anew, with this one
}

}  // namespace VlkGame
