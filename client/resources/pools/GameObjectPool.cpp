/*
 * Lends out clones of a template as whole objects, in two ways: GameObjectPool sets them active or
 * not as the caller asks, and GameObjectPoolByLocalScale shrinks free ones to nothing.
 * InstancePool holds what both share, such as the free list, the count of objects made, the
 * callbacks and the root. A request goes through Take, which reuses or clones, and through Out,
 * which tells the get callback; Put runs the release callback and parks the object. Pools also
 * list themselves with GameObjectPoolProfiler.
 */
#include "resources/pools/GameObjectPool.h"

#include <stdexcept>

#include "resources/pools/GameObjectPoolProfiler.h"

namespace Dorrel {

using host::GameObject, host::Vec3;

namespace {
GameObject* Given(GameObject* prefab) {
  if (!prefab) throw std::invalid_argument("Can not create a GameObjectInstPool with null prefab");
  return prefab;
}
}  // namespace

InstancePool::InstancePool(GameObject* prefab, Callback actionOnNew, Callback actionOnGet, Callback actionOnRelease,
                           bool usePoolRoot)
    : mPrefab(Given(prefab)),
      onNew_(std::move(actionOnNew)),
      onGet_(std::move(actionOnGet)),
      onRelease_(std::move(actionOnRelease)),
      mUsePoolRoot(usePoolRoot),
      root_(prefab->Name() + "Pool"),
      newScale_(prefab->transform()->LocalScale()) {}

void InstancePool::Adopt(GameObject* element) {
  // ReleasePool takes the pool off the profiler's list, so making something puts it back on.
  Enlist(true);
  ++mCountCreate;
  PoolUtility::SafeInvoke(onNew_, element);
  PoolUtility::SafeInvoke(internalActionOnNew, element);
}

GameObject* InstancePool::CreateInstance(GameObject* prefab) {
  if (!prefab) throw std::logic_error("The template of the pool is gone");
  GameObject* element = GameObject::Instantiate(prefab);
  Adopt(element);
  newScale_ = element->transform()->LocalScale();
  return element;
}

void InstancePool::Recycle(GameObject* element) {
  // Checked before Adopt, or an object that is already free would be counted twice.
  if (!element || free_.Refuses(element)) return;
  Adopt(element);
  Put(element);
}

void InstancePool::Prepare(int createNum) {
  if (!mPrefab) throw std::logic_error("The template of the pool is gone");
  preparing_ = true;
  // The template is checked in each round, as a callback may destroy it; zero or less makes none.
  for (; createNum > 0 && mPrefab; --createNum) PrepareOne();
  preparing_ = false;
}

void InstancePool::Put(GameObject* element) {
  if (!element || free_.Refuses(element)) return;
  Ref<GameObject> lives = element;
  free_.Expect(lives);
  PoolUtility::SafeInvoke(onRelease_, element);
  if (lives) {
    // Moved before it is parked, because a change of parent that keeps the world position rewrites
    // the local values that parking sets.
    if (host::Transform* root = PoolRoot()) element->transform()->Parent(root, mWorldPositionStays);
    Park(element);
  }
  // Asked again and not as an else, since moving or parking can destroy the object too.
  if (!lives) {
    free_.Forget(lives);
    --mCountCreate;
    return;
  }
  free_.Add(element);
}

// Dead entries leave the list and the count until a living one turns up. If the list runs out a
// clone is made, which throws once the template is gone.
GameObject* InstancePool::Take() {
  while (free_.Count()) {
    if (GameObject* element = free_.Take()) {
      element->transform()->LocalScale(newScale_);  // or it keeps that of its last parent
      return element;
    }
    --mCountCreate;  // somebody destroyed it
  }
  return CreateInstance(mPrefab);
}

void InstancePool::LeaveRoot(GameObject* element) const {
  if (root_.Holds(element)) element->transform()->Parent(nullptr);
}

void InstancePool::Out(GameObject* element) {
  PoolUtility::SafeInvoke(onGet_, element);
  UpdateMaxActive();
}

void InstancePool::PrepareAsync(int, const std::string&, Func<void>) { throw std::logic_error("需要PerformanceSmoother组件"); }

void InstancePool::UpdateMaxActive() { mMaxActive = std::max(mMaxActive, CountActive()); }

void InstancePool::ReleasePool() {
  for (; free_.Count(); --mCountCreate) host::Destroy(free_.Take());
  root_.Destroy();
  Enlist(false);
}

GameObjectPool::GameObjectPool(GameObject* prefab, Callback actionOnNew, Callback actionOnGet, Callback actionOnRelease,
                               bool usePoolRoot, bool activeInPool)
    : InstancePool(prefab, std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease), usePoolRoot),
      mActiveInPool(activeInPool) {
  // Done here and not in the base constructor, where a virtual call would not reach this class
  // yet. The destructor delists for the same reason.
  Enlist(true);
}
GameObjectPool::~GameObjectPool() { Enlist(false); }

