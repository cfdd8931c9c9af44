/*
 * Builds template objects from JSON in two passes. Read makes an object, its components and its
 * children, depth first, and queues each component in parts_ with a pointer to its JSON fields.
 * ReadFields then fills those fields, because a field may point at an object that is read later
 * than itself. The JSON must therefore stay alive and unmoved from Read until ReadFields is done.
 * Problems are logged with the path of the object, and reading goes on with what is left.
 */
#include "host/assets/ObjectReader.h"

#include "host/assets/AssetLoader.h"
#include "host/base/Log.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

// Bounds the recursion of ReadObject. The root has depth 0, so 201 levels are read and the next
// one is refused.
constexpr int kDeepest = 200;

// A missing key leaves `value` as it was, so callers put the default there first. A value of the
// wrong type throws before anything is assigned.
template <class T>
void Take(const Json& json, const char* name, T& value) {
  if (auto found = json.find(name); found != json.end()) value = found->template get<T>();
}

// Calls `each` with (class name, fields) in order, for both ways to write components.
template <class Each>
void ForComponents(const Json& json, Each each) {
  // Lists are flattened by recursion, while a value that is neither list nor object yields
  // nothing.
  if (json.is_array()) {
    for (auto& item : json) ForComponents(item, each);
  } else if (json.is_object()) {
    for (auto& [name, fields] : json.items()) each(name, fields);
  }
}

}  // namespace

void ObjectReader::Complain(const std::string& where, std::string_view problem) const {
  Console::Write(LogType::Error, where_ + " " + where + ": " + std::string(problem));
}

GameObject* ObjectReader::Read(const Json& json, std::string_view name) {
  GameObject* root = ReadObject(json, name, "", 0, 0);
  if (root) roots_.push_back(root);
  return root;
}

GameObject* ObjectReader::ReadObject(const Json& json, std::string_view name, const std::string& where, int layer, int depth) {
  // The object's own name isn't known yet, so the complaint carries the path of its parent.
  if (!json.is_object() || depth > kDeepest) {
    Complain(where, depth > kDeepest ? "too deep" : "is no object");
    return nullptr;
  }
  std::string own(name), source;
  try {
    // The later source wins: the caller's name, then the stem of the template, then "name". A copy
    // of "House.prefab" without a name of its own is called House.
    Take(json, "template", source);
    if (!source.empty()) own = StemOf(source);
    Take(json, "name", own);
  } catch (const Json::exception& e) {
    Complain(where, e.what());
  }
  static constexpr std::string_view known[] = {"template", "name", "tag", "layer", "active", "components", "children"};
  for (auto& [key, value] : json.items())
    if (std::find(std::begin(known), std::end(known), key) == std::end(known)) Complain(where, "there is no such field as " + key);

  std::string path = where.empty() ? own : where + "/" + own;
  auto components = json.find("components");
  // A template that can't be found leaves null here, and the object is then built from nothing
  // with the rest of its fields.
  GameObject* object = source.empty() ? nullptr : CopyTemplate(source, path);
  if (!object) {
    const Type* transform = nullptr;
    // The class of the transform has to be settled before the object is made, since AddComponents
    // won't add one afterwards. The first transform class in the list wins.
    if (components != json.end())
      ForComponents(*components, [&](const std::string& type, const Json&) {
        const Type* found = Type::Find(type);
        if (!transform && found && found->Is(TypeOf<Transform>())) transform = found;
      });
    object = GameObject::CreateTemplate(own, transform ? transform->New<Transform>() : nullptr);
    // Only a new object takes over its parent's layer; a copy keeps that of its template unless
    // "layer" says otherwise.
    object->Layer(layer);
  }
  object->Name(own);
  // The present values serve as defaults, so a copy keeps what the JSON doesn't mention. The
  // setters come after all three reads: if one value has the wrong type, none of them is applied.
  try {
    std::string tag = object->Tag();
    layer = object->Layer();
    bool active = object->ActiveSelf();
    Take(json, "tag", tag);
    Take(json, "layer", layer);
    Take(json, "active", active);
    object->Tag(tag);
    object->Layer(layer);
    object->SetActive(active);
  } catch (const Json::exception& e) {
    Complain(path, e.what());
  }
  if (components != json.end()) AddComponents(object, *components, path);
  if (auto children = json.find("children"); children != json.end()) {
    for (auto& child : *children)
      if (GameObject* made = ReadObject(child, "GameObject", path, object->Layer(), depth + 1))
        made->transform()->Parent(object->transform(), false);
  }
  return object;
}

