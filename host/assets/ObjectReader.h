#pragma once
// Scene objects from JSON:
//
//   { "name": "Button", "layer": 5, "tag": "Ui", "active": false,
//     "components": { "RectTransform": { "sizeDelta": [200, 60] }, "Image": { "sprite": "button.png", "enabled": false } },
//     "children": [ ... ] }
//
// Children are in their parent's layer unless they say otherwise.
// With "template": "House.prefab" the object begins as a copy of that one, and its fields change the copy.
// A model ("template": "Soldier.glb") gives its nodes as children, below a SkinnedMeshRenderer that lacks only materials.
// Several components of one class: a list of such component objects. A field that points at an object or component
// names it by its path below the root ("" is the root), or by the name of another template.
#include "host/assets/JsonFields.h"

namespace host {

class Component;
class GameObject;

class ObjectReader {
 public:
  // `find` looks for assets.
  ObjectReader(std::string where, JsonFields::Finder find) : where_(std::move(where)), find_(std::move(find)) {}

  // Makes a template with its components. Their fields follow in ReadFields, once everything they may point at is there.
  GameObject* Read(const Json& json, std::string_view name);
  // Paths start below `root`; where there is none, at the names of the objects read.
  void ReadFields(GameObject* root);

 private:
  struct Part {
    Component* component;
    const Json* fields;
    std::string where;
  };
  GameObject* ReadObject(const Json& json, std::string_view name, const std::string& where, int layer, int depth);
  GameObject* CopyTemplate(const std::string& name, const std::string& where);
  void AddComponents(GameObject* object, const Json& json, const std::string& where);
  Object* Find(GameObject* root, const std::string& name, const Type& type) const;
  void Complain(const std::string& where, std::string_view problem) const;

  std::string where_;
  JsonFields::Finder find_;
  std::vector<Part> parts_;
  std::vector<GameObject*> roots_;
};

}  // namespace host
