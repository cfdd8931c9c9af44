#pragma once
#include <memory>
#include <span>
#include <typeinfo>
#include <vector>

#include "host/objects/Component.h"
#include "host/objects/Transform.h"

namespace host {

class Scene;

// An object of a scene: a name, a place in the tree, flags, and components. Scenes own their root objects, objects own
// their children and components: destroy with Destroy or DestroyNow, never with delete.
// A template (asset) is an object tree outside any scene: nothing in it wakes until a clone stands in a scene.
class GameObject final : public Object {
  DESCRIBE(GameObject, Object)

 public:
  // In the active scene, or below `parent`.
  static GameObject* Create(std::string_view name, Transform* parent = nullptr);
  // The same with another class of transform, for canvas objects.
  template <class T>
  static GameObject* CreateWith(std::string_view name, Transform* parent = nullptr) {
    return Place(new GameObject(name, new T), parent);
  }
  // Outside any scene.
  static GameObject* CreateTemplate(std::string_view name, Transform* transform = nullptr);
  // A copy with all children and components, named "NAME(Clone)", in the active scene or below `parent` with its local
  // values. References inside the copied tree point into the copy.
  static GameObject* Instantiate(const GameObject* source, Transform* parent = nullptr);
  // At the top of the active scene, at its place before anything in it wakes.
  static GameObject* Instantiate(const GameObject* source, const Vec3& position, const Quat& rotation);

  Transform* transform() const { return transform_; }

  bool ActiveSelf() const { return active_; }
  bool ActiveInHierarchy() const { return activeInTree_; }
  void SetActive(bool active);
  // For whoever moves a screen out of sight without switching it off: all below it counts as closed. To show it wakes it, too.
  void TellScreenShown(bool shown);
  bool IsOnShow() const { return onShow_; }  // false on a closed screen

  int Layer() const { return layer_; }  // 0 to 31
  void Layer(int layer) { layer_ = layer; }
  void SetLayerRecursively(int layer);
  const std::string& Tag() const { return tag_; }
  void Tag(std::string_view tag) { tag_ = tag; }

  Scene* scene() const { return scene_; }
  bool IsTemplate() const { return scene_ == nullptr; }

  template <class T>
  T* AddComponent() {
    T* component = new T;
    Add(component);
    return component;
  }
  // By registered name; none where there is no such component class.
  Component* AddComponent(const Type& type);

  // The first that is a T or derives from it, interfaces included.
  template <class T>
  T* GetComponent() const {
    for (Component* component : components_) {
      if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponents() const {
    std::vector<T*> found;
    for (Component* component : components_)
      if (T* one = dynamic_cast<T*>(component)) found.push_back(one);
    return found;
  }
  // This object first, then depth first.
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool inactiveToo = false) const {
    std::vector<T*> found;
    Collect(found, inactiveToo);
    return found;
  }
  template <class T>
  T* GetComponentInChildren(bool inactiveToo = false) const {
    if (inactiveToo || activeInTree_ || IsTemplate())
      if (T* own = GetComponent<T>()) return own;
    for (Transform* child : transform_->Children())
      if (T* found = child->gameObject()->template GetComponentInChildren<T>(inactiveToo)) return found;
    return nullptr;
  }
  template <class T>
  T* GetComponentInParent() const {
    for (const Transform* at = transform_; at; at = at->Parent())
      if (T* found = at->gameObject()->template GetComponent<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetOrAddComponent() {
    T* found = GetComponent<T>();
    return found ? found : AddComponent<T>();
  }
  std::span<Component* const> Components() const { return components_; }

  // Active objects of all scenes: "name", or "/root/child" from the roots.
  static GameObject* Find(std::string_view path);

 protected:
  void OnDestroyed() override;

 private:
  friend class Component;
  friend class Scene;
  friend class Transform;

  GameObject(std::string_view name, Transform* transform);
  ~GameObject() override;
  static GameObject* Place(GameObject* object, Transform* parent);
  void Add(Component* component);
  void RefreshTree();  // after a flag, a parent or the scene changed
  void SetScene(Scene* scene);
  GameObject* CopyTree(Copies& copies) const;
  GameObject* Copy() const;
  void SettleCopies(const Copies& copies) const;

  template <class T>
  void Collect(std::vector<T*>& found, bool inactiveToo) const {
    if (!inactiveToo && !activeInTree_ && !IsTemplate()) return;
    for (Component* component : components_)
      if (T* one = dynamic_cast<T*>(component)) found.push_back(one);
    for (Transform* child : transform_->Children()) child->gameObject()->Collect(found, inactiveToo);
  }

  Transform* transform_;
  std::vector<Component*> components_;  // the transform first
  Scene* scene_ = nullptr;
  std::string tag_ = "Untagged";
  int layer_ = 0;
  bool active_ = true, activeInTree_ = false;
  bool shown_ = true, onShow_ = true;  // the same for screens
};

template <class T>
T* Component::GetComponent() const {
  return owner_ ? owner_->GetComponent<T>() : nullptr;
}

}  // namespace host
