#pragma once
#include <span>
#include <stdexcept>

#include "worldmap/view/components/ComponentContainer.h"

namespace Velkin::BigSceneFx {

// The component classes that a kind of container starts with, in order.
class ComponentTypeList {
 public:
  using Types = std::vector<const Type*>;

  // Throws std::invalid_argument at a class that is no component of this kind, or is there already; earlier ones stay.
  void AppendTypes(const Types& types);
  int Count() const { return int(compList.size()); }
  const Types& ComponentTypes() const { return compList; }
  // Of the first that is of the type or derives from it; -1 for none.
  int GetComponentIndex(const Type& type) const;
  bool HasComponent(const Type& type) const { return GetComponentIndex(type) != -1; }

 protected:
  explicit ComponentTypeList(const Type& component) : component_(component) {}

  Types compList;

 private:
  const Type& component_;
  mutable std::vector<std::pair<const Type*, int>> indexMapping;  // with every answer given so far
};

template <class T>
class Archetype : public ComponentTypeList {
 public:
  Archetype() : ComponentTypeList(TypeOf<IComponent<T>>()) {}
  virtual ~Archetype() = default;

  // An empty one of the same class.
  virtual std::unique_ptr<Archetype> Instantiate() const = 0;
  std::unique_ptr<Archetype> AppendToNewArchetype(const Types& types) const {
    auto longer = Instantiate();
    longer->AppendTypes(compList);
    longer->AppendTypes(types);
    return longer;
  }

  // Gives it one component of each class, and starts it.
  void InitializeContainer(T& container) const {
    ComponentContainer<T>& base = container;
    for (const Type* type : compList) {
      std::unique_ptr<IComponent<T>> comp(type->New<IComponent<T>>());
      if (!comp) throw std::logic_error(type->Name() + " can't be made without arguments");
      base.AddComponent(std::move(comp));
    }
    base.Start();
  }
};

// Its first components are those of its archetype, which outlives it: they are found without a search.
template <class T, class AT>
class ArchetypeComponentContainer : public ComponentContainer<T> {
 public:
  using Component = IComponent<T>;
  using ComponentContainer<T>::GetComponent;

  explicit ArchetypeComponentContainer(const AT& archetype) : archetype(archetype) {}
  const AT& Archetype() const { return archetype; }

  Component* GetComponent(const Type& type) const override {
    int index = archetype.GetComponentIndex(type);
    return index < 0 ? ComponentContainer<T>::GetComponent(type) : Checked(index, type);
  }
  template <class C>
  C* GetArchetypeComponent() const {
    return ComponentContainer<T>::template As<C>(Checked(archetype.GetComponentIndex(TypeOf<C>()), TypeOf<C>()));
  }

  // Ends those that were added later, the last first.
  void RemoveDynamicComponents() {
    while (this->ComponentCount() > archetype.Count()) {
      Component* last = this->mListComponent.back().get();
      last->OnDestroy();
      this->DelComponent(last);
    }
  }

  // Throws std::bad_cast where another has moved up to the place.
  Component* Checked(int index, const Type& type) const {
    Component* comp = this->GetComponentByIndex(index);
    if (comp && &comp->GetType() != &type && !comp->GetType().Is(type)) throw std::bad_cast();
    return comp;
  }

 protected:
  const AT& archetype;
};

// Remembers where containers of one archetype have their CT.
template <class T, class AT, class CT>
struct SingletonArchetypeComponentAccessor {
  int ComponentIndex = 0;  // 0 not looked up, -1 absent, else one more than the index

  CT* GetComponent(const ArchetypeComponentContainer<T, AT>& container) {
    if (ComponentIndex == 0) {
      int index = container.Archetype().GetComponentIndex(TypeOf<CT>());
      ComponentIndex = index < 0 ? -1 : index + 1;
    }
    return ComponentContainer<T>::template As<CT>(container.Checked(ComponentIndex - 1, TypeOf<CT>()));
  }
};

}  // namespace Velkin::BigSceneFx
