#pragma once
#include <map>
#include <string>
#include <vector>

#include "host/objects/GameObject.h"

namespace VlkGame {

// Keeps where the nodes of a template are, so that none has to be searched for.
class UIControllerBinding : public host::Component {
  DESCRIBE(UIControllerBinding, host::Component)

 public:
  struct BindingItem {
    std::string key;
    Ref<host::GameObject> obj;
    void Fields(host::FieldList& f) {
      f("key", key);
      f("obj", obj);
    }
  };

  std::vector<BindingItem> Bindings;

  // Unknown ids are searched for and remembered.
  host::GameObject* GetGameObject(std::string_view key);
  void SetBinding(const std::string& id, host::GameObject* go);
  void Fields(host::FieldList& f) override { f("bindings", Bindings); }

 private:
  std::map<std::string, Ref<host::GameObject>, std::less<>> bindingMaps_;
};

}  // namespace VlkGame
