/*
 * Lends out clones of a template by one of their components and takes them back for reuse. Taking
 * tries the free list first and clones only when nothing living is left there; giving back tells
 * the callback, deactivates the object, lists it and hangs it under the pool's root. CountCreate
 * covers what is out and what is free, so an object found destroyed lowers it.
 */
#include "resources/pools/ComponentPool.h"

#include <stdexcept>

namespace Dorrel {
namespace {

host::GameObject* GivenOwner(host::GameObject* prefab) {
  // Runs in the first initializer, before the name and scale of the template are read.
  if (!prefab) throw std::invalid_argument("Can not create a ComponentPool with null prefab");
  return prefab;
}

}  // namespace

AnyComponentPool::AnyComponentPool(host::GameObject* prefab, const Type& type, Callback actionOnNew, Callback actionOnGet,
                                   Callback actionOnRelease, bool usePoolRoot)
    : mPrefab(GivenOwner(prefab)),
      type_(type),
      onNew_(std::move(actionOnNew)),
      onGet_(std::move(actionOnGet)),
      onRelease_(std::move(actionOnRelease)),
      mUsePoolRoot(usePoolRoot),
      root_(prefab->Name() + "Pool"),
      newScale_(prefab->transform()->LocalScale()) {}

host::Component* AnyComponentPool::CreateInstance(host::GameObject* prefab) {
  if (!prefab) throw std::logic_error("The template of the pool is gone");
  host::GameObject* made = host::GameObject::Instantiate(prefab);
  auto components = made->Components();
  auto found = std::ranges::find_if(components, [&](Component* one) { return one->GetType().Is(type_); });
  Component* element = found != components.end() ? *found : made->AddComponent(type_);
  TellOfNew(onNew_, element);
  // Read after the callbacks, so a scale that they set is what reused objects get back later.
  newScale_ = element->transform()->LocalScale();
  return element;
}

host::Component* AnyComponentPool::GetPoolObject() {
  Component* element = nullptr;
  while (!element && free_.Count()) {
    element = free_.Take();
    if (!element) --CountCreate;  // somebody destroyed it
  }
  if (element) element->transform()->LocalScale(newScale_);  // or it keeps that of its last parent
  else element = CreateInstance(mPrefab);
  element->gameObject()->SetActive(true);
  PoolUtility::SafeInvoke(onGet_, element);
  return element;
}

void AnyComponentPool::PutPoolOject(Component* element) {
  if (!element || free_.Refuses(element)) return;
  if (!element->GetType().Is(type_)) throw std::bad_cast();
  // The callback or the deactivation may destroy the object, so this Ref is asked after each
  // instead of the raw pointer.
  Ref<Component> lives = element;
  free_.Expect(lives);
  PoolUtility::SafeInvoke(onRelease_, element);
  if (lives) element->gameObject()->SetActive(false);
  if (!lives) {
    free_.Forget(lives);
    --CountCreate;
    return;
  }
  free_.Add(element);
  if (host::Transform* root = PoolRoot()) element->transform()->Parent(root);
}

void AnyComponentPool::ReleasePool() {
  // With 5 made and 2 out, three rounds leave CountCreate at 2, entries already destroyed
  // included.
  for (; free_.Count(); --CountCreate)
    if (Component* element = free_.Take()) host::Destroy(element->gameObject());
  root_.Destroy();
}

void AnyComponentPool::SetPoolRoot(host::Transform* rootTr) {
  if (host::Transform* root = PoolRoot()) root->Parent(rootTr);
}

}  // namespace Dorrel