void GameObjectPool::Enlist(bool listed) {
  if (listed) GameObjectPoolProfiler::Instance().AddPool(this);
  else GameObjectPoolProfiler::Instance().RemovePool(this);
}

GameObject* GameObjectPool::Get(bool elementState) {
  GameObject* element = Take();
  LeaveRoot(element);
  element->SetActive(elementState);
  Out(element);
  return element;
}

GameObject* GameObjectPool::Get(const Callback& actionOnGet) {
  GameObject* element = Get();
  PoolUtility::SafeInvoke(actionOnGet, element);
  return element;
}

GameObject* GameObjectPool::Get(const Vec3& worldPosition, const host::Quat& worldRotation, host::Transform* parent,
                                bool elementState) {
  GameObject* element = Take();
  // Place and parent are set before activation, so code that runs when the object wakes already
  // sees them.
  element->transform()->Position(worldPosition);
  element->transform()->Rotation(worldRotation);
  if (parent) element->transform()->Parent(parent);
  else LeaveRoot(element);
  element->SetActive(elementState);
  Out(element);
  return element;
}

GameObjectPoolByLocalScale::GameObjectPoolByLocalScale(GameObject* prefab, Callback actionOnNew, Callback actionOnGet,
                                                       Callback actionOnRelease, bool usePoolRoot)
    : InstancePool(prefab, std::move(actionOnNew), std::move(actionOnGet), std::move(actionOnRelease), usePoolRoot),
      scale_(prefab->transform()->LossyScale()) {
  Enlist(true);
}
GameObjectPoolByLocalScale::~GameObjectPoolByLocalScale() { Enlist(false); }

void GameObjectPoolByLocalScale::Enlist(bool listed) {
  if (listed) GameObjectPoolProfiler::Instance().AddPositionPool(this);
  else GameObjectPoolProfiler::Instance().RemovePositionPool(this);
}

// The object is not deactivated here; its zero scale is what hides it.
void GameObjectPoolByLocalScale::Park(GameObject* element) {
  element->transform()->Position(Vec3(0));
  element->transform()->LocalScale(Vec3(0));
}

GameObject* GameObjectPoolByLocalScale::Get() {
  GameObject* element = Take();
  LeaveRoot(element);
  // Read anew in case the template was rescaled; once it is gone the last scale serves. The lossy
  // scale fits an object without a parent: a template of local scale 2 under a parent of 3 gives
  // 6.
  if (Prefab()) scale_ = Prefab()->transform()->LossyScale();
  element->transform()->LocalScale(scale_);
  Out(element);
  return element;
}

GameObject* GameObjectPoolByLocalScale::Get(const Callback& actionOnGet) {
  GameObject* element = Get();
  PoolUtility::SafeInvoke(actionOnGet, element);
  return element;
}

GameObject* GameObjectPoolByLocalScale::Get(const Vec3& worldPosition, const host::Quat& worldRotation, host::Transform* parent) {
  // The pool's get callback runs inside this call, before position, rotation and parent are set.
  GameObject* element = Get();
  element->transform()->Position(worldPosition);
  element->transform()->Rotation(worldRotation);
  if (parent) element->transform()->Parent(parent);
  return element;
}

}  // namespace Dorrel
