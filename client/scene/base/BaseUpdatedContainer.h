#pragma once
// What scenes, entities and cameras have in common: a list of components that are started, updated and destroyed together.
#include "engine/core/VlkContainer.h"
#include "host/base/Ref.h"

namespace Velkin::Scenes::Base {

class IStartDispose {
 public:
  virtual ~IStartDispose() = default;
  virtual void Start() = 0;
  virtual void OnDestroy() = 0;
};

class IUpdate {
 public:
  virtual ~IUpdate() = default;
  virtual void Update() = 0;
};

class ILateUpdate {
 public:
  virtual ~ILateUpdate() = default;
  virtual void LateUpdate() = 0;
};

class IEnable {
 public:
  virtual ~IEnable() = default;
  virtual bool Enable() const = 0;
  virtual void Enable(bool enable) = 0;
};

class IBaseUpdatedComponent : public Common::IVlkComponent,
                              public IStartDispose,
                              public IUpdate,
                              public ILateUpdate,
                              public IEnable {
 public:
  virtual bool LifeOver() const = 0;
};

// Only an enabled one is updated. One whose life is over is taken out and destroyed by its container's next update.
class BaseUpdatedComponent : public IBaseUpdatedComponent, public host::Tracked {
  DESCRIBE(BaseUpdatedComponent)

 public:
  bool LifeOver() const override { return false; }
  void Start() override {}
  void OnDestroy() override {}
  void Update() override {}
  void LateUpdate() override {}

  bool Enable() const final { return mEnable; }
  void Enable(bool enable) final { SetEnable(enable); }
  void SetEnable(bool bEnable) {
    if (std::exchange(mEnable, bEnable) == bEnable) return;
    bEnable ? OnEnabled() : OnDisabled();
  }

 protected:
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}

  bool mEnable = true;
};

// A component that has left the list stays in memory with its container, so it may end it from within any of its calls.
template <class T>
class BaseUpdatedContainer : public Common::VlkContainer<T> {
 public:
  explicit BaseUpdatedContainer(const Common::Archetype* archetype) : BaseUpdatedContainer(archetype, Unstarted()) {
    BaseUpdatedContainer::Start();
  }

  virtual void Start() {
    this->ForEach([](T& component) { component.Start(); });
  }

  // Components that are added meanwhile wait for the next pass.
  virtual void Update() {
    for (int i = 0, count = this->ComponentCount(); i < std::min(count, this->ComponentCount());) {
      T* component = (*this)[i];
      if (component->Enable()) component->Update();
      if (component->LifeOver() && (*this)[i] == component) {
        retired.push_back(this->removeAt(i));
        component->OnDestroy();
        --count;
      } else {
        ++i;
      }
    }
  }

  // The last one first.
  virtual void OnDestroy() {
    for (int i = this->ComponentCount() - 1; i >= 0; --i)
      if (T* component = (*this)[i]) component->OnDestroy();
    Retire();
  }

  virtual void LateUpdate() {
    this->ForEach([](T& component) {
      if (component.Enable()) component.LateUpdate();
    });
  }

 protected:
  // For containers whose components ask what they belong to: their own constructors start them.
  struct Unstarted {};
  BaseUpdatedContainer(const Common::Archetype* archetype, Unstarted) : Common::VlkContainer<T>(archetype) {}

  void Retire() {
    if (retired.empty()) retired = this->Clear();
    else std::ranges::move(this->Clear(), std::back_inserter(retired));
  }

  std::vector<std::unique_ptr<T>> retired;
};

}  // namespace Velkin::Scenes::Base
