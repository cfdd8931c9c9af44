#pragma once
#include <algorithm>
#include <memory>
#include <vector>

#include "host/base/Clock.h"
#include "worldmap/view/components/IComponent.h"

namespace Velkin::BigSceneFx {

// Owns components in order and drives them; OwnerT is the class that derives from it. A component that is taken out reads
// as gone at once, but its memory outlasts the frame: it may take itself out.
template <class OwnerT>
class ComponentContainer : public host::Tracked {
 public:
  using Component = IComponent<OwnerT>;

  ComponentContainer() = default;
  ComponentContainer(const ComponentContainer&) = delete;
  virtual ~ComponentContainer() = default;

  // From 1, counted for each OwnerT by itself.
  int64_t GUID() const { return mGUID; }

  // None of these four calls a hook.
  Component* AddComponent(std::unique_ptr<Component> comp) {
    comp->Owner(static_cast<OwnerT*>(this));
    return mListComponent.emplace_back(std::move(comp)).get();
  }
  template <class T>
  T* AddComponent() {
    return static_cast<T*>(AddComponent(std::make_unique<T>()));
  }
  template <class T>
  T* AddNew() {
    return AddComponent<T>();
  }
  template <class T>
  T* Add() {
    T* found = GetComponent<T>();
    return found ? found : AddComponent<T>();
  }
  template <class T>
  void EnableComponent(bool enable) {
    if (T* comp = enable ? Add<T>() : GetComponent<T>()) comp->Enable(enable);
  }

  // The first that is of the type or derives from it.
  virtual Component* GetComponent(const Type& type) const {
    for (auto& comp : mListComponent)
      if (comp->GetType().Is(type)) return comp.get();
    return nullptr;
  }
  template <class T>
  T* GetComponent() const {
    return As<T>(GetComponent(TypeOf<T>()));
  }
  template <class T>
  std::vector<T*> GetComponents() const {
    std::vector<T*> found;
    for (auto& comp : mListComponent)
      if (T* one = dynamic_cast<T*>(comp.get())) found.push_back(one);
    return found;
  }
  Component* GetComponentByIndex(int i) const { return i >= 0 && i < ComponentCount() ? mListComponent[size_t(i)].get() : nullptr; }
  int ComponentCount() const { return int(mListComponent.size()); }

  // Neither calls a hook.
  void DelComponentByIndex(int i) {
    if (GetComponentByIndex(i)) TakeOut(i)->Expire();
  }
  void DelComponent(Component* com) {
    auto found = std::ranges::find(mListComponent, com, &std::unique_ptr<Component>::get);
    DelComponentByIndex(int(found - mListComponent.begin()));
  }

  // Those that are added meanwhile wait for the next pass.
  virtual void Update() {
    for (passAt_ = 0, passEnd_ = ComponentCount(); passAt_ < passEnd_; ++passAt_) {
      Component* comp = mListComponent[size_t(passAt_)].get();
      if (comp->Enable()) comp->Update();
      if (!comp->Alive() || !comp->LifeOver()) continue;
      TakeOut(passAt_)->OnDestroy();
      comp->Expire();
    }
  }
  virtual void LateUpdate() {
    for (passAt_ = 0, passEnd_ = ComponentCount(); passAt_ < passEnd_; ++passAt_)
      if (Component& comp = *mListComponent[size_t(passAt_)]; comp.Enable()) comp.LateUpdate();
  }
  virtual void Start() {
    for (passAt_ = 0; passAt_ < ComponentCount(); ++passAt_) mListComponent[size_t(passAt_)]->Start();
  }
  virtual void OnDestroy() {
    for (passAt_ = 0; passAt_ < ComponentCount(); ++passAt_) mListComponent[size_t(passAt_)]->OnDestroy();
    ClearList();
  }
  virtual void ClearList() {
    while (ComponentCount()) DelComponentByIndex(ComponentCount() - 1);
  }

  template <class T>
  static T* As(Component* comp) {
    static_assert(std::is_same_v<decltype(&T::GetType), const Type& (T::*)() const>, "what is looked up needs its own DESCRIBE");
    if constexpr (std::is_base_of_v<Component, T>) return static_cast<T*>(comp);
    else return dynamic_cast<T*>(comp);
  }

 protected:
  std::vector<std::unique_ptr<Component>> mListComponent;

 private:
  Component* TakeOut(int i) {
    if (int frame = host::Clock::FrameCount(); std::exchange(takenOutIn_, frame) != frame) takenOut_.clear();
    takenOut_.push_back(std::move(mListComponent[size_t(i)]));
    mListComponent.erase(mListComponent.begin() + i);
    if (i < passEnd_) --passEnd_;
    if (i <= passAt_) --passAt_;
    return takenOut_.back().get();
  }

  static inline int64_t msGUID = 0;
  int64_t mGUID = ++msGUID;
  int passAt_ = 0, passEnd_ = 0;
  std::vector<std::unique_ptr<Component>> takenOut_;
  int takenOutIn_ = 0;
};

}  // namespace Velkin::BigSceneFx
