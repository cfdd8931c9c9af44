#pragma once
#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/core/Archetype.h"

namespace Velkin::Common {

class VlkComponent;

// A container as its components see it: the way to their neighbours.
class IVlkContainer {
 public:
  virtual ~IVlkContainer() = default;
  template <class T>
  T* GetComponent() const {
    return dynamic_cast<T*>(FindComponent(TypeOf<T>()));
  }

 protected:
  virtual VlkComponent* FindComponent(const Type& type) const = 0;
};

// Base of components that know their container.
class VlkComponent {
 public:
  virtual ~VlkComponent() = default;
  IVlkContainer* Owner() const { return owner_; }
  void Owner(IVlkContainer* owner) { owner_ = owner; }

 private:
  IVlkContainer* owner_ = nullptr;
};
using IVlkComponent = VlkComponent;

// An ordered list of components of the described base class CT, one of each class, which it owns. Main thread only.
template <class CT>
class VlkContainer : public virtual IVlkContainer {
 public:
  VlkContainer() = default;
  // The classes need CT as their first base. One that can't be made throws "can't add NAME".
  explicit VlkContainer(const std::vector<const Type*>& types) { AddAll(types); }
  explicit VlkContainer(const Archetype* archetype) { resetArchetype(archetype); }
  VlkContainer(const VlkContainer&) = delete;
  VlkContainer& operator=(const VlkContainer&) = delete;

  CT* AddComponent(std::unique_ptr<CT> child) {
    archetype_ = nullptr;
    return Add(std::move(child));
  }
  template <class T>
  T* AddComponent() {
    auto made = std::make_unique<T>();
    T* child = made.get();
    AddComponent(std::move(made));
    return child;
  }

  // The component of this very class, else the first that derives from it or implements it.
  template <class T>
  T* GetComponent() const {
    CT* found = Find(TypeOf<T>());
    if constexpr (requires { static_cast<T*>(found); }) return static_cast<T*>(found);
    else return dynamic_cast<T*>(found);
  }
  CT* GetComponentByIndex(int index) const {
    return index >= 0 && index < ComponentCount() ? childs[size_t(index)].get() : nullptr;
  }
  CT* operator[](int index) const { return GetComponentByIndex(index); }
  int ComponentCount() const { return int(childs.size()); }
  template <class Action>
  void ForEach(Action&& action) const {
    for (size_t i = 0; i < childs.size(); ++i) action(*childs[i]);
  }

 protected:
  // Drops all components and makes those of the archetype, if any.
  void resetArchetype(const Archetype* archetype) {
    Clear();
    if (archetype) AddAll(archetype->Types());
    archetype_ = archetype;
  }
  // Both hand over what they take out.
  std::unique_ptr<CT> removeAt(int index) {
    if (!GetComponentByIndex(index)) return nullptr;
    std::unique_ptr<CT> child = std::move(childs[size_t(index)]);
    childs.erase(childs.begin() + index);
    archetype_ = nullptr;
    return child;
  }
  std::vector<std::unique_ptr<CT>> Clear() {
    archetype_ = nullptr;
    return std::exchange(childs, {});
  }
  VlkComponent* FindComponent(const Type& type) const override { return dynamic_cast<VlkComponent*>(Find(type)); }

  std::vector<std::unique_ptr<CT>> childs;  // to be read; the functions above change it

 private:
  CT* Find(const Type& type) const {
    if (childs.empty()) return nullptr;
    if (!archetype_) {
      std::vector<const Type*> types;
      for (const auto& child : childs) types.push_back(&child->GetType());
      archetype_ = Archetype::Create(types);
    }
    return GetComponentByIndex(archetype_->Index(type));
  }
  CT* Add(std::unique_ptr<CT> child) {
    if (auto* component = dynamic_cast<VlkComponent*>(child.get())) component->Owner(this);
    return childs.emplace_back(std::move(child)).get();
  }
  void AddAll(const std::vector<const Type*>& types) {
    for (const Type* type : types) {
      if (!type->CanCreate() || !type->Is(TypeOf<CT>())) throw std::runtime_error("can't add " + type->Name());
      Add(std::unique_ptr<CT>(type->template New<CT>()));
    }
  }

  mutable const Archetype* archetype_ = nullptr;  // none: to be made anew from the components
};

}  // namespace Velkin::Common
