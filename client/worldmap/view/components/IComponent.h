#pragma once
// Parts of the map's camera and of its visuals. Each class is described, and has its component base as its first base:
//
//   class CameraLodComponent : public CameraComponent {
//     DESCRIBE_AS("Velkin.BigSceneFx.CameraLodComponent", CameraLodComponent, CameraComponent)
#include "host/base/Ref.h"
#include "host/base/Type.h"

namespace Velkin::BigSceneFx {

template <class OwnerT>
class ComponentContainer;

template <class T>
class IComponent : public host::Tracked {
  DESCRIBE_AS(host::FullName(typeid(IComponent)), IComponent)

 public:
  virtual ~IComponent() = default;

  virtual T* Owner() const = 0;
  virtual void Owner(T* owner) = 0;
  virtual bool Enable() const = 0;
  virtual void Enable(bool enable) = 0;
  virtual void Update() = 0;
  virtual void LateUpdate() = 0;
  virtual void Start() = 0;
  virtual void OnDestroy() = 0;
  // Asks to be taken out by the next update.
  virtual bool LifeOver() const = 0;

 private:
  friend class ComponentContainer<T>;
};

template <class T>
class BaseComponent : public IComponent<T> {
  DESCRIBE_AS(host::FullName(typeid(BaseComponent)), BaseComponent, IComponent<T>)

 public:
  T* Owner() const override { return mOwner; }
  void Owner(T* owner) override { mOwner = owner; }
  bool Enable() const override { return mEnable; }
  void Enable(bool enable) override { SetEnable(enable); }
  void Update() override {}
  void LateUpdate() override {}
  void Start() override {}
  void OnDestroy() override {}
  bool LifeOver() const override { return mLifeOver; }
  void LifeOver(bool over) { mLifeOver = over; }

  void SetEnable(bool enable) {
    if (enable == mEnable) return;
    mEnable = enable;
    if (enable) OnEnabled();
    else OnDisabled();
  }
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}

 protected:
  bool mEnable = true, mLifeOver = false;
  T* mOwner = nullptr;
};

}  // namespace Velkin::BigSceneFx