GameObject* ObjectReader::CopyTemplate(const std::string& name, const std::string& where) {
  auto* source = static_cast<GameObject*>(find_(name, TypeOf<GameObject>()));
  if (!source) {
    Complain(where, "there is no template " + name);
    return nullptr;
  }
  // Below a template, so that the copy doesn't wake in a scene.
  GameObject* holder = GameObject::CreateTemplate("");
  GameObject* copy = GameObject::Instantiate(source, holder->transform());
  // The copy has to leave the holder before the holder is destroyed, or it would go with it.
  copy->transform()->Parent(nullptr, false);
  DestroyNow(holder);
  return copy;
}

void ObjectReader::AddComponents(GameObject* object, const Json& json, const std::string& where) {
  // Components that no JSON entry has claimed yet. It is a copy, because AddComponent changes the
  // object's own list.
  std::vector<Component*> there(object->Components().begin(), object->Components().end());
  ForComponents(json, [&](const std::string& name, const Json& fields) {
    const Type* type = Type::Find(name);
    // The transform, or one that came with the template.
    auto found = std::find_if(there.begin(), there.end(), [&](Component* one) { return &one->GetType() == type; });
    Component* component = nullptr;
    if (found != there.end()) {
      component = *found;
      // Each one can be claimed once. With one Image in the template and two in the JSON, the
      // first entry changes the existing Image and the second adds another.
      there.erase(found);
    } else if (type && !type->Is(TypeOf<Transform>())) {
      component = object->AddComponent(*type);
    }
    if (!component) return Complain(where, "there is no component class " + name);
    // Points into the caller's JSON instead of copying it.
    parts_.push_back({component, &fields, where + " " + name});
  });
}

// Resolves a reference for ReadFields. Types other than objects and components go straight to the
// asset finder.
Object* ObjectReader::Find(GameObject* root, const std::string& name, const Type& type) const {
  bool isObject = type.Is(TypeOf<GameObject>());
  if (!isObject && !type.Is(TypeOf<Component>())) return find_(name, type);
  GameObject* found = nullptr;
  if (root) {
    if (Transform* at = root->transform()->Find(name)) found = at->gameObject();
  } else {
    // Without a root, the first part of the path picks the root by name. "Menu/Button/Icon" looks
    // for "Button/Icon" below Menu; plain "Menu" leaves an empty rest, which stands for Menu
    // itself. Where several roots share a name, the first that has the rest of the path wins.
    size_t slash = std::min(name.find('/'), name.size());
    for (GameObject* one : roots_) {
      if (found || one->Name() != name.substr(0, slash)) continue;
      if (Transform* at = one->transform()->Find(name.substr(std::min(slash + 1, name.size())))) found = at->gameObject();
    }
  }
  // Objects that were read come before a template asset of the same name.
  if (!found) found = static_cast<GameObject*>(find_(name, TypeOf<GameObject>()));
  if (isObject || !found) return found;
  // The first component of this class or of one derived from it.
  for (Component* component : found->Components())
    if (component->GetType().Is(type)) return component;
  return nullptr;
}

void ObjectReader::ReadFields(GameObject* root) {
  for (auto& [component, fields, where] : parts_) {
    JsonFields reader(*fields, where_ + " " + where, [&](auto& name, auto& type) { return Find(root, name, type); });
    // The flag that every component has beside its own fields.
    struct All {
      Component& component;
      void Fields(FieldList& f) {
        bool enabled = component.Enabled();
        f("enabled", enabled);
        component.Enabled(enabled);
        component.Fields(f);
      }
    } all{*component};
    reader.Read(all);
  }
  // The pointers into the JSON aren't needed any more, and a second call won't apply the same
  // fields again.
  parts_.clear();
}

}  // namespace host
