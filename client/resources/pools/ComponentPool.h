/*
 * Pools clones of a template by a component class given at run time, with a thin typed layer on
 * top. AnyComponentPool does the work and keeps the callbacks, the free list and the root;
 * ComponentPool turns typed callbacks into untyped ones on the way in and casts components back on
 * the way out.
 */
#pragma once
#include <typeinfo>

#include "resources/pools/ObjectPoolBase.h"
#include "resources/pools/PoolRoot.h"

namespace Dorrel {

// Clones of one template, each known by one of its components. What is free waits inactive under the pool's root.
class AnyComponentPool : public ObjectPoolBase<host::Component> {
 public:
  using Component = host::Component;
  using Callback = Func<void, Component*>;
  AnyComponentPool(host::GameObject* prefab, const Type& type, Callback actionOnNew = {}, Callback actionOnGet = {},
                   Callback actionOnRelease = {}, bool usePoolRoot = true);

  host::GameObject* Prefab() const { return mPrefab; }
  virtual host::GameObject* Key() const { return mPrefab; }
  virtual Component* GetPoolObject();
  virtual void PutPoolOject(Component* element);
  Component* CreateInstance(host::GameObject* prefab);  // counts as one that is out

  int CountInactive() const override { return free_.Count(); }
  void ReleasePool() override;
  // None where the pool has none.
  host::Transform* PoolRoot() { return mUsePoolRoot ? root_.Get() : nullptr; }
  void SetPoolRoot(host::Transform* rootTr) override;

 private:
  // Turns null when the template is destroyed; free clones can still be handed out then, but no
  // new ones made.
  const Ref<host::GameObject> mPrefab;
  // Held by reference, so the Type has to outlive the pool.
  const Type& type_;
  const Callback onNew_, onGet_, onRelease_;
  const bool mUsePoolRoot;
  Dorrel::PoolRoot root_;
  host::Vec3 newScale_;
  FreeList<Ref<Component>> free_;
};

// Null stays null, while a component of another class throws.
template <class T>
T* As(host::Component* element) {
  T* found = dynamic_cast<T*>(element);
  if (element && !found) throw std::bad_cast();
  return found;
}

template <class T>
class ComponentPool : public AnyComponentPool {
 public:
  explicit ComponentPool(host::GameObject* prefab, Func<void, T*> actionOnNew = {}, Func<void, T*> actionOnGet = {},
                         Func<void, T*> actionOnRelease = {}, bool usePoolRoot = true)
      : AnyComponentPool(prefab, TypeOf<T>(), Any(actionOnNew), Any(actionOnGet), Any(actionOnRelease), usePoolRoot) {}
  T* Get() { return As<T>(GetPoolObject()); }
  T* CreateInstance(host::GameObject* prefab) { return As<T>(AnyComponentPool::CreateInstance(prefab)); }
  void Release(T* element) { PutPoolOject(element); }

 private:
  // The static cast holds because the pool finds or adds its components by the Type of T and
  // checks it again when they come back. An empty callback stays empty and gets no wrapper.
  static Callback Any(Func<void, T*> callback) {
    if (callback == nullptr) return {};
    return [callback = std::move(callback)](Component* element) { PoolUtility::SafeInvoke(callback, static_cast<T*>(element)); };
  }
};

}  // namespace Dorrel
